#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"
#include "ODM_DbTechnicalPoint.h"

#include <utility>
#include <vector>

namespace ODM {

/// Points that were stored for one of these purposes.
class VELLOR_EXPORT DbTechPointPurposeFilterC : public DbFilterC {
public:
    explicit DbTechPointPurposeFilterC(std::vector<DbTechnicalPointC::PurposeT> purposes)
        : m_purposes(std::move(purposes))
    {
    }

    void Restrict(DbQueryC& query) const override;

private:
    std::vector<DbTechnicalPointC::PurposeT> m_purposes;
};

}  // namespace ODM
