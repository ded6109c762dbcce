#pragma once

#include "FSL_Model.h"
#include "ODM_DbTransformationSet.h"

namespace FSL {

/// northing = scale · northing + northingShift, easting likewise; heights stay.
struct GroundTransformationT {
    double m_dScale;
    double m_dNorthingShift;
    double m_dEastingShift;
};

/// What the model's items make of the ground coordinates.
GroundTransformationT GetGroundTransformation(const FastsoilModelC& model);

/// Writes the base system with this transformation on top into the job, in place of a system of the same name, which
/// may be the base itself. Null, and nothing written, when a transformation that it would change serves another system.
/// Throws ODM::DbErrorC; runs in the caller's transaction.
ODM::DbTransformationSetRefC WriteGroundSystem(ODM::DbDatabaseC* job, const StringC& name,
                                               const FastsoilModelC::BaseSystemT& base,
                                               const GroundTransformationT& transformation);

}  // namespace FSL
