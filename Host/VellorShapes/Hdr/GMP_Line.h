#pragma once

#include "API_Export.h"
#include "GMP_Segment.h"

namespace GMP {

/// Straight segment, also an offset or cutting line of which only start and direction count.
class VELLOR_EXPORT LineC : public SegmentC {
public:
    LineC() = default;
    LineC(const Point3DC& from, const Point3DC& to);  ///< also of length 0

    /// Fails, and leaves the line empty, when an end is empty or both have the same x and y.
    HRESULT Create(const Point3DC& from, const Point3DC& to);
    HRESULT Create(const Point3DC& from, double direction, double length);
    void SetFromPoint(const Point3DC& point) { m_from = point; }
    void SetToPoint(const Point3DC& point) { m_to = point; }

    TypeT GetGeometryType() const override { return GT_LineSegment; }
    LineC* Clone() const override { return new LineC(*this); }
    double GetLength() const override { return PlanDistance(m_from, m_to); }
    PlaceT GetPlace(double along) const override;
    double FindFoot(double x, double y) const override;
    int GetChordCount() const override { return 1; }
    double GetBulge() const override { return 0.0; }
};

}  // namespace GMP
