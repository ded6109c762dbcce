/*
 * Keeps the commands in two lists, those that serve and those put aside, and finds them by message
 * id. Disable and Enable shift a command from one list to the other, which frees or takes up its
 * place, while Add tests and fills the serving list alone. Find searches that list too, so a
 * disabled command gets no message.
 */
#include "FWT_CommandSet.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_Message.h"
#include "FWT_Texts.h"

#include <algorithm>

namespace FWT {

CommandSet::ListT::const_iterator CommandSet::FindId(const ListT& commands, unsigned short id)
{
    return std::ranges::find(commands, id, [](const CommandPtrT& command) { return command->GetMessageId(); });
}

void CommandSet::Add(CommandPtrT command)
{
    const unsigned short id = command->GetMessageId();
    if (!VERIFY(FindId(m_Commands, id) == m_Commands.end())) {
        API::Log(LOG, 4, "ERROR: Command already exist %d", id);
        return;
    }
    API::Log(LOG, 4, "Add command: %d", id);
    m_Commands.push_back(std::move(command));
}

bool CommandSet::Move(ListT& from, ListT& to, unsigned short id)
{
    const auto found = FindId(from, id);
    if (!VERIFY(found != from.end())) {
        return false;
    }
    // The copy shares ownership before the erase, so the command outlives the move.
    to.push_back(*found);
    from.erase(found);
    return true;
}

void CommandSet::Disable(unsigned short id)
{
    API::Log(LOG, 4, Move(m_Commands, m_Disabled, id) ? "Disable command: %d" : "ERROR: Disable command: %d", id);
}

void CommandSet::Enable(unsigned short id)
{
    API::Log(LOG, 4, Move(m_Disabled, m_Commands, id) ? "Enable command: %d" : "ERROR: Can no enable command %d", id);
}

void CommandSet::Remove(unsigned short id)
{
    // The serving one goes first: after Disable(7), Add of another 7 and Remove(7), the first 7
    // still waits for Enable(7).
    ListT& commands = FindId(m_Commands, id) != m_Commands.end() ? m_Commands : m_Disabled;
    if (const auto found = FindId(commands, id); VERIFY(found != commands.end())) {
        commands.erase(found);
    }
}

CommandSet::CommandPtrT CommandSet::Find(const Message& message) const
{
    const auto found = FindId(m_Commands, message.GetId());
    return found != m_Commands.end() && (*found)->CanProcess(message) ? *found : nullptr;
}

}  // namespace FWT
