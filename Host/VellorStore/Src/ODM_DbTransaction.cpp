/*
 * Runs nested transactions over the stores that were changed. Begin puts a transaction on a shared
 * stack, and Commit or Abort takes it off again. Its level is the number of write transactions
 * below it; the stores commit or undo their changes by that level, and the outermost one, at level
 * 0, also empties the shared list of changed stores. A transaction that is destroyed while active
 * is aborted.
 */
#include "ODM_DbTransaction.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "ODM_DbError.h"
#include "ODM_DbStore.h"

namespace ODM {
namespace {

/// Innermost last.
std::vector<DbTransactionC*>& Running()
{
    // Allocated once and not freed, so that transactions which end while static objects are
    // destroyed still find it.
    static auto& running = *new std::vector<DbTransactionC*>;
    return running;
}

}  // namespace

DbTransactionC::DbTransactionC(DbDatabaseC*) {}

DbTransactionC::~DbTransactionC()
{
    Abort();
}

DbTransactionC* DbTransactionC::Current()
{
    return Running().empty() ? nullptr : Running().back();
}

int DbTransactionC::CountLevels()
{
    return static_cast<int>(std::ranges::count(Running(), true, &DbTransactionC::m_bWrite));
}

int DbTransactionC::GetLevel() const
{
    // Read transactions don't count: in a stack of write, read, write, the last one has level 1.
    const auto self = std::ranges::find(Running(), this);
    return static_cast<int>(std::count_if(Running().begin(), self, [](const auto* outer) { return outer->m_bWrite; }));
}

bool DbTransactionC::Begin(int write, int)
{
    if (m_bActive) {
        return false;
    }
    Running().push_back(this);
    m_bActive = true;
    m_bWrite = write != 0;
    return true;
}

void DbTransactionC::End()
{
    // Inner ones that still run share the fate of this one.
    while (m_bActive) {
        DbTransactionC* innermost = Running().back();
        VERIFY(innermost == this);
        innermost->m_bActive = false;
        Running().pop_back();
    }
}

void DbTransactionC::Commit()
{
    if (!m_bActive) {
        return;
    }
    if (!m_bWrite) {
        End();
        return;
    }
    const int level = GetLevel();
    auto& changed = DbStoreC::GetChangedStores();
    try {
        // Thrown inside the try, so that it takes the same way out as an error of a store: Abort,
        // then on to the caller.
        if (std::ranges::any_of(changed, &DbStoreC::IsLost)) {
            throw DbErrorC(DbErrorC::DE_General, "the changes were undone by an error before");
        }
        // An error while preparing comes before any of the stores has committed.
        if (level == 0 && changed.size() > 1) {
            std::ranges::for_each(changed, &DbStoreC::PrepareCommit);
        }
        for (const auto& store : changed) {
            store->CommitLevel(level);
        }
    } catch (const DbErrorC&) {
        Abort();
        throw;
    }
    End();
    if (level == 0) {
        // The transaction has ended and the list is emptied before the first call, so a
        // transaction begun by a listener isn't nested in this one and starts with a fresh list.
        for (const auto& store : std::exchange(changed, {})) {
            store->NotifySystemChange();
        }
    }
}

void DbTransactionC::Abort() noexcept
{
    if (!m_bActive) {
        return;
    }
    if (m_bWrite) {
        const int level = GetLevel();
        auto& changed = DbStoreC::GetChangedStores();
        for (const auto& store : changed) {
            store->AbortLevel(level);
        }
        // At an inner level the stores stay listed, for the outer transaction still has to commit
        // or abort them.
        if (level == 0) {
            changed.clear();
        }
    }
    End();
}

void DbTransactionC::HandleError(const DbErrorC& error, int show, const char* function, int line)
{
    Abort();
    API::Log(nullptr, 6, "DbError: %d - %.240s (%s, %d)", error.GetCode(), error.what(),
             function != nullptr ? function : "", line);
    if (DbErrorC::GetReporter() != nullptr) {
        DbErrorC::GetReporter()(error, show, 7777);
    }
}

}  // namespace ODM
