// What the analyser of cross sections draws.

#include "API_Assert.h"
#include "API_Log.h"
#include "GMATEx_Transformations.h"
#include "GMP_Polycurve.h"
#include "GSV_AppDataManager.h"
#include "GSV_GeospatialViewCtrl.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CanvasDrawer.h"
#include "PCC_Color.h"
#include "PCC_ColorScale.h"
#include "PCC_ColorScaleCtrl.h"
#include "PCC_ColorScalePage.h"
#include "PCC_Polyline3D.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ProgressDialog.h"
#include "PCC_ReferenceDrawerFactory.h"
#include "PCC_SectionsAnalyserController.h"
#include "PCC_SectionsBuilderCmd.h"
#include "PCC_SectionsModel.h"
#include "PCC_ShiftedDesign.h"
#include "PCC_StatisticsCalculator.h"
#include "PCC_Tokens.h"

#include <algorithm>
#include <cmath>

namespace PCC {
namespace {

constexpr const char* OUTLINE_COLOUR = "#f7931e";
// Plan lines of sections that are not the current one; HighlightFootprint swaps a line between
// this colour and the next.
constexpr const char* FOOTPRINT_COLOUR = "#909090";
constexpr const char* PRESENT_COLOUR = "#000000";

GSV::CoordPntC ToMap(const Point& point)
{
    return GSV::CoordPntC(point.ToSensorPoint());
}

/// What was measured, with gaps where nothing was.
std::vector<GMP::RefCountPtrC<GMP::Polyline3DC>> BuildSectionPolylines(const Section& section)
{
    std::vector<GMP::RefCountPtrC<GMP::Polyline3DC>> polylines;
    // A line holds indexes into m_Points, not coordinates, so one point can end one stretch and
    // begin another without being stored twice.
    for (const std::vector<unsigned>& line : section.m_Lines) {
        // A single index gives no polyline; such a point still appears where the points themselves
        // are drawn.
        if (line.size() > 1) {
            std::vector<Point> points;
            std::ranges::transform(line, std::back_inserter(points),
                                   [&section](unsigned index) { return section.m_Points.GetPoint(index); });
            polylines.push_back(Polyline3D(std::move(points)).ToHostPolyline());
        }
    }
    return polylines;
}

}  // namespace

// Draws a layer anew in place: the item index goes back to 0, draw fills the layer from there, and
// whatever is left from a longer drawing before is removed. A draw that adds nothing therefore
// empties the layer. If the layer can't be selected, draw isn't called at all, so it must not do
// work that others rely on.
template <class DrawT>
void SectionsAnalyserController::Redraw(const char* name, DrawT draw)
{
    if (CanvasLayer* layer = m_canvas.SelectLayer(name)) {
        layer->m_Index = 0;
        draw();
        layer->RemoveUnusedItems();
    }
}

std::string SectionsAnalyserController::GetColour(double deviation) const
{
    return ColorToRgbText(GetAppModel().GetConfigModel()->m_ColorScale->GetColor(deviation));
}

// Rebuilds the whole picture. The order matters: the axis and the clouds first, then the current
// section, and last the selection, which needs the items that DrawSectionPoints has made.
void SectionsAnalyserController::DrawAll()
{
    API::Log("PCC_Tessellon", 3, "DrawAll...");
    m_canvas.m_Options.Read(GetAppModel());
    // Kept aside because ClearSelection sets it to -1; it is put back below, just before
    // SelectCurrentPoint reads it.
    const int selected = GetSectionsModel().m_SelectedPoint;
    ClearSelection();
    ProgressDialog progress;
    progress.SetText(StringC(AT_AppId, L_PCC_DRAWING_RESULTS_TOK));
    progress.Show(false);
    m_canvas.Clear();
    // These items went with the canvas that was just cleared, so neither they nor the highlighted
    // index may be used again.
    m_vecSectionPointItems.clear();
    m_nHighlightedSection = -1;
    DrawAxis();
    DrawPointClouds(progress);
    DrawCrossSection();
    GetSectionsModel().m_SelectedPoint = selected;
    SelectCurrentPoint();
    API::Log("PCC_Tessellon", 3, "DrawAll ends");
}

void SectionsAnalyserController::DrawAxis()
{
    constexpr int headAtEnd = 3;
    const SectionsModel& sections = GetSectionsModel();
    // The axis is optional. An undefined x stands for a whole point that has not been set.
    if (!IsUndefined(sections.m_AxisPtA.x) && !IsUndefined(sections.m_AxisPtB.x)) {
        m_gsv->GetAppDataManager()->AddArrow({ToMap(sections.m_AxisPtA), ToMap(sections.m_AxisPtB)}, GSV::LS_Solid,
                                             headAtEnd, OUTLINE_COLOUR);
    }
}

void SectionsAnalyserController::DrawPointClouds(ProgressI& progress)
{
    API::Log("PCC_Tessellon", 3, "DrawPointClouds...");
    ProgressCounter counter(&progress);
    counter.Init(GetSectionsModel().m_Sections.size());
    // Gets one entry for each section in the same order, even for a section without lines, because
    // HighlightFootprint looks it up by the section's index.
    m_vecPlanLineIds.clear();
    std::int64_t index = 0;
    for (const auto& section : GetSectionsModel().m_Sections) {
        const VectorPointCloud& cloud = section->m_Points;
        for (const unsigned i : section->GetDrawingOrder()) {
            // The key packs section and point into one number: point 5 of section 2 becomes 2 *
            // 1048576 + 5 = 2097157. Keys stay unique while a section has at most 1048576 points.
            // The index is 64 bits wide so that the shift leaves room for many sections.
            m_canvas.AddPoint(cloud.GetPoint(i), GetColour(cloud.GetScalar(ProjectionData::S_Distance, i)),
                              (index << 20) + i);
        }
        auto& footprint = m_vecPlanLineIds.emplace_back();
        for (const auto& line : BuildSectionPolylines(*section)) {
            footprint.push_back(m_canvas.m_pDM->AddPolyline(*line, GSV::LS_Solid, FOOTPRINT_COLOUR));
        }
        ++index;
        counter.Step();
    }
    API::Log("PCC_Tessellon", 3, "DrawPointCloud End");
}

// Shows the current section in its own view and marks it in plan. Does nothing without a current
// section.
void SectionsAnalyserController::DrawCrossSection()
{
    const Section* section = GetCurrentSection();
    if (section == nullptr) {
        return;
    }
    GetSectionsModel().ClearPointValues();
    VERIFY(GetSectionsModel().SetItemVal(AppModel::MI_Chainage, section->m_Chainage));
    UpdateStepKeys();
    // Has to be set before the calls below, since the outline, the design and the centre mark are
    // all projected with it.
    m_outlineDrawer.m_transformation = section->GetTransformation();
    if (section->m_Profile != nullptr) {
        AssignDrawer(section->m_Profile.get(), ReferenceDrawerFactory());
    }
    DrawOutline(*section);
    DrawProfile(*section);
    DrawSectionPoints(*section);
    DrawProfileInPlan(*section);
    HighlightFootprint();
    ShowHistogram(*section);
}

void SectionsAnalyserController::DrawOutline(const Section& section)
{
    Redraw("SecX_L", [&] {
        m_canvas.m_Prop.Color = PRESENT_COLOUR;
        for (const auto& line : BuildSectionPolylines(section)) {
            m_canvas.DrawPolyline(*m_outlineDrawer.ProjectPolyline(*line));
        }
    });
}

/// The design from which deviations count, and where the axis passes.
void SectionsAnalyserController::DrawProfile(const Section& section)
{
    Redraw("SecX_R", [&] {
        // If there is a shifted design, it is drawn in place of the reference, not on top of it.
        const auto shifted = GetShiftedDesign(GetAppModel(), section);
        if (section.m_Profile != nullptr && shifted.empty()) {
            m_outlineDrawer.DrawReference(section.m_Profile.get());
        }
        m_canvas.m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        for (const std::vector<Point>& line : shifted) {
            m_canvas.DrawPolyline(*m_outlineDrawer.ProjectPolyline(*Polyline3D(line).ToHostPolyline()));
        }
        // The mark for the axis is shown only if an axis was set.
        if (!IsUndefined(GetSectionsModel().m_AxisPtA.x)) {
            m_canvas.m_Prop.Color = OUTLINE_COLOUR;
            m_canvas.DrawPoint(ToMap(GMATEx::TransformPoint(m_outlineDrawer.m_transformation, section.m_Center)));
        }
    });
}

void SectionsAnalyserController::DrawSectionPoints(const Section& section)
{
    // Indexed by point, not by drawing order, so that SelectCurrentPoint can find the item of a
    // point directly.
    m_vecSectionPointItems.resize(section.m_Points.GetPointCount());
    // Points are twice as large in the section as in plan, for example 6 instead of 3. The option
    // is shared by the whole canvas, hence it is put back after drawing.
    const int size = std::exchange(m_canvas.m_Options.PointSize, 2 * m_canvas.m_Options.PointSize);
    Redraw("SecX_P", [&] {
        for (const unsigned i : section.GetDrawingOrder()) {
            m_canvas.m_Prop.Color = GetColour(section.m_Points.GetScalar(ProjectionData::S_Distance, i));
            // Uses the transformation for this very point, not the one of the whole section, as a
            // point may have a move of its own.
            m_vecSectionPointItems[i] = m_canvas.DrawPoint(
                ToMap(GMATEx::TransformPoint(section.GetTransformation(i), section.m_Points.GetPoint(i))));
        }
    });
    m_canvas.m_Options.PointSize = size;
}

void SectionsAnalyserController::DrawProfileInPlan(const Section& section)
{
    Redraw("Proj", [&] {
        // Returning here still lets Redraw remove what the section before has left in the layer.
        if (section.m_Profile == nullptr) {
            return;
        }
        m_canvas.m_Prop.Color = OUTLINE_COLOUR;
        Point point{NOT_SET, NOT_SET, NOT_SET};
        ProjectionData projection;
        // The drawer wants a point and its projection; the first point serves, and an empty
        // section passes an undefined one.
        if (section.m_Points.GetPointCount() > 0) {
            point = section.m_Points.GetPoint(0);
            projection = section.m_Profile->Project(point);
        }
        m_outlineDrawer.DrawWithDrawer(section.m_Profile.get(), projection, point);
    });
}

void SectionsAnalyserController::HighlightFootprint()
{
    // Ignores an index out of range, so -1 for no section is fine.
    const auto paint = [this](int index, const char* colour) {
        if (index >= 0 && index < static_cast<int>(m_vecPlanLineIds.size())) {
            for (const int line : m_vecPlanLineIds[static_cast<std::size_t>(index)]) {
                m_canvas.m_pDM->UpdateAppData(line, GSV::LS_Solid, colour);
            }
        }
    };
    // The old line goes first. If old and new are the same section, the other order would leave it
    // grey.
    paint(m_nHighlightedSection, FOOTPRINT_COLOUR);
    m_nHighlightedSection = GetCurrentIndex();
    paint(m_nHighlightedSection, PRESENT_COLOUR);
}

void SectionsAnalyserController::ShowHistogram(const Section& section)
{
    constexpr double tolerance = 1e-5;
    std::vector<double> limits;
    // Lies far from usual values, so that the first stop is taken.
    double before = -NOT_SET;
    for (const ColorStop& stop : GetAppModel().GetConfigModel()->m_ColorScale->m_Stops) {
        // Two stops at the same value mark a sharp change of colour but would give a class of no
        // width. Stops at -0.05, 0, 0 and 0.05 give the limits -0.05, 0 and 0.05.
        if (std::abs(stop.m_dValue - before) > tolerance) {
            limits.push_back(stop.m_dValue);
        }
        before = stop.m_dValue;
    }
    HistogramT histogram;
    // Classes need two limits at least. Otherwise the empty histogram is passed on and replaces
    // the one shown before.
    if (limits.size() > 1) {
        const auto values = section.m_Points.CreateScalarIterator(ProjectionData::S_Distance);
        StatisticsCalculator(limits.front(), limits.back()).CalculateHistogram(histogram, limits, *values);
    }
    GetColorScalePage()->GetColorScaleCtrl()->SetHistogram(histogram);
}

/// The same place in another section, as far as that has so many points.
void SectionsAnalyserController::SelectCurrentPoint()
{
    const Section* section = GetCurrentSection();
    const int selected = GetSectionsModel().m_SelectedPoint;
    if (section != nullptr && selected >= 0 && section->m_Points.GetPointCount() > 0) {
        // Point 120 becomes point 79 in a section with 80 points. The item exists only once
        // DrawSectionPoints has run for this section.
        const unsigned index = std::min(static_cast<unsigned>(selected), section->m_Points.GetPointCount() - 1);
        m_canvas.SelectItem(m_vecSectionPointItems[index]);
        Select(index);
    }
}

// Needs a current section and an index within its points. The values go to the model and the
// deviation is drawn in both views before the projection is returned.
ProjectionData SectionsAnalyserController::ProjectPoint(unsigned pointIndex)
{
    API::Log("PCC_Tessellon", 3, "ProjectPoint...");
    SectionsBuilderCmd command;
    command.SetModel(GetModel());
    const ProjectionData projection = command.ProjectOnSection(*GetCurrentSection(), pointIndex);
    GetSectionsModel().SetPointValues(projection, GetCurrentSection()->m_Points.GetPoint(pointIndex));
    DrawDeviation(pointIndex, projection);
    return projection;
}

void SectionsAnalyserController::DrawDeviation(unsigned pointIndex, const ProjectionData& projection)
{
    const Point& point = GetCurrentSection()->m_Points.GetPoint(pointIndex);
    const std::string colour = GetColour(projection.Distance);
    m_canvas.ShowProposedArrow(point, projection.GetProjectedPoint(), colour);
    Redraw("SecX_D", [&] {
        m_canvas.m_Prop.Color = colour;
        // Both ends take the transformation of the measured point, so the line keeps its length
        // and direction relative to that point.
        const auto toSection = GetCurrentSection()->GetTransformation(pointIndex);
        m_canvas.DrawLine(ToMap(GMATEx::TransformPoint(toSection, point)),
                          ToMap(GMATEx::TransformPoint(toSection, projection.GetProjectedPoint())));
    });
}

// Takes away the arrow in plan, the line in the section and the values in the model together, so
// that none of them outlives the selection.
void SectionsAnalyserController::ClearSelection()
{
    m_canvas.RemoveProposedArrow();
    m_canvas.ClearLayer("SecX_D");
    SectionsModel& sections = GetSectionsModel();
    sections.ClearPointValues();
    sections.m_SelectedProjection = {};
    sections.m_SelectedPoint = -1;
    sections.m_pSelectionSource = nullptr;
    UpdateStepKeys();
}

}  // namespace PCC
