#pragma once

#include "PCC_Point.h"
#include "TST_Job.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace PCC {

class ReferenceI;

/// A design and what was built of it: everything as designed, but for one place that stands off it by a known amount.
/// Whoever shows deviations has to show these.
struct BuiltDesignT {
    struct PointT {
        Point m_point;
        double m_dDeviation;  ///< what a surveyor must read there
    };

    const char* m_szName;
    std::function<std::unique_ptr<ReferenceI>()> m_makeDesign;
    std::vector<PointT> m_points;  ///< in rows across the axis, one each quarter of a metre from its start
    Point m_axisStart,
        m_axisEnd;  ///< for cross sections; of roads and tunnels, which have their own, the ends measured
};

/// The designs lie in a job with a sample road and a sample tunnel.
class BuiltDesignsTest : public TST::JobTestC {
protected:
    static constexpr double FAULT = 0.02;

    BuiltDesignsTest();

    std::vector<BuiltDesignT> m_designs;

private:
    /// Along the axis, aside, and off the design to the side that reads positive.
    using PlaceT = std::function<Point(double along, double aside, double off)>;

    struct SizeT {
        double m_dLength, m_dFrom, m_dTo, m_dStep;
    };

    void Add(const char* name, const std::function<std::unique_ptr<ReferenceI>()>& makeDesign, const PlaceT& place,
             const SizeT& size, const std::function<bool(double, double)>& isOpening = {});
    void AddWalls();
    void AddTerrain();
    void AddRoundBodies();
    void AddRoadAndTunnel();
    std::string WriteDrawing(const std::string& name, const std::vector<std::array<Point, 3>>& faces) const;
};

}  // namespace PCC
