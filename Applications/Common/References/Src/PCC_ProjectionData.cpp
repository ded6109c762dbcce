/*
 * Moves projection results to and from the scalar fields of a point cloud. Both directions go
 * through one table, so a value is read back from the field it was written to.
 */
#include "PCC_ProjectionData.h"

#include "API_Assert.h"
#include "PCC_PointCloud.h"

namespace PCC {

namespace {

// The position in this table is the number of the scalar field. Reordering it would give stored
// clouds and the FIELDS lists another meaning.
constexpr double ProjectionData::*VALUES[] = {
    &ProjectionData::Distance,    &ProjectionData::ProjectionX,   &ProjectionData::ProjectionY,
    &ProjectionData::ProjectionZ, &ProjectionData::DistAlongLine, &ProjectionData::DistA,
    &ProjectionData::DistB,       &ProjectionData::DistC,         &ProjectionData::Chainage,
    &ProjectionData::OffsetHz,    &ProjectionData::OffsetVt,
};

}  // namespace

void ProjectionData::SetProjectedPoint(const Point& point)
{
    ProjectionX = point.x;
    ProjectionY = point.y;
    ProjectionZ = point.z;
}

void AppendScalars(PointCloudI* cloud, const ProjectionData& projection, std::initializer_list<int> fields)
{
    const auto index = static_cast<unsigned>(projection.GetPointIdx());  // -1 becomes the largest number
    // That largest number fails the count check, so a projection without a point index writes
    // nothing.
    if (!VERIFY(cloud != nullptr) || !VERIFY(cloud->GetPointCount() > index)) {
        return;
    }
    for (const int field : fields) {
        cloud->AddScalar(index, {field, projection.*VALUES[field]});
    }
}

ProjectionData ReadScalars(const PointCloudI& cloud, unsigned pointIndex, std::initializer_list<int> fields)
{
    ProjectionData projection;
    for (const int field : fields) {
        // Values not listed keep what a new projection starts with.
        projection.*VALUES[field] = cloud.GetScalar(field, pointIndex);
    }
    return projection;
}

}  // namespace PCC
