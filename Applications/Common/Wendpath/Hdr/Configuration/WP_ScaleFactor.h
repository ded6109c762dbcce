#pragma once

#include "GMP_RefCountPtr.h"
#include "RCL_Chainage.h"
#include "RCL_Collection.h"
#include "RCL_Double.h"
#include "RCL_Scope.h"

#include <optional>
#include <utility>

namespace RCL {
class StringlineC;
}

namespace WP {

/// Ground distance of a grid distance of 1; 1 unless the road configuration applies a factor.
RCL::DoubleC GetRoadScaleFactor();
RCL::DoubleC GridDistToGround(const RCL::DoubleC& distance);
RCL::DoubleC GroundDistToGrid(const RCL::DoubleC& distance);

// Chainages. The factor counts for the length behind the start of the line, or behind the chainage equation with which
// their scope begins: that chainage is the same on the ground. Without a scope it is the start, without a line they
// stay as they are.
RCL::DoubleC GridChainToGround(const RCL::ChainageC& chainage, const RCL::StringlineC* line);
RCL::ChainageC GroundChainToGrid(const RCL::ChainageC& chainage, const RCL::StringlineC* line);
/// The lowest and the highest one of a line, on the ground; none without chainages.
std::optional<std::pair<double, double>> GetGroundChainRange(const RCL::StringlineC* line);
/// All scopes in which a chainage occurs on the ground, with their ends there; false without chainages.
bool FindGroundScopes(const RCL::DoubleC& chainage, const RCL::StringlineC& line,
                      RCL::CollectionC<GMP::RefCountPtrC<RCL::ScopeC>>& scopes);

}  // namespace WP
