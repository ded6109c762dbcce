#pragma once

#include "ODM_DbApplication.h"
#include "ODM_DbGenericResultAccessor.h"
#include "PBR_Deviation.h"

namespace TBL {
class MeasResultsC;
}

namespace PBR {

/// The reference point of the measurements that belong to one application record.
class DbReferenceAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PBR_Reference"; }
    void Set(const StringC& id, const CoordinatesT& reference);
    bool Has(const StringC& id, const CoordinatesT& reference) const;
};

/// How far off the reference point a stored point lies.
class DbOffsetAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PBR_Measure"; }
    void Set(double dX, double dY, double dZ);
};

// A job that fails is told.

/// The record for what is plumbed from this point, made when the job has none. Null when the job fails.
ODM::DbApplicationRefC GetReferenceRecord(const StringC& id, const SDI::PositionC& position);
/// The measured point with its offsets, or nothing.
bool StorePoint(TBL::MeasResultsC& results, const PrismCalcResult& result);

}  // namespace PBR
