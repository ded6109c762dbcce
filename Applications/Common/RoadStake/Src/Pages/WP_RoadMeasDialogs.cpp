#include "WP_RoadMeasDialogs.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_SetoutType.h"

#include <span>

namespace WP {

namespace {

struct PlaceT {
    int m_iId;
    int m_iGroupCounterpart = 0;
};

int Pick(std::span<const PlaceT> places, unsigned short position, int& groupCounterpart)
{
    const bool isThere = position >= 1 && position <= places.size();
    groupCounterpart = isThere ? places[position - 1U].m_iGroupCounterpart : 0;
    return isThere ? places[position - 1U].m_iId : 0;
}

std::span<const PlaceT> GetOffsetPlaces(int setoutType)
{
    using C = OffsetsMeasDialogC;
    static constexpr PlaceT line[] = {{C::OC_PointId},
                                      {C::OC_DefinedChainage, C::OC_PointId},
                                      {C::OC_ApplyOffsets},
                                      {C::OC_Offset},
                                      {C::OC_HeightDifference},
                                      {C::OC_BothSides},
                                      {C::OC_UseAngle},
                                      {C::OC_Angle, C::OC_ApplyOffsets},
                                      {C::OC_ApplySecondLine},
                                      {C::OC_SecondLineOffset},
                                      {C::OC_SecondLineHeightDifference, C::OC_ApplySecondLine}};
    static constexpr PlaceT twoSides[] = {{C::OC_PointId},
                                          {C::OC_DefinedChainage, C::OC_PointId},
                                          {C::OC_ApplyOffsets},
                                          {C::OC_Offset},
                                          {C::OC_HeightDifference},
                                          {C::OC_BothSides, C::OC_ApplyOffsets},
                                          {C::OC_ApplySecondLine},
                                          {C::OC_SecondLineOffset},
                                          {C::OC_SecondLineHeightDifference, C::OC_ApplySecondLine}};
    static constexpr PlaceT manualSlope[] = {{C::OC_PointId},
                                             {C::OC_DefinedChainage, C::OC_PointId},
                                             {C::OC_ApplyOffsets},
                                             {C::OC_Offset},
                                             {C::OC_HeightDifference},
                                             {C::OC_UseAngle},
                                             {C::OC_Angle, C::OC_ApplyOffsets},
                                             {C::OC_ApplySecondLine},
                                             {C::OC_SecondLineOffset},
                                             {C::OC_SecondLineHeightDifference, C::OC_ApplySecondLine}};
    static constexpr PlaceT layer[] = {{C::OC_PointId},      {C::OC_DefinedChainage, C::OC_PointId},
                                       {C::OC_ApplyOffsets}, {C::OC_HeightDifference},
                                       {C::OC_UseOffset},    {C::OC_Offset, C::OC_ApplyOffsets}};
    static constexpr PlaceT checkTwoSides[] = {{C::OC_PointId, C::OC_PointId},
                                               {C::OC_ApplyOffsets},
                                               {C::OC_Offset},
                                               {C::OC_HeightDifference},
                                               {C::OC_BothSides, C::OC_ApplyOffsets},
                                               {C::OC_ApplySecondLine},
                                               {C::OC_SecondLineOffset},
                                               {C::OC_SecondLineHeightDifference, C::OC_ApplySecondLine}};
    static constexpr PlaceT checkManualSlope[] = {{C::OC_PointId, C::OC_PointId},
                                                  {C::OC_ApplyOffsets},
                                                  {C::OC_Offset},
                                                  {C::OC_HeightDifference, C::OC_ApplyOffsets},
                                                  {C::OC_ApplySecondLine},
                                                  {C::OC_SecondLineOffset},
                                                  {C::OC_SecondLineHeightDifference, C::OC_ApplySecondLine}};
    static constexpr PlaceT checkLayer[] = {{C::OC_PointId, C::OC_PointId},
                                            {C::OC_ApplyOffsets},
                                            {C::OC_HeightDifference},
                                            {C::OC_UseOffset},
                                            {C::OC_Offset, C::OC_ApplyOffsets}};
    static constexpr PlaceT checkDtm[] = {
        {C::OC_PointId, C::OC_PointId}, {C::OC_ApplyOffsets}, {C::OC_HeightDifference, C::OC_ApplyOffsets}};
    static constexpr PlaceT other[] = {{C::OC_PointId},
                                       {C::OC_DefinedChainage, C::OC_PointId},
                                       {C::OC_ApplyOffsets},
                                       {C::OC_Offset},
                                       {C::OC_HeightDifference, C::OC_ApplyOffsets},
                                       {C::OC_ApplySecondLine},
                                       {C::OC_SecondLineOffset},
                                       {C::OC_SecondLineHeightDifference, C::OC_ApplySecondLine}};
    switch (setoutType) {
        case SO_StakeStringline:
        case SO_StakeIndividualStringline:
            return line;
        case SO_StakeXSlope:
        case SO_StakeCrown:
            return twoSides;
        case SO_StakeManualSlope:
        case SO_StakeIndividualSlope:
            return manualSlope;
        case SO_StakeLayer:
            return layer;
        case SO_CheckStringline:
        case SO_CheckXSlope:
        case SO_CheckCrown:
        case SO_CheckIndividualStringline:
            return checkTwoSides;
        case SO_CheckManualSlope:
        case SO_CheckIndividualSlope:
            return checkManualSlope;
        case SO_CheckLayer:
            return checkLayer;
        case SO_CheckDtm:
            return checkDtm;
        default:
            return other;
    }
}

}  // namespace

int RoadGeneralMeasDialogC::GetCtrlId(unsigned short position, int& groupCounterpart) const
{
    static constexpr PlaceT stake[] = {
        {GC_PointId},      {GC_TargetHeight}, {GC_DefinedChainage}, {GC_ChainageIncrement, GC_PointId},
        {GC_DesignHeight}, {GC_ManualHeight}, {GC_CatchPointHeight}};
    static constexpr PlaceT check[] = {
        {GC_PointId}, {GC_TargetHeight, GC_PointId}, {GC_DesignHeight}, {GC_ManualHeight}, {GC_CatchPointHeight}};
    const bool isCheck = ConfigContainerC::Instance()->IsCheckSetoutActive();
    return Pick(isCheck ? std::span<const PlaceT>(check) : stake, position, groupCounterpart);
}

int RoadOffsetsMeasDialogC::GetCtrlId(unsigned short position, int& groupCounterpart) const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    if (!VERIFY(configs.GetActiveObjectWizardModel() != nullptr)) {
        return 0;
    }
    return Pick(GetOffsetPlaces(configs.GetActiveSetoutType()), position, groupCounterpart);
}

}  // namespace WP
