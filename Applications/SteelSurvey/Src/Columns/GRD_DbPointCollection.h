#pragma once

#include "GRD_Point.h"
#include "ODM_DbTechnicalPoint.h"

#include <vector>

namespace GRD {

/// Measured points of a column in the order of measuring.
class DbPointCollection {
public:
    std::size_t size() const { return m_points.size(); }
    void Add(const ODM::DbTechnicalPointRefC& point) { m_points.push_back(point); }
    ODM::DbTechnicalPointRefC RemoveLast();         ///< null when there is none
    ODM::DbTechnicalPointRefC Remove(unsigned id);  ///< by record id; null when there is none
    const std::vector<ODM::DbTechnicalPointRefC>& GetDbPoints() const { return m_points; }

    /// Their present places. One that cannot be read is left out.
    std::vector<Point> GetPoints() const;
    /// Root of the summed squares of each standard deviation; known only where all points have one.
    SDI::QualityC CalculateCQ() const;

private:
    std::vector<ODM::DbTechnicalPointRefC> m_points;
};

/// The present place in the job's grid; empty when it cannot be read.
Point GetPlace(const ODM::DbTechnicalPointRefC& point);

}  // namespace GRD
