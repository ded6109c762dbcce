#include "DCW_Cover.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_PointPlace.h"
#include "DCW_ConfigModel.h"
#include "DCW_Model.h"
#include "DCW_Util.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFeature.h"
#include "SDI_Position.h"
#include "TLY_AskJob.h"

#include <algorithm>
#include <ranges>

namespace DCW {

using SDI::PositionC;

void CoverReferenceC::Read(const PipelineModelC& model)
{
    ReadGroundPoints(model);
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
    m_groundPoints.clear();
    const StringC code = model.GetRoleName(CMI_GROUND_POINT);
    if (code.IsEmpty()) {
        return;
    }
    using ListedT = ODM::DbTechnicalPointC::ListedT;
    const auto add = [&](const ListedT& listed, bool isMeasured) {
        const ODM::DbTechnicalPointRefC point(model.GetJob(), listed.m_uId);
        if (const auto place = FindPlace(point)) {
            m_groundPoints.push_back({point, listed.m_strPointId, *place, isMeasured});
        }
    };
    TLY::AskJob([&] {
        ODM::DbTechnicalPointC::ForEachListed(model.GetJob(), PositionC::CCF_Control, [&](const ListedT& point) {
            if (point.m_strCode == code) {
                add(point, false);
            }
        });
        auto measured = FindPointsOfCodes(model.GetJob(), {code});
        std::ranges::stable_sort(measured, {}, &ListedT::m_dTime);
        std::ranges::for_each(measured, [&add](const ListedT& point) { add(point, true); });
        return true;
    });
}

void CoverReferenceC::Update(const ODM::DbTechnicalPointRefC& point, bool isGround)
{
    const StringC pointId = TLY::AskJob([&] { return point->GetName(); });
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
    auto others = m_groundPoints | std::views::filter([&pointId](const GroundPointT& point) {
                      return point.m_strPointId != pointId;  // which may be a pipe, called ground by mistake
                  });
    const GroundPointT* found = nullptr;
    switch (settings.m_eCoverReference) {
        case CR_FixedPoint:
            return FindFixedPoint(model);
        case CR_TerrainModel: {
            PositionC ground;
            ground.SetCoordinates({place.GetY(), place.GetX(), place.GetZ()});
            return SetHeightFromTerrain(m_terrain, ground) ? std::optional(GroundT{ground.GetHeight(), {}})
                                                           : std::nullopt;
        }
        case CR_NewestGroundPoint: {
            auto newestFirst = others | std::views::reverse;
            const auto newest = std::ranges::find_if(newestFirst, &GroundPointT::m_bMeasured);
            found = newest != newestFirst.end() ? &*newest : nullptr;
            break;
        }
        default: {
            const auto nearest = std::ranges::min_element(
                others, {}, [&place](const GroundPointT& point) { return GMP::PlanDistance(point.m_place, place); });
            found = nearest != others.end() ? &*nearest : nullptr;
            break;
        }
    }
    if (found == nullptr || !(GMP::PlanDistance(found->m_place, place) < settings.m_dCoverHzDistanceLimit)) {
        return pointId.IsEmpty() ? std::nullopt : Find(model, place);
    }
    return GroundT{found->m_place.GetZ(), found->m_point};
}

}  // namespace DCW
