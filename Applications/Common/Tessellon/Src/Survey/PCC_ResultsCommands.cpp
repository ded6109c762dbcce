#include "PCC_ResultsCommands.h"

#include "API_Assert.h"
#include "GSV_Selection.h"
#include "GUI_Application.h"
#include "PCC_AppModel.h"
#include "PCC_CalculationCommand.h"
#include "PCC_Canvas.h"
#include "PCC_CmdCreateRefFromIfcs.h"
#include "PCC_PointCloud.h"
#include "PCC_ReferenceComposite.h"
#include "PCC_ReferenceSource.h"
#include "PCC_ResultsController.h"
#include "PCC_Surface.h"
#include "PCC_SurfaceDrawer.h"
#include "PCC_SurveyOwner.h"
#include "PCC_Triangle.h"

namespace PCC {

namespace {

using CurrentPointT = AppModel::CurrentPointT;

/// The map never tells by itself that its selection is empty.
bool NotifyEmptySelection(GSV::SelectionC* selection)
{
    selection->GetSubject()->Notify(0, GSV::OT_None);
    return true;
}

}  // namespace

AppModel& ResultsCommand::GetAppModel() const
{
    return *m_ctrl.GetAppModel();
}

void ResultsCommand::Recalculate() const
{
    AppModel& model = GetAppModel();
    for (PointCloudI* cloud : {model.GetComparedCloud(), model.GetSurveyCloud()}) {
        if (cloud != nullptr) {
            cloud->ClearScalars();
        }
    }
    CalculationCommand calculation;
    calculation.SetModel(&model);
    calculation.Execute();
    m_ctrl.RecalculateStats();
    m_ctrl.DrawAll();
}

bool StorePointCommand::CanExecute() const
{
    return GetAppModel().m_CurrentPoint.m_projection.IsValid();
}

bool StorePointCommand::Execute()
{
    m_ctrl.StorePoint();
    return true;
}

bool MyClearSelectedObjectCommand::Execute()
{
    return ClearSelectedObjectCommandC::Execute() && NotifyEmptySelection(GetSelection());
}

bool MyClearSelectedObjectsCommand::Execute()
{
    return ClearSelectedObjectsCommandC::Execute() && NotifyEmptySelection(GetSelection());
}

Surface* SelectTriangleBaseCommand::GetSurface() const
{
    return dynamic_cast<Surface*>(m_ctrl.GetReference());
}

bool SelectTriangleBaseCommand::IsPicking() const
{
    return GetAppModel().m_CurrentPoint.m_mode == CurrentPointT::PickingTriangle;
}

bool SelectTriangleLauncherCommand::CanExecute() const
{
    return GetSurface() != nullptr && GetSurface()->GetPickedTriangle() == nullptr && !IsPicking();
}

bool SelectTriangleLauncherCommand::Execute()
{
    const auto drawer = std::dynamic_pointer_cast<SurfaceDrawer>(BindDrawer(GetSurface(), m_ctrl.GetCanvas()));
    if (!VERIFY(drawer != nullptr)) {
        return false;
    }
    m_ctrl.GetCanvas()->Clear();
    drawer->DrawTriangles(true);
    GetAppModel().m_CurrentPoint = CurrentPointT();
    GetAppModel().m_CurrentPoint.m_mode = CurrentPointT::PickingTriangle;
    return true;
}

bool SelectTriangleUseCommand::CanExecute() const
{
    return GetSurface() != nullptr && GetSurface()->GetPickedTriangle() == nullptr && IsPicking() &&
           GetAppModel().m_CurrentPoint.m_iTriangle >= 0;
}

bool SelectTriangleUseCommand::Execute()
{
    if (!GetSurface()->CreateTriangle(GetAppModel().m_CurrentPoint.m_iTriangle)) {
        return false;
    }
    Recalculate();
    return true;
}

bool SelectTriangleClearCommand::CanExecute() const
{
    return GetSurface() != nullptr && (GetSurface()->GetPickedTriangle() != nullptr || IsPicking());
}

bool SelectTriangleClearCommand::Execute()
{
    if (GetSurface()->GetPickedTriangle() == nullptr) {
        m_ctrl.DrawAll();  // which ends the picking
        return true;
    }
    GetSurface()->CreateTriangle(-1);
    Recalculate();
    return true;
}

bool DefineNewReferenceCommand::CanExecute() const
{
    return dynamic_cast<SurveyOwnerI*>(m_ctrl.GetApplication()) != nullptr;
}

bool DefineNewReferenceCommand::Execute()
{
    auto* owner = dynamic_cast<SurveyOwnerI*>(m_ctrl.GetApplication());
    if (!VERIFY(owner != nullptr)) {
        return false;
    }
    m_ctrl.ClearSelection();
    owner->ChooseReference();
    return true;
}

bool UseAsReferenceCommand::CanExecute() const
{
    return VERIFY(GetSelection() != nullptr) && GetSelection()->GetCount(GSV::OT_Ifc) > 0;
}

bool UseAsReferenceCommand::Execute()
{
    AppModel& model = GetAppModel();
    model.SetReference(nullptr, StringC());
    CmdCreateRefFromIfcs conversion(GetSelection());
    if (conversion.CanExecute() && conversion.Execute()) {
        model.SetReferenceSource(RS_Ifc);
        model.SetReference(conversion.TakeResult().release(), conversion.GetReferenceName());
    }
    GetSelection()->Clear();
    Recalculate();
    return true;
}

}  // namespace PCC
