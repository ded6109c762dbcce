/*
 * Holds the outer and the inner outline of a hollow profile and merges their distances into one
 * for the material between them. Both must be created before SetExtrusion, which asks HasOutline.
 */
#include "PCC_IfcHollowProfile.h"

#include "GMP_Polycurve.h"
#include "IO_XmlStreamWriter.h"

#include <cmath>

namespace PCC {

// A failure leaves the pointer null, so HasOutline then returns false.
bool IfcHollowProfile::CreateInner(const std::vector<GMAT::Vector2C>& vecPoints, int filletCount, const int* nodes,
                                   const double* radius)
{
    m_pInner = CreateOutlinePolyline(vecPoints, filletCount, nodes, radius);
    return m_pInner != nullptr;
}

bool IfcHollowProfile::CreateOuter(const std::vector<GMAT::Vector2C>& vecPoints, int filletCount, const int* nodes,
                                   const double* radius)
{
    m_pOuter = CreateOutlinePolyline(vecPoints, filletCount, nodes, radius);
    return m_pOuter != nullptr;
}

bool IfcHollowProfile::HasOutline() const
{
    return m_pInner != nullptr && m_pInner->GetSegmentCount() >= 2 && m_pOuter != nullptr &&
           m_pOuter->GetSegmentCount() >= 2;
}

IfcHollowProfile::OutlineT::ProjectionT IfcHollowProfile::ProjectOnOutline(const GMAT::Vector2C& point) const
{
    const auto outer = m_pOuter->Project(point);
    if (outer.m_dDistance >= 0.0) {
        return outer;
    }
    // What lies inside the inner outline lies outside the material.
    const auto inner = m_pInner->Project(point);
    // In the hole the inner distance is negative and its sign is turned: -3 becomes 3, outside the
    // material. Within the wall the nearer outline wins: with 1.6 to the outer and 0.4 to the
    // inner one the result is -0.4, and on a tie the outer one is taken.
    const bool isInnerNearer = inner.m_dDistance <= 0.0 || inner.m_dDistance < -outer.m_dDistance;
    return isInnerNearer ? OutlineT::ProjectionT{-inner.m_dDistance, inner.m_point} : outer;
}

GMP::RefCountPtrC<GMP::Polyline3DC> IfcHollowProfile::GetInnerOutlinePolyline(double station) const
{
    return PlaceOutline(*m_pInner, station).ToHostPolyline();
}

GMP::RefCountPtrC<GMP::Polyline3DC> IfcHollowProfile::GetOuterOutlinePolyline(double station) const
{
    return PlaceOutline(*m_pOuter, station).ToHostPolyline();
}

void IfcHollowProfile::WriteXml(IO::XmlStreamWriterC& writer)
{
    // A section is written as two placed polylines, the whole body as segments in the profile's
    // plane. Station 0 is already a section.
    if (GetStation() >= 0.0) {
        PlaceOutline(*m_pInner, GetStation()).WriteXml(writer);
        PlaceOutline(*m_pOuter, GetStation()).WriteXml(writer);
        return;
    }
    writer.StartElement("IfcHollowProfile").StartElement("PolylineInner");
    WriteProfileSegments(writer, *m_pInner);
    writer.EndElement().StartElement("PolylineOuter");
    WriteProfileSegments(writer, *m_pOuter);
    writer.EndElement().EndElement();
}

}  // namespace PCC
