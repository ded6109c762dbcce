/*
 * Compares the instrument's clock with the controller's. Start takes a first pair of times and
 * sets the timer going; each tick takes another pair, and Finish reports the two instrument times
 * once both clocks have advanced alike, or none after ten ticks.
 */
#include "FDC_ClockCheck.h"

#include "OS_Clock.h"
#include "TPI_Sensor.h"

#include <cstdlib>
#include <utility>

namespace FDC {

ClockCheckC::ClockCheckC() : m_observer([this](int, int) { OnSyncTick(); })
{
    m_observer.Attach(m_timer.GetSubject());
}

std::optional<ClockCheckC::PairT> ClockCheckC::Read()
{
    SDI::OPTMeasDataC measurement;
    TPI::SensorC* const sensor = TPI::Sensor();
    if (!sensor->GetMeasurement(sensor->GetMeasHandleLast(), measurement)) {
        return std::nullopt;
    }
    return PairT{measurement.GetTimeStamp(), OS::ClockC::Get().GetTickCount()};
}

bool ClockCheckC::Start(DoneT done)
{
    constexpr unsigned wait = 500;
    constexpr int pause = 530;  // no multiple of the readings' interval, or each tick would meet them at the same age

    // The earlier caller gets its empty answer before the new check overwrites m_first and m_done.
    if (m_done) {
        Finish(std::nullopt);
    }
    const auto first = Read();
    if (!first) {
        return false;
    }
    m_first = *first;
    m_iTicks = 0;
    m_done = std::move(done);
    m_timer.Start(wait, pause);
    return true;
}

void ClockCheckC::OnSyncTick()
{
    constexpr int mostTicks = 10;
    constexpr int tolerance = 50;

    const auto second = Read();
    if (second) {
        const auto instrument = static_cast<int>(second->m_uInstrument - m_first.m_uInstrument);
        const auto controller = static_cast<int>(second->m_uController - m_first.m_uController);
        // No advance means the same measurement read again. Advances of 530 and 500 differ by 30
        // and pass, 530 and 470 do not.
        if (instrument > 0 && std::abs(controller - instrument) <= tolerance) {
            Finish(std::pair(m_first.m_uInstrument, second->m_uInstrument));
            return;
        }
    }
    if (++m_iTicks == mostTicks) {
        Finish(std::nullopt);
    }
}

void ClockCheckC::Finish(ResultT result)
{
    m_timer.Stop();
    // Emptied before the call, so that the callback can start another check.
    std::exchange(m_done, {})(result);
}

}  // namespace FDC
