#pragma once

#include "API_Export.h"
#include "GMP_Curve.h"

namespace GMP {

class PointCollectionC;

/// Place and direction of travel on a curve.
struct PlaceT {
    double x;
    double y;
    double direction;
};

/// Base of the elements of a line. A derived class describes its curve by the distance from the start; everything else
/// is computed from that.
class VELLOR_EXPORT SegmentC : public CurveC {
public:
    SegmentC* Clone() const override = 0;

    const Point3DC* GetFromPoint() const override { return IsEmpty() ? nullptr : &m_from; }
    const Point3DC* GetToPoint() const override { return IsEmpty() ? nullptr : &m_to; }
    bool IsEmpty() const override { return m_from.IsEmpty() || m_to.IsEmpty(); }
    void Clear() override;

    double GetStartDirection() const;  ///< tangents
    double GetEndDirection() const;
    /// Where both end tangents meet, with interpolated height; false when they are parallel.
    bool GetIntersectionPoint(Point3DC& point) const;

    enum IntersectT {
        IS_Both = 0,   ///< within the ends of both, ends included
        IS_Other = 4,  ///< this one endless, the other within its ends
    };
    /// Appends the crossings.
    HRESULT Intersect(const SegmentC& other, PointCollectionC& points, int option = IS_Both) const;
    /// Nothing is ever stale here.
    HRESULT Refresh() { return IsEmpty() ? E_UNEXPECTED : S_OK; }
    bool IsValid() const { return !IsEmpty(); }

    HRESULT ComputePointAlongCurve(double along, double offset, Point3DC& out, ProjectModeT mode = eProjAlongCurve,
                                   ExtendT extend = eExtendNone) const override;
    HRESULT ProjectPoint(const Point3DC& point, ProjectModeT mode, Point3DC& foot, ExtendT extend, double& along,
                         double& offset, int = 0) const override;

    bool Move(const MovementT& movement) override;
    void AddTo(ExtentC& extent) const override;
    void Write(GeometryRecordC& record) const override;
    bool Read(GeometryRecordC& record) override;

    // The curve itself. Distances below 0 and beyond the length go on as ExtendT says.
    virtual PlaceT GetPlace(double along) const = 0;
    /// Distance of the nearest perpendicular foot.
    virtual double FindFoot(double x, double y) const = 0;
    /// Distance along the curve at an x, for elements of a profile.
    virtual double FindX(double x) const;
    /// Chords from the start, the end included, that show the curve: how many.
    virtual int GetChordCount() const = 0;
    /// Area between chord and curve, positive when the curve turns anticlockwise.
    virtual double GetBulge() const;

protected:
    SegmentC() = default;
    double GetHeight(double along) const;

    /// For curves without a closed form.
    double FindFootBySteps(double x, double y) const;

    Point3DC m_from;
    Point3DC m_to;
};

}  // namespace GMP
