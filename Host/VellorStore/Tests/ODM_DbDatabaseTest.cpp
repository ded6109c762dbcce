/*
 * Checks what a job promises as a whole: one object while it is open, no mixing with files of a
 * lost, moved or replaced job, a record of changes, a log of limited size, and copies of records
 * from one job to another. The fixture starts each test with the open job "Tunnel west", and
 * Reopen shows what has reached the disk. Several tests change the files behind the job's back and
 * rely on their layout: a folder with the job's name that holds the .job file and its -wal log.
 */
#include "ODM_DbDatabase.h"

#include "ODM_DbCodeInstance.h"
#include "ODM_DbConnection.h"
#include "ODM_DbError.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbJob.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTransaction.h"
#include "ODM_DbTransformationSet.h"
#include "ODM_JobTest.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"

#include <fstream>

namespace {

class Database : public JobTestC {
protected:
    std::uintmax_t GetLogSize() const
    {
        return std::filesystem::file_size(m_folder.GetPath() / "Tunnel west" / "Tunnel west.job-wal");
    }
};

TEST_F(Database, OneObjectForEachOpenJob)
{
    EXPECT_EQ(ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west")), m_pJob);
    // Neither a slash at the end nor other capitals make it another job.
    EXPECT_EQ(ODM::DbDatabaseC::Open(GetFolder() + "/", ODM::DbDatabaseInfoC("TUNNEL WEST")), m_pJob);
    EXPECT_EQ(m_pJob->GetFolder(), GetFolder() + "/");
    EXPECT_EQ(m_pJob->GetJobName(), "Tunnel west");
    EXPECT_TRUE(std::filesystem::is_directory(m_folder.GetPath() / "Tunnel west" / "Scans"));
    EXPECT_THROW(ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west")), ODM::DbErrorC);
    EXPECT_THROW(ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Nothing")), ODM::DbErrorC);
    // A name becomes a folder, so dots and separators of either kind would lead elsewhere.
    for (const char* name : {"", ".", "..", "../Tunnel west", "a/b", "a\\b"}) {
        EXPECT_THROW(ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC(name)), ODM::DbErrorC) << name;
    }
}

TEST_F(Database, NewJobInPlaceOfADeletedOne)
{
    Store("old", MakePosition(1, 1));
    // The list and the second pointer keep the old object alive, so Create can't count on it being
    // gone when the same name comes again.
    const auto list = ODM::DbTechnicalPointExtentC(m_pJob.get()).Query();
    const auto old = m_pJob;
    std::filesystem::remove_all(m_folder.GetPath() / "Tunnel west");
    m_pJob = ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
    EXPECT_NE(m_pJob, old);
    Store("new", MakePosition(1, 1));
    Reopen();
    EXPECT_EQ(CountPoints(), 1);
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(m_pJob.get(), "new").IsNull());
}

TEST_F(Database, NothingIsStoredIntoADeletedFile)
{
    const std::filesystem::path folder = m_folder.GetPath() / "Tunnel west";
    const std::filesystem::path elsewhere = m_folder.GetPath() / "Moved";
    // Gives the code of the error, or 0 if the storing went through. Errors of other types pass on
    // and fail the test.
    const auto getCode = [](const auto& store) {
        try {
            store();
        } catch (const ODM::DbErrorC& error) {
            return error.GetCode();
        }
        return 0;
    };
    const auto storeOne = [this] { Store("one", MakePosition(1, 1)); };
    // A renamed folder leaves the open files usable, so writing alone would succeed, in a place
    // where nobody looks for the job.
    std::filesystem::rename(folder, elsewhere);
    EXPECT_EQ(getCode(storeOne), ODM::DbErrorC::DE_FileGone);
    std::filesystem::rename(elsewhere, folder);
    EXPECT_EQ(getCode(storeOne), 0) << "it is back";
    // Here the folder vanishes after the storing and before the commit, so the commit itself has
    // to look for the file.
    EXPECT_EQ(getCode([&] {
                  ODM::DbTransactionC transaction;
                  transaction.Begin();
                  Store("two", MakePosition(1, 1));
                  std::filesystem::remove_all(folder);
                  transaction.Commit();
              }),
              ODM::DbErrorC::DE_FileGone);
    // Only the point stored after the folder came back counts. The job object can still read it
    // though its files are removed.
    EXPECT_EQ(CountPoints(), 1);
}

TEST_F(Database, LogOfALostJobDoesNotReachTheNextOne)
{
    const std::filesystem::path file = m_folder.GetPath() / "Tunnel west" / "Tunnel west.job";
    const std::filesystem::path log = file.string() + "-wal";
    Store("old", MakePosition(1, 1));
    // Copied while the job is open, so that the copy is not merely what closing leaves of the log.
    std::filesystem::copy(log, m_folder.GetPath() / "log");
    m_pJob.reset();
    std::filesystem::remove(file);
    // Now the job file is gone and its log remains. A new file of that name must not take the log
    // as its own.
    std::filesystem::rename(m_folder.GetPath() / "log", log);
    m_pJob = ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
    EXPECT_EQ(CountPoints(), 0);
}

TEST_F(Database, LogOfAClosedJobDoesNotReachACopyInItsPlace)
{
    const std::filesystem::path file = m_folder.GetPath() / "Tunnel west" / "Tunnel west.job";
    const std::filesystem::path copy = m_folder.GetPath() / "copy";
    Store("old", MakePosition(1, 1));
    m_pJob.reset();
    // The job is closed, so the file holds the point without help from the log.
    std::filesystem::copy(file, copy);
    m_pJob = ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
    const unsigned size = m_pJob->GetJob()->GetSize();
    // These hundred points are in the file that is replaced below, and a log left from it could
    // bring them, or parts of them, into the copy.
    for (int i = 0; i < 100; ++i) {
        Store(StringC(std::to_string(i)), MakePosition(i, i));
    }
    m_pJob.reset();

    std::filesystem::rename(copy, file);
    m_pJob = ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
    EXPECT_EQ(CountPoints(), 1);
    EXPECT_EQ(m_pJob->GetJob()->GetSize(), size);
}

TEST_F(Database, ListsJobsWithoutOpeningThem)
{
    const auto road = ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Road", ODM::DbJobC::SK_Road));
    ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Bridge", ODM::DbJobC::SK_Tunnel));
    // A folder without a job file and one whose file is no database: neither shows in the list,
    // and the second can't be opened either.
    std::filesystem::create_directories(m_folder.GetPath() / "Export");
    std::filesystem::create_directories(m_folder.GetPath() / "Broken");
    std::ofstream(m_folder.GetPath() / "Broken" / "Broken.job") << "no job";

    ODM::DbConnectionC connection;
    EXPECT_TRUE(connection.SelectStorage("Vornal_GeoDB4"));
    EXPECT_FALSE(connection.SelectStorage("other"));
    ASSERT_TRUE(connection.Open(GetFolder()));
    std::string jobs;
    for (const ODM::DbDatabaseInfoC& info : connection.GetDatabases()) {
        jobs += info.GetJobName().ToUtf8() + std::to_string(info.GetKind()) + " ";
    }
    EXPECT_EQ(jobs, "Bridge3 Road1 Tunnel west0 ");
    EXPECT_FALSE(connection.Open(GetFolder() + "/missing"));
    EXPECT_THROW(ODM::DbDatabaseC::Open(GetFolder(), ODM::DbDatabaseInfoC("Broken")), ODM::DbErrorC);
}

TEST_F(Database, JobRecord)
{
    auto job = m_pJob->GetJob();
    EXPECT_EQ(job->GetName(), "Tunnel west");
    EXPECT_EQ(job->GetSubKind(), ODM::DbJobC::SK_Survey);
    EXPECT_EQ(job->GetLeapSeconds(), 18);
    EXPECT_EQ(job->GetValidity(), 2U);
    EXPECT_TRUE(job->GetCodelistName().IsEmpty());
    EXPECT_TRUE(job->GetPointFilter().IsEmpty());
    EXPECT_TRUE(job->GetCoordinateSystem().IsNull());
    double extent[4] = {};
    EXPECT_FALSE(job->GetExtent(extent[0], extent[1], extent[2], extent[3]));

    job->SetCreator("Anna Müller");
    job->SetTimeZone(-3.5);
    ODM::DbCodeDescriptorC::Create(m_pJob.get(), "Tree", ODM::DbCodeGroupC());
    // Fractions of powers of two survive exactly, so the extent can be compared with ==. Smallest
    // and largest come from different points: the north from C and B, the east from A and C. A
    // float would step by 0.5 at 5'200'000 and lose them.
    Store("A", MakePosition(5'200'000.125, 600'000.5));
    Store("B", MakePosition(5'200'000.25, 600'000.75));
    Store("C", MakePosition(5'200'000.0625, 600'000.875));
    const unsigned revision = m_pJob->GetRevision();
    Reopen();
    job = m_pJob->GetJob();
    EXPECT_EQ(job->GetCreator(), "Anna Müller");
    EXPECT_EQ(job->GetTimeZone(), -3.5);
    EXPECT_EQ(job->GetValidity(), 3U);
    EXPECT_EQ(job->GetCodelistName(), "Tunnel west");
    EXPECT_GT(job->GetSize(), 10'000U);
    EXPECT_NEAR(job->GetModificationTime(), job->GetCreationTime(), 1.0 / 24.0);
    ASSERT_TRUE(job->GetExtent(extent[0], extent[1], extent[2], extent[3]));
    EXPECT_EQ(extent[0], 5'200'000.0625);
    EXPECT_EQ(extent[1], 600'000.5);
    EXPECT_EQ(extent[2], 5'200'000.25);
    EXPECT_EQ(extent[3], 600'000.875);
    EXPECT_GT(revision, 0U);
}

TEST_F(Database, TellsWhichRecordsHaveChanged)
{
    const auto kept = Store("1", MakePosition(10, 20));
    const auto deleted = Store("2", MakePosition(30, 40));
    unsigned revision = m_pJob->GetRevision();
    const auto getChanges = [&] {
        std::map<unsigned, int> kinds;
        // The exchange asks from the last revision on and remembers the present one, so each call
        // tells just what came since the call before. value() throws if the job can't tell.
        const auto changes = m_pJob->GetChanges(std::exchange(revision, m_pJob->GetRevision()));
        for (const auto& change : changes.value()) {
            kinds[change.m_uId] = change.m_iKind;
        }
        return kinds;
    };
    using KindsT = std::map<unsigned, int>;
    EXPECT_EQ(getChanges(), KindsT());
    kept->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    EXPECT_EQ(getChanges(), (KindsT{{kept->GetUniqueId(), ODM::DK_TechnicalPoint}}));
    // Read beforehand, while the record is still there to be asked. The point goes with its only
    // record, and both are listed with kind 0.
    const unsigned pointId = deleted->GetAbstractPoint()->GetUniqueId();
    deleted->Delete();
    EXPECT_EQ(getChanges(), (KindsT{{deleted->GetUniqueId(), 0}, {pointId, 0}}));

    // Whoever has read what was undone has to read all again.
    ODM::DbTransactionC transaction;
    transaction.Begin();
    Store("3", MakePosition(50, 60));
    revision = m_pJob->GetRevision();
    transaction.Abort();
    EXPECT_EQ(m_pJob->GetChanges(revision), std::nullopt);

    revision = m_pJob->GetRevision();
    transaction.Begin();
    // All on one record: what is too many doesn't depend on how many records differ.
    for (int i = 0; i < 2000; ++i) {
        kept->SetTimeStamp(i);
    }
    transaction.Commit();
    EXPECT_EQ(m_pJob->GetChanges(revision), std::nullopt) << "too many are not kept";

    revision = m_pJob->GetRevision();
    Reopen();
    // A number from an earlier opening must not be mistaken for a present one.
    EXPECT_NE(m_pJob->GetRevision(), revision);
    EXPECT_EQ(m_pJob->GetChanges(revision), std::nullopt);
}

TEST_F(Database, RevisionRisesWithEveryChange)
{
    unsigned before = m_pJob->GetRevision();
    // Compares with the number of the last call and keeps the new one for the next.
    const auto changed = [&] { return std::exchange(before, m_pJob->GetRevision()) != m_pJob->GetRevision(); };
    const auto point = Store("A", MakePosition(1, 1));
    EXPECT_TRUE(changed());
    point->GetPosition();
    CountPoints();
    EXPECT_FALSE(changed());
    {
        ODM::DbTransactionC transaction;
        transaction.Begin();
        point->SetStatus(1, 0);
        EXPECT_TRUE(changed());
    }
    // The block ended without Commit, and undoing is a change as well for whoever read the status
    // meanwhile.
    EXPECT_TRUE(changed());
    m_pJob->NotifyChanged();
    EXPECT_TRUE(changed());
}

TEST_F(Database, LogDoesNotGrowWhileAListIsOpen)
{
    for (int i = 0; i < 3; ++i) {
        Store("P", MakePosition(i, i));
    }
    // SQLite can't start its log anew while a reader holds an old state, so an open list must not
    // be such a reader. The 500 comments of 20,000 characters make 10 MB, more than the limit
    // below.
    auto list = ODM::DbTechnicalPointExtentC(m_pJob.get()).Query();
    EXPECT_FALSE(list.IsAtEnd());
    const std::string large(20'000, 'x');
    for (int i = 0; i < 500; ++i) {
        m_pJob->GetJob()->SetComment(StringC(large + std::to_string(i)));
    }
    EXPECT_LT(GetLogSize(), 6'000'000U);
    list.Last();
    EXPECT_EQ(list.GetIndex(), 2);
}

TEST_F(Database, AClosedJobGivesBackTheRoomOfALargeStep)
{
    // A single step goes to the log as a whole, hence more than 20 MB. Closing and opening has to
    // shorten the file, not just use it again from the start.
    m_pJob->GetJob()->SetComment(StringC(std::string(20'000'000, 'x')));
    EXPECT_GT(GetLogSize(), 20'000'000U);
    Reopen();
    EXPECT_LT(GetLogSize(), 6'000'000U);
}

TEST_F(Database, CopiesARecordWithAllThatBelongsToIt)
{
    const auto source = ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Source"));
    const auto run = ODM::DbApplicationC::Create(source.get(), "Run", 2, 15030);
    // The station lies apart from the points, at 9, 9, so that the extent of the target can show
    // below that it came along.
    const auto station = Store("ST", MakePosition(9, 9), source.get());
    run->SetSetup(ODM::DbOPTInstrumentSetupC::Create(station, SDI::OPTSetupDataC(),
                                                     ODM::DbInstrumentC::Create(source.get(), "TS 16")));
    const auto group = ODM::DbCodeGroupC::Create(source.get(), "Plants");
    const auto code = ODM::DbCodeDescriptorC::Create(source.get(), "Tree", group);
    const auto height = ODM::DbCodeAttributeDescriptorC::Create(code, "Height", API::VT_Real);
    const auto kind = ODM::DbCodeAttributeDescriptorC::Create(code, "Kind", API::VT_WString);
    // The target has this code already, with one of its attributes and with other numbers.
    const auto existing = ODM::DbCodeDescriptorC::Create(m_pJob.get(), "Tree", ODM::DbCodeGroupC());
    ODM::DbCodeAttributeDescriptorC::Create(existing, "Kind", API::VT_WString);

    // The second round finds the run, the station and the code in the target from the first one,
    // and the code must still be there only once.
    for (const char* name : {"A", "B"}) {
        const auto point = Store(name, MakePosition(1, 2), source.get());
        point->SetApplication(run);
        ODM::DbOPTMeasurementC::Create(point, SDI::OPTMeasDataC())->SetSetup(run->GetSetup());
        const auto instance = ODM::DbCodeInstanceC::Create(code, point);
        instance->CreateAttributeInstance(height, 12.5);
        instance->CreateAttributeInstance(kind, L"oak");
        ODM::DbTransactionC transaction;
        transaction.Begin();
        const ODM::DbTechnicalPointRefC copy(m_pJob.get(), m_pJob->Copy(point));
        // A second call in the same transaction gives the same copy, not another.
        EXPECT_EQ(m_pJob->Copy(point), copy.GetUniqueId());
        transaction.Commit();

        EXPECT_EQ(copy->GetName(), name);
        EXPECT_TRUE(copy->GetPosition() == MakePosition(1, 2));
        EXPECT_EQ(copy->GetApplication()->GetApplType(), 15030);
        EXPECT_EQ(copy->GetMeasurement()->GetStationPoint()->GetName(), "ST");
        EXPECT_EQ(copy->GetMeasurement()->GetSetup()->GetInstrument()->GetName(), "TS 16");
        const auto copiedCode = copy->GetCodeInstances().Query().Get();
        // The code is matched by its name, though its group differs. The target keeps its own
        // "Tree", and both values arrive although that one had only "Kind".
        EXPECT_EQ(copiedCode->GetCode(), existing);
        ASSERT_EQ(copiedCode->GetAttributeInstances().size(), 2U);
        for (const auto& attribute : copiedCode->GetAttributeInstances()) {
            const bool isKind = attribute->GetDescriptor().GetName() == "Kind";
            EXPECT_STREQ(attribute->GetValue().GetStringVal(), isKind ? "oak" : "12.5");
        }
    }
    EXPECT_EQ(ODM::DbCodeDescriptorExtentC(m_pJob.get()).Count(), 1);
    double extent[4];
    ASSERT_TRUE(m_pJob->GetJob()->GetExtent(extent[0], extent[1], extent[2], extent[3]));
    // The points lie at east 2; the 9 is that of the station, which was copied with the
    // measurement.
    EXPECT_EQ(extent[3], 9.0);

    // A point keeps the values of a code that was deleted since, and numbers can be keys of an application's own.
    const auto late = Store("C", MakePosition(3, 4), source.get());
    const auto instance = ODM::DbCodeInstanceC::Create(code, late);
    instance->CreateAttributeInstance(height, 12.5);
    instance->CreateAttributeInstance(kind, L"oak");
    code->Delete();
    const auto result = ODM::DbPointResultC::Create(source.get(), "Target", run, late);
    result->GetGenericResult()->SetField("1", 1.5);
    result->GetGenericResult()->SetField("2", 2.5);
    // Only the result is handed over, and its point has to follow.
    const auto copy = ODM::DbPointResultExtentC(m_pJob.get()).Find(m_pJob->Copy(result));
    EXPECT_TRUE(copy->GetTechnicalPoint()->GetPosition() == MakePosition(3, 4));
    ODM::DbVariantC value;
    EXPECT_TRUE(copy->GetGenericResult()->GetField("2", value));
    EXPECT_EQ(value.GetDoubleVal(), 2.5);
}

TEST_F(Database, ACopiedPointComesWithoutTheSetsThatWatchIt)
{
    const auto source = ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Source"));
    const auto station = ODM::DbApplicationC::Create(source.get(), "Station", 2, 10073);
    const auto set = ODM::DbApplicationC::Create(source.get(), "Set", 2, 15030);
    const auto point = Store("A", MakePosition(1, 2), source.get());
    // The point was stored for "Station", while "Set" merely has a result with it. The copy takes
    // the first along with its result, so of two applications and two results one each arrives.
    point->SetApplication(station);
    ODM::DbPointResultC::Create(source.get(), "Target 1", station, point);
    ODM::DbPointResultC::Create(source.get(), "Position", set, point);

    const ODM::DbTechnicalPointRefC copy(m_pJob.get(), m_pJob->Copy(point));
    ASSERT_EQ(copy->GetPointResults().Count(), 1);
    EXPECT_STREQ(copy->GetPointResults().Query().Get()->GetRoleName(), "Target 1");
    EXPECT_EQ(ODM::DbApplicationExtentC(m_pJob.get()).Count(), 1);
}

}  // namespace
