#include "OS_Clock.h"

#include "OS_EventLoop.h"

#include <ctime>

namespace OS {
namespace {

long long Read(clockid_t clock)
{
    timespec now{};
    clock_gettime(clock, &now);
    return now.tv_sec * 1000000LL + now.tv_nsec / 1000;
}

const int localOffset = [] {
    const std::time_t now = std::time(nullptr);
    tm parts{};
    localtime_r(&now, &parts);
    return static_cast<int>(parts.tm_gmtoff);
}();

}  // namespace

ClockC& ClockC::Get()
{
    static auto* clock = new ClockC;
    return *clock;
}

long long ClockC::GetUtc() const
{
    const std::scoped_lock lock(m_mutex);
    return m_bManual ? m_iManualUtc : Read(CLOCK_REALTIME);
}

int ClockC::GetLocalOffset() const
{
    return localOffset;
}

unsigned ClockC::GetTickCount() const
{
    return static_cast<unsigned>(GetSteady() / 1000);
}

long long ClockC::GetSteady() const
{
    const std::scoped_lock lock(m_mutex);
    return m_bManual ? m_iManualSteady : Read(CLOCK_MONOTONIC) + m_iSteadyOffset;
}

void ClockC::SetManual(long long utc)
{
    const long long steady = GetSteady();
    const std::scoped_lock lock(m_mutex);
    m_bManual = true;
    m_iManualUtc = utc;
    m_iManualSteady = steady;
}

void ClockC::Advance(int milliseconds)
{
    {
        const std::scoped_lock lock(m_mutex);
        m_iManualUtc += milliseconds * 1000LL;
        m_iManualSteady += milliseconds * 1000LL;
    }
    EventLoopC::Get().Wake();
}

void ClockC::SetAutomatic()
{
    {
        const std::scoped_lock lock(m_mutex);
        if (m_bManual) {
            m_iSteadyOffset = m_iManualSteady - Read(CLOCK_MONOTONIC);
            m_bManual = false;
        }
    }
    EventLoopC::Get().Wake();
}

bool ClockC::IsManual() const
{
    const std::scoped_lock lock(m_mutex);
    return m_bManual;
}

}  // namespace OS
