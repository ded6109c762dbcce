/*
 * Checks that a terrain model stored in a job can be chosen on the design screens and then serves
 * as the reference for distances. The fixture stores two small models in the job; the tests drive
 * the screens with scripted input and measure points whose distance follows from the geometry. An
 * activated terrain job outlasts its test, so the first test has to run before those that call
 * ActivateTerrainJob.
 */
#include "GMP_TerrainModel.h"
#include "ODM_DbFeature.h"
#include "PCC_DesignDtmController.h"
#include "PCC_ReferenceScreenTest.h"
#include "PCC_ReferenceSelectionController.h"
#include "PCC_Surface.h"

#include <filesystem>

namespace {

class DesignDtmTest : public ReferenceScreenTest {
protected:
    DesignDtmTest()
    {
        StoreTerrain("Level", 0.0);
        StoreTerrain("Slope", 5.0);
    }

    static void ActivateTerrainJob()
    {
        const ODM::DbDatabaseInfoC info("Site");
        ABL::AppSystemInfoC::Instance()->ActivateJob(&info, ABL::AppSystemInfoC::eInternalMemory,
                                                     ABL::AppSystemInfoC::JM_DtmJob);
    }

    /// Two triangles on a square of 10 m that rises to the north.
    static void StoreTerrain(const StringC& name, double rise)
    {
        const std::vector<double> corners = {600000, 5200000, 100,        600010, 5200000, 100,
                                             600000, 5200010, 100 + rise, 600010, 5200010, 100 + rise};
        // Corners 1 and 2 are the shared diagonal, and both triangles run counter-clockwise seen
        // from above, so their normals point up.
        const std::vector<unsigned> triangles = {0, 1, 2, 1, 3, 2};
        ODM::DbFeatureC::Create(GetJob(), name, new GMP::TerrainModelC(corners, triangles));
    }

    unsigned GetTriangleCount() const
    {
        // Stays 0 if the model sets nothing, which fails the comparison with 2.
        unsigned count = 0;
        m_pModel->GetItemVal(PCC::AppModel::MI_ReferenceTotalTriangles, count);
        return count;
    }
};

// The first test: a terrain job stays open until the program ends.
TEST_F(DesignDtmTest, IsOfferedOnceItsJobIsOpen)
{
    Open<PCC::ReferenceSelectionController>();
    Act(R"([["Toggle", 200], ["Key", 0]])");
    Act(R"([["Toggle", 204], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{5207u});
    Act(R"([["Choose", 2, "Site"], ["Key", 0]])");
    Act(R"([["Choose", 41, "Level"], ["Key", 0]])");
    EXPECT_FALSE(IsOpen());
    EXPECT_NEAR(Measure({600005, 5200005, 102}), 2.0, 1e-5);
}

TEST_F(DesignDtmTest, TheChosenModelBecomesTheReferenceWithItsOwnTriangles)
{
    ActivateTerrainJob();
    Open<PCC::DesignDtmController>();
    Act(R"([["Choose", 41, "Slope"], ["Key", 0]])");
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(m_pModel->GetItemWStr(PCC::AppModel::MI_ReferenceName), StringC("Slope"));
    EXPECT_EQ(m_pModel->GetReferenceSource(), PCC::RS_Dtm);
    EXPECT_EQ(GetTriangleCount(), 2u);
    // At 5 m north the slope stands at 102.5 m; measured at right angles, the 1 m of height
    // shrinks to 1 / sqrt(1 + 0.5 * 0.5) = 0.894 m.
    EXPECT_NEAR(Measure({600005, 5200005, 103.5}), 2.0 / std::sqrt(5.0),
                1e-5);  // 1 m above a slope of 1 : 2

    // Choosing the model must leave no drawing file behind, in the test folder or below it.
    for (const auto& file : std::filesystem::recursive_directory_iterator(m_folder.GetPath())) {
        EXPECT_NE(file.path().extension(), ".dxf") << file.path();
    }

    m_pModel->InitItems();
    Open<PCC::DesignDtmController>();
    Act(R"([["Key", 0]])");
    EXPECT_EQ(m_pModel->GetItemWStr(PCC::AppModel::MI_ReferenceName), StringC("Slope"));
}

TEST_F(DesignDtmTest, ALookAtItsJobKeepsTheChosenModel)
{
    ActivateTerrainJob();
    // Two models in turn, so a screen that merely fell back to one fixed entry would fail in one
    // of the rounds.
    for (const char* terrain : {"Slope", "Level"}) {
        Open<PCC::ReferenceSelectionController>();
        Act(R"([["Toggle", 200], ["Key", 0]])");
        Act(R"([["Toggle", 204], ["Key", 0]])");
        Act(R"([["Choose", 41, ")" + std::string(terrain) + R"("], ["Key", 5]])");
        Act(R"([["Key", 0]])");
        Act(R"([["Key", 0]])");
        EXPECT_EQ(m_pModel->GetItemWStr(PCC::AppModel::MI_ReferenceName), StringC(terrain));
    }
}

TEST_F(DesignDtmTest, AboveTheBottomOfADeepPitIsPositiveToo)
{
    // 10 m by 10 m, 8 m deep, with steep walls: far more wall than ground.
    std::vector<double> corners;
    // Corners 0 to 3 are the bottom at 92 m, 5 m from the middle; 4 to 7 are the rim at 100 m, 6 m
    // from it.
    for (const double rim : {0.0, 1.0}) {
        for (const auto& [east, north] : {std::pair(-1, -1), {1, -1}, {1, 1}, {-1, 1}}) {
            corners.insert(corners.end(), {600000 + east * (5 + rim), 5200000 + north * (5 + rim), 92 + 8 * rim});
        }
    }
    std::vector<unsigned> triangles = {0, 1, 2, 0, 2, 3};
    for (unsigned i = 0; i < 4; ++i) {
        // Wraps round, so the last wall joins corners 3 and 7 to 0 and 4.
        const unsigned next = (i + 1) % 4;
        triangles.insert(triangles.end(), {i, i + 4, next + 4, i, next + 4, next});
    }
    ODM::DbFeatureC::Create(GetJob(), L"Deep pit", new GMP::TerrainModelC(corners, triangles));
    ActivateTerrainJob();
    Open<PCC::DesignDtmController>();
    Act(R"([["Choose", 41, "Deep pit"], ["Key", 0]])");
    EXPECT_NEAR(Measure({600001, 5200001, 92.1}), 0.1, 1e-5);
    auto* const pit = dynamic_cast<PCC::Surface*>(m_pModel->GetReference());
    // The null test has to come first, since CreateTriangle is called inside the assertion. The
    // measurement after it must keep its positive sign.
    ASSERT_TRUE(pit != nullptr && pit->CreateTriangle(pit->GetProjectionTriangle()));
    EXPECT_NEAR(Measure({600001, 5200001, 92.1}), 0.1, 1e-5) << "the triangle alone";
}

}  // namespace
