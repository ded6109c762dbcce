#pragma once

#include "RCL_LineGeometry.h"
#include "RCL_Stringline.h"

#include <optional>
#include <vector>

namespace RCL {

/// Distances along a line as chainages and back, without the line's shift. Never changes.
class ChainageRunsC : public GMP::RefCountC {
public:
    /// The run between two equations.
    struct RunT {
        double measure;  ///< where it begins
        double begin;    ///< chainages
        double end;
        double back;  ///< of the run before, where this one begins
    };

    ChainageRunsC(const LineGeometryC& line, const StringlineSourceC& source);

    const std::vector<RunT>& GetRuns() const { return m_runs; }
    /// At the place of an equation the run that begins there. Goes on before and beyond the line.
    ChainageC GetChainage(double distance) const;
    /// `outside` takes in what lies before and beyond the line.
    std::optional<double> FindDistance(const ChainageC& chainage, bool outside) const;
    /// Everywhere; what an equation skips lies at the equation. Undefined for an undefined chainage.
    double FindPlace(const ChainageC& chainage) const;
    bool Holds(std::size_t run, double chainage) const;

private:
    double GetMeasure(double distance) const;
    double GetDistance(double measure) const;

    std::vector<RunT> m_runs;
    std::vector<LineGeometryC::MeasureT> m_measures;  ///< empty when chainages run along the elements
};

}  // namespace RCL
