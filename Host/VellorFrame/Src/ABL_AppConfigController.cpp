/*
 * Runs a settings screen of tabbed pages over one AppConfigModelC. LoadConfigData fills the model,
 * either from its settings object or from an archive by way of the UpdateModel hooks that derived
 * controllers override. The pages show the model; F1 checks them, writes them to the model, stores
 * it and closes with EC_KEY_CONT. With another exit code the stored values are loaded again, so
 * changes in the model are undone.
 */
#include "ABL_AppConfigController.h"

#include "ABL_AppConfigBase.h"
#include "ABL_AppConfigModel.h"
#include "ABL_DisplayMaskCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_ConfigSetArchive.h"
#include "GUI_Application.h"
#include "GUI_CheckInputs.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_TabbedDialog.h"

namespace ABL {

AppConfigControllerC::AppConfigControllerC(int applicationId)
{
    SetApplicationId(applicationId);
}

AppConfigControllerC::AppConfigControllerC(GUI::AppBaseC* owner)
{
    SetParent(owner);
    if (auto* application = dynamic_cast<GUI::ApplicationC*>(owner)) {
        SetApplication(application);
    } else if (const auto* controller = dynamic_cast<const GUI::ControllerC*>(owner)) {
        SetApplication(controller->GetApplication());
    }
}

bool AppConfigControllerC::SetModel(GUI::ModelC* model)
{
    const bool fits = model == nullptr || dynamic_cast<AppConfigModelC*>(model) != nullptr;
    // A model of another type is refused here, so GetConfigModel gives null just when no model is
    // set.
    return fits && TabbedControllerC::SetModel(model);
}

AppConfigModelC* AppConfigControllerC::GetConfigModel() const
{
    return dynamic_cast<AppConfigModelC*>(GetModel());
}

bool AppConfigControllerC::LoadConfigData()
{
    AppConfigModelC* model = GetConfigModel();
    if (!VERIFY(model != nullptr)) {
        return false;
    }
    // A settings object reads its own archive, and the UpdateModel hooks are then not called.
    if (AppConfigBaseC* settings = model->GetSettings()) {
        model->SetLoaded(settings->Load());
    } else {
        const unsigned id = model->GetConfigurationId();
        CPI::ConfigSetArchiveC archive(model->GetApplicationId(), model->GetConfigurationId());
        const bool isStored = archive.Load();
        unsigned version = 0;
        archive.GetVersionNumber(&version);
        // Null tells the hook that there is nothing to read. With version 2 stored and version 3
        // in the model, UpdateModelMigrated gets 2 and 3; when it returns false, as it does here
        // unless overridden, the old content is ignored and UpdateModel gets null as well.
        if (!isStored) {
            UpdateModel(id, nullptr);
        } else if (version == model->GetVersion()) {
            UpdateModel(id, &archive);
        } else if (!UpdateModelMigrated(id, &archive, version, model->GetVersion())) {
            UpdateModel(id, nullptr);
        }
        model->SetLoaded(true);
    }
    model->ReadFromConfig();
    return model->IsLoaded();
}

bool AppConfigControllerC::StoreConfigData()
{
    AppConfigModelC* model = GetConfigModel();
    if (!VERIFY(model != nullptr)) {
        return false;
    }
    if (AppConfigBaseC* settings = model->GetSettings()) {
        return settings->Store();
    }
    CPI::ConfigSetArchiveC archive(model->GetApplicationId(), model->GetConfigurationId());
    if (!archive.SetVersionNumber(model->GetVersion())) {
        return false;
    }
    // The version is set before the hook writes its values, and LoadConfigData compares it with
    // the model's at the next start.
    ReadModel(model->GetConfigurationId(), &archive);
    return archive.Store();
}

void AppConfigControllerC::UpdateModel(unsigned, CPI::ArchiveC*) {}

bool AppConfigControllerC::UpdateModelMigrated(unsigned, CPI::ArchiveC*, unsigned, unsigned)
{
    return false;
}

void AppConfigControllerC::ReadModel(unsigned, CPI::ArchiveC*) {}

void AppConfigControllerC::OnInitController()
{
    // Keys that a derived controller set before this call stay as they are.
    if (GetKey(F1) == nullptr) {
        SetKey(F1, StringC(0, HT_Continue));
    }
    // The application's key for the settings would open them a second time, and one of the two would be lost.
    if (GetKey(SHIFT_F1) == nullptr) {
        SetKey(SHIFT_F1, StringC());
    }
    TabbedControllerC::OnInitController();
}

void AppConfigControllerC::OnControllerActivated()
{
    TabbedControllerC::OnControllerActivated();
    // On a return the pages are set up already, and RefreshControls would put the model's values
    // over inputs that F1 has not written yet.
    if (IsReturning()) {
        return;
    }
    // F1 writes every page, also those that the user never looked at.
    for (int i = 0; i < GetTabbedDialog()->GetPageCount(); ++i) {
        GUI::ControllerC* controller = GetPage(i);
        if (controller != nullptr) {
            controller->SetParent(this);
            controller->Init();
        }
        if (GUI::BaseDialogC* dialog = GetTabbedDialog()->GetPage(i)) {
            // A page with a controller of its own gets its model from there; a plain dialog works
            // on the settings model.
            if (controller == nullptr) {
                dialog->SetItemModel(GetConfigModel());
            }
            dialog->Init();
            dialog->RefreshControls();
        }
    }
}

void AppConfigControllerC::OnControllerClosed(int exitCode)
{
    // F1 is the way out that has stored the model. After another one the model may hold changes
    // that were never stored, so it is read anew.
    if (exitCode != EC_KEY_CONT) {
        DropChanges();
    }
    TabbedControllerC::OnControllerClosed(exitCode);
}

void AppConfigControllerC::DropChanges()
{
    VERIFY(LoadConfigData());
}

bool AppConfigControllerC::CheckInputs()
{
    GUI::TabbedDialogC& tabs = *GetTabbedDialog();
    for (int page = 0; page < tabs.GetPageCount(); ++page) {
        GUI::BaseDialogC* dialog = tabs.GetPage(page);
        GUI::WidgetC* invalid = nullptr;
        // Validate gives 0 for a good page, 1 for a missing input and another value for a wrong
        // one, and names the widget. The first page that fails comes to the front before its
        // widget gets the focus or the message, since the user may be on another tab.
        const int result = dialog != nullptr ? dialog->Validate(invalid) : 0;
        if (result == 0) {
            continue;
        }
        constexpr int isMissing = 1;
        tabs.SetActivePage(page);
        if (invalid != nullptr) {
            result == isMissing ? GUI::TellMissing(*invalid) : static_cast<void>(invalid->SetFocus());
        }
        return false;
    }
    return true;
}

void AppConfigControllerC::OnF1Pressed()
{
    if (!CheckInputs()) {
        return;
    }
    // The order matters: the pages write to the model, the model to its configuration, and that
    // goes to the archive.
    GetTabbedDialog()->UpdateData();
    if (AppConfigModelC* model = GetConfigModel()) {
        model->WriteToConfig();
    }
    // A failure is told but does not hold the user here: the screen closes with EC_KEY_CONT, so
    // the new values stay in the model and are not replaced by the stored ones.
    if (!StoreConfigData()) {
        GUI::ShowHostMessage(HT_SettingsNotStored);
    }
    Close(EC_KEY_CONT);
}

void AppConfigControllerC::OnF3Pressed()
{
    const GUI::BaseDialogC* page = GetTabbedDialog()->GetPage(GetActivePage());
    // F3 belongs to the display mask control that has the focus on the page in front; without one
    // the base class handles the key.
    for (GUI::CtrlC* ctrl = page != nullptr ? page->GetFirstCtrl() : nullptr; ctrl != nullptr;
         ctrl = page->GetNextCtrl(ctrl)) {
        auto* masks = dynamic_cast<DisplayMaskCtrlC*>(ctrl);
        if (masks != nullptr && masks->HasFocus()) {
            masks->EditMask();
            return;
        }
    }
    TabbedControllerC::OnF3Pressed();
}

}  // namespace ABL
