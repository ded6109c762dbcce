/*
 * Gives the horizontal working corridor as a grid distance, converted from the ground distance in
 * the settings; the 10000 used without settings or with an empty item is returned unscaled.
 */
#include "WP_WorkingCorridor.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"
#include "WP_ScaleFactor.h"

namespace WP {

RCL::DoubleC GetHzWorkingCorridor()
{
    double corridor = 10000.0;
    const RoadConfigModelC* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (settings == nullptr || settings->IsItemEmpty(RoadConfigModelC::MI_dWorkingCorridor)) {
        return corridor;
    }
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_dWorkingCorridor, corridor));
    return GroundDistToGrid(corridor);
}

}  // namespace WP
