#pragma once

#include "ODM_DbError.h"
#include "ODM_DbTransaction.h"

#include <source_location>
#include <type_traits>

namespace ODM {

/// Keeps all that the function writes into the job. Nothing when it answers false, or when the database fails: then the
/// user is told, and the log names the operation.
template <class StoreT>
bool StoreWhole(DbDatabaseC* job, const char* operation, StoreT store,
                const std::source_location& place = std::source_location::current())
{
    DbTransactionC transaction(job);
    try {
        transaction.Begin();
        if constexpr (std::is_void_v<decltype(store())>) {
            store();
        } else if (!store()) {
            return false;
        }
        transaction.Commit();
        return true;
    } catch (const DbErrorC& error) {
        transaction.HandleError(error, 1, operation, static_cast<int>(place.line()));
        return false;
    }
}

template <class StoreT>
bool StoreWhole(DbDatabaseC* job, StoreT store, const std::source_location& place = std::source_location::current())
{
    return StoreWhole(job, place.function_name(), store, place);
}

}  // namespace ODM
