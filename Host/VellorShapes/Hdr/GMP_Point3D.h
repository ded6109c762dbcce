#pragma once

#include "API_Export.h"
#include "GMP_GeometryBase.h"
#include "GMP_Undefined.h"

namespace GMP {

/// Three coordinates and the id of the job point behind them, 0 for none.
class VELLOR_EXPORT VertexC {
public:
    double GetX() const { return m_dX; }
    double GetY() const { return m_dY; }
    double GetZ() const { return m_dZ; }
    void SetX(double x) { m_dX = x; }
    void SetY(double y) { m_dY = y; }
    void SetZ(double z) { m_dZ = z; }
    unsigned GetVertexId() const { return m_uVertexId; }
    void SetVertexId(unsigned id) { m_uVertexId = id; }

protected:
    VertexC() = default;
    VertexC(double x, double y, double z) : m_dX(x), m_dY(y), m_dZ(z) {}

private:
    double m_dX = UNDEFINED;
    double m_dY = UNDEFINED;
    double m_dZ = UNDEFINED;
    unsigned m_uVertexId = 0;
};

/// A point by value. Each coordinate can be undefined alone; without a height it is not yet empty.
class VELLOR_EXPORT Point3DC : public GeometryBaseC, public VertexC {
public:
    Point3DC() = default;
    Point3DC(double x, double y, double z) : VertexC(x, y, z) {}

    TypeT GetGeometryType() const override { return GT_Point; }
    bool IsEmpty() const override { return IsNAN(GetX()) || IsNAN(GetY()); }
    void Clear() override;
    Point3DC* Clone() const override { return new Point3DC(*this); }

    /// Exact; two undefined coordinates are equal.
    bool operator==(const Point3DC& other) const;
    HRESULT GetClosestDistance(const Point3DC& other, double& distance, int mode = e2D) const;

    bool Move(const MovementT& movement) override;
    void AddTo(ExtentC& extent) const override;
    void Write(GeometryRecordC& record) const override;
    bool Read(GeometryRecordC& record) override;
};

/// Undefined for an empty point, so that no comparison with a tolerance is true.
VELLOR_EXPORT double PlanDistance(const Point3DC& a, const Point3DC& b);

}  // namespace GMP
