/*
 * Works on the points, lines and terrain models of a job for other code: it converts, deletes and
 * copies points, rebuilds lines whose points have moved, and cuts terrain along a line.
 * DeletePoint and CopyPoint write inside StoreWhole, while UpdateFeature sets the geometry with no
 * such bracket of its own. A rebuild goes down from the feature through its paths to single
 * segments, and one segment that cannot be made stops it all. The terrain model in use is the only
 * state kept between calls.
 */
#include "ABL_DBCommonFunctions.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_GridConverter.h"
#include "ABL_PointMean.h"
#include "API_HostTexts.h"
#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Point3D.h"
#include "GMP_Polycurve.h"
#include "GMP_TerrainModel.h"
#include "GMP_Triangle.h"
#include "GMP_Undefined.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFeature.h"
#include "ODM_DbSelectedLayerAccessor.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"

#include <algorithm>
#include <cmath>

namespace ABL {

bool DBCommonFunctionsC::MapPosition2GeoPoint(const SDI::PositionC& position, GMP::Point3DC& out)
{
    // The conversion changes the position it is given, so it gets a copy. On failure out keeps its
    // former value.
    SDI::PositionC inGrid = position;
    if (inGrid.GetCoordinates().IsEmpty() || !GridConverterC().ToLocalGrid(inGrid)) {
        return false;
    }
    out = GMP::Point3DC(inGrid.GetEasting(), inGrid.GetNorthing(), inGrid.GetHeight());
    return true;
}

bool DBCommonFunctionsC::GetPoint3dFromTechPointRef(const ODM::DbTechnicalPointRefC& point, GMP::Point3DC& out, int,
                                                    int withHeight)
{
    // Only a withHeight of 1 refuses a point without height. With any other value the caller has
    // to expect an undefined Z in out.
    GMP::Point3DC found;
    if (point.IsNull() || !MapPosition2GeoPoint(point->GetPosition(), found) ||
        (withHeight == 1 && GMP::IsNAN(found.GetZ()))) {
        return false;
    }
    out = found;
    return true;
}

int DBCommonFunctionsC::DeletePoint(ODM::DbDatabaseC* job, const ODM::DbTechnicalPointRefC& point, bool)
{
    // A point that belongs to another job is refused here, before anything is written.
    if (job == nullptr || point.IsNull() || !job->Holds(point)) {
        return OD_DeleteFailed;
    }
    const bool isDeleted = ODM::StoreWhole(job, [&] { DeleteRecord(point); });
    return isDeleted ? OD_DeleteSuccess : OD_DeleteFailed;
}

int DBCommonFunctionsC::DeletePoint(ODM::DbDatabaseC* job, unsigned uniqueId, bool)
{
    // If nothing is found under the id, the null reference makes the other overload answer
    // OD_DeleteFailed.
    return job != nullptr ? DeletePoint(job, ODM::DbTechnicalPointExtentC(job).Find(uniqueId)) : OD_DeleteFailed;
}

ODM::DbTechnicalPointRefC DBCommonFunctionsC::CopyPoint(ODM::DbDatabaseC* from, ODM::DbDatabaseC* to,
                                                        const ODM::DbTechnicalPointRefC& point)
{
    if (from == nullptr || to == nullptr || point.IsNull() || !from->Holds(point)) {
        return {};
    }
    // Set inside the store, but handed out only if the store succeeds, so no caller gets a
    // reference to a copy that was not kept.
    ODM::DbTechnicalPointRefC copy;
    return ODM::StoreWhole(to, [&] { copy = ODM::DbTechnicalPointExtentC(to).Find(to->Copy(point)); })
               ? copy
               : ODM::DbTechnicalPointRefC();
}

bool DBCommonFunctionsC::IsPointIdUsable(const StringC& id, ODM::DbDatabaseC*)
{
    // The id needs at least one character, at most MAX_POINT_ID_SIZE, and none of the listed ones,
    // tab and line feed included.
    const bool isUsable = !id.IsEmpty() && id.GetLength() <= ODM::DbAbstractPointC::MAX_POINT_ID_SIZE &&
                          std::wcspbrk(id.c_str(), L"\"*,:<>?\\|\t\n") == nullptr;
    if (!isUsable) {
        // An empty id could not be shown in the message, so the label of the field stands in for
        // it.
        GUI::ShowHostMessage(HT_CheckInput, {id.IsEmpty() ? StringC(0, HT_PointId) : id});
    }
    return isUsable;
}

StringC DBCommonFunctionsC::GetPointName(const ODM::DbTechnicalPointRefC& point)
{
    return point.IsNull() ? StringC() : point->GetName();
}

GMP::RefCountPtrC<GMP::PolycurveC> DBCommonFunctionsC::FindLine(ODM::DbDatabaseC* job, const StringC& id)
{
    const auto feature = job != nullptr ? ODM::DbFeatureC::Find(job, id) : ODM::DbFeatureRefC();
    if (feature.IsNull()) {
        return {};
    }
    const auto geometry = feature->GetGeometry();
    // Geometry of another kind fails the cast and gives null, just like an unknown id.
    return GMP::RefCountPtrC<GMP::PolycurveC>(dynamic_cast<GMP::PolycurveC*>(geometry.Get()));
}

ODM::DbFeatureRefC DBCommonFunctionsC::GetDataJobLine()
{
    ODM::DbDatabaseC* job = AppSystemInfoC::Instance()->GetJobDatabase(AppSystemInfoC::JM_DataJob);
    // The line is the one whose id is stored as the selected layer of the data job; without such a
    // job or id the result is null.
    unsigned id = 0;
    return job != nullptr && ODM::DbSelectedLayerAccessorC(job).LoadSelectedLayerId(id)
               ? ODM::DbFeatureExtentC(job).Find(id)
               : ODM::DbFeatureRefC();
}

namespace {

/// Puts the vertex where its job point stands now; false when it stood there already or the point has gone.
bool BringUpToDate(ODM::DbDatabaseC* job, GMP::Point3DC& vertex)
{
    // A vertex id of 0 means that no job point belongs to the vertex, which then stays where it
    // is.
    const auto point = vertex.GetVertexId() != 0 ? ODM::DbTechnicalPointExtentC(job).Find(vertex.GetVertexId())
                                                 : ODM::DbTechnicalPointRefC();
    GMP::Point3DC place;
    // Asked for without height, so that a point that has none still moves its vertex.
    if (!DBCommonFunctionsC::GetPoint3dFromTechPointRef(point, place, 0, 0) || place == vertex) {
        return false;
    }
    // The place was built from coordinates alone. Without its id the vertex could not be matched
    // with its point at the next update.
    place.SetVertexId(vertex.GetVertexId());
    vertex = place;
    return true;
}

/// Keeps radius and turn, and stays beyond a half circle when it was; null over too long a chord.
std::unique_ptr<GMP::SegmentC> MakeArc(const GMP::CircularArcC& old, const GMP::Point3DC& from, const GMP::Point3DC& to)
{
    constexpr double tolerance = 1e-6;

    auto made = std::make_unique<GMP::CircularArcC>();
    const bool isClockwise = old.IsClockwise();
    // With both ends in one place the radius does not tell where the centre lies, so the centre
    // moves as far as the start did. If the start goes from (15, 0) to (16, 2), a centre at (10,
    // 0) goes to (11, 2).
    if (GMP::PlanDistance(from, to) == 0.0) {
        const GMP::Point3DC& before = *old.GetFromPoint();
        const GMP::Point3DC centre = old.GetCenter();
        const GMP::Point3DC moved(centre.GetX() + from.GetX() - before.GetX(),
                                  centre.GetY() + from.GetY() - before.GetY(), GMP::UNDEFINED);
        return made->Create(from, to, moved, isClockwise) == S_OK ? std::move(made) : nullptr;
    }
    // Half a circle of radius 10 is about 31.4 long, so an arc of 40 is a long one. The tolerance
    // keeps an exact half circle from counting as long through rounding. A long clockwise arc is
    // first made anticlockwise to get its centre, then made again clockwise around it.
    const bool isLong = old.GetLength() > GMAT::PI * std::abs(old.GetRadius()) + tolerance;
    // The shorter arc of the other turn has the centre of the longer one.
    const bool isMade = made->Create(from, to, old.GetRadius(), isClockwise != isLong) == S_OK &&
                        (!isLong || made->Create(from, to, made->GetCenter(), isClockwise) == S_OK);
    return isMade ? std::move(made) : nullptr;
}

/// The same kind of segment between other ends; null when there is none.
std::unique_ptr<GMP::SegmentC> MakeSegment(const GMP::SegmentC& old, const GMP::Point3DC& from, const GMP::Point3DC& to)
{
    if (const auto* arc = dynamic_cast<const GMP::CircularArcC*>(&old)) {
        // An arc defined by a point in its middle keeps that point and gets a new radius; the
        // others keep their radius.
        if (arc->GetDefinition() != GMP::CircularArcC::AD_Middle) {
            return MakeArc(*arc, from, to);
        }
        auto made = std::make_unique<GMP::CircularArcC>();
        return made->Create(from, arc->GetDefinitionPoint(), to) == S_OK ? std::move(made) : nullptr;
    }
    if (dynamic_cast<const GMP::LineC*>(&old) != nullptr) {
        return std::make_unique<GMP::LineC>(from, to);
    }
    // For any other kind of segment the caller gives up the whole line.
    return nullptr;
}

/// False when a segment does not fit between its points any more.
bool UpdatePath(ODM::DbDatabaseC* job, const GMP::PathC& path, GMP::PathC& updated, bool& hasChanged)
{
    GMP::RefCountPtrC<GMP::SegmentC> segment;
    for (unsigned i = 0; path.GetSegment(i, segment) == S_OK; ++i) {
        // Empty segments are left out, but that alone does not count as a change.
        if (segment->IsEmpty()) {
            continue;
        }
        // Copies, since BringUpToDate writes into the vertex and the old path has to stay as it
        // is.
        GMP::Point3DC from = *segment->GetFromPoint();
        GMP::Point3DC to = *segment->GetToPoint();
        // Both ends are brought up to date before the test. Within one condition, a moved start
        // would keep the end from being looked at.
        const bool fromMoved = BringUpToDate(job, from);
        const bool toMoved = BringUpToDate(job, to);
        if (!fromMoved && !toMoved) {
            updated.AddSegment(*segment);
            continue;
        }
        const auto moved = MakeSegment(*segment, from, to);
        if (moved == nullptr) {
            // The path is only half filled now; UpdateFeature drops it.
            return false;
        }
        updated.AddSegment(*moved);
        hasChanged = true;
    }
    return true;
}

}  // namespace

bool DBCommonFunctionsC::UpdateFeature(const ODM::DbFeatureRefC& feature, ODM::DbDatabaseC* job)
{
    const auto line =
        feature.IsNull() ? GMP::RefCountPtrC<GMP::PolycurveC>() : feature->GetGeometry().Cast<GMP::PolycurveC>();
    if (line.IsNull()) {
        return false;
    }
    // Cloned rather than made anew, so that the line keeps its class and what is not part of its
    // paths.
    GMP::RefCountPtrC<GMP::PolycurveC> updated(line->Clone());
    // The qualified call clears only what PolycurveC itself clears, even if the line is of a
    // derived class.
    updated->PolycurveC::Clear();  // a profile stays
    bool hasChanged = false;
    GMP::RefCountPtrC<GMP::PathC> path;
    for (unsigned i = 0; line->GetPath(i, path) == S_OK; ++i) {
        GMP::PathC updatedPath;
        if (!UpdatePath(job, *path, updatedPath, hasChanged)) {
            // Nothing has been set yet, so the feature keeps its former geometry. The caller
            // cannot tell this from a line that needed no change.
            return false;
        }
        updated->AddPath(updatedPath);
    }
    if (hasChanged) {
        feature->SetGeometry(GMP::RefCountPtrC<GMP::GeometryBaseC>(updated.Get()));
    }
    return hasChanged;
}

namespace {

// Job, id and revision tell whether the model is still the current one; colour and model are what
// was read for them.
struct TerrainT {
    ODM::DbDatabaseC* m_pJob = nullptr;
    unsigned m_uId = 0;
    unsigned m_uRevision = 0;
    unsigned m_uColour = 0;
    GMP::RefCountPtrC<GMP::TerrainModelC> m_pModel = {};
};

/// The terrain model in use, read again only when its job has changed: sections are cut by the hundred.
GMP::RefCountPtrC<GMP::TerrainModelC> GetTerrain(unsigned& colour)
{
    // Never deleted, so no destructor runs for it when the program ends.
    static auto& kept = *new TerrainT;
    ODM::DbDatabaseC* job = nullptr;
    unsigned id = 0;
    if (!AppSystemInfoC::Instance()->GetActiveDtm(job, id)) {
        // The caller's colour stays as it was.
        return {};
    }
    if (kept.m_pJob != job || kept.m_uId != id || kept.m_uRevision != job->GetRevision()) {
        const auto record = ODM::DbDtmExtentC(job).Find(id);
        // The key is kept even if there is no such record. The null model then answers further
        // calls until job, id or revision differs.
        kept = {job, id, job->GetRevision(), 0, {}};
        if (!record.IsNull()) {
            kept.m_uColour = record->GetColour();
            kept.m_pModel = record->GetGeometry().Cast<GMP::TerrainModelC>();
        }
    }
    colour = kept.m_uColour;
    return kept.m_pModel;
}

}  // namespace

void DBCommonFunctionsC::GetDtmCut(double x1, double y1, double x2, double y2, std::vector<EdgeT>& edges,
                                   std::vector<unsigned>& colours, const GMP::TerrainModelC* chosen)
{
    // Emptied before any return, so a cut that finds nothing leaves no edges of an earlier one.
    // Afterwards each edge has its colour at the same index.
    edges.clear();
    colours.clear();
    // Holds for a chosen model; GetTerrain puts the stored colour in its place for the one in use.
    unsigned colour = 0xFF000000;
    // Holds a reference to the model for as long as the plain pointer below is used.
    const auto inUse = chosen == nullptr ? GetTerrain(colour) : GMP::RefCountPtrC<GMP::TerrainModelC>();
    const GMP::TerrainModelC* const terrain = chosen != nullptr ? chosen : inUse.Get();
    const double length = std::hypot(x2 - x1, y2 - y1);
    // Written as a negation so that a length that is not a number ends here too.
    if (terrain == nullptr || !(length > 0.0)) {
        return;
    }
    const double dx = (x2 - x1) / length;
    const double dy = (y2 - y1) / length;
    GMP::TriangleC triangle;
    for (const unsigned i : terrain->FindTrianglesAlong(x1, y1, x2, y2)) {
        GMP::Point3DC corners[3];
        if (!terrain->GetTriangle(i, triangle) || !triangle.GetVertices(corners)) {
            continue;
        }
        // Distances of the corners along the line from its start, and across it, positive to the
        // left. For a line from (0, 0) to (10, 0) the corner (3, 2) has 3 along and 2 across.
        double along[3], across[3];
        for (int k = 0; k < 3; ++k) {
            along[k] = (corners[k].GetX() - x1) * dx + (corners[k].GetY() - y1) * dy;
            across[k] = (corners[k].GetX() - x1) * -dy + (corners[k].GetY() - y1) * dx;
        }
        // Where the triangle's sides cross the line: along it, and how high.
        std::vector<std::pair<double, double>> crossings;
        for (int k = 0; k < 3; ++k) {
            const int next = (k + 1) % 3;
            // A corner exactly on the line counts with the right side, so a triangle gives two
            // crossings or none. The two values also always differ here, and the division below
            // never meets zero.
            if ((across[k] > 0.0) != (across[next] > 0.0)) {
                // With 2 and -3 across, the part is 2 / 5 = 0.4. Between 3 and 8 along and heights
                // of 100 and 110, the crossing lies at 5 with a height of 104.
                const double part = across[k] / (across[k] - across[next]);
                crossings.emplace_back(along[k] + (along[next] - along[k]) * part,
                                       corners[k].GetZ() + (corners[next].GetZ() - corners[k].GetZ()) * part);
            }
        }
        if (crossings.size() != 2) {
            continue;
        }
        // Pairs sort by their first value, the distance along the line, so from is never behind
        // to.
        std::ranges::sort(crossings);
        const auto [from, fromHeight] = crossings[0];
        const auto [to, toHeight] = crossings[1];
        // Leaves out what lies before or behind the line. A triangle touched in one point goes
        // too, which keeps getHeight from dividing by zero.
        if (to <= 0.0 || from >= length || to <= from) {
            continue;
        }
        const auto getHeight = [&, from = from, to = to, low = fromHeight, high = toHeight](double place) {
            return low + (high - low) * (place - from) / (to - from);
        };
        // Cuts the edge to the ends of the line and takes the heights there. On a line of length
        // 5, an edge from -2 to 6 with heights 10 and 18 becomes 0 to 5 with heights 12 and 17.
        const double start = std::max(from, 0.0);
        const double end = std::min(to, length);
        edges.push_back(
            {x1 + dx * start, y1 + dy * start, getHeight(start), x1 + dx * end, y1 + dy * end, getHeight(end)});
        colours.push_back(colour);
    }
}

void DBCommonFunctionsC::GetCadMeshCut(double, double, double, double, std::vector<EdgeT>& edges,
                                       std::vector<unsigned>& colours)
{
    // Jobs hold no CAD meshes here.
    edges.clear();
    colours.clear();
}

void DBCommonFunctionsC::GetCadLineCrossings(double, double, double, double, std::vector<std::array<double, 3>>& points,
                                             std::vector<unsigned>& colours)
{
    // A caller that uses its lists again finds nothing of an earlier cut in them.
    points.clear();
    colours.clear();
}

}  // namespace ABL
