#pragma once

#include "API_Export.h"

namespace UTL {
class CommandI;
}

namespace ABL {

/// Something that can be started by number.
class VELLOR_EXPORT CommandFactoryI {
public:
    explicit CommandFactoryI(int id) : m_iId(id) {}
    virtual ~CommandFactoryI() = default;

    CommandFactoryI(const CommandFactoryI&) = delete;
    CommandFactoryI& operator=(const CommandFactoryI&) = delete;

    int GetId() const { return m_iId; }
    virtual bool IsAvailable() const { return true; }
    /// Text of the menu entry.
    virtual int GetTitleToken() const { return 65535; }
    /// The caller's. Its CreateTester gives a tester with the command's id.
    virtual UTL::CommandI* Create() const = 0;

private:
    int m_iId;
};

}  // namespace ABL
