#include "PBR_Records.h"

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
    return results.StoreWith([&](const ODM::DbTechnicalPointRefC& stored) {
        DbOffsetAccessor accessor;
        const auto offsets = ODM::DbPointResultC::Create(stored.GetDatabase(), accessor.GetAccessorName(),
                                                         *results.GetApplication(), *stored);
        accessor.Attach(*offsets);
        accessor.Set(result.m_dX, result.m_dY, result.m_dZ);
        return true;
    });
}

}  // namespace PBR
