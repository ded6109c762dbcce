/*
 * Tells UTC and a steady time in microseconds, from the system clocks or from values set and
 * advanced by hand. Letting time pass makes the clock manual, and at the end the distance to real
 * time becomes a lead that is added from then on. Lead and held local offset are stored in a file
 * and survive a restart. The mutex guards the values that readers combine.
 */
#include "OS_Clock.h"

#include "API_File.h"
#include "API_Log.h"
#include "API_LogClock.h"
#include "OS_EventLoop.h"

#include <ctime>
#include <fstream>

namespace OS {
namespace {

// Microseconds: 5 s and 1,234,567 ns give 5,001,234.
long long Read(clockid_t clock)
{
    timespec now{};
    clock_gettime(clock, &now);
    return now.tv_sec * 1000000LL + now.tv_nsec / 1000;
}

int ReadLocalOffset(long long utc)
{
    const std::time_t seconds = utc / 1'000'000;
    tm parts{};
    localtime_r(&seconds, &parts);
    return static_cast<int>(parts.tm_gmtoff);
}

}  // namespace

ClockC& ClockC::Get()
{
    static auto* clock = [] {
        // The function handed over calls Get itself, so it must not run before this initialisation
        // is over.
        API::SetLogClock([] { return Get().GetUtc(); });
        return new ClockC;
    }();
    return *clock;
}

long long ClockC::GetUtc() const
{
    const std::scoped_lock lock(m_mutex);
    return m_bManual ? m_iManualUtc : Read(CLOCK_REALTIME) + m_iLead;
}

int ClockC::GetLocalOffset(long long utc) const
{
    const std::scoped_lock lock(m_mutex);
    return m_bHoldsOffset ? *m_offsetOfRun : ReadLocalOffset(utc);
}

// Wraps to 0 after 2^32 milliseconds, about 49.7 days; only unsigned differences stay right across
// that.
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
    // Read before locking, as GetSteady takes the same lock. Only UTC jumps; the steady time goes
    // on from here.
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
            // Keeps the steady time from jumping: at a manual 900 and a system value of 400 the
            // offset is 500, and 400 + 500 is 900 again.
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

void ClockC::KeepLeadIn(const std::filesystem::path& file)
{
    long long lead = 0;
    int offset = 0;
    std::ifstream stream(file);
    stream >> lead;
    const bool isRunLeft = static_cast<bool>(stream >> offset);
    m_iStoredLead = lead;
    m_leadFile = file;
    const std::scoped_lock lock(m_mutex);
    m_iLead = lead;
    m_offsetOfRun = isRunLeft ? std::optional(offset) : std::nullopt;
    // A stored offset is only remembered here; it counts once HoldLocalOffset(true) is called.
    m_bHoldsOffset = false;
}

void ClockC::HoldLocalOffset(bool hold)
{
    const bool hasChanged = hold != m_offsetOfRun.has_value();  // a run that goes on after a restart changes nothing
    const int offset = ReadLocalOffset(GetUtc());
    {
        const std::scoped_lock lock(m_mutex);
        if (hasChanged) {
            m_offsetOfRun = hold ? std::optional(offset) : std::nullopt;
        }
        m_bHoldsOffset = hold;
    }
    if (hasChanged) {
        Store();
    }
}

void ClockC::StoreLead(long long lead)
{
    m_iStoredLead = lead;
    Store();
}

void ClockC::Store() const
{
    const std::string offset = m_offsetOfRun ? " " + std::to_string(*m_offsetOfRun) : "";
    if (!m_leadFile.empty() &&
        !API::WriteWholeFile(StringC(m_leadFile.string()), std::to_string(m_iStoredLead) + offset)) {
        API::Log(nullptr, 6, "After a restart the clock goes back by the time that was let pass");
    }
}

void ClockC::StartPassing(long long microseconds)
{
    // Only the first call stops the clock; later ones move the end. From 100 s, passes of 60 s and
    // 30 s end at 190 s. A clock that was manual already stays so afterwards, and no lead is
    // stored.
    if (!m_bPassing) {
        m_iPassEnd = GetUtc();
        m_bOfTest = IsManual();
        if (!m_bOfTest) {
            SetManual(m_iPassEnd);
        }
        m_bPassing = true;
    }
    m_iPassEnd += microseconds;
    if (!m_bOfTest) {
        StoreLead(m_iPassEnd - Read(CLOCK_REALTIME));  // also for a program that is killed meanwhile
    }
}

void ClockC::EndPassing()
{
    m_bPassing = false;
    if (!m_bOfTest) {
        const long long lead = GetUtc() - Read(CLOCK_REALTIME);
        {
            // The lead has to be in place before the clock is automatic again, or UTC would fall
            // back for a moment.
            const std::scoped_lock lock(m_mutex);
            m_iLead = lead;
        }
        SetAutomatic();
        StoreLead(lead);
    }
}

long long ClockC::InterruptPassing()
{
    // Has to come before EndPassing, which may set the clock running again.
    const long long left = m_iPassEnd - GetUtc();
    EndPassing();
    return left;
}

}  // namespace OS
