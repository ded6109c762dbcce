/*
 * Shared helpers for road calculations: polar conversion, scaling between grid and ground,
 * settings for corridor and positioning, and the choice and checking of projections onto lines.
 * The scale factor is read from the road configuration at each conversion, so a changed setting
 * takes effect with the next call. Limits that the user enters on the ground pass through
 * GroundDistToGrid before they are compared with grid values. The projection helpers work on
 * collections in place, and the caller's collections are changed.
 */
#include "WP_ApiGeneralRoutines.h"

#include "API_Assert.h"
#include "ODM_DbApplication.h"
#include "RCL_PolarPoint.h"
#include "RCL_SectionNode.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_PanelInfo.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadStringline.h"

#include <limits>
#include <numbers>

namespace WP {

StringC GetDialogTitleStr(int dialogId)
{
    ConfigI* config = ConfigContainerC::Instance()->GetActiveConfig();
    PanelInfoC* panels = config == nullptr ? nullptr : config->GetPanelInfo();
    return panels == nullptr ? StringC() : panels->GetTitle(dialogId);
}

double WP_RectToPolar(double x1, double y1, double x2, double y2, double* first, double* second)
{
    return RCL::RectToPolar({x1, y1, GMP::UNDEFINED}, {x2, y2, GMP::UNDEFINED}, first, second,
                            std::numeric_limits<double>::min());
}

RCL::DoubleC WP_RectToPolar(const RCL::DoubleC& x1, const RCL::DoubleC& y1, const RCL::DoubleC& x2,
                            const RCL::DoubleC& y2, RCL::DoubleC* first, RCL::DoubleC* second)
{
    double direction = GMP::UNDEFINED;
    double distance = GMP::UNDEFINED;
    // One undefined coordinate leaves both direction and distance undefined. The outputs are still
    // written, so no old value survives in them.
    if (x1.IsValid() && y1.IsValid() && x2.IsValid() && y2.IsValid()) {
        distance = WP_RectToPolar(x1.GetDbl(), y1.GetDbl(), x2.GetDbl(), y2.GetDbl(), &direction, nullptr);
    }
    if (first != nullptr) {
        *first = direction;
    }
    if (second != nullptr) {
        *second = distance;
    }
    return distance;
}

RCL::DoubleC WP_GradeAbs(const RCL::DoubleC& grade)
{
    VERIFY(grade.IsValid());
    // Mirrors a grade beyond half of pi back to the other side: 1.8 becomes about 1.342, while 1.2
    // stays.
    return grade > std::numbers::pi / 2.0 ? RCL::DoubleC(std::numbers::pi) - grade : grade;
}

RCL::DoubleC GetRoadScaleFactor()
{
    const ConfigI* config = ConfigContainerC::Instance()->GetActiveConfig();
    // Only the road application scales. A missing configuration does not end here; the settings
    // below then decide.
    if (VERIFY(config != nullptr) && config->GetApplicationId() != ODM::DbApplicationC::AT_Wendpath) {
        return 1.0;
    }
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
    // With a factor of 1.0002, 100 on the grid become 100.02 on the ground.
    return distance * GetRoadScaleFactor();
}

RCL::DoubleC GroundDistToGrid(const RCL::DoubleC& distance)
{
    return distance / GetRoadScaleFactor();
}

// With a factor of 1 the chainage comes back unchanged, to the last bit.
RCL::DoubleC GridChainToGround(const RCL::DoubleC& chainage, const RCL::DoubleC& referenceChainage)
{
    // Only the stretch from the reference is scaled, so the reference keeps its chainage. With
    // reference 1000 and factor 1.0002, chainage 1100 becomes 1100.02.
    const RCL::DoubleC factor = GetRoadScaleFactor();
    return factor == 1.0 || !referenceChainage.IsValid() ? chainage
                                                         : referenceChainage + (chainage - referenceChainage) * factor;
}

RCL::DoubleC GroundChainToGrid(const RCL::DoubleC& chainage, const RCL::DoubleC& referenceChainage)
{
    const RCL::DoubleC factor = GetRoadScaleFactor();
    return factor == 1.0 || !referenceChainage.IsValid() ? chainage
                                                         : referenceChainage + (chainage - referenceChainage) / factor;
}

RCL::DoubleC GetHzWorkingCorridor()
{
    double corridor = 10000.0;
    const RoadConfigModelC* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (settings == nullptr || settings->IsItemEmpty(RoadConfigModelC::MI_dWorkingCorridor)) {
        // The default is returned as it stands; only a configured corridor is converted to the
        // grid.
        return corridor;
    }
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_dWorkingCorridor, corridor));
    return GroundDistToGrid(corridor);
}

PositioningInfoT GetPositioningInfo()
{
    using C = RoadConfigModelC;
    PositioningInfoT info;
    const C* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return info;
    }
    // The settings hold these numbers as short and the result as int, hence the detour. If reading
    // fails, the field keeps the value it was created with.
    const auto readNumber = [settings](int item, int& value) {
        short number = 0;
        if (VERIFY(settings->GetItemVal(item, number))) {
            value = number;
        }
    };
    readNumber(C::MI_nAutoPositionType, info.m_iType);
    VERIFY(settings->GetItemVal(C::MI_dAutoPositLimit, info.m_dPositTol));
    VERIFY(settings->GetItemVal(C::MI_dAutoPositHgtLimit, info.m_dHeightTol));
    VERIFY(settings->GetItemVal(C::MI_dAutoPositChainLimit, info.m_dChainageTol));
    info.m_dChainageTol = GroundDistToGrid(info.m_dChainageTol).GetDbl();
    VERIFY(settings->GetItemVal(C::MI_dAutoPositOffsetLimit, info.m_dOffsetTol));
    info.m_dOffsetTol = GroundDistToGrid(info.m_dOffsetTol).GetDbl();
    readNumber(C::MI_nAutoPositLayerOn, info.m_iLaser);
    readNumber(C::MI_nAutoPositIterationsMax, info.m_iIterationsMax);
    return info;
}

namespace {

/// @param accepted extensions that count as the line itself; EXT_None for none
bool IsCut(const RCL::SectionNodeC& node, RCL::ExtStatusT acceptedHz, RCL::ExtStatusT acceptedVt, bool checkVertical)
{
    const auto counts = [&node](RCL::AlignmentT alignment, RCL::ExtStatusT accepted) {
        const RCL::ExtStatusT status = node.GetExtStatus(alignment);
        return status == RCL::EXT_None || (status == accepted && status != RCL::EXT_InGap);  // nobody accepts a gap
    };
    return node.GetOffset().IsValid() && counts(RCL::ALN_Horizontal, acceptedHz) &&
           (!checkVertical || (node.GetHeight().IsValid() && counts(RCL::ALN_Vertical, acceptedVt)));
}

}  // namespace

bool HasStringlineCutFailed(const GMP::RefCountPtrC<RCL::SectionNodeC>& node, bool checkVertical)
{
    // Strict form: a cut on an extension counts as failed. The variant below also accepts the kind
    // of extension the stringline itself reports.
    return node.IsNull() || !IsCut(*node, RCL::EXT_None, RCL::EXT_None, checkVertical);
}

bool HasStringlineCutFailedIncludingExtensions(const GMP::RefCountPtrC<RCL::SectionNodeC>& node,
                                               RoadStringlineC* stringline, bool checkVertical)
{
    return node.IsNull() || stringline == nullptr ||
           !IsCut(*node, stringline->GetHorizExtStatus(), stringline->GetVertExtStatus(), checkVertical);
}

unsigned GetClosestProjection(RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>>& polylines,
                              RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>>& results,
                              const RCL::DoubleC* referenceDistance)
{
    const unsigned count = results.GetItemCount();
    // The two collections belong together index by index. With different counts no pair can be
    // relied on, so both are emptied.
    if (!VERIFY(polylines.GetItemCount() == count)) {
        polylines.Clear();
        results.Clear();
        return 0;
    }
    if (count < 2) {
        return count;
    }
    const bool byDistance = referenceDistance != nullptr && referenceDistance->IsValid();
    unsigned best = 0;
    RCL::DoubleC bestValue;
    bool bestOnLine = false;
    GMP::RefCountPtrC<RCL::Project3DResultC> result;
    for (unsigned i = 0; i < count; ++i) {
        if (!results.GetItem(i, result) || result.IsNull()) {
            continue;
        }
        RCL::DoubleC value;
        bool onLine = false;
        if (byDistance) {
            // The candidate whose distance comes closest to the reference wins, not the shortest.
            // For a reference of 10, distances 7 and 12 differ by 3 and 2, so the second is taken.
            value = (result->GetDistance2D(0) - *referenceDistance).Abs();
        } else {
            const RCL::ExtStatusT status = result->GetExtStatus(0, RCL::ALN_Horizontal);
            // Unlike in IsCut, a gap counts as being on the line here.
            onLine = status == RCL::EXT_None || status == RCL::EXT_InGap;
            if (status == RCL::EXT_Invalid || (bestOnLine && !onLine)) {
                continue;
            }
            value = result->GetOffset(0).Abs();
        }
        // A hit on the line beats any extension, however near. With offsets 0.5 on an extension,
        // 2.0 on the line and 0.1 on an extension, the second replaces the first and the third is
        // skipped above. On a tie the earlier one stays.
        if (!bestValue.IsValid() || value < bestValue || (onLine && !bestOnLine)) {
            best = i;
            bestValue = value;
            bestOnLine = onLine;
        }
    }
    GMP::RefCountPtrC<RCL::Polyline3DInfoI> polyline;
    // The chosen pair is taken out before the collections are cleared; the counted pointers keep
    // both objects alive until they are added again.
    VERIFY(results.GetItem(best, result));
    VERIFY(polylines.GetItem(best, polyline));
    results.Clear();
    polylines.Clear();
    results.Add(result);
    polylines.Add(polyline);
    return 1;
}

bool GetProjectResultCollection(const RCL::CollectionC<GMP::RefCountPtrC<RCL::Intersect3DResultC>>& intersections,
                                RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>>& results)
{
    results.Clear();
    GMP::RefCountPtrC<RCL::Intersect3DResultC> crossing;
    // GetItem ends the loop by failing behind the last entry. Empty entries are left out, so
    // indexes in the results may differ from those of the intersections.
    for (unsigned i = 0; intersections.GetItem(i, crossing); ++i) {
        if (!crossing.IsNull()) {
            GMP::RefCountPtrC<RCL::Project3DResultC> result(new RCL::Project3DResultC(*crossing));
            // The crossing tells where the line lies seen from the point; a projection the other way round.
            result->SetOffset(0, -crossing->GetDistance());
            results.Add(result);
        }
    }
    return !results.IsEmpty();
}

}  // namespace WP
