/*
 * Builds the pit of the terrain job from vertices and triangles and stores it as a feature, with
 * the floor's corners as known points.
 */
#include "VLR_SampleTerrain.h"

#include "ODM_DbDatabase.h"
#include "ODM_DbFeature.h"
#include "ODM_DbJob.h"
#include "VLR_SampleSite.h"

#include <vector>

namespace VLR {
namespace {

// To stake the pit out.
constexpr SitePointT corners[] = {
    {"E1", 1080.0, 1000.0, 97.0, nullptr},
    {"E2", 1100.0, 1000.0, 97.0, nullptr},
    {"E3", 1100.0, 1012.0, 97.0, nullptr},
    {"E4", 1080.0, 1012.0, 97.0, nullptr},
};

}  // namespace

GMP::TerrainModelC MakeExcavation()
{
    constexpr double slopeWidth = 3.0, rim = 99.0;
    std::vector<double> coordinates;
    for (const SitePointT& corner : corners) {
        coordinates.insert(coordinates.end(), {corner.m_dEast, corner.m_dNorth, corner.m_dHeight});
    }
    for (const SitePointT& corner : corners) {
        // The middle of the floor, east 1090 and north 1006, tells which way is outwards: E1 at
        // 1080, 1000 gets the rim point 1077, 997, 99. Both numbers depend on the corners.
        const double east = corner.m_dEast < 1090.0 ? -slopeWidth : slopeWidth;
        const double north = corner.m_dNorth < 1006.0 ? -slopeWidth : slopeWidth;
        coordinates.insert(coordinates.end(), {corner.m_dEast + east, corner.m_dNorth + north, rim});
    }
    std::vector<unsigned> triangles = {0, 1, 2, 0, 2, 3};
    for (unsigned i = 0; i < 4; ++i) {
        const unsigned next = (i + 1) % 4;
        // Vertices 0 to 3 are the floor, 4 to 7 the rim beside them. The last side closes the ring
        // with 3, 7, 4 and 3, 4, 0, wound the same way as the floor.
        triangles.insert(triangles.end(), {i, i + 4, next + 4, i, next + 4, next});
    }
    return {coordinates, triangles};
}

void FillTerrain(ODM::DbDatabaseC* job)
{
    job->GetJob()->SetComment(L"A pit that is to be dug beside the sample site");
    AddSiteGrid(job);
    AddPoints(job, corners);
    ODM::DbFeatureC::Create(job, L"Excavation", MakeExcavation().Clone());
}

}  // namespace VLR
