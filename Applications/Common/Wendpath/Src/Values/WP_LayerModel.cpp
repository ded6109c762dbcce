/*
 * Builds the setout model for layers out of the road blocks and writes its values to the database,
 * per measured point and per application header. Values are looked up by item id in the blocks and
 * handed to an accessor attached to the result or the application. Fields of the layer are written
 * first, then those shared through SetoutModelC, inside one StoreWhole() call per record.
 */
#include "WP_LayerModel.h"

#include "API_Assert.h"
#include "ODM_DbPointResult.h"
#include "ODM_StoreWhole.h"
#include "WP_ACS_DbLayerHeaderAccessor.h"
#include "WP_ACS_DbLayerPointsAccessor.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadSetoutData.h"

namespace WP {

LayerModelC::LayerModelC()
{
    for (auto& data : CreateRoadSetoutData()) {
        // Ownership goes over to AddSetoutData(), and the order of these calls decides which block
        // is asked first for an item.
        AddSetoutData(data.release());
    }
}

bool LayerModelC::StorePointResult(const ODM::DbPointResultRefC& result)
{
    if (result.IsNull()) {
        return false;
    }
    return ODM::StoreWhole(result.GetDatabase(), "WP::LayerModelC::StorePointResult", [&] {
        using RecordT = ACS::DbLayerPointsAccessorC;
        RecordT record;
        record.Attach(*result);

        // Skips an undefined number, so that a field without a value is not written at all.
        const auto storeNumber = [&](int id, void (RecordT::*set)(double)) {
            if (const RCL::DoubleC value = GetDouble(id); value.IsValid()) {
                (record.*set)(value.GetDbl());
            }
        };
        const auto storeText = [&](int id, void (RecordT::*set)(const wchar_t*)) {
            if (const StringC text = GetStr(id); !text.IsEmpty()) {
                (record.*set)(text.c_str());
            }
        };
        storeNumber(MVI_ActVosPntStlLft, &RecordT::SetHeightDiffLeftStringline);
        storeNumber(MVI_ActVosPntStlRht, &RecordT::SetHeightDiffRightStringline);
        storeNumber(MVI_ActVosPntLay, &RecordT::SetLayerHeightDiff);
        storeText(MVI_NamStlLft, &RecordT::SetLeftStringlineName);
        storeNumber(MVI_ActHosPntLay, &RecordT::SetOffsetFromLayer);
        storeNumber(MVI_ActHosPntStlLft, &RecordT::SetOffsetLeftStringline);
        storeNumber(MVI_ActHosPntStlRht, &RecordT::SetOffsetRightStringline);
        storeText(MVI_NamStlRht, &RecordT::SetRightStringlineName);
        storeNumber(MVI_ActSosPnt, &RecordT::SetSquareOffset);
        storeNumber(MVI_ActRatXsl, &RecordT::SetXSlopeRatio);

        // If the common part fails, the second DTM is not tried. Without a second DTM that step
        // succeeds and writes nothing.
        return VERIFY(StoreCommonPointResult(record)) && VERIFY(Store2ndDtmPointResult(result));
    });
}

bool LayerModelC::StoreApplSettings()
{
    const ODM::DbApplicationRefC application = GetDbApplication();
    if (application.IsNull()) {
        return false;
    }
    return ODM::StoreWhole(application.GetDatabase(), "WP::LayerModelC::StoreApplSettings", [&] {
        ACS::DbLayerHeaderAccessorC header;
        header.Attach(*application);
        // Has to come before the setters: they skip empty names, so a name from an earlier store
        // would otherwise remain.
        header.Clear();
        if (const StringC task = GetStr(MVI_NamTskLay); !task.IsEmpty()) {
            header.SetLayerTask(task.c_str());
        }
        return VERIFY(StoreCommonApplSettings(header));
    });
}

void LayerModelC::StoreSetoutType(ACS::DbHeaderAccessorC& header) const
{
    header.SetSetoutType(ConfigContainerC::Instance()->IsCheckSetoutActive() ? "Check Layer" : "Stake Layer");
}

}  // namespace WP
