#pragma once

#include "GMP_Polycurve.h"

#include <vector>

namespace SHP {

/// The chords of an arc keep this close to it, in metres.
inline constexpr double CHORD_TOLERANCE = 0.005;

/// A line as vertices joined by straight lines, which is all that a shapefile can hold.
class VertexListC {
public:
    void SetPolycurve(const GMP::PolycurveC& line);

    const std::vector<GMP::Point3DC>& GetVertices() const { return m_vertices; }
    /// Index of the first vertex of each part: a line may have gaps.
    const std::vector<int>& GetParts() const { return m_parts; }

private:
    void AddVertex(const GMP::Point3DC& point);
    void AddSegment(const GMP::SegmentC& segment);

    std::vector<GMP::Point3DC> m_vertices;
    std::vector<int> m_parts;
};

}  // namespace SHP
