#pragma once

#include "API_Export.h"
#include "GMP_Segment.h"

namespace GMP {

/// Curve whose curvature goes from one value to another: linearly (clothoid), linearly over the tangent (cubic
/// parabola) or smoothly (Bloss).
class VELLOR_EXPORT TransitionCurveC : public SegmentC {
public:
    enum TransitionKindT { TK_None = 0, TK_FromStraight = 1, TK_ToStraight = 2, TK_ToSmaller = 3, TK_ToLarger = 4 };

    explicit TransitionCurveC(TypeT type = GT_Clothoid) : m_type(type) {}

    /// Radii positive, undefined = straight there. Fails when a curve of that length does not join the two points
    /// within the tolerance.
    HRESULT Create(const Point3DC& from, const Point3DC& to, double startRadius, double endRadius, double length,
                   bool clockwise, double tolerance = 0.005);

    int GetTransitionKind() const;
    double GetStartRadius() const { return m_dStartRadius; }
    double GetEndRadius() const { return m_dEndRadius; }
    bool IsClockwise() const { return m_bClockwise; }

    TypeT GetGeometryType() const override { return m_type; }
    TransitionCurveC* Clone() const override { return new TransitionCurveC(*this); }
    void Clear() override;
    double GetLength() const override { return m_dLength; }
    PlaceT GetPlace(double along) const override;
    double FindFoot(double x, double y) const override;
    int GetChordCount() const override;

    bool Move(const MovementT& movement) override;
    void Write(GeometryRecordC& record) const override;
    bool Read(GeometryRecordC& record) override;

private:
    /// With the start at the origin, travelling along x and turning anticlockwise.
    PlaceT GetLocalPlace(double along) const;
    /// Cubic parabola from its flatter end, whose tangent is its axis.
    PlaceT GetParabolaPlace(double along) const;
    double GetLocalDirection(double along) const;

    TypeT m_type;
    double m_dStartRadius = UNDEFINED;
    double m_dEndRadius = UNDEFINED;
    double m_dLength = UNDEFINED;
    bool m_bClockwise = false;
    double m_dDirection = 0.0;  ///< at the start
    double m_dScale = 1.0;      ///< brings the end exactly to its point
    double m_dTangent = 0.0;    ///< cubic parabola: its length on the tangent
};

}  // namespace GMP
