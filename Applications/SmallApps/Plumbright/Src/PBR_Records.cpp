#include "PBR_Records.h"

#include "GMAT_DateTime.h"
#include "ODM_DbError.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTransaction.h"
#include "TBL_MeasResults.h"

namespace PBR {

void DbReferenceAccessor::Set(const StringC& id, const CoordinatesT& reference)
{
    SetValue("RefName", id);
    SetValue("RefX", reference.x);
    SetValue("RefY", reference.y);
    SetValue("RefZ", reference.z);
}

void DbOffsetAccessor::Set(double dX, double dY, double dZ)
{
    SetValue("OffsetX", dX);
    SetValue("OffsetY", dY);
    SetValue("OffsetZ", dZ);
}

void StoreReference(const ODM::DbApplicationRefC& application, const StringC& id, const SDI::PositionC& position)
{
    ODM::DbTransactionC transaction;
    try {
        transaction.Begin();
        DbReferenceAccessor accessor;
        accessor.Attach(*application);
        accessor.Set(id, ConvertPosition(position));
        transaction.Commit();
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error);
    }
}

bool StorePoint(TBL::MeasResultsC& results, const PrismCalcResult& result)
{
    results.SetTime(GMAT::Now());
    if (!results.Check()) {
        return false;
    }
    try {
        if (!results.GetApplication().IsNull()) {
            DbOffsetAccessor accessor;
            const auto offsets =
                ODM::DbPointResultC::Create(results.GetStoredPoint().GetDatabase(), accessor.GetAccessorName(),
                                            *results.GetApplication(), *results.GetStoredPoint());
            accessor.Attach(*offsets);
            accessor.Set(result.m_dX, result.m_dY, result.m_dZ);
        }
    } catch (const ODM::DbErrorC& error) {
        results.Abort();
        ODM::DbTransactionC().HandleError(error);
        return false;
    }
    // No mean of all that have this id, as Finish would make: the line moves, and the reference point may have it, too.
    return results.Complete();
}

}  // namespace PBR
