/*
 * Compares points with a tunnel design and keeps the profile at the last measured one.
 * ProjectMeasured stores point and distance, from which CalculateCrossSection gets the profile
 * through the tunnel business object, so it has to come first. A changed layer or configuration
 * passes through OnDesignChanged, which drops the distance of the cached profile.
 */
#include "PCC_TunnelLayer.h"

#include "API_Assert.h"
#include "IO_XmlStreamWriter.h"
#include "WPT_TunnelBusiness.h"
#include "WPT_TunnelLayer.h"
#include "WP_SetoutModel.h"

namespace PCC {

TunnelLayer::TunnelLayer() : WendpathLayer(ABL::AppSystemInfoC::JM_TunnelJob, 5001) {}

RCL::DesignCheckSettingsT TunnelLayer::OnDesignChanged()
{
    m_sectionDistance.Reset();
    RCL::DesignCheckSettingsT settings;
    settings.m_bPerpendicular = GetConfig().Tunnel.ProfileDefinition == WP::RoadBusinessConfig::TP_Perpendicular;
    if (const auto tunnel = m_layer.Cast<WPT::TunnelLayerC>(); !tunnel.IsNull() && tunnel->AreProfilesRotated()) {
        for (unsigned i = 0; i < tunnel->GetSuperElevationCount(); ++i) {
            settings.m_superElevations.push_back(tunnel->GetSuperElevation(i));
        }
    }
    return settings;
}

ProjectionData TunnelLayer::ProjectMeasured(const Point& point)
{
    const RCL::DesignCheckResultT result = Check(point);
    m_measured = point;
    m_distance = result.m_distance;
    return ToProjection(result);
}

GMP::RefCountPtrC<GMP::PolycurveC> TunnelLayer::CalculateCrossSection()
{
    constexpr double same = 1e-4;
    auto* tunnel = dynamic_cast<WPT::TunnelBusinessC*>(m_pBusiness.get());
    if (!VERIFY(m_distance.IsValid()) || !VERIFY(tunnel != nullptr)) {
        return nullptr;
    }
    // Only a match within 0.0001 keeps the cached profile: stored at 12.5, it serves 12.50005, but
    // 12.5002 gets a new one.
    if (!((m_sectionDistance - m_distance).Abs() <= same)) {
        const WP::SetoutModelC* values = tunnel->CalculateProjection(m_measured.ToGmpPoint());
        m_section = tunnel->CalculateCrossSection(values->GetChainage(WP::MVI_ActSta));
        m_sectionDistance = m_distance;
    }
    return m_section;
}

void TunnelLayer::WriteXml(IO::XmlStreamWriterC& writer)
{
    if (m_bIsSection) {
        if (const auto section = CalculateCrossSection(); !section.IsNull()) {
            WriteSection(writer, *section);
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
    // The copy shares the business object, which may get another layer or configuration later; its
    // profile is therefore calculated now. Measuring in the copy leaves the last point of this
    // layer alone.
    auto section = std::make_shared<TunnelLayer>(*this);
    section->ProjectMeasured(point);
    section->m_bIsSection = true;
    if (section->m_distance.IsValid()) {
        section->CalculateCrossSection();
    }
    return section;
}

}  // namespace PCC
