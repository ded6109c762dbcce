/*
 * Turns a tap on the map into a current point and the values shown for it. OnGsvSelectionEvent
 * sorts the taps by kind; job points and cloud points end up in ComputePointProjection, which
 * projects them on the reference, corrects the result and has ShowProjection display it, while a
 * building object shows its name and class. The current point in the model tells what is selected,
 * and m_lastPoint and m_lastProjection tell what is displayed, so that an unchanged result isn't
 * written again. ClearValues empties the display alone, ClearSelection the selection and the
 * current point as well.
 */
#include "ABL_DBCommonFunctions.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GMP_Point3D.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "IfcEngine.h"
#include "IfcObject.h"
#include "ODM_DbError.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CanvasDrawer.h"
#include "PCC_CloudComparison.h"
#include "PCC_PointCloud.h"
#include "PCC_Reference.h"
#include "PCC_ReferenceSurveyPage.h"
#include "PCC_ResultsController.h"
#include "PCC_SurfaceDrawer.h"
#include "PCC_Tokens.h"
#include "UTLEx_CheckFreeSpace.h"

#include <algorithm>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

/// An error of the job is reported, and ends the reading only.
template <class ReadT>
void ReadJob(ReadT read)
{
    // Just database errors end here, other exceptions pass on to the caller. What the reading had
    // set before the error stays set.
    try {
        read();
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
}

}  // namespace

void ResultsController::OnGsvShowEvent(int, int view)
{
    API::Log(CHANNEL, 3, "OnGsvShowEvent(p1,%d)", view);
    // Memory is checked when a view is shown for the first time; showing it again does nothing.
    if (std::ranges::find(m_shownViews, view) == m_shownViews.end()) {
        m_shownViews.push_back(view);
        UTLEx::CmdCheckFreeMemory(CHANNEL).Execute();
    }
}

void ResultsController::OnGsvSelectionEvent(int itemId, int kind)
{
    AppModel& model = *GetAppModel();
    if (kind == GSV::OT_Ifc) {
        ShowIfcObjectInfo();
    } else if (kind == GSV::OT_None) {
        // ClearSelection comes first, but it keeps the mode, so EndPicking can still tell that a
        // triangle was being picked.
        ClearSelection();
        EndPicking();
    } else if (kind == GSV::OT_Point || kind == GSV::OT_AppData) {
        // Job points and map items are numbered apart.
        const bool isJobPoint = kind == GSV::OT_Point;
        // A negative point index means that no cloud point is current. If job point 7 is current
        // and map item 7 is tapped, the numbers are equal but the kinds differ, so the item is
        // selected and not taken out.
        const bool showsJobPoint = model.m_CurrentPoint.m_iPointIndex < 0;
        // A second tap on the current point takes it out, and so does a tap on the arrow proposed
        // for it.
        if ((itemId == model.m_CurrentPoint.m_iMapItem && isJobPoint == showsJobPoint) ||
            (!isJobPoint && itemId == m_canvas->m_ProposedArrowGsvId)) {
            ClearSelection();
            return;
        }
        // SelectJobPoint doesn't set the point index or the cloud, and PickTriangle may leave the
        // triangle as it is, so the values of the previous point must be gone by now.
        ForgetCurrentPoint();
        if (isJobPoint) {
            SelectJobPoint(itemId);
        } else {
            SelectCloudPoint(itemId);
        }
    }
}

void ResultsController::EndPicking()
{
    // DrawAll brings the mode back to normal, and it is costly, so it runs just when picking was
    // on.
    if (GetAppModel()->m_CurrentPoint.m_mode == AppModel::CurrentPointT::PickingTriangle) {
        DrawAll();
    }
}

void ResultsController::ForgetCurrentPoint()
{
    auto& current = GetAppModel()->m_CurrentPoint;
    // The mode belongs to the running operation and not to the point, so it outlives the reset.
    const auto mode = current.m_mode;
    current = AppModel::CurrentPointT();
    current.m_mode = mode;
}

// Does for a point known by cloud and index what a tap on its map item would do. Clouds other than
// the measured and the compared one are ignored, as is a point without an item on the map.
void ResultsController::TapAgain(const PointCloudI* cloud, int pointIndex)
{
    const AppModel& model = *GetAppModel();
    const bool isMeasured = cloud == model.GetSurveyCloud();
    if (!isMeasured && cloud != model.GetComparedCloud()) {
        return;
    }
    const int item = m_canvas->FindItem(pointIndex, isMeasured);
    if (item != Canvas::NO_ITEM) {
        // The item must be selected before the event is passed on, since SelectCloudPoint takes an
        // unselected one for a point that was tapped out.
        m_canvas->SelectItem(item);
        OnGsvSelectionEvent(item, GSV::OT_AppData);
    }
}

void ResultsController::SelectJobPoint(int itemId)
{
    GSV::SelectionC* selection = m_gsv->GetSelection();
    const unsigned count = selection->GetCount(GSV::OT_Point);
    if (count == 0) {
        ClearSelection();  // the tap has taken out the point of the arrow that was shown
        return;
    }
    // The last of the selected points is taken, and it is fetched before the selection is emptied.
    // Selecting it again leaves it as the single one.
    const GLL::SelectionItemC item = selection->GetItem(GSV::OT_Point, count - 1);
    selection->Clear();
    selection->Select(item.GetKey());

    auto& current = GetAppModel()->m_CurrentPoint;
    current.m_iMapItem = itemId;
    ReadJob([&] {
        GMP::Point3DC position;
        // A point without a height can't be projected: its name is shown alone, and the projection
        // of the current point stays empty.
        if (ABL::DBCommonFunctionsC::GetPoint3dFromTechPointRef(item.GetPointRef(), position, 0, 1)) {
            current.m_projection = ComputePointProjection(Point::FromGmpPoint(position), item.GetName());
            current.m_pSelection = selection;
        } else {  // it has no height
            ClearValues();
            GetAppModel()->SetItemVal(AppModel::MI_PointName, item.GetName());
            GetValuesPage()->UpdateValueLines();
        }
    });
}

void ResultsController::SelectCloudPoint(int itemId)
{
    GSV::SelectionC* selection = m_gsv->GetSelection();
    const GSV::ObjectKeyC key{nullptr, GSV::OT_AppData, static_cast<unsigned>(itemId)};
    if (!selection->IsSelected(key)) {
        ClearSelection();  // the tap has taken it out
        return;
    }
    // The kind has to be read before Clear, which takes away the item it is read from.
    const GSV::AppDataKindT kind = selection->GetItem(selection->GetItemCount() - 1).GetKind();
    selection->Clear();
    selection->Select(key);
    // While a triangle is being picked, an item that belongs to one is dealt with here. Anything
    // else goes on as a tap on a point.
    if (PickTriangle(itemId)) {
        return;
    }

    AppModel& model = *GetAppModel();
    // DrawPointClouds draws measured points as arrows, so the kind decides in which cloud and by
    // which lookup the point is found.
    const bool isMeasured = kind == GSV::ADK_Arrow;
    PointCloudI* cloud = isMeasured ? model.GetSurveyCloud() : model.GetComparedCloud();
    const auto index = isMeasured ? m_canvas->FindLineItemId(itemId) : m_canvas->FindPointItemId(itemId);
    // An item that leads to no point of the cloud ends the selection here, before anything is
    // entered in the current point.
    if (!VERIFY(cloud != nullptr) || !VERIFY(index >= 0 && index < cloud->GetPointCount())) {
        return;
    }
    const auto pointIndex = static_cast<unsigned>(index);
    StringC name;
    // A cloud may have fewer ids than points. Without one the name stays empty and no job point is
    // selected along.
    if (pointIndex < cloud->GetIdCount()) {
        name = SelectSurveyPoint(cloud->GetId(pointIndex));
    }
    auto& current = model.m_CurrentPoint;
    current.m_iMapItem = itemId;
    current.m_iPointIndex = static_cast<int>(pointIndex);
    current.m_pCloud = cloud;
    // Beside an edge a scan isn't compared with the nearest place.
    const ProjectionData compared =
        IsScan(cloud) ? GetReference()->GetProjection(*cloud, pointIndex) : ProjectionData();
    current.m_projection = ComputePointProjection(cloud->GetPoint(pointIndex), name, compared);
    current.m_pSelection = selection;
}

// True if the tap has hit a triangle in picking mode. With a drawer that isn't a SurfaceDrawer the
// index stays as ForgetCurrentPoint has left it.
bool ResultsController::PickTriangle(int itemId)
{
    auto& current = GetAppModel()->m_CurrentPoint;
    if (current.m_mode != AppModel::CurrentPointT::PickingTriangle) {
        return false;
    }
    const auto drawer = std::dynamic_pointer_cast<SurfaceDrawer>(GetReference()->GetDrawer());
    if (drawer != nullptr) {
        current.m_iTriangle = drawer->GetTriangleIndex(itemId);
    }
    return current.m_iTriangle >= 0;
}

/// Selects the job point of a measured one, too, and gives its name.
StringC ResultsController::SelectSurveyPoint(unsigned pointId)
{
    // The name stays empty if the point is no longer in the job or the job can't be read.
    StringC name;
    ODM::DbDatabaseC* job = GetAppModel()->m_JobHelper.GetDatabase();
    ReadJob([&] {
        const auto point = ODM::DbTechnicalPointExtentC(job).Find(pointId);
        if (!point.IsNull()) {
            m_gsv->GetSelection()->Select({job, GSV::OT_Point, pointId});
            name = point->GetName();
        }
    });
    return name;
}

void ResultsController::ShowIfcObjectInfo()
{
    AppModel& model = *GetAppModel();
    GSV::SelectionC& selection = *m_gsv->GetSelection();
    // Just points and map items are taken out below, the building objects stay selected. The last
    // of them is the one described; with none, the values remain empty.
    const unsigned count = selection.GetCount(GSV::OT_Ifc);
    // Its name would stand beside the deviation of a point from another part of the building.
    ClearValues();
    ForgetCurrentPoint();
    selection.Clear(GSV::OT_Point);
    selection.Clear(GSV::OT_AppData);
    if (count > 0) {
        IfcEngineI* ifcEngine = GetIfcEngine();
        if (!VERIFY(ifcEngine != nullptr)) {
            return;
        }
        IfcObjectApi* ifcObject =
            ifcEngine->GetObject(static_cast<int>(selection.GetItem(GSV::OT_Ifc, count - 1).GetUniqueId()));
        if (!VERIFY(ifcObject != nullptr)) {
            return;
        }
        model.SetItemVal(AppModel::MI_IfcName, ifcObject->GetName());
        model.SetItemVal(AppModel::MI_IfcClass, ifcObject->GetClassName());
    }
    GetValuesPage()->UpdateValueLines();
}

// Projects the point, corrects the result, and shows it unless it is on display already. Returns
// what is shown; an invalid projection is shown and returned too, but is not kept as the last one.
ProjectionData ResultsController::ComputePointProjection(const Point& point, const StringC& name,
                                                         const ProjectionData& compared)
{
    constexpr double samePlace = 0.0001;

    ReferenceI* reference = GetReference();
    if (!VERIFY(reference != nullptr)) {
        return {};
    }
    ProjectionData projection = reference->ProjectMeasured(point);
    if (!projection.IsValid()) {
        API::Log(CHANNEL, 4, " projection can not been computed!");
        ClearValues();
        ShowProjection(projection, point, name);
        return projection;
    }
    CorrectProjection(projection, point);
    // The stored comparison replaces distance and foot point after the correction, so sign and
    // offset aren't applied to it again. Chainage and the other values stay those of the new
    // projection.
    if (compared.IsValid()) {
        projection.Distance = compared.Distance;
        projection.SetProjectedPoint(compared.GetProjectedPoint());
    }

    const AppModel& model = *GetAppModel();
    // The display stays while point, foot point and name are the same. The last point isn't moved
    // along meanwhile, so small steps add up: after two of 0.00006 in one direction the distance
    // is 0.00012, above 0.0001, and the values are written anew.
    const bool isShown = m_lastProjection.IsValid() && point.IsEqual(m_lastPoint, samePlace) &&
                         projection.GetProjectedPoint().IsEqual(m_lastProjection.GetProjectedPoint(), samePlace) &&
                         !model.IsItemEmpty(AppModel::MI_DistDiff) && model.GetItemWStr(AppModel::MI_PointName) == name;
    if (isShown) {
        projection = m_lastProjection;
    } else {
        ShowProjection(projection, point, name);
        m_lastProjection = projection;
    }
    // The arrow is renewed even if the values were left alone.
    m_canvas->ShowProposedArrow(projection.GetProjectedPoint(), point, GetColorText(projection));
    return projection;
}

void ResultsController::CorrectProjection(ProjectionData& projection, const Point& point) const
{
    const AppModel& model = *GetAppModel();
    // The sign is turned before the offset is applied, and the offset works on the turned
    // distance: 0.02 becomes -0.02 first.
    if (model.GetConfigModel()->GetInvertProjectionSign()) {
        projection.Distance = -projection.Distance;
    }
    if (const double offset = model.GetProjectionOffset(); offset != 0.0) {
        OffsetProjection(*model.GetReference(), projection, point, offset);
    }
    // The alignment supplies the position along and across it. Distance and foot point remain
    // those of the reference.
    if (ReferenceI* alignment = model.GetAlignment()) {
        const ProjectionData along = alignment->ProjectMeasured(point);
        projection.Chainage = along.Chainage;
        projection.OffsetHz = along.OffsetHz;
        projection.OffsetVt = along.OffsetVt;
    }
}

void ResultsController::ShowProjection(const ProjectionData& projection, const Point& point, const StringC& name)
{
    // Kept for an invalid projection as well. SurveyController projects this point again when it
    // has to bring stored values back.
    m_lastPoint = point;
    AppModel& model = *GetAppModel();
    model.ClearPointResult();
    if (!name.IsEmpty()) {
        model.SetItemVal(AppModel::MI_PointName, name);
    }
    model.SetPointResult(point, projection);

    CanvasLayer* layer = m_canvas->SelectLayer("Proj");
    if (layer != nullptr) {
        // Items of the layer are reused from the first one on, and those not needed this time are
        // removed below. An invalid projection draws none, so the old ones disappear.
        layer->m_Index = 0;
        if (const auto drawer = BindDrawer(GetReference(), m_canvas.get()); drawer != nullptr && projection.IsValid()) {
            drawer->Draw(projection, point);
        }
        layer->RemoveUnusedItems();
    }
    ReferenceSurveyPage* info = GetValuesPage();
    if (VERIFY(info != nullptr)) {
        info->UpdateValueLines();
        info->ShowInGrey(false);
    }
}

void ResultsController::ClearValues()
{
    m_canvas->RemoveProposedArrow();
    m_canvas->ClearLayer("Proj");
    GetAppModel()->ClearPointResult();
    GetValuesPage()->UpdateValueLines();
    GetValuesPage()->ShowInGrey(false);
    // Without this the next projection of the same point could pass for one already on display,
    // and the emptied lines would stay empty.
    m_lastProjection = ProjectionData();
}

void ResultsController::ShowCompared(const StringC& pointId, double deviation)
{
    GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_PCC_POINT_DEVIATION_TOK, pointId, GUI::FormatValue(deviation)));
}

void ResultsController::ShowNotCompared(const StringC& pointId, const Point& point)
{
    // ProjectPosition leaves the coordinates undefined if it can't place the point with a height.
    // A defined height here means that the point has a place but no projection on the reference.
    const int token = IsUndefined(point.z) ? I_PCC_STORED_WITHOUT_PLACE_TOK : I_PCC_STORED_OFF_REFERENCE_TOK;
    GUI::ShowInfoText(GUI::FormatText(AT_AppId, token, pointId));
}

// The mode is kept, so a triangle can still be picked afterwards.
void ResultsController::ClearSelection()
{
    ClearValues();
    m_gsv->GetSelection()->Clear();
    ForgetCurrentPoint();
}

}  // namespace PCC
