/*
 * Carries out entries of the map's menu on the results: storing a point, clearing the selection,
 * comparing with one triangle of a mesh and changing the reference. CanExecute tells whether an
 * entry applies, and several Execute methods rely on what it has checked, such as a reference that
 * is a mesh. CompareWith and UseAsReferenceCommand let the model keep the current comparison, then
 * call Recalculate, which replaces it or brings it back, and finally ShowResults. Between picking
 * and using a triangle, the state lives in the model's m_CurrentPoint.
 */
#include "PCC_ResultsCommands.h"

#include "API_Assert.h"
#include "GSV_Selection.h"
#include "GUI_Application.h"
#include "PCC_AppModel.h"
#include "PCC_CalculationCommand.h"
#include "PCC_Canvas.h"
#include "PCC_CmdCreateRefFromIfcs.h"
#include "PCC_PointCloud.h"
#include "PCC_ReferenceSource.h"
#include "PCC_ResultsController.h"
#include "PCC_Surface.h"
#include "PCC_SurfaceDrawer.h"
#include "PCC_SurveyOwner.h"

namespace PCC {

namespace {

using CurrentPointT = AppModel::CurrentPointT;

/// The map never tells by itself that its selection is empty.
bool NotifyEmptySelection(GSV::SelectionC* selection)
{
    selection->GetSubject()->Notify(0, GSV::OT_None);
    // Constant, so that the call can end the && chains below without changing their result.
    return true;
}

}  // namespace

AppModel& ResultsCommand::GetAppModel() const
{
    return *m_ctrl.GetAppModel();
}

// The caller must have called KeepComparison before, because a failed calculation is undone by
// bringing that comparison back.
bool ResultsCommand::Recalculate() const
{
    AppModel& model = GetAppModel();
    model.PutResultsAside();
    CalculationCommand calculation;
    calculation.SetModel(&model);
    if (!calculation.Execute()) {
        model.BringBackComparison();
        return false;
    }
    model.ForgetComparison();
    BeginResults(model);
    return true;
}

void ResultsCommand::ShowResults() const
{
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

// False only when the surface can't take the triangle; a failed calculation still gives true, with
// the former state shown again.
bool SelectTriangleBaseCommand::CompareWith(int triangle) const
{
    Surface& surface = *GetSurface();
    const int before = surface.GetPickedIndex();
    if (!surface.CreateTriangle(triangle)) {
        return false;
    }
    GetAppModel().KeepComparison();
    if (!Recalculate()) {
        // Recalculate restores the comparison but not the choice of triangle in the surface. If
        // triangle 12 was in place and clearing it with -1 fails, 12 is put back here.
        surface.CreateTriangle(before);
    }
    ShowResults();
    return true;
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
    // The mode has to be set after this reset, which drops the point or triangle looked at before
    // and would overwrite the mode too.
    GetAppModel().m_CurrentPoint = CurrentPointT();
    GetAppModel().m_CurrentPoint.m_mode = CurrentPointT::PickingTriangle;
    return true;
}

bool SelectTriangleUseCommand::CanExecute() const
{
    // Needs a tapped triangle on top of the picking mode; index 0 is a valid one.
    return GetSurface() != nullptr && GetSurface()->GetPickedTriangle() == nullptr && IsPicking() &&
           GetAppModel().m_CurrentPoint.m_iTriangle >= 0;
}

bool SelectTriangleUseCommand::Execute()
{
    return CompareWith(GetAppModel().m_CurrentPoint.m_iTriangle);
}

bool SelectTriangleClearCommand::CanExecute() const
{
    return GetSurface() != nullptr && (GetSurface()->GetPickedTriangle() != nullptr || IsPicking());
}

bool SelectTriangleClearCommand::Execute()
{
    // Without a triangle in place only the picking is to be ended, so the comparison still holds
    // and nothing is calculated.
    if (GetSurface()->GetPickedTriangle() == nullptr) {
        m_ctrl.DrawAll();  // which ends the picking
        return true;
    }
    return CompareWith(-1);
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
    CmdCreateRefFromIfcs conversion(GetSelection());
    if (!conversion.CanExecute()) {
        // Leaves the selection as it is, so that the user can change it and try again.
        ShowIfcConversionMessage(conversion);
        return false;
    }
    if (conversion.Execute()) {
        model.KeepComparison();
        // Set before the reference, so that whoever is notified of the new reference already reads
        // the matching source.
        model.SetReferenceSource(RS_Ifc);
        model.SetReference(conversion.TakeResult().release(), conversion.GetReferenceName());
        // The result can be ignored: after a failure the kept comparison is back, and ShowResults
        // below draws that one.
        Recalculate();
    }
    GetSelection()->Clear();
    ShowResults();
    return true;
}

}  // namespace PCC
