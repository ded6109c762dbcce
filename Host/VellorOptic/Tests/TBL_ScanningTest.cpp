/*
 * Tests defining a scan and then measuring it, driven through the command registry and simulated
 * screen input against a simulated instrument. The fixture sets up a station, and each test gives
 * the simulated world the points or the faults it needs. Results are checked in two places: the
 * scans listed in the job, and in some tests the points read back from the scan's file. A scan has
 * to be defined before it can be measured; in the listing its state then goes from 1 to 2.
 */
#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_RunningApplications.h"
#include "CPI_Sensor.h"
#include "OBS_Observer.h"
#include "ODM_DbScan.h"
#include "SDI_Scan.h"
#include "SIO_SdbReader.h"
#include "TBL_Instrument.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"
#include "TST_Screen.h"

#include <filesystem>
#include <fstream>

namespace {

constexpr int DEFINE = 650;
constexpr int MEASURE = 652;

class Scanning : public TST::ScreenTestC {
protected:
    Scanning()
    {
        // The station has to stand before the instrument is checked. EXPECT is used since gtest's
        // ASSERT macros return from the function, which a constructor does not allow.
        SIM::WorldC::Get().SetUpStation("S1");
        EXPECT_TRUE(TBL::CheckInstrument(false));
    }

    // Returns what Execute answered, taken before the event loop runs. Work the command leaves to
    // the loop is processed before the return, but its success does not show in the result.
    static bool Start(int command)
    {
        const bool isStarted = ABL::CommandRegistryC::Instance()->Execute(command);
        OS::EventLoopC::Get().ProcessPending();
        return isStarted;
    }
    static bool IsRunning(int application) { return ABL::RunningApplicationsC::Get().IsRunning(application); }

    static void Define()
    {
        ASSERT_TRUE(Start(DEFINE));
        Act(R"([["Key", 0]])");
        ASSERT_FALSE(IsRunning(DEFINE));
    }

    /// Name, state and number of points of each.
    static std::string ListScans()
    {
        std::string list;
        // Each entry ends with a space, so expected texts do too: "Portal/1/0 " is defined without
        // points, "Portal/2/25000 " is measured.
        for (auto scan = ODM::DbScanExtentC(GetJob()).Query(); !scan.IsAtEnd(); scan.Next()) {
            const SDI::ScanC data = scan.Get()->GetScan();
            list += data.GetName().ToUtf8() + "/" + std::to_string(data.GetState()) + "/" +
                    std::to_string(data.GetPointCount()) + " ";
        }
        return list;
    }

    std::filesystem::path GetFolder() const
    {
        return std::filesystem::path(GetJob()->GetPath().ToUtf8()).parent_path() / "Scans";
    }

    std::vector<SIO::SdbPointC> Read(const std::string& name) const
    {
        SIO::SdbReaderC reader;
        EXPECT_EQ(reader.Open(StringC((GetFolder() / (name + ".sdb")).string())), CPI::RC_OK);
        std::vector<SIO::SdbPointC> points;
        SIO::VectorBasedPointIteratorC<> target(points);
        SIO::SdbChunkIteratorC place(10000);
        for (unsigned read = 0; place.HasMore(); place.Next()) {
            reader.ReadPoints(place, target, read);
        }
        return points;
    }
};

TEST_F(Scanning, DefinesAndMeasures)
{
    std::vector<SIM::ScanPointT> cloud;
    // Millimetre steps on large coordinates: a float near 600000 resolves only about 0.06, so the
    // exact comparisons below fail if doubles are narrowed on the way. The last point has x =
    // 600024.999 and intensity 24999, which still fits 16 bits.
    for (int i = 0; i < 25000; ++i) {
        cloud.push_back({600000.0 + i * 0.001, 5200000.0 - i * 0.001, 412.125, static_cast<std::uint16_t>(i), 1, 2, 3});
    }
    SIM::WorldC::Get().SetScan(cloud);
    std::vector<int> done;
    OBS::ObserverC observer([&done](int id, int) { done.push_back(id); });
    observer.Attach(ABL::CommandRegistryC::Instance()->GetSubject());

    ASSERT_TRUE(Start(DEFINE));
    // Starting is not enough to notify the observer; the command has to end first.
    EXPECT_TRUE(done.empty());
    Act(R"([["Enter", 1, "Portal"], ["Key", 0]])");
    EXPECT_EQ(ListScans(), "Portal/1/0 ");
    ASSERT_TRUE(Start(MEASURE));
    EXPECT_FALSE(IsRunning(MEASURE)) << "it ends by itself";
    EXPECT_EQ(ListScans(), "Portal/2/25000 ");
    EXPECT_EQ(done, (std::vector{DEFINE, MEASURE}));

    const auto points = Read("Portal");
    ASSERT_EQ(points.size(), cloud.size());
    const SIO::SdbPointC& last = points.back();
    EXPECT_EQ(last.x, cloud.back().x);
    EXPECT_EQ(last.y, cloud.back().y);
    EXPECT_EQ(last.z, 412.125);
    EXPECT_EQ(last.intensity, 24999);
    EXPECT_EQ(last.colour[2], 3);

    Start(MEASURE);
    EXPECT_EQ(ListScans(), "Portal/2/25000 ") << "a measured one is never measured over";
}

TEST_F(Scanning, ANameServesOnce)
{
    SIM::WorldC::Get().SetScan({{1, 2, 3, 4, 5, 6, 7}});
    Define();
    Define();
    EXPECT_EQ(ListScans(), "Scan 1/1/0 Scan 2/1/0 ");
    std::ofstream(GetFolder() / "Left.sdb") << "of a scan that the job does not list";

    ASSERT_TRUE(Start(DEFINE));
    // Clears earlier messages, so that the count of one below belongs to each name alone.
    GUI::ScreenC::Instance()->TakeMessages();
    // "scan 2" differs from an existing name only in case, and "Left" exists only as a file. Each
    // is turned down with one message and the command stays open for the next.
    for (const char* name : {"scan 2", "Left", "  ", ""}) {
        SCOPED_TRACE(name);
        GUI::ScreenC::Instance()->AnswerNext(1);
        Act(R"([["Enter", 1, ")" + std::string(name) + R"("], ["Key", 0]])");
        EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().size(), 1U);
        EXPECT_TRUE(IsRunning(DEFINE));
    }
    Act(R"([["Escape"]])");
    EXPECT_EQ(ListScans(), "Scan 1/1/0 Scan 2/1/0 ");
}

TEST_F(Scanning, StoppedEarlyItKeepsWhatWasMeasured)
{
    SIM::WorldC::Get().SetScan(std::vector<SIM::ScanPointT>(50000, {1, 2, 3, 4, 5, 6, 7}));
    Define();
    // Execute is called directly because Start would also run the event loop, before the key press
    // below could be posted.
    ASSERT_TRUE(ABL::CommandRegistryC::Instance()->Execute(MEASURE));
    // Served while the scan runs.
    GUI::ScreenC::Instance()->PostRequest([] {
        std::string error;
        EXPECT_TRUE(GUI::ScreenC::Instance()->Act(R"([["Key", 5]])", error)) << error;
    });
    OS::EventLoopC::Get().ProcessPending();
    const std::size_t kept = Read("Scan 1").size();
    EXPECT_GT(kept, 0U);
    EXPECT_LT(kept, 50000U);
    // The state is 2 as for a full scan, so only the name tells them apart. The count must match
    // the points in the file.
    EXPECT_EQ(ListScans(), "Scan 1 (incomplete)/2/" + std::to_string(kept) + " ") << "nobody may take it for whole";
}

TEST_F(Scanning, WhatFailsCanBeDoneAgain)
{
    SIM::WorldC& world = SIM::WorldC::Get();
    world.SetScan({{1, 2, 3, 4, 5, 6, 7}});
    GUI::ScreenC::Instance()->SetAnswerAll(true);

    world.Refuse("ScanDefinition");
    ASSERT_TRUE(Start(DEFINE));
    Act(R"([["Key", 0]])");
    EXPECT_EQ(ListScans(), "");
    // The command stayed open after the refusal, so the key alone tries again, and the refusal
    // does not last.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(ListScans(), "Scan 1/1/0 ");

    world.Refuse("Scan");
    Start(MEASURE);
    EXPECT_EQ(ListScans(), "Scan 1/1/0 ");

    // Nowhere to write to.
    std::filesystem::remove_all(GetFolder());
    // A plain file now occupies the folder's path, so no folder can be made there until it is
    // removed.
    std::ofstream(GetFolder()) << "no folder";
    GUI::ScreenC::Instance()->TakeMessages();
    Start(MEASURE);
    EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().size(), 1U);
    EXPECT_EQ(ListScans(), "Scan 1/1/0 ");
    std::filesystem::remove(GetFolder());

    Start(MEASURE);
    EXPECT_EQ(ListScans(), "Scan 1/2/1 ");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
}

TEST_F(Scanning, AsksBeforeItMeasuresWithTheStationOfAnotherJob)
{
    SIM::WorldC::Get().SetScan({{1, 2, 3, 4, 5, 6, 7}});
    Define();
    TPI::InstrumentSetupC setup = TPI::Sensor()->GetSetup();
    setup.SetJobs({L"Yesterday"});
    setup.PutInForce();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Start(MEASURE);
    EXPECT_EQ(ListScans(), "Scan 1/1/0 ");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Start(MEASURE);
    EXPECT_EQ(ListScans(), "Scan 1/2/1 ");
}

TEST_F(Scanning, NeedsAScannerAndAStation)
{
    SIM::WorldC& world = SIM::WorldC::Get();
    world.SetUpStation("");
    Start(DEFINE);
    EXPECT_FALSE(IsRunning(DEFINE));
    world.SetUpStation("S1");

    for (const int id : {DEFINE, MEASURE}) {
        // The same factory is asked before and after the switch, so availability must follow the
        // instrument's current features.
        const ABL::CommandFactoryI* factory = ABL::CommandRegistryC::Instance()->Find(id);
        ASSERT_NE(factory, nullptr);
        EXPECT_TRUE(factory->IsAvailable());
        world.SetFeature(16, false);
        EXPECT_FALSE(factory->IsAvailable());
        EXPECT_FALSE(Start(id));
        world.SetFeature(16, true);
    }
    EXPECT_EQ(ListScans(), "");
}

}  // namespace
