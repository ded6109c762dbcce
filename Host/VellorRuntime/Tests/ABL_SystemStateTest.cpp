/*
 * Checks the sensor choice, the serial ports and the list of running applications. The simulated
 * world and the table of ports are shared by the whole process, so tests set up what they need
 * there, while states, devices and lists are local objects that leave nothing behind.
 */
#include "ABL_RunningApplications.h"
#include "ABL_SerialDevice.h"
#include "ABL_SystemState.h"
#include "OBS_Observer.h"
#include "SIM_World.h"

#include <gtest/gtest.h>

#include <fcntl.h>
#include <stdlib.h>
#include <unistd.h>

namespace {

TEST(SystemState, SwitchesTheSensorUnlessItIsLocked)
{
    SIM::WorldC::Get().Reset();
    ABL::SystemStateC state;
    int told = 0;
    // Another code would set -1, so the 1 expected below proves both the code and the kind.
    OBS::ObserverC observer(
        [&told](int code, int kind) { told = code == ABL::SystemStateC::SystemChanged ? kind : -1; });
    observer.Attach(state.GetSubject());

    EXPECT_EQ(state.GetSensorKind(), 2);
    state.LockSensor(true);
    EXPECT_FALSE(state.SetSensorKind(1));
    state.LockSensor(false);
    EXPECT_TRUE(state.SetSensorKind(1));
    EXPECT_EQ(told, 1);
    SIM::WorldC::Get().Connect(2, false);
    // Kind 1 is in use by now, so this is a real change, and it fails for want of the sensor, no
    // longer because of the lock.
    EXPECT_FALSE(state.SetSensorKind(2));
    EXPECT_FALSE(state.HasOption(514));
}

TEST(SerialDevice, OpensOnlyWithTheSpeedOfTheOtherEnd)
{
    // A pseudo terminal serves as the cable: the test holds one end, and the device opens the
    // other by its name.
    const int master = posix_openpt(O_RDWR | O_NOCTTY);
    ASSERT_TRUE(grantpt(master) == 0 && unlockpt(master) == 0);
    ABL::SerialDeviceC device(4096);
    ABL::SerialDeviceC::SetPort("RS232", ptsname(master), 19200);
    EXPECT_TRUE(device.Open("RS232"));
    ABL::SerialDeviceC::SetPort("RS232", ptsname(master), 300);
    // The device is still open from before; the failed attempt must not leave that connection
    // behind either.
    EXPECT_FALSE(device.Open("RS232"));
    EXPECT_FALSE(device.IsOpen());
    // An empty port removes the name from the table, which also clears up for other tests.
    ABL::SerialDeviceC::SetPort("RS232", "", 0);
    EXPECT_FALSE(device.Open("RS232"));
    close(master);
}

TEST(RunningApplications, KnowWhoIsStarting)
{
    ABL::RunningApplicationsC running;
    running.Add(15018);
    EXPECT_TRUE(running.IsStarting(15018) && running.IsRunning(15018));
    running.SetStarted(15018);
    running.Add(16022);
    EXPECT_FALSE(running.IsStarting(15018));
    EXPECT_EQ(running.GetCount(15000, 15999), 1);
    EXPECT_EQ(running.GetJobUserCount(), 1);
    running.Remove(15018);
    EXPECT_FALSE(running.IsRunning(15018));
}

TEST(RunningApplications, OnlyApplicationsBehindTheOneInFrontKeepTheJob)
{
    ABL::RunningApplicationsC running;
    EXPECT_EQ(running.GetJobUserCount(), 0);
    running.Add(0);
    running.Add(15018);
    EXPECT_EQ(running.GetJobUserCount(), 0) << "over the list of applications";
    running.Add(0);
    EXPECT_EQ(running.GetJobUserCount(), 1) << "under a single screen";
    // Takes away the 0 in front, not the one at the start of the list, so 15018 is in front again
    // and no longer counts.
    running.Remove(0);
    EXPECT_EQ(running.GetJobUserCount(), 0) << "the single screen has closed";
}

}  // namespace
