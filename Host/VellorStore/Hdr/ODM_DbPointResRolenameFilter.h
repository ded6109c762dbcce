#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

#include <string>

namespace ODM {

/// Point results with exactly this role.
class VELLOR_EXPORT DbPointResRolenameFilterC : public DbFilterC {
public:
    explicit DbPointResRolenameFilterC(const char* role) : m_strRole(role != nullptr ? role : "") {}

    void Restrict(DbQueryC& query) const override;

private:
    std::string m_strRole;
};

}  // namespace ODM
