#include "ABL_DefaultExecuteTester.h"

#include "ABL_AppLoadSyncHandler.h"
#include "GUI_Message.h"

namespace ABL {

bool DefaultExecuteTesterC::CanExecute() const
{
    constexpr int alreadyRunning = 462;

    // Single screens run as applications without a number, also over each other.
    if (m_iId == 0 || AppLoadSyncHandlerC().MayLoad(m_iId)) {
        return true;
    }
    if (!m_bSilent) {
        GUI::ShowHostMessage(alreadyRunning);
    }
    return false;
}

}  // namespace ABL
