/*
 * Keeps the outline of an extruded profile as one polyline made by Create, and projects on it,
 * places it at a station or writes it. Only HasOutline allows for a missing outline; the other
 * methods need a Create that returned true.
 */
#include "PCC_IfcProfile.h"

#include "GMP_Polycurve.h"
#include "IO_XmlStreamWriter.h"

namespace PCC {

bool IfcProfile::Create(const std::vector<GMAT::Vector2C>& vecPoints, int filletCount, const int* nodes,
                        const double* radius)
{
    m_pOutline = CreateOutlinePolyline(vecPoints, filletCount, nodes, radius);
    return m_pOutline != nullptr;
}

bool IfcProfile::HasOutline() const
{
    return m_pOutline != nullptr && m_pOutline->GetSegmentCount() >= 2;
}

IfcProfile::OutlineT::ProjectionT IfcProfile::ProjectOnOutline(const GMAT::Vector2C& point) const
{
    return m_pOutline->Project(point);
}

GMP::RefCountPtrC<GMP::Polyline3DC> IfcProfile::GetOutlinePolyline(double station) const
{
    return PlaceOutline(*m_pOutline, station).ToHostPolyline();
}

void IfcProfile::WriteXml(IO::XmlStreamWriterC& writer)
{
    // With a station below 0 the outline is written as it is, without being placed.
    if (GetStation() >= 0.0) {
        PlaceOutline(*m_pOutline, GetStation()).WriteXml(writer);
        return;
    }
    writer.StartElement("IfcProfile").StartElement("Polyline");
    WriteProfileSegments(writer, *m_pOutline);
    writer.EndElement().EndElement();
}

}  // namespace PCC
