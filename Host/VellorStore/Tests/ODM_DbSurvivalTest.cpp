/*
 * Puts jobs through what can happen to them outside one healthy process: a writer killed at a
 * random moment, two processes storing in turn, a folder mounted read-only, and damaged files. One
 * helper stores a point whose values all derive from its number, and another recomputes them to
 * tell whether it is whole. Tests that fork close the job first and let each process open its own,
 * because an SQLite connection must not be carried across a fork. Pipes and waitpid fix the order
 * between the processes.
 */
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "ODM_DbApplication.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTransaction.h"
#include "ODM_JobTest.h"
#include "ODM_ManyPoints.h"
#include "OS_EventLoop.h"
#include "SDI_OPTMeasData.h"
#include "TST_Damage.h"

#include <sched.h>
#include <signal.h>
#include <sys/mount.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>

#include <sqlite3.h>

namespace {

// IsComplete reads the last field by the literal name "_Value4" and the factor 4, so both have to
// change along with this.
constexpr int FIELDS = 5;

StringC GetId(int number)
{
    return StringC("P" + std::to_string(number));
}

/// What is stored while someone measures: all of it is one step.
void StoreMeasuredPoint(ODM::DbDatabaseC* job, int number, const SDI::PositionC& position)
{
    // Begin comes before the first Create and Commit after the last field, so a kill in between
    // must leave neither a point without its measurement nor a result with too few fields.
    ODM::DbTransactionC transaction;
    transaction.Begin();
    const auto pointId = ODM::DbAbstractPointC::Create(job, GetId(number));
    // The application is looked up, not created, so callers have to store "Survey" beforehand.
    const auto application = ODM::DbApplicationC::Find(job, "Survey");
    const auto point = ODM::DbTechnicalPointC::Create(job, pointId, position, application);

    SDI::OPTMeasDataC measurement;
    measurement.SetHz(number);
    ODM::DbOPTMeasurementC::Create(point, measurement);

    const auto code = ODM::DbCodeDescriptorC::FindOrCreate(job, "Tree", ODM::DbCodeDescriptorC::CK_Point, false);
    ODM::DbCodeInstanceC::Create(code, point);

    const auto result = ODM::DbPointResultC::Create(job, "Check", application, point);
    for (int i = 0; i < FIELDS; ++i) {
        // Point 7 gets the values 7.0, 7.1 and so on up to 7.4.
        result->GetGenericResult()->SetField(("_Value" + std::to_string(i)).c_str(), number + 0.1 * i);
    }
    transaction.Commit();
}

// The expected doubles are computed by the same arithmetic as in StoreMeasuredPoint, which is why
// they can be compared without a tolerance.
bool IsComplete(ODM::DbDatabaseC* job, int number)
{
    const auto point = ODM::DbTechnicalPointC::Find(job, GetId(number));
    const auto result = point->GetPointResults().Query().Get();
    ODM::DbVariantC last;
    return !point.IsNull() && point->GetPosition().GetNorthing() == number &&
           point->GetMeasurement()->GetMeasData().GetHz() == number &&
           point->GetCodeInstances().Query().Get()->GetCode().GetName() == "Tree" &&
           result->GetGenericResult()->GetFieldCount() == FIELDS &&
           result->GetGenericResult()->GetField("_Value4", last) && last.GetDoubleVal() == number + 0.1 * 4;
}

class Survival : public JobTestC {
protected:
    /// Runs in a process of its own until it is killed. Each number that it has written was stored before.
    [[noreturn]] void StoreForever(int first, int report)
    {
        m_pJob = ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
        for (int number = first;; ++number) {
            StoreMeasuredPoint(m_pJob.get(), number, MakePosition(number, number));
            // The number is sent after the transaction has committed, so whatever arrives in the
            // pipe was stored. The reverse does not hold. _exit leaves without running the test
            // framework's cleanup in the child.
            if (write(report, &number, sizeof number) != sizeof number) {
                _exit(1);
            }
        }
    }
};

// The long form: VELLOR_KILLS=200 VellorStoreTests --gtest_filter=Survival.*
TEST_F(Survival, KilledAtAnyMomentNothingReportedIsLost)
{
    const char* wanted = std::getenv("VELLOR_KILLS");
    const int kills = wanted != nullptr ? std::atoi(wanted) : 20;
    // The fixed seed repeats the same waits in each run, though what the writer is doing at those
    // moments still varies.
    std::mt19937 random(4711);
    std::uniform_int_distribution<useconds_t> wait(0, 60'000);

    ODM::DbApplicationC::Create(m_pJob.get(), "Survey", 2, 10001);
    // Closed before the first fork and again at the end of each round, so no child inherits an
    // open connection.
    m_pJob.reset();
    int stored = 0;
    // The loop variable hides the function kill, hence the :: in the call further down.
    for (int kill = 0; kill < kills; ++kill) {
        SCOPED_TRACE(kill);
        int report[2];
        ASSERT_EQ(pipe(report), 0);
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) {
            close(report[0]);
            StoreForever(stored, report[1]);
        }
        // Without this the parent would hold a write end itself, and its reading loop would never
        // see the end of the pipe.
        close(report[1]);
        const int before = stored;
        // Every other time one is stored first, however slow the disk is; else the opening is hit as well.
        if (int number = 0; kill % 2 == 1 && read(report[0], &number, sizeof number) == sizeof number) {
            // Numbers start at 0, so a report of 7 means eight points are stored.
            stored = number + 1;
        }
        usleep(wait(random));
        ::kill(child, SIGKILL);
        int status = 0;
        // Once the child is gone, its write end is closed too. The pipe keeps what was written
        // before, so the loop below drains it and then ends instead of blocking.
        waitpid(child, &status, 0);
        // A child that left by itself, for instance after a failed write, does not count as
        // killed.
        EXPECT_TRUE(WIFSIGNALED(status));

        for (int number = 0; read(report[0], &number, sizeof number) == sizeof number;) {
            stored = number + 1;
        }
        close(report[0]);

        m_pJob = ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
        // The last one may have been stored without time to say so.
        const int points = CountPoints();
        // If 7 was the last report, stored is 8 and the job may hold 8 or 9 points: the kill can
        // fall between commit and report.
        EXPECT_TRUE(points == stored || points == stored + 1) << points << " of " << stored;
        // The count serves as the next free number, which works because numbers run from 0 without
        // gaps. Keeping the reported count could make the next child store a point twice.
        stored = points;
        for (int number = before; number < stored; ++number) {
            EXPECT_TRUE(IsComplete(m_pJob.get(), number)) << number;
        }
        m_pJob.reset();
    }
    m_pJob = ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
    // Each round checked its own points; this pass looks at the early ones again after all the
    // later kills.
    for (int number = 0; number < stored; ++number) {
        ASSERT_TRUE(IsComplete(m_pJob.get(), number)) << number;
    }
    RecordProperty("points", stored);
    // Rounds with an odd index wait for one report before the kill, so 20 rounds guarantee at
    // least 10 points.
    EXPECT_GE(stored, kills / 2);
}

TEST_F(Survival, TwoProgramsStoreIntoOneJob)
{
    m_pJob.reset();
    // The child waits on this pipe, so it opens the job after "Ours" has been stored.
    int start[2];
    ASSERT_EQ(pipe(start), 0);
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    const auto open = [this] { m_pJob = ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west")); };
    char byte = 0;
    if (child == 0) {
        if (read(start[0], &byte, 1) == 1) {
            open();
            Store("Theirs", MakePosition(2, 2));
        }
        _exit(0);
    }
    open();
    Store("Ours", MakePosition(1, 1));
    ASSERT_EQ(write(start[1], &byte, 1), 1);
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0);
    close(start[0]);
    close(start[1]);
    // This connection was open before the other process wrote, and must now store on top of
    // changes it did not make itself.
    const auto next = Store("Next", MakePosition(3, 3));
    EXPECT_EQ(next->GetName(), "Next");
    auto last = ODM::DbTechnicalPointExtentC(m_pJob.get()).Query();
    last.Last();
    // Indexes start at 0: "Ours", "Theirs" and "Next" end at 2.
    EXPECT_EQ(last.GetIndex(), 2);
    EXPECT_EQ(last.Get(), next);
}

TEST_F(Survival, WhatIsStillReadKeepsNobodyFromStoringAfterAnotherProgram)
{
    for (int i = 0; i < 10; ++i) {
        Store(GetId(i), MakePosition(i, i));
    }
    m_pJob.reset();
    int start[2];
    ASSERT_EQ(pipe(start), 0);
    const pid_t child = fork();
    ASSERT_GE(child, 0);
    const auto open = [this] { m_pJob = ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west")); };
    char byte = 0;
    if (child == 0) {
        if (read(start[0], &byte, 1) == 1) {
            open();
            Store("Theirs", MakePosition(2, 2));
        }
        _exit(0);
    }
    open();
    // Posted after the fork, so the child has no such handler. The captures by reference hold
    // because ProcessPending runs it below, while the locals still exist and the pipe is open.
    OS::EventLoopC::Get().Post([&] {  // handlers of events keep the job open for reading
        // The list stays in the middle of its rows while the child commits and this process
        // stores. In SQLite's WAL mode a read snapshot older than another connection's commit
        // cannot be turned into a write, so an open list must not hold on to one.
        auto list = ODM::DbTechnicalPointExtentC(m_pJob.get()).Query();
        list.Next();
        ASSERT_EQ(write(start[1], &byte, 1), 1);
        int status = 0;
        waitpid(child, &status, 0);
        EXPECT_EQ(status, 0);

        ODM::DbTransactionC transaction;
        transaction.Begin();
        Store("Ours", MakePosition(1, 1));
        transaction.Commit();
        // Ten points from the start, one from the child and one from here.
        EXPECT_EQ(CountPoints(), 12);
    });
    OS::EventLoopC::Get().ProcessPending();
    close(start[0]);
    close(start[1]);
}

TEST_F(Survival, AJobOnALockedCardCanBeRead)
{
    // Exit codes of the child. Read has to stay 0, because the raw wait status is compared with
    // it, and that is 0 just for a normal exit with code 0.
    enum { Read, Failed, NoCard };
    ODM::DbApplicationC::Create(m_pJob.get(), "Survey", 2, 10001);
    StoreMeasuredPoint(m_pJob.get(), 1, MakePosition(1, 1));
    const std::string file = m_pJob->GetPath().ToUtf8();
    const std::string card = GetFolder().ToUtf8();
    m_pJob.reset();
    // Both rounds work on the same file, so the one that drops the listing table and its triggers
    // has to come last.
    for (const char* change : {"", "DROP TRIGGER listing_update; DROP TRIGGER listing_delete; DROP TABLE listing"}) {
        SCOPED_TRACE(std::string("from a program before: ") + change);
        sqlite3* job = nullptr;
        sqlite3_open(file.c_str(), &job);
        EXPECT_EQ(sqlite3_exec(job, change, nullptr, nullptr, nullptr), SQLITE_OK);
        sqlite3_close(job);
        if (*change != '\0') {
            // Written after sqlite3_close, since closing the last connection normally removes the
            // log file.
            std::ofstream(file + "-wal") << std::string(32, '\0');  // which emptied the log of a closed job
        }
        const pid_t child = fork();
        if (child == 0) {
            // The order counts: a mount namespace of its own, then private propagation so that
            // nothing spreads to the parent, then the folder bound onto itself, because only a
            // mount point can be remounted read-only. It all disappears with the child.
            if (unshare(CLONE_NEWNS) != 0 || mount(nullptr, "/", nullptr, MS_REC | MS_PRIVATE, nullptr) != 0 ||
                mount(card.c_str(), card.c_str(), nullptr, MS_BIND, nullptr) != 0 ||
                mount(nullptr, card.c_str(), nullptr, MS_REMOUNT | MS_BIND | MS_RDONLY, nullptr) != 0) {
                _exit(NoCard);
            }
            try {
                const auto job = ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
                ODM::DbTechnicalPointFilterListC filters;
                filters.Add(std::make_unique<ODM::DbTechPointStatusFilterC>(0, ODM::DbTechnicalPointC::TS_LogDeleted));
                filters.Add(std::make_unique<ODM::DbTechPointClassFilterC>(254));
                const auto rows = ODM::ReadPointRows(job.get(), filters, {0, ODM::DbSortCriterionC::SC_Time});
                // Leaves with _exit even on success, so that the child never returns into the test
                // framework.
                _exit(IsComplete(job.get(), 1) && rows.GetCount() == 1 ? Read : Failed);
            } catch (const ODM::DbErrorC&) {
                _exit(Failed);
            }
        }
        int status = -1;
        ASSERT_EQ(waitpid(child, &status, 0), child);
        if (WEXITSTATUS(status) == NoCard) {
            GTEST_SKIP() << "only root can lock one";
        }
        EXPECT_EQ(status, Read);
    }
}

/// For as long as one likes: SECONDS=600 VellorStoreTests --gtest_also_run_disabled_tests --gtest_filter='*Damaged*'
TEST_F(Survival, DISABLED_DamagedJobs)
{
    ODM::DbApplicationC::Create(m_pJob.get(), "Survey", 2, 10001);
    for (int number = 0; number < 20; ++number) {
        StoreMeasuredPoint(m_pJob.get(), number, MakePosition(number, number));
    }
    const GMP::RefCountPtrC<GMP::Polyline3DC> line(new GMP::Polyline3DC);
    line->AddSegment(GMP::LineC({0, 0, 100}, {10, 0, 100}));
    ODM::DbFeatureC::Create(m_pJob.get(), "Kerb", line);
    const std::string path = m_pJob->GetPath().ToUtf8();
    // Closing the last connection moves the log into the main file, so the bytes read next contain
    // everything stored above.
    m_pJob.reset();

    std::ifstream job(path, std::ios::binary);
    TST::ReadDamagedCopies({std::istreambuf_iterator<char>(job), {}}, path, [this, &path] {
        // A DbErrorC is an accepted answer to damage and ends just the step it came from. Any
        // other exception passes through.
        const auto attempt = [](const auto& read) {
            try {
                read();
            } catch (const ODM::DbErrorC&) {
                return;
            }
        };
        attempt([&] {
            // The handle is released at the end of this lambda, before the log files of the copy
            // are removed.
            const auto damaged = ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
            for (int number = 0; number < 20; ++number) {
                // Each point has its own attempt, so one that cannot be read does not keep the
                // others from being tried. The result is ignored, because damaged data may also
                // read as different values.
                attempt([&] { IsComplete(damaged.get(), number); });
            }
            attempt([&] { ODM::DbFeatureC::Find(damaged.get(), "Kerb")->GetGeometry(); });
            StoreMeasuredPoint(damaged.get(), 20, MakePosition(20, 20));
        });
        // What the next copy must not take for its own changes.
        std::filesystem::remove(path + "-wal");
        std::filesystem::remove(path + "-shm");
    });
}

}  // namespace
