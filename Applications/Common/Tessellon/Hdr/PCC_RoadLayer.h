#pragma once

#include "PCC_WendpathLayer.h"

#include <optional>

namespace WP {
class RoadBusinessC;
}

namespace PCC {

/// A layer of a road: what is too high is positive.
class RoadLayer : public WendpathLayer {
public:
    RoadLayer();

    bool SetConfig(const WP::RoadBusinessConfig& config) override;
    WP::RoadBusinessConfig GetConfig() const override;
    bool LoadLayer(unsigned layerId) override;
    GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection() override;

    ProjectionData Project(const Point& point) override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;
    /// The design where the point lies, for good.
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

private:
    void PrepareCheck();

    std::shared_ptr<WP::RoadBusinessC> m_road;
    std::optional<Point> m_lastPoint;
    GMP::RefCountPtrC<GMP::PolycurveC> m_section;  ///< of a section only
};

}  // namespace PCC
