/*
 * Gives the sample jobs their common ground: known points with codes, and a coordinate system of
 * the same definition in each job. A point is stored in two steps, a name and then a place under
 * it, to which a code can be tied. The grid is built from its parts upwards, ellipsoid and
 * projection before the system that refers to both, and is then set as the job's own.
 */
#include "VLR_SampleSite.h"

#include "CVT_Projection.h"
#include "GMAT_Constants.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbJob.h"
#include "ODM_DbProjection.h"
#include "ODM_DbTransformationSet.h"
#include "SDI_Position.h"

namespace VLR {

ODM::DbCodeDescriptorRefC GetCode(ODM::DbDatabaseC* job, const StringC& name)
{
    return ODM::DbCodeDescriptorC::FindOrCreate(job, name, ODM::DbCodeDescriptorC::CK_Point, false);
}

void AddPoints(ODM::DbDatabaseC* job, std::span<const SitePointT> points)
{
    for (const SitePointT& point : points) {
        SDI::PositionC position;
        // Takes north before east, the other way round than SitePointT.
        position.SetCoordinates({point.m_dNorth, point.m_dEast, point.m_dHeight});
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        position.SetCoordinateClass(SDI::PositionC::CC_Control);
        const auto id = ODM::DbAbstractPointC::Create(job, StringC(point.m_szId));
        const auto stored = ODM::DbTechnicalPointC::Create(job, id, position);
        if (point.m_szCode != nullptr) {
            ODM::DbCodeInstanceC::Create(GetCode(job, StringC(point.m_szCode)), stored);
        }
    }
}

void AddSiteGrid(ODM::DbDatabaseC* job)
{
    const auto ellipsoid = ODM::DbEllipsoidC::Create(job, L"WGS84");
    ellipsoid->SetSemiMajorAxis(6378137.0);
    ellipsoid->SetFlattening(1.0 / 298.257223563);

    CVT::ProjectionC grid;
    grid.name = L"Site grid";
    grid.kind = CVT::ProjectionC::PK_TransverseMercator;
    grid.falseE = 1000.0;
    grid.falseN = 1000.0;
    // In radians. The place at 9.5 degrees of longitude and 47.4 degrees of latitude gets east
    // 1000 and north 1000, close to the sample points.
    grid.lambda0 = 9.5 * GMAT::PI / 180.0;
    grid.phi0 = 47.4 * GMAT::PI / 180.0;
    const auto projection = ODM::DbProjectionC::Create(job, grid.name);
    projection->SetProjection(grid);

    const auto system = ODM::DbTransformationSetC::Create(job, L"Site grid");
    system->SetKind(1);
    system->SetEllipsoid(ellipsoid);
    system->SetProjection(projection);
    job->GetJob()->SetCoordinateSystem(system);
}

}  // namespace VLR
