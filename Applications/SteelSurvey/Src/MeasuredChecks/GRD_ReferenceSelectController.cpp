/*
 * Lets the user switch between a line or area and column fields as the reference, and keeps the
 * check box, the visible fields, the map and the F5 key in step with that choice. A derived class
 * first creates its pages, then calls AddReferenceCtrls, and only then OnInitController of this
 * class, which uses the field made there. The choice itself lives in the model, from where
 * settings are loaded and saved.
 */
#include "GRD_ReferenceSelectController.h"

#include "ABL_DataManagementPointCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_DataManagementColumnCtrl.h"
#include "GRD_Texts.h"
#include "GUIEx_GModelJvqPersistence.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbDatabase.h"

#include <algorithm>

namespace GRD {
namespace {

constexpr int COLUMN_FIELDS[] = {AppModel::MI_ColumnName1, AppModel::MI_ColumnName2, AppModel::MI_ColumnName3};

}

void ReferenceSelectController::AddReferenceCtrls(const GSV::JobVecT& jobs, FeatureKindT kind)
{
    auto* const use = new GUI::CheckBoxCtrlC(StringC(AT_AppId, P_GRD_USE_DESIGN_LINE));
    VERIFY(GetInputDialog()->AddCtrl(use, AppModel::MI_UseDesignLine));
    m_jobs = jobs;
    m_kind = kind;
    m_pFeatures = AddLineCtrl(jobs, kind);
}

void ReferenceSelectController::OnInitController()
{
    LoadSettings();
    SelectController::OnInitController();
    ShowFields();
}

// The defaults are set before Load, so that stored values can replace them. The test for an empty
// list comes after it, since a stored choice of a line is of no use when the jobs offer none.
void ReferenceSelectController::LoadSettings()
{
    AppModel& model = *GetAppModel();
    GUIEx::GModelJvqPersistence& storage = *model.GetJvqSettings();
    storage.Clear();
    for (const auto& [item, key] : m_settings) {
        storage.AddItem(item, key);
    }
    VERIFY(model.SetItemEmpty(AppModel::MI_LineName));  // that of another task
    VERIFY(model.SetItemVal(AppModel::MI_UseDesignLine, true));
    VERIFY(storage.Load(&model));
    if (m_pFeatures->IsEmpty()) {
        VERIFY(model.SetItemVal(AppModel::MI_UseDesignLine, false));
    }
}

// Writes the items that LoadSettings has registered, so that has to run first.
void ReferenceSelectController::SaveSettings()
{
    GetAppModel()->GetJvqSettings()->Save(GetAppModel());
}

void ReferenceSelectController::ShowFields()
{
    m_pFeatures->Show(GetAppModel()->IsLineUsed());
    for (const int id : COLUMN_FIELDS) {
        // A task may have fewer than three column fields; those it did not add are skipped.
        if (auto* const field = GetColumnCombo(id)) {
            field->Show(!GetAppModel()->IsLineUsed());
        }
    }
    if (GetAppModel()->IsLineUsed()) {
        GetGsvCanvas().ActivateLines(m_jobs);
    } else {
        GetGsvCanvas().ActivateColumns(*GetAppModel()->GetColumnList());
    }
    UpdateFunctionKeys();
}

void ReferenceSelectController::OnUserEvent(int event, int ctrlId)
{
    API::Log(LOG, 3, "OnUserEvent(%d,%d)", event, ctrlId);
    if (event == EV_Ticked && ctrlId == AppModel::MI_UseDesignLine) {
        API::Log(LOG, 3, " Is use line enabled: %d", GetAppModel()->IsLineUsed());
        // With no line or area to take, the tick is undone both in the model and in the check box,
        // so that the two agree before ShowFields reads the model.
        if (GetAppModel()->IsLineUsed() && m_pFeatures->GetFeature().IsNull()) {
            TellNothingToTake();
            VERIFY(GetAppModel()->SetItemVal(AppModel::MI_UseDesignLine, false));
            static_cast<GUI::CheckBoxCtrlC*>(GetInputDialog()->GetCtrl(ctrlId))->SetValue(false);
        }
        ShowFields();
        // The field that has just appeared reports its content as if it were chosen now, so that
        // whatever follows a choice also follows the switch.
        GetInputDialog()
            ->GetCtrl(GetAppModel()->IsLineUsed() ? AppModel::MI_LineName : AppModel::MI_ColumnName1)
            ->RaiseEvent(EV_Chosen);
    }
}

void ReferenceSelectController::TellNothingToTake()
{
    // Names the last of the jobs, so the list must not be empty; a null entry there gives an empty
    // name.
    const ODM::DbDatabaseC* const design = m_jobs.back();
    GUI::ShowInfoText(GUI::FormatText(AT_AppId, m_kind == FK_Line ? I_GRD_NO_LINES : I_GRD_NO_AREAS,
                                      design != nullptr ? design->GetJobName() : StringC()));
}

void ReferenceSelectController::OnCtrlEvent(int event, int ctrlId)
{
    SelectController::OnCtrlEvent(event, ctrlId);
    if (event == GUIEx::StandardDialog::EV_FocusGot || event == GUIEx::StandardDialog::EV_FocusLost) {
        UpdateFunctionKeys();
    }
}

// F5 is offered only while a visible column field has the focus, which is why OnCtrlEvent calls
// this whenever focus is got or lost.
void ReferenceSelectController::UpdateFunctionKeys()
{
    SelectController::UpdateFunctionKeys();
    const bool isOnColumn = std::ranges::any_of(COLUMN_FIELDS, [this](int id) {
        const auto* const field = GetColumnCombo(id);
        return field != nullptr && !field->IsHidden() && field->HasFocus();
    });
    if (isOnColumn) {
        SetKey(F5, StringC(0, HT_MeasureOptic));
    } else {
        RemoveKey(F5);
    }
    RefreshKeys();
}

void ReferenceSelectController::OnF5Pressed()
{
    // The key can be pressed while it is not offered; it then does nothing.
    if (GetKey(F5) != nullptr) {
        SelectController::OnF5Pressed();
    }
}

}  // namespace GRD
