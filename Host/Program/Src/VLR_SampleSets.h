#pragma once

namespace ODM {
class DbDatabaseC;
}

namespace VLR {

/// A set of targets to watch and one to set up the station from. Without the known points T1 to T3 nothing.
void AddMonitoringSets(ODM::DbDatabaseC* job);

}  // namespace VLR
