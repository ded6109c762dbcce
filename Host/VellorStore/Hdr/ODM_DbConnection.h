#pragma once

#include "API_Export.h"
#include "ODM_DbDatabaseInfo.h"

#include <vector>

namespace ODM {

/// Storage of the jobs; the only one that SelectStorage accepts.
inline constexpr char c_szDB4STORAGE_FACTORY_NAME[] = "Vornal_GeoDB4";

/// The jobs of a folder. Opens none of them.
class VELLOR_EXPORT DbConnectionC {
public:
    bool SelectStorage(const char* name);
    bool Open(const StringC& jobsFolder);
    /// By name.
    const std::vector<DbDatabaseInfoC>& GetDatabases() const { return m_databases; }

private:
    std::vector<DbDatabaseInfoC> m_databases;
};

}  // namespace ODM
