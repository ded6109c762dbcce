#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "OBS_Subject.h"

namespace GSV {
class ContextMenuCommandI;
}

namespace ABL {

class CommandFactoryI;

/// Everything that can be started by number: applications, functions of the instruments, tools, map commands. An
/// unknown number is normal: the menu entry is left out, the key does nothing.
class VELLOR_EXPORT CommandRegistryC {
public:
    static CommandRegistryC* Instance();

    /// False, and reported, for a number that is taken.
    bool Register(CommandFactoryI* factory);
    void Withdraw(CommandFactoryI* factory);
    /// Null when unknown.
    const CommandFactoryI* Find(int id) const;
    /// False when unknown or refused.
    bool Execute(int id, const StringC& argument = StringC());

    /// A new one for the caller, who gives it to the map or deletes it; null when unknown.
    GSV::ContextMenuCommandI* CreateMapCommand(int id) const;
    bool RegisterMapCommand(int id, GSV::ContextMenuCommandI* (*make)());

    /// (id, 0) after a command has run and the screen that it opened has closed.
    OBS::SubjectC* GetSubject() { return &m_subject; }

private:
    CommandRegistryC() = default;

    OBS::SubjectC m_subject;
};

}  // namespace ABL
