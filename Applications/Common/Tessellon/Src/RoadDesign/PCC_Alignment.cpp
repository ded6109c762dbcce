/*
 * Gives points their chainage and offsets from one stringline of a job. LoadFromRoad has to supply
 * the line first; without it every projection stays undefined. Project measures against the line,
 * Compare stores the result with the cloud, and GetProjection reads it back from there. RunsAlong
 * and RunsBeside use the same measurement on a sample of a cloud to tell whether the line concerns
 * it at all.
 */
#include "PCC_Alignment.h"

#include "API_Assert.h"
#include "IO_XmlStreamWriter.h"
#include "ODM_DbDatabase.h"
#include "PCC_PointCloud.h"
#include "PCC_WendpathLayer.h"
#include "RCL_Loader.h"

#include <algorithm>
#include <cmath>

namespace PCC {

namespace {

using P = ProjectionData;
// Shared by Compare and GetProjection, so that what is read is what was stored. A field added to
// only one of them would be lost or stay undefined.
constexpr std::initializer_list<int> FIELDS = {P::S_Chainage, P::S_OffsetHz, P::S_OffsetVt};

}  // namespace

bool Alignment::LoadFromRoad(ABL::AppSystemInfoC::JobModeT jobMode, Alignment& alignment, unsigned stringlineId)
{
    ODM::DbDatabaseC* job = ABL::AppSystemInfoC::Instance()->GetJobDatabase(jobMode);
    if (job == nullptr) {
        return false;
    }
    RCL::CollectionC<GMP::RefCountPtrC<RCL::LayerC>> layers;
    RCL::LoaderC().LoadLayers(job, "", layers, true);
    GMP::RefCountPtrC<RCL::LayerC> layer;
    for (unsigned i = 0; layers.GetItem(i, layer); ++i) {
        // The first layer that knows the id wins. The alignment is touched only here, so a failed
        // search leaves its former line and job in place.
        if (const auto line = layer->GetStringlineById(stringlineId); !line.IsNull()) {
            alignment.m_line = line;
            alignment.m_eJobMode = jobMode;
            alignment.m_strJob = job->GetJobName();
            alignment.m_strJobPath = job->GetPath();
            return true;
        }
    }
    return false;
}

/// Asks a thousand points from all over the cloud.
bool Alignment::IsNear(const PointCloudI& cloud, double distance) const
{
    constexpr unsigned asked = 1000;
    const unsigned count = cloud.GetPointCount();
    // The added one keeps the step from being zero. 500 points give a step of 1 and all are asked;
    // 2500 give a step of 3 and 834 are asked. It never comes to more than a thousand.
    for (unsigned i = 0; i < count; i += count / asked + 1) {
        // The smaller limit counts: a reach of 5 is kept when 10 is asked for, and a reach of 40
        // is cut to 10. One point near enough settles it; an empty cloud is never near.
        if (!IsUndefined(ProjectWithin(cloud.GetPoint(i), std::min(m_dReach, distance)).Chainage)) {
            return true;
        }
    }
    return false;
}

bool Alignment::RunsAlong(const PointCloudI& cloud) const
{
    return IsNear(cloud, 10.0);
}

bool Alignment::RunsBeside(const PointCloudI& cloud) const
{
    return IsNear(cloud, 25.0);
}

ProjectionData Alignment::Project(const Point& point)
{
    return ProjectWithin(point, m_dReach);
}

ProjectionData Alignment::ProjectWithin(const Point& point, double reach) const
{
    ProjectionData projection;
    if (m_line.IsNull()) {
        return projection;
    }
    const RCL::StringlineC::FootT foot = m_line->FindFoot(point.ToGmpPoint());
    // A foot without a height is judged by its offset alone. Otherwise the straight distance
    // across the line counts: 3 aside and 4 up make 5.
    const double up = foot.m_above.IsValid() ? foot.m_above.GetDbl() : 0.0;
    if (!foot.m_chainage.IsValid() || std::hypot(foot.m_offset.GetDbl(), up) > reach) {
        return projection;
    }
    projection.Chainage = ToScalar(foot.m_chainage.GetDbl());
    projection.OffsetHz = ToScalar(foot.m_offset);
    projection.OffsetVt = ToScalar(foot.m_above);
    return projection;
}

void Alignment::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    if (VERIFY(cloud != nullptr) && VERIFY(cloud->GetPointCount() > 0)) {
        // Appends one value per field, so it has to run once for each point and in their order;
        // GetProjection finds the values by the index of the point.
        AppendScalars(cloud, projection, FIELDS);
    }
}

ProjectionData Alignment::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

void Alignment::WriteXml(IO::XmlStreamWriterC& writer)
{
    writer.StartElement("Alignment");
    writer.WriteAttribute("name", (m_line.IsNull() ? StringC() : m_line->GetName()).c_str());
    writer.WriteAttribute("jvqJobName", m_strJob.c_str());
    writer.EndElement();
}

}  // namespace PCC
