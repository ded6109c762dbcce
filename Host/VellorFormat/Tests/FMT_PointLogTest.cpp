/*
 * Adds points to logs on the internal device and reads the files back. The fixture holds the
 * settings and the last error text, and its Add stores a point with a fixed time and logs it at
 * once. The tests follow a log through changes of unit, format and file name, and then limit the
 * room on the card to see that a batch is written whole or not at all.
 */
#include "ABL_AppConfigModel.h"
#include "API_File.h"
#include "CPI_Sensor.h"
#include "FMT_PointLog.h"
#include "GMAT_DateTime.h"
#include "TST_FullCard.h"
#include "TST_Job.h"
#include "UTL_UtilitySettings.h"

#include <fstream>
#include <iterator>

namespace {

class PointLog : public TST::JobTestC {
protected:
    static std::filesystem::path GetFolder(CPI::SensorC::FolderT folder)
    {
        StringC path;
        EXPECT_EQ(CPI::Sensor()->GetPath(CPI::SensorC::DE_Internal, folder, path), CPI::RC_OK);
        return API::ToSystemPath(path);
    }
    static std::string Read(const char* name)
    {
        // A file that does not exist reads as an empty text, which the first check below relies
        // on.
        std::ifstream file(GetFolder(CPI::SensorC::ftUserAscii) / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    bool Add(const char* id)
    {
        const auto point = StorePoint(id);
        point->SetTimeStamp(GMAT::ComposeDateTime(2025, 6, 15, 8, 5, 9));
        return FMT::AddToLog(m_settings, {point}, m_strError);
    }

    ABL::AppConfigModelC m_settings;
    StringC m_strError;
};

TEST_F(PointLog, GrowsPointByPoint)
{
    m_settings.SetLogFile("Staked");
    EXPECT_TRUE(Add("P1"));
    EXPECT_EQ(Read("Staked.txt"), "") << "not wanted";

    m_settings.SetLogOn(true);
    EXPECT_TRUE(Add("P2"));
    // The unit changes between two points of one log. Lines already written stay in metres, and
    // 600000 m becomes 600000 * 3937 / 1200 = 1968500 ftUS in the next one.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(3);
    EXPECT_TRUE(Add("P3"));
    // The settings object is shared, so the unit is put back for whatever runs next.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
    const std::string log = Read("Staked.txt");
    // The comparison stops before the date; the two commas enclose the missing code.
    EXPECT_TRUE(log.starts_with("P2,600000.000,5200000.000,412.000,,")) << log;
    EXPECT_NE(log.find(",08:05:09,m\nP3,1968500.000,17060333.333,1351.703,,"), std::string::npos) << log;
    EXPECT_TRUE(log.ends_with(",08:05:09,ftUS\n")) << log;

    std::ofstream(GetFolder(CPI::SensorC::ftFormats) / "Short.frt") << "Pegs\n[Point]\n{Id:4}\n";
    m_settings.SetLogFile("Pegs.csv");
    m_settings.SetLogFormat("Short.frt");
    EXPECT_TRUE(Add("P4"));
    EXPECT_TRUE(Add("P5"));
    // The heading "Pegs" appears once although two points were added by separate calls.
    EXPECT_EQ(Read("Pegs.csv"), "Pegs\n  P4\n  P5\n");

    m_settings.SetLogFile("Day 24.12");
    EXPECT_TRUE(Add("P7"));
    EXPECT_EQ(Read("Day 24.12.txt"), "Pegs\n  P7\n");
    // Back to the log that already has lines, to show that a missing format leaves them as they
    // are.
    m_settings.SetLogFile("Pegs.csv");

    m_settings.SetLogFormat("Gone.frt");
    EXPECT_FALSE(Add("P6"));
    EXPECT_NE(m_strError.ToUtf8().find("Gone.frt"), std::string::npos);
    EXPECT_EQ(Read("Pegs.csv"), "Pegs\n  P4\n  P5\n");
}

TEST_F(PointLog, AFullCardLeavesNoHalfLine)
{
    std::ofstream(GetFolder(CPI::SensorC::ftFormats) / "Ids.frt") << "Pegs\n[Point]\n{Id:8}\n";
    m_settings.SetLogOn(true);
    m_settings.SetLogFormat("Ids.frt");
    const auto point = StorePoint("P1");

    const auto addWithRoomFor = [&](int bytes) {
        const TST::FullCardC card(bytes);
        return FMT::AddToLog(m_settings, {point}, m_strError);
    };
    EXPECT_FALSE(addWithRoomFor(3));
    EXPECT_TRUE(addWithRoomFor(14));
    EXPECT_FALSE(addWithRoomFor(20));
    EXPECT_TRUE(addWithRoomFor(23));
    EXPECT_EQ(Read("Points.txt"), "Pegs\n      P1\n      P1\n");
}

TEST_F(PointLog, PointsOfOneStepAreLoggedTogetherOrNamedAsMissing)
{
    std::ofstream(GetFolder(CPI::SensorC::ftFormats) / "Ids.frt") << "[Point]\n{Id}\n";
    m_settings.SetLogOn(true);
    m_settings.SetLogFormat("Ids.frt");
    m_settings.SetLogFile("Station");
    const std::vector points = {StorePoint("ST1"), StorePoint("T1"), StorePoint("T2")};
    EXPECT_TRUE(FMT::AddToLog(m_settings, points, m_strError));
    {
        // The first call wrote 10 bytes, and "ST1\n" would bring them to 14, but the whole batch
        // needs 20.
        const TST::FullCardC card(14);  // room for the station alone
        EXPECT_FALSE(FMT::AddToLog(m_settings, points, m_strError));
    }
    EXPECT_EQ(Read("Station.txt"), "ST1\nT1\nT2\n");
    // All three are named, also ST1, whose line alone would have fitted.
    EXPECT_EQ(m_strError,
              StringC("Stored in the job, but missing in the log: ST1, T1, T2. The file \"Station.txt\" cannot "
                      "be written. Is it write-protected, or is the memory full?"));
}

}  // namespace
