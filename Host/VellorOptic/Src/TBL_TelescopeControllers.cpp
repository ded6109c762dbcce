/*
 * Shows the mean of averaged distances, turns the telescope and searches for a prism. The concrete
 * controllers give their order when they are activated, wait for the sensor's result subject and
 * close themselves, with EC_KEY_CONT on success and EC_KEY_ESC otherwise. Whoever leaves early
 * cancels the order. The observer is attached before the order is given and detached on closing,
 * so that a quick result is not missed and a late one does not reach a closed controller.
 */
#include "TBL_TelescopeControllers.h"

#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "TBL_SurveyModelState.h"
#include "TPI_MeasError.h"
#include "TPI_Sensor.h"

#include <cmath>

namespace TBL {
namespace {

enum MeanLineT { ML_Count = 1, ML_Mean = 2, ML_Sigma = 3 };

}  // namespace

DistAvgDlgC::DistAvgDlgC(SurveyModelC* model)
    : GUI::DialogC(StringC(0, HT_Distance)), m_pModel(model), m_observer([this](int, int) { RefreshControls(); })
{
    AddCtrl(new GUI::ComboLineCtrlC(ML_Count, StringC(0, HT_Count), GUI::IC_Int));
    AddCtrl(new GUI::ComboLineCtrlC(ML_Mean, StringC(0, HT_MeanDistance), GUI::IC_Distance));
    AddCtrl(new GUI::ComboLineCtrlC(ML_Sigma, StringC(0, HT_StandardDeviation), GUI::IC_Distance));
    for (int id = ML_Count; id <= ML_Sigma; ++id) {
        static_cast<GUI::ComboLineCtrlC*>(GetCtrl(id))->SetCtrlState(GUI::CS_FocusUnable);
    }
    GetCtrl(ML_Mean)->SetAnswer();
    // Attached last: RefreshControls() looks up the lines, which have to exist by then.
    m_observer.Attach(model->GetMeasSubject());
}

void DistAvgDlgC::RefreshControls()
{
    const DistanceMeanT& mean = m_pModel->m_pState->m_mean;
    const auto getLine = [this](int id) { return static_cast<GUI::ComboLineCtrlC*>(GetCtrl(id)); };
    getLine(ML_Count)->SetValue(mean.m_iCount);
    if (mean.m_iCount > 0) {
        getLine(ML_Mean)->SetValue(mean.m_dMean);
    } else {
        getLine(ML_Mean)->SetEmpty();
    }
    if (mean.m_iCount > 1) {
        // The deviation of a sample: squares of 8e-6 from two distances give sqrt(8e-6 / 1), about
        // 2.8 mm. A single distance has none.
        getLine(ML_Sigma)->SetValue(std::sqrt(mean.m_dSquares / (mean.m_iCount - 1)));
    } else {
        getLine(ML_Sigma)->SetEmpty();
    }
}

TurnControllerC::TurnControllerC() : m_observer([this](int order, int error) { OnResult(order, error); })
{
    AddDialog(1, new GUI::DialogC(StringC(0, HT_Telescope)), true);
    SetKey(SHIFT_F1, StringC());  // the application's would cover the turn
}

void TurnControllerC::Turn(double hz, double v, int face)
{
    m_observer.Attach(TPI::Sensor()->GetResultSubject());
    // For a refused order no result is awaited; without the call below the screen would stay open.
    if (!TPI::Sensor()->Turn(hz, v, face)) {
        OnResult(TPI::SensorC::OR_Turn, TPI::ME_MOTPositGeneral);
    }
}

/// The turn has ended, or another order took its place.
void TurnControllerC::OnResult(int order, int error)
{
    if (order == TPI::SensorC::OR_Turn && error != 0) {
        GUI::ShowInfoText(StringC(0, HT_NotTurned));
    }
    Close(order == TPI::SensorC::OR_Turn && error == 0 ? EC_KEY_CONT : EC_KEY_ESC);
}

void TurnControllerC::OnControllerClosed(int)
{
    m_observer.Detach();
    if (TPI::Sensor()->GetOrder() == TPI::SensorC::OR_Turn) {
        TPI::Sensor()->Cancel();
    }
}

void ChangeFaceControllerC::OnControllerActivated()
{
    SDI::OPTMeasDataC angles;
    if (TPI::Sensor()->GetAngles(angles)) {
        // 3 - face swaps 1 and 2. The angles go in as they were read in the present face.
        Turn(angles.GetHz(), angles.GetV(), 3 - TPI::Sensor()->GetFace());
    } else {
        Close(EC_KEY_ESC);
    }
}

void PositTelescopeControllerC::SetTarget(double hz)
{
    m_dHz = hz;
    m_v.reset();
}

void PositTelescopeControllerC::SetTarget(double hz, double v)
{
    m_dHz = hz;
    m_v = v;
}

void PositTelescopeControllerC::SetDirection(double hz)
{
    SetTarget(hz);
    m_iFace = 1;
}

void PositTelescopeControllerC::OnControllerActivated()
{
    // A negative V stands for none given: the telescope keeps the one it has.
    constexpr double horizontally = -1.0;
    Turn(m_dHz, m_v.value_or(horizontally), m_iFace);
}

PrismSearchControllerC::PrismSearchControllerC(int kind, int, int)
    : m_iKind(kind), m_observer([this](int order, int error) { OnResult(order, error); })
{
}

void PrismSearchControllerC::OnControllerActivated()
{
    if (m_bRunning) {
        return;  // back from a message
    }
    m_observer.Attach(TPI::Sensor()->GetResultSubject());
    m_bRunning = TPI::Sensor()->Search(m_iKind);
    OnSearchOperation(m_bRunning ? SO_Start : SO_Failure, 0);
}

void PrismSearchControllerC::OnResult(int order, int error)
{
    constexpr int aborted = 2;
    // The order is compared first, so results of other orders leave m_bRunning alone; the exchange
    // then lets one result through for each search.
    if (order == TPI::SensorC::OR_Search && std::exchange(m_bRunning, false)) {
        OnSearchOperation(error == 0 ? SO_Success : error == aborted ? SO_Stop : SO_Failure, error);
    }
}

void PrismSearchControllerC::OnSearchOperation(int operation, int)
{
    if (operation != SO_Start) {
        Close(operation == SO_Success ? EC_KEY_CONT : EC_KEY_ESC);
    }
}

void PrismSearchControllerC::EndRun(int, int)
{
    // The flag falls before Cancel(), so a result that arrives during that call is ignored by
    // OnResult() and the stop is reported once.
    if (std::exchange(m_bRunning, false)) {
        TPI::Sensor()->Cancel();
        OnSearchOperation(SO_Stop, 0);
    }
}

void PrismSearchControllerC::OnControllerClosed(int)
{
    m_observer.Detach();
    if (std::exchange(m_bRunning, false)) {
        TPI::Sensor()->Cancel();
    }
}

}  // namespace TBL
