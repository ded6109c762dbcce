/*
 * Checks which job is in force for measuring, data, control data and terrain, and what happens to
 * those who hold a job when it is exchanged. Most tests use the fixture's job "Site" and activate
 * others beside it. The last part checks that the active job outlasts a killed program; for this
 * the test program starts itself twice as a child process, with both runs working in the same
 * folder.
 */
#include "ABL_AppSystemInfo.h"

#include "ABL_JobHelper.h"
#include "ABL_JobHelperRef.h"
#include "ABL_RunningApplications.h"
#include "CVT_CoordinateSystem.h"
#include "GMP_TerrainModel.h"
#include "OBS_Observer.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_DbSelectedLayerAccessor.h"
#include "ODM_DbTransformationSet.h"
#include "TST_Job.h"

#include <sys/wait.h>
#include <unistd.h>

using ABL::AppSystemInfoC;

class ActiveJobs : public TST::JobTestC {};

TEST_F(ActiveJobs, AnExchangedJobStaysUsableForWhoHoldsIt)
{
    ABL::JobHelperC screen;
    ODM::DbDatabaseC* former = screen.Open(ABL::JobHelperC::JUT_MeasJob);
    const ABL::JobHelperRefC map = screen.GetRef();
    // A weak pointer watches the open database without keeping it open, so it expires when the
    // last real holder lets go.
    const std::weak_ptr<ODM::DbDatabaseC> isOpen = ODM::DbDatabaseC::Open(GetJobsFolder(), former->GetInfo());
    MakeJob("Next");

    ASSERT_TRUE(Activate("Next", AppSystemInfoC::JM_MeasJob));
    EXPECT_EQ(GetJob()->GetJobName(), "Next");
    EXPECT_EQ(screen.GetDatabase(), former);
    // The helper opened it as the measurement job, but that is now "Next"; the job it still holds
    // is reported as a data job.
    EXPECT_EQ(screen.GetJobUse(), ABL::JobHelperC::JUT_DataJob);
    // Goes into the former job, and the map, which shares it, sees the point while the new job
    // does not.
    StorePoint("7", screen.GetDatabase());
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(map.GetDatabase(), "7").IsNull());
    EXPECT_TRUE(ODM::DbTechnicalPointC::Find(GetJob(), "7").IsNull());

    screen.Close();
    EXPECT_FALSE(isOpen.expired()) << "the map still shows it";
    const_cast<ABL::JobHelperRefC&>(map).Reset();
    EXPECT_TRUE(isOpen.expired());
    EXPECT_NE(GetJob(), nullptr);
}

TEST_F(ActiveJobs, AJobWhoseCardIsOutIsThereForEverybodyButTakesNothing)
{
    const std::filesystem::path folder = std::filesystem::path(GetJob()->GetPath().ToUtf8()).parent_path();
    // A sibling of the job's folder, so a plain rename takes the job away and brings it back.
    const std::filesystem::path elsewhere = folder.string() + " out";
    std::filesystem::rename(folder, elsewhere);
    ABL::JobHelperC screen;
    EXPECT_EQ(screen.Open(ABL::JobHelperC::JUT_MeasJob), GetJob());
    // Opening succeeds because the job is already open; the missing files show when something is
    // stored.
    EXPECT_THROW(StorePoint("7"), ODM::DbErrorC);
    std::filesystem::rename(elsewhere, folder);
    // The same open database works again once its folder is back, without being reopened.
    StorePoint("7");
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(screen.GetDatabase(), "7").IsNull());
}

TEST_F(ActiveJobs, RefusesWhatDoesNotOpenAndWhatOthersUse)
{
    ODM::DbDatabaseC* present = GetJob();
    EXPECT_FALSE(Activate("No such job", AppSystemInfoC::JM_MeasJob));
    EXPECT_EQ(GetJob(), present);

    MakeJob("Next");
    // While these two run, another job is refused, yet activating the present one again succeeds
    // since nothing changes for them.
    ABL::RunningApplicationsC::Get().Add(15998);
    ABL::RunningApplicationsC::Get().Add(15999);
    EXPECT_FALSE(Activate("Next", AppSystemInfoC::JM_MeasJob));
    EXPECT_TRUE(Activate("Site", AppSystemInfoC::JM_MeasJob)) << "the same one again is fine";
    // The list of running applications is shared by the whole process, so entries left here would
    // block job changes in later tests.
    ABL::RunningApplicationsC::Get().Remove(15999);
    ABL::RunningApplicationsC::Get().Remove(15998);
    EXPECT_EQ(GetJob(), present);
    EXPECT_EQ(AppSystemInfoC::Instance()->GetJobName(AppSystemInfoC::JM_MeasJob), "Site");
}

TEST_F(ActiveJobs, OneJobServesTwoModesAndTheMeasurementJobStandsInForADataJob)
{
    ABL::JobHelperC job;
    // The measurement job stands in as long as no data job is active, so this can be checked in
    // that state alone.
    if (!AppSystemInfoC::Instance()->IsJobAvailable(AppSystemInfoC::JM_DataJob)) {
        EXPECT_EQ(job.Open(ABL::JobHelperC::JUT_DataJob), GetJob());
    }
    int told = -1;
    // Keeps the mode of the latest job change; any other notification sets it back to -1.
    OBS::ObserverC observer(
        [&told](int code, int mode) { told = code == ABL::AppSystemInfoC::EV_JobChanged ? mode : -1; });
    observer.Attach(AppSystemInfoC::Instance()->GetSubject());
    ASSERT_TRUE(Activate("Site", AppSystemInfoC::JM_DataJob));
    EXPECT_EQ(told, AppSystemInfoC::JM_DataJob);
    // Both modes give the same database object, not a second one opened on the same files.
    EXPECT_EQ(GetJob(AppSystemInfoC::JM_DataJob), GetJob());
    EXPECT_EQ(AppSystemInfoC::Instance()->GetControlDataJobs(), std::vector{GetJob()});

    MakeJob("Design");
    ASSERT_TRUE(Activate("Design", AppSystemInfoC::JM_DataJob));
    EXPECT_EQ(job.Open(ABL::JobHelperC::JUT_DataJob)->GetJobName(), "Design");
    EXPECT_EQ(GetJob(AppSystemInfoC::JM_None), nullptr);
}

TEST_F(ActiveJobs, SeveralJobsServeAsControlData)
{
    AppSystemInfoC* info = AppSystemInfoC::Instance();
    MakeJob("West");
    MakeJob("East");
    // The unknown name in the middle is skipped and the others keep their order, so three entries
    // give two jobs.
    info->SetControlDataSet({{"West", AppSystemInfoC::eInternalMemory},
                             {"No such job", AppSystemInfoC::eInternalMemory},
                             {"East", AppSystemInfoC::eInternalMemory}});
    EXPECT_TRUE(info->IsControlDataSetUsed());
    const std::vector<ODM::DbDatabaseC*>& jobs = info->GetControlDataJobs();
    ASSERT_EQ(jobs.size(), 2u);
    EXPECT_EQ(jobs[0]->GetJobName(), "West");
    EXPECT_EQ(jobs[1]->GetJobName(), "East");
    // An empty set ends the use of control data sets.
    info->SetControlDataSet({});
    EXPECT_FALSE(info->IsControlDataSetUsed());
}

TEST_F(ActiveJobs, TheTerrainModelInUse)
{
    AppSystemInfoC* info = AppSystemInfoC::Instance();
    ODM::DbDatabaseC* job = nullptr;
    unsigned id = 0;
    EXPECT_FALSE(info->GetActiveDtm(job, id));
    ASSERT_TRUE(Activate("Site", AppSystemInfoC::JM_DtmJob));
    EXPECT_FALSE(info->GetActiveDtm(job, id)) << "a job without terrain";

    const auto makeModel = [](const char* name) {
        return ODM::DbFeatureC::Create(GetJob(), name, new GMP::TerrainModelC);
    };
    const auto first = makeModel("Ground");
    const auto second = makeModel("Rock");
    // With two models and no selection stored, the first one created is in use; a stored selection
    // then takes precedence.
    ASSERT_TRUE(info->GetActiveDtm(job, id));
    EXPECT_EQ(job, GetJob());
    EXPECT_EQ(id, first.GetUniqueId());
    ODM::DbSelectedLayerAccessorC(GetJob()).Store(second);
    ASSERT_TRUE(info->GetActiveDtm(job, id));
    EXPECT_EQ(id, second.GetUniqueId());
}

TEST_F(ActiveJobs, TheCoordinateSystemOfTheMeasurementJobIsInForce)
{
    EXPECT_EQ(CVT::GetActiveSystem(), nullptr);
    const auto system = ODM::DbTransformationSetC::Create(GetJob(), "Valley");
    GetJob()->GetJob()->SetCoordinateSystem(*system);
    ASSERT_NE(CVT::GetActiveSystem(), nullptr);
    EXPECT_EQ(CVT::GetActiveSystem()->GetName(), "Valley");

    MakeJob("Next");
    Activate("Next", AppSystemInfoC::JM_MeasJob);
    // The system belongs to the job: "Next" has none, and going back to "Site" brings "Valley"
    // into force again.
    EXPECT_EQ(CVT::GetActiveSystem(), nullptr);
    Activate("Site", AppSystemInfoC::JM_MeasJob);
    EXPECT_NE(CVT::GetActiveSystem(), nullptr);
}

// Two programs, one after the other, on the same memory. They are this test program, started again.

namespace {

// Carries the common folder to the child process, whose command line has just the test's name and
// a gtest flag.
constexpr char ROOT_VARIABLE[] = "VELLOR_FRAME_TEST_ROOT";

/// Exit status of the one test of this name.
int RunProgram(const char* test, const std::string& root)
{
    const std::string filter = std::string("--gtest_filter=") + test;
    const pid_t child = fork();
    if (child == 0) {
        // Set after the fork, so the environment of the parent stays as it was.
        setenv(ROOT_VARIABLE, root.c_str(), 1);
        // /proc/self/exe is the running program itself. The extra flag is needed because gtest
        // leaves out tests whose names begin with DISABLED_.
        execl("/proc/self/exe", "VellorFrameTests", filter.c_str(), "--gtest_also_run_disabled_tests",
              static_cast<char*>(nullptr));
        // Reached when execl fails. _exit ends the child without running the exit handlers copied
        // from the parent, and 127 satisfies neither of the caller's checks.
        _exit(127);
    }
    int status = 0;
    waitpid(child, &status, 0);
    // The raw status from waitpid: 0 for a normal exit with code 0, otherwise to be taken apart
    // with macros such as WIFSIGNALED.
    return status;
}

// Has to come first in each child test, before anything asks for a path or a job. The variable is
// set by RunProgram alone, which is why these tests are disabled in a normal run.
StringC UseRoot()
{
    const char* root = getenv(ROOT_VARIABLE);
    CPI::Sensor()->SetRoot(root);
    return root;
}

}  // namespace

TEST(Program, DISABLED_MeasuresAndIsKilled)
{
    UseRoot();
    StringC jobs;
    CPI::Sensor()->GetPath(AppSystemInfoC::eInternalMemory, CPI::SensorC::ftAddJobs, jobs);
    const ODM::DbDatabaseInfoC info("Dam, north wall");
    ODM::DbDatabaseC::Create(jobs, info);
    ASSERT_TRUE(
        AppSystemInfoC::Instance()->ActivateJob(&info, AppSystemInfoC::eInternalMemory, AppSystemInfoC::JM_MeasJob));
    ODM::DbAbstractPointC::Create(AppSystemInfoC::Instance()->GetJobDatabase(AppSystemInfoC::JM_MeasJob), "P1");
    // SIGKILL cannot be caught, so no destructor or exit handler gets to save anything; what the
    // next program finds was written before this line.
    kill(getpid(), SIGKILL);
}

TEST(Program, DISABLED_GoesOnInTheSameJob)
{
    UseRoot();
    AppSystemInfoC* jobs = AppSystemInfoC::Instance();
    EXPECT_EQ(jobs->GetJobName(AppSystemInfoC::JM_MeasJob), "Dam, north wall");
    EXPECT_EQ(jobs->GetJobDevice(AppSystemInfoC::JM_MeasJob), AppSystemInfoC::eInternalMemory);
    // The first program activated a measurement job and no data job, and that has to come back
    // unchanged as well.
    EXPECT_FALSE(jobs->IsJobAvailable(AppSystemInfoC::JM_DataJob));
    ODM::DbDatabaseC* job = jobs->GetJobDatabase(AppSystemInfoC::JM_MeasJob);
    ASSERT_NE(job, nullptr);
    EXPECT_FALSE(ODM::DbAbstractPointC::Find(job, "P1").IsNull());
}

TEST(Program, KeepsItsJobWhenItIsKilled)
{
    const TST::TempFolderC folder;
    const int killed = RunProgram("Program.DISABLED_MeasuresAndIsKilled", folder.GetPath());
    // A failed assertion in the child would end it normally, so death by this very signal proves
    // that it got to its last line.
    ASSERT_TRUE(WIFSIGNALED(killed) && WTERMSIG(killed) == SIGKILL);
    EXPECT_EQ(RunProgram("Program.DISABLED_GoesOnInTheSameJob", folder.GetPath()), 0);
}
