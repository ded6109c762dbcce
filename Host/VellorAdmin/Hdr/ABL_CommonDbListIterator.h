#pragma once

#include "API_Export.h"
#include "GUI_ListIterator.h"

#include <functional>

namespace ODM {
class DbDatabaseC;
}

namespace ABL {

/// Base of lists over a query result of the job database. Steps, begin and end are done here, the rest is the derived
/// list's.
class VELLOR_EXPORT CommonDbListIteratorC : public GUI::ListIteratorC {
public:
    /// Keeps both, the cursor stays the derived list's, and calls LoadList, which queries into it.
    template <class IteratorT>
    bool SetDatabase(ODM::DbDatabaseC* job, IteratorT* cursor)
    {
        m_pJob = job;
        if (job == nullptr || cursor == nullptr) {
            m_cursor = {};
            return false;
        }
        m_cursor = {[cursor] { return cursor->IsAtEnd(); }, [cursor] { return cursor->GetIndex(); },
                    [cursor](int index) { cursor->SetIndex(index); }, [cursor] { cursor->Next(); },
                    [cursor] { cursor->Remove(); }};
        return LoadList();
    }
    bool HasDatabase() const { return m_pJob != nullptr; }
    ODM::DbDatabaseC* GetDatabase() const { return m_pJob; }

    virtual bool LoadList() { return false; }
    /// After the derived list moved the cursor itself.
    void UpdateIndex();
    /// The current row leaves the list without a new query.
    void RemoveElement();

    bool Advance() override;
    bool StepBack() override;
    void Reset(bool toEnd = false) override;
    bool IsAtBegin() override;
    bool IsAtEnd() override;
    bool IsEmpty() override;

private:
    struct CursorT {
        std::function<bool()> m_isAtEnd;
        std::function<int()> m_getIndex;
        std::function<void(int)> m_setIndex;
        std::function<void()> m_next;
        std::function<void()> m_remove;
    };
    ODM::DbDatabaseC* m_pJob = nullptr;
    CursorT m_cursor;
    int m_iIndex = 0;
};

}  // namespace ABL
