/*
 * Lets the disk run full after a given number of writes and checks that a job is then changed as a
 * whole or not at all. Each FullDiskC lives in a block of its own, so that there is room again
 * when the points are counted afterwards. Two tests raise the number of writes until nothing
 * fails, which moves the failure through the steps of a transaction. The others cover opening a
 * job on a full disk, going on once there is room, and creating a job.
 */
#include "ODM_DbError.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbTransaction.h"
#include "ODM_FullDisk.h"
#include "ODM_JobTest.h"

namespace {

class FullDisk : public JobTestC {
protected:
    /// More than SQLite keeps in memory, so that it writes long before the commit.
    static constexpr int MANY = 400;

    // Makes about 40 MB: 400 times 100,000 characters.
    void StoreMany(ODM::DbDatabaseC* job) const
    {
        const std::string large(100'000, 'x');
        for (int i = 0; i < MANY; ++i) {
            const auto point = Store(StringC(std::to_string(i)), MakePosition(i, i), job);
            point->GetGenericResult()->SetField("_Large", large.c_str());
        }
    }
};

TEST_F(FullDisk, NothingIsHalfThereWhateverWriteFails)
{
    Store("before", MakePosition(0, 0));
    int failures = 0;
    bool failed = true;
    // The limits run 0, 1, 3, 7, 15 and so on until a round gets through, which keeps the rounds
    // few.
    for (int writes = 0; failed; writes = 2 * writes + 1) {
        SCOPED_TRACE(writes);
        failed = false;
        Reopen();  // without the log of before, which has room for some
        {
            // Made before the transactions, it outlives them, so undoing also has to manage on a
            // full disk.
            const FullDiskC disk(writes);
            ODM::DbTransactionC outer;
            outer.Begin();
            try {
                Store("outer", MakePosition(1, 1));
                try {
                    ODM::DbTransactionC inner;
                    inner.Begin();
                    StoreMany(m_pJob.get());
                    inner.Commit();
                } catch (const ODM::DbErrorC& error) {
                    EXPECT_NE(std::string(error.what()).find("is full"), std::string::npos) << error.what();
                    // A caller that goes on after the error must not make the other half permanent.
                    failed = true;
                    Store("after", MakePosition(2, 2));
                }
                outer.Commit();
            } catch (const ODM::DbErrorC& error) {
                EXPECT_EQ(error.GetCode(), ODM::DbErrorC::DE_General);
                failed = true;
            }
        }
        failures += failed;
        Reopen();
        // The transaction may survive a failed write; what its caller then commits must be all there.
        const int points = CountPoints();
        if (!failed) {
            // These are "before", "outer" and the 400 of StoreMany: 402.
            EXPECT_EQ(points, MANY + 2);
        } else {
            EXPECT_TRUE(points == 1 || points == 3) << points;
            EXPECT_EQ(ODM::DbTechnicalPointC::Find(m_pJob.get(), "outer").IsNull(),
                      ODM::DbTechnicalPointC::Find(m_pJob.get(), "after").IsNull());
        }
        EXPECT_FALSE(ODM::DbTechnicalPointC::Find(m_pJob.get(), "before").IsNull());
        // The next round must start with "before" alone again, or its count would be off.
        if (points == 3) {
            ODM::DbTechnicalPointC::Find(m_pJob.get(), "outer")->Delete();
            ODM::DbTechnicalPointC::Find(m_pJob.get(), "after")->Delete();
        }
    }
    // Six failures reach at least the limit of 31 writes, so not just the first steps were hit.
    EXPECT_GT(failures, 5);
}

TEST_F(FullDisk, TwoJobsFailTogether)
{
    const auto other = ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Control"));
    bool full = true;
    int failures = 0;
    for (int writes = 0; full; ++writes) {
        SCOPED_TRACE(writes);
        {
            const FullDiskC disk(writes);
            ODM::DbTransactionC transaction;
            transaction.Begin();
            try {
                for (ODM::DbDatabaseC* job : {m_pJob.get(), other.get()}) {
                    Store("A", MakePosition(1, 1), job);
                }
                transaction.Commit();
            } catch (const ODM::DbErrorC&) {
                ++failures;
            }
            full = FullDiskC::WasFull();
        }
        // The number itself doesn't matter, only that both jobs have the same: a commit over two
        // files may not stop between them.
        EXPECT_EQ(CountPoints(), ODM::DbTechnicalPointExtentC(other.get()).Count());
    }
    EXPECT_GT(failures, 0);
}

TEST_F(FullDisk, AJobOpensAndTakesPointsAsSoonAsThereIsRoom)
{
    Store("before", MakePosition(0, 0));
    {
        const FullDiskC disk(0);
        Reopen();
        EXPECT_EQ(CountPoints(), 1);
        EXPECT_THROW(Store("full", MakePosition(1, 1)), ODM::DbErrorC);
    }
    // The same object goes on, without being reopened after the error.
    Store("after", MakePosition(2, 2));
    Reopen();
    EXPECT_EQ(CountPoints(), 2);
}

TEST_F(FullDisk, NoNewJobIsNoJob)
{
    const ODM::DbDatabaseInfoC info("New");
    for (const int writes : {0, 1, 5, 20}) {
        {
            const FullDiskC disk(writes);
            EXPECT_THROW(ODM::DbDatabaseC::Create(GetFolder(), info), ODM::DbErrorC);
        }
        // A folder left behind could stand in the way of the next try under this name.
        EXPECT_FALSE(std::filesystem::exists(m_folder.GetPath() / "New"));
    }
    EXPECT_NE(ODM::DbDatabaseC::Create(GetFolder(), info), nullptr);
}

}  // namespace
