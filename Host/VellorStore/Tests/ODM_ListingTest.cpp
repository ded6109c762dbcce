/*
 * Compares the ids that a job lists by time with independent answers: a plain vector, strings of
 * point names, or a direct query of technical_point. The fixture changes the job through the
 * program's own objects or through a second SQLite connection, lets the event loop run so that
 * blocks of ids are packed into the table listing, and reads the list again. BeginBlock has to
 * come before the points that shall stay outside the blocks packed so far.
 */
#include "GMP_Undefined.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTransaction.h"
#include "ODM_JobTest.h"
#include "ODM_ManyPoints.h"
#include "OS_EventLoop.h"

#include <functional>
#include <random>

#include <sqlite3.h>

namespace {

TEST(PointRows, HoldWhatAListHolds)
{
    std::mt19937 random(1);
    const auto choose = [&random](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    ODM::PointRowsC rows;
    std::vector<unsigned> ids;
    unsigned last = 1000;
    for (int step = 0; step < 5000; ++step) {
        // Nine of ten steps add 2 and the rest 1 to 5, so regular runs of ids are broken now and
        // then. As last grows in every step, no id comes twice and Find has just one right answer.
        last += choose(10) == 0 ? 1 + static_cast<unsigned>(choose(5)) : 2;
        // May equal the number of rows and then names none, which the checks below allow for. The
        // + 1 also keeps choose from dividing by zero while the list is empty.
        const int place = choose(static_cast<int>(ids.size()) + 1);
        switch (choose(20)) {
            case 0:
                if (place < static_cast<int>(ids.size())) {
                    rows.Erase(place);
                    ids.erase(ids.begin() + place);
                }
                break;
            case 1:
                // About one step in 200 reverses. Larger ids are then appended behind falling
                // ones, so Find cannot count on one direction throughout.
                if (choose(10) == 0) {
                    rows.Reverse();
                    std::ranges::reverse(ids);
                }
                break;
            default:
                rows.Append(last);
                ids.push_back(last);
                break;
        }
        ASSERT_EQ(rows.GetCount(), static_cast<int>(ids.size()));
        if (place < rows.GetCount()) {
            ASSERT_EQ(rows[place], ids[static_cast<std::size_t>(place)]);
            ASSERT_EQ(rows.Find(rows[place]), place);
        }
    }
    // The ids start above 1000, so 1 was never appended.
    EXPECT_EQ(rows.Find(1), -1);
    for (int row = 0; row < rows.GetCount(); ++row) {
        ASSERT_EQ(rows[row], ids[static_cast<std::size_t>(row)]);
    }
}

class Listing : public JobTestC {
protected:
    /// Goes on with another block of record ids, so that all before are packed.
    void BeginBlock() const { Ask("UPDATE sqlite_sequence SET seq = (seq / 32768 + 1) * 32768 WHERE name = 'object'"); }

    /// As another program: the first column of all rows.
    std::vector<unsigned> AskAll(const std::string& sql) const
    {
        // Each call has a connection of its own. It sees what is committed, not what the job's
        // open transaction has changed so far.
        sqlite3* file = nullptr;
        sqlite3_stmt* statement = nullptr;
        sqlite3_open(m_pJob->GetPath().ToUtf8().c_str(), &file);
        // SQLite leaves foreign keys off in a new connection unless built otherwise; a DELETE
        // would then ignore the declared references.
        sqlite3_exec(file, "PRAGMA foreign_keys = ON", nullptr, nullptr, nullptr);
        EXPECT_EQ(sqlite3_prepare_v2(file, sql.c_str(), -1, &statement, nullptr), SQLITE_OK) << sqlite3_errmsg(file);
        std::vector<unsigned> answer;
        // A statement without result rows, such as an UPDATE, is carried out by the first step and
        // leaves the answer empty, which Ask turns into 0.
        while (sqlite3_step(statement) == SQLITE_ROW) {
            answer.push_back(static_cast<unsigned>(sqlite3_column_int(statement, 0)));
        }
        sqlite3_finalize(statement);
        sqlite3_close(file);
        return answer;
    }

    int Ask(const std::string& sql) const
    {
        const std::vector<unsigned> answer = AskAll(sql);
        return answer.empty() ? 0 : static_cast<int>(answer.front());
    }

    void WaitForBlocks(int count) const
    {
        constexpr int patience = 10'000;
        bool isOver = false;
        const auto isPacked = [&] { return Ask("SELECT count(*) FROM listing") == count; };
        const int timer = OS::EventLoopC::Get().StartTimer(patience, 0, [&isOver] { isOver = true; });
        OS::EventLoopC::Get().RunUntil([&] { return isOver || isPacked(); });
        // The timer's callback refers to isOver on this stack frame, so it must not outlive the
        // call when the blocks were packed in time.
        OS::EventLoopC::Get().StopTimer(timer);
        EXPECT_TRUE(isPacked());
    }

    // Has to select the same points as the SQL in ReadEachPoint, since tests compare the two; a
    // change to the filters here needs its counterpart there.
    ODM::PointRowsC ReadRows(bool isDescending = false) const
    {
        const ODM::DbTechPointStatusFilterC visible(0, ODM::DbTechnicalPointC::TS_LogDeleted);
        const ODM::DbTechPointClassFilterC withCoordinates(254);
        ODM::DbTechnicalPointFilterListC filters;
        filters.Add(&visible);
        filters.Add(&withCoordinates);
        return ODM::ReadPointRows(m_pJob.get(), filters, {isDescending ? 1 : 0, ODM::DbSortCriterionC::SC_Time});
    }

    // Keeps the event loop running meanwhile; a plain sleep would hold up its callbacks.
    static void Pause(int milliseconds)
    {
        bool isOver = false;
        OS::EventLoopC::Get().StartTimer(milliseconds, 0, [&isOver] { isOver = true; });
        OS::EventLoopC::Get().RunUntil([&isOver] { return isOver; });
    }

    static std::vector<unsigned> GetIds(const ODM::PointRowsC& rows)
    {
        std::vector<unsigned> ids;
        for (int row = 0; row < rows.GetCount(); ++row) {
            ids.push_back(rows[row]);
        }
        return ids;
    }

    /// What a list shows, without anything packed.
    std::vector<unsigned> ReadEachPoint() const
    {
        // Bit 1 of the status hides a point. One with bit 2 counts only if its class is not 20 and
        // no later id with the same point, class and application has bit 2 without bit 1. IS is
        // used for the application because = would not match two nulls. Equal times are ordered by
        // id.
        return AskAll(
            "SELECT id FROM technical_point t WHERE (status & 1) = 0 AND class BETWEEN 15 AND 45 AND "
            "((status & 2) = 0 OR class != 20 AND NOT EXISTS(SELECT 1 FROM technical_point n WHERE n.point = t.point "
            "AND n.class = t.class AND n.application IS t.application AND (n.status & 3) = 2 AND n.id > t.id)) "
            "ORDER BY time, id");
    }

    std::string List(bool isDescending = false) const
    {
        const ODM::PointRowsC rows = ReadRows(isDescending);
        std::string names;
        for (int row = 0; row < rows.GetCount(); ++row) {
            names += ODM::DbTechnicalPointC(m_pJob.get(), rows[row]).GetName().ToUtf8();
        }
        return names;
    }

    ODM::DbTechnicalPointRefC StoreAt(const char* id, double time, int coordinateClass = SDI::PositionC::CC_Measured)
    {
        const auto point = Store(id, MakePosition(1, 1, 1, coordinateClass));
        point->SetTimeStamp(time);
        return point;
    }
};

/// What was stored long ago is read as it was packed.
TEST_F(Listing, FollowsEachChangeOfOldPoints)
{
    using PointT = ODM::DbTechnicalPointC;
    const auto a = StoreAt("A", 10);
    const auto b = StoreAt("B", 20);
    const auto c = StoreAt("C", 30);
    // A to C fall into the first block, D and E into the second, F and whatever the cases store
    // into the third; the first two are those that WaitForBlocks(2) expects. If the last id were
    // 6, seq would become (6 / 32768 + 1) * 32768 = 32768 and the next id 32769.
    BeginBlock();
    const auto d = StoreAt("D", 40);
    const auto e = StoreAt("E", 50);
    BeginBlock();
    StoreAt("F", 60);

    // The cases build on each other: each list is the result of all changes up to its own, so they
    // cannot be reordered or left out singly.
    const struct {
        const char* m_szWhat;
        std::function<void()> m_change;
        const char* m_szList;
    } cases[] = {
        {"nothing", [] {}, "ABCDEF"},
        {"hidden", [&] { b->SetStatus(PointT::TS_LogDeleted, 0); }, "ACDEF"},
        {"seen again", [&] { b->SetStatus(0, PointT::TS_LogDeleted); }, "ABCDEF"},
        {"without coordinates", [&] { a->SetCoordinateClass(SDI::PositionC::CC_None); }, "BCDEF"},
        {"measured earlier than those before", [&] { e->SetTimeStamp(25); }, "BECDF"},
        {"deleted", [&] { c->Delete(); }, "BEDF"},
        {"copied from an older job", [&] { StoreAt("G", 5); }, "GBEDF"},
        {"with a clock that is ahead", [&] { b->SetTimeStamp(100); }, "GEDFB"},
        {"levelled, of which the last counts",
         [&] {
             // Both records of D get bit 2, and the new one has the larger id. The old D at 40
             // drops out, and the new one at 70 stands between F at 60 and B at 100.
             StoreAt("D", 70)->SetStatus(2, 0);
             d->SetStatus(2, 0);
         },
         "GEFDB"},
    };
    for (const auto& [what, change, list] : cases) {
        SCOPED_TRACE(what);
        change();
        // Read before waiting, so the change has to show even if its block is not packed anew yet.
        EXPECT_EQ(List(), list);
        WaitForBlocks(2);
        EXPECT_EQ(List(), list) << "packed";
        // No two listed points share a time here, so the descending list is the exact reverse.
        std::string newestFirst = list;
        std::ranges::reverse(newestFirst);
        EXPECT_EQ(List(true), newestFirst);
    }
    EXPECT_EQ(Ask("SELECT count(*) FROM listing WHERE count NOT NULL"), 1);
}

/// Whatever this program and others do to a job.
TEST_F(Listing, ShowsWhatTheJobHas)
{
    using PointT = ODM::DbTechnicalPointC;
    constexpr int steps = 500;

    std::mt19937 random(1);
    const auto choose = [&random](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    int clock = 1000;
    // One time in 50 is undefined and one lies anywhere before the clock. Otherwise the clock
    // moves on by 0 or 1, so equal times are frequent and the order by id matters.
    const auto chooseTime = [&] {
        const int kind = choose(50);
        return kind == 0 ? GMP::UNDEFINED : kind == 1 ? choose(clock) : clock += choose(2);
    };
    // Without any points the query finds no row and gives 0. The choice is made from committed
    // data, so the point may already be deleted in the open transaction; change therefore asks
    // IsInDB first.
    const auto choosePoint = [&] {
        const int point = choose(std::max(Ask("SELECT count(*) FROM technical_point"), 1));
        return Ask("SELECT id FROM technical_point LIMIT 1 OFFSET " + std::to_string(point));
    };
    const auto change = [&] {
        PointT point(m_pJob.get(), static_cast<unsigned>(choosePoint()));
        // Cases 0 to 4 come up once in 25 each, and the other 20 numbers store a new point. A
        // point that is not there gets 25, which leads to the default as well.
        switch (point.IsInDB() ? choose(25) : 25) {
            case 0:
                point.Delete();
                break;
            case 1:
                point.SetTimeStamp(chooseTime());
                break;
            case 2:
                point.SetCoordinateClass(SDI::PositionC::CC_Control + 5 * choose(8));
                break;
            case 3:
                point.SetStatus(1, 0);
                break;
            case 4:
                point.SetStatus(choose(5) == 0 ? 2 : 0, 3);
                break;
            default:
                // Just nine names are in use, so many records share one, as the rule on the latest
                // of several needs.
                StoreAt(std::to_string(choose(9)).c_str(), chooseTime());
        }
    };
    const auto changeElsewhere = [&] {
        const std::string which = " WHERE id = " + std::to_string(choosePoint());
        const std::string changes[] = {"DELETE FROM object" + which, "UPDATE technical_point SET status = 1" + which,
                                       "UPDATE technical_point SET status = 0, time = 500" + which};
        Ask(changes[choose(3)]);
    };
    StoreAt("0", clock);
    int packed = 0;
    for (int step = 0; step < steps; ++step) {
        if (choose(40) == 0) {
            BeginBlock();
        }
        if (choose(100) == 0) {
            Reopen();
        }
        // Has to come before Begin: SQLite lets one connection write at a time, and the change
        // would be refused while the job's transaction holds the lock.
        if (choose(20) == 0) {
            changeElsewhere();
        }
        m_pJob->SetProperty("SecurityLevel", "LOW");  // nobody cuts the power here
        ODM::DbTransactionC several;
        if (choose(5) == 0) {
            several.Begin();
            change();
        }
        change();
        if (choose(30) == 0) {  // while nothing else is done, or a message asks
            Pause(100);
            packed += Ask("SELECT count(*) FROM listing WHERE count > 1");
        }
        // After an Abort the list must show neither change of a begun transaction, even if the
        // event loop ran while they were in place.
        choose(2) == 0 ? several.Commit() : several.Abort();
        ASSERT_EQ(GetIds(ReadRows()), ReadEachPoint()) << "after step " << step;
    }
    // Without any packed block seen during the pauses, the comparisons above would say nothing
    // about packing.
    EXPECT_GT(packed, 0);
}

/// Called whenever a statement begins in a connection that was opened meanwhile.
std::function<void()>& OnStatement()
{
    static std::function<void()> call;
    return call;
}

TEST_F(Listing, SeesWhatAnotherProgramChangesWhileABlockIsPacked)
{
    // The plus turns the lambda into a plain function pointer, which the cast for
    // sqlite3_auto_extension needs. As nothing can be captured, the call is reached through
    // OnStatement.
    const auto watch = +[](sqlite3* connection, char**, const sqlite3_api_routines*) {
        const auto tell = [](unsigned, void*, void*, void*) {
            // The call is taken out while it runs, so a statement that begins meanwhile cannot
            // enter it again, and is put back for the next one.
            if (const auto call = std::exchange(OnStatement(), nullptr)) {
                call();
                OnStatement() = call;
            }
            return 0;
        };
        return sqlite3_trace_v2(connection, SQLITE_TRACE_STMT, tell, nullptr);
    };
    StoreAt("A", 10);
    const auto b = StoreAt("B", 20);
    StoreAt("C", 30);
    BeginBlock();
    // Registered just while Reopen makes the job's connection; those that Ask opens later are not
    // watched.
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(watch));
    Reopen();
    sqlite3_reset_auto_extension();
    const std::string change =
        "UPDATE technical_point SET status = 1 - status WHERE id = " + std::to_string(b.GetUniqueId());
    // The first change makes the block out of date, and the second arrives while it may be packed
    // anew. If fewer statements begin than moment asks for, the second does not happen and the
    // lists are still compared.
    for (int moment = 0; moment < 12; ++moment) {
        Ask(change);
        ReadRows();
        int statements = 0;
        OnStatement() = [&] {
            // Counting starts at 0: with moment 2, two statements pass and the change is made as
            // the third begins.
            if (statements++ == moment) {
                Ask(change);
            }
        };
        Pause(50);
        // The call refers to the local statements and must be gone before this round ends.
        OnStatement() = nullptr;
        EXPECT_EQ(GetIds(ReadRows()), ReadEachPoint()) << "changed before statement " << moment;
    }
}

TEST_F(Listing, ReadsThePointsWhereThePackedListIsDamaged)
{
    StoreAt("A", 10);
    StoreAt("B", 20);
    BeginBlock();
    StoreAt("C", 30);
    List();
    WaitForBlocks(1);
    // The row is not restored between the rounds, so each damage falls on what the one before and
    // List left. A and B come from the damaged block, C from outside it.
    for (const char* damage : {"rows = NULL", "rows = x'0000'", "rows = x'ff' || rows", "count = -1", "count = 0"}) {
        Ask(std::string("UPDATE listing SET ") + damage);
        EXPECT_EQ(List(), "ABC") << damage;
    }
}

TEST_F(Listing, NobodyHearsOfPacking)
{
    StoreAt("A", 10);
    BeginBlock();
    StoreAt("B", 20);
    // Taken after the last point was stored, so that packing is all that could still raise it.
    const unsigned revision = m_pJob->GetRevision();
    List();
    WaitForBlocks(1);
    EXPECT_EQ(m_pJob->GetRevision(), revision);
}

}  // namespace
