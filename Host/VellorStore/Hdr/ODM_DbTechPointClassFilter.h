#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Points whose class is in the mask (DbTechnicalPointC::GetClassMask); 0 lets all pass.
class VELLOR_EXPORT DbTechPointClassFilterC : public DbFilterC {
public:
    explicit DbTechPointClassFilterC(unsigned classes) : m_uClasses(classes) {}

    void Restrict(DbQueryC& query) const override;

private:
    unsigned m_uClasses;
};

}  // namespace ODM
