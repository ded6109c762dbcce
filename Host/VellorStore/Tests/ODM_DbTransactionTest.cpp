/*
 * Exercises nested transactions on real job databases: which changes stay, which are undone and
 * which transaction is current. Points are stored through the fixture's helpers, the transactions
 * end by Commit, Abort, an error or the end of their scope, and the points left are then counted
 * or looked up. The inner braces matter, because a writing transaction that leaves its scope
 * without Commit takes its changes back.
 */
#include "ODM_DbTransaction.h"

#include "ODM_DbError.h"
#include "ODM_JobTest.h"

namespace {

using ODM::DbTransactionC;

class Transaction : public JobTestC {};

TEST_F(Transaction, OutermostDecides)
{
    {
        DbTransactionC outer;
        EXPECT_TRUE(outer.Begin());
        EXPECT_FALSE(outer.Begin());
        Store("A", MakePosition(1, 1));
        {
            DbTransactionC inner;
            inner.Begin();
            Store("B", MakePosition(2, 2));
            inner.Commit();
        }
        // Both points are visible while outer is open. It then leaves its block without Commit, so
        // the count drops from 2 to 0 although inner was committed.
        EXPECT_EQ(CountPoints(), 2);
    }
    EXPECT_EQ(CountPoints(), 0);
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(m_pJob.get(), "A").IsNull());
}

TEST_F(Transaction, InnerAbortLeavesTheRest)
{
    DbTransactionC outer;
    outer.Begin();
    const auto kept = Store("A", MakePosition(1, 1));
    {
        DbTransactionC middle;
        middle.Begin();
        // Nothing written here yet, so its savepoint comes only with the inner one's first write.
        {
            DbTransactionC inner;
            inner.Begin();
            Store("B", MakePosition(2, 2));
            // The new point and the changed status of A both belong to inner, so its Abort has to
            // take back both.
            kept->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
            inner.Abort();
            EXPECT_FALSE(inner.Is_active());
            EXPECT_EQ(DbTransactionC::Current(), &middle);
            // An aborted transaction can begin again. C is written in this second round, so A and
            // C are the 2 points found after reopening.
            EXPECT_TRUE(inner.Begin());
            Store("C", MakePosition(3, 3));
            inner.Commit();
        }
        middle.Commit();
    }
    outer.Commit();
    EXPECT_EQ(DbTransactionC::Current(), nullptr);

    Reopen();
    EXPECT_EQ(CountPoints(), 2);
    EXPECT_TRUE(ODM::DbTechnicalPointC::Find(m_pJob.get(), "B").IsNull());
    EXPECT_EQ(ODM::DbTechnicalPointC::Find(m_pJob.get(), "A")->GetStatus(), 0U);
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(m_pJob.get(), "C").IsNull());
}

TEST_F(Transaction, ReadTransactionUndoesNothing)
{
    {
        DbTransactionC reading;
        reading.Begin(0, 0);
        EXPECT_EQ(DbTransactionC::Current(), &reading);
        Store("A", MakePosition(1, 1));
        reading.Abort();
    }
    EXPECT_EQ(CountPoints(), 1);
    {
        DbTransactionC writing;
        writing.Begin();
        DbTransactionC reading;
        // Its Commit must not save B: writing is never committed, so the count stays at the 1 from
        // the block above.
        reading.Begin(0, 1);
        Store("B", MakePosition(1, 1));
        reading.Commit();
    }
    EXPECT_EQ(CountPoints(), 1);
}

TEST_F(Transaction, TakesInTwoJobs)
{
    const auto other = ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Control"));
    const auto storeInBoth = [&](bool commit) {
        DbTransactionC transaction;
        transaction.Begin();
        Store("A", MakePosition(1, 1));
        Store("A", MakePosition(1, 1), other.get());
        if (commit) {
            transaction.Commit();
        }
    };
    // Made before anything is stored and counted after each round, so the extent has to look at
    // the job anew: 0, then 1.
    const ODM::DbTechnicalPointExtentC otherPoints(other.get());
    storeInBoth(false);
    EXPECT_EQ(CountPoints(), 0);
    EXPECT_EQ(otherPoints.Count(), 0);
    storeInBoth(true);
    EXPECT_EQ(CountPoints(), 1);
    EXPECT_EQ(otherPoints.Count(), 1);
}

TEST_F(Transaction, JobClosedMeanwhileKeepsItsChanges)
{
    const ODM::DbDatabaseInfoC info("Control");
    DbTransactionC transaction;
    transaction.Begin();
    {
        // The pointer to this job goes at the end of the block, while the transaction is still
        // open. A has to survive that, so that with B the job opened again counts 2.
        const auto other = ODM::DbDatabaseC::Create(GetFolder(), info);
        Store("A", MakePosition(1, 1), other.get());
    }
    const auto again = ODM::DbDatabaseC::Open(GetFolder(), info);
    Store("B", MakePosition(1, 1), again.get());
    transaction.Commit();
    EXPECT_EQ(ODM::DbTechnicalPointExtentC(again.get()).Count(), 2);
}

TEST_F(Transaction, RefusedWriteLeavesTheTransactionUsable)
{
    DbTransactionC transaction;
    transaction.Begin();
    Store("A", MakePosition(1, 1));
    try {
        ODM::DbAbstractPointC::Create(m_pJob.get(), "A");
        ADD_FAILURE() << "the id exists";
    } catch (const ODM::DbErrorC& error) {
        EXPECT_EQ(error.GetCode(), ODM::DbErrorC::DE_PointIdExists);
    }
    // The exception concerns the second Create alone. A is still pending, and this Commit has to
    // keep it.
    transaction.Commit();
    EXPECT_EQ(CountPoints(), 1);
}

TEST_F(Transaction, UndoneRecordStaysGone)
{
    ODM::DbTechnicalPointRefC undone;
    {
        DbTransactionC transaction;
        transaction.Begin();
        undone = Store("A", MakePosition(1, 1));
        EXPECT_TRUE(undone.IsInDB());
    }
    EXPECT_FALSE(undone.IsInDB());
    const auto next = Store("B", MakePosition(2, 2));
    // If B were given the same id, the old reference would suddenly name a live record and IsInDB
    // would turn true.
    EXPECT_NE(next.GetUniqueId(), undone.GetUniqueId());
    EXPECT_FALSE(undone.IsInDB());
}

int g_iReportedCode = 0;

TEST_F(Transaction, HandleErrorUndoesAndReports)
{
    // The lambda captures nothing, so it hands the code out through a global.
    ODM::DbErrorC::SetReporter([](const ODM::DbErrorC& error, int, int) { g_iReportedCode = error.GetCode(); });
    DbTransactionC transaction;
    transaction.Begin();
    Store("A", MakePosition(1, 1));
    transaction.HandleError(ODM::DbErrorC(ODM::DbErrorC::DE_General, "test"));
    ODM::DbErrorC::SetReporter(nullptr);
    EXPECT_EQ(g_iReportedCode, ODM::DbErrorC::DE_General);
    EXPECT_FALSE(transaction.Is_active());
    EXPECT_EQ(CountPoints(), 0);
}

}  // namespace
