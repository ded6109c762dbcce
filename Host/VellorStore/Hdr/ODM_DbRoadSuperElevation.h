#pragma once

#include "API_Export.h"
#include "GMP_Undefined.h"
#include "ODM_DbFeature.h"

#include <vector>

namespace ODM {

/// Cross fall of a design line from a chainage on; a copyable value.
class VELLOR_EXPORT DbRoadSuperElevationC {
public:
    /// Has a line, a chainage and a cross fall.
    bool IsValid() const;

    const DbFeatureRefC& GetFeature() const { return m_feature; }
    void SetFeature(const DbFeatureC& feature) { m_feature = feature; }
    double GetChainage() const { return m_dChainage; }
    void SetChainage(double chainage) { m_dChainage = chainage; }
    double GetCrossFall() const { return m_dCrossFall; }
    void SetCrossFall(double crossFall) { m_dCrossFall = crossFall; }

    static std::vector<DbRoadSuperElevationC> GetAll(DbDatabaseC* job);
    void Store(DbDatabaseC* job);

private:
    DbFeatureRefC m_feature;
    double m_dChainage = GMP::UNDEFINED;
    double m_dCrossFall = GMP::UNDEFINED;
};

}  // namespace ODM
