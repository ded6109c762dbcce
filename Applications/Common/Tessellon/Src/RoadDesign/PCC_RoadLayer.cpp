/*
 * Compares points with a road and cuts cross sections out of it. Project keeps the last point,
 * because a section is cut at that place. CreateSection makes a copy that holds such a section,
 * and from then on the copy writes the section in place of the layer's description.
 */
#include "PCC_RoadLayer.h"

#include "IO_XmlStreamWriter.h"
#include "WP_RoadBusiness.h"

namespace PCC {

RoadLayer::RoadLayer() : WendpathLayer(ABL::AppSystemInfoC::JM_RoadJob, 5000) {}

RCL::DesignCheckSettingsT RoadLayer::OnDesignChanged()
{
    return {.m_bPerpendicular = IsPerpendicular(), .m_dCorridor = GetConfig().Road.WorkingCorridor};
}

ProjectionData RoadLayer::Project(const Point& point)
{
    m_lastPoint = point;
    return WendpathLayer::Project(point);
}

GMP::RefCountPtrC<GMP::PolycurveC> RoadLayer::CalculateCrossSection()
{
    auto* road = dynamic_cast<WP::RoadBusinessC*>(m_pBusiness.get());
    // A section once cut is returned as it is. Without a road or a projected point the result is
    // null.
    if (!m_section.IsNull() || road == nullptr || !m_lastPoint) {
        return m_section;
    }
    // The cut itself is given no point, so the projection just before it has to set the place.
    road->CalculateProjection(m_lastPoint->ToGmpPoint());
    return road->CalculateCrossSection(RCL::ChainageC(0.0));
}

void RoadLayer::WriteXml(IO::XmlStreamWriterC& writer)
{
    if (!m_section.IsNull()) {
        WriteSection(writer, *m_section);
        return;
    }
    writer.StartElement("RoadLayer");
    writer.WriteAttribute("name", GetLayerName().c_str());
    writer.WriteAttribute("jvqJobName", GetJobName().c_str());
    writer.WriteAttribute("projectionType", IsPerpendicular() ? "perpendicular" : "vertical");
    writer.EndElement();
}

std::shared_ptr<ReferenceI> RoadLayer::CreateSection(const Point& point, const Point&, double)
{
    auto section = std::make_shared<RoadLayer>(*this);
    // The copy may bring along a section of this layer, and CalculateCrossSection would return
    // that one instead of cutting at the new point.
    section->m_section = nullptr;
    section->ProjectMeasured(point);
    section->m_section = section->CalculateCrossSection();
    return section;
}

}  // namespace PCC
