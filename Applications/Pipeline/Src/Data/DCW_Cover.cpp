/*
 * Finds the height of the ground for a place on the pipeline and keeps stored depths of cover in
 * step with it. CoverReferenceC is filled by Read with ground points and the active terrain model,
 * follows single changes through Update, and answers in Find according to the reference chosen in
 * the settings. RenewCovers works on what is already stored: it recomputes the depth of each weld
 * that has one and, through ReplaceCover, corrects the weld's attribute along with the record. The
 * job's revision tells both the fixed point and the covers when earlier results still hold.
 */
#include "DCW_Cover.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_PointCode.h"
#include "ABL_PointPlace.h"
#include "DCW_ConfigModel.h"
#include "DCW_KnownItem.h"
#include "DCW_Model.h"
#include "DCW_Util.h"
#include "GUI_BusyIndicator.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFeature.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"
#include "TLY_AskJob.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace DCW {

using SDI::PositionC;

namespace {

bool IsSameDepth(double one, double other)
{
    constexpr double finest = 0.001;  // as the screen shows it
    // 1.2000 and 1.2006 count as the same depth, 1.200 and 1.202 don't. An undefined number (NaN)
    // equals nothing, not even itself.
    return std::abs(one - other) < finest;
}

/// That of a terrain model, or of a point that was deleted since, is as it was then.
double GetHeightOfGround(const ACS::DbPointResultAccessorC& record)
{
    const ODM::DbTechnicalPointRefC ground = record.GetGround();
    // A point marked as deleted can still be in the database, so its status is tested as well.
    const bool isThere =
        !ground.IsNull() && ground.IsInDB() && (ground->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) == 0;
    const auto place = isThere ? FindPlace(ground) : std::nullopt;
    // Falls back to the height recorded with the cover, then to UNDEFINED; RenewCovers tests the
    // resulting depth with IsNAN before it uses it.
    return place ? place->GetZ() : record.GetGroundHeight().value_or(GMP::UNDEFINED);
}

}  // namespace

void CoverReferenceC::Read(const PipelineModelC& model)
{
    ReadGroundPoints(model);
    // Cleared first, so that no former model stays in use when there is no active one now.
    m_terrain = {};
    ODM::DbDatabaseC* job = nullptr;
    unsigned id = 0;
    if (ABL::AppSystemInfoC::Instance()->GetActiveDtm(job, id)) {
        m_terrain = TLY::AskJob([&] {
            const auto record = ODM::DbDtmExtentC(job).Find(id);
            return record.IsNull() ? GMP::RefCountPtrC<GMP::TerrainModelC>()
                                   : record->GetGeometry().Cast<GMP::TerrainModelC>();
        });
    }
}

void CoverReferenceC::ReadGroundPoints(const PipelineModelC& model)
{
    // Cleared before the role is looked up: when no code has the role, the list ends up empty
    // instead of outdated.
    m_groundPoints.clear();
    const StringC code = model.GetRoleName(CMI_GROUND_POINT);
    if (code.IsEmpty()) {
        return;
    }
    using ListedT = ODM::DbTechnicalPointC::ListedT;
    const auto add = [&](const ListedT& listed, bool isMeasured) {
        const ODM::DbTechnicalPointRefC point(model.GetJob(), listed.m_uId);
        // Points without a place are left out, so Find can measure the distance to whatever is in
        // the list.
        if (const auto place = FindPlace(point)) {
            m_groundPoints.push_back({point, listed.m_strPointId, *place, isMeasured});
        }
    };
    TLY::AskJob([&] {
        // Control points come first and are marked as not measured; the measured ones follow by
        // time. Find relies on this order for the newest point, and Update keeps it by appending.
        ODM::DbTechnicalPointC::ForEachListed(model.GetJob(), PositionC::CCF_Control, [&](const ListedT& point) {
            if (point.m_strCode == code) {
                add(point, false);
            }
        });
        auto measured = FindPointsOfCodes(model.GetJob(), {code});
        for (ListedT& point : measured) {
            // Example: a point measured at 9:00 and 9:10 whose mean is corrected at 11:00 sorts as
            // 9:10, so another point measured at 10:00 stays the newer one.
            if (point.m_purpose == ODM::DbTechnicalPointC::PU_Mean) {  // it has the time of its last correction
                const ODM::DbTechnicalPointRefC mean(model.GetJob(), point.m_uId);
                const auto last = ABL::FindLastMeasurement(mean->GetAbstractPoint());
                point.m_dTime = last.IsNull() ? point.m_dTime : last->GetTimeStamp();
            }
        }
        std::ranges::stable_sort(measured, {}, &ListedT::m_dTime);
        std::ranges::for_each(measured, [&add](const ListedT& point) { add(point, true); });
        return true;
    });
}

void CoverReferenceC::Update(const ODM::DbTechnicalPointRefC& point, bool isGround)
{
    const StringC pointId = TLY::AskJob([&] { return point->GetName(); });
    // A measured entry of this name always goes, to be replaced below if the point is still
    // ground. A control entry of the same name goes only when the point is no longer ground.
    std::erase_if(m_groundPoints, [&](const GroundPointT& known) {
        return (known.m_bMeasured || !isGround) && known.m_strPointId == pointId;
    });
    if (const auto place = isGround ? TLY::AskJob([&] { return FindPlace(point); }) : std::nullopt) {
        m_groundPoints.push_back({point, pointId, *place, true});
    }
}

std::optional<GroundT> CoverReferenceC::FindFixedPoint(const PipelineModelC& model)
{
    const StringC& id = model.GetSettings().m_strFixedHeightPoint;
    const unsigned revision = model.GetJob()->GetRevision();
    // The result is kept until another point is chosen or the job's revision changes, so position
    // updates don't search the job each time. That no point was found is remembered too.
    if (id != m_strFixedPoint || revision != m_uFixedPointRevision) {
        m_strFixedPoint = id;
        m_uFixedPointRevision = revision;
        m_fixedPoint = TLY::AskJob([&]() -> std::optional<GroundT> {
            const auto point = ABL::FindPlace(ODM::DbAbstractPointC::Find(model.GetJob(), id));
            if (point.IsNull()) {
                return std::nullopt;
            }
            const PositionC known = ABL::GetPlace(point);  // its height may have been typed alone
            GMP::Point3DC place;
            // With fewer than two dimensions there is only a height and nothing to map, so it is
            // taken as it is. A full position has to be mapped first, and gives nothing if that
            // fails.
            if (known.GetNumOfDimensions() < 2) {
                return GroundT{known.GetHeight(), point};
            }
            return ABL::DBCommonFunctionsC::MapPosition2GeoPoint(known, place)
                       ? std::optional(GroundT{place.GetZ(), point})
                       : std::nullopt;
        });
    }
    return m_fixedPoint;
}

std::optional<GroundT> CoverReferenceC::Find(const PipelineModelC& model, const GMP::Point3DC& place,
                                             const StringC& pointId)
{
    const ConfigModelDataC& settings = model.GetSettings();
    // A filtered view and not a copy: the pointers taken from it below point into m_groundPoints.
    auto others = m_groundPoints | std::views::filter([&pointId](const GroundPointT& point) {
                      return point.m_strPointId != pointId;  // which may be a pipe, called ground by mistake
                  });
    const GroundPointT* found = nullptr;
    switch (settings.m_eCoverReference) {
        // The fixed point and the terrain model answer directly; the distance limit further down
        // applies only to ground points.
        case CR_FixedPoint:
            return FindFixedPoint(model);
        case CR_TerrainModel: {
            PositionC ground;
            ground.SetCoordinates({place.GetY(), place.GetX(), place.GetZ()});
            return SetHeightFromTerrain(m_terrain, ground) ? std::optional(GroundT{ground.GetHeight(), {}})
                                                           : std::nullopt;
        }
        case CR_NewestGroundPoint: {
            // Reading backwards, the first measured entry is the newest. Control points are passed
            // over here, but they do count for the nearest one below.
            auto newestFirst = others | std::views::reverse;
            const auto newest = std::ranges::find_if(newestFirst, &GroundPointT::m_bMeasured);
            found = newest != newestFirst.end() ? &*newest : nullptr;
            break;
        }
        default: {
            // Distance is taken in plan, without the height. Of two points equally far away the
            // earlier entry wins, which puts a control point before a measured one.
            const auto nearest = std::ranges::min_element(
                others, {}, [&place](const GroundPointT& point) { return GMP::PlanDistance(point.m_place, place); });
            found = nearest != others.end() ? &*nearest : nullptr;
            break;
        }
    }
    // With a limit of 20, a point at 19.9 serves and one at 20 doesn't; the negated comparison
    // also rejects an undefined distance. A newest point that is too far away isn't replaced by
    // the second newest. The second round leaves the id out, so that an entry with the id of the
    // measured point can serve after all.
    if (found == nullptr || !(GMP::PlanDistance(found->m_place, place) < settings.m_dCoverHzDistanceLimit)) {
        return pointId.IsEmpty() ? std::nullopt : Find(model, place);
    }
    return GroundT{found->m_place.GetZ(), found->m_point};
}

// Only a weld's attributes are touched, and those with a choice list are left alone. The computed
// depths are the ones the program may have entered earlier.
void ReplaceCover(const PipelineModelC& model, const ODM::DbTechnicalPointRefC& item,
                  const std::vector<double>& computed, double depth)
{
    const auto code = ABL::GetPointCode(item);
    if (code.IsNull() || !model.IsRole(code->GetCode()->GetName(), CMI_WELD)) {
        return;
    }
    for (const auto& attribute : code->GetCode()->GetAttributeDescriptors()) {
        const bool hasChoices = (attribute->GetStatus() & ODM::DbCodeAttributeDescriptorC::CAS_HasChoiceList) != 0;
        if (hasChoices || !model.IsRole(attribute->GetName(), CMI_WELD_DEPTH_OF_COVER)) {
            continue;
        }
        ODM::DbCodeAttributeInstanceC cover(code, attribute);
        const ODM::DbVariantC value = cover.GetValue();
        const auto isValue = [&value](double former) { return IsSameDepth(former, ToMetres(value)); };
        // Fills an empty attribute or replaces a value that was computed before; anything else
        // counts as typed and stays. With 1.20 computed before and a new depth of 1.35, an
        // attribute of 1.20 becomes 1.35, while 1.50 is kept.
        if (value.IsNull() || std::ranges::any_of(computed, isValue)) {
            cover.SetValue(ToAttribute(depth));
        }
    }
}

void RenewCovers(PipelineModelC& model)
{
    struct CoverT {
        ODM::DbTechnicalPointRefC m_weld;
        ACS::DbPointResultAccessorC m_record;
        std::vector<double> m_computed;  ///< before
        double m_dGround, m_dDepth;
    };
    // Nothing to do without both roles, or when the covers were already brought up to date at this
    // revision.
    if (!model.HasRole(CMI_WELD) || !model.HasRole(CMI_WELD_DEPTH_OF_COVER) ||
        model.m_uCoversRevision == model.GetJob()->GetRevision()) {
        return;
    }
    const GUI::BusyIndicatorC busy;
    // This pass only reads and collects; all writing is left to the single StoreWhole below.
    const auto corrected = TLY::AskJob([&] {
        std::vector<CoverT> covers;
        for (const auto& listed : FindPointsOfCodes(model.GetJob(), {model.GetRoleName(CMI_WELD)})) {
            const ODM::DbTechnicalPointRefC weld(model.GetJob(), listed.m_uId);
            const auto record = FindPointRecord(weld);
            // A weld without a recorded depth is skipped, so this corrects covers but never adds
            // one.
            const auto before = record ? record->GetDepthOfCover() : std::nullopt;
            const auto place = before ? FindPlace(weld) : std::nullopt;
            if (!place) {
                continue;
            }
            const double ground = GetHeightOfGround(*record);
            const double depth = ground - place->GetZ();
            // With ground at 101.50 and the weld at 100.20 the depth is 1.30: a record of 1.25 is
            // corrected, one of 1.3004 is left as it is.
            if (!GMP::IsNAN(depth) && !IsSameDepth(depth, *before)) {
                std::vector<double> computed = FindDepthsOfCover(weld);
                computed.push_back(*before);  // an item at the place of another point has it from there
                covers.push_back({weld, *record, std::move(computed), ground, depth});
            }
        }
        return covers;
    });
    const auto renew = [&] {
        for (CoverT cover : corrected) {
            ReplaceCover(model, cover.m_weld, cover.m_computed, cover.m_dDepth);
            cover.m_record.SetCover(cover.m_dGround, cover.m_dDepth, {});
        }
    };
    // The revision is read after the store, since writing may have changed it. If the store fails,
    // the old one remains and the next call tries again.
    if (corrected.empty() || ODM::StoreWhole(model.GetJob(), "depths of cover", renew)) {
        model.m_uCoversRevision = model.GetJob()->GetRevision();
    }
}

}  // namespace DCW
