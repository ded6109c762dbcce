#pragma once

#include "FWT_ComCommand.h"

#include <memory>
#include <vector>

namespace FWT {

/// Who serves which requests. One command of an id can be put aside while another takes its place.
class CommandSet {
public:
    using CommandPtrT = std::shared_ptr<ComCommandI>;  ///< one that is removed while it runs lives on until its end

    void Add(CommandPtrT command);  ///< refused when the id is served already
    void Disable(unsigned short id);
    void Enable(unsigned short id);
    void Remove(unsigned short id);                  ///< a disabled one only when no other is there
    CommandPtrT Find(const Message& message) const;  ///< null when nobody takes it now

private:
    using ListT = std::vector<CommandPtrT>;
    static ListT::const_iterator FindId(const ListT& commands, unsigned short id);
    static bool Move(ListT& from, ListT& to, unsigned short id);

    ListT m_Commands;
    ListT m_Disabled;
};

}  // namespace FWT
