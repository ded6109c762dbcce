#pragma once

#include "GMP_RefCountPtr.h"
#include "RCL_Collection.h"

namespace RCL {
class ChainageC;
class LayerC;
}  // namespace RCL

namespace WP {

class CrossSectionC;

/// Cross sections at a chainage, square to the line that the selected layer is measured along: of that layer, or, as
/// configured, one for each. Sections from before are cut again in place. None where the line has no such chainage.
/// @param invalidate lines forget where they were cut last, so that the search starts anew
void CutLayers(const RCL::CollectionC<GMP::RefCountPtrC<RCL::LayerC>>& layers, unsigned selected,
               const RCL::ChainageC& chainage, bool invalidate,
               RCL::CollectionC<GMP::RefCountPtrC<CrossSectionC>>& sections);

}  // namespace WP
