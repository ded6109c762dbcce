#pragma once

#include "API_Export.h"

namespace ABL {

/// Takes over a command of the registry while it lives. With several for one command, the newest is asked.
class VELLOR_EXPORT ApplicationCommandHandlerC {
public:
    explicit ApplicationCommandHandlerC(int commandId);
    virtual ~ApplicationCommandHandlerC();

    ApplicationCommandHandlerC(const ApplicationCommandHandlerC&) = delete;
    ApplicationCommandHandlerC& operator=(const ApplicationCommandHandlerC&) = delete;

    int GetCommandId() const { return m_iCommandId; }
    virtual bool Test() { return true; }
    /// Runs when Test agrees; its answer is that of the command.
    virtual bool Action() { return false; }

private:
    int m_iCommandId;
};

}  // namespace ABL
