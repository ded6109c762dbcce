/*
 * Checks the distance meter and the remote interface against simulated counterparts. The meter is
 * played by SIM::WorldC under a clock that the test moves on by hand; the serial line is a pseudo
 * terminal whose other end the test holds. Both devices report through their subject, so the
 * results are gathered in observers.
 */
#include "ABL_ApplRemoteInterface.h"
#include "ABL_RangeletCameraDlg.h"
#include "ABL_RangeletHelper.h"
#include "ABL_SerialDevice.h"
#include "OBS_Observer.h"
#include "OS_EventLoop.h"
#include "TST_Job.h"
#include "TST_ManualClock.h"

#include <fcntl.h>
#include <unistd.h>
#include <cstdlib>

class Devices : public TST::JobTestC {};

TEST_F(Devices, TheDistanceMeterAnswersLater)
{
    TST::ManualClockC time;
    ABL::RangeletHelperC meter;
    std::vector<int> results;
    OBS::ObserverC observer([&results](int error, int) { results.push_back(error); });
    observer.Attach(meter.GetSubject());

    EXPECT_FALSE(meter.Trigger()) << "not switched on";
    meter.Prepare();
    ASSERT_TRUE(meter.SwitchMeasuring(true));
    SIM::WorldC::Get().SetMeter(12.345, 0.1);
    ASSERT_TRUE(meter.Trigger());
    // Triggering just starts the measurement; the result comes with the notification once time has
    // passed.
    EXPECT_FALSE(meter.IsValid());
    time.Pass(1000);
    ASSERT_EQ(results, std::vector{0});
    double values[4] = {};
    ASSERT_TRUE(meter.ReadLast(values));
    EXPECT_EQ(meter.GetDistance(), 12.345);
    EXPECT_EQ(values[1], 0.1);

    // The third value is the error that observers are told. After it, ReadLast no longer delivers
    // the earlier distance.
    SIM::WorldC::Get().SetMeter(0.0, 0.0, 5);
    ASSERT_TRUE(meter.Trigger());
    time.Pass(1000);
    EXPECT_EQ(results, (std::vector{0, 5}));
    EXPECT_FALSE(meter.ReadLast(values));

    SIM::WorldC::Get().Refuse("Meter.Camera");
    EXPECT_FALSE(ABL::RangeletCameraDlgC().CanShow());
}

TEST_F(Devices, TheRemoteInterfaceIsALineByName)
{
    ABL::ApplRemoteInterfaceC remote(256);
    EXPECT_FALSE(remote.AttachToInterface(ABL::ApplRemoteInterfaceC::AI_Radio)) << "there is none";
    EXPECT_FALSE(remote.Send("x", 1));

    const int line = posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK);
    ASSERT_TRUE(grantpt(line) == 0 && unlockpt(line) == 0);
    // The test keeps the master end of the pseudo terminal and gives the device the name of the
    // other end as its port.
    ABL::SerialDeviceC::SetPort("RS232", ptsname(line), 115200);
    ASSERT_TRUE(remote.AttachToInterface(ABL::ApplRemoteInterfaceC::AI_RS232));
    ASSERT_TRUE(remote.Send("%R1P\r", 5));
    char answer[16] = {};
    EXPECT_EQ(read(line, answer, sizeof answer), 5);

    std::string received;
    OBS::ObserverC observer([&](int, int) {
        // Smaller than the message on purpose: "hello" takes at least three notifications, for 2,
        // 2 and 1 bytes.
        char data[2];
        received.append(data, remote.Receive(data, sizeof data));
    });
    observer.Attach(remote.GetSubject());
    ASSERT_EQ(write(line, "hello", 5), 5);
    OS::EventLoopC::Get().RunUntil([&received] { return received.size() == 5; });
    EXPECT_EQ(received, "hello") << "told again as long as something is left";

    remote.Detach();
    // Detaching twice has to be harmless.
    remote.Detach();
    ABL::SerialDeviceC::SetPort("RS232", "", 0);
    close(line);
}
