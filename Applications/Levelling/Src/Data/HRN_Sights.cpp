/*
 * Puts together the sights of a line from its stored point results and answers small questions
 * about them. VisitSights hands them over one by one and ReadSights collects them through it.
 */
#include "HRN_Sights.h"

#include "ABL_GridConverter.h"
#include "GMP_Undefined.h"
#include "GUI_Format.h"
#include "HRN_Records.h"
#include "HRN_Texts.h"
#include "ODM_DbPointResult.h"
#include "SDI_Position.h"

#include <cmath>

namespace HRN {

void VisitSights(const ODM::DbApplicationRefC& line, const std::function<bool(SightT)>& visit)
{
    const ODM::DbOPTMeasurementExtentC measurements(line->GetDatabase());
    for (auto result = line->GetPointResults().Query(); !result.IsAtEnd(); result.Next()) {
        const ODM::DbPointResultRefC record = result.Get();
        SightT sight;
        sight.m_role = record->GetRoleName();
        sight.m_point = record->GetTechnicalPoint();
        // Results without a point are left out, so a visitor can use the point without a null
        // test.
        if (sight.m_point.IsNull()) {
            continue;
        }
        ACS::DbPointResultAccessorC values;
        values.Attach(*record);
        sight.m_heightDifference = values.GetHeightDiffAvg();
        sight.m_measurement = measurements.Find(values.GetF1MeasId(0));
        if (sight.IsBacksight()) {
            sight.m_instrumentElevation = values.GetInstrElevation();
            sight.m_stationDistance = values.GetStnDistance();
            sight.m_stationDistanceBalance = values.GetStnDistBalance();
            sight.m_stationHeightDifference = values.GetStnDeltaHeight();
            sight.m_totalDistance = values.GetTotalDistance();
            sight.m_totalDistanceBalance = values.GetDistanceBalance();
            if (!sight.m_measurement.IsNull()) {
                sight.m_station = sight.m_measurement->GetStationPoint();
            }
        }
        // Foresights and intermediate sights always end up here, and so does a backsight without a
        // measurement or station.
        if (sight.m_station.IsNull()) {
            sight.m_station = sight.m_point;
        }
        // The visitor ends the walk by returning false.
        if (!visit(std::move(sight))) {
            return;
        }
    }
}

std::vector<SightT> ReadSights(const ODM::DbApplicationRefC& line)
{
    std::vector<SightT> sights;
    VisitSights(line, [&](SightT sight) {
        sights.push_back(std::move(sight));
        return true;
    });
    return sights;
}

StringC GetRoleText(const SightT& sight)
{
    return Text(sight.IsBacksight() ? TX_BacksightRole : sight.IsForesight() ? TX_ForesightRole : TX_IntermediateRole);
}

double GetElevation(const ODM::DbTechnicalPointRefC& point)
{
    // A copy, since the conversion writes its result into the position it is given.
    SDI::PositionC position = point->GetPosition();
    return ABL::GridConverterC().ToLocalGrid(position) ? position.GetHeight() : GMP::UNDEFINED;
}

bool IsSameHeight(double known, double typed)
{
    constexpr double sameHeight = 0.001;  // however few decimals the screen has
    // Both tests have to hold. With two decimals shown, 10.001 and 10.004 look alike but are 0.003
    // apart; with three, 10.0004 and 10.0006 are close but read 10.000 and 10.001.
    return std::abs(known - typed) < sameHeight && GUI::FormatValue(known) == GUI::FormatValue(typed);
}

}  // namespace HRN
