/*
 * Lets the user fill a set with points of a job and edit or remove them. F2 leads to the point
 * selection, by way of a menu if there are two different jobs, and the marked points are added
 * when the selection closes with the continue key. Removal deletes the database entry first and
 * then brings the set in memory into line. The keys depend on the dialog in front and on the
 * selection, so they are set again after such changes.
 */
#include "FWT_PositionTable.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_JobHelper.h"
#include "ABL_JobSpaceController.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_Accessors.h"
#include "FWT_MonitoringSet.h"
#include "FWT_PointManagementController.h"
#include "FWT_PointResultDbListIterator.h"
#include "FWT_PositionEditor.h"
#include "FWT_PositionListCtrl.h"
#include "FWT_PositionSetModel.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUIEx_RadioButtonMenuDialog.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_TableDialog.h"
#include "SDI_Position.h"

namespace FWT {

PositionTableController::PositionTableController() : m_uxList(new PositionListDynControl), m_dOpenedAt(GMAT::Now())
{
    VERIFY(AddDialog(DLG_Table, new GUI::TableDialogC(m_uxList), true));
}

bool PositionTableController::SetModel(GUI::ModelC* model)
{
    // A foreign model is refused before the list sees it; GetSetModel can therefore cast without a
    // test.
    return dynamic_cast<PositionSetModel*>(model) != nullptr && VERIFY(m_uxList->SetModel(model)) &&
           ControllerC::SetModel(model);
}

PositionSetModel& PositionTableController::GetSetModel() const
{
    return static_cast<PositionSetModel&>(*GetModel());
}

void PositionTableController::SetFunctionKeys()
{
    // The job menu has no use for adding, editing or removing. Asking for the active dialog here
    // keeps those keys hidden also when the user looks at another page and comes back to the menu.
    const bool isList = GetActiveDialogID() != DLG_JobSelection;
    const bool hasRows = !m_uxList->GetSelectedStr().IsEmpty();
    SetKey(F2, StringC(AT_AppId, K_FWT_ADD_PT));
    SetKey(F3, StringC(0, HT_Edit));
    SetKey(F4, StringC(0, HT_KeyRemove));
    SetKey(SHIFT_F4, StringC(AT_AppId, K_FWT_REMOVE_ALL));
    ShowKey(F2, isList);
    // The casts give the braced list a single element type, without which the loop would not
    // compile if the key constants had different ones.
    for (const int key : {int(F3), int(F4), int(SHIFT_F4)}) {
        ShowKey(key, isList && hasRows);
    }
    RefreshKeys();
}

void PositionTableController::OnControllerActivated()
{
    SetFunctionKeys();
    ControllerC::OnControllerActivated();
}

// Adding.

void PositionTableController::OnF2Pressed()
{
    using JobsT = ABL::AppSystemInfoC;
    // The database is asked for only if a data job is available. If both uses lead to the same
    // database, a choice would make no difference, and the menu is left out.
    const bool hasTwoJobs = JobsT::Instance()->IsJobAvailable(JobsT::JM_DataJob) &&
                            JobsT::Instance()->GetJobDatabase(JobsT::JM_DataJob) != ABL::GetMeasurementJob();
    if (hasTwoJobs) {
        ShowJobMenu();
    } else {
        ChoosePoints(ABL::JobHelperC::JUT_DataJob);
    }
}

void PositionTableController::ShowJobMenu()
{
    // Built at the first use and found again by its id afterwards.
    if (GetDialog(DLG_JobSelection) == nullptr) {
        auto* const menu = new GUIEx::RadioButtonMenuDialog(true);
        menu->SetTitle(StringC(AT_AppId, T_FWT_POINTS_FROM));
        menu->SetText(StringC(AT_AppId, P_FWT_POINTS_FROM));
        // The item ids are the job uses themselves, so that the selected id can go to ChoosePoints
        // without translation.
        menu->AddItem(StringC(AT_AppId, P_FWT_POINTS_FROM_MEASJOB), ABL::JobHelperC::JUT_MeasJob);
        menu->AddItem(StringC(AT_AppId, P_FWT_POINTS_FROM_DATAJOB), ABL::JobHelperC::JUT_DataJob);
        menu->SelectItem(ABL::JobHelperC::JUT_MeasJob);
        VERIFY(AddDialog(DLG_JobSelection, menu));
    }
    VERIFY(SetActiveDialog(DLG_JobSelection, true));
    // Has to follow the change of dialog, because SetFunctionKeys asks which one is active.
    SetFunctionKeys();
}

void PositionTableController::OnActiveDialogClosed(int id, int exitCode)
{
    if (id != DLG_JobSelection) {
        return;
    }
    // The table is in front again, and its keys return also when the menu was left without a
    // choice.
    SetFunctionKeys();
    if (exitCode == EC_KEY_CONT) {
        ChoosePoints(static_cast<GUIEx::RadioButtonMenuDialog*>(GetDialog(DLG_JobSelection))->GetSelectedItemId());
    }
}

void PositionTableController::ChoosePoints(int jobUse)
{
    // The data job alone needs the confirmation; if it is refused, no selection opens.
    if (jobUse == ABL::JobHelperC::JUT_DataJob && !ABL::ConfirmControlJob()) {
        return;
    }
    using PositionT = SDI::PositionC;
    // The classes are flags joined to one mask, which tells the filter the kinds of point to
    // offer.
    constexpr unsigned classes = PositionT::CCF_Control | PositionT::CCF_Adjusted | PositionT::CCF_Averaged |
                                 PositionT::CCF_Measured | PositionT::CCF_Navigated | PositionT::CCF_Estimated;
    const ABL::DMPointFilterSettingC filter(classes, ABL::DMPointFilterSettingC::PO_Time);
    ABL::JobHelperC job;
    VERIFY(job.Open(static_cast<ABL::JobHelperC::JobUseT>(jobUse)) != nullptr);
    Open(CTL_New, std::make_unique<PointManagementController>(job.GetDatabase(),
                                                              ABL::DMSettingsC(ABL::DMSettingsC::DK_Points, filter)));
}

void PositionTableController::AddChosenPoints()
{
    const auto points = static_cast<PointManagementController*>(GetController(CTL_New))->GetMarkedPoints();
    if (points->IsEmpty()) {
        return;
    }
    // Puts the iterator on the first marked point. Its name is read before Add gets the same
    // iterator and may move it; with A and C marked, A is selected afterwards.
    points->Reset();
    const StringC first = points->GetElementStr();
    // The time is that of the page's creation, not of this selection. A point measured after the
    // page was opened is thus still later than it, even if the user left the selection and came
    // back.
    GetSetModel().Add(points.get(), m_dOpenedAt);  // tells what it cannot store
    m_uxList->Refresh(true);
    m_uxList->SetSelectedStr(first);
}

void PositionTableController::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting closes this page as well, without adding points or refreshing a list that is about
    // to go.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    if (id == CTL_New && exitCode == EC_KEY_CONT) {
        AddChosenPoints();
    }
    // Needed after the position editor too, as it may have changed what the rows show.
    m_uxList->Refresh(false);
    SetFunctionKeys();
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

// Changing and removing.

void PositionTableController::OnF3Pressed()
{
    auto editor = std::make_unique<PositionController>();
    editor->SetTitle(StringC(AT_AppId, T_FWT_EDIT_POINT));
    VERIFY(editor->SetModel(GetModel()));
    // The list's own iterator, so the editor begins at the selected row.
    editor->SetIterator(m_uxList->GetIterator());
    Open(CTL_Edit, std::move(editor));
}

bool PositionTableController::ConfirmRemoval(StringC question) const
{
    constexpr unsigned number = 8005;
    DbMonitoringMeasResultAccessor measured;
    measured.Attach(*GetSetModel().GetApplicationRef());
    // The remark is added only when rounds exist; a count of 0 or below leaves the plain question.
    // The text was passed by value, so the caller's copy stays as it was.
    if (measured.GetSetCount() > 0) {
        question += " " + StringC(AT_AppId, M_FWT_ROUNDS_LEFT_OUT);
    }
    return GUI::Ask(number, question);
}

bool PositionTableController::RemoveSelected()
{
    // The name must be read before the deletion, after which the selection no longer stands for
    // this point.
    const StringC name = m_uxList->GetSelectedStr();
    // If the entry can't be deleted, the set in memory stays untouched and still agrees with the
    // database.
    if (!m_uxList->DeleteSelectedItem()) {
        return false;
    }
    const auto set = GetSetModel().GetSet();
    set->GetCollection()->Remove(name);
    // Taken from the collection rather than counted down, so the two numbers can't drift apart.
    set->SetPointsCount(static_cast<unsigned short>(set->GetCollection()->Count()));
    // A removed point may have been a master; its name must not stay behind in a monitoring set.
    if (const auto monitoring = std::dynamic_pointer_cast<MonitoringSet>(set)) {
        monitoring->SetMaster(name, false);
    }
    return true;
}

void PositionTableController::OnF4Pressed()
{
    if (ConfirmRemoval(GUI::FormatText(AT_AppId, M_FWT_CONFIRM_REMOVE_PT, m_uxList->GetSelectedStr()))) {
        RemoveSelected();
        SetFunctionKeys();
    }
}

/// One that cannot be deleted ends it.
void PositionTableController::OnSHF4Pressed()
{
    if (!ConfirmRemoval(StringC(AT_AppId, M_FWT_CONFIRM_REMOVE_PTS))) {
        return;
    }
    // The condition does the work: a set with A and B takes two passes, and the third test finds
    // the list empty. The question was asked once, for all of them.
    while (!m_uxList->GetIterator()->IsEmpty() && RemoveSelected()) {
    }
    SetFunctionKeys();
}

}  // namespace FWT
