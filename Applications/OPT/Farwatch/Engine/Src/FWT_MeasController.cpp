/*
 * Steers a measuring run over the targets of a set, between the states stopped, measuring and
 * paused, and keeps title, keys and map in step with it. Keys and callers end in Start, Stop,
 * Pause, Resume or Skip, which change the state through SetState; its observers may change it
 * again, so a measurement begins only if the new state has held. Activation borrows the measuring
 * configuration and enables the error handler, closing undoes both. While an error message is
 * open, closing is put off until it has been answered.
 */
#include "FWT_MeasController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "FWT_MapController.h"
#include "FWT_MeasModel.h"
#include "FWT_MeasPages.h"
#include "FWT_OpenMessage.h"
#include "FWT_RunEntry.h"
#include "FWT_Texts.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_Resource.h"
#include "TBL_Instrument.h"
#include "TBL_MeasResults.h"
#include "TBL_StationSetup.h"
#include "TBL_SurveyModel.h"

#include <utility>

namespace FWT {

MeasController::MeasController()
    : m_messageObserver([this](int, int) {
          // The request is cleared before Close is called, so it is carried out once, even if that
          // opens and ends another message.
          if (const auto exitCode = std::exchange(m_closeBehindMessage, std::nullopt)) {
              Close(*exitCode);
          }
      }),
      m_unreachableObserver([this](int change, int) {
          // The notice carries the number of the state change it belongs to. Sent under 7, it is
          // dropped once a pause has made it 8; otherwise the target counts as failed and the run
          // moves on.
          if (m_state == S_Measuring && static_cast<unsigned>(change) == m_uChange) {
              OnPositionMeasError(0);
              MeasureNext();
          }
      }),
      m_levelObserver([this](int, int) { CloseLevel(); })
{
    VERIFY(AddGuardController(CTL_MeasStart, CreateMeasStartController(TBL::MSF_Null)));
    m_messageObserver.Attach(m_errorHandler.GetClosedSubject());
    m_unreachableObserver.Attach(&m_unreachable);
    m_levelObserver.Attach(m_levelTimer.GetSubject());
}

MeasController::~MeasController() = default;

MeasModel* MeasController::GetMeasModel() const
{
    auto* const model = dynamic_cast<MeasModel*>(GetModel());
    VERIFY(model != nullptr);
    return model;
}

bool MeasController::SetModel(GUI::ModelC* model)
{
    return dynamic_cast<MeasModel*>(model) != nullptr && TabbedControllerC::SetModel(model);
}

// The screen's life.

void MeasController::OnInitController()
{
    API::Log(LOG, 3, "MC.OnInitController");
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    SetSurveyModel(new TBL::SurveyModelC(0));
    // The measuring model takes over the survey model just created; the pages built below show
    // values of both.
    model->SetModel(GetSurveyModel());
    GetMeasResults()->SetSource(SDI::PositionC::CSRC_TotalStation);
    GetMeasResults()->SetAveraging(false);  // the mean of a target that moves says nothing
    CreatePages();
    UpdateFunctionKeys();
    TabbedControllerC::OnInitController();
}

void MeasController::OnControllerActivated()
{
    API::Log(LOG, 3, "MC.OnControllerActivated");
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    if (IsReturning()) {  // from the level: the run is paused, not over
        Activate();
        TabbedControllerC::OnControllerActivated();
        // The flag is used up here, so a later return from another screen doesn't resume a run
        // that was paused on purpose.
        if (std::exchange(m_bLevelled, false) && m_state == S_Paused) {
            Resume();
        }
        return;
    }
    // Has to be asked before Borrow. The reflector's name is noted at the first activation only;
    // when the screen is activated again, the name noted then stays.
    const bool isFirst = !m_measConfig.IsBorrowed();
    m_measConfig.Borrow();
    ApplyMeasConfig();
    if (isFirst) {
        m_strUsersReflector = GetSurveyModel()->GetMeasConfig().GetReflectorName();
    }
    const PositionSet& set = *model->GetPositionSet();
    GetMeasResults()->SetApplication({});
    CanStore();
    Activate();
    m_errorHandler.SetTimeOut(SecondsToTimeOut(set.GetMeasErrorTimeout()));
    m_errorHandler.SetHideErrors(!set.GetShowMeasErrors());
    // Tilt is of no interest yet; SetState switches this on when measuring begins.
    m_errorHandler.SetActive(false);
    m_errorHandler.Enable();
    // The title tells the place in the pass and Start needs a target, so the pass is made before
    // both.
    model->CreateIterator();
    UpdateTitle();
    if (model->CheckOption(MeasModel::O_AutoStart)) {
        Start();
    }
    TabbedControllerC::OnControllerActivated();
}

ODM::DbApplicationRefC MeasController::CreateEntry() const
{
    return CreateRunEntry();
}

void MeasController::StopAndClose(int exitCode)
{
    API::Log(LOG, 3, "MC.StopAndClose");
    // One key is enough: F4 is tried only when F6 found no message to close.
    const bool isMessageClosed = CloseDialogWithF6() || CloseDialogWithF4();
    // Asked before Stop, which ends the measurement. If one was under way behind the message, the
    // exit code is only kept, and Close is not called here.
    const bool isEndAwaited = isMessageClosed && IsMeasuring();
    Stop();
    if (isEndAwaited) {
        m_pendingClose = exitCode;
    } else {
        Close(exitCode);
    }
}

bool MeasController::Close(int exitCode, bool ask)
{
    if (m_errorHandler.IsMessageOpen()) {
        API::Log(LOG, 3, "IsDlgErrorActive");
        // The handler's code is still on the stack, so closing now would pull the object from
        // under it. The message observer calls Close again with this code; of several requests the
        // last one counts.
        m_closeBehindMessage = exitCode;
        return false;
    }
    return TabbedControllerC::Close(exitCode, ask);
}

bool MeasController::ConfirmClose(bool)
{
    API::Log(LOG, 3, "MC.ConfirmClose - Meas state %d", GetState());
    // A stopped run closes without a question. After "No" ConfirmStop has already seen to it that
    // the run goes on.
    if ((m_state == S_Measuring || m_state == S_Paused) && !ConfirmStop()) {
        return false;
    }
    SetState(S_Stopped);
    return true;
}

void MeasController::OnControllerClosed(int exitCode)
{
    API::Log(LOG, 3, "MC.OnControllerClosed(%d)", exitCode);
    MeasurementC::OnControllerClosed(exitCode);
    m_errorHandler.Disable();
    m_measConfig.GiveBack();
    TabbedControllerC::OnControllerClosed(exitCode);
}

void MeasController::OnActiveControllerClosed(int id, int exitCode)
{
    API::Log(LOG, 3, "MC.OnActiveControllerClosed(%d,%d)", id, exitCode);
    // Quitting from a screen on top closes this one as well, instead of returning to it.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    // Noted before the base class goes on, since OnControllerActivated reads it to decide whether
    // to resume.
    m_bLevelled = id == CTL_ErrorHandler && exitCode == EC_KEY_CONT;
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
}

// Steering.

bool MeasController::SetState(EngineStateT state)
{
    m_state = state;
    m_errorHandler.SetActive(state == S_Measuring);
    // Observers may call SetState again from within Notify. If this call made the number 5 and an
    // observer pauses the run, it is 6 afterwards, and the false returned keeps the caller from
    // measuring in a state that is over.
    const unsigned change = ++m_uChange;
    m_subject.Notify(NT_State, state);
    return change == m_uChange;
}

void MeasController::Start()
{
    API::Log(LOG, 3, "MC.Start");
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    if (model->GetCurrent() == nullptr) {
        model->CreateIterator();  // a station that was lost may be there again
    }
    if (model->GetCurrent() == nullptr) {
        UpdateTitle();
        OnNotReady();
        return;
    }
    // A start begins with the first target. OnBeginSet is called only when the pass had already
    // moved on from there.
    if (model->GetIndex() > 0) {
        API::Log(LOG, 3, "Reset iterator. Current index: %d", model->GetIndex());
        model->Restart();
        OnBeginSet();
    }
    m_bFirstStep = true;
    m_iRetries = 0;
    if (SetState(S_Measuring)) {
        MeasurePosition();
    }
    UpdateTitle();
    UpdateFunctionKeys();
}

void MeasController::Stop()
{
    API::Log(LOG, 3, "MC.Stop");
    CloseDialogWithF6();
    StopMeasurement();
    // Stopping twice tells the observers once.
    if (m_state != S_Stopped) {
        SetState(S_Stopped);
    }
    UpdateTitle();
    UpdateFunctionKeys();
}

void MeasController::Pause()
{
    API::Log(LOG, 3, "MC.Pause");
    if (m_state != S_Measuring) {
        return;
    }
    // The message goes first, then the measurement, and only then do observers hear of the pause.
    CloseDialogWithF6();
    StopMeasurement();
    PauseByItself();
}

void MeasController::PauseByItself()
{
    // Resume leaves the retries alone, so they are cleared here for the target it goes on with.
    m_iRetries = 0;
    SetState(S_Paused);
    UpdateFunctionKeys();
}

void MeasController::OnNotReady()
{
    if (m_state != S_Paused) {
        PauseByItself();
    }
    ShowWhyNotReady();
}

void MeasController::ShowWhyNotReady() const
{
    // A missing height shows as NaN. It is told only when the instrument check has passed.
    if (TBL::CheckInstrument(true) &&
        GMP::IsNAN(GetSurveyModel()->GetSetup().GetStationPosition().GetCoordinates().GetHeight())) {
        GUI::ShowInfoText(StringC(AT_AppId, M_FWT_STATION_WITHOUT_HEIGHT));
    }
}

void MeasController::Resume()
{
    API::Log(LOG, 3, "MC.Resume");
    // Between two rounds there is nothing to go on with: Start begins the next one at its first
    // target. Within a round the index stays, and the interrupted target is measured again.
    if (GetMeasModel() != nullptr && !GetMeasModel()->IsPassBegun()) {
        Start();
        return;
    }
    CloseDialogWithF4();
    m_bFirstStep = true;
    if (SetState(S_Measuring)) {
        UpdateTitle();  // until now it told of the next round
        MeasurePosition();
    }
    UpdateFunctionKeys();
}

void MeasController::Skip()
{
    API::Log(LOG, 3, "MC.Skip");
    CloseDialogWithF6();
    StopMeasurement();
    MeasModel* const model = GetMeasModel();
    // Read after the message is closed and the measurement stopped, either of which may have
    // changed the state. Between rounds no target is in turn, so there is none to skip.
    const bool isBetweenSets = m_state == S_Paused && model != nullptr && !model->IsPassBegun();
    if (model == nullptr || model->GetCurrent() == nullptr || isBetweenSets ||
        (m_state != S_Measuring && m_state != S_Paused)) {
        return;
    }
    // Skipping ends a pause: the run goes on measuring with the next target.
    if (m_state == S_Paused && !SetState(S_Measuring)) {
        return;
    }
    UpdateFunctionKeys();
    KeepFailure();
    MeasureNext();
}

/// Measuring pauses meanwhile: a run without breaks would never let anybody leave.
bool MeasController::ConfirmStop()
{
    using MessageT = GUI::MessageDialogC;
    constexpr unsigned number = 8001;
    constexpr int seconds = 5;
    // Kept before Pause changes the state, to know afterwards whether to go on.
    const bool isMeasuring = m_state == S_Measuring;
    m_bStopAsked = isMeasuring;
    Pause();
    const int answer =
        GUI::ShowMessageBox(MessageT::MT_Question, number, StringC(AT_AppId, M_FWT_CONFIRM_STOP_MONITORING),
                            MessageT::MBR_Yes | MessageT::MBR_No, seconds);
    m_bStopAsked = false;
    if (answer == MessageT::MBR_Yes) {
        return true;
    }
    // Any answer but "Yes" resumes a round, even one that the user had paused before. Between
    // rounds the run stays paused, or the next one would begin too early.
    const bool isInRound = isMeasuring || GetMeasModel()->IsPassBegun();  // between two it waits for the next one
    if (isInRound && m_state == S_Paused && IsActive()) {                 // else a station setup has come in between
        Resume();
    }
    return false;
}

bool MeasController::ConfirmStation()
{
    return TBL::ConfirmStation();
}

void MeasController::OnF1Pressed()
{
    API::Log(LOG, 3, "MC.OnF1Pressed");
    if (m_state == S_Measuring || m_state == S_Paused) {
        if (ConfirmStop()) {
            Stop();
        }
    } else if (TBL::CheckInstrument(true) && ConfirmStation()) {
        Start();
    }
}

void MeasController::OnF2Pressed()
{
    API::Log(LOG, 3, "MC.OnF2Pressed");
    // In a stopped run this does nothing, as Pause acts only while measuring.
    if (m_state != S_Paused) {
        Pause();
    } else if (TBL::CheckInstrument(true) && ConfirmStation()) {
        Resume();
    }
}

void MeasController::OnF5Pressed()
{
    API::Log(LOG, 3, "MC.OnF5Pressed");
    Skip();
}

// Pages, title and keys.

void MeasController::CreatePages()
{
    MeasModel* const model = GetMeasModel();
    VERIFY(AddPage(new MeasPage(model), StringC(0, HT_SurveyTab),
                   GUI::GetAppResourceUrl(AT_AppId, "survey_$SCALEFACTOR$.png")));
    m_pMap = new MapController;
    // The map is given its model before it becomes a page, because its first drawing reads from
    // it.
    m_pMap->SetModel(model);
    VERIFY(AddPage(m_pMap, StringC(AT_AppId, TT_FWT_MAP)));
}

void MeasController::UpdateTitle()
{
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    const MeasModel::PositionData* const current = model->GetCurrent();
    if (current == nullptr) {
        model->SetItemEmpty(MeasModel::MI_PointId);
        SetTitle(model->GetTitleBase());
    } else {
        // Until the next one is measured, the values are those of the last one.
        if (m_state == S_Measuring || model->GetItemWStr(MeasModel::MI_MeasuredId).IsEmpty()) {
            model->SetItemVal(MeasModel::MI_PointId, current->Pos->GetName());
        }
        // The index counts from 0: 2 in a pass of 12 reads as the third of 12.
        SetTitle(GUI::FormatText(AT_AppId, T_FWT_MEAS_FORMAT, model->GetIndex() + 1, model->GetPass().size()) + ", " +
                 GetRunText());
    }
    // Null until the pages are created.
    if (m_pMap != nullptr) {
        m_pMap->Refresh();
    }
}

StringC MeasController::GetRunText() const
{
    return GUI::FormatText(AT_AppId, T_FWT_ROUND_FORMAT, GetMeasModel()->GetPositionSet()->GetSetCount() + 1);
}

void MeasController::UpdateFunctionKeys()
{
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    const bool isRunning = m_state == S_Measuring || m_state == S_Paused;
    SetKey(F1, StringC(0, isRunning ? int(HT_Stop) : int(HT_Start)));
    // Four cases: pause while measuring, nothing when stopped, resume within a round, and "measure
    // now" between rounds, where Resume turns into Start.
    SetKey(F2,
           m_state == S_Measuring ? StringC(0, HT_Pause)
           : m_state != S_Paused  ? StringC()
           : model->IsPassBegun() ? StringC(0, HT_Resume)
                                  : StringC(AT_AppId, K_FWT_MEASURE_NOW),
           isRunning);
    SetKey(F5, StringC(AT_AppId, K_FWT_SKIP), isRunning);
    // Left out instead, they would stop and pause the run all the same.
    ShowKey(F1, model->CheckOption(MeasModel::O_KeyStop));
    ShowKey(F2, model->CheckOption(MeasModel::O_KeyPause));
    // Offered under the same rule by which Skip refuses between rounds, and not for a single
    // target, which has no next one.
    ShowKey(F5, model->CheckOption(MeasModel::O_KeySkip) && model->GetPositionSet()->GetCollection()->Count() > 1 &&
                    (m_state != S_Paused || model->IsPassBegun()));
    RefreshKeys();
}

}  // namespace FWT
