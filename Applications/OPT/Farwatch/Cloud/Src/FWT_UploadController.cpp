/*
 * Runs the dialog for the cloud login and the upload by hand. The input lines are the shared
 * state: CreateDialog makes them, LoadSettings fills them from the stored settings, and
 * GetSettings reads them back for storing or sending. F1 stores and closes; F3 checks the login,
 * asks, exports, sends and at last turns the dialog into a page with a QR image. F5 opens the
 * queue of waiting files, and Shift+F3 exports without sending.
 */
#include "FWT_UploadController.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_CloudSettings.h"
#include "FWT_CycleUpload.h"
#include "FWT_Exporter.h"
#include "FWT_MonitoringModel.h"
#include "FWT_PositionSetDbListIterator.h"
#include "FWT_ShowMessage.h"
#include "FWT_Texts.h"
#include "FWT_UploadQueueController.h"
#include "FWT_VigiluxCloud.h"
#include "GUIEx_ProgressDialog.h"
#include "GUI_BusyIndicator.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_ImageCtrl.h"
#include "GUI_Layout.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_Resource.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"

namespace FWT {
namespace {

using MessageT = GUI::MessageDialogC;

enum DialogIdT { DLG_Main = 1 };
enum ControllerIdT { CTL_Queue = 3 };
enum CtrlIdT { CI_User = 1, CI_Pass, CI_AutoSend, CI_Server, CI_Path };
enum MessageNumberT : unsigned { MN_Upload = 8011, MN_Uploaded, MN_Exported, MN_NotWritten, MN_NotStored };
constexpr int SECONDS_TO_READ = 60;

GUI::ComboLineCtrlC* MakeLine(int id, const StringC& label, int mostCharacters)
{
    auto* const line = new GUI::ComboLineCtrlC(id, label, GUI::IC_String);
    line->GetStringInputCtrl()->SetCharsCountMax(mostCharacters);
    return line;
}

// The service takes its address and login from the given settings, so a login can be tried before
// it is stored.
std::shared_ptr<VigiluxCloud> MakeService(const CloudSettings& settings)
{
    auto service = std::make_shared<VigiluxCloud>();
    service->SetApiRest(settings.Server, settings.Path);
    service->SetLogin(settings.Login.User, settings.Login.Pass);
    return service;
}

// Callers keep the result in a variable, because writing, sending and deleting must all name the
// same file.
StringC MakeUploadPath()
{
    return IO::Path::Combine(IO::Utils::ComposePath(ABL::AppSystemInfoC::eInternalMemory, IO::F_Data),
                             Exporter::MakeFileName());
}

void ShowInformation(unsigned number, const StringC& text)
{
    ShowMessage(MessageT::MT_Information, number, text);
}

}  // namespace

// Gives the service the stored settings, not what stands in the input lines. False means that it
// has no login and should not be used.
bool UploadController::SetupCloudService(const std::shared_ptr<CloudService>& service, bool& autoSend)
{
    auto* const vigilux = dynamic_cast<VigiluxCloud*>(service.get());
    if (!VERIFY(vigilux != nullptr)) {
        return false;
    }
    const CloudSettings settings = CloudSettings::Read();
    // Set before the login is tested, so the caller gets the stored choice even when the result is
    // false for an incomplete login.
    autoSend = settings.Login.AutoSend;
    if (!settings.Login.IsComplete()) {
        return false;
    }
    vigilux->SetApiRest(settings.Server, settings.Path);
    vigilux->SetLogin(settings.Login.User, settings.Login.Pass);
    return true;
}

void UploadController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_FWT_VIGILO_UPLOAD));
    CreateDialog();
    // Needs the controls that CreateDialog has just made.
    LoadSettings();
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F3, StringC(AT_AppId, K_FWT_UPLOAD));
    // The key for the queue appears only if files were waiting when the dialog opened.
    if (m_uploader.HasPendingFiles()) {
        SetKey(F5, StringC(AT_AppId, K_FWT_QUEUE));
    }
    // Both keys have handlers but get an empty label: Shift+F1 uncovers the address lines,
    // Shift+F3 writes the file only.
    SetKey(SHIFT_F1, StringC());
    SetKey(SHIFT_F3, StringC());
    ControllerC::OnInitController();
}

void UploadController::CreateDialog()
{
    constexpr int user = 5882, password = 8248, server = 6732;
    constexpr int column = 0, group = 3;
    constexpr int loginLength = 60, addressLength = 160;
    m_uxUser = MakeLine(CI_User, StringC(0, user), loginLength);
    m_uxPass = MakeLine(CI_Pass, StringC(0, password), loginLength);
    m_uxPass->GetStringInputCtrl()->SetMasked(true);
    m_uxAutoSend = new GUI::CheckBoxCtrlC(StringC(AT_AppId, P_FWT_AUTOSEND));
    m_uxAutoSend->SetId(CI_AutoSend);
    m_uxServer = MakeLine(CI_Server, StringC(0, server), addressLength);
    m_uxPath = MakeLine(CI_Path, "Path", addressLength);

    // Kept as a member because ShowVisitPage later exchanges the two lines in it.
    m_pLoginLayout = new GUI::LayoutC(group);
    m_pLoginLayout->Add(m_uxUser);
    m_pLoginLayout->Add(m_uxPass);
    auto* const settings = new GUI::LayoutC(group);
    settings->Add(m_uxAutoSend);
    settings->Add(m_uxServer);
    settings->Add(m_uxPath);
    auto* const main = new GUI::LayoutC(column);
    main->Add(m_pLoginLayout);
    main->Add(settings);

    auto* const dialog = new GUI::StandardDialogC;
    dialog->SetText(StringC(AT_AppId, L_FWT_CREDENTIALS));
    dialog->SetLayout(main);
    // Hidden, but still filled and read: GetSettings takes the address from these lines whether
    // they are shown or not.
    m_uxServer->Show(false);
    m_uxPath->Show(false);
    VERIFY(AddDialog(DLG_Main, dialog, true));
}

void UploadController::LoadSettings()
{
    const CloudSettings settings = CloudSettings::Read();
    m_uxServer->SetText(settings.Server);
    m_uxPath->SetText(settings.Path);
    // An incomplete login leaves these controls as they were made, while the address is shown in
    // any case.
    if (settings.Login.IsComplete()) {
        m_uxUser->SetText(settings.Login.User);
        m_uxPass->SetText(settings.Login.Pass);
        m_uxAutoSend->SetValue(settings.Login.AutoSend);
    }
}

CloudSettings UploadController::GetSettings() const
{
    const auto getText = [](const GUI::ComboLineCtrlC* line) { return line->GetStringInputCtrl()->GetString(); };
    // The values go by position: server, path, then user, password and the automatic sending.
    // Texts in the wrong order would not be noticed by the compiler.
    return {getText(m_uxServer), getText(m_uxPath), {getText(m_uxUser), getText(m_uxPass), m_uxAutoSend->IsChecked()}};
}

// Stops at the first bad line, the user before the password, and puts the focus there. The address
// is not checked here; an empty server makes ValidateLogin fail later.
bool UploadController::CheckInput()
{
    for (GUI::ComboLineCtrlC* const line : {m_uxUser, m_uxPass}) {
        if (line->IsEmpty() || line->CheckInput() != 0) {
            GUI::ShowHostMessage(HT_InvalidInput, {}, SECONDS_TO_READ);
            line->SetFocus();
            return false;
        }
    }
    return true;
}

void UploadController::OnF1Pressed()
{
    if (!CheckInput()) {
        return;
    }
    // Stores the login without trying it at the server, so a wrong one shows up only when
    // something is sent.
    if (GetSettings().Write()) {
        GUI::ShowInfoText(StringC(AT_AppId, I_FWT_USER_CREDENTIALS_STORED));
    } else {
        ShowMessage(MessageT::MT_Warning, MN_NotStored, StringC(AT_AppId, M_FWT_SETTINGS_NOT_STORED));
    }
    // Closes after the warning too, so input that could not be stored is gone with the dialog.
    Close(EC_KEY_CONT);
}

void UploadController::OnF3Pressed()
{
    if (!CheckInput()) {
        return;
    }
    const CloudSettings settings = GetSettings();
    const auto service = MakeService(settings);
    const auto send = [&](auto request) {
        // Lives for one request only and is gone before an error or a question is shown.
        const GUI::BusyIndicatorC busy;
        return request();
    };
    // Comes before the question and the export, so a wrong login does not cost the user a wait for
    // the file.
    if (!send([&] { return service->ValidateLogin(settings.Login.User, settings.Login.Pass); })) {
        ShowUploadError(service->GetError());
        return;
    }
    if (ShowMessage(MessageT::MT_Question, MN_Upload, StringC(AT_AppId, M_FWT_UPLOAD_TO)) != MessageT::MBR_Yes) {
        return;
    }
    const StringC path = MakeUploadPath();
    // Needs no message here: CreateUploadFile has shown its own, or the user has cancelled.
    if (!CreateUploadFile(path)) {
        return;
    }
    // The file stays on the disk when sending fails, as it is deleted only further down.
    if (!send([&] { return service->SendFile(path); })) {
        ShowUploadError(service->GetError());
        return;
    }
    VERIFY(IO::File::Delete(path));
    // Stored only now that the login has worked. After a failed or declined upload the former
    // settings remain.
    settings.Write();
    ShowInformation(MN_Uploaded,
                    GUI::FormatText(AT_AppId, M_FWT_UPLOAD_OK, IO::Path::GetFileName(path), settings.Server));
    ShowVisitPage();
}

// True only for a file that was written without a cancel; a cancel that comes as the export ends
// still counts. Only a failure that the user did not cause gets a message.
bool UploadController::CreateUploadFile(const StringC& path)
{
    GUIEx::ProgressDialog progress;
    progress.SetTitle(StringC(0, HT_WritingFile));
    progress.SetProgress(1);
    progress.Show();
    const bool isWritten = Exporter::ExportSetXml(path, progress);
    progress.Hide();
    if (!isWritten && !progress.IsCanceled()) {
        PositionSetDbListIterator sets;
        // Loaded just to tell the reason: without any set there was nothing to export, otherwise
        // the writing itself failed.
        sets.Load(DB_APPL_MONITORING_SET, MonitoringModel().GetPositionRoleName());
        ShowMessage(MessageT::MT_Warning, MN_NotWritten,
                    sets.IsEmpty() ? StringC(AT_AppId, M_FWT_NO_SET)
                                   : GUI::FormatText(AT_AppId, M_FWT_EXCEPTION_IO, IO::Path::GetFileName(path)));
    }
    return isWritten && !progress.IsCanceled();
}

void UploadController::OnF5Pressed()
{
    const auto service = std::make_shared<VigiluxCloud>();
    // A service joins the uploader only with a complete login, but the queue opens either way, so
    // the waiting files can be seen.
    if (bool autoSend = false; SetupCloudService(service, autoSend)) {
        m_uploader.AddService(service, autoSend);
    }
    // The queue works on this same uploader by reference, which must therefore outlive it.
    Open(CTL_Queue, std::make_unique<UploadQueueController>(m_uploader));
}

void UploadController::OnF6Pressed()
{
    Close(EC_KEY_CONT);
}

void UploadController::OnSHF1Pressed()
{
    m_uxServer->Show(true);
    m_uxPath->Show(true);
}

void UploadController::OnSHF3Pressed()
{
    // The same export as for F3, but the file stays where it was written and the settings are not
    // stored.
    const StringC path = MakeUploadPath();
    if (CheckInput() && CreateUploadFile(path)) {
        ShowInformation(MN_Exported, GUI::FormatText(AT_AppId, M_FWT_EXPORT_COMPLETE, IO::Path::GetFileName(path)));
    }
}

/// In place of the login, which has done its work.
void UploadController::ShowVisitPage()
{
    constexpr int close = 6444;
    GetDialog(DLG_Main)->SetText(StringC(AT_AppId, P_FWT_VISIT_VIGILO));
    for (const int key : {F1, F3, F5}) {
        SetKey(key, StringC());
        ShowKey(key, false);  // removed, it would work all the same
    }
    // F6 gets its label only here, as the one key that leads out of this page.
    SetKey(F6, StringC(0, close));
    RefreshKeys();
    m_pLoginLayout->Replace(m_uxUser, new GUI::ImageCtrlC(GUI::GetAppResourceUrl(AT_AppId, "QR_Vigilux.png")));
    m_pLoginLayout->Replace(m_uxPass, new GUI::TextCtrlC(StringC(AT_AppId, L_FWT_VIGILO_URL)));
    // The lines have left the layout, but m_uxUser and m_uxPass still point to them, and Shift+F3
    // can reach them through CheckInput. This keeps them alive.
    m_replaced = {std::shared_ptr<GUI::CtrlC>(m_uxUser), std::shared_ptr<GUI::CtrlC>(m_uxPass)};
    m_uxServer->Show(false);
    m_uxPath->Show(false);
    m_uxAutoSend->Show(false);
}

}  // namespace FWT
