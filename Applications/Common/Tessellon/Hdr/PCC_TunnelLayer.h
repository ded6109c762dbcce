#pragma once

#include "PCC_WendpathLayer.h"

namespace WPT {
class TunnelBusinessC;
}

namespace PCC {

/// A tunnel: what lies inside its profile is negative.
class TunnelLayer : public WendpathLayer {
public:
    TunnelLayer();

    bool SetConfig(const WP::RoadBusinessConfig& config) override;
    WP::RoadBusinessConfig GetConfig() const override;
    bool LoadLayer(unsigned layerId) override;
    /// The profile at the chainage of the point that ProjectMeasured got last; null, and reported, before.
    GMP::RefCountPtrC<GMP::PolycurveC> CalculateCrossSection() override;

    ProjectionData Project(const Point& point) override;
    ProjectionData ProjectMeasured(const Point& point) override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

private:
    std::shared_ptr<WPT::TunnelBusinessC> m_tunnel;
    RCL::ChainageC m_chainage;  ///< of the point measured last
    GMP::RefCountPtrC<GMP::PolycurveC> m_section;
    RCL::ChainageC m_sectionChainage;
    bool m_bIsSection = false;
};

}  // namespace PCC
