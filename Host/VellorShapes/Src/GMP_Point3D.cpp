/*
 * Handles a point whose coordinates may be undefined: comparing, measuring, moving and storing it.
 * Undefined values are not treated as zero but run through PlanDistance as NaN, and
 * GetClosestDistance turns them into an error.
 */
#include "GMP_Point3D.h"

#include "GMP_Extent.h"
#include "GMP_GeometryRecord.h"
#include "GMP_Movement.h"

namespace GMP {
namespace {

bool IsSame(double a, double b)
{
    // NaN differs from itself, so without the second test two points lacking a height would never
    // be equal.
    return a == b || (IsNAN(a) && IsNAN(b));
}

}  // namespace

void Point3DC::Clear()
{
    SetX(UNDEFINED);
    SetY(UNDEFINED);
    SetZ(UNDEFINED);
    SetVertexId(0);
}

// The vertex id does not count.
bool Point3DC::operator==(const Point3DC& other) const
{
    return IsSame(GetX(), other.GetX()) && IsSame(GetY(), other.GetY()) && IsSame(GetZ(), other.GetZ());
}

// For differences of 3, 4 and 12, e3D gives 13 and another mode 5. On failure distance keeps its
// old value.
HRESULT Point3DC::GetClosestDistance(const Point3DC& other, double& distance, int mode) const
{
    const double found = mode == e3D ? std::hypot(GetX() - other.GetX(), GetY() - other.GetY(), GetZ() - other.GetZ())
                                     : PlanDistance(*this, other);
    if (IsNAN(found)) {
        return E_UNEXPECTED;
    }
    distance = found;
    return S_OK;
}

bool Point3DC::Move(const MovementT& movement)
{
    movement.Apply(*this);
    return true;
}

void Point3DC::AddTo(ExtentC& extent) const
{
    if (!IsEmpty()) {
        extent.Add(GetX(), GetY(), GetZ());
    }
}

void Point3DC::Write(GeometryRecordC& record) const
{
    record.WriteValue(GetX());
    record.WriteValue(GetY());
    record.WriteValue(GetZ());
    record.WriteValue(GetVertexId());
}

bool Point3DC::Read(GeometryRecordC& record)
{
    // Read into locals first, so a record that ends early leaves the point unchanged.
    double x = 0.0, y = 0.0, z = 0.0;
    unsigned id = 0;
    if (!record.ReadValue(x) || !record.ReadValue(y) || !record.ReadValue(z) || !record.ReadValue(id)) {
        return false;
    }
    SetX(x);
    SetY(y);
    SetZ(z);
    SetVertexId(id);
    return true;
}

double PlanDistance(const Point3DC& a, const Point3DC& b)
{
    // Undefined coordinates carry through.
    return std::hypot(a.GetX() - b.GetX(), a.GetY() - b.GetY());
}

}  // namespace GMP
