/*
 * Converts distances and chainages between grid and ground with the scale factor of the road
 * settings. Distances are scaled as a whole, chainages only from the beginning of their scope, so
 * that beginnings are the same in both systems. The factor is 1 for other applications, without
 * settings, and while scaling is switched off.
 */
#include "WP_ScaleFactor.h"

#include "API_Assert.h"
#include "ODM_DbApplication.h"
#include "RCL_Stringline.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_RoadConfigModel.h"

#include <cmath>

namespace WP {

RCL::DoubleC GetRoadScaleFactor()
{
    const ConfigI* config = ConfigContainerC::Instance()->GetActiveConfig();
    if (VERIFY(config != nullptr) && config->GetApplicationId() != ODM::DbApplicationC::AT_Wendpath) {
        return 1.0;
    }
    // Taken from the model manager under its fixed id, not through the active configuration.
    const auto* settings = dynamic_cast<const RoadConfigModelC*>(ModelManagerC::Instance()->GetModel(MODEL_RoadConfig));
    if (settings == nullptr) {
        return 1.0;
    }
    bool apply = false;
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_bApplyScaleFactor, apply));
    double factor = 1.0;
    if (apply) {
        VERIFY(settings->GetItemVal(RoadConfigModelC::MI_dScaleFactor, factor));
    }
    return factor;
}

RCL::DoubleC GridDistToGround(const RCL::DoubleC& distance)
{
    // With a factor of 1.0002, a grid distance of 1000 is 1000.2 on the ground.
    return distance * GetRoadScaleFactor();
}

RCL::DoubleC GroundDistToGrid(const RCL::DoubleC& distance)
{
    return distance / GetRoadScaleFactor();
}

namespace {

using ScopeT = GMP::RefCountPtrC<RCL::ScopeC>;
using ScopesT = RCL::CollectionC<ScopeT>;

/// Undefined without chainages.
RCL::DoubleC GetScopeBegin(const RCL::StringlineC& line, unsigned short id)
{
    ScopesT scopes;
    ScopeT scope;
    // An id that the line does not have falls back to its first scope.
    return line.GetScopes(scopes) && (scopes.GetItem(id, scope) || scopes.GetItem(0, scope)) ? scope->GetBegin()
                                                                                             : RCL::DoubleC();
}

/// With a factor of 1 the chainage comes back unchanged, to the last bit.
double ScaleChainage(const RCL::ChainageC& chainage, const RCL::StringlineC* line, const RCL::DoubleC& factor)
{
    // An undefined beginning serves as the sign to leave the chainage alone: for a factor of 1,
    // without a line and without scopes.
    const RCL::DoubleC begin =
        factor == 1.0 || line == nullptr ? RCL::DoubleC() : GetScopeBegin(*line, chainage.GetScopeId());
    // With a beginning of 1000 and a factor of 1.0002, chainage 1500 becomes 1000 + 500 * 1.0002 =
    // 1500.1.
    return begin.IsValid() ? (begin + (chainage.GetDbl() - begin) * factor).GetDbl() : chainage.GetDbl();
}

}  // namespace

RCL::DoubleC GridChainToGround(const RCL::ChainageC& chainage, const RCL::StringlineC* line)
{
    return ScaleChainage(chainage, line, GetRoadScaleFactor());
}

RCL::ChainageC GroundChainToGrid(const RCL::ChainageC& chainage, const RCL::StringlineC* line)
{
    // Undoes GridChainToGround by scaling with the inverse from the same beginning, so 1500.1
    // leads back to 1500. The scope id stays.
    return {ScaleChainage(chainage, line, 1.0 / GetRoadScaleFactor()), chainage.GetScopeId()};
}

std::optional<std::pair<double, double>> GetGroundChainRange(const RCL::StringlineC* line)
{
    ScopesT scopes;
    if (line == nullptr || !line->GetScopes(scopes)) {
        return std::nullopt;
    }
    const RCL::DoubleC factor = GetRoadScaleFactor();
    // fmin and fmax pass over a NaN, so the undefined start gives way to the first scope.
    std::pair<double, double> range(GMP::UNDEFINED, GMP::UNDEFINED);
    ScopeT scope;
    for (unsigned i = 0; scopes.GetItem(i, scope); ++i) {
        const RCL::DoubleC begin = scope->GetBegin();
        range.first = std::fmin(range.first, begin.GetDbl());
        range.second = std::fmax(range.second, (begin + (scope->GetEnd() - begin) * factor).GetDbl());
    }
    return range;
}

// More than one scope can match. With scopes 0 to 1000 and 1000 to 2000 and a factor of 1.0002,
// the first ends at 1000.2 on the ground, so 1000.1 lies in both. True only means that the search
// could be made; found may still be empty.
bool FindGroundScopes(const RCL::DoubleC& chainage, const RCL::StringlineC& line, ScopesT& found)
{
    constexpr double rounding = 1e-7;

    found.Clear();
    ScopesT scopes;
    if (!chainage.IsValid() || !line.GetScopes(scopes)) {
        return false;
    }
    const RCL::DoubleC factor = GetRoadScaleFactor();
    ScopeT scope;
    RCL::DoubleC back;
    for (unsigned i = 0; scopes.GetItem(i, scope); ++i) {
        const RCL::DoubleC begin = scope->GetBegin();
        const RCL::DoubleC end = begin + (scope->GetEnd() - begin) * factor;
        if (chainage >= begin - rounding && chainage <= end + rounding) {
            // The new scope carries ground values, with the unscaled beginning and the scaled end.
            found.Add(new RCL::ScopeC(scope->GetId(), begin, end, scope->GetEquationAhead(), back));
        }
        // Kept for scopes that do not match as well, since the next one needs the ground end of
        // the scope before it; for the first it is undefined.
        back = end;
    }
    return true;
}

}  // namespace WP
