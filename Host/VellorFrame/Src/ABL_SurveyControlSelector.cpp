/*
 * Closes the survey screen of the sensor that is no longer in use. A notification from the system
 * state or from the timer leads to CloseOldScreen, which works out the old screen and either
 * closes it, tries again 200 ms later or puts the former sensor kind back. While it closes the
 * screen a shared flag is set, and IsMeasSysSwitched reads that flag.
 */
#include "ABL_SurveyControlSelector.h"

#include "ABL_SystemState.h"
#include "GUI_Controller.h"
#include "GUI_ExitCode.h"
#include "OS_EventLoop.h"

namespace ABL {

SurveyControlSelectorC::SurveyControlSelectorC(GUI::AppBaseC* parent)
    : m_pParent(parent),
      m_pSwitched(std::make_shared<bool>(false)),
      m_systemObserver([this](int, int) { CloseOldScreen(); }),
      m_timerObserver([this](int, int) { CloseOldScreen(); })
{
    m_systemObserver.Attach(ABL_SystemState()->GetSubject());
    m_timerObserver.Attach(m_timer.GetSubject());
}

void SurveyControlSelectorC::SetIds(int gnss, int opt)
{
    m_iGnss = gnss;
    m_iOpt = opt;
}

// Reading uses the flag up: a second call during the same closing gets false.
bool SurveyControlSelectorC::IsMeasSysSwitched()
{
    return std::exchange(*m_pSwitched, false);
}

int SurveyControlSelectorC::GetCtrlMeasSysNew() const
{
    return GetGnssOptCtrl(m_iGnss);
}

int SurveyControlSelectorC::GetGnssOptCtrl(int gnssId) const
{
    constexpr int gnssSensor = 1;
    return ABL_SystemState()->IsSensorActive(gnssSensor) ? gnssId : m_iOpt;
}

void SurveyControlSelectorC::CloseOldScreen()
{
    constexpr unsigned checkEachMs = 200;

    m_timer.Stop();
    const int newId = GetCtrlMeasSysNew();
    // With the ids 5 for GNSS and 6 for optical, a new id of 6 makes 5 the old one, and the
    // reverse.
    const int oldId = newId == m_iGnss ? m_iOpt : m_iGnss;
    GUI::ControllerC* oldScreen = m_pParent->GetController(oldId);
    if (oldScreen == nullptr || m_pParent->GetActiveControllerID() == newId) {
        return;
    }
    const bool isAsking = OS::EventLoopC::Get().GetDepth() > 1;  // and goes on with the answer
    if (isAsking || !oldScreen->IsActive()) {
        m_timer.Start(checkEachMs);
        return;
    }
    // The local copy keeps the flag alive should Close destroy this selector. For the same reason
    // no member is touched once the screen has closed.
    const std::shared_ptr<bool> switched = m_pSwitched;
    *switched = true;
    const bool isClosed = oldScreen->Close(EC_KEY_CONT, true);
    *switched = false;
    if (isClosed) {
        return;
    }
    // The screen refused to close and stays in front, so the sensor kind goes back to the one it
    // belongs to.
    if (oldScreen->IsActive()) {
        ABL_SystemState()->SetSensorKind(oldId == m_iGnss ? SystemStateC::SK_Gnss : SystemStateC::SK_Opt);
    } else {
        m_timer.Start(checkEachMs);  // what it has stored has a screen of its own first
    }
}

}  // namespace ABL
