/*
 * Holds the setout values of a road stakeout and stores them with the job. The constructor fills
 * the model with the road setout data. Each store method returns false without a database object,
 * else attaches an accessor and writes inside ODM::StoreWhole.
 */
#include "RDT_StakeModel.h"

#include "ODM_DbPointResult.h"
#include "ODM_StoreWhole.h"
#include "WP_ACS_DbHeaderAccessor.h"
#include "WP_ACS_DbPointsAccessor.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadSetoutData.h"

namespace RDT {

// The text is kept as a pointer and not copied, so it must outlive the model, as a string literal
// does.
StakeModelC::StakeModelC(const char* setoutType) : m_szSetoutType(setoutType)
{
    for (auto& data : WP::CreateRoadSetoutData()) {
        // Ownership passes from the smart pointer to the model.
        AddSetoutData(data.release());
    }
}

bool StakeModelC::StorePointResult(const ODM::DbPointResultRefC& result)
{
    if (result.IsNull()) {
        return false;
    }
    return ODM::StoreWhole(result.GetDatabase(), "RDT::StakeModelC::StorePointResult", [&] {
        WP::ACS::DbPointsAccessorC record;
        record.Attach(*result);
        const WP::ObjectWizardModelC* const task = WP::ConfigContainerC::Instance()->GetActiveObjectWizardModel();
        const bool hasSecondLine = task != nullptr && task->IsCalcProjToSecondLine();
        // Stops at the first part that fails. Results for a second line are required only when the
        // task calculates to one.
        return StoreCommonPointResult(record) && Store2ndDtmPointResult(result) &&
               (!hasSecondLine || Store2ndLinePointResult(result));
    });
}

bool StakeModelC::StoreApplSettings()
{
    const ODM::DbApplicationRefC application = GetDbApplication();
    if (application.IsNull()) {
        return false;
    }
    return ODM::StoreWhole(application.GetDatabase(), "RDT::StakeModelC::StoreApplSettings", [&] {
        WP::ACS::DbHeaderAccessorC header;
        header.Attach(*application);
        // Clearing has to come before the settings are written, or it would wipe them.
        header.Clear();
        return StoreCommonApplSettings(header);
    });
}

void StakeModelC::StoreSetoutType(WP::ACS::DbHeaderAccessorC& header) const
{
    header.SetSetoutType(m_szSetoutType);
}

}  // namespace RDT
