/*
 * Serves a tunnel design as the reference of a comparison, with a tunnel business object doing the
 * geometry. Configuration and layer both feed PrepareCheck, which sets up the check and forgets
 * the chainage of the last section. ProjectMeasured stores a point and its chainage, and
 * CalculateCrossSection works from these, so it has to be called after it. A section is a copy of
 * the layer, marked by a flag, that writes its polycurve in place of the layer's names.
 */
#include "PCC_TunnelLayer.h"

#include "API_Assert.h"
#include "IO_XmlStreamWriter.h"
#include "PCC_ReferenceSerializerXml.h"
#include "WPT_TunnelBusiness.h"
#include "WPT_TunnelLayer.h"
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
    if (!VERIFY(m_tunnel != nullptr) || !m_tunnel->SetConfig(config)) {
        return false;
    }
    PrepareCheck();
    return true;
}

WP::RoadBusinessConfig TunnelLayer::GetConfig() const
{
    return m_tunnel == nullptr ? WP::RoadBusinessConfig() : m_tunnel->GetConfig();
}

bool TunnelLayer::LoadLayer(unsigned layerId)
{
    m_layer = VERIFY(m_tunnel != nullptr) ? m_tunnel->LoadLayer(layerId, m_eJobMode) : nullptr;
    PrepareCheck();
    return !m_layer.IsNull();
}

void TunnelLayer::PrepareCheck()
{
    RCL::DesignCheckSettingsT settings;
    settings.m_bPerpendicular = GetConfig().Tunnel.ProfileDefinition == WP::RoadBusinessConfig::TP_Perpendicular;
    // Tested for null because the layer may have failed to load or be of another kind. Without
    // rotated profiles the list of superelevations stays empty.
    if (const auto tunnel = m_layer.Cast<WPT::TunnelLayerC>(); !tunnel.IsNull() && tunnel->AreProfilesRotated()) {
        for (unsigned i = 0; i < tunnel->GetSuperElevationCount(); ++i) {
            settings.m_superElevations.push_back(tunnel->GetSuperElevation(i));
        }
    }
    WendpathLayer::PrepareCheck(settings);
    // A new layer or configuration makes the stored section stale even at the same chainage, so
    // the next call has to compute it again.
    m_sectionChainage.Reset();
}

ProjectionData TunnelLayer::ProjectMeasured(const Point& point)
{
    const ProjectionData projection = Project(point);
    m_measured = point;
    // An undefined chainage becomes an invalid one, which CalculateCrossSection and CreateSection
    // test for.
    m_chainage = IsUndefined(projection.Chainage) ? RCL::ChainageC() : RCL::ChainageC(projection.Chainage);
    return projection;
}

GMP::RefCountPtrC<GMP::PolycurveC> TunnelLayer::CalculateCrossSection()
{
    constexpr double same = 1e-4;
    if (!VERIFY(m_chainage.IsValid())) {
        return nullptr;
    }
    // The last section is used again while the chainage stays within 0.0001: one made at 120.0
    // serves 120.00005, but not 120.001.
    if (!m_sectionChainage.IsValid() || std::abs(m_sectionChainage - m_chainage) > same) {
        const WP::SetoutModelC* values = m_tunnel->CalculateProjection(m_measured.ToGmpPoint());
        m_section = m_tunnel->CalculateCrossSection(values->GetChainage(WP::MVI_ActSta));
        // Remembered even when the result is null, so a failed section is not tried again at this
        // chainage.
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
    // Projected on the copy, so this layer keeps its own measured point and chainage.
    section->ProjectMeasured(point);
    section->m_bIsSection = true;
    // Without a chainage the copy is still returned; the test keeps CalculateCrossSection from
    // failing its VERIFY.
    if (section->m_chainage.IsValid()) {
        section->CalculateCrossSection();
    }
    return section;
}

}  // namespace PCC
