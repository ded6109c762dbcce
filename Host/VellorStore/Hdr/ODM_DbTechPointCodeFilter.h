#pragma once

#include "API_Export.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Points with this code. A null code: any that is enabled, or none.
class VELLOR_EXPORT DbTechPointCodeFilterC : public DbFilterC {
public:
    explicit DbTechPointCodeFilterC(const DbCodeDescriptorRefC& code) : m_code(code) {}

    void Restrict(DbQueryC& query) const override;

private:
    DbCodeDescriptorRefC m_code;
};

}  // namespace ODM
