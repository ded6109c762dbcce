/*
 * Runs a measuring screen's program of steps (turning, measuring, storing, taking pictures) one at
 * a time on the instrument. Run stores the steps, DoStep begins one through Begin, and FinishStep
 * asks the owner whether to go on and posts the next DoStep to the event loop. Readings and ends
 * of orders arrive through observers attached in Activate, and lead back to FinishStep when
 * m_waiting shows that a step waits for them. Calls to the owner or to listeners may replace the
 * program or close the screen, so m_uGeneration and m_bActive are compared again after them.
 */
#include "TBL_MeasurementEngine.h"

#include "ABL_IdGenerator.h"
#include "ABL_SystemState.h"
#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "MAT_Inverse.h"
#include "OS_EventLoop.h"
#include "TBL_CameraService.h"
#include "TBL_MeasErrorHandler.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModelState.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasError.h"

#include <algorithm>
#include <cmath>

namespace TBL {
namespace {

using DataT = SDI::OPTMeasDataC;
using SensorT = TPI::SensorC;

/// The measurement itself says in which face it was taken: near the zenith the angle cannot tell.
void ToFace1(SDI::OPTMeasDataC& measurement)
{
    const int face = measurement.GetFaceKind();
    // Where no face is recorded, a V above π counts as face II. So V = 5.0 is converted with
    // FK_None but left alone with FK_Face1, and a mean of both faces passes through unchanged.
    if (face == DataT::FK_Face2 || (face == DataT::FK_None && measurement.GetV() > GMAT::PI)) {
        double hz = measurement.GetHz();
        double v = measurement.GetV();
        MAT::ConvertFace(hz, v);
        measurement.SetHz(hz);
        measurement.SetV(v);
        measurement.SetFaceKind(DataT::FK_Face1);
    }
}

}  // namespace

OBS::SubjectC& GetSearchSubject()
{
    // Allocated once and not destroyed, so observers that detach while the program shuts down
    // still find it.
    static auto& subject = *new OBS::SubjectC;
    return subject;
}

void SetDistance(SDI::OPTMeasDataC& measurement, double slopeDistance)
{
    measurement.SetSlopeDistance(slopeDistance);
    // With a rise of 2.0, an instrument height of 1.6 and a reflector height of 1.5 this gives
    // 2.1. Angles and reflector height must therefore be in the measurement before SetDistance is
    // called.
    measurement.SetHeightDifference(measurement.GetRise() + measurement.GetInstrumentHeight() -
                                    measurement.GetReflectorHeight());
}

SDI::PositionC ComputePosition(const SDI::OPTMeasDataC& measurement)
{
    SDI::PositionC position;
    TPI::InstrumentSetupC setup;
    // Without a distance or a setup the position is returned as constructed, which callers store
    // as "no position".
    if ((measurement.GetValidity() & (DataT::VF_SlopeDistance | DataT::VF_HorizontalDistance)) != 0 && setup.Get()) {
        // The conversion is done on a copy, so the caller's measurement keeps the face in which it
        // was taken.
        SDI::OPTMeasDataC inFace1 = measurement;
        ToFace1(inFace1);
        MAT::Polar(setup.GetStationPosition(), inFace1, position, setup.GetDeltaAzimuthCorrection(),
                   static_cast<double>(setup.GetInstrumentHeight()));
        position.SetCoordinateClass(SDI::PositionC::CC_Measured);
        position.SetCoordinateSubClass(SDI::PositionC::CSC_OPT);
        position.SetInstrumentGroup(SDI::PositionC::IG_OPT);
    }
    return position;
}

MeasurementC::EngineC::~EngineC()
{
    // Deactivate clears m_distance, so this cancels just a distance that is still open when the
    // engine goes.
    if (m_distance) {
        TPI::Sensor()->Cancel();
    }
}

void MeasurementC::EngineC::SetModel(SurveyModelC* model)
{
    m_model.SetModel(model);
    m_pResults->SetModel(model);
    // The generator is bound to its model when it is built, so a new model needs a new one.
    // Activate starts it if the model has no point id yet.
    m_pIdGenerator = std::make_unique<ABL::IdGeneratorC>(ABL::PointIdModelC::IK_Measured, model);
}

SurveyModelC* MeasurementC::EngineC::GetModel() const
{
    return static_cast<SurveyModelC*>(m_model.GetModel());
}

void MeasurementC::EngineC::Activate()
{
    // The exchange keeps a repeated Activate from taking the target again; Deactivate gives it
    // back once, under the same flag.
    if (!std::exchange(m_bActive, true) && GetModel() != nullptr) {
        GetModel()->m_pState->TakeTarget();
    }
    m_use.emplace(ABL::SystemStateC::SK_Opt);
    m_readings.Attach(TPI::Sensor()->GetMeasSubject(2));
    m_orders.Attach(TPI::Sensor()->GetResultSubject());
    m_searches.Attach(&GetSearchSubject());
    if (GetModel() != nullptr && GetModel()->GetPointId().IsEmpty()) {
        m_pIdGenerator->Start();
    }
    SetState(m_iState);
}

void MeasurementC::EngineC::Deactivate()
{
    // Continuations already posted with the old number do nothing when they run, even if the
    // screen is activated again before that.
    ++m_uGeneration;
    OS::EventLoopC::Get().StopTimer(std::exchange(m_iCheckTimer, 0));
    m_readings.Detach();
    m_orders.Detach();
    m_searches.Detach();
    const bool isWaiting = std::exchange(m_waiting, SensorT::OR_None) != SensorT::OR_None;
    // EndDistance stands first because it also clears m_distance; behind a true isWaiting it would
    // be skipped.
    if (EndDistance() || isWaiting) {
        TPI::Sensor()->Cancel();
    }
    const bool wasActive = std::exchange(m_bActive, false);
    m_bProgram = m_bPaused = false;
    m_confirmedStation.reset();
    m_use.reset();
    m_iState = MS_Ready;
    if (GetModel() != nullptr) {
        GetModel()->m_iMeasState = MS_Ready;
        if (wasActive) {
            GetModel()->m_pState->GiveBackTarget();
        }
    }
}

/// Another screen or function may replace or end the order that is awaited here. Nobody tells of that, and an
/// unattended station would wait for ever.
void MeasurementC::EngineC::WatchOrder()
{
    constexpr int checkPeriod = 1000;
    if (m_iCheckTimer == 0) {
        // The timer holds a weak pointer, so it does not keep a closed engine alive. One timer
        // serves successive orders and is stopped by CheckOrder when nothing is awaited any more.
        m_iCheckTimer = OS::EventLoopC::Get().StartTimer(checkPeriod, checkPeriod, [weak = weak_from_this()] {
            if (const auto engine = weak.lock()) {
                engine->CheckOrder();
            }
        });
    }
}

void MeasurementC::EngineC::CheckOrder()
{
    // A distance started outside a program leaves m_waiting at OR_None, so m_distance has to show
    // that its end is still to come.
    const SensorT::OrderT awaited = m_waiting == SensorT::OR_None && m_distance ? SensorT::OR_Distance : m_waiting;
    if (awaited == SensorT::OR_None) {
        OS::EventLoopC::Get().StopTimer(std::exchange(m_iCheckTimer, 0));
        return;
    }
    if (TPI::Sensor()->GetOrder() == awaited) {
        return;
    }
    if (awaited == SensorT::OR_Distance) {
        // A screen may ask its user something while it hears of the reading; the end is told after that.
        if (m_distance && !m_distance->m_bReadingTaken) {
            // Takes the same path as a real end of the order, so the distance is closed and a
            // waiting program hears of the failure.
            OnOrderDone(awaited, TPI::ME_AbortedOrOccupied);
        }
    } else {
        OnFailure(TPI::ME_AbortedOrOccupied);
    }
}

bool MeasurementC::EngineC::IsWaiting() const
{
    // Orders given by other parts of the program count too, but an instrument that is tracking is
    // not regarded as occupied.
    const bool isOccupied = TPI::Sensor()->GetOrder() != SensorT::OR_None && !TPI::Sensor()->IsTracking();
    return m_waiting != SensorT::OR_None || (m_distance && !m_distance->m_bTracking) || isOccupied;
}

void MeasurementC::EngineC::Later(std::function<void()> function)
{
    OS::EventLoopC::Get().Post([weak = weak_from_this(), function = std::move(function)] {
        // Holds the engine over a call that closes the screen.
        if (const auto engine = weak.lock(); engine != nullptr && engine->m_bActive && engine->m_pOwner != nullptr) {
            function();
        }
    });
}

void MeasurementC::EngineC::SetState(int state)
{
    m_iState = state;
    if (GetModel() != nullptr) {
        GetModel()->m_iMeasState = state;
    }
    // Several changes within one event give one display update, with the last state: MS_Measuring
    // followed at once by MS_Ready shows just MS_Ready. The flag is cleared before UpdateDisplay,
    // so a change made in there posts another update.
    if (!std::exchange(m_bDisplayAwaited, true)) {
        OS::EventLoopC::Get().Post([weak = weak_from_this()] {
            if (const auto engine = weak.lock()) {
                engine->m_bDisplayAwaited = false;
                if (engine->m_bActive && engine->m_pOwner != nullptr) {
                    engine->m_pOwner->UpdateDisplay(engine->m_iState);
                }
            }
        });
    }
}

void MeasurementC::EngineC::Tell(int event, int state)
{
    // The owner may release the engine in its handler; this reference keeps m_distSubject alive
    // for the line after it.
    const auto self = shared_from_this();
    if (m_pOwner != nullptr) {
        m_pOwner->OnMeasurementEvent(event, state);
    }
    m_distSubject.Notify(event, state);
}

/// Before anything that the distance can bring about.
void MeasurementC::EngineC::TellStart()
{
    // Called from the posted function and also from OnReading and OnOrderDone, whichever comes
    // first. The exchange lets the start be told once, ahead of the result.
    if (std::exchange(m_bStartUntold, false)) {
        Tell(ME_Started, 0);
    }
}

bool MeasurementC::EngineC::StartDistance()
{
    if (IsTracking()) {
        return true;  // the next one is under way
    }
    // StartDist comes last in the condition, so the instrument gets no order while a turn or a
    // picture is awaited or when there is no model to take the result.
    if (GetModel() == nullptr || m_waiting == SensorT::OR_Turn || m_waiting == SensorT::OR_Picture ||
        !TPI::Sensor()->StartDist()) {
        return false;
    }
    TPI::MeasDataC config;
    const bool isAveraging = config.Get() && config.GetEDMMode() == DataT::EM_Averaging;
    // Averaging repeats on the instrument as tracking does, but is marked as not tracking here.
    // OnOrderDone relies on this to let a waiting program go on after one tracked reading, yet not
    // after one reading of an average.
    m_distance = DistanceT{TPI::Sensor()->IsTracking() && !isAveraging};
    WatchOrder();
    // If this one fails, the distance to another target must not be stored in its place.
    GetModel()->m_pState->DropMeasurement();
    GetModel()->m_pState->m_mean = {};
    SetState(isAveraging ? MS_Averaging : MS_Measuring);
    m_bStartUntold = true;
    // The caller gets its return value before listeners hear of the start.
    Later([this] { TellStart(); });
    return true;
}

bool MeasurementC::EngineC::TakeReading(unsigned short handle)
{
    SDI::OPTMeasDataC data;
    SDI::PositionC position;
    SurveyModelC* const model = GetModel();
    if (model == nullptr || !TPI::Sensor()->GetMeasurement(handle, data) ||
        (data.GetValidity() & DataT::VF_SlopeDistance) == 0) {
        return false;
    }
    if (m_iState == MS_Averaging) {
        // The distance of this single reading is replaced by the mean so far, so OnReading must
        // add the reading to m_mean before it comes here. The position is computed anew because
        // the instrument's own belongs to the single reading.
        SetDistance(data, model->m_pState->m_mean.m_dMean);
        position = ComputePosition(data);
    } else if (!TPI::Sensor()->GetPosition(handle, position)) {
        position = ComputePosition(data);
    }
    model->m_pState->SetMeasurement(data);
    model->m_pState->m_position = position;  // none without a setup, and never that of the point before
    return true;
}

void MeasurementC::EngineC::OnReading(unsigned short handle)
{
    const auto self = shared_from_this();
    const unsigned generation = m_uGeneration;
    if (m_distance) {
        TellStart();
    }
    // Listeners told of the start may have stopped the distance or begun another program. Readings
    // of a distance that was not started here end at this point as well.
    if (!m_distance || generation != m_uGeneration) {
        return;
    }
    SDI::OPTMeasDataC data;
    if (m_iState == MS_Averaging && TPI::Sensor()->GetMeasurement(handle, data) &&
        (data.GetValidity() & DataT::VF_SlopeDistance) != 0) {
        GetModel()->m_pState->m_mean.Add(data);
    }
    if (!TakeReading(handle)) {
        return;
    }
    // Set before the listeners are told, since one of them may keep the event loop running;
    // CheckOrder then does not take the finished order for an aborted one.
    m_distance->m_bReadingTaken = true;
    m_distance->m_bLockLost = false;
    GetModel()->m_measSubject.Notify(1);
    // The owner may have gone while the measurement was announced.
    if (m_pOwner != nullptr) {
        GetModel()->m_positionSubject.Notify(0);
    }
    if (m_bActive && generation == m_uGeneration) {
        Tell(ME_Completed, 1);
    }
}

void MeasurementC::EngineC::OnOrderDone(int order, int error)
{
    const auto self = shared_from_this();
    // A turn that no step waits for, such as one ordered elsewhere, falls through to the next test
    // and is ignored there.
    if (order == SensorT::OR_Turn && m_waiting == SensorT::OR_Turn) {
        if (error != 0) {
            OnFailure(error);
        } else {
            FinishStep(0);
        }
        return;
    }
    if (order != SensorT::OR_Distance || !m_distance) {
        return;
    }
    TellStart();
    if (!m_distance) {
        return;
    }
    // Cleared for the next round of a repeating order, so that an old reading cannot pass for a
    // new one.
    const bool isTaken = std::exchange(m_distance->m_bReadingTaken, false);
    const bool isRepeating = TPI::Sensor()->IsTracking();
    if (isRepeating && (error == TPI::ME_LossOfLock || error == TPI::ME_LockedInAfterLossOfLock)) {
        OnLock(error);
        return;
    }
    if (isRepeating && error == 0) {
        // Averaging goes on until the user or the screen ends it.
        if (m_distance->m_bTracking && m_waiting == SensorT::OR_Distance) {
            // The step is over after one tracked reading, but m_distance stays open and tracking
            // continues for the next step. A round without a reading fails the step with ME_Void.
            isTaken ? FinishStep(0) : OnFailure(TPI::ME_Void);
        }
        return;
    }
    const bool wasTracking = m_distance->m_bTracking;
    m_distance.reset();
    // The instrument is still repeating although an error ended the distance here, so it has to be
    // told to stop.
    if (isRepeating) {
        TPI::Sensor()->Cancel();
    }
    SetState(MS_Ready);
    // Tracking broken off with no step waiting is an ordinary stop, not a failure. If a step was
    // waiting, the same error goes to OnFailure and from there into the program.
    if (wasTracking && error == TPI::ME_AbortedOrOccupied && m_waiting == SensorT::OR_None) {
        Tell(ME_Stopped, 0);
    } else if (error != 0 || !isTaken) {
        if (wasTracking && error != TPI::ME_AbortedOrOccupied && GetModel() != nullptr) {
            GetModel()->m_pState->LoseMeasurement();
        }
        OnFailure(error != 0 ? error : int(TPI::ME_Void));
    } else if (m_waiting == SensorT::OR_Distance) {
        FinishStep(0);
    }
}

/// A tracked prism went out of sight or came back; the instrument goes on looking for it.
void MeasurementC::EngineC::OnLock(int error)
{
    const bool isLost = error == TPI::ME_LossOfLock;
    // True just when the lock state changes, so losses that follow each other are reported once. A
    // reading clears the flag too, and a "locked in" after it is then not reported.
    const bool isNew = std::exchange(m_distance->m_bLockLost, isLost) != isLost;
    if (isLost && m_distance->m_bTracking) {
        GetModel()->m_pState->LoseMeasurement();
    }
    if (isLost && m_distance->m_bTracking && m_waiting == SensorT::OR_Distance) {
        OnFailure(error);
    } else if (isNew) {
        ReportError(error);
    }
}

void MeasurementC::EngineC::ReportError(int error) const
{
    const auto code = static_cast<unsigned>(error);
    const int target = GetModel() != nullptr ? GetModel()->m_pState->m_target : SurveyModelC::TG_Chosen;
    MeasErrorHandlerC::Handle(code, TPI::GetMeasErrorKind(code), target);
}

/// The handler may show a message for minutes; the program stands still until it returns.
void MeasurementC::EngineC::OnFailure(int error)
{
    const auto self = shared_from_this();
    const unsigned generation = m_uGeneration;
    // Cleared before anybody is told, so that the timer cannot report the same failure again while
    // the message is open. The old value decides whether a program step has to be finished.
    const bool isAwaited = std::exchange(m_waiting, SensorT::OR_None) != SensorT::OR_None;
    Tell(ME_Failed, 0);
    if (m_bActive && generation == m_uGeneration) {
        ReportError(error);
    }
    if (isAwaited && m_bActive && generation == m_uGeneration) {
        FinishStep(error);
    }
}

void MeasurementC::EngineC::Run(std::vector<MeasProgramC::EntryT> steps, double hz, double v)
{
    const bool isWaiting = std::exchange(m_waiting, SensorT::OR_None) != SensorT::OR_None;
    // Tracking survives a new program, which can use it for its measuring step; a single distance,
    // an average, a turn or a picture is cancelled.
    if (!IsTracking() && (isWaiting || m_distance)) {
        TPI::Sensor()->Cancel();
        m_distance.reset();
        SetState(MS_Ready);
    }
    // Who averages keeps both faces, or the second to one that was kept before. Without either, what an interrupted
    // program left behind belongs to another target.
    const auto count = [&steps](auto... wanted) {
        return std::ranges::count_if(steps, [=](const auto& step) { return ((step.m_iStep == wanted) || ...); });
    };
    // With MP_KeepSecond alone the first face kept earlier is still needed, so nothing is cleared.
    // With both steps the count is 2 and with neither it is 0, and both faces are cleared.
    if (count(MeasProgramC::MP_Average) > 0 && count(MeasProgramC::MP_KeepFirst, MeasProgramC::MP_KeepSecond) != 1) {
        m_first.reset();
        m_second.reset();
    }
    const unsigned generation = ++m_uGeneration;
    // Stop raises m_uGeneration but not this counter, so the result of a stopped program can still
    // be told as long as no new one has begun.
    ++m_uPrograms;
    m_steps = std::move(steps);
    m_uStep = 0;
    m_dHz = hz;
    m_dV = v;
    m_bProgram = true;
    m_bPaused = false;
    Later([this, generation] {
        if (generation != m_uGeneration) {
            return;
        }
        // The owner is asked before the first step as it is between steps; the zeros stand for no
        // error and no step before. Its refusal ends the program with 2.
        if (!m_pOwner->ContinueMeas(0, 0, GetStep(0))) {
            if (generation == m_uGeneration && m_bActive) {
                EndProgram(2);
            }
        } else if (generation == m_uGeneration && m_bActive) {
            DoStep();
        }
    });
}

/// The instrument does one thing at a time.
void MeasurementC::EngineC::EndTracking()
{
    if (EndDistance()) {
        TPI::Sensor()->Cancel();
        SetState(MS_Ready);
        Later([this] { Tell(ME_Stopped, 0); });
    }
}

void MeasurementC::EngineC::DoTurn(double hz, double v, int face)
{
    EndTracking();
    // Set before the order is given: if Turn refuses, OnFailure must see that a step waits and
    // pass the error on to FinishStep.
    m_waiting = SensorT::OR_Turn;
    WatchOrder();
    if (!TPI::Sensor()->Turn(hz, v, face)) {
        OnFailure(TPI::ME_MOTPositGeneral);
    }
}

void MeasurementC::EngineC::TakePicture(int device)
{
    if (m_pCamera == nullptr || !TPI::Sensor()->IsDeviceAvailable(device)) {
        // Without a camera the picture is skipped and the program goes on.
        FinishStep(0);
        return;
    }
    EndTracking();
    m_waiting = SensorT::OR_Picture;
    WatchOrder();
    m_pCamera->Capture(device, [weak = weak_from_this(), generation = m_uGeneration](bool ok) {
        const auto engine = weak.lock();
        // A picture that arrives after a stop, a new program or a reported failure is dropped. One
        // that failed is told to the owner through ok but still finishes the step without an
        // error.
        if (engine != nullptr && engine->m_bActive && generation == engine->m_uGeneration &&
            engine->m_waiting == SensorT::OR_Picture) {
            engine->m_pOwner->OnImageCaptured(ok);
            if (engine->m_bActive && generation == engine->m_uGeneration) {
                engine->FinishStep(0);
            }
        }
    });
}

void MeasurementC::EngineC::DoStep()
{
    if (m_uStep >= m_steps.size()) {
        EndProgram(0);
        return;
    }
    const auto self = shared_from_this();
    const unsigned generation = m_uGeneration;
    // Begin may have ended or replaced the program through the owner, and the step must then not
    // be finished here.
    if (Begin(m_steps[m_uStep]) && m_bActive && generation == m_uGeneration) {
        FinishStep(0);
    }
}

/// True when the step is over; else its end is told later.
bool MeasurementC::EngineC::Begin(MeasProgramC::EntryT step)
{
    switch (step.m_iStep) {
        case MeasProgramC::MP_TurnFace1:
        case MeasProgramC::MP_TurnFace2:
            // A step that follows a tracked target leaves the telescope where the tracking holds
            // it.
            if (step.m_bFollow && IsTracking()) {
                return true;
            }
            // The number of the step is also the number of the face.
            DoTurn(m_dHz, m_dV, step.m_iStep);
            return false;
        case MeasProgramC::MP_ChangeFace: {
            SDI::OPTMeasDataC angles;
            TPI::Sensor()->GetAngles(angles);
            // 3 minus the face gives the other one: 1 becomes 2 and 2 becomes 1.
            DoTurn(angles.GetHz(), angles.GetV(), 3 - TPI::Sensor()->GetFace());
            return false;
        }
        case MeasProgramC::MP_Measure: {
            const bool isStarted = StartDistance();
            // Set even if the start failed, so that OnFailure finishes the step with its error
            // instead of leaving the program standing.
            m_waiting = SensorT::OR_Distance;
            if (!isStarted) {
                OnFailure(TPI::ME_Void);
            }
            return false;
        }
        case MeasProgramC::MP_Store: {
            const unsigned generation = m_uGeneration;
            const bool isStored = m_pOwner->Store();
            // Store may itself have stopped the program or closed the screen; its end must not be
            // told a second time.
            if (!isStored && m_bActive && generation == m_uGeneration) {
                EndProgram(1);
            }
            return isStored;
        }
        case MeasProgramC::MP_KeepFirst:
            m_pOwner->CaptureFace1();
            return true;
        case MeasProgramC::MP_KeepSecond:
            m_pOwner->CaptureFace2();
            return true;
        case MeasProgramC::MP_Average:
            if (m_first && m_second) {
                m_pOwner->AverageFaces(0);
            }
            return true;
        case MeasProgramC::MP_OverviewPicture:
            TakePicture(CFA::CT_OVC);
            return false;
        case MeasProgramC::MP_TelescopePicture:
            TakePicture(CFA::CT_OAC);
            return false;
        case MP_WAIT_FOR_USER:
            // m_waiting stays at OR_None, so CheckOrder finds nothing to time out. The program
            // rests until Trigger, Stop, Run or Deactivate.
            m_bPaused = true;
            SetState(MS_Ready);
            return false;
        default:
            return true;
    }
}

void MeasurementC::EngineC::Trigger()
{
    // A second trigger before the posted function runs finds the flag cleared and cannot skip a
    // step.
    if (std::exchange(m_bPaused, false)) {
        Later([this, generation = m_uGeneration] {
            if (generation == m_uGeneration) {
                FinishStep(0);
            }
        });
    }
}

void MeasurementC::EngineC::FinishStep(int error)
{
    const auto self = shared_from_this();
    const unsigned generation = m_uGeneration;
    m_waiting = SensorT::OR_None;
    // Gets the error, the step just done and the one to come, with 0 after the last. The owner may
    // return true after an error too, and the program then goes on with the next step.
    const bool goesOn = m_pOwner->ContinueMeas(error, GetStep(m_uStep), GetStep(m_uStep + 1));
    if (!m_bActive || generation != m_uGeneration) {
        return;
    }
    if (!goesOn) {
        EndProgram(error != 0 ? 1 : 2);
        return;
    }
    ++m_uStep;
    // Each step begins in an event of its own, however many follow each other without waiting.
    Later([this, generation] {
        if (generation == m_uGeneration) {
            DoStep();
        }
    });
}

void MeasurementC::EngineC::EndProgram(int result)
{
    // The state is cleared before the owner is called, because it may start the next program from
    // there. Result 0 means that the steps were run to the end, 1 that a step failed or storing
    // did, 2 that the owner or Stop ended it.
    m_bProgram = false;
    m_waiting = SensorT::OR_None;
    m_pOwner->OnTargetPointMeasFinished(result);
}

void MeasurementC::EngineC::Stop()
{
    if (!IsMeasuring()) {
        return;
    }
    ++m_uGeneration;
    const bool wasProgram = std::exchange(m_bProgram, false);
    const bool wasDistance = EndDistance();
    if (wasDistance || m_waiting != SensorT::OR_None) {
        TPI::Sensor()->Cancel();
    }
    m_waiting = SensorT::OR_None;
    m_bPaused = false;
    SetState(MS_Ready);
    if (wasDistance) {
        Later([this] { Tell(ME_Stopped, 0); });
    }
    if (wasProgram) {
        Later([this, program = m_uPrograms] {
            // Compares programs, not generations: a distance started and stopped in the meantime
            // raises the generation, but the owner must still hear that its program ended.
            if (program == m_uPrograms) {
                m_pOwner->OnTargetPointMeasFinished(2);
            }
        });
    }
}

void MeasurementC::EngineC::EndAveraging()
{
    if (m_iState != MS_Averaging) {
        return;
    }
    TPI::Sensor()->Cancel();
    m_distance.reset();
    SetState(MS_Ready);
    // The generation is left as it is, because the program goes on with the mean as the result of
    // its step. If no reading was added, the step ends with an error.
    if (std::exchange(m_waiting, SensorT::OR_None) == SensorT::OR_Distance) {
        Later([this, generation = m_uGeneration] {
            if (generation == m_uGeneration) {
                FinishStep(GetModel()->m_pState->m_mean.m_iCount > 0 ? 0 : int(TPI::ME_AbortedOrOccupied));
            }
        });
    }
}

/// In face I, whichever of the two was measured first.
void MeasurementC::EngineC::AverageFaces()
{
    if (!m_first || !m_second) {
        return;
    }
    TPI::MeasDataC first = *m_first;
    TPI::MeasDataC second = *m_second;
    ToFace1(first);
    ToFace1(second);
    TPI::MeasDataC mean = first;
    // Half the difference is added to the first angle, because a plain mean fails across zero: 6.2
    // and 0.1 would give 3.15, on the opposite side of the circle.
    double hz = first.GetHz() + MAT::AngleDifference(second.GetHz(), first.GetHz()) / 2.0;
    double v = first.GetV() + MAT::AngleDifference(second.GetV(), first.GetV()) / 2.0;
    // With a first V of 0.002 and a difference of -0.008, v becomes -0.002. It is turned into
    // 0.002, and hz by half a circle, which is the same direction.
    if (v < 0.0) {  // beyond the zenith
        v = -v;
        hz += GMAT::PI;
    }
    MAT::AdjustAngle(hz);
    mean.SetHz(hz);
    mean.SetV(v);
    mean.SetFaceKind(DataT::FK_Mean);
    // The surveyor may have put it right between the faces, which are not kept in the order of time.
    const DataT& last = GetModel()->GetCurrentMeasurement();
    mean.SetReflectorHeight(last.GetReflectorHeight(), last.GetReflectorHeightSource());
    // Comes last because the height difference is computed from the angles and the reflector
    // height set above.
    SetDistance(mean, (first.GetSlopeDistance() + second.GetSlopeDistance()) / 2.0);
    m_average = mean;
}

void MeasurementC::EngineC::ShowAverage()
{
    if (m_average && GetModel() != nullptr) {
        GetModel()->SetCurrentMeasurement(*m_average);
        // The position is replaced together with the measurement, so the two belong to the same
        // point.
        GetModel()->SetCurrentPosition(ComputePosition(*m_average));
    }
}

}  // namespace TBL
