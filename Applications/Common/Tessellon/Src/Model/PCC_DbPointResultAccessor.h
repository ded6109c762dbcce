#pragma once

#include "ODM_DbApplication.h"
#include "ODM_DbGenericResultAccessor.h"

namespace PCC {

struct ProjectionData;

/// How far a stored point lies from the reference, in the fields of its result record.
class DbPointResultAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PointResult"; }

    /// Values that are not set are left out. Needs a distance.
    void SetProjection(const ProjectionData& projection);
};

// Both write in the transaction of the caller, who has stored the point in it, and leave errors of the job to him.

/// A result of the point under this container.
void WriteResultRecord(const ODM::DbApplicationRefC& container, const ProjectionData& projection,
                       const ODM::DbTechnicalPointRefC& point);
/// The same under the application's own container, which is made when there is none yet.
void StoreResultRecord(ODM::DbApplicationRefC& container, const ProjectionData& projection,
                       const ODM::DbTechnicalPointRefC& point);

}  // namespace PCC
