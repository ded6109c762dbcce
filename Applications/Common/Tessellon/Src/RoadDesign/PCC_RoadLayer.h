#pragma once

#include "PCC_WendpathLayer.h"

#include <optional>

namespace PCC {

/// A layer of a road: what is too high is positive.
class RoadLayer : public WendpathLayer {
public:
    RoadLayer();

    GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection() override;

    ProjectionData Project(const Point& point) override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;
    /// The design where the point lies, for good.
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

private:
    bool IsPerpendicular() const { return GetConfig().Road.ProjectionType == WP::RoadBusinessConfig::PT_Perpendicular; }
    RCL::DesignCheckSettingsT OnDesignChanged() override;

    std::optional<Point> m_lastPoint;
    GMP::RefCountPtrC<GMP::PolycurveC> m_section;  ///< of a section only
};

}  // namespace PCC
