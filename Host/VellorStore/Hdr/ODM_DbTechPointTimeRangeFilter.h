#pragma once

#include "API_Export.h"
#include "ODM_DbFilter.h"

namespace ODM {

/// Records whose time lies in a range, both ends included.
class VELLOR_EXPORT DbTechPointTimeRangeFilterC : public DbFilterC {
public:
    void Set(double from, double to);
    double GetFrom() const { return m_dFrom; }
    double GetTo() const { return m_dTo; }

    void Restrict(DbQueryC& query) const override;

private:
    double m_dFrom = 0.0;
    double m_dTo = 0.0;
};

}  // namespace ODM
