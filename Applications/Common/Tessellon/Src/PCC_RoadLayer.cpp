#include "PCC_RoadLayer.h"

#include "API_Assert.h"
#include "IO_XmlStreamWriter.h"
#include "PCC_ReferenceSerializerXml.h"
#include "WP_RoadBusiness.h"
#include "WP_SetoutModel.h"

namespace PCC {

RoadLayer::RoadLayer() : WendpathLayer(ABL::AppSystemInfoC::JM_RoadJob)
{
    constexpr int business = 5000;
    m_road = std::dynamic_pointer_cast<WP::RoadBusinessC>(ABL::CreateBusiness(business));
}

bool RoadLayer::SetConfig(const WP::RoadBusinessConfig& config)
{
    return VERIFY(m_road != nullptr) && m_road->SetConfig(config);
}

WP::RoadBusinessConfig RoadLayer::GetConfig() const
{
    return m_road == nullptr ? WP::RoadBusinessConfig() : m_road->GetConfig();
}

bool RoadLayer::LoadLayer(unsigned layerId)
{
    m_layer = VERIFY(m_road != nullptr) ? m_road->LoadLayer(layerId, m_eJobMode) : nullptr;
    return !m_layer.IsNull();
}

ProjectionData RoadLayer::Project(const Point& point)
{
    ProjectionData projection;
    if (!VERIFY(m_road != nullptr)) {
        return projection;
    }
    const WP::SetoutModelC& values = *m_road->CalculateProjection(point.ToGmpPoint());
    projection.Chainage = ToScalar(values.GetChainage(WP::MVI_ActSta).GetDbl());
    projection.OffsetHz = ToScalar(values.GetDouble(WP::MVI_ActHosPntCtl));
    projection.OffsetVt = ToScalar(values.GetDouble(WP::MVI_ActVosPntCtl));
    projection.ProjectionX = ToScalar(values.GetDouble(WP::MVI_DesEst));
    projection.ProjectionY = ToScalar(values.GetDouble(WP::MVI_DesNor));
    projection.ProjectionZ = ToScalar(values.GetDouble(WP::MVI_DesHgt));
    const bool perpendicular = GetConfig().Road.ProjectionType == WP::RoadBusinessConfig::PT_Perpendicular;
    projection.Distance = ToScalar(values.GetDouble(perpendicular ? WP::MVI_ActSosPnt : WP::MVI_ActVosPntLay));
    return projection;
}

GMP::RefCountPtrC<GMP::PolycurveC> RoadLayer::CalculateCrossSection()
{
    return m_section.IsNull() && m_road != nullptr ? m_road->CalculateCrossSection(RCL::ChainageC(0.0)) : m_section;
}

void RoadLayer::WriteXml(IO::XmlStreamWriterC& writer)
{
    if (!m_section.IsNull()) {
        ReferenceSerializerXml::WritePolycurve(writer, *m_section);
        return;
    }
    const bool perpendicular = GetConfig().Road.ProjectionType == WP::RoadBusinessConfig::PT_Perpendicular;
    writer.StartElement("RoadLayer");
    writer.WriteAttribute("name", GetLayerName().c_str());
    writer.WriteAttribute("jvqJobName", GetJobName().c_str());
    writer.WriteAttribute("projectionType", perpendicular ? "perpendicular" : "vertical");
    writer.EndElement();
}

std::shared_ptr<ReferenceI> RoadLayer::CreateSection(const Point& point, const Point&, double)
{
    auto section = std::make_shared<RoadLayer>(*this);
    section->ProjectMeasured(point);
    section->m_section = section->CalculateCrossSection();
    return section;
}

}  // namespace PCC
