/*
 * Finds the measured points that belong to a bend and changes, deletes or orders them. No bend
 * object is stored: a bend is the set of points whose records carry the same bend id, and
 * ReadBends builds that set anew from the job at each call. FindBendPoints picks one bend from it,
 * and UpdateBendPoints uses that to rename a bend. Ids are compared in folded form throughout.
 */
#include "DCW_Bends.h"

#include "ABL_PointCode.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "DCW_Model.h"
#include "ODM_DbPointResult.h"
#include "SDI_Position.h"
#include "TLY_ItemId.h"

#include <algorithm>
#include <unordered_map>

namespace DCW {
namespace {

using SDI::PositionC;

void VisitRecords(const ODM::DbTechnicalPointRefC& point, const auto& visit)
{
    for (auto results = point->GetPointResults().Query(); !results.IsAtEnd(); results.Next()) {
        ACS::DbPointResultAccessorC record;
        record.Attach(*results.Get());
        visit(record);
    }
}

}  // namespace

// Takes only points with the bend point code and returns nothing if no such code is set. Bends
// come in the order in which their ids are first met, and each keeps that first spelling.
std::vector<BendT> ReadBends(const PipelineModelC& model)
{
    std::vector<BendT> bends;
    std::unordered_map<std::wstring, std::size_t> places;  // in bends, by item id
    const StringC code = model.GetRoleName(CMI_BEND_POINT);
    std::vector<ODM::DbTechnicalPointRefC> points;
    if (!code.IsEmpty()) {
        ODM::DbTechnicalPointC::ForEachListed(model.GetJob(), PositionC::CCF_Measured | PositionC::CCF_Navigated,
                                              [&](const ODM::DbTechnicalPointC::ListedT& point) {
                                                  if (point.m_strCode == code) {
                                                      points.emplace_back(model.GetJob(), point.m_uId);
                                                  }
                                              });
    }
    for (const ODM::DbTechnicalPointRefC& point : points) {
        VisitRecords(point, [&](const ACS::DbPointResultAccessorC& record) {
            const StringC itemId = record.GetBendItemID();
            if (itemId.IsEmpty()) {
                return;
            }
            // The size is the index the new bend will have: with two bends known, a new id gets 2
            // and the push below fills that place. For a known id the old index is kept. Indices
            // stay valid while the vector grows.
            const auto [place, isNew] = places.try_emplace(TLY::FoldItemId(itemId), bends.size());
            if (isNew) {
                bends.push_back({itemId, {}});
            }
            bends[place->second].m_points.push_back(point);
        });
    }
    return bends;
}

std::vector<ODM::DbTechnicalPointRefC> FindBendPoints(const PipelineModelC& model, const StringC& itemId)
{
    const std::vector<BendT> bends = ReadBends(model);
    const auto bend = std::ranges::find_if(bends, [wanted = TLY::FoldItemId(itemId)](const BendT& each) {
        return TLY::FoldItemId(each.m_strItemId) == wanted;
    });
    return bend != bends.end() ? bend->m_points : std::vector<ODM::DbTechnicalPointRefC>();
}

// Measurements that share a mean give one row, placed where the first of them stood. If P1 and P2
// have the mean M and P3 has none, the result is M, P3.
std::vector<ODM::DbTechnicalPointRefC> GetRows(const std::vector<ODM::DbTechnicalPointRefC>& measured)
{
    std::vector<ODM::DbTechnicalPointRefC> rows;
    for (const ODM::DbTechnicalPointRefC& each : measured) {
        if (const auto row = ABL::FindMeanOrSelf(each); std::ranges::find(rows, row) == rows.end()) {
            rows.push_back(row);
        }
    }
    return rows;
}

bool DeleteBendPoints(const std::vector<ODM::DbTechnicalPointRefC>& points)
{
    // Points no longer in the database count as deleted, and an empty list succeeds. The first
    // failure ends the loop, so later points are then left untouched.
    return std::ranges::all_of(
        points, [](const ODM::DbTechnicalPointRefC& point) { return !point.IsInDB() || ABL::DeleteRow(point); });
}

void UpdateBendPoints(const PipelineModelC& model, const StringC& from, const StringC& to)
{
    const StringC attribute = model.GetRoleName(CMI_BEND_POINT_BEND_ID);
    std::vector<ODM::DbTechnicalPointRefC> points = FindBendPoints(model, from);
    points.push_back(model.m_refItemTP);  // measured as one point the bend is its own
    for (const ODM::DbTechnicalPointRefC& point : points) {
        VisitRecords(point, [&](ACS::DbPointResultAccessorC& record) {
            // Only records that already carry a bend id are changed; others of the same point do
            // not become part of the bend.
            if (!record.GetBendItemID().IsEmpty()) {
                record.SetBendItemID(to);
            }
        });
        const auto code = ABL::GetPointCode(point);
        if (code.IsNull()) {
            continue;  // it was taken away with the old id
        }
        for (const auto& value : code->GetAttributeInstances()) {
            if (value->GetDescriptor()->GetName() == attribute) {
                value->SetValue(to);
            }
        }
    }
}

// Puts the points in order from the weld behind to the weld ahead, either of which may be missing.
// With points at 0, 10 and 20 and the weld behind at 25, the last point is nearer (5 against 25),
// so the result is 25, 20, 10, 0.
std::vector<GMP::Point3DC> ArrangeBend(std::vector<GMP::Point3DC> points, const std::optional<GMP::Point3DC>& behind,
                                       const std::optional<GMP::Point3DC>& ahead)
{
    const auto isNearerToFirst = [&points](const GMP::Point3DC& weld) {
        return points.empty() || GMP::PlanDistance(weld, points.front()) <= GMP::PlanDistance(weld, points.back());
    };
    // The weld behind decides when it is known, and the one ahead is asked only without it. With
    // no points nothing needs turning, and with neither weld the order stays.
    if (behind ? !isNearerToFirst(*behind) : ahead && isNearerToFirst(*ahead)) {
        std::ranges::reverse(points);
    }
    // The welds are added after the turning, so the comparison sees measured points only and the
    // welds keep their ends.
    if (behind) {
        points.insert(points.begin(), *behind);
    }
    if (ahead) {
        points.push_back(*ahead);
    }
    return points;
}

}  // namespace DCW
