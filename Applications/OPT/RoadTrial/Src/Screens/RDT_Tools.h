#pragma once

#include "ABL_ApplicationCommandHandler.h"

#include <functional>

namespace RDT {

/// A tool of the stake screen, as long as that screen is there.
class ToolC : public ABL::ApplicationCommandHandlerC {
public:
    ToolC(int commandId, std::function<void()> run) : ApplicationCommandHandlerC(commandId), m_run(std::move(run)) {}

    bool Test() override;
    bool Action() override;

private:
    std::function<void()> m_run;
};

}  // namespace RDT
