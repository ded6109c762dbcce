/*
 * Tells the general and the offsets page which control stands at a position, and which control
 * heads the group that ends there. Both pages go through a table in display order, from which Pick
 * reads the id; 0 means that nothing stands there. The table follows the setout that is active in
 * ConfigContainerC at the time of the call, so the same position can give another control once the
 * setout changes.
 */
#include "WP_RoadMeasDialogs.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_SetoutType.h"

#include <initializer_list>
#include <span>
#include <vector>

namespace WP {

namespace {

// The counterpart is filled in only for the last control of a group, where it names the group's
// first control. It stays 0 everywhere else.
struct PlaceT {
    int m_iId;
    int m_iGroupCounterpart = 0;
};

int Pick(std::span<const PlaceT> places, unsigned short position, int& groupCounterpart)
{
    // Positions count from 1. With 8 places, position 8 reads places[7], while 0 and 9 give 0 for
    // both the id and the counterpart.
    const bool isThere = position >= 1 && position <= places.size();
    groupCounterpart = isThere ? places[position - 1U].m_iGroupCounterpart : 0;
    return isThere ? places[position - 1U].m_iId : 0;
}

/// Groups of controls one below the other. The last control of each closes its group.
std::vector<PlaceT> Join(std::initializer_list<std::vector<int>> groups)
{
    std::vector<PlaceT> places;
    for (const std::vector<int>& group : groups) {
        for (const int id : group) {
            places.push_back({id});
        }
        // front() and back() need a group with at least one control. A group of one, such as the
        // point id in a check, becomes its own counterpart.
        places.back().m_iGroupCounterpart = group.front();
    }
    return places;
}

std::vector<PlaceT> GetOffsetPlaces(int setoutType)
{
    using C = OffsetsMeasDialogC;
    const std::vector<int> stake = {C::OC_PointId, C::OC_DefinedChainage};
    const std::vector<int> check = {C::OC_PointId};
    const std::vector<int> offsets = {C::OC_ApplyOffsets, C::OC_Offset, C::OC_HeightDifference};
    const std::vector<int> twoSides = {C::OC_ApplyOffsets, C::OC_Offset, C::OC_HeightDifference, C::OC_BothSides};
    const std::vector<int> layer = {C::OC_ApplyOffsets, C::OC_HeightDifference, C::OC_UseOffset, C::OC_Offset};
    const std::vector<int> secondLine = {C::OC_ApplySecondLine, C::OC_SecondLineOffset,
                                         C::OC_SecondLineHeightDifference};
    switch (setoutType) {
        case SO_StakeStringline:
        case SO_StakeIndividualStringline:
            return Join({stake,
                         {C::OC_ApplyOffsets, C::OC_Offset, C::OC_HeightDifference, C::OC_BothSides, C::OC_UseAngle,
                          C::OC_Angle},
                         secondLine});
        case SO_StakeXSlope:
        case SO_StakeCrown:
            return Join({stake, twoSides, secondLine});
        case SO_StakeManualSlope:
        case SO_StakeIndividualSlope:
            return Join({stake,
                         {C::OC_ApplyOffsets, C::OC_Offset, C::OC_HeightDifference, C::OC_UseAngle, C::OC_Angle},
                         secondLine});
        case SO_StakeLayer:
            return Join({stake, layer});
        case SO_CheckStringline:
        case SO_CheckXSlope:
        case SO_CheckCrown:
        case SO_CheckIndividualStringline:
            return Join({check, twoSides, secondLine});
        case SO_CheckManualSlope:
        case SO_CheckIndividualSlope:
            return Join({check, offsets, secondLine});
        case SO_CheckLayer:
            return Join({check, layer});
        case SO_CheckDtm:
            return Join({check, {C::OC_ApplyOffsets, C::OC_HeightDifference}});
        default:
            return Join({stake, offsets, secondLine});
    }
}

}  // namespace

int RoadGeneralMeasDialogC::GetCtrlId(unsigned short position, int& groupCounterpart) const
{
    // Position 5 gives the chainage increment and closes the group that the point id opens. The
    // three heights behind it belong to no group.
    static constexpr PlaceT stake[] = {{GC_PointId},
                                       {GC_PointCode},
                                       {GC_TargetHeight},
                                       {GC_DefinedChainage},
                                       {GC_ChainageIncrement, GC_PointId},
                                       {GC_DesignHeight},
                                       {GC_ManualHeight},
                                       {GC_CatchPointHeight}};
    // A check has no defined chainage and no increment, so its group closes at the target height
    // and the design height moves up from position 6 to 4.
    static constexpr PlaceT check[] = {{GC_PointId},      {GC_PointCode},    {GC_TargetHeight, GC_PointId},
                                       {GC_DesignHeight}, {GC_ManualHeight}, {GC_CatchPointHeight}};
    const bool isCheck = ConfigContainerC::Instance()->IsCheckSetoutActive();
    return Pick(isCheck ? std::span<const PlaceT>(check) : stake, position, groupCounterpart);
}

int RoadOffsetsMeasDialogC::GetCtrlId(unsigned short position, int& groupCounterpart) const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    if (!VERIFY(configs.GetActiveObjectWizardModel() != nullptr)) {
        return 0;
    }
    // The vector is built for each call and lives until the end of this statement, so the span
    // that Pick receives stays valid while it reads. Pick must not keep it.
    return Pick(GetOffsetPlaces(configs.GetActiveSetoutType()), position, groupCounterpart);
}

}  // namespace WP
