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

    ProjectionData ProjectMeasured(const Point& point) override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

private:
    void PrepareCheck();

    std::shared_ptr<WPT::TunnelBusinessC> m_tunnel;
    Point m_measured;           ///< the last one
    RCL::ChainageC m_chainage;  ///< its chainage
    GMP::RefCountPtrC<GMP::PolycurveC> m_section;
    RCL::ChainageC m_sectionChainage;
    bool m_bIsSection = false;
};

}  // namespace PCC
