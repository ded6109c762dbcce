/*
 * Holds the setout data for work on a road layer and writes the results to the job database. The
 * constructor registers the data objects; the storing methods later read values by id and copy
 * them to a database record through an accessor. Point results and application settings follow the
 * same path: begin a transaction, attach the accessor, set the values present, let the common part
 * store its share, then commit. Failures are reported to the caller as false.
 */
#include "WP_LayerModel.h"

#include "API_Assert.h"
#include "ODM_DbError.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTransaction.h"
#include "WP_ACS_DbLayerHeaderAccessor.h"
#include "WP_ACS_DbLayerPointsAccessor.h"
#include "WP_ConfigContainer.h"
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

namespace WP {

LayerModelC::LayerModelC()
{
    // Each object is handed over by raw pointer and no copy of the pointer is kept here.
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

bool LayerModelC::StorePointResult(const ODM::DbPointResultRefC& result)
{
    // The database for the transaction comes from the result itself, so a null reference has to be
    // turned away before that.
    if (result.IsNull()) {
        return false;
    }
    ODM::DbTransactionC transaction(result.GetDatabase());
    try {
        transaction.Begin();
        ACS::DbLayerPointsAccessorC record;
        // The accessor must be attached before the lambdas below run, because they write through
        // it by reference.
        record.Attach(*result);

        const auto storeNumber = [&](int id, void (ACS::DbLayerPointsAccessorC::*set)(double)) {
            // An invalid value is skipped rather than written as a number, so the setter isn't
            // called and no made-up 0 gets into the record.
            if (const RCL::DoubleC value = GetDouble(id); value.IsValid()) {
                (record.*set)(value.GetDbl());
            }
        };
        const auto storeText = [&](int id, void (ACS::DbLayerPointsAccessorC::*set)(const wchar_t*)) {
            // Empty names are skipped in the same way. The local text keeps the buffer behind
            // c_str() alive during the setter call.
            if (const StringC text = GetStr(id); !text.IsEmpty()) {
                (record.*set)(text.c_str());
            }
        };
        storeNumber(MVI_ActVosPntStlLft, &ACS::DbLayerPointsAccessorC::SetHeightDiffLeftStringline);
        storeNumber(MVI_ActVosPntStlRht, &ACS::DbLayerPointsAccessorC::SetHeightDiffRightStringline);
        storeNumber(MVI_ActVosPntLay, &ACS::DbLayerPointsAccessorC::SetLayerHeightDiff);
        storeText(MVI_NamStlLft, &ACS::DbLayerPointsAccessorC::SetLeftStringlineName);
        storeNumber(MVI_ActHosPntLay, &ACS::DbLayerPointsAccessorC::SetOffsetFromLayer);
        storeNumber(MVI_ActHosPntStlLft, &ACS::DbLayerPointsAccessorC::SetOffsetLeftStringline);
        storeNumber(MVI_ActHosPntStlRht, &ACS::DbLayerPointsAccessorC::SetOffsetRightStringline);
        storeText(MVI_NamStlRht, &ACS::DbLayerPointsAccessorC::SetRightStringlineName);
        storeNumber(MVI_ActSosPnt, &ACS::DbLayerPointsAccessorC::SetSquareOffset);
        storeNumber(MVI_ActRatXsl, &ACS::DbLayerPointsAccessorC::SetXSlopeRatio);

        // The second store runs only if the first succeeds, and Commit is reached only after both.
        if (!VERIFY(StoreCommonPointResult(record)) || !VERIFY(Store2ndDtmPointResult(result))) {
            return false;
        }
        transaction.Commit();
        return true;
    } catch (const ODM::DbErrorC& error) {
        // Database exceptions end here: the transaction handles the error and callers see only
        // false.
        transaction.HandleError(error, 1, "WP::LayerModelC::StorePointResult", __LINE__);
        return false;
    }
}

// Writes the settings of the task to the application's header. Without an application there is no
// database to open a transaction on, so it returns false at once.
bool LayerModelC::StoreApplSettings()
{
    const ODM::DbApplicationRefC application = GetDbApplication();
    if (application.IsNull()) {
        return false;
    }
    ODM::DbTransactionC transaction(application.GetDatabase());
    try {
        transaction.Begin();
        ACS::DbLayerHeaderAccessorC header;
        header.Attach(*application);
        // A task without a name is still stored; just the name is left out.
        if (const StringC task = GetStr(MVI_NamTskLay); !task.IsEmpty()) {
            header.SetLayerTask(task.c_str());
        }
        if (!VERIFY(StoreCommonApplSettings(header))) {
            return false;
        }
        transaction.Commit();
        return true;
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error, 1, "WP::LayerModelC::StoreApplSettings", __LINE__);
        return false;
    }
}

void LayerModelC::StoreSetoutType(ACS::DbHeaderAccessorC& header) const
{
    // These are fixed words written to the header, not texts loaded by token, so they don't change
    // with the language of the user interface.
    header.SetSetoutType(ConfigContainerC::Instance()->IsCheckSetoutActive() ? "Check Layer" : "Stake Layer");
}

}  // namespace WP
