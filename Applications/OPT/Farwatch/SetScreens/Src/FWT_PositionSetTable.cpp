/*
 * Runs the table from which a set is chosen for measuring, made, edited or deleted. The selected
 * entry is read into the model, and the editor works on that same model, so the way it closes
 * decides what happens next: a stored set is selected, a new one that was left is deleted, and an
 * edited one is read again. The function keys are set anew after changes, because most of them
 * need a row.
 */
#include "FWT_PositionSetTable.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_Accessors.h"
#include "FWT_MonitoringSetEditor.h"
#include "FWT_PositionSetDbListIterator.h"
#include "FWT_PositionSetListCtrl.h"
#include "FWT_PositionSetModel.h"
#include "FWT_Texts.h"
#include "GUI_BusyIndicator.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_TableDialog.h"

#include <algorithm>

namespace FWT {

PositionSetTableController::PositionSetTableController() : m_uxList(new PositionSetListDynCtrl)
{
    VERIFY(AddDialog(DLG_Table, new GUI::TableDialogC(m_uxList), true));
}

bool PositionSetTableController::SetModel(GUI::ModelC* model)
{
    // The type is tested first, which is what permits the static_cast in GetSetModel. The list
    // gets the model before the base class does, and a refusal by either makes the whole call
    // fail.
    return dynamic_cast<PositionSetModel*>(model) != nullptr && m_uxList->SetModel(model) &&
           ControllerC::SetModel(model);
}

PositionSetModel& PositionSetTableController::GetSetModel() const
{
    return static_cast<PositionSetModel&>(*GetModel());
}

void PositionSetTableController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_FWT_POINTS_SETS));
    ControllerC::OnInitController();
}

void PositionSetTableController::OnControllerActivated()
{
    ControllerC::OnControllerActivated();
    SetFunctionKeys();
    if (!VERIFY(GetModel() != nullptr)) {
        return;
    }
    // A set in the model takes precedence; without one the name remembered from an earlier
    // activation is selected again.
    if (const auto set = GetSetModel().GetSet()) {
        m_sSetToSelect = set->GetName();
    }
    m_uxList->SetSelectedStr(m_sSetToSelect);
}

void PositionSetTableController::SetFunctionKeys()
{
    // In an empty table F2 alone remains visible, as a new set needs no selected row.
    const bool hasRows = m_uxList->GetIterator() != nullptr && !m_uxList->GetIterator()->IsEmpty();
    SetKey(F1, StringC(0, HT_MeasureOptic));
    SetKey(F2, StringC(0, HT_New));
    SetKey(F3, StringC(0, HT_Edit));
    SetKey(F4, StringC(0, HT_Delete));
    for (const int key : {F1, F3, F4}) {
        ShowKey(key, hasRows);
    }
    RefreshKeys();
}

bool PositionSetTableController::ReadSelected()
{
    // Needs an iterator that stands on a row. F1 and F3, which lead here, are shown only when
    // there are rows.
    const PositionSetDbListIterator& sets = *m_uxList->GetIterator();
    return GetSetModel().ReadSet(sets.GetCurrentItem()) == PositionSetModel::E_OK;
}

void PositionSetTableController::OnF1Pressed()
{
    const GUI::BusyIndicatorC busy;
    if (!ReadSelected()) {
        return;
    }
    // Reading has already put the set into the model, but the table stays open, since there would
    // be nothing to measure.
    if (GetSetModel().GetSet()->GetPointsCount() == 0) {
        constexpr unsigned number = 8006;
        GUI::Tell(number, StringC(AT_AppId, M_FWT_SET_WITH_NO_POINTS));
        return;
    }
    VERIFY(Close(EC_KEY_CONT));
}

// Editing.

std::unique_ptr<PositionSetEditorTabbedController> PositionSetTableController::CreateEditor() const
{
    return std::make_unique<PositionSetEditorTabbedController>();
}

std::unique_ptr<PositionSetEditorTabbedController> MonitorigSetTableController::CreateEditor() const
{
    // The editor's type is all that this table changes here; opening, storing and taking back stay
    // with the base class.
    return std::make_unique<MonitoringSetEditorTabbedController>();
}

void PositionSetTableController::OpenEditor(int id, int title)
{
    auto editor = CreateEditor();
    editor->SetTitle(StringC(AT_AppId, title));
    // The model has to come before Reload, which gets the set and its original name from it.
    VERIFY(editor->SetModel(GetModel()));
    editor->Reload();
    Open(id, std::move(editor));
}

void PositionSetTableController::OnF2Pressed()
{
    GetSetModel().NewSet();
    // The new set has its database entry before the editor opens. The reference is kept to find
    // that entry again if the editor is left, whatever name has been typed by then.
    m_newSet = GetSetModel().GetSet()->m_refApplication;
    if (!m_newSet.IsNull()) {  // else the user has been told
        OpenEditor(CTL_New, T_FWT_POINTGRP_NEW);
    }
}

void PositionSetTableController::OnF3Pressed()
{
    const GUI::BusyIndicatorC busy;
    if (ReadSelected()) {
        OpenEditor(CTL_Edit, T_FWT_POINTGRP_EDIT);
    }
}

/// The office may take the station while a new set is being edited.
void PositionSetTableController::OnControllerClosed(int exitCode)
{
    if (GetController(CTL_New) != nullptr) {
        RemoveNewSet();
    }
    ControllerC::OnControllerClosed(exitCode);
}

void PositionSetTableController::OnActiveControllerClosed(int id, int exitCode)
{
    // After storing, the list is read again before the selection, since the set may be new or
    // renamed. A set that was being edited and is left is reloaded, which replaces the unsaved
    // changes in the shared model.
    if (exitCode == EC_KEY_CONT) {
        m_uxList->Refresh(true);
        VERIFY(m_uxList->SetSelectedStr(GetSetModel().GetSet()->GetName()));
    } else if (id == CTL_New) {
        RemoveNewSet();
    } else {
        GetSetModel().ReloadSet();
        m_uxList->Refresh(false);
    }
    SetFunctionKeys();
    ControllerC::OnActiveControllerClosed(id, exitCode);
    // Quitting goes on to this table, after the new set has been taken back.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
    }
}

/// Exactly the one that was made for the editor: by now it may have the name of another set.
void PositionSetTableController::RemoveNewSet()
{
    PositionSetDbListIterator sets;
    sets.Load(GetSetModel().GetAppId(), GetSetModel().GetPositionRoleName());
    for (bool isMore = !sets.IsEmpty(); isMore; isMore = sets.Advance()) {
        // Compares references, not names: if the user typed "Wall" and another "Wall" exists, that
        // one stays. The search ends with the deletion, so the iterator isn't advanced past a
        // deleted entry.
        if (sets.GetCurrentItem() == m_newSet) {
            sets.Delete();
            break;
        }
    }
    m_uxList->Refresh(true);
}

// Deleting.

void PositionSetTableController::OnF4Pressed()
{
    constexpr unsigned number = 9999;
    DbMonitoringMeasResultAccessor measured;
    measured.Attach(*m_uxList->GetIterator()->GetCurrentItem());
    const StringC question = GUI::FormatText(AT_AppId, M_FWT_WARNING_DELETE_POSITION_SET, m_uxList->GetSelectedStr(),
                                             std::max(measured.GetSetCount(), 0));
    // An entry that can't be deleted is sorted out first, so no question is asked about it.
    if (m_uxList->GetIterator()->IsDeletable() && GUI::Ask(number, question)) {
        const GUI::BusyIndicatorC busy;
        m_uxList->DeleteSelectedItem();
        SetFunctionKeys();
    }
}

}  // namespace FWT
