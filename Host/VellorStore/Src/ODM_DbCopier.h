#pragma once

namespace ODM {

class DbDatabaseC;
class DbObjectC;

/// Behind DbDatabaseC::Copy.
unsigned CopyRecord(const DbObjectC& record, DbDatabaseC& target);

}  // namespace ODM
