/*
 * Runs the timer behind automatic measuring and sets up the instrument for it. PrepareInstrument
 * and End belong together: one enables the error handler and borrows the configuration, the other
 * undoes both.
 */
#include "PBR_IntervalMeasuring.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "TPI_Sensor.h"

namespace PBR {
namespace {

constexpr const char* LOG = "PBR_Plumbright";

}  // namespace

int MeasErrorHandler::HandleMeasError(unsigned code, unsigned kind, int detail)
{
    API::Log(LOG, 3, "HandleMeasError %u, %u, %d", code, kind, detail);
    // Unknown or void; by the user, the distance meter or the prism search.
    const bool mayPass = code <= 1 || kind == 1 || kind == 2 || kind == 5;
    // Passed errors don't reach the base class: code 7 of kind 2 is ignored, code 7 of kind 3 is
    // not.
    return mayPass ? int(TBL::HK_ErrorIgnored) : MeasErrorHandlerC::HandleMeasError(code, kind, detail);
}

IntervalMeasuring::IntervalMeasuring(std::function<void()> measure)
    : m_timerObserver([measure = std::move(measure)](int, int) { measure(); })
{
    m_timerObserver.Attach(m_timer.GetSubject());
}

void IntervalMeasuring::PrepareInstrument()
{
    m_errorHandler.Enable();
    TPI::MeasDataC config;
    if (!config.Get()) {
        return;
    }
    m_configBefore.Borrow();
    config.SetATRMode(TPI::MeasDataC::AM_On);
    config.SetEDMKind(TPI::MeasDataC::EK_IR);
    config.SetEDMMode(TPI::MeasDataC::EM_Standard);
    VERIFY(config.Activate());
}

void IntervalMeasuring::Start(double interval)
{
    // Fractions of a second are dropped: 2.9 becomes 2.
    m_timer.StartLoop(static_cast<unsigned>(interval));
}

void IntervalMeasuring::Resume()
{
    constexpr unsigned secondsToStart = 5;
    PrepareInstrument();
    // Not a loop yet; Continue starts that with the real interval.
    m_timer.Start(secondsToStart);
}

// True only when this call started the loop; a running one is left undisturbed.
bool IntervalMeasuring::Continue(double interval)
{
    if (m_timer.IsLoop()) {
        return false;
    }
    Start(interval);
    return true;
}

void IntervalMeasuring::End()
{
    m_errorHandler.Disable();
    m_timer.Stop();
    if (m_configBefore.IsBorrowed()) {
        // Read before GiveBack, which would overwrite it, and then put into the configuration that
        // was given back.
        const TPI::MeasDataC target = TPI::Sensor()->GetConfig();  // it may have been put right meanwhile
        m_configBefore.GiveBack();
        TPI::MeasDataC config = TPI::Sensor()->GetConfig();
        config.TakeTargetOf(target);
        config.PutInForce();
    }
}

IntervalMeasuring::StepT IntervalMeasuring::CountFailure(bool isPrismKnown)
{
    constexpr int attempts = 3;
    // The count goes up inside this call, so the line can't be removed as mere logging. Failures
    // one and two measure again, the third turns to a known prism, and any further one, or an
    // unknown prism at the third, gives up.
    API::Log(LOG, 4, "Measurement error... %d", ++m_iFailures);
    if (m_iFailures < attempts) {
        return ST_MeasureAgain;
    }
    return m_iFailures == attempts && isPrismKnown ? ST_TurnToPrism : ST_GiveUp;
}

}  // namespace PBR
