#include "TBL_MeasStartController.h"

#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "TBL_Instrument.h"
#include "TBL_Measurement.h"
#include "TPI_InstrumentSetup.h"

namespace TBL {

void MeasStartControllerC::OnControllerActivated()
{
    constexpr int patience = 60;

    int exitCode = EC_KEY_CONT;
    TPI::InstrumentSetupC setup;
    if (!IsAvailable()) {
        GUI::ShowInfoText(StringC(0, HT_NotAvailable));
    } else if ((m_uFlags & MSF_SetupReminder) != 0 && !setup.Get()) {
        const int answer = GUI::ShowMessageBox(GUI::MessageDialogC::MT_Question, HT_ConfirmNoStation,
                                               StringC(0, HT_ConfirmNoStation), 0, patience);
        exitCode = answer == GUI::MessageDialogC::MBR_Yes ? EC_KEY_CONT : EC_KEY_ESC;
    }
    Close(exitCode);
}

}  // namespace TBL
