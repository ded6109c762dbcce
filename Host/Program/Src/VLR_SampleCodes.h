#pragma once

namespace ODM {
class DbDatabaseC;
}

namespace VLR {

/// Codes whose attributes have choices that depend on each other, and those of a pipeline. The code-rules file among
/// the sample files fits them. A code of the same name that is there stays as it is.
void AddInventoryCodes(ODM::DbDatabaseC* job);

}  // namespace VLR
