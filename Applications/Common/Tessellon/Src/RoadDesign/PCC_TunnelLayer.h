#pragma once

#include "PCC_WendpathLayer.h"

namespace PCC {

/// A tunnel: what lies inside its profile is negative.
class TunnelLayer : public WendpathLayer {
public:
    TunnelLayer();

    /// The profile where ProjectMeasured got its last point; null, and reported, before.
    GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection() override;

    ProjectionData ProjectMeasured(const Point& point) override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

private:
    RCL::DesignCheckSettingsT OnDesignChanged() override;

    Point m_measured;         ///< the last one
    RCL::DoubleC m_distance;  ///< along the axis; chainages may occur twice
    GMP::RefCountPtrC<GMP::PolycurveC> m_section;
    RCL::DoubleC m_sectionDistance;
    bool m_bIsSection = false;
};

}  // namespace PCC
