#pragma once

#include "API_Export.h"
#include "GMP_Segment.h"

namespace GMP {

/// Arc up to the full circle. Clockwise = turning right.
class VELLOR_EXPORT CircularArcC : public SegmentC {
public:
    enum DefinitionT { AD_None = 0, AD_Centre = 1, AD_Radius = 2, AD_Middle = 4 };

    /// The shorter arc; the radius counts without its sign. From a point to itself: the full circle with its centre
    /// west of the point, or where it already is. Fails for radius 0 and for one below half the chord.
    HRESULT Create(const Point3DC& from, const Point3DC& to, double radius, bool clockwise);
    /// Fails when the centre does not fit both ends within the tolerance.
    HRESULT Create(const Point3DC& from, const Point3DC& to, const Point3DC& centre, bool clockwise,
                   double tolerance = 0.001);
    /// Fails for equal, collinear or empty points. The middle needs no height.
    HRESULT Create(const Point3DC& from, const Point3DC& middle, const Point3DC& to);

    double GetRadius() const { return m_bClockwise ? m_dRadius : -m_dRadius; }  ///< positive = clockwise
    Point3DC GetCenter() const { return m_centre; }                             ///< without height
    bool IsClockwise(double = 0.001) const { return m_bClockwise; }
    /// How it was made, and the centre or middle given then.
    int GetDefinition() const { return m_iDefinition; }
    Point3DC GetDefinitionPoint() const { return m_definitionPoint; }

    TypeT GetGeometryType() const override { return GT_CircularArc; }
    CircularArcC* Clone() const override { return new CircularArcC(*this); }
    double GetLength() const override { return IsEmpty() ? UNDEFINED : m_dRadius * m_dSweep; }
    PlaceT GetPlace(double along) const override;
    double FindFoot(double x, double y) const override;
    int GetChordCount() const override;
    double GetBulge() const override;

    bool Move(const MovementT& movement) override;
    void AddTo(ExtentC& extent) const override;
    void Write(GeometryRecordC& record) const override;
    bool Read(GeometryRecordC& record) override;

private:
    HRESULT Set(const Point3DC& from, const Point3DC& to, const Point3DC& centre, double radius, bool clockwise);

    Point3DC m_centre;
    double m_dRadius = 0.0;
    double m_dStartAngle = 0.0;  ///< from the centre to the start
    double m_dSweep = 0.0;       ///< above 0, in the direction of travel
    bool m_bClockwise = false;
    int m_iDefinition = AD_None;
    Point3DC m_definitionPoint;
};

}  // namespace GMP
