#pragma once

#include "API_Export.h"

namespace ODM {

class DbDatabaseC;

/// Inside a transaction: until its end no other program changes the job, so that what is looked up now stays true.
VELLOR_EXPORT void LockJob(DbDatabaseC& job);

}  // namespace ODM
