#include "PCC_TunnelLayer.h"

#include "API_Assert.h"
#include "IO_XmlStreamWriter.h"
#include "PCC_ReferenceSerializerXml.h"
#include "WPT_TunnelBusiness.h"
#include "WP_SetoutModel.h"

#include <cmath>

namespace PCC {

TunnelLayer::TunnelLayer() : WendpathLayer(ABL::AppSystemInfoC::JM_TunnelJob)
{
    constexpr int business = 5001;
    m_tunnel = std::dynamic_pointer_cast<WPT::TunnelBusinessC>(ABL::CreateBusiness(business));
}

bool TunnelLayer::SetConfig(const WP::RoadBusinessConfig& config)
{
    return VERIFY(m_tunnel != nullptr) && m_tunnel->SetConfig(config);
}

WP::RoadBusinessConfig TunnelLayer::GetConfig() const
{
    return m_tunnel == nullptr ? WP::RoadBusinessConfig() : m_tunnel->GetConfig();
}

bool TunnelLayer::LoadLayer(unsigned layerId)
{
    m_layer = VERIFY(m_tunnel != nullptr) ? m_tunnel->LoadLayer(layerId, m_eJobMode) : nullptr;
    return !m_layer.IsNull();
}

ProjectionData TunnelLayer::Project(const Point& point)
{
    ProjectionData projection;
    if (!VERIFY(m_tunnel != nullptr)) {
        return projection;
    }
    const WP::SetoutModelC& values = *m_tunnel->CalculateProjection(point.ToGmpPoint());
    projection.Chainage = ToScalar(values.GetChainage(WP::MVI_ActSta).GetDbl());
    projection.OffsetHz = ToScalar(values.GetDouble(WP::MVI_ActHosPntCtl));
    projection.OffsetVt = ToScalar(values.GetDouble(WP::MVI_ActVosPntCtl));
    const GMP::Point3DC foot = values.GetPt3D(WP::MVI_ActProfilePnt);
    projection.ProjectionX = ToScalar(foot.GetX());
    projection.ProjectionY = ToScalar(foot.GetY());
    projection.ProjectionZ = ToScalar(foot.GetZ());
    projection.Distance = ToScalar(values.GetDouble(WP::MVI_ActProfileOffset));
    return projection;
}

ProjectionData TunnelLayer::ProjectMeasured(const Point& point)
{
    const ProjectionData projection = Project(point);
    m_chainage = IsUndefined(projection.Chainage) ? RCL::ChainageC() : RCL::ChainageC(projection.Chainage);
    return projection;
}

GMP::RefCountPtrC<GMP::PolycurveC> TunnelLayer::CalculateCrossSection()
{
    constexpr double same = 1e-4;
    if (!VERIFY(m_chainage.IsValid())) {
        return nullptr;
    }
    if (!m_sectionChainage.IsValid() || std::abs(m_sectionChainage - m_chainage) > same) {
        m_section = m_tunnel->CalculateCrossSection(m_chainage);
        m_sectionChainage = m_chainage;
    }
    return m_section;
}

void TunnelLayer::WriteXml(IO::XmlStreamWriterC& writer)
{
    if (m_bIsSection) {
        if (const auto section = CalculateCrossSection(); !section.IsNull()) {
            ReferenceSerializerXml::WritePolycurve(writer, *section);
        }
        return;
    }
    writer.StartElement("TunnelLayer");
    writer.WriteAttribute("name", GetLayerName().c_str());
    writer.WriteAttribute("jvqJobName", GetJobName().c_str());
    writer.EndElement();
}

std::shared_ptr<ReferenceI> TunnelLayer::CreateSection(const Point& point, const Point&, double)
{
    auto section = std::make_shared<TunnelLayer>(*this);
    section->ProjectMeasured(point);
    section->m_bIsSection = true;
    if (section->m_chainage.IsValid()) {
        section->CalculateCrossSection();
    }
    return section;
}

}  // namespace PCC
