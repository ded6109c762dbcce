/*
 * Runs a job on a small ext4 image, mounted from a loop device, to see how it copes with a card
 * that is nearly full or loses power. SetUp mounts the card and creates the job, Run issues shell
 * commands in the temporary folder, and TearDown unmounts. One test opens the job with ever more
 * room; the other copies the image as a power cut would leave it, repairs the copy and compares
 * its files with the mounted ones.
 */
#include "ODM_DbJob.h"
#include "ODM_JobTest.h"

#include <sched.h>
#include <sys/mount.h>

#include <cstdlib>
#include <fstream>
#include <functional>

namespace {

/// A job on a card without a journal. Its blocks are smaller than a page, and each holds a single entry of a file, so
/// that the card learns of no other one with it.
class Card : public testing::Test {
protected:
    // The process gets mounts of its own before the card is mounted, and they are made private, or
    // the card would show up in the rest of the system.
    void SetUp() override
    {
        std::filesystem::create_directory(GetPlace());
        // It is gone with this process, however that ends.
        if (unshare(CLONE_NEWNS) != 0 || mount(nullptr, "/", nullptr, MS_REC | MS_PRIVATE, nullptr) != 0 ||
            !Run("truncate -s 4M card && mkfs.ext4 -q -F -O none,filetype -b 1024 -I 1024 -m 0 card") ||
            !Run("mount -t ext4 -o loop card place")) {
            GTEST_SKIP() << "only root can make one";
        }
        m_pJob = ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
    }

    void TearDown() override
    {
        m_pJob.reset();
        Run("umount -l place");
    }

    // The log lies beside the card and not on it, so that it takes no room there. True means exit
    // status 0.
    bool Run(const std::string& command) const
    {
        return std::system(("cd " + m_folder.GetPath().string() + " && (" + command + ") >log 2>&1").c_str()) == 0;
    }

    std::filesystem::path GetPlace() const { return m_folder.GetPath() / "place"; }
    StringC GetFolder() const { return StringC(GetPlace().string()); }
    void Open() { m_pJob = ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west")); }

    TST::TempFolderC m_folder;
    std::shared_ptr<ODM::DbDatabaseC> m_pJob;
};

TEST_F(Card, AJobOpensHoweverLittleRoomIsLeft)
{
    constexpr std::size_t most = 60'000;

    const std::filesystem::path filler = GetPlace() / "filler";
    for (std::size_t room = 0; room < most; room += 1024) {
        m_pJob.reset();
        // The stream empties the old filler before the room is measured, so each round fills the
        // card and then gives back just its share: 0, 1024 and so on up to 59392 bytes.
        std::ofstream(filler) << std::string(std::filesystem::space(GetPlace()).available, 'x');
        std::filesystem::resize_file(filler, std::filesystem::file_size(filler) - room);
        Open();
        EXPECT_EQ(ODM::DbTechnicalPointExtentC(m_pJob.get()).Count(), 0) << room;
    }
}

TEST_F(Card, APowerCutSpoilsNothingInTheRoomThatAJobGaveBack)
{
    const std::filesystem::path job = GetPlace() / "Tunnel west" / "Tunnel west.job";
    const std::filesystem::path other = GetPlace() / "other";
    std::ofstream(other).put('x');
    const struct {
        const char* m_szWhat;
        std::function<void()> m_prepare, m_giveBack;
    } cases[] = {
        {"the log was written back", [] {}, [] { ODM::DbDatabaseC::WriteBackAll(); }},
        {"the job was closed", [] {}, [this] { m_pJob.reset(); }},
        {"it was closed, and files were made", [] {},
         [this] {
             m_pJob.reset();
             Run("cd place; echo 1 >new1; echo 2 >new2; sync new1 new2");
         }},
        {"it was opened after another power cut",
         [&] {
             m_pJob.reset();
             // An empty log and 600,000 bytes of shared memory file are left lying about, and Open
             // is the step that gives back their room.
             std::ofstream(job.string() + "-wal");
             std::ofstream(job.string() + "-shm") << std::string(600'000, 'x');
         },
         [this] { Open(); }},
    };
    for (const auto& [what, prepare, giveBack] : cases) {
        SCOPED_TRACE(what);
        Open();
        m_pJob->GetJob()->SetComment(StringC(what + std::string(300'000, 'x')));
        prepare();
        // All before this is on the card, while what giveBack does may still be in memory when the
        // image is copied.
        ASSERT_TRUE(Run("sync -f place"));
        giveBack();

        // Another file gets all that room. Where a repair looked for places on the card, it would clear the text.
        std::string block = "text";
        block.resize(1024);
        std::ofstream file(other);
        // Writes block by block until the card is full and the stream fails.
        while (file << block << std::flush) {
        }
        file.close();
        ASSERT_TRUE(Run("sync place/other; cp card after"));  // what the card knows by now
        // grep finds nothing if no block has two owners, and the ! turns that into success.
        EXPECT_TRUE(Run("! LC_ALL=C e2fsck -fy after | grep claimed")) << "by more than one file";
        EXPECT_TRUE(Run("mkdir -p there; mount -t ext4 -o loop after there; diff -r -x '*.job-shm' place there"));
        EXPECT_TRUE(Run("umount there; rm -f place/new*; truncate -s 0 place/other"));
    }
}

}  // namespace
