/*
 * Creates the blocks of setout data that a road model is made of and hands them to the caller, who
 * owns them. The order of the type list is the order of the vector and so the order of lookup.
 */
#include "WP_RoadSetoutData.h"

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

namespace {

// The fold over the comma operator runs from left to right, so the first type given becomes
// element 0.
template <class... BlocksT>
std::vector<std::unique_ptr<SetoutDataI>> Create()
{
    std::vector<std::unique_ptr<SetoutDataI>> data;
    (data.push_back(std::make_unique<BlocksT>()), ...);
    return data;
}

}  // namespace

std::vector<std::unique_ptr<SetoutDataI>> CreateRoadSetoutData()
{
    // Of several blocks with the same item the first one answers.
    return Create<SetoutCentrelineDataC, SetoutCoordinateDataC, SetoutStringlineDataC, SetoutLayerDataC,
                  SetoutXSlopeDataC, SetoutSlopeDataC, SetoutBullseyeDataC, SetoutErrorDataC, Setout2ndDtmDataC,
                  SetoutManDtmDataC, Setout2ndLineDataC, SetoutInfoDataC>();
}

}  // namespace WP
