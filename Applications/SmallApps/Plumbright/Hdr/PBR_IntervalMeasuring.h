#pragma once

#include "GUIEx_SleepTimer.h"
#include "TBL_MeasErrorHandler.h"
#include "TPI_Borrowed.h"

#include <functional>

namespace PBR {

/// Nobody is there to answer while it measures by itself: what another attempt may mend raises no message,
/// and the others close by themselves.
class MeasErrorHandler : public TBL::MeasErrorHandlerC {
public:
    MeasErrorHandler() : MeasErrorHandlerC(SECONDS_TO_READ) {}

    int HandleMeasError(unsigned code, unsigned kind, int) override;

private:
    static constexpr int SECONDS_TO_READ = 10;
};

/// Measuring at an interval while nobody is there: its timer, the instrument as it has to be set, and what follows a
/// failure.
class IntervalMeasuring {
public:
    explicit IntervalMeasuring(std::function<void()> measure);

    bool IsOn() const { return m_timer.IsActive(); }
    double GetNextTime() const { return m_timer.GetWakeUpTime(); }

    void PrepareInstrument();  ///< before the first measurement; until End, but for prism and prism height
    void Start(double interval);
    void Resume();                   ///< once, in a few seconds; Continue follows
    bool Continue(double interval);  ///< false when the interval runs already
    void End();

    enum StepT { ST_MeasureAgain, ST_TurnToPrism, ST_GiveUp };
    StepT CountFailure(bool isPrismKnown);
    void ClearFailures() { m_iFailures = 0; }

private:
    GUIEx::SleepTimer m_timer;
    OBS::ObserverC m_timerObserver;
    MeasErrorHandler m_errorHandler;
    TPI::BorrowedC m_configBefore{TPI::BorrowedC::BS_Configuration};
    int m_iFailures = 0;  ///< one after the other
};

}  // namespace PBR
