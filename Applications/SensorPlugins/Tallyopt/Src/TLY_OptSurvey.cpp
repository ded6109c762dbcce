/*
 * Turns key presses into short measuring programs for a total station. The measuring state decides
 * what F1 to F3 do, and UpdateDisplay labels the keys and opens or closes the mean dialog from the
 * same state. Key handlers and labels therefore have to change together.
 */
#include "TLY_OptSurvey.h"

#include "TBL_MeasProgram.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"

namespace TLY::OPT {

OptSurveyControllerC::OptSurveyControllerC(InventoryModelC* model, const ABL::AppConfigModelC* config)
    : SensorSurveyC(model, config, 2)
{
}

std::vector<int> OptSurveyControllerC::GetLines() const
{
    constexpr int reflectorHeight = 321;
    return {ABL::SMC_TYP_PointId, reflectorHeight};
}

void OptSurveyControllerC::OnInitController()
{
    SensorSurveyC::OnInitController();
    AddDialog(DLG_Mean, new TBL::DistAvgDlgC(GetSurveyModel()));
    // The callback holds a bare this, so the results must not report after the controller is gone.
    GetMeasResults()->SetAveragingReporter([this] { TellAveraging(); });
}

void OptSurveyControllerC::UpdateDisplay(int state)
{
    // Cleared first because measuring sets no F2 and averaging sets no F3; an old label would
    // otherwise stay.
    RemoveKey(F2);
    RemoveKey(F3);
    if (state == MS_Ready) {
        SetKey(F1, StringC(0, HT_MeasureOptic));
        SetKey(F2, StringC(0, HT_Distance));
        SetKey(F3, StringC(0, HT_Store));
    } else {
        SetKey(F1, StringC(0, HT_Stop));
        if (state == MS_Averaging) {
            SetKey(F2, StringC(0, HT_Clear));
        } else {
            SetKey(F3, StringC(0, HT_Store));
        }
    }
    ShowCommonKeys(state == MS_Ready);
    // Comparing with the active dialog keeps repeated calls from opening or closing it twice.
    const bool isMeanShown = GetActiveDialogID() == DLG_Mean;
    if (state == MS_Averaging && !isMeanShown) {
        SetActiveDialog(DLG_Mean);
    } else if (state != MS_Averaging && isMeanShown) {
        GetDialog(DLG_Mean)->Close(EC_KEY_CONT);
    }
}

void OptSurveyControllerC::OnActiveDialogClosed(int id, int)
{
    // The exit code is ignored: however the dialog is left, averaging ends.
    if (id == DLG_Mean) {
        EndAveraging();
    }
}

/// In face II of a motorised instrument the key turns the telescope over, and the next press measures.
void OptSurveyControllerC::Run(std::initializer_list<int> steps)
{
    TBL::MeasProgramC program;
    if (CanMeasure(SDI::OPTMeasDataC::FK_Face1)) {
        for (const int step : steps) {
            program.Append(step);
        }
    } else if (TPI::Sensor()->IsDeviceAvailable(TPI::InstrumentInfoC::DC_Motorised)) {
        // The requested steps are dropped here, so F1 in this case neither measures nor stores.
        program.Append(TBL::MeasProgramC::MP_ChangeFace);
    } else {
        return;
    }
    RunProgram(program, 0.0, 0.0, true);
}

void OptSurveyControllerC::OnF1Pressed()
{
    // Averaging is tested first, as it is also a state other than MS_Ready and would end in
    // StopMeasurement.
    if (GetMeasState() == MS_Averaging) {
        EndAveraging();
    } else if (GetMeasState() != MS_Ready) {
        StopMeasurement();
    } else if (!IsOnHold()) {
        Run({TBL::MeasProgramC::MP_Measure, TBL::MeasProgramC::MP_Store});
    }
}

void OptSurveyControllerC::OnF2Pressed()
{
    if (GetMeasState() == MS_Averaging) {
        EndAveraging();
    } else if (GetMeasState() == MS_Ready) {
        Run({TBL::MeasProgramC::MP_Measure});
    }
}

void OptSurveyControllerC::OnF3Pressed()
{
    // No return follows: one press stops the measurement and then stores.
    if (GetMeasState() == MS_Measuring) {
        StopMeasurement();  // the last distance stays
    }
    if (!IsOnHold()) {
        Run({TBL::MeasProgramC::MP_Store});
    }
}

bool OptSurveyControllerC::Store()
{
    if (!HasMeasurement()) {
        GUI::ShowHostMessage(HT_NoMeasurement);
        return false;
    }
    return SensorSurveyC::Store();
}

}  // namespace TLY::OPT
