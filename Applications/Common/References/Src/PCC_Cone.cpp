/*
 * Measures points against a cone whose radius changes linearly along its axis. Calculate has to
 * succeed before a radius is asked for, since it derives the slope.
 */
#include "PCC_Cone.h"

#include "IO_XmlStreamWriter.h"
#include "PCC_Circle3D.h"

#include <cmath>

namespace PCC {

void Cone::SetRadii(double atA, double atB)
{
    m_dRadiusA = atA;
    m_dRadiusB = atB;
}

double Cone::GetRadiusAt(double along) const
{
    // Radii 2 and 1 over a length of 10 give a slope of 0.1, so the radius at 5 is 1.5. Beyond the
    // tip the value turns negative, hence the abs.
    return std::abs(m_dRadiusA - m_dSlope * along);
}

bool Cone::Calculate()
{
    if (IsUndefined(m_dRadiusA) || IsUndefined(m_dRadiusB) || !ComputeLength()) {
        return false;
    }
    // ComputeLength has refused lengths of 1e-6 or less, so this does not divide by zero.
    m_dSlope = (m_dRadiusA - m_dRadiusB) / m_length;
    return true;
}

AxisPrimitive::SurfaceT Cone::FindSurface(double radius, double along) const
{
    const double surface = GetRadiusAt(along);
    return {surface, radius - surface};
}

void Cone::WriteXml(IO::XmlStreamWriterC& writer)
{
    writer.StartElement("Cone").WriteAttribute("radioA", m_dRadiusA).WriteAttribute("radioB", m_dRadiusB);
    WriteAxis(writer);
    writer.EndElement();
}

std::shared_ptr<ReferenceI> Cone::CreateSquareSection(double along) const
{
    return std::make_shared<Circle3D>(GetPointAt(along), m_direction, GetRadiusAt(along));
}

}  // namespace PCC
