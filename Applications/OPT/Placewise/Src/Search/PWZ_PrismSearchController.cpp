/*
 * Runs one motorised prism search and reports its course to the procedure, which outlives it. At
 * the start the procedure gets the telescope's direction; then each running angle measurement
 * moves its account on, until a prism is found, the search fails or stops, or the horizon is
 * complete. The outcome is left as the procedure's state, to be read after the controller has
 * closed. Observation of the angles begins with the search operation and ends with it, or at the
 * latest on closing.
 */
#include "PWZ_PrismSearchController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMAT_Angle.h"
#include "GUI_Dialog.h"
#include "GUI_Format.h"
#include "PWZ_Texts.h"
#include "TPI_Sensor.h"

#include <utility>

namespace PWZ {

std::optional<TelescopeAngles> GetTelescopeAngles()
{
    SDI::OPTMeasDataC angles;
    if (!TPI::Sensor()->GetAngles(angles)) {
        return std::nullopt;
    }
    return TelescopeAngles{angles.GetHz(), angles.GetV()};
}

PrismSearchController::PrismSearchController(PrismSearchProcedure& procedure, int searchKind, int measured)
    : PrismSearchControllerC(searchKind, 0, 1),
      m_procedure(procedure),
      m_angleObserver([this](int handle, int detail) { OnMeasUpdated(handle, detail); })
{
    auto* const dialog = new GUI::DialogC(StringC(0, HT_PrismSearch));
    dialog->SetText(GUI::FormatText(APP_ID, I_PWZ_SEARCHING, measured));
    AddDialog(1, dialog, true);
    SetKey(F6, StringC(0, HT_Stop));
    SetKey(SHIFT_F1, StringC());  // the application's settings would cover the search
}

void PrismSearchController::OnInitController()
{
    if (const auto angles = GetTelescopeAngles()) {
        API::Log(CHANNEL, 3, "Start P.S.: Hz:%8.4f Vt:%8.4f hnd:%d", GMAT::FromRadians(angles->m_dHz),
                 GMAT::FromRadians(angles->m_dV), TPI::Sensor()->GetMeasHandleLast());
        // Comes before the base class is initialised, so that the run's start direction is set
        // when the first angles arrive.
        m_procedure.StartSearch(*angles);
    }
    PrismSearchControllerC::OnInitController();
}

void PrismSearchController::OnF6Pressed()
{
    Close(EC_KEY_ESC);
}

void PrismSearchController::OnSearchOperation(int operation, int detail)
{
    switch (operation) {
        case SO_Start:
            API::Log(CHANNEL, 3, "Search Operation START");
            API::Log(CHANNEL, 3, "StartObservingPosition");
            // Attached before the measurement starts, so that no early angle is missed; each one
            // counts in the sum of turns.
            m_angleObserver.Attach(TPI::Sensor()->GetMeasSubject(1));
            m_bObserving = VERIFY(TPI::Sensor()->StartRunning());
            break;
        case SO_Success:
            API::Log(CHANNEL, 3, "Search Operation SUCCESS");
            API::Log(CHANNEL, 4, "Prism found.");
            m_procedure.SetState(PrismSearchProcedure::PrismFound);
            break;
        case SO_Failure:
            API::Log(CHANNEL, 3, "Search Operation FAIL");
            API::Log(CHANNEL, 4, "OnSearchFail.");
            m_procedure.SetState(PrismSearchProcedure::SearchFailed);
            break;
        default:
            API::Log(CHANNEL, 3, "Search Operation STOP");
            // A run that OnMeasUpdated has ended after the full round may still report a stop.
            // That must not turn a completed search into a stopped one.
            if (m_procedure.GetState() != PrismSearchProcedure::SearchCompleted) {
                API::Log(CHANNEL, 4, "OnSearchStop.");
                m_procedure.SetState(PrismSearchProcedure::SearchStopped);
            }
    }
    if (operation != SO_Start) {
        EndObservingPosition();
    }
    PrismSearchControllerC::OnSearchOperation(operation, detail);
}

void PrismSearchController::EndObservingPosition()
{
    m_angleObserver.Detach();
    // Both the end of the operation and the closing of the controller come through here. The
    // exchange lets the second call pass without stopping the sensor again.
    if (std::exchange(m_bObserving, false)) {
        API::Log(CHANNEL, 3, "EndObservingPosition");
        TPI::Sensor()->StopRunning();
    }
}

void PrismSearchController::OnMeasUpdated(int handle, int detail)
{
    SDI::OPTMeasDataC angles;
    if (!VERIFY(TPI::Sensor()->GetMeasurementRunning(static_cast<unsigned short>(handle), angles))) {
        return;
    }
    const auto [hz, v] = GetFaceOneAngles(angles);
    // Called whatever the state is, because the procedure adds up the turn from one reading to the
    // next.
    const bool isCompleted = m_procedure.FollowTelescope(hz);
    API::Log(CHANNEL, 3, "Hz: %8.4f Vt: %8.4f Remaining: %8.4f\tOnMeasUpdated(%d,%d)", GMAT::FromRadians(hz),
             GMAT::FromRadians(v), GMAT::FromRadians(m_procedure.GetRemaining()), handle, detail);
    // A prism found or a failure reported just before keeps its state, even if the remaining angle
    // has run out.
    if (isCompleted && m_procedure.GetState() == PrismSearchProcedure::Searching) {
        API::Log(CHANNEL, 3, "SearchingCompleted");
        m_procedure.SetState(PrismSearchProcedure::SearchCompleted);
        EndRun(1, 1);
    }
}

void PrismSearchController::OnControllerClosed(int exitCode)
{
    // Left by the user, in the middle of it.
    if (m_procedure.GetState() == PrismSearchProcedure::Searching) {
        // States other than Searching are a result already and stay as they are.
        m_procedure.SetState(PrismSearchProcedure::SearchStopped);
    }
    EndObservingPosition();
    PrismSearchControllerC::OnControllerClosed(exitCode);
}

}  // namespace PWZ
