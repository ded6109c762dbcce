/*
 * Gives the screens their shared behaviour: opening settings and results as child controllers,
 * asking before unsaved work is left, and telling whether the log was written. A closing child
 * reports back to OnActiveControllerClosed, which saves the settings.
 */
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
    // The question comes up only when leaving is true and m_bUnsaved is set; in the other cases
    // the screen closes unasked.
    return !leaving || !m_bUnsaved || GUI::Ask(question, Text(GetLeavingQuestion()));
}

void BaseCONFControllerC::OnSHF1Pressed()
{
    Open<ConfigStandardControllerC>(CCI_ConfigCtrl);
}

void BaseCONFControllerC::SetConfigKey()
{
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    RefreshKeys();
}

void BaseCONFControllerC::OpenResults(int id)
{
    GetAppModel().FollowLog();
    Open<LogViewerTableController>(id, &GetAppModel());
}

void BaseCONFControllerC::TellUnlessLogged(bool isLogged)
{
    constexpr unsigned message = 8606;
    if (!isLogged) {
        GUI::Tell(message, Text(M_ATH_LOG_FAILED));
    }
}

void BaseCONFControllerC::TellLogged(bool isLogged)
{
    TellUnlessLogged(isLogged);
    // Needs m_bWriteLog too, so that nobody is told of an entry while the log is switched off.
    if (isLogged && AppModelC::GetConfigModel().m_bWriteLog) {
        GUI::ShowInfoText(Text(I_ATH_LOGGED));
    }
}

}  // namespace ATH
