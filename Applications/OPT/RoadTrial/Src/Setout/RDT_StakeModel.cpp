#include "RDT_StakeModel.h"

#include "ODM_DbPointResult.h"
#include "ODM_StoreWhole.h"
#include "WP_ACS_DbHeaderAccessor.h"
#include "WP_ACS_DbPointsAccessor.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_Setout2ndDtmData.h"
#include "WP_Setout2ndLineData.h"
#include "WP_SetoutBullseyeData.h"
#include "WP_SetoutCentrelineData.h"
#include "WP_SetoutCoordinateData.h"
#include "WP_SetoutErrorData.h"
#include "WP_SetoutInfoData.h"
#include "WP_SetoutLayerData.h"
#include "WP_SetoutManDtmData.h"
#include "WP_SetoutSlopeData.h"
#include "WP_SetoutStringlineData.h"
#include "WP_SetoutXSlopeData.h"

namespace RDT {

StakeModelC::StakeModelC(const char* setoutType) : m_szSetoutType(setoutType)
{
    using namespace WP;
    AddSetoutData(new SetoutCentrelineDataC);
    AddSetoutData(new SetoutCoordinateDataC);
    AddSetoutData(new SetoutStringlineDataC);
    AddSetoutData(new SetoutLayerDataC);
    AddSetoutData(new SetoutXSlopeDataC);
    AddSetoutData(new SetoutSlopeDataC);
    AddSetoutData(new SetoutBullseyeDataC);
    AddSetoutData(new SetoutErrorDataC);
    AddSetoutData(new Setout2ndDtmDataC);
    AddSetoutData(new SetoutManDtmDataC);
    AddSetoutData(new Setout2ndLineDataC);
    AddSetoutData(new SetoutInfoDataC);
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
        header.Clear();
        return StoreCommonApplSettings(header);
    });
}

void StakeModelC::StoreSetoutType(WP::ACS::DbHeaderAccessorC& header) const
{
    header.SetSetoutType(m_szSetoutType);
}

}  // namespace RDT
