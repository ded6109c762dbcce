/*
 * Describes a surface around an axis by one radius at A and one at B, and hands both to the base
 * class as a single wall.
 */
#pragma once

#include "PCC_AxisPrimitive.h"

#include <algorithm>

namespace PCC {

class Cone : public AxisPrimitive {
public:
    void SetRadii(double atA, double atB);
    double GetRadiusA() const { return m_dRadiusA; }
    double GetRadiusB() const { return m_dRadiusB; }
    using AxisPrimitive::GetRadiusAt;
    // Would hide the base class's overload for a point without the using above.
    double GetRadiusAt(double along) const;

    bool Calculate() override;
    double GetLargestRadius() const override { return std::max(m_dRadiusA, m_dRadiusB); }
    void WriteXml(IO::XmlStreamWriterC& writer) override;

protected:
    SurfaceT FindSurface(double radius, double along) const override;
    std::shared_ptr<ReferenceI> CreateSquareSection(double along) const override;
    std::vector<RadiiT> GetWalls() const override { return {{m_dRadiusA, m_dRadiusB}}; }

private:
    // While either radius is NOT_SET, the largest double, GetLargestRadius gives NOT_SET too.
    double m_dRadiusA = NOT_SET;
    double m_dRadiusB = NOT_SET;
    double m_dSlope = 0.0;
};

}  // namespace PCC
