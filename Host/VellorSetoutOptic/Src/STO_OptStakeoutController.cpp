/*
 * Runs stakeout with a total station: turns the telescope to the target, tracks the rod while
 * guiding, and stores the measured point. A fresh activation resets the requests that wait; the
 * observers of angles and prism height are attached at activation and detached at closing, which
 * also returns the distance mode. Keys pressed while the telescope still turns are kept as flags
 * and carried out by OnTargetPointMeasFinished. Store leaves a flag, too, by which the same method
 * may close the screen.
 */
#include "STO_OptStakeoutController.h"

#include "ABL_ControllerFactory.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "MAT_Angle.h"
#include "MAT_Inverse.h"
#include "STO_Grid.h"
#include "STO_OptStakeoutDialog.h"
#include "STO_OptStakeoutModel.h"
#include "STO_StakeCalculator.h"
#include "STO_Texts.h"
#include "TBL_MeasProgram.h"
#include "TBL_MeasResults.h"
#include "TBL_StationSetup.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"

#include <cmath>
#include <utility>

namespace STO::OPT {
namespace {

constexpr int APPLICATION = 1002;

const ABL::ControllerFactoryC<OptStakeoutControllerC, APPLICATION, 0> factory;

// An item that is not set leaves the value passed in, which is thus the default.
template <class T>
T GetItem(const StakeoutModelC& model, const char* name, T value)
{
    model.GetItem(name, value);
    return value;
}

}  // namespace

OptStakeoutControllerC::OptStakeoutControllerC(GUI::ApplicationC* application, OptConfigModelC* config,
                                               OptStakeoutModelC* model, int ownDialog, int)
    : StakeoutControllerC(application, config, model != nullptr ? model : new OptStakeoutModelC(config), 0),
      m_angles([this](int, int) { FollowTelescope(); }),
      m_prism([this](int, int) { FollowPrismHeight(); })
{
    SetSurveyModel(static_cast<OptStakeoutModelC*>(GetStakeoutModel()));
    if (ownDialog != 0) {
        AddDialog(DLG_Stakeout, new OptStakeoutDialogC(this), true);
    }
}

OptStakeoutControllerC::~OptStakeoutControllerC() = default;

void OptStakeoutControllerC::NameMeasResults()
{
    GetMeasResults()->SetApplication(
        GetApplicationRecord(L"Stakeout", ODM::DbApplicationC::RK_TotalStation, APPLICATION, 1));
}

std::optional<SDI::PositionC> OptStakeoutControllerC::GetGivenPosition() const
{
    const StakeoutModelC& model = *GetStakeoutModel();
    if (!GetItem(model, "StkPos", false)) {
        return std::nullopt;
    }
    SDI::PositionC position;
    position.SetCRS({GetItem(model, "StkPosSysK", int{SDI::CrsC::CS_Grid}),
                     GetItem(model, "StkPosDatK", int{SDI::CrsC::GD_Local}),
                     GetItem(model, "StkPosHtK", int{SDI::CrsC::HK_Orthometric})});
    // North comes before east. A coordinate without an item stays undefined instead of becoming 0.
    position.SetCoordinates({GetItem(model, "StkPosN", GMP::UNDEFINED), GetItem(model, "StkPosE", GMP::UNDEFINED),
                             GetItem(model, "StkPosH", GMP::UNDEFINED)});
    return position;
}

void OptStakeoutControllerC::OnControllerActivated()
{
    // Coming back from a screen in front keeps the name of the record and the requests that wait;
    // a fresh start must not inherit them.
    if (!IsReturning()) {
        GetMeasResults()->SetSource(SDI::PositionC::CSRC_StakedOut);
        NameMeasResults();
        m_bStored = false;
        m_bGuideLater = false;
        m_bStoreLater = false;
        // Whoever uses the screen again may have set other values.
        if (StakePageDialogC* const page = GetPointSelection(); page != nullptr && page->IsInitialised()) {
            page->FillPointList();
        }
    }
    Activate();
    m_running.Start();
    m_angles.Attach(TPI::Sensor()->GetMeasSubject(1));
    m_prism.Attach(GetSurveyModel()->GetConfigSubject());
    StakeoutControllerC::OnControllerActivated();
    FollowPrismHeight();  // a screen in front of this one may have changed it
}

void OptStakeoutControllerC::OnControllerClosed(int exitCode)
{
    m_prism.Detach();
    m_angles.Detach();
    m_running.Stop();
    MeasurementC::OnControllerClosed(exitCode);
    // After the measurement has been closed, so that the old mode is not set under a running one.
    m_modeBefore.GiveBack();
    StakeoutControllerC::OnControllerClosed(exitCode);
}

bool OptStakeoutControllerC::HasStation()
{
    if (TPI::Sensor()->GetSetup().GetSetupStatus() == SDI::OPTSetupDataC::ISS_NullState) {
        GUI::ShowInfoText(StringC(0, HT_NoStation));
        return false;
    }
    return TBL::ConfirmStation();
}

void OptStakeoutControllerC::UpdateDisplay(int state)
{
    const bool hasList = !GetGivenPosition();
    SetKey(F1, GetText(state == MS_Ready ? K_STK_GUIDE : K_STK_STOP));
    SetKey(F3, StringC(0, HT_Store));
    ShowKey(F2, hasList);
    ShowKey(F5, hasList && !GetItem(*GetStakeoutModel(), "HideFK5", false));
    RefreshKeys();
    RefreshDialog();  // the hint names the first key
}

void OptStakeoutControllerC::OnF1Pressed()
{
    // Three cases: a running measurement is stopped, a turning telescope lets the request wait,
    // and otherwise guiding starts at once. While the telescope turns the state is still MS_Ready.
    if (GetMeasState() != MS_Ready) {
        StopMeasurement();
    } else if (IsMeasuring()) {
        m_bGuideLater = true;  // the telescope still turns to the target
    } else {
        Guide();
    }
}

void OptStakeoutControllerC::Guide()
{
    if (!HasStation()) {
        return;
    }
    BorrowDistanceMode(SDI::OPTMeasDataC::EM_Tracking);  // the telescope follows the rod
    if (!StartDist()) {
        GUI::ShowInfoText(StringC(0, HT_DistanceNotPossible));
    }
}

void OptStakeoutControllerC::BorrowDistanceMode(int mode)
{
    TPI::MeasDataC config;
    if (config.Get() && config.GetEDMMode() != mode) {
        // Borrowed before the new mode is set, since it is the old one that has to come back.
        m_modeBefore.Borrow();
        config.SetEDMMode(mode);
        config.Activate();
    }
}

void OptStakeoutControllerC::OnF3Pressed()
{
    if (IsOnHold()) {
        const bool isTurning = IsMeasuring() && GetMeasState() == MS_Ready;
        // A second tap while the telescope leaves the point just stored must not ask for a store
        // of the next one. On hold for other reasons, the press is dropped.
        m_bStoreLater = isTurning && !IsStillAtStored();
        return;
    }
    if (!HasStation()) {
        return;
    }
    // Averaging goes on until somebody ends it, and then would have to store.
    if (GetSurveyModel()->GetMeasConfig().GetEDMMode() == SDI::OPTMeasDataC::EM_Averaging) {
        BorrowDistanceMode(SDI::OPTMeasDataC::EM_Standard);
    }
    ExecuteAll();
}

/// "0.000" must not stay on the screen while the telescope already looks at another prism.
void OptStakeoutControllerC::FollowTelescope()
{
    // The calculator still has a position while the model has none any more: what is shown is out
    // of date.
    if (GetStakeCalculator()->HasPosition() && GetStakeoutModel()->GetStandpoint().GetCoordinates().IsEmpty()) {
        Recalculate();
    }
}

bool OptStakeoutControllerC::Store()
{
    // Kept for OnTargetPointMeasFinished, which may close the screen only after a store that
    // succeeded.
    m_bStored = HasMeasurement() && !IsOnHold() && StoreStaked(*this);
    return m_bStored;
}

void OptStakeoutControllerC::OnTargetPointMeasFinished(int result)
{
    // Each flag is cleared before its request is carried out, because OnF3Pressed may set its own
    // again. Guiding is started whatever the result was; storing needs a result of 0.
    if (std::exchange(m_bGuideLater, false)) {
        Guide();
    }
    if (std::exchange(m_bStoreLater, false) && result == 0) {
        OnF3Pressed();
    }
    if (std::exchange(m_bStored, false) && GetItem(*GetStakeoutModel(), "StoreClose", false)) {
        Close(EC_KEY_CONT);
    }
}

/// With a single position there is no next one, and a screen that closes must not turn the telescope away.
bool OptStakeoutControllerC::SelectNextPoint()
{
    return !GetGivenPosition() && !GetItem(*GetStakeoutModel(), "StoreClose", false) &&
           StakeoutControllerC::SelectNextPoint();
}

MAT::InverseC OptStakeoutControllerC::GetWayToTarget(float prismHeight) const
{
    MAT::InverseC way;
    if (TPI::InstrumentSetupC setup; setup.Get()) {
        // The prism height lifts the sight above the target: an instrument at 100 + 1.5, a target
        // at 101 and a prism height of 2 make it rise by 1.5 m.
        MAT::Inverse(way, setup.GetStationPosition(), GetStakeoutModel()->GetTargetPosition(),
                     setup.GetDeltaAzimuthCorrection(), setup.GetInstrumentHeight(), prismHeight,
                     SDI::OPTCorrectionC::ConvertPPMToScaleFactor(TPI::Sensor()->GetCorrection().GetPpm()));
    }
    return way;
}

void OptStakeoutControllerC::OnTargetShown()
{
    m_bStoreLater = false;  // it was asked for the point before
    TurnToTarget();
}

/// A telescope that follows the rod stays on it.
void OptStakeoutControllerC::TurnToTarget()
{
    // Noted even if the telescope stays, for FollowPrismHeight compares with the height seen last.
    m_fPrismHeight = GetSurveyModel()->GetMeasConfig().GetReflectorHeight();
    const MAT::InverseC way = GetWayToTarget(m_fPrismHeight);
    if (GetItem(*GetStakeoutModel(), "AutoPosUse", true) && !GMP::IsNAN(way.hz)) {
        constexpr double horizontallyOnly = -1.0;
        TBL::MeasProgramC program;
        program.AppendFollow(TBL::MeasProgramC::MP_TurnFace1);
        RunProgram(program, way.hz, GMP::IsNAN(way.v) ? horizontallyOnly : way.v, true);
    }
}

/// Else the telescope would look above or below the prism at the target. One that was aimed at a rod elsewhere stays.
void OptStakeoutControllerC::FollowPrismHeight()
{
    // In radians: at 36 m it allows about 0.36 m across the sight.
    constexpr double sameSight = 0.01;

    const float height = GetSurveyModel()->GetMeasConfig().GetReflectorHeight();
    // While another screen is in front the old height stays noted, so that activation still finds
    // the difference.
    if (!IsActive() || height == m_fPrismHeight) {
        return;
    }
    // exchange gives the old height: the telescope is at the target if it looks where that height
    // had sent it.
    const MAT::InverseC way = GetWayToTarget(std::exchange(m_fPrismHeight, height));
    SDI::OPTMeasDataC angles;
    const bool isAtTarget = TPI::Sensor()->GetAngles(angles) &&
                            std::hypot(MAT::AngleDifference(angles.GetHz(), way.hz), angles.GetV() - way.v) < sameSight;
    // A telescope on its way is not at the target yet, but was bound for the old height.
    const bool isStillTurning = IsMeasuring();
    if (GetMeasState() == MS_Ready && (isAtTarget || isStillTurning)) {
        TurnToTarget();
    }
}

double OptStakeoutControllerC::GetSensorAhead(const SDI::PositionC& position) const
{
    TPI::InstrumentSetupC setup;
    // From the position towards the station, since the surveyor is taken to face the instrument.
    return setup.Get() ? GetBearing(position, setup.GetStationPosition()) : GMP::UNDEFINED;
}

}  // namespace STO::OPT
