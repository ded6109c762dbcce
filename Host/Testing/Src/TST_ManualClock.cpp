/*
 * Sets the shared clock by hand for the object's lifetime. Pass doesn't move that clock; it runs
 * the event loop until a timer of the given length fires.
 */
#include "TST_ManualClock.h"

#include "OS_Clock.h"
#include "OS_EventLoop.h"

namespace TST {

ManualClockC::ManualClockC(long long utc)
{
    OS::ClockC::Get().SetManual(utc);
}

ManualClockC::~ManualClockC()
{
    OS::ClockC::Get().SetAutomatic();
}

void ManualClockC::Pass(int milliseconds)
{
    OS::EventLoopC& loop = OS::EventLoopC::Get();
    bool over = false;
    loop.StartTimer(milliseconds, 0, [&] { over = true; });
    loop.RunUntil([&] { return over; });
    loop.ProcessPending();
}

}  // namespace TST
