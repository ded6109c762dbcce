#pragma once

#include "GMP_Polycurve.h"

#include <functional>
#include <optional>
#include <vector>

namespace SHP {

/// The chords of an arc keep this close to it, in metres.
inline constexpr double CHORD_TOLERANCE = 0.005;

/// A line as vertices joined by straight lines, which is all that a shapefile can hold.
class VertexListC {
public:
    /// A point's place in the job's grid; nothing when it has none.
    using ToGridT = std::function<std::optional<GMP::Point3DC>(const GMP::Point3DC& point)>;

    void SetPolycurve(const GMP::PolycurveC& line, const ToGridT& toGrid);

    const std::vector<GMP::Point3DC>& GetVertices() const { return m_vertices; }
    /// Index of the first vertex of each part: a line may have gaps.
    const std::vector<int>& GetParts() const { return m_parts; }

private:
    void AddVertex(const GMP::Point3DC& point, const ToGridT& toGrid);
    void AddSegment(const GMP::SegmentC& segment, const ToGridT& toGrid);

    std::vector<GMP::Point3DC> m_vertices;
    std::vector<int> m_parts;
};

}  // namespace SHP
