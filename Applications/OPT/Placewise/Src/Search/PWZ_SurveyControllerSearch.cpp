/*
 * Runs the automatic search as a chain of posted events and asks the user whenever the chain
 * cannot go on by itself. FindNextTarget opens a search, and when that closes, the state of
 * m_procedure decides between measuring, turning the telescope past a known prism, searching again
 * and computing. A turn past a prism leaves a flag or a message behind, which is picked up when
 * the positioning closes. Refusing to retry in a question ends the chain and leaves the aiming to
 * the user.
 */
#include "PWZ_SurveyController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMAT_Angle.h"
#include "GUI_Format.h"
#include "GUI_MessageDialog.h"
#include "MAT_Angle.h"
#include "PWZ_AppModel.h"
#include "PWZ_PrismSearchController.h"
#include "PWZ_Texts.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_Sensor.h"

// The search for prisms.

namespace PWZ {
namespace {

using Dialog = GUI::MessageDialogC;

}  // namespace

// The value carries the exit code of the search that closed; for EVT_FindNextTarget it is ignored.
void SurveyController::OnAsyncEvent(int event, int value)
{
    if (event == EVT_FindNextTarget) {
        FindNextTarget();
    } else {
        OnSearchControllerClosed(value);
    }
}

void SurveyController::RestartSearch()
{
    // Everything the procedure has gathered is dropped here. Retries that should keep it post
    // EVT_FindNextTarget alone.
    m_procedure = {};
    m_events.Post(EVT_FindNextTarget);
}

/// Nothing when the instrument does not answer. The user knows of it then, and has decided how to go on.
std::optional<TelescopeAngles> SurveyController::AskForAngles()
{
    const auto angles = GetTelescopeAngles();
    // The result is empty even when the user chooses to retry, so a caller must return at once:
    // the retry comes as a new event. Asked after a search, it opens another search instead of
    // evaluating the one that just ended.
    if (!angles && AskUser(M_PWZ_NO_INSTRUMENT, Dialog::MT_Error)) {
        m_events.Post(EVT_FindNextTarget);
    }
    return angles;
}

void SurveyController::FindNextTarget()
{
    API::Log(CHANNEL, 4, "FindNextTarget");
    // A search that is still open must not get a second one on top of it.
    if (!VERIFY(GetController(CTL_PrismSearch) == nullptr)) {
        return;
    }
    const auto angles = AskForAngles();
    if (!angles) {
        return;
    }
    // Only the first search of a round sets the starting angles. Later ones go on with the same
    // procedure, so that it can tell when the horizon has been covered.
    if (!m_procedure.IsSearchInitialized()) {
        m_procedure.Initialize(*angles);
    }
    StopMeasurement();
    Open(CTL_PrismSearch, std::make_unique<PrismSearchController>(m_procedure, TBL::PrismSearchC::SK_GW360Degree,
                                                                  GetAppModel()->GetReflectorCount()));
}

void SurveyController::OnActiveControllerClosed(int id, int exitCode)
{
    API::Log(CHANNEL, 3, "OnActiveControllerClosed(%d,%d)", id, exitCode);
    // Quitting any other screen closes this controller as well. Quitting the search does not: its
    // end is evaluated like any other, and the user is asked there.
    if (exitCode == EC_KEY_QUIT && id != CTL_PrismSearch) {
        Close(EC_KEY_QUIT);
        return;
    }
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
    if (id == CTL_PrismSearch) {
        m_events.Post(EVT_SearchClosed, exitCode);
    } else if (id == CTL_PositTelescope) {
        // Exchanging clears the message before the dialog appears, so it is shown once. A retry
        // then starts without the old skip.
        if (const int message = std::exchange(m_iPendingMessage, 0); message != 0) {
            if (AskUser(message, Dialog::MT_Information)) {
                m_procedure.ResetSkip();
                m_events.Post(EVT_FindNextTarget);
            }
        } else if (std::exchange(m_bSkipPending, false) &&
                   (exitCode == EC_KEY_CONT || AskUser(M_PWZ_SEARCH_STOP, Dialog::MT_Information))) {
            // A completed turn searches on without a question. With another exit code the user is
            // asked first, and with no skip pending nothing is posted, since the turn was not part
            // of the search.
            m_events.Post(EVT_FindNextTarget);
        }
    }
}

// The exit code is only logged. What happened is read from the procedure, which has to be given
// the present angles through EndSearch before its state is asked for.
void SurveyController::OnSearchControllerClosed(int exitCode)
{
    API::Log(CHANNEL, 3, "OnSearchControllerClosed(%d)", exitCode);
    if (!VERIFY(!m_bManualMode)) {
        return;
    }
    const auto angles = AskForAngles();
    if (!angles) {
        return;
    }
    m_procedure.EndSearch(*angles);
    switch (m_procedure.GetState()) {
        case PrismSearchProcedure::SearchStopped:
            if (AskUser(M_PWZ_SEARCH_STOP, Dialog::MT_Information)) {
                m_events.Post(EVT_FindNextTarget);
            }
            return;
        case PrismSearchProcedure::SearchCompleted:
            OnSearchComplete();
            return;
        case PrismSearchProcedure::SkipRequested:
        case PrismSearchProcedure::SkipAbandoned:
            StartSkip();
            return;
        default:
            break;
    }
    // Unlike a stopped search, which is continued, a search without any prism starts again from
    // nothing.
    if (m_procedure.NoPrismsFound()) {
        API::Log(CHANNEL, 4, "No prisms found.");
        if (AskUser(M_PWZ_NO_PRISMS_FOUND, Dialog::MT_Error)) {
            RestartSearch();
        }
    } else if (m_procedure.NewPrismFound()) {
        API::Log(CHANNEL, 4, "New prism found.");
        // With the same reflector data for all prisms the measurement starts at once; otherwise
        // the user first confirms the reflector.
        if (GetAppModel()->GetUseSameReflectorData()) {
            Measure();
        } else {
            WaitForUser(I_PWZ_CONFIRM_REFLECTOR);
        }
    } else {
        API::Log(CHANNEL, 4, "Prism found but search is completed.");
        OnSearchComplete();
    }
}

void SurveyController::OnSearchComplete()
{
    const int found = GetAppModel()->GetReflectorCount();
    API::Log(CHANNEL, 4, "Prism search complete. Found %d prisms.", found);
    // Computing takes at least two prisms. With one, a retry takes it back and begins again at
    // zero, while changing to manual mode keeps it as the first of those to be aimed at.
    if (found > 1) {
        ComputeAndClose();
    } else if (AskUser(M_PWZ_SEARCH_NO_RESULTS, Dialog::MT_Error)) {
        if (found == 1) {
            UndoLastReflector();
        }
        RestartSearch();
    }
}

void SurveyController::SwitchToManualMode()
{
    m_bManualMode = true;
    // Without the observer, events of the search no longer reach this controller, which is why
    // OnSearchControllerClosed may insist on not being in manual mode.
    m_eventObserver.Detach();
    ShowHint();
}

/// True to search on; otherwise the user aims at the prisms.
bool SurveyController::AskUser(int token, int type)
{
    constexpr unsigned number = 8003;

    const StringC retry(0, HT_AnswerRetry);
    const StringC manual(APP_ID, K_PWZ_MANUAL);
    auto* const dialog = new Dialog(type, number, GUI::FormatText(APP_ID, token, retry, manual));
    dialog->SetKey(F4, retry);
    dialog->SetKey(F6, manual);
    // The result is a bit mask of the key pressed. Anything but F4 counts as the choice to aim by
    // hand, and the mode has already changed when false is returned, so callers post nothing then.
    if (dialog->Show() == 1 << F4) {
        return true;
    }
    SwitchToManualMode();
    return false;
}

// Past a prism that is found again.

void SurveyController::PositionTelescope(const TelescopeAngles& angles)
{
    double hz = angles.m_dHz;
    double v = angles.m_dV;
    const int face = TPI::Sensor()->GetFace();
    API::Log(CHANNEL, 4, "Current face %d", face);
    // The angles are those of face one. In face two they are converted, so that the telescope
    // reaches the same direction without changing face: by the usual relation, Hz 30° and V 80°
    // become Hz 210° and V 280°.
    if (face == 2) {
        MAT::ConvertFace(hz, v);
    }
    auto turn = std::make_unique<TBL::PositTelescopeControllerC>();
    turn->SetTarget(hz, v);
    API::Log(CHANNEL, 4, "Posit telescope: Hz:%8.4f Vt: %8.4f", GMAT::FromRadians(hz), GMAT::FromRadians(v));
    Open(CTL_PositTelescope, std::move(turn));
}

void SurveyController::StartSkip()
{
    // Either the message or the flag is set, and before the turn opens, because
    // OnActiveControllerClosed reads them when it ends.
    if (m_procedure.GetState() == PrismSearchProcedure::SkipAbandoned) {
        m_iPendingMessage = M_PWZ_ERR_WRONG_REFL_FOUND;
    } else {
        m_bSkipPending = true;
    }
    PositionTelescope(m_procedure.GetRequiredPositAngles());
}

/// False when the search can simply go on.
bool SurveyController::HandleSkipping()
{
    // Three cases: with one reflector, not measured before, and a valid gathering speed prism, the
    // origin is skipped. A prism measured before is skipped from the last skip position, or from
    // the farthest reflector if there is none. With two reflectors and a new prism neither
    // applies, so the attempt is reset and no turn is made.
    if (GetAppModel()->GetReflectorCount() == 1 && !m_bAlreadyMeasured && m_procedure.HasValidGatheringSpeedPrism()) {
        API::Log(CHANNEL, 4, "First prism meas when gathering speed.");
        AfterReflectorsChanged();
        m_procedure.SkipOrigin();
    } else if (m_bAlreadyMeasured) {
        API::Log(CHANNEL, 4, "Prism already measured.");
        m_procedure.HasValidSkippingPosition() ? m_procedure.SkipLastSkip() : SkipFarthestFromFirstReflector();
    } else {
        m_procedure.ResetSkipAttempt();
        if (!m_procedure.HasValidGatheringSpeedPrism()) {
            m_procedure.ResetSkip();
        }
        return false;
    }
    StartSkip();
    return true;
}

void SurveyController::SkipFarthestFromFirstReflector()
{
    API::Log(CHANNEL, 4, "SkipFarthestFirstReflector.");
    if (const auto farthest = GetAppModel()->GetReflectorFarthestClockwise(); VERIFY(farthest != nullptr)) {
        // PositionTelescope expects face one, so the stored measurement is brought to it first.
        m_procedure.SkipPosition(GetFaceOneAngles(farthest->GetMeasurement()));
    }
}

}  // namespace PWZ
