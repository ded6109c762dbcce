/*
 * Adds to the cross section plot what the selected terrain model, the CAD meshes and the CAD lines
 * give between the outer nodes of the road, and tests points against those two limits. ModifyPlot
 * drives this: it clears the earlier additions, drops the measured point on the terrain, lets
 * CalcRoadLimits choose the limits and cuts the data along the line that joins them. The limit
 * tests work in job coordinates, while what is added to the plot is given as offset and height.
 * The limits are shared state, so CalcRoadLimits has to succeed before the tests and cuts can
 * return WP_OK.
 */
#include "ABL_DBCommonFunctions.h"
#include "API_Assert.h"
#include "GMP_PointCollection.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSectionEdge.h"
#include "WP_CrossSectionNode.h"
#include "WP_ObjectWizardModel.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_WorkingCorridor.h"

#include <algorithm>
#include <array>

namespace WP {
namespace {

/// Both limits lie on the section that is tested, up to rounding.
constexpr double s_dRounding = 0.0005;

/// At the limit, or from there in the direction in which the coordinate rises or falls.
bool IsPast(double value, double limit, bool rising)
{
    // On the way from a left limit at (100, 50) to a right one at (110, 40), x rises and y falls.
    // The point (99.9997, 50.0003) is still past the left limit, (99.99, 50.01) is not.
    return rising ? value >= limit - s_dRounding : value <= limit + s_dRounding;
}

bool IsWestOf(const GMP::Point3DC& a, const GMP::Point3DC& b)
{
    // With equal x the southern point counts as the western one, so a section that runs exactly
    // north still gets a definite order.
    return a.GetX() != b.GetX() ? a.GetX() < b.GetX() : a.GetY() < b.GetY();
}

/// How far along the normal, so that what lies left of the centreline is negative.
double GetOffset(const GMP::LineC& normal, double x, double y)
{
    const GMP::Point3DC& from = *normal.GetFromPoint();
    const GMP::Point3DC& to = *normal.GetToPoint();
    // The scalar product divided by the length is the distance from the start of the line to the
    // foot of the point: for a line from (0, 0) to (0, 5), the point (3, -2) gives -10 / 5 = -2.
    // The line must not have zero length.
    return ((x - from.GetX()) * (to.GetX() - from.GetX()) + (y - from.GetY()) * (to.GetY() - from.GetY())) /
           normal.GetLength();
}

GMP::RefCountPtrC<RCL::DtmC> GetSelectedDtm(const ConfigContainerC& configs)
{
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    return VERIFY(wizard != nullptr) ? wizard->GetDTM(wizard->GetSelectedDTMIndex()) : GMP::RefCountPtrC<RCL::DtmC>();
}

}  // namespace

int SetoutMethodI::CalcRoadLimits()
{
    // Cleared first, so that after a failure the queries answer WP_NotPossible instead of using
    // the limits of an earlier position.
    SetRoadLimits({}, {});
    SetoutModelC* const model = GetSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return WP_NotPossible;
    }
    const RCL::DoubleC corridor = GetHzWorkingCorridor();
    const auto& sections = *model->GetSectionCollection();
    NodeT left, right, node;
    GMP::RefCountPtrC<CrossSectionC> section;
    unsigned count = 0;
    // The search covers the nodes of all sections in the collection, so the two limits may come
    // from different sections. With a corridor of 10, nodes at -12, -4, 0 and 6 give the limits -4
    // and 6.
    for (unsigned i = 0; sections.GetItem(i, section); ++i) {
        for (unsigned j = 0; section->GetNode(j, node); ++j) {
            if (!node->IsInLayerSurface() || node->GetExtStatus(RCL::ALN_Horizontal) != RCL::EXT_None ||
                !(node->GetOffset().Abs() <= corridor) || !VERIFY(!node->GetBasePt().IsEmpty())) {
                continue;
            }
            ++count;
            // By offset: in a section that runs north rounding decides which easting is the smaller one.
            if (left.IsNull() || node->GetOffset() < left->GetOffset()) {
                left = node;
            }
            if (right.IsNull() || node->GetOffset() > right->GetOffset()) {
                right = node;
            }
        }
    }
    // The first node that passes becomes both limits, so a single one would leave no line to cut
    // along.
    if (count < 2) {
        return WP_NotPossible;
    }
    // From here on left means west, whatever the sign of the offset, because the limit tests
    // expect x to rise from left to right. If offsets grow towards the west, the node at -4 ends
    // up as the right limit.
    if (IsWestOf(right->GetBasePt(), left->GetBasePt())) {
        std::swap(left, right);
    }
    SetRoadLimits(left, right);
    return WP_OK;
}

// Tests x and y, each in the direction in which it runs towards the other limit. Where the section
// runs north, only y can decide: with limits at (100, 0) and (100, 10), the point (100, -3) passes
// on x and fails on y. If a limit or the point is missing, within keeps its old value.
int SetoutMethodI::IsPointWithinRoadLeftLimit(const GMP::Point3DC& point, bool& within) const
{
    if (m_pLeftLimit.IsNull() || m_pRightLimit.IsNull() || point.IsEmpty()) {
        return WP_NotPossible;
    }
    const GMP::Point3DC left = m_pLeftLimit->GetBasePt();
    const GMP::Point3DC right = m_pRightLimit->GetBasePt();
    within = IsPast(point.GetX(), left.GetX(), true) && IsPast(point.GetY(), left.GetY(), right.GetY() > left.GetY());
    return WP_OK;
}

int SetoutMethodI::IsPointWithinRoadRightLimit(const GMP::Point3DC& point, bool& within) const
{
    if (m_pLeftLimit.IsNull() || m_pRightLimit.IsNull() || point.IsEmpty()) {
        return WP_NotPossible;
    }
    const GMP::Point3DC left = m_pLeftLimit->GetBasePt();
    const GMP::Point3DC right = m_pRightLimit->GetBasePt();
    // With equal y at both limits, this test asks for a rising y and the left one for a falling y.
    // Together they hold y to the common value within the rounding, and x decides.
    within =
        IsPast(point.GetX(), right.GetX(), false) && IsPast(point.GetY(), right.GetY(), right.GetY() <= left.GetY());
    return WP_OK;
}

int SetoutMethodI::IsPointWithinRoadLimits(const GMP::Point3DC& point, bool& within) const
{
    // Set before the tests, so that the caller reads false even when WP_NotPossible is returned.
    within = false;
    bool withinLeft = false;
    bool withinRight = false;
    if (IsPointWithinRoadLeftLimit(point, withinLeft) != WP_OK ||
        IsPointWithinRoadRightLimit(point, withinRight) != WP_OK) {
        return WP_NotPossible;
    }
    within = withinLeft && withinRight;
    return WP_OK;
}

// On failure inside may be left as it was, so the caller should give it a value first and check
// the result.
int SetoutMethodI::IsMeasuredPosWithinRoadLimits(bool& inside) const
{
    const SetoutModelC* const model = GetSetoutModel();
    if (!VERIFY(model != nullptr) || !VERIFY(!model->GetPt3D(MVI_ActPnt).IsEmpty())) {
        return WP_NotPossible;
    }
    return IsPointWithinRoadLimits(model->GetPt3D(MVI_ActPnt), inside);
}

// The line runs from the western to the eastern limit; TrimOutsideLimitPart relies on this
// direction to order its ends.
int SetoutMethodI::GetCrossSectionRoadBorders(GMP::LineC& line) const
{
    if (m_pLeftLimit.IsNull() || m_pRightLimit.IsNull()) {
        return WP_NotPossible;
    }
    line.SetFromPoint(m_pLeftLimit->GetBasePt());
    line.SetToPoint(m_pRightLimit->GetBasePt());
    return WP_OK;
}

// Shortens a piece in place to the part between the limits. The first two points hold offset and
// height, the other two are the same ends in job coordinates and serve for the tests. Nothing is
// moved before all tests are done, so WP_NotPossible leaves both ends unchanged.
int SetoutMethodI::TrimOutsideLimitPart(GMP::Point3DC& first, GMP::Point3DC& second, const GMP::Point3DC& firstInJob,
                                        const GMP::Point3DC& secondInJob) const
{
    struct EndT {
        GMP::Point3DC* m_pInSection;
        const GMP::Point3DC* m_pInJob;
        bool m_bWithinLeft = false;
        bool m_bWithinRight = false;
    };
    EndT left{&first, &firstInJob};
    EndT right{&second, &secondInJob};
    GMP::LineC borders;
    if (GetCrossSectionRoadBorders(borders) != WP_OK) {
        return WP_NotPossible;
    }
    if (GetOffset(borders, secondInJob.GetX(), secondInJob.GetY()) <
        GetOffset(borders, firstInJob.GetX(), firstInJob.GetY())) {
        // This swaps the pointers and not the points: left now refers to the western end, while
        // the caller's first and second keep their own order.
        std::swap(left, right);
    }
    for (EndT* const end : {&left, &right}) {
        if (!VERIFY(IsPointWithinRoadLeftLimit(*end->m_pInJob, end->m_bWithinLeft) == WP_OK) ||
            !VERIFY(IsPointWithinRoadRightLimit(*end->m_pInJob, end->m_bWithinRight) == WP_OK)) {
            return WP_NotPossible;
        }
    }
    // Only an eastern end beyond the left limit, or a western end beyond the right one, rules out
    // an overlap. An end that is merely outside the limit on its own side is moved below.
    if (!right.m_bWithinLeft || !left.m_bWithinRight) {
        return WP_NotPossible;  // all of it lies outside
    }
    const auto moveTo = [&](const RCL::SectionNodeC& limit, GMP::Point3DC& end) {
        const GMP::Point3DC& a = *left.m_pInSection;
        const GMP::Point3DC& b = *right.m_pInSection;
        const double offset = limit.GetOffset().GetDbl();
        // The height follows the straight line between the ends: from (2, 10) to (6, 12), a limit
        // at offset 5 gives 10 + 3 * 2 / 4 = 11.5. The second move may use an end that was already
        // moved, since that end still lies on the same line. The ends must differ in offset.
        const double height = a.GetY() + (offset - a.GetX()) * (b.GetY() - a.GetY()) / (b.GetX() - a.GetX());
        end = GMP::Point3DC(offset, height, GMP::UNDEFINED);
    };
    if (!left.m_bWithinLeft) {
        moveTo(*m_pLeftLimit, *left.m_pInSection);
    }
    if (!right.m_bWithinRight) {
        moveTo(*m_pRightLimit, *right.m_pInSection);
    }
    return WP_OK;
}

// Goes round the three sides and joins the first two distinct crossings to a terrain edge. When it
// returns false, edge is null.
bool SetoutMethodI::CutTriangle(const GMP::TriangleC& triangle, const GMP::LineC& line, bool trim,
                                GMP::RefCountPtrC<RCL::SectionEdgeC>& edge) const
{
    constexpr double samePlace = 1e-6;

    edge = {};
    std::array<GMP::Point3DC, 4> ring;
    if (!VERIFY(!line.IsEmpty()) || !triangle.IsValid() || !triangle.GetVertices(ring.data())) {
        return false;
    }
    // Repeating the first vertex closes the ring, so the third side needs no special case.
    ring[3] = ring[0];

    GMP::Point3DC first, firstInJob;
    for (std::size_t i = 0; i < 3; ++i) {
        GMP::LineC side;
        GMP::PointCollectionC crossings;
        GMP::Point3DC inJob;
        double offset = 0.0;
        double along = 0.0;
        if (side.Create(ring[i], ring[i + 1]) != S_OK ||
            line.Intersect(side, crossings, GMP::SegmentC::IS_Other) != S_OK ||
            !crossings.GetItem(0, inJob, &offset, &along)) {
            continue;
        }
        // Interpolated along the side: one of length 4 that climbs from 10 to 12 and is met 1 from
        // its start gives 10.5.
        const double height = ring[i].GetZ() + (ring[i + 1].GetZ() - ring[i].GetZ()) * along / side.GetLength();
        GMP::Point3DC second(offset, height, GMP::UNDEFINED);
        if (first.IsEmpty()) {
            first = second;
            firstInJob = inJob;
            continue;
        }
        // A line through a vertex meets two sides in the same place.
        if (GMP::PlanDistance(first, second) < samePlace ||
            (trim && TrimOutsideLimitPart(first, second, firstInJob, inJob) != WP_OK)) {
            // The first crossing is kept and paired with the next side. If the line passes through
            // the vertex between the first two sides, the third side supplies the other end.
            continue;
        }
        edge = GMP::RefCountPtrC<RCL::SectionEdgeC>(new CrossSectionEdgeC(
            first.GetX(), first.GetY(), second.GetX(), second.GetY(), CrossSectionEdgeC::UT_Terrain, GMP::UNDEFINED));
        return true;
    }
    return false;
}

// Draws the cut through the whole triangle, without trimming it to the limits. Which triangle is
// current depends on the drop that ModifyPlot does beforehand.
void SetoutMethodI::CutCurrentTriangle(const GMP::LineC& line, CrossSectionC* section) const
{
    const auto dtm = GetSelectedDtm(*ConfigContainerC::Instance());
    if (dtm.IsNull() || line.IsEmpty()) {
        return;
    }
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
    if (CutTriangle(dtm->GetCurrentTriangle(), line, false, edge)) {
        section->AddAdditionalEdge(edge);
    }
}

// The cut runs from limit to limit, so its result needs no trimming. Without a selected terrain
// model nothing is added and the result is still WP_OK.
int SetoutMethodI::CreateEdges(const GMP::LineC& normal, CrossSectionC* section, bool fromMesh) const
{
    GMP::LineC borders;
    if (const int result = GetCrossSectionRoadBorders(borders); result != WP_OK) {
        return result;
    }
    const GMP::Point3DC& from = *borders.GetFromPoint();
    const GMP::Point3DC& to = *borders.GetToPoint();
    std::vector<ABL::DBCommonFunctionsC::EdgeT> cuts;
    std::vector<unsigned> colours;
    if (fromMesh) {
        ABL::DBCommonFunctionsC::GetCadMeshCut(from.GetX(), from.GetY(), to.GetX(), to.GetY(), cuts, colours);
    } else if (const auto dtm = GetSelectedDtm(*ConfigContainerC::Instance()); !dtm.IsNull()) {
        if (const auto terrain = dtm->GetTerrainModel(); !terrain.IsNull()) {
            ABL::DBCommonFunctionsC::GetDtmCut(from.GetX(), from.GetY(), to.GetX(), to.GetY(), cuts, colours,
                                               terrain.Get());
            // Filling keeps the number of entries, so each cut still has its colour.
            std::ranges::fill(colours, dtm->GetColour());
        }
    }
    VERIFY(cuts.size() == colours.size());
    for (std::size_t i = 0; i < cuts.size(); ++i) {
        const auto& [x1, y1, height1, x2, y2, height2] = cuts[i];
        // Offsets are taken along the normal and not along the borders, so they count from the
        // start of the normal instead of from the left limit.
        const GMP::RefCountPtrC<CrossSectionEdgeC> edge(new CrossSectionEdgeC(
            GetOffset(normal, x1, y1), height1, GetOffset(normal, x2, y2), height2,
            fromMesh ? CrossSectionEdgeC::UT_Drawing : CrossSectionEdgeC::UT_Terrain, GMP::UNDEFINED));
        // If there are fewer colours than cuts, the remaining edges are still added, with the
        // colour they were constructed with.
        if (i < colours.size()) {
            edge->SetColor(colours[i]);
        }
        section->AddAdditionalEdge(edge);
    }
    return WP_OK;
}

int SetoutMethodI::CreateEdgesFromDTMCuts(const GMP::LineC& normal, CrossSectionC* section) const
{
    return CreateEdges(normal, section, false);
}

int SetoutMethodI::CreateEdgesFromCadMeshCuts(const GMP::LineC& normal, CrossSectionC* section) const
{
    return CreateEdges(normal, section, true);
}

// A CAD line that crosses the section between the limits becomes a single node, where terrain and
// meshes give edges. Colours are paired by index as in CreateEdges.
int SetoutMethodI::CreatePointsFromCadLineCuts(const GMP::LineC& normal, CrossSectionC* section) const
{
    GMP::LineC borders;
    if (const int result = GetCrossSectionRoadBorders(borders); result != WP_OK) {
        return result;
    }
    const GMP::Point3DC& from = *borders.GetFromPoint();
    const GMP::Point3DC& to = *borders.GetToPoint();
    std::vector<std::array<double, 3>> crossings;
    std::vector<unsigned> colours;
    ABL::DBCommonFunctionsC::GetCadLineCrossings(from.GetX(), from.GetY(), to.GetX(), to.GetY(), crossings, colours);
    VERIFY(crossings.size() == colours.size());
    for (std::size_t i = 0; i < crossings.size(); ++i) {
        const auto& [x, y, height] = crossings[i];
        const GMP::RefCountPtrC<CrossSectionNodeC> node(
            new CrossSectionNodeC(GetOffset(normal, x, y), height, CrossSectionNodeC::UT_Drawing));
        if (i < colours.size()) {
            node->SetColor(colours[i]);
        }
        section->AddAdditionalNode(node);
    }
    return WP_OK;
}

void SetoutMethodI::ModifyPlot()
{
    SetoutModelC* const model = GetSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return;
    }
    const auto section = model->GetSection();
    if (section.IsNull()) {
        return;
    }
    // Each run adds its nodes and edges anew, so without this those of earlier runs would pile up
    // in the section.
    section->RemoveAdditionalNodes();
    section->RemoveAdditionalEdges();
    model->FillPlotCrossSection();
    const GMP::LineC normal = model->GetLine(MVI_ActOffLineCtl);
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    // The plot itself has been refilled by now; only the additions are left out here.
    if (configs.GetActiveSetoutType() == SO_CheckDtm || normal.IsEmpty()) {
        return;
    }
    const GMP::Point3DC point = model->GetPt3D(MVI_ActPnt);
    const auto dtm = GetSelectedDtm(configs);
    if (!dtm.IsNull()) {
        // Other heights may have been asked for since; the triangle under the point is drawn.
        RCL::DropResultC drop;
        // The result is not read; the call is made for the triangle that CutCurrentTriangle asks
        // for later.
        dtm->Drop(point, drop);
    }
    if (CalcRoadLimits() != WP_OK) {
        // Without limits there is no border line to cut along, so the terrain is shown by this one
        // triangle only.
        CutCurrentTriangle(normal, section.Get());
        return;
    }
    bool isInside = false;
    if (IsMeasuredPosWithinRoadLimits(isInside) != WP_OK) {
        return;
    }
    if (!dtm.IsNull()) {
        CreateEdgesFromDTMCuts(normal, section.Get());
        // The terrain cut ends at the limits, so for a point outside them the triangle under it is
        // added separately.
        if (!isInside) {
            CutCurrentTriangle(normal, section.Get());
        }
    }
    // The drawing is done inside VERIFY, which therefore has to evaluate its argument in every
    // build. The limits were set above, so WP_OK is expected.
    VERIFY(CreateEdgesFromCadMeshCuts(normal, section.Get()) == WP_OK);
    VERIFY(CreatePointsFromCadLineCuts(normal, section.Get()) == WP_OK);
}

}  // namespace WP
