#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

namespace SDI {
class CoordinatePointC;
}

namespace ODM {

/// Box in the grid, border inside. Points without height pass, and so do all heights when the box has none.
class VELLOR_EXPORT DbTechPointRegionFilterC : public DbFilterC {
public:
    DbTechPointRegionFilterC(const SDI::CoordinatePointC& low, const SDI::CoordinatePointC& high);

    void Restrict(DbQueryC& query) const override;

private:
    double m_dLow[3];
    double m_dHigh[3];
};

}  // namespace ODM
