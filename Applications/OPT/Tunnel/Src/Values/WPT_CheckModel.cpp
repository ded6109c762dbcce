/*
 * Stores a point checked against the tunnel profile: the record is attached to the result, then
 * filled with the tunnel values and after them the common ones, all inside one ODM::StoreWhole
 * call.
 */
#include "WPT_CheckModel.h"

#include "API_Assert.h"
#include "ODM_DbPointResult.h"
#include "ODM_StoreWhole.h"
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
    // A null result is turned away here because the lines below take both the database and the
    // record from it.
    if (!VERIFY(wizard != nullptr) || result.IsNull()) {
        return false;
    }
    return ODM::StoreWhole(result.GetDatabase(), "WPT::CheckModelC::StorePointResult", [&] {
        PointsAccessorC record;
        record.Attach(*result);
        // The radius is written only when the wizard applies one; otherwise the record's field is
        // not touched here.
        if (wizard->GetApplyReflectorRadius()) {
            record.SetReflectorRad(wizard->GetReflectorRadius().GetDbl());
        }
        StoreTunnelPointResult(record);
        return VERIFY(StoreCommonPointResult(record));
    });
}

void CheckModelC::StoreSetoutType(WP::ACS::DbHeaderAccessorC& header) const
{
    header.SetSetoutType("Check Profile");
}

}  // namespace WPT
