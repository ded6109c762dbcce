#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Image instances of this point, line or area.
class VELLOR_EXPORT DbImgInstOwnerFilterC : public DbFilterC {
public:
    DbImgInstOwnerFilterC(int ownerKind, unsigned ownerId) : m_iOwnerKind(ownerKind), m_uOwnerId(ownerId) {}

    void Restrict(DbQueryC& query) const override;

private:
    int m_iOwnerKind;
    unsigned m_uOwnerId;
};

}  // namespace ODM
