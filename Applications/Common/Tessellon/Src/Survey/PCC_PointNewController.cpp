/*
 * Lets the user store a picked point as a new one and adds it to the running comparison.
 * Activation fills in the picked coordinates, AddRecords takes over the stored ones with a fitting
 * projection, and closing with continue joins the point to the survey cloud. AddRecords has to run
 * before that, because JoinComparison relies on m_stored and on the projection in the application
 * model.
 */
#include "PCC_PointNewController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "API_Assert.h"
#include "GSV_Selection.h"
#include "PCC_AppModel.h"
#include "PCC_DbPointResultAccessor.h"
#include "PCC_PointCloud.h"
#include "PCC_Reference.h"
#include "PCC_ResultsController.h"

namespace PCC {

namespace {

constexpr double SAME_PLACE = 0.0001;

bool GetGridPoint(const ODM::DbTechnicalPointRefC& job, Point& point)
{
    constexpr int withHeight = 1;

    GMP::Point3DC position;
    // On failure the point passed in is left untouched; AddRecords presets its own for that
    // reason.
    if (job.IsNull() || !ABL::DBCommonFunctionsC::GetPoint3dFromTechPointRef(job, position, 1, withHeight)) {
        return false;
    }
    point = Point::FromGmpPoint(position);
    return true;
}

}  // namespace

PointNewController::PointNewController(AppModel* model) : DMPointNewControllerC(0)
{
    auto* newPoint = new ABL::DMPointNewModelC;
    newPoint->SetDatabase(ABL::GetMeasurementJob());
    VERIFY(SetModel(newPoint));
    // The controller's own model is the new point, so the application model needs a handler of its
    // own. GetAppModel reads that one.
    VERIFY(m_AppModelHandler.SetModel(model));
}

AppModel* PointNewController::GetAppModel() const
{
    return dynamic_cast<AppModel*>(m_AppModelHandler.GetModel());
}

void PointNewController::OnInitController()
{
    // Keys without a label end here; the application would open its own screens.
    constexpr int none = 65535;
    SetKey(SHIFT_F1, StringC(0, none));
    SetKey(SHIFT_F6, StringC(0, none));
    DMPointNewControllerC::OnInitController();
}

bool PointNewController::GetPickedPoint(Point& point) const
{
    const AppModel::CurrentPointT& current = GetAppModel()->m_CurrentPoint;
    // An index of -1 means that the point wasn't picked from a cloud. Then the selection counts,
    // but only if it holds exactly one point.
    if (current.m_iPointIndex != -1) {
        const auto index = static_cast<unsigned>(current.m_iPointIndex);
        if (!VERIFY(current.m_pCloud != nullptr) || !VERIFY(index < current.m_pCloud->GetPointCount())) {
            return false;
        }
        point = current.m_pCloud->GetPoint(index);
        return true;
    }
    return current.m_pSelection != nullptr && current.m_pSelection->GetCount(GSV::OT_Point) == 1 &&
           VERIFY(GetGridPoint(current.m_pSelection->GetItem(GSV::OT_Point, 0).GetPointRef(), point));
}

void PointNewController::OnControllerActivated()
{
    const bool isReturning = IsReturning();
    DMPointNewControllerC::OnControllerActivated();
    // On return from another screen the user's entries must stay, so nothing is filled in again.
    if (isReturning || !GetPickedPoint(m_filledIn)) {
        return;
    }
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    position.SetCoordinates(m_filledIn.ToSensorPoint());
    position.SetCoordinateClass(SDI::PositionC::CC_Control);
    position.SetCoordinateSubClass(SDI::PositionC::CSC_PositionAndHeight);
    position.SetCoordinateSourcePos(SDI::PositionC::CSRC_Application);
    position.SetCoordinateSourceHgt(SDI::PositionC::CSRC_Application);
    GetNewModel()->SetPosition(position);
}

void PointNewController::OnControllerClosed(int exitCode)
{
    if (exitCode == EC_KEY_CONT) {
        // Done before the base class closes, and only on continue: a cancelled point must not
        // enter the cloud.
        JoinComparison();
    }
    DMPointNewControllerC::OnControllerClosed(exitCode);
}

void PointNewController::AddRecords(const ODM::DbTechnicalPointRefC& stored)
{
    ProjectionData& projection = GetAppModel()->m_CurrentPoint.m_projection;
    m_stored = {NOT_SET, NOT_SET, NOT_SET};
    if (!GetGridPoint(stored, m_stored)) {
        // An emptied projection makes JoinComparison report the point as not compared instead of
        // adding it.
        projection = ProjectionData();
        return;
    }
    auto* results = dynamic_cast<ResultsController*>(GetParent());
    // Within the tolerance the projection of the picked point still holds and isn't computed
    // again.
    if (results != nullptr && !m_stored.IsEqual(m_filledIn, SAME_PLACE)) {
        // The user has typed other coordinates.
        projection = results->ComputePointProjection(m_stored, GetNewModel()->GetPointId());
    }
    if (projection.IsValid()) {
        StoreResultRecord(m_resultsContainer, projection, stored);
    }
}

void PointNewController::JoinComparison()
{
    AppModel* model = GetAppModel();
    PointCloudI* cloud = model->GetSurveyCloud();
    ProjectionData& projection = model->m_CurrentPoint.m_projection;
    if (!VERIFY(cloud != nullptr)) {
        return;
    }
    if (!projection.IsValid()) {
        ResultsController::ShowNotCompared(GetNewModel()->GetPointId(), m_stored);
        return;
    }
    ResultsController::ShowCompared(GetNewModel()->GetPointId(), projection.Distance);
    cloud->AddPoint(m_stored);
    // Point and id are added together, so that both lists stay in step.
    cloud->AddId(GetNewModel()->GetStoredPoint().GetUniqueId());
    // The new point is the last one: with five points before, the count is now 6 and its index 5.
    // Compare gets the projection with this index, so it has to be set first.
    projection.SetPointIdx(static_cast<int>(cloud->GetPointCount()) - 1);
    for (ReferenceI* reference : {model->GetReference(), model->GetAlignment()}) {
        // The alignment is optional; without it the point is compared with the reference alone.
        if (reference != nullptr) {
            reference->Compare(cloud, projection);
        }
    }
}

}  // namespace PCC
