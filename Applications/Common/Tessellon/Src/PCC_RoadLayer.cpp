/*
 * Serves a road design as the reference of a comparison, with a road business object doing the
 * geometry. Setting a configuration and loading a layer both end in PrepareCheck, which hands
 * projection type and corridor to the base class. A section is a copy of the layer that holds a
 * computed polycurve, and once it has one, that is what it returns and writes as XML.
 */
#include "PCC_RoadLayer.h"

#include "API_Assert.h"
#include "IO_XmlStreamWriter.h"
#include "PCC_ReferenceSerializerXml.h"
#include "WP_RoadBusiness.h"

namespace PCC {

RoadLayer::RoadLayer() : WendpathLayer(ABL::AppSystemInfoC::JM_RoadJob)
{
    constexpr int business = 5000;
    // Null when the business can't be made or is of another type, which is why the methods below
    // test it.
    m_road = std::dynamic_pointer_cast<WP::RoadBusinessC>(ABL::CreateBusiness(business));
}

bool RoadLayer::SetConfig(const WP::RoadBusinessConfig& config)
{
    if (!VERIFY(m_road != nullptr) || !m_road->SetConfig(config)) {
        return false;
    }
    PrepareCheck();
    return true;
}

WP::RoadBusinessConfig RoadLayer::GetConfig() const
{
    return m_road == nullptr ? WP::RoadBusinessConfig() : m_road->GetConfig();
}

bool RoadLayer::LoadLayer(unsigned layerId)
{
    m_layer = VERIFY(m_road != nullptr) ? m_road->LoadLayer(layerId, m_eJobMode) : nullptr;
    PrepareCheck();
    return !m_layer.IsNull();
}

void RoadLayer::PrepareCheck()
{
    const WP::RoadBusinessConfig::RoadT config = GetConfig().Road;
    WendpathLayer::PrepareCheck({.m_bPerpendicular = config.ProjectionType == WP::RoadBusinessConfig::PT_Perpendicular,
                                 .m_dCorridor = config.WorkingCorridor});
}

ProjectionData RoadLayer::Project(const Point& point)
{
    // Kept for CalculateCrossSection, which is given no point and projects this one again.
    m_lastPoint = point;
    return WendpathLayer::Project(point);
}

GMP::RefCountPtrC<GMP::PolycurveC> RoadLayer::CalculateCrossSection()
{
    if (!m_section.IsNull() || m_road == nullptr || !m_lastPoint) {
        return m_section;
    }
    // The projection has to come first, as the section call itself is told nothing about the
    // point.
    m_road->CalculateProjection(m_lastPoint->ToGmpPoint());
    return m_road->CalculateCrossSection(RCL::ChainageC(0.0));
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
    // Taken from a layer that is itself a section, the copy returns the polycurve it came with.
    section->m_section = section->CalculateCrossSection();
    return section;
}

}  // namespace PCC
