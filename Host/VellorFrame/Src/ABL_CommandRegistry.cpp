/*
 * Runs commands by number and notifies the observers once they are done. Execute prefers a living
 * handler to a registered factory, whose command is made, tested and destroyed within the call.
 * Commands for the map have a registry of their own and are made by plain functions.
 */
#include "ABL_CommandRegistry.h"

#include "ABL_ApplicationCommandHandler.h"
#include "ABL_ApplicationRuns.h"
#include "ABL_CommandFactory.h"
#include "ABL_Registry.h"
#include "UTL_Command.h"
#include "UTL_ExecuteTester.h"

namespace ABL {
namespace {

using MapCommandMakerT = GSV::ContextMenuCommandI* (*)();

RegistryT<CommandFactoryI*>& Factories()
{
    // Made on first use, so static objects can register in whatever order they are initialised,
    // and not deleted, so they can still withdraw at program end.
    static auto& registry = *new RegistryT<CommandFactoryI*>;
    return registry;
}

RegistryT<MapCommandMakerT>& MapCommands()
{
    static auto& registry = *new RegistryT<MapCommandMakerT>;
    return registry;
}

/// Those that live, the newest last.
std::vector<ApplicationCommandHandlerC*>& Handlers()
{
    static auto& handlers = *new std::vector<ApplicationCommandHandlerC*>;
    return handlers;
}

bool Run(const CommandFactoryI& factory)
{
    if (!factory.IsAvailable()) {
        return false;
    }
    const std::unique_ptr<UTL::CommandI> command(factory.Create());
    if (command == nullptr) {
        return false;
    }
    // Without a tester only the command's own check decides. The tester is declared after the
    // command and so is destroyed before it.
    const std::unique_ptr<UTL::ExecuteTesterI> tester(command->CreateTester());
    return (tester == nullptr || tester->CanExecute()) && command->CanExecute() && command->Execute();
}

}  // namespace

CommandRegistryC* CommandRegistryC::Instance()
{
    static auto* registry = new CommandRegistryC;  // outlives the plug-ins
    return registry;
}

bool CommandRegistryC::Register(CommandFactoryI* factory)
{
    return VERIFY(factory != nullptr) && Factories().Add(factory->GetId(), factory);
}

void CommandRegistryC::Withdraw(CommandFactoryI* factory)
{
    if (factory != nullptr) {
        Factories().Remove(factory->GetId(), factory);
    }
}

const CommandFactoryI* CommandRegistryC::Find(int id) const
{
    return Factories().Find(id);
}

bool CommandRegistryC::Execute(int id, const StringC&)
{
    // Taken before the command runs, as starting an application raises it.
    const unsigned lastRun = GetLastRun();

    if (ApplicationCommandHandlerC* handler = ApplicationCommandHandlerC::Find(id)) {
        // A handler that refuses ends the call: a factory with the same number is not tried.
        if (!handler->Test() || !handler->Action()) {
            return false;
        }
    } else {
        const CommandFactoryI* factory = Find(id);
        if (factory == nullptr || !Run(*factory)) {
            return false;
        }
    }

    if (GetLastRun() == lastRun) {
        m_subject.Notify(id, 0);
    } else {
        // The command started an application, so the observers wait until that one has closed. The
        // first one started counts: with 7 before and 9 now, run 8 is awaited.
        CallWhenClosed(lastRun + 1, [this, id] { m_subject.Notify(id, 0); });
    }
    return true;
}

GSV::ContextMenuCommandI* CommandRegistryC::CreateMapCommand(int id) const
{
    const MapCommandMakerT make = MapCommands().Find(id);
    return make != nullptr ? make() : nullptr;
}

bool CommandRegistryC::RegisterMapCommand(int id, GSV::ContextMenuCommandI* (*make)())
{
    return VERIFY(make != nullptr) && MapCommands().Add(id, make);
}

ApplicationCommandHandlerC::ApplicationCommandHandlerC(int commandId) : m_iCommandId(commandId)
{
    Handlers().push_back(this);
}

ApplicationCommandHandlerC* ApplicationCommandHandlerC::Find(int commandId)
{
    // Searched from the newest, so a later handler hides an earlier one with the same number until
    // it is destroyed.
    const auto found = std::find_if(Handlers().rbegin(), Handlers().rend(),
                                    [=](const auto* handler) { return handler->GetCommandId() == commandId; });
    return found != Handlers().rend() ? *found : nullptr;
}

ApplicationCommandHandlerC::~ApplicationCommandHandlerC()
{
    std::erase(Handlers(), this);
}

}  // namespace ABL
