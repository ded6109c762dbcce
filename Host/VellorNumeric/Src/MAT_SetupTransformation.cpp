/*
 * Applying the transformation leaves a position as it is, whatever the setup.
 */
#include "MAT_SetupTransformation.h"

namespace MAT {

SetupTransformationC::SetupTransformationC(const SDI::OPTSetupDataC&) {}

void SetupTransformationC::Apply(SDI::PositionC&) const {}

}  // namespace MAT
