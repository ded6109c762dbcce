/*
 * Leads the user through an occupation with one key: F1 starts it, stops it and then stores the
 * point, depending on the measuring state.
 */
#include "TLY_GpsSurvey.h"

namespace TLY::GPS {

GpsSurveyControllerC::GpsSurveyControllerC(InventoryModelC* model, const ABL::AppConfigModelC* config)
    : SensorSurveyC(model, config, 3)
{
    GetOption()->Reset();
    GetOption()->SetOn(true);
}

std::vector<int> GpsSurveyControllerC::GetLines() const
{
    enum LineT { LN_AntennaHeight = 240, LN_Position = 245, LN_Quality = 154 };
    return {ABL::SMC_TYP_PointId, LN_AntennaHeight, LN_Position, LN_Quality};
}

bool GpsSurveyControllerC::ConfirmClose(bool leaving)
{
    // Leaving in the middle of a measurement discards it and returns false; the base class is
    // asked about closing only when the state is ready.
    if (leaving && GetMeasState() != MS_Ready) {
        AbortOccupation();
        Reset();
        return false;
    }
    return SensorSurveyC::ConfirmClose(leaving);
}

void GpsSurveyControllerC::UpdateDisplay(int state)
{
    // The three labels mirror the cases in OnF1Pressed.
    SetKey(F1, StringC(0, state == MS_Ready ? HT_Measure : state == MS_Occupying ? HT_Stop : HT_Store));
    ShowCommonKeys(state == MS_Ready);
}

void GpsSurveyControllerC::OnF1Pressed()
{
    switch (GetMeasState()) {
        case MS_Ready:
            StartOccupation();
            break;
        case MS_Occupying:
            StopOccupation();
            break;
        default:
            Store();
    }
}

void GpsSurveyControllerC::OnSHF3Pressed()
{
    GetOption()->SetOn(!GetOption()->IsOn());
}

}  // namespace TLY::GPS
