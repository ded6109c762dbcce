#pragma once

#include "PCC_Cylinder.h"

namespace PCC {

/// A tube; the cylinder's radius is the outer one.
class HollowCylinder : public Cylinder {
public:
    void SetInnerRadius(double radius) { m_dInnerRadius = radius; }
    double GetInnerRadius() const { return m_dInnerRadius; }
    /// Of a section, from the start of the axis; negative for a whole tube.
    double GetSectionPosition() const { return m_dSectionPosition; }

    void WriteXml(IO::XmlStreamWriterC& writer) override;

protected:
    SurfaceT FindSurface(double radius, double along) const override;
    std::shared_ptr<ReferenceI> CreateSquareSection(double along) const override;
    std::vector<RadiiT> GetWalls() const override
    {
        return {{GetRadius(), GetRadius()}, {m_dInnerRadius, m_dInnerRadius}};
    }

private:
    double m_dInnerRadius = 0.0;
    double m_dSectionPosition = -1.0;
};

}  // namespace PCC
