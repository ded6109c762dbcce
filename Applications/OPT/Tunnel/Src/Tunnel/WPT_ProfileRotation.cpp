/*
 * Finds the turning angle and pivot of a chainage once, in the constructor, and applies them to
 * profile points in Rotate.
 */
#include "WPT_ProfileRotation.h"

#include "RCL_PolarPoint.h"
#include "RCL_ProfileRotation.h"
#include "WPT_TunnelLayer.h"

namespace WPT {

ProfileRotationC::ProfileRotationC(const RCL::ChainageC& chainage, const TunnelLayerC& layer)
{
    std::vector<const ODM::DbRoadSuperElevationC*> records;
    for (unsigned i = 0; i < layer.GetSuperElevationCount(); ++i) {
        records.push_back(layer.GetSuperElevation(i));
    }
    RCL::CalcProfileRotation(chainage, layer.GetCentreline(), records, m_dAngle, m_pivot);
}

bool ProfileRotationC::Rotate(const GMP::Point3DC& point, GMP::Point3DC& rotated) const
{
    // On failure rotated stays untouched, so PlaceProfile keeps the unturned point.
    if (!m_dAngle.IsValid() || m_pivot.IsEmpty()) {
        return false;
    }
    // Along the turned x axis, and to its left.
    const GMP::Point3DC turned =
        RCL::OffsetPoint(m_pivot, -m_dAngle, point.GetX() - m_pivot.GetX(), m_pivot.GetY() - point.GetY());
    // PlaceProfile passes one point for both arguments, so writing waits until point has been
    // read.
    rotated = {turned.GetX(), turned.GetY(), point.GetZ()};
    return true;
}

}  // namespace WPT
