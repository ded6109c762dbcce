/*
 * Checks that the choice of another centreline reaches both the job's database and the layer in
 * memory, or neither of them. The tests load the sample road, pick a line with FindOtherLine and
 * pass it to SetSelectedLine, while GetStoredCentreline reads the outcome from the database and
 * not from the wizard. A layer in the wizard belongs to the job it was read from, so after a
 * change of job GetLayerFromDb has to come before a new choice.
 */
#include "ODM_DbFeature.h"
#include "ODM_DbLayerLink.h"
#include "WP_SetoutTest.h"

#include <sqlite3.h>

namespace WP {
namespace {

constexpr auto ROAD = ABL::AppSystemInfoC::JM_RoadJob;

/// Sample road in which the user chooses another line as centreline.
class CentrelineChoiceTest : public SetoutTestC {
protected:
    CentrelineChoiceTest() { Start(SO_StakeLayer); }

    // The first link flagged as centreline decides, and without one the name is empty. The layer
    // has to exist in the job, as the result of Find is used at once.
    static std::string GetStoredCentreline(ODM::DbDatabaseC* job, unsigned layer)
    {
        for (const ODM::DbLayerLinkRefC& link : ODM::DbFeatureExtentC(job).Find(layer)->GetLayerLinks()) {
            if ((link->GetFlags() & ODM::DbLayerLinkC::LLF_Centreline) != 0) {
                return link->GetLine()->GetName().ToUtf8();
            }
        }
        return {};
    }

    ElementIdentityC FindOtherLine() const
    {
        const auto layer = m_pWizard->GetSelectedLayer();
        for (unsigned i = 0; i < layer->GetStringlineCount(); ++i) {
            if (layer->GetStringline(i)->GetUniqueId() != layer->GetCentrelineId()) {
                return {layer->GetStringline(i)->GetUniqueId(), SD_RoadJob, nullptr};
            }
        }
        return {};
    }
};

TEST_F(CentrelineChoiceTest, ChangesNoOtherJob)
{
    UseSampleRoad();
    ODM::DbDatabaseC* const former = GetJob(ROAD);
    const unsigned layer = m_pWizard->GetSelectedLayer()->GetUniqueId();
    const std::string centreline = GetStoredCentreline(former, layer);
    ASSERT_FALSE(centreline.empty());

    // As a copy would be: the same numbers.
    MakeJob("Copy");
    ASSERT_TRUE(Activate("Copy", ROAD));
    RCL::CreateSampleRoad(GetJob(ROAD));
    // The wizard still holds the layer of the former job. Its ids fit the copy too, so a
    // comparison of ids alone would let the choice through.
    EXPECT_FALSE(m_pWizard->SetSelectedLine(FindOtherLine(), LINE_Centre));
    EXPECT_EQ(GetStoredCentreline(GetJob(ROAD), layer), centreline);

    ASSERT_TRUE(m_pWizard->GetLayerFromDb());
    const ElementIdentityC other = FindOtherLine();
    EXPECT_TRUE(m_pWizard->SetSelectedLine(other, LINE_Centre));
    EXPECT_EQ(m_pWizard->GetSelectedLayer()->GetCentrelineId(), other.GetUniqueId());
    EXPECT_NE(GetStoredCentreline(GetJob(ROAD), m_pWizard->GetSelectedLayer()->GetUniqueId()), centreline);

    MakeJob("Empty");
    ASSERT_TRUE(Activate("Empty", ROAD));
    EXPECT_FALSE(m_pWizard->GetLayerFromDb()) << "the design went with its job";
}

TEST_F(CentrelineChoiceTest, StaysWhenTheJobRefusesIt)
{
    MakeJob("Damaged");
    sqlite3* file = nullptr;
    ASSERT_EQ(sqlite3_open((GetJobsFolder() + "Damaged/Damaged.job").ToUtf8().c_str(), &file), SQLITE_OK);
    // The trigger stays idle until an object named Complete exists. The sample road can thus be
    // written in full, and only the later choice of a centreline is refused.
    EXPECT_EQ(sqlite3_exec(file,
                           "CREATE TRIGGER refuse BEFORE INSERT ON field WHEN NEW.key = '.Flags' "
                           "AND EXISTS(SELECT 1 FROM object WHERE name = 'Complete') "
                           "BEGIN SELECT RAISE(ABORT, 'refused'); END",
                           nullptr, nullptr, nullptr),
              SQLITE_OK);
    sqlite3_close(file);
    ASSERT_TRUE(Activate("Damaged", ROAD));
    UseSampleRoad();
    const unsigned centreline = m_pWizard->GetSelectedLayer()->GetCentrelineId();
    ODM::DbFeatureC::Create(GetJob(ROAD), "Complete", {});
    EXPECT_FALSE(m_pWizard->SetSelectedLine(FindOtherLine(), LINE_Centre));
    EXPECT_EQ(m_pWizard->GetSelectedLayer()->GetCentrelineId(), centreline);
}

}  // namespace
}  // namespace WP
