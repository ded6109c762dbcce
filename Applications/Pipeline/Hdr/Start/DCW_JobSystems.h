#pragma once

namespace ODM {
class DbDatabaseC;
}

namespace DCW {

enum class SystemsT { Fit, Differ, UnusableForGnss };

/// @param measurement the job to measure in, @param control the one with the reference line
SystemsT CompareSystems(const ODM::DbDatabaseC& measurement, const ODM::DbDatabaseC& control, bool isReceiverConnected);

/// False when the jobs in use don't go together, which is told.
bool CheckCoordSystems();

}  // namespace DCW
