#include "ATH_BaseController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "ATH_ConfigController.h"
#include "ATH_LogViewer.h"
#include "GUI_Message.h"

namespace ATH {

StringC Text(int token)
{
    return StringC(APP_ID, token);
}

void BaseCONFControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (exitCode == EC_KEY_CONT) {
        AppModelC::GetConfigModel().Save();
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
}

bool BaseCONFControllerC::ConfirmClose(bool leaving)
{
    constexpr unsigned question = 8600;
    return !leaving || !m_bUnsaved || GUI::Ask(question, Text(M_ATH_EXIT_WITHOUT_STORE));
}

void BaseCONFControllerC::OnSHF1Pressed()
{
    Open(CCI_ConfigCtrl, [] { return new ConfigStandardControllerC; });
}

void BaseCONFControllerC::SetConfigKey()
{
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    RefreshKeys();
}

void BaseCONFControllerC::OpenResults(int id)
{
    GetAppModel().FollowLog();
    Open(id, [this] {
        auto* viewer = new LogViewerTableController;
        viewer->SetModel(GetModel());
        return viewer;
    });
}

void BaseCONFControllerC::TellUnlessLogged(bool isLogged)
{
    constexpr unsigned message = 8606;
    if (!isLogged) {
        GUI::ShowMessageBox(GUI::MessageDialogC::MT_Warning, message, Text(M_ATH_LOG_FAILED),
                            GUI::MessageDialogC::MBR_Ok);
    }
}

void BaseCONFControllerC::TellLogged(bool isLogged)
{
    TellUnlessLogged(isLogged);
    if (isLogged && AppModelC::GetConfigModel().m_bWriteLog) {
        GUI::ShowInfoText(Text(I_ATH_LOGGED));
    }
}

bool BaseCONFControllerC::AddOwned(int id, GUI::ControllerC* controller)
{
    if (VERIFY(AddController(id, controller))) {
        return true;
    }
    delete controller;
    return false;
}

void BaseCONFControllerC::Show(int id)
{
    VERIFY(SetActiveController(id, true));
}

}  // namespace ATH
