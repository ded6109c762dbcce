/*
 * Builds an ellipsoid, a projection and a transformation set as records of the job, links the
 * first two to the set, then makes the set the job's coordinate system.
 */
#pragma once

#include "CVT_Projection.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbJob.h"
#include "ODM_DbProjection.h"
#include "ODM_DbTransformationSet.h"

namespace TST {

/// Gives the job a coordinate system of its own: zone 32 of UTM on GRS80.
inline void SetUtm32(ODM::DbDatabaseC* job, const StringC& name)
{
    const auto ellipsoid = ODM::DbEllipsoidC::Create(job, "GRS80");
    ellipsoid->SetSemiMajorAxis(6378137.0);
    // The flattening itself is passed, about 0.00335281, not its inverse 298.257222101.
    ellipsoid->SetFlattening(1.0 / 298.257222101);
    CVT::ProjectionC utm;
    utm.kind = CVT::ProjectionC::PK_Utm;
    utm.zoneNumber = 32;
    const auto projection = ODM::DbProjectionC::Create(job, "UTM 32");
    projection->SetProjection(utm);
    const auto system = ODM::DbTransformationSetC::Create(job, name);
    system->SetKind(1);
    system->SetEllipsoid(ellipsoid);
    system->SetProjection(projection);
    job->GetJob()->SetCoordinateSystem(system);
}

}  // namespace TST
