/*
 * Holds one design layer of a road or tunnel job and compares points with it. LoadLayer and
 * SetConfig go through the business object and then PrepareCheck, which asks the derived class for
 * its settings and builds a new design check. Project and ProjectAll send points through that
 * check and ToProjection, while Compare and GetProjection write and read results as scalars of a
 * point cloud. A layer has to be loaded before points are compared. Free functions list the layers
 * of a job and write sections as polylines.
 */
#include "PCC_WendpathLayer.h"

#include "API_Assert.h"
#include "GSV_CoordPnt.h"
#include "GSV_SampleCurve.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbSelectedLayerAccessor.h"
#include "PCC_Parallel.h"
#include "PCC_PointCloud.h"
#include "PCC_Polyline3D.h"
#include "RCL_Loader.h"
#include "WP_DesignBusiness.h"

namespace PCC {

namespace {

using P = ProjectionData;
/// One job may hold both.
bool IsTunnel(const RCL::LayerC& layer)
{
    // Only the first stringline decides, so a layer that gives none counts as a road.
    const auto first = layer.GetStringline(0);
    return !first.IsNull() && !first->GetProfile().IsNull();
}

// Compare writes and GetProjection reads with this same list, so a change to it has to suit both.
constexpr std::initializer_list<int> FIELDS = {P::S_Distance, P::S_ProjectionX, P::S_ProjectionY, P::S_ProjectionZ,
                                               P::S_Chainage, P::S_OffsetHz,    P::S_OffsetVt};

}  // namespace

void LoadLayerList(ABL::AppSystemInfoC::JobModeT jobMode, std::vector<RoadLayerInfo>& list)
{
    ODM::DbDatabaseC* job = ABL::AppSystemInfoC::Instance()->GetJobDatabase(jobMode);
    if (job == nullptr) {
        return;
    }
    RCL::CollectionC<GMP::RefCountPtrC<RCL::LayerC>> layers;
    RCL::LoaderC().LoadLayers(job, "", layers, true);
    GMP::RefCountPtrC<RCL::LayerC> layer;
    for (unsigned i = 0; layers.GetItem(i, layer); ++i) {
        // Keeps tunnels in tunnel mode and the rest in other modes: for a tunnel in a road job,
        // true differs from false and the layer is skipped.
        if (IsTunnel(*layer) != (jobMode == ABL::AppSystemInfoC::JM_TunnelJob)) {
            continue;
        }
        RoadLayerInfo info;
        info.layerId = layer->GetUniqueId();
        info.layerName = layer->GetName();
        info.elementCount = layer->GetStringlineCount();
        if (const auto centreline = layer->GetCentreline(); !centreline.IsNull()) {
            info.centrelineName = centreline->GetName();
            info.centrelineId = centreline->GetUniqueId();
        }
        list.push_back(info);
    }
}

bool LoadSelectedLayer(StringC& name, unsigned& uniqueId, ABL::AppSystemInfoC::JobModeT jobMode)
{
    ODM::DbDatabaseC* job = ABL::AppSystemInfoC::Instance()->GetJobDatabase(jobMode);
    if (job == nullptr) {
        return false;
    }
    const ODM::DbSelectedLayerAccessorC selected(job);
    // No chosen name is an ordinary false, but a name without an id is reported.
    return selected.LoadSelectedLayerName(name) && VERIFY(selected.LoadSelectedLayerId(uniqueId));
}

void WriteSection(IO::XmlStreamWriterC& writer, const GMP::PolycurveC& section)
{
    std::vector<Point> vertices;
    for (const GSV::CoordPntC& point : GSV::SampleCurve(section)) {
        vertices.push_back(Point::FromSensorPoint(point));
    }
    Polyline3D(std::move(vertices)).WriteXml(writer);
}

double ToScalar(const RCL::DoubleC& value)
{
    return value.IsValid() ? value.GetDbl() : NOT_SET;
}

WendpathLayer::WendpathLayer(ABL::AppSystemInfoC::JobModeT jobMode, int business)
    : m_eJobMode(jobMode), m_pBusiness(std::dynamic_pointer_cast<WP::DesignBusinessC>(ABL::CreateBusiness(business)))
{
}

bool WendpathLayer::SetConfig(const WP::RoadBusinessConfig& config)
{
    // A refused configuration leaves the present check in use.
    if (!VERIFY(m_pBusiness != nullptr) || !m_pBusiness->SetConfig(config)) {
        return false;
    }
    PrepareCheck();
    return true;
}

WP::RoadBusinessConfig WendpathLayer::GetConfig() const
{
    return m_pBusiness == nullptr ? WP::RoadBusinessConfig() : m_pBusiness->GetConfig();
}

bool WendpathLayer::LoadLayer(unsigned layerId)
{
    m_layer = VERIFY(m_pBusiness != nullptr) ? m_pBusiness->LoadLayer(layerId, m_eJobMode) : nullptr;
    m_strJob = ABL::AppSystemInfoC::Instance()->GetJobName(m_eJobMode);
    // Without a layer the check becomes null too, so nothing is compared with the one loaded
    // before.
    PrepareCheck();
    return !m_layer.IsNull();
}

void WendpathLayer::PrepareCheck()
{
    // Called even without a layer, since TunnelLayer drops its cached profile there.
    const RCL::DesignCheckSettingsT settings = OnDesignChanged();
    // A new object replaces the check instead of changing it, because sections made earlier share
    // the old one.
    m_pCheck = m_layer.IsNull() ? nullptr : std::make_shared<RCL::DesignCheckC>(*m_layer, settings);
}

ProjectionData WendpathLayer::ToProjection(const RCL::DesignCheckResultT& result)
{
    ProjectionData projection;
    projection.Chainage = ToScalar(result.m_chainage.GetDbl());
    projection.OffsetHz = ToScalar(result.m_offset);
    projection.OffsetVt = ToScalar(result.m_aboveCentreline);
    // Distance and projected point go together; a point may have chainage and offsets without
    // them.
    if (result.m_deviation.IsValid()) {
        projection.Distance = result.m_deviation.GetDbl();
        projection.SetProjectedPoint(Point::FromGmpPoint(result.m_designPoint));
    }
    return projection;
}

RCL::DesignCheckResultT WendpathLayer::Check(const Point& point) const
{
    return VERIFY(m_pCheck != nullptr) ? m_pCheck->Check(point.ToGmpPoint()) : RCL::DesignCheckResultT();
}

ProjectionData WendpathLayer::Project(const Point& point)
{
    return ToProjection(Check(point));
}

std::vector<ProjectionData> WendpathLayer::ProjectAll(const std::vector<Point>& points)
{
    // Sized beforehand so that the parts can write without locks, each index to its own slot.
    // Without a check the caller still gets one entry per point.
    std::vector<ProjectionData> projections(points.size());
    if (VERIFY(m_pCheck != nullptr)) {
        ForParts(points.size(), [&](std::size_t begin, std::size_t end) {
            for (std::size_t i = begin; i < end; ++i) {
                projections[i] = ToProjection(m_pCheck->Check(points[i].ToGmpPoint()));
            }
        });
    }
    return projections;
}

void WendpathLayer::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    if (VERIFY(cloud != nullptr) && VERIFY(cloud->GetPointCount() > 0)) {
        AppendScalars(cloud, projection, FIELDS);
    }
}

ProjectionData WendpathLayer::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

}  // namespace PCC
