#include "WP_ScaleFactor.h"

#include "API_Assert.h"
#include "ODM_DbApplication.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_RoadConfigModel.h"

namespace WP {

RCL::DoubleC GetRoadScaleFactor()
{
    const ConfigI* config = ConfigContainerC::Instance()->GetActiveConfig();
    if (VERIFY(config != nullptr) && config->GetApplicationId() != ODM::DbApplicationC::AT_Wendpath) {
        return 1.0;
    }
    const auto* settings = dynamic_cast<const RoadConfigModelC*>(ModelManagerC::Instance()->GetModel(MODEL_RoadConfig));
    if (settings == nullptr) {
        return 1.0;
    }
    bool apply = false;
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_bApplyScaleFactor, apply));
    double factor = 1.0;
    if (apply) {
        VERIFY(settings->GetItemVal(RoadConfigModelC::MI_dScaleFactor, factor));
    }
    return factor;
}

RCL::DoubleC GridDistToGround(const RCL::DoubleC& distance)
{
    return distance * GetRoadScaleFactor();
}

RCL::DoubleC GroundDistToGrid(const RCL::DoubleC& distance)
{
    return distance / GetRoadScaleFactor();
}

// With a factor of 1 the chainage comes back unchanged, to the last bit.
RCL::DoubleC GridChainToGround(const RCL::DoubleC& chainage, const RCL::DoubleC& referenceChainage)
{
    const RCL::DoubleC factor = GetRoadScaleFactor();
    return factor == 1.0 || !referenceChainage.IsValid() ? chainage
                                                         : referenceChainage + (chainage - referenceChainage) * factor;
}

RCL::DoubleC GroundChainToGrid(const RCL::DoubleC& chainage, const RCL::DoubleC& referenceChainage)
{
    const RCL::DoubleC factor = GetRoadScaleFactor();
    return factor == 1.0 || !referenceChainage.IsValid() ? chainage
                                                         : referenceChainage + (chainage - referenceChainage) / factor;
}

}  // namespace WP
