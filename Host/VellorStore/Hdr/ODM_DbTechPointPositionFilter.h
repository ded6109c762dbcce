#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

namespace SDI {
class PositionC;
}

namespace ODM {

/// Points stored in the same system as the place, grid or geodetic. Sorted by distance, the nearest come first.
class VELLOR_EXPORT DbTechPointPositionFilterC : public DbFilterC {
public:
    explicit DbTechPointPositionFilterC(const SDI::PositionC& place);

    /// False without plan coordinates.
    bool IsValid() const;

    void Restrict(DbQueryC& query) const override;

private:
    int m_iSystem;
    double m_dNorth;
    double m_dEast;
};

}  // namespace ODM
