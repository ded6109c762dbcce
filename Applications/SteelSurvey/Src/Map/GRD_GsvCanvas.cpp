/*
 * Draws columns and measuring results on the map and turns a tap on an outline into the selection
 * of the column's point. Two maps belong together: one leads from a point's key to the id of its
 * outline, the other from that id to the column and its axes, and both have to change together.
 * Results are kept apart by their ids so that they can be cleared without touching the columns.
 * SetGsvCtrl has to come before drawing, zooming or activating, as it provides the view and its
 * data manager.
 */
#include "GRD_GsvCanvas.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "GMP_Extent.h"
#include "GMP_Polycurve.h"
#include "GMP_Segment.h"
#include "GRD_AppId.h"
#include "GSV_GeospatialViewCtrl.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <utility>

namespace GRD {
namespace {

/// How far axes reach over the sides, both ends together, and the least that a zoomed map shows around a centre.
constexpr double MARGIN = 0.2;

/// What is nearer to each other can't be told apart on the map.
constexpr double SAME_PLACE = 0.1;

enum ArrowStyleT { AS_ToSecond = 3, AS_BothEnds = 6 };

GSV::ObjectKeyC GetPointKey(const Column& column)
{
    // Columns without a stored point share the empty key, so at most one of them is on the map at
    // a time.
    const auto point = column.GetTechPoint();
    return point.IsNull() ? GSV::ObjectKeyC()
                          : GSV::ObjectKeyC{point.GetDatabase(), GSV::OT_Point, point.GetUniqueId()};
}

void AddPlaces(std::vector<Point>& places, const Column& column)
{
    const Point center = column.GetCenter();
    if (!center.IsEmpty()) {
        // Two opposite corners around the centre give even a lone centre a box with some size:
        // (10, 20) becomes (9.8, 19.8) and (10.2, 20.2).
        places.emplace_back(center.GetX() - MARGIN, center.GetY() - MARGIN);
        places.emplace_back(center.GetX() + MARGIN, center.GetY() + MARGIN);
    }
    const auto& corners = column.GetCornersCalculated();
    places.insert(places.end(), corners.begin(), corners.end());
    for (const Line& axis : {column.GetAxisA(), column.GetAxisB()}) {
        if (!axis.IsEmpty()) {
            const Line drawn = axis.Enlarge(MARGIN);
            places.push_back(drawn.GetStart());
            places.push_back(drawn.GetEnd());
        }
    }
}

}  // namespace

void GsvCanvas::SetGsvCtrl(GSV::GeospatialViewCtrlC* gsv)
{
    if (VERIFY(gsv != nullptr)) {
        m_gsv = gsv;
        m_appDM = gsv->GetAppDataManager();
        m_selectionObserver.Attach(gsv->GetSelection()->GetSubject());
    }
}

// Columns.

void GsvCanvas::DrawColumns(const ColumnVecT& columns)
{
    API::Log(LOG, 3, "GsvCanvas.DrawColumns: %d", static_cast<int>(columns.size()));
    std::ranges::for_each(columns, [this](const ColumnPtrT& column) { DrawColumn(column, ColumnSide); });
}

void GsvCanvas::DrawColumn(const ColumnPtrT& column, const char* colour)
{
    // Without exactly four calculated corners there is no outline. The return comes before the
    // removal, so a column drawn earlier stays on the map.
    if (!VERIFY(m_appDM != nullptr) || !VERIFY(column != nullptr) || column->GetCornersCalculated().size() != 4) {
        return;
    }
    GsvColumn drawn{column, GetPointKey(*column), {}};
    // Drawing again replaces what is there under the same key. As unstored columns share the empty
    // key, a new one also takes the place of another unstored one.
    if (m_outlines.contains(drawn.PointKey)) {
        RemoveColumn(column);
    }
    // The outline can be selected, the axes below can't, so a tap on a column leads to the id that
    // m_Columns knows.
    const int outline = m_appDM->AddPolyline(*column->ToPolycurve(), GSV::LS_Solid, colour, StringC(),
                                             GSV::ADF_Selectable | GSV::ADF_NoFit);
    for (const Line& axis : {column->GetAxisA(), column->GetAxisB()}) {
        if (!axis.IsEmpty()) {
            drawn.Axes.push_back(m_appDM->AddSegment(*axis.Enlarge(MARGIN).ToGMP(), GSV::LS_Dashed, ColumnSide,
                                                     StringC(), GSV::ADF_NoFit));
        }
    }
    API::Log(LOG, 3, "Column: %S SideGsvId: %d", column->GetName(), outline);
    // Has to come before the next line, which moves the key away together with the rest.
    m_outlines[drawn.PointKey] = outline;
    m_Columns[outline] = std::move(drawn);
}

/// A column that has been stored since it was drawn is still the one without a point.
std::unordered_map<int, GsvCanvas::GsvColumn>::iterator GsvCanvas::FindOutline(const ColumnPtrT& column)
{
    if (const auto found = m_outlines.find(GetPointKey(*column)); found != m_outlines.end()) {
        return m_Columns.find(found->second);
    }
    // The empty key doesn't tell which column it was, so the object itself is compared.
    const auto unstored = m_outlines.find(GSV::ObjectKeyC());
    return unstored != m_outlines.end() && m_Columns[unstored->second].Drawn == column
               ? m_Columns.find(unstored->second)
               : m_Columns.end();
}

// Takes outline and axes off the map but leaves both lookups to the caller: ClearColumns is
// looping over m_Columns while it calls this. The id has to be in m_Columns.
void GsvCanvas::RemoveOutline(int id)
{
    VERIFY(m_appDM->RemoveAppData(id));
    for (const int axis : m_Columns[id].Axes) {
        VERIFY(m_appDM->RemoveAppData(axis));
    }
    // Forgotten here, or ClearResults would recolour an outline that is gone.
    if (id == m_iResultsColumn) {
        m_iResultsColumn = 0;
    }
}

void GsvCanvas::RemoveColumn(const ColumnPtrT& column)
{
    if (const auto found = FindOutline(column); found != m_Columns.end()) {
        RemoveOutline(found->first);
        // Uses the key the column was drawn under, which differs from its present one if it was
        // stored since. It is read from the entry that the next line erases, so the order matters.
        m_outlines.erase(found->second.PointKey);
        m_Columns.erase(found);
    }
}

void GsvCanvas::ClearColumns()
{
    for (const auto& [outline, column] : m_Columns) {
        RemoveOutline(outline);
    }
    m_Columns.clear();
    m_outlines.clear();
}

void GsvCanvas::ZoomToColumn(const ColumnPtrT& column)
{
    ShowBox({column});
}

void GsvCanvas::ZoomToColumns(const ColumnVecT& columns)
{
    ShowBox(columns);
}

void GsvCanvas::ShowBox(const ColumnVecT& columns)
{
    std::vector<Point> places;
    std::ranges::for_each(columns, [&places](const ColumnPtrT& column) { AddPlaces(places, *column); });
    // Columns without centre, corners and axes give no places, and the view stays where it is.
    if (places.empty() || !VERIFY(m_gsv != nullptr)) {
        return;
    }
    const auto [west, east] = std::ranges::minmax(places, {}, &Point::GetX);
    const auto [south, north] = std::ranges::minmax(places, {}, &Point::GetY);
    const Line diagonal(Point(west.GetX(), south.GetY()), Point(east.GetX(), north.GetY()));
    API::Log(LOG, 4, "Fit box: (%.3f;%.3f) - (%.3f;%.3f)", west.GetX(), south.GetY(), east.GetX(), north.GetY());
    // Passes the middle of the box and half its diagonal: a box from (0, 0) to (6, 8) has a
    // diagonal of 10 and gives (3, 4) with 5.
    m_gsv->ShowPlace(diagonal.MidPoint().ToSDI(), diagonal.Length() / 2.0);
}

// Results.

void GsvCanvas::AddResult(int id, const char* what)
{
    // ClearResults removes exactly the ids collected here, so a result drawn past this method
    // would stay on the map.
    m_ResultIds.push_back(id);
    API::Log(LOG, 3, "%s: %d Id: %d", what, m_ResultIds.size(), id);
}

void GsvCanvas::DrawResultDiff(const Point& from, const Point& to, const char* colour)
{
    AddResult(m_appDM->AddArrow({from.ToSDI(), to.ToSDI()}, GSV::LS_Solid, AS_ToSecond, colour), "DrawResultDiff");
}

void GsvCanvas::DrawResultDistance(const Point& from, const Point& to, const char* colour)
{
    AddResult(m_appDM->AddArrow({from.ToSDI(), to.ToSDI()}, GSV::LS_Solid, AS_BothEnds, colour), "DrawResultDiff");
}

void GsvCanvas::AddResultLine(const Line& line, const char* colour, const StringC& label)
{
    AddResult(m_appDM->AddSegment(*line.ToGMP(), GSV::LS_Solid, colour, label), "ResultLine");
}

void GsvCanvas::DrawResultLine(const GMP::GeometryBaseC& geometry, const char* colour, const StringC& label)
{
    // Segments and polycurves are drawn; another kind of geometry is passed over without a
    // message.
    if (const auto* segment = dynamic_cast<const GMP::SegmentC*>(&geometry)) {
        AddResult(m_appDM->AddSegment(*segment, GSV::LS_Solid, colour, label), "DrawResultLine");
    } else if (const auto* curve = dynamic_cast<const GMP::PolycurveC*>(&geometry)) {
        AddResult(m_appDM->AddPolyline(*curve, GSV::LS_Solid, colour, label), "DrawResultLine");
    }
}

void GsvCanvas::DrawResultCenter(const ColumnPtrT& column, const StringC& label)
{
    AddResult(m_appDM->AddSymbol(column->GetCenter().ToSDI(), GSV::SYM_ColumnCentre, label), "DrawResultCenter");
}

void GsvCanvas::DrawResultPlace(const Point& place, const char* colour)
{
    constexpr int size = 10;
    AddResult(m_appDM->AddPoint(place.ToSDI(), size, colour), "DrawResultPlace");
}

void GsvCanvas::DrawResultColumn(const ColumnPtrT& column, const char* colour)
{
    DrawResultPlace(column->GetCenter(), colour);
    // The outline already on the map is recoloured, not drawn twice. One that isn't drawn gets
    // just its place marked. A single outline is remembered, so ClearResults has to come before
    // the next column or the former keeps its colour.
    if (const auto found = FindOutline(column); found != m_Columns.end()) {
        m_iResultsColumn = found->first;
        API::Log(LOG, 3, "Result Column: %S SidesId: %d", column->GetName(), m_iResultsColumn);
        VERIFY(m_appDM->UpdateAppData(m_iResultsColumn, GSV::LS_Solid, colour));
    }
}

void GsvCanvas::ClearResults()
{
    API::Log(LOG, 3, "GsvCanvas.ClearResults()");
    for (const int id : m_ResultIds) {
        API::Log(LOG, 3, "Remove ResultDiff: %d", id);
        VERIFY(m_appDM->RemoveAppData(id));
    }
    m_ResultIds.clear();
    // Zero stands for no recoloured outline. The outline itself belongs to the columns, so it gets
    // the normal side colour back and stays.
    if (m_iResultsColumn != 0) {
        VERIFY(m_appDM->UpdateAppData(m_iResultsColumn, GSV::LS_Solid, ColumnSide));
        m_iResultsColumn = 0;
    }
}

// What can be selected.

void GsvCanvas::ActivateColumns(const ColumnVecT& columns)
{
    API::Log(LOG, 3, "GsvConfig_ActivateColumns");
    if (!VERIFY(m_gsv != nullptr)) {
        return;
    }
    m_ActiveKind = GA_Columns;
    GSV::JobVecT jobs;
    GSV::ObjectVecT points;
    // Rebuilt with each activation; AreAtPlace and ChooseAtPlace know just the columns given here
    // that have a stored point.
    m_places.clear();
    for (const ColumnPtrT& column : columns) {
        if (const GSV::ObjectKeyC key = GetPointKey(*column); key.job != nullptr) {
            points.push_back(key);
            m_places.push_back({key, column->GetCenter(), column->GetType() == Column::MT_Design});
            // Several columns can lie in one job, which is listed once.
            if (std::ranges::count(jobs, key.job) == 0) {
                jobs.push_back(key.job);
            }
        }
    }
    // With nothing stored the view keeps its former jobs and objects, though the kind is already
    // set and the places are empty.
    if (points.empty()) {
        return;
    }
    m_gsv->SetJobs(jobs);
    m_gsv->ShowAllObjects();
    m_gsv->SetObjects(points);
    m_gsv->GetSelection()->SetSelectableTypes({GSV::OT_AppData, GSV::OT_Point, GSV::OT_Line, GSV::OT_Area});
    m_gsv->GetSelection()->SetMultiSelectionMode(true);
}

bool GsvCanvas::AreAtPlace(const GSV::ObjectKeyC& tapped, const ColumnVecT& columns) const
{
    const auto place = std::ranges::find(m_places, tapped, &PlaceT::m_key);
    // Heights don't count: columns above each other are at one place, and a distance of 0.09 is
    // still the same while 0.1 isn't. An unknown point gives false; a known one with an empty list
    // gives true.
    return place != m_places.end() && std::ranges::all_of(columns, [&](const ColumnPtrT& column) {
               return column->GetCenter().Distance2DTo(place->m_center) < SAME_PLACE;
           });
}

// Repeated taps on one place go through the columns that stand there, one after the other. A point
// that isn't among the places is returned as it is and leaves the last choice alone.
GSV::ObjectKeyC GsvCanvas::ChooseAtPlace(const GSV::ObjectKeyC& tapped, bool avoidDesign)
{
    const auto place = std::ranges::find(m_places, tapped, &PlaceT::m_key);
    if (place == m_places.end()) {
        return tapped;
    }
    std::vector<PlaceT> there;
    std::ranges::copy_if(m_places, std::back_inserter(there), [&place](const PlaceT& other) {
        return other.m_center.Distance2DTo(place->m_center) < SAME_PLACE;
    });
    std::ranges::stable_sort(there, {}, [](const PlaceT& each) {
        // False sorts before true, so measured columns precede design ones, and within each the
        // lowest comes first. Those without height get the largest number: a design at 0, a
        // measured one at 3 and a measured one without height are ordered 3, without height,
        // design.
        return std::pair(each.m_bDesign,
                         each.m_center.Is3D() ? each.m_center.GetZ() : std::numeric_limits<double>::max());
    });
    // After sorting, a design column in front means there are no others. The test therefore keeps
    // the list from becoming empty.
    if (avoidDesign && !there.front().m_bDesign) {
        std::erase_if(there, [](const PlaceT& other) { return other.m_bDesign; });
    }
    auto next = std::ranges::find(there, m_chosen, &PlaceT::m_key);
    // Steps on from the last choice and wraps around: with A, B and C, A leads to B and C to A. If
    // the last choice was at another place, it begins with A.
    next = next == there.end() || ++next == there.end() ? there.begin() : next;
    m_chosen = next->m_key;
    return m_chosen;
}

void GsvCanvas::ActivateLines(const GSV::JobVecT& jobs)
{
    API::Log(LOG, 3, "GsvConfig_ActivateLines");
    if (!VERIFY(m_gsv != nullptr)) {
        return;
    }
    // Set before the jobs are checked, so taps on column outlines are ignored from here on even if
    // a null job ends the method early.
    m_ActiveKind = GA_Lines;
    if (std::ranges::find(jobs, nullptr) != jobs.end()) {
        return;
    }
    constexpr int furtherKind = 6;
    const GSV::ObjectTypeSetC types{GSV::OT_Point, GSV::OT_Line, GSV::OT_Area, furtherKind};
    m_gsv->SetJobs(jobs);
    m_gsv->ShowAllObjects();
    m_gsv->SetObjectTypes(types);
    m_gsv->GetSelection()->SetSelectableTypes(types);
    m_gsv->GetSelection()->SetMultiSelectionMode(true);
}

void GsvCanvas::HighlightSelectedColumns()
{
    if (!VERIFY(m_gsv != nullptr)) {
        return;
    }
    GSV::SelectionC& selection = *m_gsv->GetSelection();
    // The outlines are selected anew from the selected points, so those whose point is no longer
    // selected lose their highlight.
    selection.Clear(GSV::OT_AppData);
    for (unsigned i = 0; i < selection.GetCount(GSV::OT_Point); ++i) {
        const auto found = m_outlines.find(selection.GetItem(GSV::OT_Point, i).GetKey());
        if (found != m_outlines.end()) {
            selection.Select({nullptr, GSV::OT_AppData, static_cast<unsigned>(found->second)});
        }
    }
}

void GsvCanvas::OnGsvSelectionEvent(int id, int type)
{
    API::Log(LOG, 3, "GsvCanvas.OnGsvSelectionEvent(%d,%d)", id, type);
    // The selection is adjusted just while columns are active and several can be selected.
    if (m_ActiveKind != GA_Columns || !m_gsv->GetSelection()->GetMultiSelectionMode()) {
        return;
    }
    if (type == GSV::OT_Point) {
        HighlightSelectedColumns();
    } else if (type == GSV::OT_AppData) {
        const auto column = m_Columns.find(id);
        // An outline of a stored column stands for its point. Other drawn objects have no point to
        // select, and the call below drops them from the selection again.
        if (column != m_Columns.end() && column->second.PointKey.job != nullptr) {
            TapOutline(column->second.PointKey, id);
        } else {
            HighlightSelectedColumns();
        }
    }
}

/// Stands for the column's point, which becomes the one selected last.
void GsvCanvas::TapOutline(const GSV::ObjectKeyC& point, int outline)
{
    GSV::SelectionC& selection = *m_gsv->GetSelection();
    selection.Deselect(point);
    selection.Select(point);
    selection.Deselect({nullptr, GSV::OT_AppData, static_cast<unsigned>(outline)});
    // Reports the tap as one on the point. For that type OnGsvSelectionEvent highlights the
    // outlines of the selected points, which brings back the one deselected above if its point is
    // selected.
    selection.GetSubject()->Notify(static_cast<int>(point.id), GSV::OT_Point);
}

}  // namespace GRD
