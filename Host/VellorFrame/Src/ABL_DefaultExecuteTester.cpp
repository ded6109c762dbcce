#include "ABL_DefaultExecuteTester.h"

#include "ABL_AppLoadSyncHandler.h"
#include "GUI_Message.h"

namespace ABL {

bool DefaultExecuteTesterC::CanExecute() const
{
    constexpr int alreadyRunning = 462;

    if (AppLoadSyncHandlerC().MayLoad(m_iId)) {
        return true;
    }
    if (!m_bSilent) {
        GUI::ShowHostMessage(alreadyRunning);
    }
    return false;
}

}  // namespace ABL
