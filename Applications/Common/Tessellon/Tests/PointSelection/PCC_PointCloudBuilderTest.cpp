/*
 * Takes the menu for the points to compare through its sources: 5 for points of the job, 3 for
 * stored scans, 2 for a new scan and 4 for a survey. A confirmed choice puts a cloud into the
 * model and closes the application with EC_KEY_CONT, while an exit code still at its initial 0
 * means that the menu is open. Marks are remembered together with the reference they were made
 * for, so tests change its name, its points or the active job between two runs.
 */
#include "PCC_PointCloudBuilderController.h"

#include "ODM_DbTechnicalPoint.h"
#include "PCC_PlaneHz.h"
#include "PCC_PointManagementController.h"
#include "PCC_ScanTest.h"
#include "PCC_ScreenTest.h"
#include "PCC_VectorPointCloud.h"
#include "SDI_Position.h"

namespace {

class PointCloudBuilderTest : public ScreenTestC {
protected:
    // CoordinatePointC takes the northing first, so the first two coordinates are swapped on the
    // way; in the cloud the easting is x again. The id returned is the one that the cloud gives
    // for this point.
    static unsigned StorePoint(const char* id, double easting, double northing, double height)
    {
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Measured);
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        position.SetCoordinates(SDI::CoordinatePointC(northing, easting, height));
        return ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), id), position)
            .GetUniqueId();
    }

    /// The menu's entry with this id, then F1.
    void Choose(int source) { Act("[[\"Toggle\", " + std::to_string(source) + "], [\"Key\", 0]]"); }

    // Searches the controls of the current screen for the id, so it has to be asked while the menu
    // is open.
    bool IsOffered(int source)
    {
        const auto screen = GetScreen();
        for (const auto& ctrl : screen["ctrls"]) {
            if (ctrl["id"] == source) {
                return true;
            }
        }
        return false;
    }
};

TEST_F(PointCloudBuilderTest, TakesMarkedJobPoints)
{
    StorePoint("A", 600000, 5200000, 400);
    const unsigned b = StorePoint("B", 600001, 5200002, 403);
    const unsigned c = StorePoint("C", 600010, 5200020, 430);
    Run(new PCC::PointCloudBuilderController);
    Choose(5);
    EXPECT_EQ(GetScreen()["title"], StringC(15035, 158).ToUtf8());
    // Rows count from 0, so this marks B and C and leaves A out.
    Act(R"([["Mark", "#0", 1], ["Mark", "#0", 2], ["Key", 0]])");

    EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
    const PCC::PointCloudI* cloud = m_model.GetComparedCloud();
    ASSERT_NE(cloud, nullptr);
    ASSERT_EQ(cloud->GetPointCount(), 2U);
    EXPECT_TRUE(cloud->GetPoint(0).IsEqual({600001, 5200002, 403}, 1e-9));
    EXPECT_EQ(cloud->GetId(0), b);
    EXPECT_EQ(cloud->GetId(1), c);
    EXPECT_EQ(m_model.GetItemWStr(PCC::AppModel::MI_ComparedName), L"Site");

    // One step back, for a third one.
    Run(new PCC::PointCloudBuilderController);
    Choose(5);
    // The reference hasn't changed, so B and C are still marked and A becomes the third. After the
    // new name below their marks are gone, and A stays alone.
    Act(R"([["Mark", "#0", 0], ["Key", 0]])");
    EXPECT_EQ(m_model.GetComparedCloud()->GetPointCount(), 3U);
    m_model.SetReferenceName("Another wall");
    Run(new PCC::PointCloudBuilderController);
    Choose(5);
    Act(R"([["Mark", "#0", 0], ["Key", 0]])");
    EXPECT_EQ(m_model.GetComparedCloud()->GetPointCount(), 1U);
}

TEST_F(PointCloudBuilderTest, TakesMarkedScansAndRemembersThem)
{
    MakeScan(GetJob(), "Wall", 100);
    const unsigned roof = MakeScan(GetJob(), "Roof", 250).GetUniqueId();
    m_model.SetReference(nullptr, "Vertical plane");
    // These ids and the name of the reference decide later whether the marks come back.
    m_model.m_ReferencePoints = {3, 4};
    Run(new PCC::PointCloudBuilderController);
    Choose(3);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(CountMessages(), 1U) << "nothing is marked";
    Act(R"([["Mark", "#0", 1], ["Key", 0]])");

    EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
    ASSERT_NE(m_model.GetComparedCloud(), nullptr);
    EXPECT_EQ(m_model.GetComparedCloud()->GetPointCount(), 250U);
    // Opened anew, so the check reads what was stored and not what the model holds.
    PCC::AppDbSettings settings;
    ASSERT_TRUE(settings.Open());
    EXPECT_EQ(settings.m_CloudScanIds, std::vector{roof});

    // A reference, the second of its two points, and whether the mark on the roof should come back
    // for them.
    struct CaseT {
        const char* m_szReference;
        unsigned m_uSecondPoint;
        bool m_bMarked;
    };
    // Points that were compared with another reference in between don't make them its own.
    StorePoint("A", 600000, 5200000, 400);
    m_model.SetReference(nullptr, "Tunnel");
    m_model.SetComparedCloud(nullptr);
    m_model.m_Settings = settings;  // the next day
    Run(new PCC::PointCloudBuilderController);
    Choose(5);
    Act(R"([["Mark", "#0", 0], ["Key", 0]])");
    // Name and points both have to match. The plane through 3 and 4 does, the one through 3 and 5
    // differs in a point, and the tunnel differs in its name.
    for (const auto& [reference, point, isMarked] :
         {CaseT{"Vertical plane", 4, true}, {"Vertical plane", 5, false}, {"Tunnel", 4, false}}) {
        m_model.SetReference(nullptr, reference);
        m_model.m_ReferencePoints = {3, point};
        Run(new PCC::PointCloudBuilderController);
        Choose(3);
        EXPECT_EQ(GetCtrl("#0")["rows"][1]["marked"], isMarked) << reference << " through " << point;
        // Closes the screen that was only looked at, before the next round runs another.
        End();
    }
}

TEST_F(PointCloudBuilderTest, MarksOfOneTubeAreNotThoseOfTheOther)
{
    MakeScan(GetJob(), "Wall", 100);
    m_model.SetReference(nullptr, "Inner lining");
    m_model.SetReferenceSource(PCC::RS_TunnelLayer);
    // Name and source of the reference stay the same, and only the active tunnel job changes. If
    // the job didn't count, the mark made in North would show up in South.
    for (const char* tube : {"North", "South"}) {
        MakeJob(tube);
        ASSERT_TRUE(Activate(tube, ABL::AppSystemInfoC::JM_TunnelJob));
        Run(new PCC::PointCloudBuilderController);
        Choose(3);
        EXPECT_EQ(GetCtrl("#0")["rows"][0]["marked"], false) << tube;
        Act(R"([["Mark", "#0", 0], ["Key", 0]])");
        EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
    }
}

TEST_F(PointCloudBuilderTest, TakesWhatIsTickedAndWhatIsTapped)
{
    StorePoint("A", 600000, 5200000, 400);
    StorePoint("B", 600010, 5200000, 403);
    StorePoint("C", 600000, 5200010, 430);
    Run(new PCC::PointCloudBuilderController);
    Choose(5);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(CountMessages(), 1U) << "nothing is chosen";
    // Two points come from the list, the third from a tap on the map where C lies.
    Act(R"([["Mark", "#0", 0], ["Mark", "#0", 1], ["Tab", 1], ["Tap", "#0", 600000, 5200010], ["Key", 0]])");
    ASSERT_NE(m_model.GetComparedCloud(), nullptr);
    EXPECT_EQ(m_model.GetComparedCloud()->GetPointCount(), 3U);
}

TEST_F(PointCloudBuilderTest, ListAndMapShowOneChoice)
{
    const unsigned a = StorePoint("A", 600000, 5200000, 400);
    StorePoint("B", 600010, 5200000, 403);
    const unsigned c = StorePoint("C", 600000, 5200010, 430);
    const auto getPosition = [](unsigned id) { return ODM::DbTechnicalPointExtentC(GetJob()).Find(id)->GetPosition(); };
    const auto idOfA = ODM::DbTechnicalPointExtentC(GetJob()).Find(a)->GetAbstractPoint();
    ODM::DbTechnicalPointC::Create(GetJob(), idOfA, getPosition(a));  // measured again, it lies above the first one
    Run(new PCC::PointCloudBuilderController);
    Choose(5);
    Act(R"([["Mark", "#0", "A"], ["Mark", "#0", "B"], ["Tab", 1]])");
    Act(R"([["Tap", "#0", 600000, 5200000], ["Key", 2]])");
    EXPECT_EQ(GetCtrl("#0")["text"], "A") << "Edit works on what was tapped, also when that has taken it out";
    // Leaves the editor, adds C on the map and goes back to the list, which now has to show what
    // the taps have changed.
    Act(R"([["Escape"], ["Tap", "#0", 600000, 5200010], ["Tab", 0]])");
    std::vector<std::string> ticked;
    // Kept in a variable, since a loop straight over a part of what GetCtrl returns could refer to
    // a temporary that is already gone.
    const auto rows = GetCtrl("#0")["rows"];
    for (const auto& row : rows) {
        if (row["marked"] == true) {
            ticked.push_back(row["cells"][0]);
        }
    }
    EXPECT_EQ(ticked, (std::vector<std::string>{"B", "C"}));
    // Marking B a second time takes it out again, which leaves C.
    Act(R"([["Mark", "#0", "B"], ["Key", 0]])");
    ASSERT_NE(m_model.GetComparedCloud(), nullptr);
    ASSERT_EQ(m_model.GetComparedCloud()->GetPointCount(), 1U);
    EXPECT_EQ(m_model.GetComparedCloud()->GetId(0), c);
}

TEST_F(PointCloudBuilderTest, TellsThatAPointOfTheShapeWasCorrected)
{
    const unsigned a = StorePoint("A", 600000, 5200000, 400);
    auto* floor = new PCC::PlaneHz;
    floor->AddPoint({600000, 5200000, 400}, "A");
    m_model.SetReference(floor, "Floor");
    // Ties the floor to the stored point, so that a later change of that point can be noticed.
    m_model.m_ReferencePoints = {a};
    // The first round stores the height the floor was made with and brings no message. The second
    // is 0.1 m higher and brings one.
    for (const double height : {400.0, 400.1}) {
        const auto point = ODM::DbTechnicalPointExtentC(GetJob()).Find(a);
        SDI::PositionC position = point->GetPosition();
        position.SetCoordinates(SDI::CoordinatePointC(5200000, 600000, height));
        point->SetPosition(position);
        m_model.SetComparedCloud(nullptr);
        Run(new PCC::PointCloudBuilderController);
        Choose(5);
        Act(R"([["Mark", "#0", 0], ["Key", 0]])");
        EXPECT_EQ(CountMessages(), height > 400.0 ? 1U : 0U);
    }
    // Without a station the survey wouldn't start, as PreparesASurvey shows.
    SIM::WorldC::Get().SetUpStation("S1");
    Run(new PCC::PointCloudBuilderController);
    Choose(4);
    EXPECT_EQ(CountMessages(), 1U) << "whatever is compared";
}

TEST_F(PointCloudBuilderTest, NamesScansThatCantBeRead)
{
    for (const char* name : {"Wall", "Roof"}) {
        MakeScan(GetJob(), name, 100);
    }
    const auto scans = std::filesystem::path(GetJob()->GetPath().ToUtf8()).parent_path() / "Scans";
    // The file stays but is cut to 1,000 bytes, so its scan can still be marked in the list and
    // fails only when it is read.
    std::filesystem::resize_file(scans / "Wall.sdb", 1000);
    auto* before = new PCC::VectorPointCloud;
    m_model.SetComparedCloud(before);
    Run(new PCC::PointCloudBuilderController);
    Choose(3);
    Act(R"([["Mark", "#0", "Wall"], ["Key", 0]])");
    EXPECT_EQ(CountMessages(), 1U);
    // The same address as before means that the failed read has replaced nothing.
    EXPECT_EQ(m_model.GetComparedCloud(), before) << "there is no new one";

    Choose(3);
    // The menu is back after the failure. With one readable scan of two, the cloud gets the points
    // and the name of that one, and the message still comes.
    Act(R"([["Mark", "#0", "Wall"], ["Mark", "#0", "Roof"], ["Key", 0]])");
    EXPECT_EQ(CountMessages(), 1U);
    EXPECT_EQ(m_model.GetComparedCloud()->GetPointCount(), 100U);
    EXPECT_EQ(m_model.GetItemWStr(PCC::AppModel::MI_ComparedName), L"Roof");
}

TEST_F(PointCloudBuilderTest, MeasuresAScan)
{
    SIM::WorldC::Get().SetUpStation("S1");
    // The points are equal because only their number is checked.
    SIM::WorldC::Get().SetScan(std::vector<SIM::ScanPointT>(1234, {1, 2, 3, 4, 5, 6, 7}));
    Run(new PCC::PointCloudBuilderController);
    ASSERT_TRUE(IsOffered(2));
    Choose(2);
    // The host asks for the scan's name, then measures.
    m_clock.Pass(1000);
    // Accepts the name as proposed. The simulated clock then has to move on, or the measurement
    // wouldn't finish.
    Act(R"([["Key", 0]])");
    m_clock.Pass(60000);
    EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
    ASSERT_NE(m_model.GetComparedCloud(), nullptr);
    EXPECT_EQ(m_model.GetComparedCloud()->GetPointCount(), 1234U);
}

TEST_F(PointCloudBuilderTest, ReturnsToTheMenuWhenNoScanWasMeasured)
{
    SIM::WorldC::Get().SetUpStation("S1");
    Run(new PCC::PointCloudBuilderController);
    Choose(2);
    Act(R"([["Escape"]])");
    // Still 0, so the first Escape has only left the scan. It takes the second one to close the
    // menu.
    EXPECT_EQ(m_iExitCode, 0);
    EXPECT_TRUE(IsOffered(3));
    Act(R"([["Escape"]])");
    EXPECT_EQ(m_iExitCode, EC_KEY_ESC);
}

TEST_F(PointCloudBuilderTest, ARefusedScanLeavesNothingInTheLists)
{
    SIM::WorldC::Get().SetUpStation("S1");
    SIM::WorldC::Get().SetScan({{1, 2, 3, 4, 5, 6, 7}});
    SIM::WorldC::Get().Refuse("Scan");
    Run(new PCC::PointCloudBuilderController);
    Choose(2);
    m_clock.Pass(1000);
    Act(R"([["Key", 0]])");
    m_clock.Pass(60000);
    EXPECT_EQ(CountMessages(), 1U);
    // A scan that the instrument refuses must not stay behind in the job as an empty entry.
    EXPECT_TRUE(ODM::DbScanExtentC(GetJob()).Query().IsAtEnd());
}

TEST_F(PointCloudBuilderTest, PreparesASurvey)
{
    // Has to be gone once the survey is prepared, since the survey's own cloud takes its place.
    m_model.SetComparedCloud(new PCC::VectorPointCloud);
    Run(new PCC::PointCloudBuilderController);
    Choose(4);
    EXPECT_EQ(m_iExitCode, 0) << "no station is set";
    SIM::WorldC::Get().SetUpStation("S1");
    Choose(4);
    EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
    EXPECT_EQ(m_model.GetComparedCloud(), nullptr);
    ASSERT_NE(m_model.GetSurveyCloud(), nullptr);

    // With results nothing is dropped without a question.
    m_model.GetSurveyCloud()->AddPoint({1, 2, 3});
    m_model.GetSurveyCloud()->AddScalar(0, {PCC::ProjectionData::S_Distance, 0.01});
    // Answer 8 keeps the one point and answer 4 empties the cloud. Keeping has to come first, or
    // no result would be left for the second question.
    for (const auto& [answer, count] : {std::pair(8, 1U), {4, 0U}}) {
        Run(new PCC::PointCloudBuilderController);
        // Has to be set before Choose, which brings up the question.
        GUI::ScreenC::Instance()->AnswerNext(answer);
        Choose(4);
        EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
        EXPECT_EQ(m_model.GetSurveyCloud()->GetPointCount(), count);
    }
}

TEST_F(PointCloudBuilderTest, WhatWasDeletedIsNoLongerCompared)
{
    SIM::WorldC::Get().SetUpStation("S1");
    const unsigned stored[] = {StorePoint("A", 600000, 5200000, 400), StorePoint("B", 600010, 5200000, 403),
                               StorePoint("C", 600020, 5200000, 400)};
    auto* measured = new PCC::VectorPointCloud;
    for (unsigned i = 0; i < 3; ++i) {
        measured->AddPoint({600000 + 10.0 * i, 5200000, 400});
        // The id links the measured point to the stored one, so that a deletion in the job can
        // find its counterpart in the cloud. Ids are added in the order of the points.
        measured->AddId(stored[i]);
        measured->AddScalar(i, {PCC::ProjectionData::S_Distance, 0.01});
    }
    m_model.SetSurveyCloud(measured);
    Run(new PCC::PointCloudBuilderController);
    Choose(5);
    // Answer 4 lets the deletion of A go ahead; answer 8 further down keeps the results that
    // remain.
    GUI::ScreenC::Instance()->AnswerNext(4);
    Act(R"([["Choose", "#0", "A"], ["Key", 3], ["Escape"]])");
    GUI::ScreenC::Instance()->AnswerNext(8);
    Choose(4);
    EXPECT_EQ(m_iExitCode, EC_KEY_CONT);
    ASSERT_EQ(m_model.GetSurveyCloud()->GetPointCount(), 2U);
    // With A gone, B moves up to index 0 and C to index 1.
    EXPECT_EQ(m_model.GetSurveyCloud()->GetId(0), stored[1]);
    EXPECT_TRUE(m_model.GetSurveyCloud()->GetPoint(1).IsEqual({600020, 5200000, 400}, 1e-9));
}

TEST_F(PointCloudBuilderTest, OffersOnlyWhatTheInstrumentCan)
{
    // With this value the new scan, source 2, drops out of the menu, while the points of the job
    // stay on offer.
    SIM::WorldC::Get().SetCapabilities(0x2);
    Run(new PCC::PointCloudBuilderController);
    EXPECT_FALSE(IsOffered(2));
    EXPECT_TRUE(IsOffered(5));
    EXPECT_FALSE(IsOffered(6)) << "only for debugging";
}

TEST_F(PointCloudBuilderTest, WantsEnoughPoints)
{
    StorePoint("A", 1, 2, 3);
    StorePoint("B", 4, 5, 6);
    auto* points = new PCC::PointManagementController(0);
    // One more than the job has points, so marking both isn't enough: a message comes, the screen
    // stays open, and Escape is the way out.
    points->SetMinimumPointCount(3);
    Run(points);
    Act(R"([["Mark", "#0", 0], ["Mark", "#0", 1], ["Key", 0]])");
    EXPECT_EQ(CountMessages(), 1U);
    Act(R"([["Escape"]])");
    EXPECT_EQ(m_iExitCode, EC_KEY_ESC);
}

}  // namespace
