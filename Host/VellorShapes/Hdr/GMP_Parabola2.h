#pragma once

#include "API_Export.h"
#include "GMP_Segment.h"

namespace GMP {

/// Parabola of a profile: x chainage, y height, y'' = 1 / parameter. A positive parameter is a sag.
class VELLOR_EXPORT Parabola2C : public SegmentC {
public:
    /// Fails for parameter 0 and unless x grows.
    HRESULT Create(const Point3DC& from, const Point3DC& to, double parameter);
    double GetParameter() const { return m_dParameter; }

    TypeT GetGeometryType() const override { return GT_Parabola2; }
    Parabola2C* Clone() const override { return new Parabola2C(*this); }
    double GetLength() const override;
    PlaceT GetPlace(double along) const override;
    double FindFoot(double x, double y) const override;
    double FindX(double x) const override;
    int GetChordCount() const override;

    bool Move(const MovementT& movement) override;
    void Write(GeometryRecordC& record) const override;
    bool Read(GeometryRecordC& record) override;

private:
    double GetGrade(double dx) const;
    double GetArcLength(double dx) const;  ///< from the start

    double m_dParameter = UNDEFINED;
};

}  // namespace GMP
