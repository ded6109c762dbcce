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
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

protected:
    SurfaceT FindSurface(double radius, double along) const override;

private:
    double m_dInnerRadius = 0.0;
    double m_dSectionPosition = -1.0;
};

}  // namespace PCC
