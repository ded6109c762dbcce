/*
 * Extends the stake page for a total station: a read-only line tells the way to the target as seen
 * from the instrument, and two more lines show reflector and reflector height. RefreshControls
 * rebuilds the first line from the calculator's position and the model's target. Where the items
 * name a single position, FillPointList makes it the target and hides the point list.
 */
#include "STO_OptStakeoutDialog.h"

#include "ABL_CreateCtrl.h"
#include "ABL_DataManagementPointCtrl.h"
#include "API_HostTexts.h"
#include "GUI_Format.h"
#include "STO_Grid.h"
#include "STO_OptStakeoutController.h"
#include "STO_OptStakeoutModel.h"
#include "STO_StakeCalculator.h"
#include "STO_Texts.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

#include <cmath>

namespace STO::OPT {
namespace {

// The sign chooses the word, so the number is shown without it.
StringC FormatDistance(double metres, TokenT positive, TokenT negative)
{
    StringC text;
    text.Format(GetText(metres < 0.0 ? negative : positive), GUI::FormatValue(std::abs(metres)));
    return text;
}

/// Empty without station, position or target.
StringC DescribeFromInstrument(const SDI::PositionC& position, const SDI::PositionC& target)
{
    TPI::InstrumentSetupC setup;
    const double sight = setup.Get() ? GetBearing(setup.GetStationPosition(), position) : GMP::UNDEFINED;
    const double distance = GetPlanDistance(position, target);
    if (GMP::IsNAN(sight) || GMP::IsNAN(distance)) {
        return {};
    }
    // Sine and cosine ignore full turns, so the difference of bearings needs no normalising. With
    // the instrument due south of the rod the sight is 0; a target 3 m north and 4 m west of the
    // rod gives 5 m at -0.927 rad, thus 3 further and 4 to the left. On the spot itself there is
    // no bearing to take.
    const double turn = distance > 0.0 ? GetBearing(position, target) - sight : 0.0;
    return FormatDistance(distance * std::cos(turn), L_STK_FURTHER, L_STK_NEARER) + L", " +
           FormatDistance(distance * std::sin(turn), L_STK_RIGHT, L_STK_LEFT);
}

}  // namespace

OptStakeoutDialogC::OptStakeoutDialogC(OptStakeoutControllerC* controller)
    : StakeoutDialogC(controller, controller->GetStakeoutModel(), 1)
{
}

GUI::StandardDialogC* OptStakeoutDialogC::CreateStakePage()
{
    return new OptStakePageDialogC(static_cast<OptStakeoutControllerC*>(GetController()));
}

OptStakePageDialogC::OptStakePageDialogC(OptStakeoutControllerC* controller)
    : StakePageDialogC(RESOURCES, controller, 1),
      m_pFromInstrument(new GUI::ComboLineCtrlC(-1, GetText(L_STK_FROM_INSTRUMENT), GUI::IC_String))
{
    m_pFromInstrument->SetCtrlState(GUI::BaseCtrlC::CS_ReadOnly);
    AddCtrl(m_pFromInstrument);
    for (const int id : {ABL::SMC_TYP_Reflector, ABL::SMC_TYP_ReflectorHeight}) {
        // A line that cannot be created is left out, and the page does without it.
        if (GUI::BaseCtrlC* const line = ABL::CreateCtrl(id, controller->GetSurveyModel())) {
            AddCtrl(line);
        }
    }
}

void OptStakePageDialogC::FillPointList()
{
    const auto* const controller = static_cast<OptStakeoutControllerC*>(GetController());
    const auto position = controller->GetGivenPosition();
    GetPointCtrl()->Show(!position);
    if (position) {
        controller->GetStakeoutModel()->SetTarget(*position, StringC());
        GetController()->ShowTarget();
    } else {
        StakePageDialogC::FillPointList();
    }
}

StringC OptStakePageDialogC::GetWaitingText() const
{
    // Also while the cable is out.
    const bool hasStation = TPI::Sensor()->GetSetup().GetSetupStatus() != SDI::OPTSetupDataC::ISS_NullState;
    if (!hasStation) {
        return StringC(0, HT_NoStation);
    }
    const auto* const controller = static_cast<OptStakeoutControllerC*>(GetController());
    // The key is called Guide only while the state is MS_Ready; after that it stops, and the hint
    // must not name it.
    return GetText(controller->GetMeasState() == TBL::MeasurementC::MS_Ready ? L_STK_AIM_AND_GUIDE : L_STK_AIM);
}

void OptStakePageDialogC::RefreshControls()
{
    StakePageDialogC::RefreshControls();
    m_pFromInstrument->SetText(DescribeFromInstrument(GetController()->GetStakeCalculator()->GetPosition(),
                                                      GetController()->GetStakeoutModel()->GetTargetPosition()));
}

}  // namespace STO::OPT
