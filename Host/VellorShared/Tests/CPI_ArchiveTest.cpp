/*
 * Checks that archives give back bit for bit what was written, that damaged, shortened or missing
 * files give nothing, and that the folders of devices follow their presence. The fixture points
 * the process-wide sensor to a new temporary folder, so each test begins with empty memories. The
 * longest test kills a writing child process again and again and looks whether the last record is
 * whole.
 */
#include "CPI_Record.h"
#include "CPI_Sensor.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <csignal>
#include <fstream>
#include <limits>
#include <random>

#include <sys/wait.h>
#include <unistd.h>

namespace {

class ArchiveTest : public testing::Test {
protected:
    // The folder is a member and thus exists before this body runs.
    ArchiveTest() { CPI::Sensor()->SetRoot(StringC(m_folder.GetPath().string())); }

    TST::TempFolderC m_folder;
};

TEST_F(ArchiveTest, GivesBackExactlyWhatWasWritten)
{
    // A NaN with a payload. It isn't equal to itself, so the comparison below is one of bits.
    const double nan = std::bit_cast<double>(0x7FF8000000000123ULL);
    CPI::ConfigSetArchiveC out(15018, 5);
    out.SetVersionNumber(3);
    out.Write(true);
    out.Write(nan);
    out.Write(StringC(L"Übung\u20AC"));
    out.Write(static_cast<unsigned short>(65535));
    ASSERT_TRUE(out.Store());

    CPI::ConfigSetArchiveC in(15018, 5);
    unsigned version = 0;
    EXPECT_FALSE(in.GetVersionNumber(&version));
    ASSERT_TRUE(in.Load());
    EXPECT_TRUE(in.GetVersionNumber(&version) && version == 3);
    int wrong = 7;
    // The first value is a bool. The failed read must leave both the variable and the place alone,
    // or the reads below would begin at the wrong byte.
    EXPECT_FALSE(in.Read(wrong));
    EXPECT_EQ(wrong, 7);
    bool on = false;
    double number = 0;
    StringC text;
    unsigned short count = 0;
    EXPECT_TRUE(in.Read(on) && in.Read(number) && in.Read(text) && in.Read(count));
    EXPECT_EQ(std::bit_cast<std::uint64_t>(number), std::bit_cast<std::uint64_t>(nan));
    EXPECT_EQ(text, StringC(L"Übung\u20AC"));
    EXPECT_EQ(count, 65535);
    EXPECT_FALSE(in.Read(on)) << "nothing left";
    // The same numbers in the system folder are another file.
    EXPECT_FALSE(CPI::SystemArchiveC(15018, 5).Load());
}

struct SettingsT {
    bool m_bOn = false;
    double m_dLimit = 0.5;

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        // Ends at the first value that can't be visited, so the ones behind it stay untouched.
        return visit(m_bOn) && visit(m_dLimit);
    }
    bool operator==(const SettingsT&) const = default;
};

TEST_F(ArchiveTest, ARecordFromBeforeLeavesLaterValuesAtTheirDefaults)
{
    const SettingsT stored{true, 0.25};
    SettingsT read;
    ASSERT_TRUE(CPI::StoreRecord(1, 1, 2, stored));
    EXPECT_TRUE(CPI::LoadRecord(1, 1, 2, read));
    EXPECT_EQ(read, stored);
    EXPECT_FALSE(CPI::LoadRecord(1, 1, 3, read)) << "another version";
    EXPECT_EQ(read, SettingsT());

    // Has the first of the two values and then ends, like a record from before m_dLimit existed.
    CPI::SystemArchiveC cut(1, 1);
    cut.SetVersionNumber(2);
    cut.Write(true);
    ASSERT_TRUE(cut.Store());
    // Puts 0.25 into the limit beforehand, so that the default of 0.5 below must come from
    // LoadRecord.
    read = stored;
    EXPECT_TRUE(CPI::LoadRecord<CPI::SystemArchiveC>(1, 1, 2, read));
    EXPECT_EQ(read, (SettingsT{true, SettingsT().m_dLimit}));
}

TEST_F(ArchiveTest, SetsKeepTheirRecordsApart)
{
    CPI::ConfigSetArchiveC first(1, 1);
    first.Write(1);
    first.Store();
    // A name that would lead out of the folder if it were used as it is.
    ASSERT_TRUE(CPI::ConfigSetArchiveC::SelectSet(L"../Büro"));
    EXPECT_FALSE(CPI::ConfigSetArchiveC(1, 1).Load());
    // Made after the selection, because an archive fixes its path when it is constructed.
    CPI::ConfigSetArchiveC second(1, 1);
    second.Write(2);
    ASSERT_TRUE(second.Store());
    EXPECT_EQ(CPI::ConfigSetArchiveC::GetSet(), StringC(L"../Büro"));
    CPI::ConfigSetArchiveC::SelectSet(L"Default");
    CPI::ConfigSetArchiveC again(1, 1);
    int value = 0;
    EXPECT_TRUE(again.Load() && again.Read(value) && value == 1);
}

TEST_F(ArchiveTest, ADamagedRecordIsNone)
{
    CPI::SystemArchiveC out(1, 1);
    out.Write(1.5);
    out.Write(StringC(L"text"));
    ASSERT_TRUE(out.Store());
    const auto file = m_folder.GetPath() / "System/Archives/System/1-1";
    std::ifstream stream(file, std::ios::binary);
    const std::string whole{std::istreambuf_iterator<char>(stream), {}};
    // Flips one bit in each byte, head included, and cuts the file at each length from 0 on. Below
    // the size of the head the length gives it away, above it the checksum.
    for (std::size_t i = 0; i < whole.size(); ++i) {
        std::string damaged = whole;
        damaged[i] ^= 0x10;
        std::ofstream(file, std::ios::binary) << damaged;
        EXPECT_FALSE(CPI::SystemArchiveC(1, 1).Load()) << i;
        std::ofstream(file, std::ios::binary) << whole.substr(0, i);
        EXPECT_FALSE(CPI::SystemArchiveC(1, 1).Load()) << i;
    }
}

TEST_F(ArchiveTest, NothingIsStoredElsewhereWhenTheSystemMemoryIsMissing)
{
    std::ofstream(m_folder.GetPath() / "file");
    // No folder can be created below an ordinary file, so GetPath fails and the archives get an
    // empty path.
    CPI::Sensor()->SetRoot(StringC((m_folder.GetPath() / "file").string()));
    const auto before = std::filesystem::current_path();
    // A relative path would end up here, where "file" has to remain the one entry.
    std::filesystem::current_path(m_folder.GetPath());
    CPI::SystemArchiveC archive(1, 1);
    archive.Write(1);
    EXPECT_FALSE(archive.Store());
    EXPECT_FALSE(CPI::ConfigSetArchiveC::SelectSet(L"Tunnel"));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator("."), {}), 1);
    std::filesystem::current_path(before);
}

/// Stores one number after the other and reports each as stored, until it is killed.
[[noreturn]] void StoreForEver(int report, int number)
{
    for (;; ++number) {
        CPI::ConfigSetArchiveC archive(2299, 1);
        archive.Write(number);
        // The changing length moves the end of the record, and the negative number behind the text
        // shows that the end belongs to the beginning.
        archive.Write(StringC(std::string(static_cast<std::size_t>(number % 5000), 'x')));
        archive.Write(-number);
        // Reports after Store has returned, so a number in the pipe stands for a finished record.
        if (!archive.Store() || write(report, &number, sizeof number) != sizeof number) {
            _exit(1);
        }
    }
}

TEST_F(ArchiveTest, SurvivesThePlugBeingPulled)
{
    constexpr int rounds = 200;
    std::mt19937 random(7);
    int last = 0;
    for (int round = 0; round < rounds; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t child = fork();
        if (child == 0) {
            // Goes on after the last number known, so a record left from an earlier round can't
            // pass for a new one.
            StoreForEver(ends[1], last + 1);
        }
        // As long as the parent holds a writing end, the loop below would wait for ever instead of
        // finding the end of the pipe.
        close(ends[1]);
        // However slow the disk is: one is stored, the plug is pulled somewhere in those that follow.
        ASSERT_EQ(read(ends[0], &last, sizeof last), static_cast<ssize_t>(sizeof last));
        usleep(random() % 4000);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        // Fetches what the child had reported before it was killed; the reports outlive it in the
        // pipe.
        for (int reported = 0; read(ends[0], &reported, sizeof reported) == sizeof reported;) {
            last = reported;
        }
        close(ends[0]);
        CPI::ConfigSetArchiveC archive(2299, 1);
        int number = 0, negative = 0;
        StringC text;
        ASSERT_TRUE(archive.Load() && archive.Read(number) && archive.Read(text) && archive.Read(negative));
        // May be greater: if the child is killed between Store and its report, 42 is stored while
        // 41 was the last one heard of.
        ASSERT_GE(number, last) << "what was reported as stored is there";
        ASSERT_EQ(negative, -number);
        ASSERT_EQ(text.GetLength(), number % 5000);
    }
}

TEST_F(ArchiveTest, DevicesComeWithTheirFolders)
{
    StringC path(L"unchanged");
    EXPECT_NE(CPI::Sensor()->GetPath(8, CPI::SensorC::ftAddJobs, path), CPI::RC_OK);
    EXPECT_EQ(path, StringC(L"unchanged"));
    // Internal (1) and system (4); the card adds 8.
    EXPECT_EQ(CPI::Sensor()->GetPresentDevices(), 5U);
    std::filesystem::create_directory(m_folder.GetPath() / "SDCard");
    EXPECT_EQ(CPI::Sensor()->GetPresentDevices(), 13U);
    ASSERT_EQ(CPI::Sensor()->GetPath(8, CPI::SensorC::ftAddJobs, path), CPI::RC_OK);
    EXPECT_EQ(path, StringC((m_folder.GetPath() / "SDCard/Jobs/").string()));
    // The device of a file is found by its root.
    ASSERT_EQ(CPI::Sensor()->GetPath(8, CPI::SensorC::ftRoot, path), CPI::RC_OK);
    EXPECT_EQ(path, StringC((m_folder.GetPath() / "SDCard/").string()));
    unsigned long long free = 0;
    EXPECT_EQ(CPI::Sensor()->GetFreeSpaceOnDevice(1, &free), CPI::RC_OK);
    EXPECT_GT(free, 0U);
    // 0 is no device.
    EXPECT_NE(CPI::Sensor()->GetFreeSpaceOnDevice(0, &free), CPI::RC_OK);
}

}  // namespace
