#pragma once

#include "ODM_DbError.h"
#include "ODM_DbTransaction.h"

#include <source_location>

namespace WP {

/// Keeps all that the function writes into the job. Nothing when it answers false, or when the database fails: then the
/// user is told.
template <class StoreT>
bool StoreWhole(ODM::DbDatabaseC* job, const char* operation, StoreT store,
                const std::source_location& place = std::source_location::current())
{
    ODM::DbTransactionC transaction(job);
    try {
        transaction.Begin();
        if (!store()) {
            return false;
        }
        transaction.Commit();
        return true;
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error, 1, operation, static_cast<int>(place.line()));
        return false;
    }
}

}  // namespace WP
