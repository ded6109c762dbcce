/*
 * Carries out what the office program asks of the instrument: angles, distances, tracking, face
 * changes, turns of the telescope, lights and searches. HandleDriverEvent takes each request and
 * leads it to a method here, to a screen opened on top, or to a function of the host. Angles are
 * answered at once. Distances, face changes and turns are answered later, when the controller's
 * callbacks report their end; m_iDistanceRequest and m_bChangingFace, set here, tell those
 * callbacks what was asked.
 */
#include "QRT_OptSurveyCtrl.h"

#include "ABL_CreateController.h"
#include "API_Assert.h"
#include "GMP_Undefined.h"
#include "MAT_Angle.h"
#include "QRT_Communicator.h"
#include "QRT_DriverOpt.h"
#include "QRT_Model.h"
#include "QRT_Utils.h"
#include "TBL_MeasProgram.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_MeasData.h"
#include "TPI_MeasError.h"
#include "TPI_Sensor.h"

// What the office program asks the instrument for.

namespace QRT {
namespace {

// The numbers go to UtilsC::ExecuteFunction. Laser pointer and guide light are missing in
// GetFunction because the model's state has to follow them, which their own methods see to.
enum FunctionT {
    FN_TargetAdjust = 1,
    FN_GuideLight = 12,
    FN_TargetFollow = 23,
    FN_SearchRight = 26,
    FN_LaserPointer = 31,
    FN_SearchLeft = 47,
    FN_SearchParameters = 225,
};

/// Of the host, for a request that needs nothing else; 0 for any other.
int GetFunction(int event)
{
    switch (event) {
        case DriverOptC::OE_SearchRight:
            return FN_SearchRight;
        case DriverOptC::OE_SearchLeft:
            return FN_SearchLeft;
        case DriverOptC::OE_SearchParameters:
            return FN_SearchParameters;
        case DriverOptC::OE_TargetFollow:
            return FN_TargetFollow;
        case DriverOptC::OE_TargetAdjust:
            return FN_TargetAdjust;
        default:
            return 0;
    }
}

}  // namespace

void OptSurveyCtrlC::HandleDriverEvent(int event)
{
    switch (event) {
        case DriverOptC::OE_Hz:
        case DriverOptC::OE_V:
        case DriverOptC::OE_Angles:
            MeasureAngles(event);
            break;
        case DriverOptC::OE_VAndDistance:
        case DriverOptC::OE_Distance:
        case DriverOptC::OE_TrackingOn:
            MeasureDistance(event);
            break;
        case DriverOptC::OE_TrackingOff:
            EndTracking();
            break;
        case DriverOptC::OE_ChangeFace:
        case DriverOptC::OE_Face1:
        case DriverOptC::OE_Face2:
            ChangeFace(event);
            break;
        case DriverOptC::OE_OverviewPicture:
        case DriverOptC::OE_TelescopePicture:
            // No picture is taken yet. The update shows F4 if the model holds a picture request,
            // and the user takes the picture with that key.
            UpdateDisplay(GetMeasState());
            break;
        case DriverOptC::OE_Joystick:
            Open(CTL_Joystick, std::unique_ptr<GUI::ControllerC>(ABL::CreateController(ABL::HS_Joystick)));
            break;
        case DriverOptC::OE_Level:
            Open(CTL_Level, std::unique_ptr<GUI::ControllerC>(ABL::CreateController(ABL::HS_Level)));
            break;
        case DriverOptC::OE_LaserPointer:
            SwitchLaserPointer();
            break;
        case DriverOptC::OE_GuideLight:
            SwitchGuideLight();
            break;
        case DriverOptC::OE_Position:
            PositionTelescope();
            break;
        default:
            // An event that is not known here gives 0 and is passed over without an answer.
            if (const int function = GetFunction(event); function != 0) {
                UtilsC::ExecuteFunction(function);
            }
            break;
    }
}

void OptSurveyCtrlC::EndTracking()
{
    StopMeasurement();
    TPI::MeasDataC config;
    // The mode goes back to standard, so that the next distance is a single one even if the user
    // starts it. It is activated only when both reading and changing the configuration succeeded.
    if (config.Get() && config.SetEDMMode(SDI::OPTMeasDataC::EM_Standard)) {
        config.Activate();
    }
    m_model.ClearStateBits(QuarrantModelC::SB_Tracking, true);
}

void OptSurveyCtrlC::MeasureDistance(int event)
{
    const int mode =
        event == DriverOptC::OE_TrackingOn ? SDI::OPTMeasDataC::EM_Tracking : SDI::OPTMeasDataC::EM_Standard;
    StopMeasurement();  // or a single distance would be the next one of those that are tracked
    // Has to be set before the start, because OnMeasurementEvent reads it when the distance is
    // complete.
    m_iDistanceRequest = event;
    TPI::MeasDataC config;
    // The configuration is activated only when the mode really changes. If it cannot be read or
    // changed, the measurement is still tried in the present mode.
    if (config.Get() && config.GetEDMMode() != mode && config.SetEDMMode(mode)) {
        config.Activate();
    }
    // A start that fails brings no later event, so the error is sent from here. After a good start
    // the values follow from OnMeasurementEvent.
    if (!StartDist()) {
        m_model.GetCommunicator().GetDriverOpt().SendMeasurementOptError(TPI::ME_AbortedOrOccupied);
    } else if (mode == SDI::OPTMeasDataC::EM_Tracking) {
        m_model.SetStateBits(QuarrantModelC::SB_Tracking, true);
    }
}

/// The present ones: the survey model keeps those of the last distance until it is stored.
void OptSurveyCtrlC::MeasureAngles(int event)
{
    using DataT = SDI::OPTMeasDataC;
    // Each single angle needs only its own validity bit, while OE_Angles needs both.
    const unsigned wanted = event == DriverOptC::OE_Hz  ? unsigned(DataT::VF_Hz)
                            : event == DriverOptC::OE_V ? unsigned(DataT::VF_V)
                                                        : unsigned(DataT::VF_Hz) | DataT::VF_V;
    DriverOptC& driver = m_model.GetCommunicator().GetDriverOpt();
    SDI::OPTMeasDataC angles;
    // Every wanted bit has to be there: with both angles wanted, a measurement that is valid in Hz
    // alone gives the error instead of half an answer.
    if (TPI::Sensor()->GetMeasurement(TPI::Sensor()->GetMeasHandleLast(), angles) &&
        (angles.GetValidity() & wanted) == wanted) {
        driver.SendMeasurementValues(angles, event);
    } else {
        driver.SendMeasurementOptError(TPI::ME_AngleGeneral);
    }
}

void OptSurveyCtrlC::ChangeFace(int event)
{
    TBL::MeasProgramC program;
    // Face1 and Face2 ask for a certain face, the plain request for the other one.
    program.Append(event == DriverOptC::OE_Face1   ? TBL::MeasProgramC::MP_TurnFace1
                   : event == DriverOptC::OE_Face2 ? TBL::MeasProgramC::MP_TurnFace2
                                                   : TBL::MeasProgramC::MP_ChangeFace);
    SDI::OPTMeasDataC last;
    TPI::Sensor()->GetMeasurement(TPI::Sensor()->GetMeasHandleLast(), last);
    // Set before the program runs, so that OnTargetPointMeasFinished finds it however soon the
    // turn ends. Without it the office program would get no answer.
    m_bChangingFace = true;
    RunProgram(program, last.GetHz(), last.GetV(), false);
}

void OptSurveyCtrlC::PositionTelescope()
{
    // An earlier turn may still hold this id, which the new controller needs.
    RemoveController(CTL_PositTelescope);
    // Without a horizontal direction there is nowhere to turn to, and no controller will close
    // later to send the answer, so the error goes out here.
    if (GMP::IsNAN(m_model.m_dTargetHz)) {
        m_model.GetCommunicator().GetDriverOpt().SendMessage("POSITIONERROR");
        return;
    }
    StopMeasurement();  // or a face change would take this turn for its own
    // The target direction needs the orientation added to become a reading of the instrument's
    // circle. The sum can pass a full circle, as 5 and 2 rad give 7, so it is adjusted before use.
    double hz = m_model.m_dTargetHz + m_model.GetOrientation();
    MAT::AdjustAngle(hz);
    auto turn = std::make_unique<TBL::PositTelescopeControllerC>();
    // Without a vertical angle only the horizontal direction is given as target.
    if (GMP::IsNAN(m_model.m_dTargetV)) {
        turn->SetTarget(hz);
    } else {
        turn->SetTarget(hz, m_model.m_dTargetV);
    }
    // The answer to the office program follows in OnActiveControllerClosed, which knows the turn
    // by this id.
    VERIFY(AddController(CTL_PositTelescope, std::move(turn), true));
}

void OptSurveyCtrlC::SwitchLaserPointer()
{
    if (UtilsC::ExecuteFunction(FN_LaserPointer)) {
        m_model.RefreshLaserPointerState(true);
    }
}

void OptSurveyCtrlC::SwitchGuideLight()
{
    // If the function could not be run, the state bit stays as it is. Otherwise it is flipped,
    // since one request serves for both on and off; the bit is the model's own record of the
    // light.
    if (!UtilsC::ExecuteFunction(FN_GuideLight)) {
        return;
    }
    if (m_model.IsStateBitSet(QuarrantModelC::SB_GuideLight)) {
        m_model.ClearStateBits(QuarrantModelC::SB_GuideLight, true);
    } else {
        m_model.SetStateBits(QuarrantModelC::SB_GuideLight, true);
    }
}

}  // namespace QRT
