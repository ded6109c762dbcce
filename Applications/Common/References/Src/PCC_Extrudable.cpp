/*
 * Holds the axis that cones and cylinders share. ComputeLength has to run first: it splits the
 * direction into a unit vector and a length, and the projection and the tests on points rest on
 * both.
 */
#include "PCC_Extrudable.h"

#include "API_Assert.h"
#include "GMAT_Vector.h"

namespace PCC {

namespace {

/// The last section of an axis lies at its very end, where rounding can put it just beyond.
constexpr double END_TOLERANCE = 1e-6;

}  // namespace

bool ExtrudableI::ComputeLength()
{
    VERIFY(IsUndefined(m_length));
    // Until here the direction is as long as the axis. A second run would give a length of 1,
    // which is why the length must still be unset.
    m_length = m_direction.Normalize();
    return IsValid();
}

bool ExtrudableI::IsValid() const
{
    const GMAT::Vector3C direction(m_direction.x, m_direction.y, m_direction.z);
    return !IsUndefined(m_length) && m_length > 1e-6 && !IsUndefined(m_direction.x) && direction != GMAT::NULL_VECTOR3;
}

ExtrudableI::FootT ExtrudableI::ProjectPoint(const Point& point) const
{
    // With a unit direction the dot product is a distance. It is not clamped, so the foot may lie
    // beyond either end.
    const double along = DotProduct(m_direction, point.Subtract(m_origin));
    const Point foot = GetPointAt(along);
    return {point.DistanceTo(foot), foot, along};
}

bool ExtrudableI::IsOutside(const Point& point) const
{
    const double along = ProjectPoint(point).m_dAlong;
    return along < -END_TOLERANCE || along > m_length + END_TOLERANCE;
}

bool ExtrudableI::IsSquareTo(const Point& normal) const
{
    constexpr double tolerance = 1e-4;
    // The normal may point either way along the axis.
    return m_direction.IsEqual(normal, tolerance) || m_direction.IsEqual(Point().MoveAlong(normal, -1.0), tolerance);
}

}  // namespace PCC
