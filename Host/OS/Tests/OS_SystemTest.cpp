/*
 * Tries protected texts, serial ports, program starts, memory figures and plugins against the real
 * system. The fixture points XDG_CONFIG_HOME at a temporary folder, so keys and device numbers
 * begin afresh in each test. The port tests use a pseudo terminal: the port opens one end, and the
 * test plays the device at the other. Received bytes and a lost line reach the port through the
 * event loop, so a test has to let it run before it checks them.
 */
#include "API_File.h"
#include "OS_EventLoop.h"
#include "OS_Plugin.h"
#include "OS_ProtectedText.h"
#include "OS_SerialDevices.h"
#include "OS_SerialPort.h"
#include "OS_System.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <fcntl.h>
#include <sys/resource.h>
#include <termios.h>
#include <unistd.h>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <thread>

namespace fs = std::filesystem;

namespace {

/// Keys and numbers of the user go into a folder of the test.
class SystemTest : public testing::Test {
protected:
    // Members are built before this body, so the folder exists when its path is handed out.
    SystemTest() { setenv("XDG_CONFIG_HOME", m_folder.GetPath().c_str(), 1); }
    ~SystemTest() override { unsetenv("XDG_CONFIG_HOME"); }

    TST::TempFolderC m_folder;
};

using SerialPortTest = SystemTest;

}  // namespace

TEST_F(SystemTest, ProtectedTextsComeBackOnThisControllerOnly)
{
    for (const wchar_t* text : {L"secret", L"", L"p", L"Pässwörd 測量 with some length"}) {
        const StringC hidden = OS::Protect(text);
        EXPECT_EQ(OS::Unprotect(hidden), StringC(text));
        EXPECT_EQ(hidden.IsEmpty(), StringC(text).IsEmpty());
    }
    const StringC hidden = OS::Protect("secret");
    EXPECT_EQ(hidden.Find("secret"), -1);
    // The same text gives a different result each time, so hidden texts can't be compared to see
    // whether the plain ones are equal.
    EXPECT_NE(OS::Protect("secret"), hidden);

    std::wstring changed = hidden.c_str();
    // Exchanging A and B makes sure that the character really changes. A damaged text has to give
    // an empty one, not a wrong one.
    changed[20] = changed[20] == L'A' ? L'B' : L'A';
    EXPECT_EQ(OS::Unprotect(StringC(changed)), StringC());
    EXPECT_EQ(OS::Unprotect("abc"), StringC());
    EXPECT_EQ(OS::Unprotect("===="), StringC());

    const fs::path key = m_folder.GetPath() / "vellor/text.key";
    EXPECT_EQ(fs::status(key).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    // A damaged key loses what was hidden with it, but the next Protect has to work again with a
    // usable key.
    std::ofstream(key) << "cut";
    EXPECT_EQ(OS::Unprotect(hidden), StringC());
    EXPECT_EQ(OS::Unprotect(OS::Protect("new")), StringC("new"));
}

TEST_F(SystemTest, ProtectedTextsOutliveAMomentWithoutFreeDescriptors)
{
    const StringC hidden = OS::Protect("secret");
    rlimit before{};
    getrlimit(RLIMIT_NOFILE, &before);
    // With a soft limit of 0 no file can be opened, so the key can't be read. The hard limit
    // stays, or an ordinary process could not raise the soft one again.
    const rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    EXPECT_EQ(OS::Unprotect(hidden), StringC());
    setrlimit(RLIMIT_NOFILE, &before);
    // The failure must not be taken for a missing or damaged key: a new key in its place would
    // make the old text unreadable for good.
    EXPECT_EQ(OS::Unprotect(hidden), StringC("secret"));
}

TEST_F(SerialPortTest, DevicesKeepTheirNumbers)
{
    const fs::path root = m_folder.GetPath() / "root";
    const fs::path usb = root / "dev/serial/by-id";
    fs::create_directories(usb);
    for (const char* name : {"ttyS0", "ttyS1"}) {
        fs::create_directories(root / "sys/class/tty" / name);
        // The digit in the name decides: ttyS0 gets type 0, which stands for no hardware, and
        // ttyS1 gets 4. Only ttyS1 is found, with number 2, and the USB device follows with 5.
        std::ofstream(root / "sys/class/tty" / name / "type") << (name[4] == '1' ? 4 : 0);
    }
    std::ofstream(usb / "usb-Radio if00");
    auto devices = OS::FindSerialDevices(root);
    ASSERT_EQ(devices.size(), 2u);
    EXPECT_EQ(devices[0].m_iNumber, 2);
    EXPECT_EQ(devices[1].m_iNumber, 5);

    fs::remove(usb / "usb-Radio if00");
    std::ofstream(usb / "usb-A");
    // The absent radio keeps its 5, so the new device gets 6. When the radio returns, it stands
    // before usb-A again.
    EXPECT_EQ(OS::FindSerialDevices(root)[1].m_iNumber, 6);
    std::ofstream(usb / "usb-Radio if00");
    devices = OS::FindSerialDevices(root);
    ASSERT_EQ(devices.size(), 3u);
    EXPECT_EQ(devices[1].m_path, usb / "usb-Radio if00");
}

TEST_F(SerialPortTest, TalksToTheOtherEndWithoutChangingAByte)
{
    // Without O_NONBLOCK the reads at this end would hang as soon as nothing is left.
    const int other = posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK);
    ASSERT_TRUE(grantpt(other) == 0 && unlockpt(other) == 0);
    const StringC name = ptsname(other);

    OS::SerialPortC port;
    // Neither a missing port nor a device that isn't a terminal can be opened, and Write fails
    // while the port is closed.
    EXPECT_FALSE(port.Open("COM250"));
    EXPECT_FALSE(port.Open("/dev/null"));
    EXPECT_FALSE(port.Write("x", 1));
    std::string received;
    port.SetReceiver([&] {
        char buffer[3];  // leaves some for the next call
        received.append(buffer, port.Read(buffer, sizeof buffer));
    });
    ASSERT_TRUE(port.Open(name));
    // 56000 is not one of the standard terminal speeds and still has to be accepted, while 300 is
    // refused.
    EXPECT_TRUE(port.Setup(56000, 8, 0, 1, false));
    EXPECT_FALSE(port.Setup(300, 8, 0, 1, false));

    // All 256 byte values, among them line ends, the flow control characters and Ctrl-C, which a
    // terminal changes or swallows unless it is set to raw.
    const std::string all = [] {
        std::string bytes;
        for (int i = 0; i < 256; ++i) {
            bytes += static_cast<char>(i);
        }
        return bytes;
    }();
    ASSERT_EQ(write(other, all.data(), all.size()), 256);
    OS::EventLoopC::Get().RunUntil([&] { return received.size() >= all.size(); });
    EXPECT_EQ(received, all);
    char buffer[300];
    EXPECT_EQ(port.Read(buffer, sizeof buffer), 0);

    EXPECT_TRUE(port.Write(all.data(), all.size()));
    EXPECT_EQ(read(other, buffer, sizeof buffer), 256);
    EXPECT_EQ(std::string(buffer, 256), all);

    const std::string tooMuch(1 << 20, 'x');  // nobody reads
    const auto start = std::chrono::steady_clock::now();
    // 1 MiB is more than the line takes without a reader, so Write has to give up and return false
    // instead of blocking.
    EXPECT_FALSE(port.Write(tooMuch.data(), tooMuch.size()));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));

    close(other);  // unplugged
    // The port learns of the lost line only in the event loop and then closes itself.
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_FALSE(port.IsOpen());
}

TEST_F(SerialPortTest, ParityIsTheOneAskedFor)
{
    const int other = posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK);
    ASSERT_TRUE(grantpt(other) == 0 && unlockpt(other) == 0);
    OS::SerialPortC port;
    ASSERT_TRUE(port.Open(ptsname(other)));
    for (const bool odd : {false, true}) {
        ASSERT_TRUE(port.Setup(9600, 7, odd ? 2 : 1, 1, false));
        termios settings{};
        tcgetattr(other, &settings);
        EXPECT_EQ((settings.c_cflag & PARODD) != 0, odd);  // all that a pseudo terminal keeps of it
    }
    close(other);
}

TEST_F(SerialPortTest, ASlowReceiverCostsRecordsButNeitherTimeNorWholeLines)
{
    const int other = posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK);
    ASSERT_TRUE(grantpt(other) == 0 && unlockpt(other) == 0);
    OS::SerialPortC port;
    ASSERT_TRUE(port.Open(ptsname(other)));

    const std::string record = "600000.123,5200000.456,412.789\r\n";
    int sent = 0;
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 1000; ++i) {  // more than fits into the line
        // A record has 32 bytes, so 32000 are offered in all. With a wait of 0, Write returns
        // false when the line is full, and that record is lost.
        sent += port.Write(record.data(), record.size(), 0) ? 1 : 0;
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10))
        << "a wait for each would take 100 seconds";
    EXPECT_GT(sent, 0);
    EXPECT_LT(sent, 1000);

    std::string received;
    const auto readAll = [&] {
        char buffer[4096];
        for (ssize_t got = 0; (got = read(other, buffer, sizeof buffer)) > 0;) {
            received.append(buffer, got);
        }
    };
    readAll();
    // The line is empty now. If a record was cut when it filled up, its end has to go out before
    // this one, which keeps the total a multiple of 32.
    EXPECT_TRUE(port.Write(record.data(), record.size(), 0));
    readAll();
    EXPECT_EQ(received.size() % record.size(), 0U);
    for (std::size_t i = 0; i < received.size(); i += record.size()) {
        ASSERT_EQ(received.substr(i, record.size()), record);
    }

    // Opened again, the port still owes the end of a record.
    while (port.Write(record.data(), record.size(), 0)) {
    }
    port.Close();
    ASSERT_TRUE(port.Open(ptsname(other)));
    received.clear();
    readAll();
    EXPECT_TRUE(port.Write(record.data(), record.size(), 0));
    readAll();
    EXPECT_EQ(received.size() % record.size(), 0U);
    // The line end before the last record shows that the remainder was completed first, even
    // across Close and Open.
    EXPECT_TRUE(received.ends_with("\n" + record));
    close(other);
}

TEST_F(SystemTest, StartsProgramsWithoutAShell)
{
    // A shell would split this name at the spaces, run $(b) and drop the quotes. The file appears
    // under exactly this name only if the argument arrives unchanged.
    const fs::path file = m_folder.GetPath() / "a $(b) 'c'";
    EXPECT_TRUE(OS::StartProgram("/bin/touch", {StringC(file.string())}));
    // StartProgram does not wait for the program's end, so the file is awaited for up to 6000
    // times 10 ms, a minute.
    for (int i = 0; i < 6000 && !fs::exists(file); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_TRUE(fs::exists(file));
    EXPECT_FALSE(OS::StartProgram("/missing/program", {}));
}

TEST_F(SystemTest, MemoryAndPlugins)
{
    unsigned long long available = 0;
    int load = -1;
    OS::GetMemoryStatus(available, load);
    EXPECT_GT(available, 1u << 20);
    EXPECT_TRUE(load >= 0 && load <= 100);

    OS::PluginC plugin;
    EXPECT_FALSE(plugin.Load("/missing/libx.so"));
    EXPECT_FALSE(plugin.GetError().IsEmpty());
    EXPECT_EQ(plugin.Find("Start15035"), nullptr);

    const fs::path libraries = API::GetResourceFolder().parent_path() / "lib";
    ASSERT_TRUE(plugin.Load(StringC((libraries / "LIBOS.so").string()))) << plugin.GetError();
    // C++ functions are exported under their mangled names, so Find needs this form and not the
    // one in the source.
    EXPECT_NE(plugin.Find("_ZN2OS7PluginC6UnloadEv"), nullptr);
    EXPECT_EQ(plugin.Find("Start15035"), nullptr);
    plugin.Unload();
}
