/*
 * Runs the measuring of a station setup and hands over to the computation. Activation starts the
 * set, each measured prism becomes a target of m_pResection, and the completed set leads to
 * CalculateResection, by way of a change of face when the instrument is in the second one. Screens
 * opened from here report back through OnActiveControllerClosed, where the exit code decides
 * whether to close, compute or measure again. Without SetComAdapter there is no m_pLine, so it is
 * tested before use.
 */
#include "FWT_ResectionMeasController.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_MeasModel.h"
#include "FWT_OpenMessage.h"
#include "FWT_PositionMeasData.h"
#include "FWT_ResectionData.h"
#include "FWT_ResectionLine.h"
#include "FWT_ResectionSet.h"
#include "FWT_Texts.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "TBL_SurveyModel.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"

#include <utility>

namespace FWT {
namespace {

// The station id format matches what GetNextStationId builds, up to 12 characters of the name and
// at least three digits, as in "S1#003". A change to one has to be made in the other too, or the
// ids will differ in form.
constexpr PWZ::ResectionUserT MONITORING = {.m_iApplicationId = AT_AppId,
                                            .m_szRecordName = "TM_Setup",
                                            .m_szLogChannel = LOG,
                                            .m_szStationIdFormat = "%.12s#%.03d",
                                            .m_iLastStationIdTry = 999,
                                            .m_bKeepsHeightInForce = true,
                                            .m_iLeastHelmertHeights = 2,
                                            .m_iLeastForScale = 3,
                                            .m_bSelectsWithoutSolution = true,
                                            .m_bStoresLastCount = true,
                                            .m_bRenamesStation = true,
                                            .m_iSecondsToRead = 60};

}  // namespace

ResectionMeasController::ResectionMeasController()
    : m_pResection(std::make_unique<PWZ::Resection>(MONITORING)),
      m_pOutcome(std::make_unique<ResectionResultsData>()),
      m_stateObserver([this](int notice, int state) {
          // The line may be missing for the whole run. The set is dereferenced here, which is why
          // the observer is attached only after OnInitController has found one.
          if (notice == NT_State && m_pLine != nullptr) {
              m_pLine->TellState(GetSet()->GetName(), state);
          }
      })
{
}

ResectionMeasController::~ResectionMeasController() = default;

// Remote commands are attached when the screen is first activated, not on a return to it, so a
// line made later could report but not be steered.
void ResectionMeasController::SetComAdapter(ComAdapter& com, const Message* request)
{
    m_pLine = std::make_unique<ResectionLine>(com, *this, request);
}

// Null when the model has no set or one of another kind; OnInitController then stops before it
// creates the results model.
std::shared_ptr<ResectionSet> ResectionMeasController::GetSet() const
{
    auto set = std::dynamic_pointer_cast<ResectionSet>(GetMeasModel()->GetPositionSet());
    VERIFY(set != nullptr);
    return set;
}

// The cast holds because OnInitController puts in a ResectionResultsModel and nothing else
// replaces it. Before that there is no model to refer to.
PWZ::ResectionResultsModel& ResectionMeasController::GetResults() const
{
    return static_cast<PWZ::ResectionResultsModel&>(*m_results.GetModel());
}

// The screen's life.

void ResectionMeasController::OnInitController()
{
    API::Log(LOG, 3, "RMC.OnInitController");
    if (GetMeasModel() == nullptr || GetSet() == nullptr) {
        return;
    }
    m_results.SetModel(new PWZ::ResectionResultsModel);
    m_stateObserver.Attach(GetSubject());
    MeasController::OnInitController();
}

/// What it opened and closed leads back here as well, and that is no reason to measure again.
void ResectionMeasController::OnControllerActivated()
{
    API::Log(LOG, 3, "RMC.OnControllerActivated");
    MeasController::OnControllerActivated();
    if (!IsReturning() && m_pLine != nullptr) {
        m_pLine->AttachRemoteCommands();
    }
    // On a return the flag is read and cleared in one step, so one wish to repeat gives one new
    // measurement. Coming back from the change of face finds it false and starts nothing.
    if (!IsReturning() || std::exchange(m_bRepeats, false)) {
        GUI::ShowInfoText(StringC(AT_AppId, I_FWT_STARTING_RESECTION));
        Start();
    }
}

void ResectionMeasController::OnControllerClosed(int exitCode)
{
    API::Log(LOG, 3, "RMC.OnControllerClosed(%d)", exitCode);
    // The commands are detached first, so the office cannot steer a run that is closing. The
    // result goes out before the base class closes, while the model and the outcome can still be
    // read.
    if (m_pLine != nullptr) {
        m_pLine->DetachRemoteCommands();
        SendResectionResult(exitCode);
    }
    MeasController::OnControllerClosed(exitCode);
}

void ResectionMeasController::OnActiveControllerClosed(int id, int exitCode)
{
    MeasController::OnActiveControllerClosed(id, exitCode);
    if (exitCode == EC_KEY_QUIT) {
        return;
    }
    // This must be tested before the id: the results screen closes with this code too, and the
    // next branch would take it for a cancellation.
    if (exitCode == EC_RESECTION_CALC_REPEAT) {
        m_bRepeats = true;
    } else if (id == CTL_Results) {
        // Only EC_KEY_CONT is the surveyor's consent; any other way out of the results cancels the
        // setup.
        Close(exitCode == EC_KEY_CONT ? EC_RESECTION_CALC_DONE : EC_RESECTION_CALC_CANCELED);
    } else if (id == CTL_ChangeFace) {
        // The exit code does not matter here: the targets are already measured, and the
        // computation was only waiting for the screen to close.
        CalculateResection();
    }
}

void ResectionMeasController::Stop()
{
    API::Log(LOG, 3, "RMC.Stop");
    MeasController::Stop();
    Close(EC_RESECTION_CALC_CANCELED);
}

void ResectionMeasController::RepeatUnseen()
{
    API::Log(LOG, 3, "RMC.RepeatUnseen");
    if (GetState() == S_Paused && IsActive() && !IsLevelOpen()) {
        Start();
        return;
    }
    if (GetActiveControllerID() != CTL_Results) {
        return;
    }
    // The set must be changed before the screen closes. The exit code then sets m_bRepeats, the
    // next activation measures again, and the computation finds GetShowResults() false and goes to
    // AcceptByItself instead of waiting for someone.
    GetSet()->SetShowResults(false);
    RefuseActiveQuestion();
    GetActiveController()->Close(EC_RESECTION_CALC_REPEAT);
}

// Measuring.

void ResectionMeasController::ApplyMeasConfig()
{
    constexpr int typedIn = 3;
    TPI::InstrumentInfoC instrument;
    instrument.Get();
    const bool isPrecise = (instrument.GetCapabilities() & TPI::InstrumentInfoC::DC_Precise) != 0;
    // Starting from the present configuration means that only what is set below differs from it.
    // The precise distance mode is asked for only if the instrument reports that capability,
    // otherwise the standard one.
    TPI::MeasDataC config = GetSurveyModel()->GetMeasConfig();
    VERIFY(config.SetEDMMode(isPrecise ? TPI::MeasDataC::EM_Precise : TPI::MeasDataC::EM_Standard));
    VERIFY(config.SetATRMode(TPI::MeasDataC::AM_On));
    VERIFY(config.SetEDMKind(TPI::MeasDataC::EK_IR));
    config.SetReflectorHeight(0.0F, typedIn);
    GetSurveyModel()->SetMeasConfig(config, false, true);
}

void ResectionMeasController::OnBeginSet()
{
    API::Log(LOG, 3, "RMC.OnBeginSet");
    // The controller can measure more than once. Targets left from an earlier run would enter the
    // computation again and count towards the minimum number of reflectors.
    m_pResection->Targets()->Clear();
}

/// A full card is no reason to lose the station: what it does, all prisms would seem to do.
bool ResectionMeasController::StorePoint()
{
    if (!HasMeasurement()) {
        return false;
    }
    // The answer of the base class is not used, so a point fails here only when there is no
    // measurement.
    MeasController::StorePoint();
    return true;
}

/// The prism just measured, and where it stands.
bool ResectionMeasController::AddTarget()
{
    const PositionPtrT position = GetMeasModel()->GetCurrent()->Pos;
    const auto target = PWZ::ResectionTarget::Create();
    target->SetPointId(position->GetName());
    target->SetMeasurement(*GetSurveyModel());
    try {
        // A position without a point in the job yields a null reference, which is refused below.
        // Reading the point can throw a database error; that too costs only this target and does
        // not leave the method.
        const auto point =
            position->m_refPR.IsNull() ? ODM::DbTechnicalPointRefC() : position->m_refPR->GetTechnicalPoint();
        if (!VERIFY(!point.IsNull())) {
            return false;
        }
        SDI::PositionC known = point->GetPosition();
        if (!PWZ::ResectionTarget::ConvertToLocalGrid(known, LOG)) {
            return false;
        }
        // The set's own coordinates replace those of the stored point. This has to follow the
        // conversion, which would otherwise be applied to them as well.
        known.SetCoordinates(position->GetCoordinates());
        target->SetTechPointSource(point);
        target->SetSourcePosition(known);
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
        return false;
    }
    // Added last, so that a failure above leaves no half-filled target in the list.
    m_pResection->Targets()->Add(target);
    return true;
}

bool ResectionMeasController::OnPositionMeas(const SDI::CoordinatePointC& measured)
{
    API::Log(LOG, 3, "RMC.OnPositionMeas");
    // A prism that gives no target ends here with false: the office is not told of a measured
    // position, and the base class does not handle it as one.
    if (!AddTarget()) {
        return false;
    }
    if (m_pLine != nullptr) {
        m_pLine->TellPosition(MakeMeasData(measured));
    }
    return MeasController::OnPositionMeas(measured);
}

void ResectionMeasController::OnPositionMeasError(int code)
{
    API::Log(LOG, 3, "RMC.OnPositionMeasError %d", code);
    if (m_pLine != nullptr) {
        m_pLine->TellPosition(MakeErrorData(code));
    }
    MeasController::OnPositionMeasError(code);
}

void ResectionMeasController::OnSetCompleted()
{
    API::Log(LOG, 3, "RMC.OnSetCompleted");
    // Called on the base class on purpose of the flow: the override would also close this screen
    // as cancelled, before anything is computed.
    MeasController::Stop();
    MeasController::OnSetCompleted();
    constexpr int secondFace = 2;
    // In the second face the computation waits for the change of face. OnActiveControllerClosed
    // picks it up again under CTL_ChangeFace.
    if (TPI::Sensor()->GetFace() == secondFace) {
        Open(CTL_ChangeFace, std::make_unique<TBL::ChangeFaceControllerC>(0, 1, 0));
    } else {
        CalculateResection();
    }
}

/// Monitoring waits for the end of this, and nobody may be there.
void ResectionMeasController::OnNotReady()
{
    API::Log(LOG, 4, "The resection cannot be measured");
    if (GetState() == S_Measuring) {
        MeasController::OnNotReady();
    }
    // Fail closes with an error code, so the office hears of too few targets instead of a
    // cancelled setup.
    Fail(ResectionResultsData::RI_NoMinimumTargetsReached);
    ShowWhyNotReady();  // that is what has to be done first
}

}  // namespace FWT
