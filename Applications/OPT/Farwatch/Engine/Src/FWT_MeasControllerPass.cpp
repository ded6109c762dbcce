/*
 * Drives a run over the positions of a set, measuring one after the other. MeasureNext moves the
 * model on, MeasurePosition works out the angles and starts a measuring program, Store keeps the
 * result, and OnTargetPointMeasFinished decides whether to repeat, go on or stop. Measuring needs
 * m_state to be S_Measuring. A changed m_uChange shows code that resumes later that the run was
 * altered meanwhile.
 */
#include "FWT_MeasController.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "FWT_Accessors.h"
#include "FWT_MapController.h"
#include "FWT_MeasModel.h"
#include "FWT_PositionMeasData.h"
#include "FWT_Texts.h"
#include "GMAT_Angle.h"
#include "GMAT_DateTime.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_StoreWhole.h"
#include "TBL_Instrument.h"
#include "TBL_MeasProgram.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"
#include "TPI_MeasError.h"
#include "TPI_Sensor.h"

#include <utility>

// One position after the other.

namespace FWT {
namespace {

// Counts repeats, not attempts: with 2 a position is tried at m_iRetries 0, 1 and 2 before
// HandleFailure gives it up.
constexpr int MAX_RETRIES = 2;

// With two faces and the telescope in face 2 the steps are: turn to face 2, measure, keep first,
// turn to face 1, measure, keep second, average, store. Starting in the present face saves one
// change of face for each position.
TBL::MeasProgramC MakeProgram(bool twoFaces, bool follow)
{
    using ProgramT = TBL::MeasProgramC;
    ProgramT program;
    if (twoFaces) {
        // Begins in the face in which the telescope stands.
        const bool isInFace2 = TPI::Sensor()->GetFace() == 2;
        program.Append(isInFace2 ? ProgramT::MP_TurnFace2 : ProgramT::MP_TurnFace1);
        program.Append(ProgramT::MP_Measure);
        program.Append(ProgramT::MP_KeepFirst);
        program.Append(isInFace2 ? ProgramT::MP_TurnFace1 : ProgramT::MP_TurnFace2);
        program.Append(ProgramT::MP_Measure);
        program.Append(ProgramT::MP_KeepSecond);
    } else {
        // Only a program with one face can follow; with two faces the flag has no effect.
        follow ? program.AppendFollow(ProgramT::MP_TurnFace1) : program.Append(ProgramT::MP_TurnFace1);
        program.Append(ProgramT::MP_Measure);
    }
    program.Append(ProgramT::MP_Average);
    program.Append(ProgramT::MP_Store);
    return program;
}

}  // namespace

void MeasController::MeasureNext()
{
    API::Log(LOG, 3, "MC.MeasureNext");
    MeasModel* const model = GetMeasModel();
    if (model == nullptr) {
        return;
    }
    if (!model->Advance()) {
        // OnSetCompleted notifies observers, and one of them may pause or restart the run. Without
        // this comparison a second order would be built on top of what they began.
        const unsigned change = m_uChange;
        OnSetCompleted();
        if (change != m_uChange) {
            UpdateFunctionKeys();
            return;  // paused, or the next cycle, which fell due meanwhile, has begun
        }
        // The order is built anew for each set, since the expected places may have moved with the
        // last measurements.
        model->CreateIterator();
        OnBeginSet();
    }
    UpdateTitle();
    MeasurePosition();
}

void MeasController::MeasurePosition()
{
    MeasModel* const model = GetMeasModel();
    if (!VERIFY(m_state == S_Measuring) || model == nullptr) {
        return;
    }
    model->BeginPass();
    m_errorHandler.ResetRemeasure();
    const MeasModel::PositionData* const current = model->GetCurrent();
    // Null means an empty order, which CreateIterator leaves when it could compute angles for no
    // position at all.
    if (current == nullptr) {
        API::Log(LOG, 6, "No position can be aimed at");
        OnNotReady();
        return;
    }
    API::Log(LOG, 3, "Measure %S", current->Pos->GetName());
    GetSurveyModel()->SetPointId(current->Pos->GetName(), false);
    if (GetMeasState() != MS_Measuring) {
        TPI::Sensor()->ResetDist();  // what the pages still show is of another target
    }
    // Must come before ComputeAngles, which takes the reflector height from the configuration that
    // may change here.
    SetReflector();
    double hz = 0.0;
    double v = 0.0;
    if (!ComputeAngles(hz, v)) {
        API::Log(LOG, 6, "Position '%s' not processed", current->Pos->GetName());
        PassUnreachable();
        return;
    }
    // Only positions that fail in direct succession count, so one that can be aimed at starts the
    // count again.
    m_iUnreachable = 0;
    const bool isTracking = GetMeasState() == MS_Measuring;
    // The telescope follows only while tracking and after the first step. A retry sets
    // m_bFirstStep again and so gets the plain turn.
    RunProgram(MakeProgram(model->GetPositionSet()->GetUseTwoFaces(), isTracking && !m_bFirstStep), hz, v, true);
}

/// It counts as failed, and the next one follows from the event loop.
void MeasController::PassUnreachable()
{
    // With three positions in the pass the first two failures post a message and the third ends
    // the round. Without this limit a run in which nothing can be aimed at would go round for
    // ever.
    if (++m_iUnreachable >= static_cast<int>(GetMeasModel()->GetPass().size())) {
        m_iUnreachable = 0;
        OnPositionMeasError(0);
        OnNotReady();
    } else {
        // The message carries the present m_uChange, so that one posted before a pause can be told
        // from a current one.
        m_unreachable.Post(static_cast<int>(m_uChange));
    }
}

void MeasController::SetReflector()
{
    StringC name = GetMeasModel()->GetCurrent()->Pos->GetReflectorName();
    if (name.IsEmpty()) {  // of a set made without an instrument; not that of the target before
        name = m_strUsersReflector;
    }
    TPI::MeasDataC config = GetSurveyModel()->GetMeasConfig();
    // The configuration is set only if the name differs by more than letter case, so the same
    // reflector does not cause a change.
    if (VERIFY(!name.IsEmpty()) && name.CompareNoCase(config.GetReflectorName()) != 0) {
        VERIFY(config.SetReflector(name.c_str()));
        GetSurveyModel()->SetMeasConfig(config, false, true);
    }
}

bool MeasController::ComputeAngles(double& hz, double& v)
{
    const MeasModel& model = *GetMeasModel();
    const Position& position = *GetMeasModel()->GetCurrent()->Pos;
    // Only the second attempt, with m_iRetries at 1, aims at the place last measured; the first
    // and third use the normal target. A target that has moved far may be found that way.
    const SDI::CoordinatePointC target = m_iRetries == 1 ? model.GetOtherTarget(position) : model.GetTarget(position);

    const SDI::PositionC station = GetSurveyModel()->GetSetup().GetStationPosition();
    API::Log(LOG, 3, "ComputeAngles");
    API::Log(LOG, 3, " station : %.4f ; %.4f ; %.4f", station.GetNorthing(), station.GetEasting(), station.GetHeight());
    API::Log(LOG, 3, " position: %.4f ; %.4f ; %.4f", target.GetNorthing(), target.GetEasting(), target.GetHeight());
    // On failure hz and v are not set, so the caller must not aim with them. Both are in radians
    // and are converted for the log only.
    if (!model.ComputeAngles(target, GetSurveyModel()->GetMeasConfig().GetReflectorHeight(), hz, v)) {
        return false;
    }
    API::Log(LOG, 3, " inverse Hz: %.4f Vt: %.4f", GMAT::FromRadians(hz), GMAT::FromRadians(v));
    return true;
}

bool MeasController::ContinueMeas(int error, int, int)
{
    // A run paused in the meantime goes no further, even if the step itself succeeded.
    return m_state == S_Measuring && error == 0;
}

/// A run that began on a full card gets its entry as soon as there is room. Without one nothing would be stored, and
/// nobody told.
bool MeasController::CanStore()
{
    if (!GetMeasModel()->GetPositionSet()->GetStoreMeasPoint()) {
        return true;
    }
    if (GetMeasResults()->GetApplication().IsNull()) {
        GetMeasResults()->SetApplication(CreateEntry());
    }
    return !GetMeasResults()->GetApplication().IsNull();
}

bool MeasController::StorePoint()
{
    // The base class stores only after CanStore has made sure of an entry, or the set wants no
    // points stored.
    return CanStore() && MeasurementC::Store();
}

bool MeasController::Store()
{
    API::Log(LOG, 3, "MC.Store");
    MeasModel* const model = GetMeasModel();
    if (model == nullptr || !VERIFY(model->GetCurrent() != nullptr)) {
        return false;
    }
    // Once it is stored the least turn of the telescope takes it away.
    const SDI::CoordinatePointC measured = GetSurveyModel()->GetCurrentPosition().GetCoordinates();
    // A failure leaves the position's last place, time and flag as they were.
    if (!StorePoint()) {
        return false;
    }
    const PositionPtrT position = model->GetCurrent()->Pos;
    position->SetLastMeasured(measured);
    position->m_dLastMeasTime = GMAT::Now();
    position->m_bLastMeasured = true;
    // The expected place moves on only after the notification. An observer that computes the
    // displacement still compares with the old one; set earlier, the displacement would come out
    // as zero when aiming at the last place.
    if (OnPositionMeas(measured)) {
        position->SetExpected(measured);
        if (model->GetPositionSet()->GetStoreMeasPoint()) {
            GetMeasResults()->ShowPointStoreMessage();
        } else {
            GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_FWT_PT_MEASURED, position->GetName()));
        }
    }
    // Comes after SetExpected, so that the job receives the new expected place.
    KeepPlaces(*position);
    AfterStore();
    GetSurveyModel()->SetPointId(position->GetName(), false);  // no next one: the values shown are still of this
    if (m_pMap != nullptr) {
        m_pMap->Refresh();
    }
    return true;
}

/// In the job, for the next start.
void MeasController::KeepPlaces(const Position& position)
{
    if (!position.m_refPR.IsInDB()) {
        return;
    }
    const bool isStored = ODM::StoreWhole(position.m_refPR.GetDatabase(), [&] {
        DbPositionAccessor accessor;
        accessor.Attach(*position.m_refPR);
        accessor.SetExpected(position.GetExpected());
        accessor.SetLastMeasured(position.GetLastMeasured());
        accessor.SetLastMeasTime(position.m_dLastMeasTime);
        // Stored the other way round: after KeepFailure this is true, while the place and time of
        // the last success are written unchanged.
        accessor.SetLastTryFailed(!position.m_bLastMeasured);
    });
    if (isStored) {
        API::Log(LOG, 3, "Point stored!");
    }
}

/// The last place stands, but nobody may take it for today's.
void MeasController::KeepFailure()
{
    Position& position = *GetMeasModel()->GetCurrent()->Pos;
    position.m_bLastMeasured = false;
    KeepPlaces(position);
}

void MeasController::OnTargetPointMeasFinished(int result)
{
    enum ResultT { MR_Done = 0, MR_Fail = 1 };
    API::Log(LOG, 3, "MC.OnTargetPointMeasFinished(%d)", result);
    // Looked at before the state, so a close that was waiting for the program to end is carried
    // out even if the run is no longer measuring. The exchange makes sure that one request closes
    // once.
    if (const auto exitCode = std::exchange(m_pendingClose, std::nullopt)) {
        API::Log(LOG, 3, "Closing after Stop");
        Close(*exitCode);
        return;
    }
    if (m_state != S_Measuring) {
        return;
    }
    if (result == MR_Done) {
        m_iRetries = 0;
        m_bFirstStep = m_bFirstStep && GetMeasState() != MS_Measuring;
    } else if (result == MR_Fail && HandleFailure()) {
        return;
    }
    // Asked again because OnNotReady or an observer may have ended the measuring state during
    // HandleFailure.
    if (m_state == S_Measuring) {
        MeasureNext();
    } else {
        StopMeasurement();
        UpdateFunctionKeys();
    }
}

/// True when the position is measured again, or the level is shown.
bool MeasController::HandleFailure()
{
    // Taken rather than read, so that a later failure cannot be judged by this code.
    const int code = m_errorHandler.TakeLastError();
    API::Log(LOG, 4, "MR_Fail (%d)", code);
    const bool isIncline =
        code == TPI::ME_AngleGeneral || code == TPI::ME_InclineOutOfRange || code == TPI::ME_InclineMeasFail;
    // There is a controller only if the level key was pressed. Otherwise an incline error goes on
    // to the checks below and, as the handler wants it remeasured, normally ends in a retry.
    if (auto level = isIncline ? m_errorHandler.TakeErrorController() : nullptr) {
        OpenLevel(std::move(level));
        return true;
    }
    if (code == TPI::ME_MOTSideCoverError) {
        OnPositionMeasError(code);
        OnNotReady();
        return false;
    }
    if (!TBL::CheckInstrument(false)) {
        OnNotReady();
        return false;
    }
    if (m_errorHandler.IsRemeasureWanted()) {
        // The first failure raises m_iRetries from 0 to 1, the second from 1 to 2, and the third
        // gives up. The count must go up before MeasurePosition, which chooses the target by it.
        if (m_iRetries < MAX_RETRIES) {
            API::Log(LOG, 4, "Retry (%d)", m_iRetries);
            ++m_iRetries;
            m_bFirstStep = true;
            MeasurePosition();
            return true;
        }
        API::Log(LOG, 4, "Retry (%d). Remeasure canceled! Continue with next point", m_iRetries);
        GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_FWT_PT_IGNORED, GetMeasModel()->GetCurrent()->Pos->GetName()));
    }
    // The next position has to start with its normal target and its full number of retries.
    m_iRetries = 0;
    OnPositionMeasError(code);
    return false;
}

void MeasController::OpenLevel(std::unique_ptr<GUI::ControllerC> level)
{
    constexpr unsigned tenMinutes = 600'000;
    PauseByItself();
    Open(CTL_ErrorHandler, std::move(level));
    // Taken after pausing and opening, so that CloseLevel does not mistake changes made by these
    // calls for somebody going on.
    m_uLevelChange = m_uChange;
    m_levelTimer.Start(tenMinutes, 0);
}

void MeasController::CloseLevel()
{
    if (m_uLevelChange != m_uChange) {
        return;  // somebody went on
    }
    // Another controller may be active by now, and that one must stay open.
    if (GetActiveControllerID() == CTL_ErrorHandler) {
        GetActiveController()->Close(EC_KEY_ESC);
    }
    OnNotReady();
}

bool MeasController::OnPositionMeas(const SDI::CoordinatePointC&)
{
    API::Log(LOG, 3, "MC.OnPositionMeas");
    m_subject.Notify(NT_PositionMeas);
    return true;
}

void MeasController::OnPositionMeasError(int)
{
    API::Log(LOG, 3, "MC.OnPositionMeasError");
    // Recorded before the observers are told, so they already find the position marked as failed.
    // There must be a current position.
    KeepFailure();
    m_subject.Notify(NT_PositionFailed);
}

void MeasController::OnSetCompleted()
{
    API::Log(LOG, 3, "MC.OnSetCompleted");
    PositionSet& set = *GetMeasModel()->GetPositionSet();
    // Raised first, as the notification carries the new count: 3 after the third set.
    set.SetSetCount(set.GetSetCount() + 1);
    m_subject.Notify(NT_SetCompleted, static_cast<int>(set.GetSetCount()));
}

// Angles and distance come from the survey model, so this must be called while its current
// measurement still belongs to the current position.
PositionMeasData MeasController::MakeMeasData(const SDI::CoordinatePointC& measured) const
{
    const TPI::MeasDataC& measurement = GetSurveyModel()->GetCurrentMeasurement();
    PositionMeasData data;
    data.m_strName = GetMeasModel()->GetCurrent()->Pos->GetName().ToUtf8();
    data.m_dEasting = measured.GetEasting();
    data.m_dNorthing = measured.GetNorthing();
    data.m_dHeight = measured.GetHeight();
    data.m_dHz = measurement.GetHz();
    data.m_dV = measurement.GetV();
    data.m_dSlopeDistance = measurement.GetSlopeDistance();
    return data;
}

PositionMeasData MeasController::MakeErrorData(int code) const
{
    PositionMeasData data;
    data.m_strName = GetMeasModel()->GetCurrent()->Pos->GetName().ToUtf8();
    // Shifted by one, so that a failure reported with code 0 is sent as 1.
    data.m_uCode = static_cast<unsigned short>(code + 1);
    return data;
}

}  // namespace FWT
