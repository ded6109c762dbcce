/*
 * Takes SQLite's write lock on a job without changing a record.
 */
#include "ODM_DbLock.h"

#include "ODM_DbDatabase.h"
#include "ODM_DbStore.h"

namespace ODM {

void LockJob(DbDatabaseC& job)
{
    // The condition holds for no row, but SQLite locks for the statement as for any other DELETE.
    // The lock lasts as long as the transaction around it.
    job.GetStore().Write("DELETE FROM object WHERE 0");
}

}  // namespace ODM
