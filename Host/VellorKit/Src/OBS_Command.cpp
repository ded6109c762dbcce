#include "OBS_Command.h"

#include "OBS_CommandCall.h"
#include "OBS_Observer.h"

namespace OBS {

CommandC::~CommandC()
{
    for (CallT* call = m_pCalls; call != nullptr; call = call->m_pOuter) {
        call->m_pCommand = nullptr;
    }
    for (ObserverC* observer : m_observers) {
        observer->m_pCommand = nullptr;
        observer->Detach();
    }
}

// The sanitizer takes the adjusted address of the bound object for that of this base.
__attribute__((no_sanitize("vptr"))) void CommandC::execute(Param0T method, int code, int data,
                                                            const std::shared_ptr<BSS::TSK::MsgObjectI>& message)
{
    if (method.m_pMethod != nullptr) {
        (this->*method.m_pMethod)(code, data);
    } else if (method.m_pMethodSp != nullptr) {
        (this->*method.m_pMethodSp)(code, data, message);
    }
}

}  // namespace OBS
