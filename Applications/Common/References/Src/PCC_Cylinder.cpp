/*
 * Measures points against a cylinder of one radius, whose axis is either computed by Calculate or
 * copied ready-made from another extrudable.
 */
#include "PCC_Cylinder.h"

#include "IO_XmlStreamWriter.h"
#include "PCC_Circle3D.h"

namespace PCC {

bool Cylinder::SetAxisAndRadius(const ExtrudableI& axis, double radius)
{
    // The negated comparison refuses a NaN radius too.
    if (!axis.IsValid() || !(radius >= 1e-4)) {
        return false;
    }
    // Assigns the axis part alone, length included. ComputeLength expects an unset length, so
    // Calculate must not follow.
    static_cast<ExtrudableI&>(*this) = axis;
    m_dRadius = radius;
    return true;
}

bool Cylinder::Calculate()
{
    return !IsUndefined(m_dRadius) && ComputeLength();
}

AxisPrimitive::SurfaceT Cylinder::FindSurface(double radius, double) const
{
    return {m_dRadius, radius - m_dRadius};
}

void Cylinder::WriteXml(IO::XmlStreamWriterC& writer)
{
    writer.StartElement("Cylinder").WriteAttribute("radio", m_dRadius);
    WriteAxis(writer);
    writer.EndElement();
}

std::shared_ptr<ReferenceI> Cylinder::CreateSquareSection(double along) const
{
    return std::make_shared<Circle3D>(GetPointAt(along), m_direction, m_dRadius);
}

}  // namespace PCC
