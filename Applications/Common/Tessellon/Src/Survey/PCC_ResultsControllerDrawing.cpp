/*
 * Draws the results of a comparison on the map and brings the view to them. DrawAll empties the
 * canvas and the shown values, then draws the reference and, over it, the compared and the
 * measured cloud. The points of both clouds go through ForEachPoint, which takes their projections
 * from the reference and passes on those whose deviation lies between the distances set in the
 * configuration. The colour scale turns that deviation into the colour of the item. ShowWhole
 * picks the view and its extent, and RecalculateStats brings the histogram beside the scale up to
 * date.
 */
#include "API_Assert.h"
#include "API_Log.h"
#include "GSV_GeospatialViewCtrl.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CanvasDrawer.h"
#include "PCC_ColorScale.h"
#include "PCC_ColorScaleCtrl.h"
#include "PCC_ColorScalePage.h"
#include "PCC_Interval.h"
#include "PCC_PointCloud.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ProgressDialog.h"
#include "PCC_Reference.h"
#include "PCC_ResultsController.h"
#include "PCC_Tokens.h"
#include "UTLEx_CheckFreeSpace.h"

#include <algorithm>
#include <limits>
#include <ranges>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

/// A wall is but a line on the plan. Only what is drawn counts: scans also hold the ground far around.
bool IsTall(const PointCloudI& cloud, const Interval& window)
{
    // The height must exceed a tenth of the larger extent in plan: 30 long and 4 high is tall, as
    // 4 > 3, while 30 long and 2 high is not.
    constexpr double flat = 0.1;
    constexpr double all = std::numeric_limits<double>::max();

    // The box starts inside out, so the first point in the window sets both corners. With no such
    // point the differences overflow to minus infinity on both sides, the comparison fails, and
    // the cloud counts as not tall.
    Point low{all, all, all};
    Point high{-all, -all, -all};
    for (unsigned i = 0; i < cloud.GetPointCount(); ++i) {
        if (IsInRange(cloud.GetScalar(ProjectionData::S_Distance, i), window)) {
            const Point& point = cloud.GetPoint(i);
            low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
            high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
        }
    }
    return high.z - low.z > flat * std::max(high.x - low.x, high.y - low.y);
}

/// From the lowest up: what is drawn later covers the rest, on the plan and seen from the side.
std::vector<unsigned> GetFromBelow(const PointCloudI& cloud)
{
    // Pairs sort by height first and by index second, so points of equal height keep their order
    // in the cloud.
    std::vector<std::pair<double, unsigned>> heights(cloud.GetPointCount());
    for (unsigned i = 0; i < heights.size(); ++i) {
        heights[i] = {cloud.GetPoint(i).z, i};
    }
    std::ranges::sort(heights);
    std::vector<unsigned> indices(heights.size());
    std::ranges::transform(heights, indices.begin(), [](const auto& one) { return one.second; });
    return indices;
}

/// Hands over each point whose deviation lies in the window. False for a cloud that isn't compared whole.
template <class IndicesT, class DrawT>
bool ForEachPoint(const PointCloudI& cloud, const IndicesT& indices, ReferenceI& reference, const Interval& window,
                  ProgressCounter& progress, DrawT draw)
{
    constexpr unsigned step = 1024;

    // One index serves for the point and for its deviation, so both counts must agree before
    // anything is drawn. An empty cloud passes and draws nothing.
    if (cloud.GetPointCount() > 0 &&
        !VERIFY(cloud.GetPointCount() == cloud.GetScalarCount(ProjectionData::S_Distance))) {
        return false;
    }
    unsigned done = 0;
    for (const unsigned i : indices) {
        const ProjectionData projection = reference.GetProjection(cloud, i);
        if (IsInRange(projection.Distance, window)) {
            draw(projection, cloud.GetPoint(i), i);
        }
        // Progress goes up by whole steps, at the start of each, and points outside the window
        // count too: 2500 points advance it three times, at the 1st, the 1025th and the 2049th.
        if (done++ % step == 0) {
            progress.Advance(step);
        }
    }
    return true;
}

}  // namespace

void ResultsController::RecalculateStats()
{
    API::Log(CHANNEL, 3, "RecalculateStats...");
    AppModel* model = GetAppModel();
    if (!VERIFY(model != nullptr) || !VERIFY(GetColorScalePage() != nullptr)) {
        return;
    }
    // The model works out its figures first, since the control below is handed the finished
    // histogram.
    model->UpdateStatistics();
    model->UpdateHistogram();
    ColorScaleCtrl* ctrl = GetColorScalePage()->GetColorScaleCtrl();
    ctrl->SetColorScale(model->GetConfigModel()->m_ColorScale);
    ctrl->SetHistogram(model->m_Histogram);
    API::Log(CHANNEL, 3, "RecalculateStats end");
}

void ResultsController::DrawAll()
{
    API::Log(CHANNEL, 3, "DrawAll...");
    AppModel& model = *GetAppModel();
    // Items, values and the current point go together: a current point left over would refer to a
    // map item that has just been removed.
    m_canvas->Clear();
    ClearValues();
    ForgetCurrentPoint();
    // The options are read again before the first item is drawn, so a changed setting takes effect
    // with this drawing.
    m_canvas->m_Options.Read(model);

    ProgressDialog dialog;
    dialog.SetText(StringC(AT_AppId, L_PCC_DRAWING_RESULTS_TOK));
    dialog.Show(false);
    UTLEx::CmdCheckFreeMemory memory(CHANNEL);
    memory.Execute();
    dialog.SetProgress(1.0F);
    // The reference comes first because later items cover earlier ones, and the points have to
    // stay visible on it.
    DrawReference();
    DrawPointClouds(dialog);
    // ForgetCurrentPoint keeps the mode, so the picking of a triangle has to be ended here.
    // EndPicking relies on this.
    model.m_CurrentPoint.m_mode = AppModel::CurrentPointT::Normal;
    memory.LogConsumedMemory();
    API::Log(CHANNEL, 3, "DrawAll ends");
}

// With a compared cloud the view fits what is drawn. Without one, an extent is made from the
// places of the reference or, failing these, from the measured points.
void ResultsController::ShowWhole()
{
    if (const PointCloudI* cloud = GetAppModel()->GetComparedCloud(); HasPoints(cloud)) {
        const AppConfigModel& settings = *GetAppModel()->GetConfigModel();
        // The window is the one DrawPointClouds uses, so points left out of the drawing don't
        // influence the choice of view.
        if (IsTall(*cloud, {settings.GetCalcMinDist(), settings.GetCalcMaxDist()})) {
            m_gsv->ShowView(GSV::VT_Orbital);
        }
        m_gsv->Fit();
        return;
    }
    // Not every part of a building model is an item of its own.
    std::vector<Point> places = GetReference()->GetPlaces();
    const PointCloudI* measured = GetAppModel()->GetSurveyCloud();
    if (places.empty() && measured != nullptr) {
        for (unsigned i = 0; i < measured->GetPointCount(); ++i) {
            // Each point gives two places, one to either side along the plan diagonal, so that
            // even a single measured point spans an area to fit.
            for (const double aside : {-AROUND_POINT, AROUND_POINT}) {
                places.push_back(measured->GetPoint(i).MoveAlong({1.0, 1.0, 0.0}, aside));
            }
        }
    }
    GSV::CoordPntVecT corners;
    for (const Point& place : places) {
        corners.push_back(place.ToSensorPoint());
    }
    // The line exists just to give Fit something to enclose, and it is removed right after.
    const int frame = m_canvas->m_pDM->AddLine(corners, GSV::LS_Solid, DESIGN_COLOUR);
    m_gsv->Fit();
    m_canvas->m_pDM->RemoveAppData(frame);
}

void ResultsController::DrawReference()
{
    API::Log(CHANNEL, 3, "DrawReference...");
    ReferenceI* ref = GetReference();
    if (!VERIFY(ref != nullptr)) {
        return;
    }
    // A reference without a drawer is no error, its surface is merely left out.
    if (const auto drawer = BindDrawer(ref, m_canvas.get())) {
        drawer->DrawSurface();
    }
    API::Log(CHANNEL, 3, "DrawReference End");
}

void ResultsController::DrawPointClouds(ProgressI& progress)
{
    API::Log(CHANNEL, 3, "DrawPointCloud...");
    const AppModel& model = *GetAppModel();
    const AppConfigModel& settings = *model.GetConfigModel();
    ReferenceI* ref = GetReference();
    if (!VERIFY(ref != nullptr)) {
        return;
    }
    ProgressCounter counter(&progress);
    counter.Init(model.CreateScalarIterator(ProjectionData::S_Distance)->GetTotalCount());
    const Interval window{settings.GetCalcMinDist(), settings.GetCalcMaxDist()};

    // The index goes along with the item, so that SelectCloudPoint can find the point again when
    // the item is tapped.
    const auto drawCompared = [&](const ProjectionData& projection, const Point& point, unsigned index) {
        if (settings.GetShowNormalVector()) {
            m_canvas->AddLine(projection.GetProjectedPoint(), point, GetColorText(projection), index);
        } else {
            m_canvas->AddPoint(point, GetColorText(projection), index);
        }
    };
    // Measured points are arrows from the reference to the point whatever the setting for normals
    // says. SelectCloudPoint tells them from the compared ones by that kind.
    const auto drawMeasured = [&](const ProjectionData& projection, const Point& point, unsigned index) {
        m_canvas->AddArrow(projection.GetProjectedPoint(), point, GetColorText(projection), index);
        m_canvas->m_pDM->AddSymbol(point.ToSensorPoint(), GSV::SYM_OpenNode);  // as when it was measured
    };
    const PointCloudI* compared = model.GetComparedCloud();
    const PointCloudI* measured = model.GetSurveyCloud();
    // A missing cloud counts as done. If the compared cloud is refused, the measured one isn't
    // drawn either and the closing log line is left out. The compared points come from below, the
    // measured ones in the order of the cloud.
    if ((compared == nullptr ||
         ForEachPoint(*compared, GetFromBelow(*compared), *ref, window, counter, drawCompared)) &&
        (measured == nullptr || ForEachPoint(*measured, std::views::iota(0U, measured->GetPointCount()), *ref, window,
                                             counter, drawMeasured))) {
        API::Log(CHANNEL, 3, "DrawPointCloud End");
    }
}

std::string ResultsController::GetColorText(const ProjectionData& projection) const
{
    // The colour depends on the distance alone, so the arrow proposed for a point matches the item
    // drawn for the same deviation.
    return ColorToRgbText(GetAppModel()->GetConfigModel()->m_ColorScale->GetColor(projection.Distance));
}

}  // namespace PCC
