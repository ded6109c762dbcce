/*
 * Lets the user choose whether column centres get a code, and which one, and keeps both settings
 * in an archive. AppConfigController checks and loads the model, then hands it to the page, which
 * shows the stored code in a combo line filled from the design job. On F1 the selected code goes
 * back into the model before the base class carries on.
 */
#include "GRD_AppConfigController.h"

#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Archive.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_Texts.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_StandardDialog.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbError.h"

namespace GRD {
namespace {

GUIEx::GModelPersistence MakeStorage()
{
    GUIEx::GModelPersistence storage;
    // UpdateModel and ReadModel both use this list, so what is written and what is read stay the
    // same. A new setting that is to be kept has to be added here.
    storage.AddItems({AppConfigModel::MI_UseCenterCode, AppConfigModel::MI_CenterCode});
    return storage;
}

}  // namespace

CodesComboLine::CodesComboLine() : ComboLineCtrlC(AppConfigModel::MI_CenterCode, StringC(0, HT_Code), GUI::IC_ComboBox)
{
    ODM::DbDatabaseC* const job = GetDesignJob();
    // Without a design job the list starts empty; ShowCode can still add the stored code.
    if (job == nullptr) {
        return;
    }
    try {
        for (auto code = ODM::DbCodeDescriptorExtentC(job).Query(); !code.IsAtEnd(); code.Next()) {
            if (code.Get()->GetKind() == ODM::DbCodeDescriptorC::CK_Point) {
                GetComboBoxInputCtrl()->AddItem(code.Get()->GetName());
            }
        }
    } catch (const ODM::DbErrorC& error) {
        // The error ends here, so the control is still constructed, with the codes that were added
        // before it.
        ABL::ReportDbError(error);
    }
}

void CodesComboLine::ShowCode(const StringC& code)
{
    // A stored code that the job does not have is added and selected, so opening the settings does
    // not lose it. An empty code leaves the selection alone.
    if (!code.IsEmpty() && !GetComboBoxInputCtrl()->SetSelectedStr(code)) {
        GetComboBoxInputCtrl()->SetSelectedId(GetComboBoxInputCtrl()->AddItem(code));
    }
}

StringC CodesComboLine::GetCode() const
{
    return GetComboBoxInputCtrl()->GetSelectedStr();
}

// The page keeps its own pointer to the combo line because the code is carried to and from it by
// hand, with ShowCode and GetCode.
CfgDesignPage::CfgDesignPage() : m_pCodes(new CodesComboLine)
{
    auto* const use = new GUIEx::CheckBoxContainerCtrl(AppConfigModel::MI_UseCenterCode,
                                                       StringC(AT_AppId, P_GRD_USE_COLUMN_CODE), {m_pCodes});
    auto* const dialog = new GUI::StandardDialogC;
    VERIFY(use->AddToDialog(dialog, true));
    VERIFY(AddDialog(DLG_Dialog, dialog, true));
}

void CfgDesignPage::OnInitController()
{
    SetUserEventHandler(new GUI::UserEventHandlerC);
    // The model is not there yet in the constructor, so the code is shown here. The cast rests on
    // the type check in AppConfigController::SetModel.
    m_pCodes->ShowCode(static_cast<AppConfigModel*>(GetModel())->GetCenterCode());
    GControllerC::OnInitController();
}

AppConfigModel* AppConfigController::GetConfigModel() const
{
    return static_cast<AppConfigModel*>(GetModel());
}

bool AppConfigController::SetModel(GUI::ModelC* model)
{
    const auto* const settings = dynamic_cast<const AppConfigModel*>(model);
    // The order matters: a null or foreign model is refused before the base class gets it, and
    // loading comes last because UpdateModel fills the model that is set by then. Settings already
    // loaded are not read again.
    return VERIFY(settings != nullptr) && AppConfigControllerC::SetModel(model) &&
           (settings->IsLoaded() || VERIFY(LoadConfigData()));
}

void AppConfigController::UpdateModel(unsigned, CPI::ArchiveC* archive)
{
    // Defaults come first, or they would overwrite what is read. Without an archive they are all
    // the model gets.
    GetConfigModel()->SetDefaults();
    if (archive != nullptr) {
        MakeStorage().ReadItems(GetConfigModel(), archive);
    }
}

void AppConfigController::ReadModel(unsigned, CPI::ArchiveC* archive)
{
    // The direction is from the model to the archive, the reverse of UpdateModel.
    MakeStorage().WriteItems(archive, GetConfigModel());
}

void AppConfigController::OnInitController()
{
    SetTitle(StringC(0, HT_Settings));
    m_pPage = new CfgDesignPage;
    // The page needs its model before it is initialised, since it reads the stored code at that
    // point.
    m_pPage->SetModel(GetModel());
    VERIFY(AddPage(m_pPage, StringC(AT_AppId, TT_GRD_CFG_DESIGN_JOB)));
    AppConfigControllerC::OnInitController();
}

void AppConfigController::OnF1Pressed()
{
    const StringC code = m_pPage->GetCodes()->GetCode();
    if (code.IsEmpty()) {
        // No selected code is stored as an empty item, not as a text of length zero.
        VERIFY(GetConfigModel()->SetItemEmpty(AppConfigModel::MI_CenterCode));
    } else {
        VERIFY(GetConfigModel()->SetItemVal(AppConfigModel::MI_CenterCode, code));
    }
    AppConfigControllerC::OnF1Pressed();
}

}  // namespace GRD
