/*
 * Runs the control data source through no job, one data job and a set of two, and checks after
 * each step which lines it lists and whether its change count moved. The steps build on each
 * other, as every count is compared with an earlier one.
 */
#include "ABL_ControlDataSource.h"
#include "GMP_Point3D.h"
#include "ODM_DbFeature.h"
#include "TST_Job.h"

namespace {

using ABL::AppSystemInfoC;

class ControlData : public TST::JobTestC {
protected:
    static void StoreLine(const StringC& name, ODM::DbDatabaseC* job)
    {
        ODM::DbFeatureC::Create(job, name, new GMP::Point3DC(0, 0, 0));
    }

    static std::string GetLines()
    {
        std::string lines;
        const auto line = m_source->Query(0, 0, 0);
        for (; !line->IsAtEnd(); line->Next()) {
            // An id is looked up in the job of its own entry, as the list mixes several jobs.
            const auto feature = ODM::DbFeatureExtentC(line->GetDatabase()).Find(line->GetUniqueId());
            lines += (line->GetDatabase()->GetJobName() + L":" + feature.GetName() + L" ").ToUtf8();
        }
        return lines;
    }

    // The source outlives a single case, so counts are only compared with each other, not with
    // fixed numbers.
    static unsigned GetChanges() { return m_source->Query(2, 1, 0)->GetUniqueId(); }

    static inline ABL::ControlDataSourceC* m_source = ABL::ControlDataSourceC::Instance();
};

TEST_F(ControlData, OffersTheLinesOfAllDesignJobsAndTellsOfChanges)
{
    // Starts without a data job, so that the list is empty.
    AppSystemInfoC::Instance()->ActivateJob(nullptr, AppSystemInfoC::eNone, AppSystemInfoC::JM_DataJob);
    EXPECT_FALSE(m_source->HasControlData());
    EXPECT_EQ(GetLines(), "");
    const unsigned none = GetChanges();
    EXPECT_EQ(GetChanges(), none);

    MakeJob("Pipes");
    MakeJob("Axes");
    ASSERT_TRUE(Activate("Pipes", AppSystemInfoC::JM_DataJob));
    StoreLine("P1", GetJob(AppSystemInfoC::JM_DataJob));
    // Goes to another job than the data job and so must not be listed.
    StoreLine("not control data", GetJob());
    EXPECT_TRUE(m_source->HasControlData());
    EXPECT_EQ(GetLines(), "Pipes:P1 ");
    const unsigned one = GetChanges();
    EXPECT_NE(one, none);
    StoreLine("P2", GetJob(AppSystemInfoC::JM_DataJob));
    const unsigned two = GetChanges();
    EXPECT_NE(two, one);
    EXPECT_EQ(GetChanges(), two) << "reading changes nothing";

    AppSystemInfoC::Instance()->SetControlDataSet(
        {{"Pipes", AppSystemInfoC::eInternalMemory}, {"Axes", AppSystemInfoC::eInternalMemory}});
    // Axes is last in the set, so back() is its job.
    StoreLine("A1", AppSystemInfoC::Instance()->GetControlDataJobs().back());
    EXPECT_EQ(GetLines(), "Pipes:P1 Pipes:P2 Axes:A1 ");
    EXPECT_NE(GetChanges(), two);
    const auto line = m_source->Query(0, 0, 0);
    // 0 and 1 are the lines of Pipes, 2 that of Axes; 3 is just past the end.
    line->SetIndex(2);
    EXPECT_EQ(line->GetDatabase()->GetJobName(), StringC("Axes"));
    line->SetIndex(3);
    EXPECT_TRUE(line->IsAtEnd());
    AppSystemInfoC::Instance()->SetControlDataSet({});
}

}  // namespace
