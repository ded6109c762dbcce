/*
 * Turns a polycurve into the flat list of vertices and part starts that a shapefile wants.
 * SetPolycurve walks the segments, opens a part where one doesn't begin at the end of the last,
 * and hands each to AddSegment. That adds all but the first vertex, which is in the list already,
 * and divides arcs so that their chords stay within the tolerance.
 */
#include "SHP_VertexList.h"

#include "GMP_CircularArc.h"
#include "GMP_MultipointCurve.h"

#include <algorithm>
#include <cmath>

namespace SHP {
namespace {

/// Distance along an arc from one vertex to the next.
double GetChordStep(double radius)
{
    // A chord c lies about c * c / (8 * radius) off its arc: with radius 10 and tolerance 0.005 it
    // may be 0.632 long. The cap at 1 serves radii below twice the tolerance.
    const double chord = std::sqrt(8.0 * radius * CHORD_TOLERANCE);
    return 2.0 * std::asin(std::min(1.0, chord / (2.0 * radius))) * radius;
}

/// From one vertex to the next along a curve; its whole length for a straight one.
double GetStep(const GMP::SegmentC& segment)
{
    if (const auto* arc = dynamic_cast<const GMP::CircularArcC*>(&segment)) {
        return GetChordStep(std::abs(arc->GetRadius()));
    }
    return segment.GetLength() / std::max(1, segment.GetChordCount());
}

}  // namespace

void VertexListC::SetPolycurve(const GMP::PolycurveC& line)
{
    constexpr double gap = 0.0001;

    m_vertices.clear();
    m_parts.clear();
    const GMP::Point3DC* end = nullptr;
    for (unsigned i = 0; i < line.GetSegmentCount(); ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        if (line.GetSegment(i, segment) != S_OK || segment->IsEmpty()) {
            continue;
        }
        // Measured in plan, so a step in height alone opens no part.
        if (end == nullptr || GMP::PlanDistance(*end, *segment->GetFromPoint()) > gap) {
            m_parts.push_back(static_cast<int>(m_vertices.size()));
            AddVertex(*segment->GetFromPoint());
        }
        AddSegment(*segment);
        end = segment->GetToPoint();
    }
}

void VertexListC::AddVertex(const GMP::Point3DC& point)
{
    if (!point.IsEmpty()) {
        m_vertices.push_back(point);
    }
}

void VertexListC::AddSegment(const GMP::SegmentC& segment)
{
    if (const auto* curve = dynamic_cast<const GMP::MultipointCurveC*>(&segment)) {
        constexpr unsigned most = 1'000'000;
        std::vector<GMP::Point3DC> points;
        for (unsigned i = 0; i < curve->GetPointCount() + 2; ++i) {
            points.push_back(curve->GetVertex(i));
        }
        std::vector<GMP::Point3DC> smooth;
        if (!GMP::InterpolateCurve(points, CHORD_TOLERANCE, most, smooth)) {
            // Without a curve the given points serve, less the first, which is in the list.
            smooth.assign(points.begin() + 1, points.end());
        }
        for (const GMP::Point3DC& point : smooth) {
            AddVertex(point);
        }
        return;
    }
    const double length = segment.GetLength();
    const double step = GetStep(segment);
    // The margin keeps a vertex from falling almost onto the end, which is added exactly below.
    for (int i = 1; step > 0.0 && i * step < length - step * 1e-6; ++i) {
        GMP::Point3DC point;
        if (segment.ComputePointAlongCurve(i * step, 0.0, point) == S_OK) {
            AddVertex(point);
        }
    }
    AddVertex(*segment.GetToPoint());
}

}  // namespace SHP
