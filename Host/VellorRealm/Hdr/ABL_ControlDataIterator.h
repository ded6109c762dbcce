#pragma once

#include "API_Export.h"

#include <cstddef>
#include <vector>

namespace ODM {
class DbDatabaseC;
}

namespace ABL {

/// Place in a list of records from several jobs. Stands on the first entry; holds ids, so that jobs may change
/// meanwhile.
class VELLOR_EXPORT ControlDataIteratorC {
public:
    struct EntryT {
        ODM::DbDatabaseC* m_pJob;
        unsigned m_uId;
    };
    explicit ControlDataIteratorC(std::vector<EntryT> entries) : m_entries(std::move(entries)) {}

    bool IsAtEnd() const { return m_uIndex >= m_entries.size(); }
    void Next() { ++m_uIndex; }
    void SetIndex(int index) { m_uIndex = static_cast<std::size_t>(index); }  ///< from 0

    // Of the present entry; 0 and null at the end.
    unsigned GetUniqueId() const { return IsAtEnd() ? 0 : m_entries[m_uIndex].m_uId; }
    ODM::DbDatabaseC* GetDatabase() const { return IsAtEnd() ? nullptr : m_entries[m_uIndex].m_pJob; }

private:
    std::vector<EntryT> m_entries;
    std::size_t m_uIndex = 0;
};

}  // namespace ABL
