#pragma once

namespace WP {

/// What is staked or checked.
enum SetoutTypeT : int {
    SO_StakeStringline = 1,
    SO_StakeSlope = 2,
    SO_StakeXSlope = 3,
    SO_StakeManualSlope = 4,
    SO_StakeCrown = 5,
    SO_StakeLayer = 6,
    SO_StakeIndividualStringline = 7,
    SO_StakeIndividualSlope = 8,
    SO_CheckStringline = 501,
    SO_CheckSlope = 502,
    SO_CheckXSlope = 503,
    SO_CheckManualSlope = 504,
    SO_CheckCrown = 505,
    SO_CheckLayer = 506,
    SO_CheckDtm = 507,
    SO_CheckIndividualStringline = 508,
    SO_CheckIndividualSlope = 509,
    SO_CheckProfile = 551,
};

// Of other applications, too.
constexpr bool IsStakeType(int setoutType)
{
    return setoutType >= 1 && setoutType <= 50;
}
constexpr bool IsCheckType(int setoutType)
{
    return setoutType >= 501 && setoutType <= 1000;
}

/// Lines and slopes that the user has chosen himself: no layer is cut.
constexpr bool IsIndividualType(int setoutType)
{
    return setoutType == SO_StakeIndividualStringline || setoutType == SO_StakeIndividualSlope ||
           setoutType == SO_CheckIndividualStringline || setoutType == SO_CheckIndividualSlope;
}

/// Offsets can run at an angle of the user's own to the line.
constexpr bool HasOffsetAngle(int setoutType)
{
    return setoutType == SO_StakeStringline || setoutType == SO_StakeIndividualStringline ||
           setoutType == SO_StakeManualSlope || setoutType == SO_StakeIndividualSlope;
}

/// Slopes are staked where they meet the ground, which the design doesn't know.
constexpr bool IsSlopeType(int setoutType)
{
    switch (setoutType) {
        case SO_StakeSlope:
        case SO_StakeManualSlope:
        case SO_StakeIndividualSlope:
        case SO_CheckSlope:
        case SO_CheckManualSlope:
        case SO_CheckIndividualSlope:
            return true;
        default:
            return false;
    }
}

}  // namespace WP
