#pragma once

#include "ABL_ApplicationCommand.h"
#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "API_String.h"

namespace ABL {

/// One static object in each plug-in registers its application while the library loads and withdraws it at unload.
template <class ApplicationT, int ID, int A, int B, int C, int COMMAND_ID, class TesterT>
class ApplicationCommandFactoryC : public CommandFactoryI {
public:
    explicit ApplicationCommandFactoryC(const StringC& = StringC(), const StringC& = StringC())
        : CommandFactoryI(COMMAND_ID)
    {
        CommandRegistryC::Instance()->Register(this);
    }
    ~ApplicationCommandFactoryC() override { CommandRegistryC::Instance()->Withdraw(this); }

    UTL::CommandI* Create() const override { return new ApplicationCommandC<ApplicationT, ID, TesterT>; }
};

}  // namespace ABL
