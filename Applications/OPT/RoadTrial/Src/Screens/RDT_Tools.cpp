/*
 * Puts two tools of the stake screen into the tools menu. The static factories register themselves
 * when the program starts and withdraw when it ends, but their entries are available only while a
 * ToolC with the same command id exists. That handler does the work by calling the function it was
 * given; the command from the factory does nothing itself.
 */
#include "RDT_Tools.h"

#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "UTL_Command.h"
#include "WP_ExtraMenuExecTester.h"
#include "WP_Tokens.h"

namespace RDT {

namespace {

WP::ExtraMenuExecTesterC* MakeTester(int commandId)
{
    // The caller owns the tester. Menu command and handler both get theirs here, so the same
    // condition holds for both.
    auto* const tester = new WP::ExtraMenuExecTesterC;
    tester->SetId(commandId);
    return tester;
}

class ToolCommandC : public UTL::CommandI {
public:
    explicit ToolCommandC(int id) : m_iId(id) {}

    bool Execute() override { return false; }  // the stake screen does it
    UTL::ExecuteTesterI* CreateTester() const override { return MakeTester(m_iId); }

private:
    int m_iId;
};

/// Its entry in the tools menu.
class ToolFactoryC : public ABL::CommandFactoryI {
public:
    ToolFactoryC(int id, int titleToken) : CommandFactoryI(id), m_iTitleToken(titleToken)
    {
        ABL::CommandRegistryC::Instance()->Register(this);
    }
    ~ToolFactoryC() override { ABL::CommandRegistryC::Instance()->Withdraw(this); }

    // Handlers come and go with the stake screen, so this is looked up at each call.
    bool IsAvailable() const override { return ABL::ApplicationCommandHandlerC::Find(GetId()) != nullptr; }
    int GetTitleToken() const override { return m_iTitleToken; }
    UTL::CommandI* Create() const override { return new ToolCommandC(GetId()); }

private:
    int m_iTitleToken;
};

const ToolFactoryC s_stakePoint(WP::EXC_StakePoint, WP::CM_STAKE_INDIVIDUAL_POINT_TOK);
const ToolFactoryC s_currentChainage(WP::EXC_ApplyCurrentChainage, WP::L_WP_EQUALISE_CHAINAGES_TOK);

}  // namespace

bool ToolC::Test()
{
    const std::unique_ptr<WP::ExtraMenuExecTesterC> tester(MakeTester(GetCommandId()));
    return tester->CanExecute();
}

bool ToolC::Action()
{
    // The function must not be empty, or the call throws.
    m_run();
    return true;
}

}  // namespace RDT
