/*
 * Stores a checked point within an explicit database transaction. The record is attached to the
 * result, gets the tunnel values and then the common ones, and Commit is reached only if the
 * common part was stored.
 */
#include "WPT_CheckModel.h"

#include "API_Assert.h"
#include "ODM_DbError.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTransaction.h"
#include "WPT_PointsAccessor.h"
#include "WPT_TunnelData.h"
#include "WPT_TunnelObjectWizardModel.h"
#include "WP_ACS_DbHeaderAccessor.h"
#include "WP_ConfigContainer.h"

namespace WPT {

CheckModelC::CheckModelC()
{
    AddSetoutData(new CheckDataC);
}

bool CheckModelC::StorePointResult(const ODM::DbPointResultRefC& result)
{
    const auto* wizard =
        dynamic_cast<TunnelObjectWizardModelC*>(WP::ConfigContainerC::Instance()->GetActiveObjectWizardModel());
    // Tested before the transaction is built, since that already needs the result's database.
    if (!VERIFY(wizard != nullptr) || result.IsNull()) {
        return false;
    }
    ODM::DbTransactionC transaction(result.GetDatabase());
    try {
        transaction.Begin();
        PointsAccessorC record;
        record.Attach(*result);
        if (wizard->GetApplyReflectorRadius()) {
            record.SetReflectorRad(wizard->GetReflectorRadius().GetDbl());
        }
        StoreTunnelPointResult(record);
        // Leaves before Commit, so true is returned only after a commit.
        if (!VERIFY(StoreCommonPointResult(record))) {
            return false;
        }
        transaction.Commit();
        return true;
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error, 1, "WPT::CheckModelC::StorePointResult", __LINE__);
        return false;
    }
}

void CheckModelC::StoreSetoutType(WP::ACS::DbHeaderAccessorC& header) const
{
    header.SetSetoutType("Check Profile");
}

}  // namespace WPT
