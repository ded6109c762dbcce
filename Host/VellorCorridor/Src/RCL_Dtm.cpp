/*
 * Drops points onto the terrain model of a feature and gives the height, steepest grade and
 * direction of fall there. The model is read at the first need and then kept. Drop remembers the
 * triangle it found, hands it to the next search, and GetCurrentTriangle returns it until the next
 * call.
 */
#include "RCL_Dtm.h"

#include "API_Log.h"
#include "GMAT_Angle.h"
#include "ODM_DbError.h"

#include <cmath>

namespace RCL {

DtmC::DtmC(const ODM::DbFeatureRefC& feature) : m_feature(feature), m_strName(feature.GetName()) {}

GMP::RefCountPtrC<GMP::TerrainModelC> DtmC::GetTerrainModel() const
{
    if (!m_bRead) {
        // Set before reading, so that a failure is logged once and not tried again for each point.
        m_bRead = true;
        try {
            m_pModel = m_feature.GetGeometry().Cast<GMP::TerrainModelC>();
        } catch (const ODM::DbErrorC& error) {
            API::Log(nullptr, 6, "Terrain model %s can't be read: %s", m_strName, error.what());
        }
    }
    return m_pModel;
}

bool DtmC::Drop(const GMP::Point3DC& point, DropResultC& result, int)
{
    result = {};
    const auto model = GetTerrainModel();
    m_iTriangle = model && !point.IsEmpty() ? model->FindTriangle(point.GetX(), point.GetY(), m_iTriangle) : -1;
    GMP::Point3DC corners[3];
    if (!GetCurrentTriangle().GetVertices(corners)) {
        return false;
    }
    // Relative to the first corner: grades along easting and northing.
    const GMP::Point3DC& a = corners[0];
    const double x1 = corners[1].GetX() - a.GetX(), y1 = corners[1].GetY() - a.GetY();
    const double x2 = corners[2].GetX() - a.GetX(), y2 = corners[2].GetY() - a.GetY();
    const double z1 = corners[1].GetZ() - a.GetZ(), z2 = corners[2].GetZ() - a.GetZ();
    // Twice the signed area; its sign cancels out in both grades. With corners (0, 0, 0), (10, 0,
    // 1) and (0, 10, 0) it is 100, east is 0.1 and north 0.
    const double area = x1 * y2 - x2 * y1;
    const double east = (z1 * y2 - z2 * y1) / area;
    const double north = (x1 * z2 - x2 * z1) / area;
    const double height = a.GetZ() + east * (point.GetX() - a.GetX()) + north * (point.GetY() - a.GetY());
    // A triangle without area in plan divides by zero. Its index is dropped, too, so that
    // GetCurrentTriangle doesn't offer it.
    if (!std::isfinite(height)) {
        m_iTriangle = -1;
        return false;
    }
    result.height = height;
    result.fallRatio = std::hypot(east, north);
    if (result.fallRatio > 0.0) {
        // Negated because the grades point uphill. A level triangle has no direction and keeps the
        // default.
        result.fallDirection = GMAT::BearingFromDirection(std::atan2(-north, -east));
    }
    return true;
}

GMP::TriangleC DtmC::GetCurrentTriangle() const
{
    GMP::TriangleC triangle;
    if (m_iTriangle >= 0 && m_pModel) {
        m_pModel->GetTriangle(static_cast<unsigned>(m_iTriangle), triangle);
    }
    return triangle;
}

}  // namespace RCL
