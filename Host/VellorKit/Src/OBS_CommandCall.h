#pragma once

#include "OBS_Command.h"

namespace OBS {

/// A running call, on the stack of the observer.
struct CommandC::CallT {
    explicit CallT(CommandC* command) : m_pCommand(command), m_pOuter(command->m_pCalls) { command->m_pCalls = this; }
    ~CallT()
    {
        if (m_pCommand != nullptr) {
            m_pCommand->m_pCalls = m_pOuter;
        }
    }

    CommandC* m_pCommand;  ///< null when it died inside the call
    CallT* m_pOuter;
};

}  // namespace OBS
