/*
 * Helpers for entering and showing positions: conversion to the job's grid, checks for missing or
 * remote places, and the order of the two plan coordinates.
 */
#include "ABL_EditorInputs.h"

#include "ABL_GridConverter.h"
#include "API_HostTexts.h"
#include "GMP_Undefined.h"
#include "GUI_CheckInputs.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"
#include "ODM_ManyPoints.h"
#include "SDI_Position.h"
#include "UTL_UtilitySettings.h"

#include <cmath>
#include <limits>

namespace ABL {

bool ShowInGrid(SDI::PositionC& position)
{
    if (position.GetCoordinates().IsEmpty() || GridConverterC().ToLocalGrid(position)) {
        return true;
    }
    position.SetCoordinates(SDI::CoordinatePointC());
    return false;
}

bool CheckCoordinates(const SDI::PositionC& position, GUI::WidgetC& easting, GUI::WidgetC& northing)
{
    // Counts the plan coordinates present. An easting alone gives 1 and fails; none with a height
    // gives 0 and passes.
    const int plan = !GMP::IsNAN(position.GetEasting()) + !GMP::IsNAN(position.GetNorthing());
    const bool isEnough = plan == 2 || (plan == 0 && !GMP::IsNAN(position.GetHeight()));
    if (!isEnough) {
        GUI::TellMissing(GMP::IsNAN(position.GetEasting()) ? easting : northing);
    }
    return isEnough;
}

bool ConfirmPlace(ODM::DbDatabaseC* job, const SDI::PositionC& position)
{
    constexpr double farAway = 100'000.0;  // no site is as long

    double nearest = std::numeric_limits<double>::infinity();
    try {
        ODM::ForEachOnMap(job, [&](unsigned, const StringC&, SDI::PositionC other) {
            if (ShowInGrid(other)) {
                // Here fmin ignores a distance that is not a number, so one incomplete point does
                // not spoil the minimum.
                nearest = std::fmin(nearest, GetPlanDistance(other, position));
            }
        });
    } catch (const ODM::DbErrorC&) {
        return true;  // the store will tell
    }
    // Without another place to compare, nearest stays infinite and the position is accepted
    // unasked. The user is asked only from 100,000 upwards.
    return !std::isfinite(nearest) || nearest < farAway ||
           GUI::Ask(HT_ConfirmFarPoint, GUI::FormatText(0, HT_ConfirmFarPoint, GUI::FormatValue(nearest)));
}

std::array<int, 2> InUserOrder(int easting, int northing)
{
    const bool isNorthingFirst = UTL::UtilitySettingsC::Get().GetCoordinateOrder() == 1;
    return isNorthingFirst ? std::array{northing, easting} : std::array{easting, northing};
}

}  // namespace ABL
