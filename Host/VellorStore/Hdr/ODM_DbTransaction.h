#pragma once

#include "API_Export.h"

#include <string>

namespace ODM {

class DbDatabaseC;
class DbErrorC;

/// Scope on the stack. It takes in every job that is written to while it runs; a write outside any is permanent by
/// itself.
class VELLOR_EXPORT DbTransactionC {
public:
    /// Not yet begun. The job has no effect.
    explicit DbTransactionC(DbDatabaseC* job = nullptr);
    ~DbTransactionC();

    DbTransactionC(const DbTransactionC&) = delete;
    DbTransactionC& operator=(const DbTransactionC&) = delete;

    /// (1, 0) writes; (0, 0) and (0, 1) only read. False when it runs already. Can be begun again after its end.
    bool Begin(int write = 1, int = 0);
    /// Makes nothing permanent: what was written is visible at once.
    void Flush() {}
    /// Joins the transaction around it; after the outermost one everything is on disk. Throws, and undoes everything,
    /// when the database lost a part of the changes.
    void Commit();
    /// Undoes everything since Begin, with what inner ones committed.
    void Abort() noexcept;
    /// Aborts, then logs the error and hands it to the reporter.
    void HandleError(const DbErrorC& error, int show = 1, const char* function = nullptr, int line = 0);

    bool Is_active() const { return m_bActive; }
    /// The innermost that runs; null outside any.
    static DbTransactionC* Current();

private:
    friend class DbStoreC;

    /// Running transactions that write, and how many of them lie around this one.
    static int CountLevels();
    int GetLevel() const;
    void End();

    bool m_bActive = false;
    bool m_bWrite = false;
};

}  // namespace ODM
