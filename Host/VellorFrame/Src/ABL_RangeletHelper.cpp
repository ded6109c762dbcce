/*
 * Simulates a distance meter: Trigger starts a timer, and Finish takes the values from the
 * simulated world and notifies observers with the error code. Measuring must be switched on first,
 * and one measurement runs at a time.
 */
#include "ABL_RangeletHelper.h"

#include "GMP_Undefined.h"
#include "OS_EventLoop.h"
#include "SIM_World.h"

namespace ABL {
namespace {

double g_dLastDistance = GMP::UNDEFINED;

}  // namespace

RangeletHelperC::~RangeletHelperC()
{
    SwitchMeasuring(false);
}

void RangeletHelperC::Prepare()
{
    m_bValid = false;
}

bool RangeletHelperC::SwitchMeasuring(bool on)
{
    if (!on && m_iTimer != -1) {
        // Drops a running measurement without notice. The timer's function holds this object, so
        // the destructor depends on it, too.
        OS::EventLoopC::Get().StopTimer(std::exchange(m_iTimer, -1));
    }
    m_bOn = on;
    return true;
}

bool RangeletHelperC::Trigger()
{
    constexpr int measuringMs = 500;

    if (!m_bOn || m_iTimer != -1 || SIM::WorldC::Get().IsRefused("Meter.Trigger")) {
        return false;
    }
    m_bValid = false;
    m_iTimer = OS::EventLoopC::Get().StartTimer(measuringMs, 0, [this] { Finish(); });
    return true;
}

bool RangeletHelperC::ReadLast(double values[4]) const
{
    if (!m_bValid) {
        return false;
    }
    values[0] = m_dDistance;
    values[1] = m_dOffset;
    values[2] = 0;
    values[3] = 0;
    return true;
}

double RangeletHelperC::GetLastDistance()
{
    return g_dLastDistance;
}

void RangeletHelperC::Finish()
{
    // Cleared before the notification, so that an observer may trigger the next measurement at
    // once.
    m_iTimer = -1;
    const int error = SIM::WorldC::Get().MeasureMeter(m_dDistance, m_dOffset);
    m_bValid = error == 0;
    if (m_bValid) {
        // Shared by all helpers and kept after a failure.
        g_dLastDistance = m_dDistance;
    }
    m_subject.Notify(error, 0);
}

}  // namespace ABL
