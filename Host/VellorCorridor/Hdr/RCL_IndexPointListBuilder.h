#pragma once

namespace ODM {
class DbDatabaseC;
}

namespace RCL {

/// Jobs need no index of their design points; callers ask for one before they load.
class IndexPointListBuilderC {
public:
    bool CreateIndexPointList(ODM::DbDatabaseC* job, const char*) { return job != nullptr; }
};

}  // namespace RCL
