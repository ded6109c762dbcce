/*
 * Tests the resection settings through the editor's screens and then through a fresh model, which
 * reads what the job holds. The scripts name controls by their numbers on the page, and key 0
 * stands for F1, key 4 for F5. Covered are the numbering of stations, the checks and defaults of
 * the settings, the scale that may be reset, and the proposal a new job gets from the one before.
 */
#include "FWT_AppConfigModel.h"
#include "FWT_ResectionJudgement.h"
#include "FWT_ResectionModel.h"
#include "FWT_ResectionSetEditor.h"
#include "TPI_Correction.h"
#include "TST_Screen.h"
#include "UTL_UtilitySettings.h"

namespace {

using FWT::ResectionSet;

class FarwatchResectionSet : public TST::ScreenTestC {
protected:
    FarwatchResectionSet()
    {
        m_world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
    }
    static void StorePlace(const StringC& id, double easting)
    {
        auto point = StorePoint(id, GetJob(), SDI::PositionC::CC_Control);
        SDI::PositionC position = point->GetPosition();
        // The second value is the easting. The others are fixed, so the distance between two
        // points in plan is the difference of their eastings.
        position.SetCoordinates({2000.0, easting, 101.5});
        point->SetPosition(position);
    }
    static FWT::ResectionSetEditorTabbedController* Open()
    {
        auto* const editor = new FWT::ResectionSetEditorTabbedController;
        editor->SetModel(new FWT::ResectionModel);
        return Run(editor);
    }
    static void AddPoints(const char* marks)
    {
        Act(R"([["Tab", 2], ["Key", 1]])");
        Act(marks);
        Act(R"([["Key", 0]])");
    }
    // Uses a model of its own, so the values come from the database and not from the editor.
    // Without an accepted set it makes a proposal, as the editor does.
    static std::shared_ptr<ResectionSet> Load()
    {
        FWT::ResectionModel model;
        model.LoadOrCreateSet();
        return model.GetResectionSet();
    }
};

TEST_F(FarwatchResectionSet, TheNextStationHasTheNextFreeNumber)
{
    struct CaseT {
        const char* m_szPresent;
        const char* m_szNext;
    };
    // Names stay within 16 characters by shortening the part before the number: 12 characters and
    // "#001", or 11 and "#1000". "A#B" has no number after its sign and gets one appended.
    const CaseT cases[] = {
        {"S1", "S1#001"},
        {"STN#007", "STN#008"},
        {"STATION_NAME_AB", "STATION_NAME#001"},
        {"A#B", "A#B#001"},
        {"STATION_NAME#999", "STATION_NAM#1000"},  // 16 characters
        {"FREE#041", "FREE#043"},
    };
    // Takes the number after 041, so that the search has to go on to 043.
    StorePlace("FREE#042", 1000.0);
    for (const CaseT& c : cases) {
        EXPECT_EQ(FWT::GetNextStationId(GetJob(), c.m_szPresent), c.m_szNext);
    }
}

TEST_F(FarwatchResectionSet, ItsSettingsAreCheckedAndKept)
{
    StorePlace("A", 950.0);
    StorePlace("B", 1050.0);
    Open();
    EXPECT_EQ(GetText(3), "1:00:00");
    AddPoints(R"([["Mark", "#0", "A"], ["Mark", "#0", "B"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Tab", 0], ["Key", 0]])");
    EXPECT_EQ(TakeMessages().back(), 8010U) << "three targets are the least";
    EXPECT_EQ(GetRows(), "A B");

    // The fifth method is orientation alone, the one that allows a single prism. The 1 entered
    // next is then raised to 2 by changing to the third, which computes a position.
    Act(R"([["Tab", 0], ["Choose", 1, 5], ["Enter", 3, "0:05:00"], ["Tab", 1]])");
    Act(R"([["Enter", 2, "0.01"], ["Enter", 4, "1"], ["Tab", 0], ["Choose", 1, 3], ["Tab", 1]])");
    EXPECT_EQ(GetText(4), "2") << "a position needs two";
    Act(R"([["Key", 0]])");

    const auto set = Load();
    EXPECT_EQ(set->GetMethod(), ResectionSet::RM_PositionOrientation);
    // Entered as 0:05:00, kept in seconds.
    EXPECT_EQ(set->GetInterval(), 300);
    EXPECT_FLOAT_EQ(set->GetTolPos(), 0.01F);
    EXPECT_EQ(set->GetMinReflectors(), 2);
    EXPECT_EQ(set->GetCollection()->Count(), 2);

    Open();
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // F5 replaces the stored 0.01 and 2 by the defaults, so leaving has something to ask about.
    Act(R"([["Tab", 1], ["Key", 4], ["Tab", 0], ["Escape"]])");
    EXPECT_EQ(TakeMessages(), std::vector{20071U}) << "the defaults are lost";

    Open();
    // The changes of page write 0.01 into the set before 0.025 is entered again. No question
    // follows, so it is the values that are compared and not whether something was typed.
    Act(R"([["Tab", 1], ["Enter", 3, "0.01"], ["Tab", 0], ["Tab", 1], ["Enter", 3, "0.025"], ["Escape"]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>()) << "it was put back";
}

/// No default is a round number there.
TEST_F(FarwatchResectionSet, DefaultsThatAreThereAlreadyAreNotAskedForInFeetAndDegrees)
{
    auto& units = UTL::UtilitySettingsC::Get();
    units.SetDistanceUnit(1);
    units.SetAngleUnit(1);
    Open();
    // The values shown are converted ones, yet F5 has to find them equal to the defaults and mark
    // no line as changed.
    Act(R"([["Tab", 1], ["Key", 4], ["Escape"]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());
    units.SetDistanceUnit(0);
    units.SetAngleUnit(0);
}

TEST_F(FarwatchResectionSet, AScaleThatIsComputedNoMoreNeedNotStay)
{
    for (const char* name : {"A", "B", "C"}) {
        // All on one spot, since nothing is measured and it is just the number of three that Store
        // checks.
        StorePlace(name, 950.0);
    }
    Open();
    AddPoints(R"([["Key", 9]])");
    // Control 5 is the scale. This first run stores it as computed, so that the second can switch
    // it off and be offered the reset.
    Act(R"([["Tab", 0], ["Toggle", 5], ["Key", 0]])");
    TPI::CorrectionC correction;
    correction.SetPpm(-51.0F);
    ASSERT_TRUE(correction.Activate());
    Open();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Toggle", 5], ["Key", 0]])");
    EXPECT_TRUE(correction.Get());
    EXPECT_EQ(correction.GetPpm(), 0.0);
}

TEST_F(FarwatchResectionSet, ANewJobGetsTheSetOfTheOneBeforeAndKeepsItsOwnPoints)
{
    StorePlace("A", 950.0);
    StorePlace("B", 1050.0);
    StorePlace("C", 1060.0);
    Open();
    AddPoints(R"([["Key", 9]])");
    Act(R"([["Key", 0]])");
    End();

    MakeJob("Next");
    ASSERT_TRUE(Activate("Next", ABL::AppSystemInfoC::JM_MeasJob));
    // Half a metre from its place in the first job, which still counts as the same site.
    StorePlace("A", 950.5);
    Open();
    Act(R"([["Tab", 2]])");
    EXPECT_EQ(GetRows(), "A B C");
    // A was there already; B and C came with the proposal.
    EXPECT_EQ(CountPoints(), 3);
    // This model did not make the proposal and has no list of its points. Dropping must work from
    // the record alone, as after a restart.
    FWT::ResectionModel afterAPowerCut;
    afterAPowerCut.Load(StringC(), afterAPowerCut.GetAppId());
    afterAPowerCut.DropProposal();
    EXPECT_EQ(CountPoints(), 1) << "whoever drops it";
    Act(R"([["Escape"]])");
    Open();
    Act(R"([["Escape"]])");
    EXPECT_EQ(CountPoints(), 1) << "it was a proposal";
    Open();
    Act(R"([["Tab", 2], ["Key", 2], ["Enter", 2, "950.518"], ["Key", 0]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetRows(), "A B C") << "who corrected a point of it is asked before that is gone";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Escape"]])");
    // The set was a proposal each time and was dropped on leaving.
    EXPECT_FALSE(FWT::ResectionModel().LoadStoredSet());
    Open();
    Act(R"([["Key", 0]])");
    EXPECT_TRUE(FWT::ResectionModel().LoadStoredSet());

    const auto set = Load();
    ASSERT_EQ(set->GetCollection()->Count(), 3);
    // A stands where the new job has it and not at the 950.0 of the copied set, while B, unknown
    // there, keeps its old place.
    EXPECT_EQ(set->GetCollection()->Find("A")->GetCoordinates().GetEasting(), 950.5);
    EXPECT_EQ(set->GetCollection()->Find("B")->GetCoordinates().GetEasting(), 1050.0);
    const auto known = ODM::DbTechnicalPointC::Find(GetJob(), "A", SDI::PositionC::CCF_Control);
    EXPECT_EQ(known->GetPosition().GetEasting(), 950.5);

    MakeJob("Elsewhere");
    ASSERT_TRUE(Activate("Elsewhere", ABL::AppSystemInfoC::JM_MeasJob));
    // The set now comes from "Next", where A is at 950.5. The difference of 2049.5 is far beyond
    // the limit of 1, so an empty set is made instead.
    StorePlace("A", 3000.0);
    EXPECT_EQ(Load()->GetCollection()->Count(), 0) << "the points of two sites make no set";
}

}  // namespace
