/*
 * Measures points against the nearer of two surfaces around one axis. A cross-section is a copy of
 * the whole object that also knows its place on the axis.
 */
#include "PCC_HollowCylinder.h"

#include "IO_XmlStreamWriter.h"
#include "PCC_Circle3D.h"

#include <algorithm>

namespace PCC {

AxisPrimitive::SurfaceT HollowCylinder::FindSurface(double radius, double) const
{
    const SurfaceT inner{m_dInnerRadius, m_dInnerRadius - radius};
    const SurfaceT outer{GetRadius(), radius - GetRadius()};
    // Within the wall both distances are negative, and the greater one belongs to the nearer
    // surface: with radii 2 and 3, a point at 2.8 gives -0.8 and -0.2, so the outer one is taken.
    return inner.m_dDistance > outer.m_dDistance ? inner : outer;
}

void HollowCylinder::WriteXml(IO::XmlStreamWriterC& writer)
{
    if (m_dSectionPosition >= 0.0) {
        const Point centre = GetPointAt(m_dSectionPosition);
        Circle3D(centre, m_direction, m_dInnerRadius).WriteXml(writer);
        Circle3D(centre, m_direction, GetRadius()).WriteXml(writer);
        return;
    }
    writer.StartElement("HollowCylinder")
        .WriteAttribute("radius", GetRadius())
        .WriteAttribute("innerRadius", m_dInnerRadius);
    WriteAxis(writer);
    writer.EndElement();
}

std::shared_ptr<ReferenceI> HollowCylinder::CreateSquareSection(double along) const
{
    auto section = std::make_shared<HollowCylinder>(*this);
    // Clamping also keeps the position from being negative, which WriteXml would take for an uncut
    // cylinder.
    section->m_dSectionPosition = std::clamp(along, 0.0, m_length);
    return section;
}

}  // namespace PCC
