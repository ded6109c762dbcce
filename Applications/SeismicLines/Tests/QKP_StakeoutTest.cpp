/*
 * Plays whole staking sessions against the application, with a simulated rover, clock and screen.
 * The constructor builds the pegs and zones and starts the program; a test then walks, presses
 * keys through Act, and compares the target, the annotations of the stored points and the numbers
 * of the messages shown. Answers to questions are queued, so AnswerNext or AnswerWithKey has to
 * come before the step that asks. TakeMessages empties what has gathered, and End followed by Open
 * stands for a restart of the program. Places are metres east and north of a common origin.
 */
#include "API_File.h"
#include "CPI_TemporaryArchive.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "QKP_ConfigModel.h"
#include "QKP_Model.h"
#include "QKP_SeismicAppl.h"
#include "QKP_TestSite.h"
#include "STO_Grid.h"
#include "STO_StakePageDialog.h"
#include "STO_StakeoutController.h"
#include "TST_Utm32.h"
#include "UTL_UtilitySettings.h"

#include <fstream>
#include <iterator>

using namespace QKP;

namespace {

/// Three tracks to the east, a point every 10 m; a meadow lies around 1203 and a pond around 1304.
class SeismicTest : public TST::ScreenTestC {
protected:
    // The order counts: AddPeg writes into the active data job, and the zones and a position are
    // there before the program starts.
    SeismicTest()
    {
        MakeJob("Tracks");
        Activate("Tracks", ABL::AppSystemInfoC::JM_DataJob);
        for (int track = 0; track < 3; ++track) {
            for (int i = 0; i < 5; ++i) {
                // Peg 1203 comes from track 1 and i 2: 20 m east, 20 m north.
                AddPeg(1101 + 100 * track + i, 10 * i, 20 * track);
            }
        }
        StringC root;
        CPI::Sensor()->GetPath(CPI::SensorC::DE_Internal, CPI::SensorC::ftRoot, root);
        m_zones = root.ToUtf8() + "Data/Zone";
        std::filesystem::create_directories(m_zones);
        WriteShapefile(m_zones + "/Site", {{MakeBox(15, 25, 15, 25)}, {MakeBox(25, 35, 35, 45)}}, {"Meadow", "Pond"});
        Walk(0, 0);
        Open();
    }

    /// With these zones, on track 12.
    void Open()
    {
        // Sets the three pointers anew, since End and Open also serve as a restart; those of the
        // former run must not be used after it.
        m_pApplication = Start(new SeismicApplC, 16000);
        m_pModel = static_cast<QuakepinModelC*>(m_pApplication->GetModel());
        m_pConfig = m_pModel->GetConfigModel();
        m_pConfig->SetNextPointUse(0);
    }
    // Takes the first zone file, goes on to the line page, switches the tracks on and types the
    // name. The second lets the target settle, and the messages are dropped so that a test counts
    // its own.
    void BeginTrack(const std::string& track)
    {
        Act(R"([["Open", "#1"]])");
        Act(R"([["Choose", "#0", 0], ["Key", 0]])");
        Act(R"([["Key", 0]])");
        Act(R"([["Toggle", "#0"], ["Enter", "#1", ")" + track + R"("], ["Key", 0]])");
        m_clock.Pass(1000);
        TakeMessages();
    }

    // Clockwise and closed, as a shapefile has its outer rings: the fifth point repeats the first.
    static RingT MakeBox(double west, double east, double south, double north)
    {
        return {{EAST + west, NORTH + south},
                {EAST + west, NORTH + north},
                {EAST + east, NORTH + north},
                {EAST + east, NORTH + south},
                {EAST + west, NORTH + south}};
    }

    static void AddPeg(int id, double east, double north, int coordinateClass = SDI::PositionC::CC_Control)
    {
        ODM::DbDatabaseC* const job = GetJob(ABL::AppSystemInfoC::JM_DataJob);
        SDI::PositionC position;
        position.SetCoordinateClass(coordinateClass);
        position.SetCRS({SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric});
        position.SetCoordinates({NORTH + north, EAST + east, 400});
        ODM::DbTechnicalPointC::Create(job, ODM::DbAbstractPointC::Create(job, StringC(std::to_string(id))), position);
    }

    static void OpenList()
    {
        const auto ctrls = GetScreen()["ctrls"];
        const auto point = std::ranges::find_if(ctrls, [](const auto& ctrl) { return ctrl["label"] == "Point"; });
        Act(R"([["Open", )" + (*point)["handle"].dump() + "]]");
    }

    void Walk(double east, double north)
    {
        // The second that passes gives the program the new place before the next key.
        m_world.PlaceRover(EAST + east, NORTH + north, 400);
        m_clock.Pass(1000);
    }

    // Answers are bits: a function key is the bit of its number, while 4 and 8 are passed directly
    // elsewhere for yes and no.
    static void AnswerWithKey(int key) { GUI::ScreenC::Instance()->AnswerNext(1 << key); }
    std::string GetTarget() const { return m_pModel->GetTargetId().ToUtf8(); }

    static std::string GetAnnotation(const StringC& pointId, int index)
    {
        StringC text;
        const auto point = ODM::DbTechnicalPointC::Find(GetJob(), pointId);
        EXPECT_FALSE(point.IsNull()) << pointId;
        ODM::DbTechnicalPointGenResultAccessorC(point).GetPointAnnotation(index, text);
        return text.ToUtf8();
    }

    UtmC m_system;
    std::string m_zones;  ///< the folder with their files
    SeismicApplC* m_pApplication;
    QuakepinModelC* m_pModel;
    ConfigModelC* m_pConfig;
};

// In these tests key 2 stores a point, key 1 takes the nearest peg left, key 4 goes on to the
// following one and key 10 turns the direction.
TEST_F(SeismicTest, ACrewStakesATrackThroughAMeadow)
{
    m_pConfig->SetPosCheckUse(0);
    m_pConfig->m_nOffsetCheck = 0;
    m_pConfig->m_lines.m_bLineWidthReminder = true;
    BeginTrack("12");
    EXPECT_EQ(GetTarget(), "1201");
    // 1202 stands at 10 m, so this is 1 m beside it.
    Walk(11, 20);
    Act(R"([["Key", 1]])");
    EXPECT_EQ(GetTarget(), "1202");

    // A metre off: a note, the line width, and only then the question about the next point.
    AnswerWithKey(GUI::F1);
    // The queued F1 is used up only when both pages are closed: it lets 1203 stay the target
    // although it lies in the meadow.
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetTitle(), "Note of an offset point");
    EXPECT_EQ(GetAnnotation(L"1202", 0), "OFFSET") << "the battery may fall out now";
    EXPECT_EQ(GetAnnotation(L"1202", 3), "2.000 m");
    EXPECT_EQ(GetTarget(), "1203");
    Act(R"([["Enter", "#0", "STONE"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Line width");
    EXPECT_EQ(std::ranges::count(TakeMessages(), 8009U), 0);
    // "3.000 m", a blank and 17 characters make 25, and the page stays open; with "rocky" it is
    // 13.
    Act(R"([["Enter", "#0", "3"], ["Toggle", "#1"], ["Enter", "#2", "17 characters ..."], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Line width") << "3.000 m and this text are too long for an annotation";
    Act(R"([["Enter", "#2", "rocky"], ["Key", 0]])");
    EXPECT_EQ(std::ranges::count(TakeMessages(), 8009U), 1);
    EXPECT_EQ(GetAnnotation(L"1202", 0), "STONE");
    EXPECT_EQ(GetAnnotation(L"1202", 1), "");
    EXPECT_EQ(GetAnnotation(L"1202", 3), "3.000 m rocky");

    // In the meadow: first not stored, then stored all the same, with the width and without a question for it.
    Walk(20, 20);
    // Here F1 declines and nothing is stored, so the count stays at 1; F2 then stores in spite of
    // the zone.
    AnswerWithKey(GUI::F1);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(CountPoints(), 1);
    AnswerWithKey(GUI::F2);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetAnnotation(L"1203", 1), "0_Meadow");
    EXPECT_EQ(GetAnnotation(L"1203", 3), "3.000 m rocky");
    EXPECT_NE(GetTarget(), "1203");

    // 1201, 1204 and 1205 are left. Walking to the target's own place makes the loop independent
    // of their order.
    for (int left = 0; left < 3; ++left) {
        Walk(m_pModel->GetTargetPosition().GetEasting() - EAST, 20);
        Act(R"([["Key", 2]])");
        if (GetTitle() == "Line width") {
            Act(R"([["Key", 0]])");
        }
    }
    EXPECT_EQ(CountPoints(), 5);
    EXPECT_EQ(GetTarget(), "") << "nothing is left of the track";
}

TEST_F(SeismicTest, APegThatIsSetAnewHasNoNotesOfTheOldPlace)
{
    m_pConfig->SetPosCheckUse(0);
    m_pConfig->m_nOffsetCheck = 0;
    m_pConfig->m_zones.m_bZoneControlCheck = false;
    BeginTrack("12");
    auto* const screen =
        static_cast<STO::StakeoutControllerC*>(m_pApplication->GetController(SeismicApplC::CTL_Seismic));
    const auto stake = [&](double east) {
        // A staked peg is no longer proposed, so it is chosen through the selection.
        const auto point = ODM::DbTechnicalPointC::Find(screen->GetStakeoutJob(), L"1202");
        screen->GetPointSelection()->SetPoint(point);
        Walk(east, 20);
        Act(R"([["Key", 2]])");
    };
    AnswerWithKey(GUI::F2);
    // 16 m east is 6 m beside 1202 and 1 m inside the meadow, which begins at 15, so both notes
    // are written.
    stake(16);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetAnnotation(L"1202", 0) + GetAnnotation(L"1202", 1), "OFFSET0_Meadow");
    ODM::DbTechnicalPointGenResultAccessorC(ODM::DbTechnicalPointC::Find(GetJob(), L"1202"))
        .SetPointAnnotation(2, L"rock");
    // At the peg itself neither note applies: entries 0 and 1 are emptied, while entry 2, set by
    // hand, stays.
    stake(10);
    EXPECT_EQ(GetAnnotation(L"1202", 0) + GetAnnotation(L"1202", 1) + GetAnnotation(L"1202", 2), "rock");
}

TEST_F(SeismicTest, ATypedAzimuthHoldsForItsTarget)
{
    BeginTrack("11");
    // In gons, 400 to the circle: the track runs due east, which is pi / 2 or 100.
    const auto getAzimuth = [this] { return std::lround(m_pModel->m_dLineAzimuth * 200 / M_PI); };
    EXPECT_EQ(getAzimuth(), 100);
    Act(R"([["Tab", 1]])");
    Act(R"([["Enter", 1, "50"], ["Tab", 0]])");
    Act(R"([["Key", 1]])");  // the nearest is the same
    EXPECT_EQ(GetTarget(), "1101");
    EXPECT_EQ(getAzimuth(), 50);
    Act(R"([["Key", 4]])");
    EXPECT_EQ(getAzimuth(), 100);
}

TEST_F(SeismicTest, ATypedCorrectionOutlastsALookAtTheSettings)
{
    BeginTrack("11");
    Act(R"([["Tab", 1], ["Focus", 1], ["Key", 3]])");
    // Key 6 opens the settings with the correction still unconfirmed. Escape leads back to it, and
    // 100 - 20 makes 80.
    Act(R"([["Enter", "#1", "-20"], ["Key", 6]])");
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Azimuth correction");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(std::lround(m_pModel->m_dLineAzimuth * 200 / M_PI), 80);
}

TEST_F(SeismicTest, TheSlopeDistanceIsThatToTheLastPeg)
{
    BeginTrack("11");
    Act(R"([["Tab", 1]])");
    // Field 5 names the peg from which field 6 measures; it follows the peg staked last.
    for (const char* const peg : {"1101", "1102"}) {
        Walk(m_pModel->GetTargetPosition().GetEasting() - EAST, 0);
        Act(R"([["Key", 2]])");
        EXPECT_EQ(GetText(5), peg);
    }

    // Another one that the surveyor has chosen stays, wherever it stands.
    Act(R"([["Choose", 5, "1101"]])");
    auto* const screen =
        static_cast<STO::StakeoutControllerC*>(m_pApplication->GetController(SeismicApplC::CTL_Seismic));
    screen->GetPointSelection()->SetPoint(ODM::DbTechnicalPointC::Find(screen->GetStakeoutJob(), L"1101"));
    // Staked again 0.04 m beside its design. From 3.04 the distance to the peg is 3.000; to the
    // design it would be 3.040.
    Walk(0.04, 0);
    GUI::ScreenC::Instance()->AnswerNext(4);  // it replaces the one before
    Act(R"([["Key", 2]])");
    Walk(3.04, 0);
    EXPECT_EQ(GetText(5) + " " + GetText(6), "1101 3.000");

    // So he may choose one that was staked since.
    screen->GetPointSelection()->SetPoint(ODM::DbTechnicalPointC::Find(screen->GetStakeoutJob(), L"1103"));
    Act(R"([["Key", 2]])");
    for (const char* const peg : {"1103", "1102"}) {  // the second one was the last when he chose himself
        Act(R"([["Choose", 5, ")" + std::string(peg) + R"("], ["Tab", 0], ["Tab", 1]])");
        EXPECT_EQ(GetText(5), peg);
    }
}

TEST_F(SeismicTest, WhoStandsInAZoneIsTold)
{
    const auto getInfo = [] { return GetScreen()["info"].get<std::string>(); };
    BeginTrack("11");
    m_clock.Pass(5000);
    EXPECT_EQ(getInfo(), "");
    // The middle of the meadow, 20 m from track 11: the rover's place counts here, not the
    // target's.
    Walk(20, 20);
    m_clock.Pass(2000);
    EXPECT_EQ(getInfo(), "In zone: 0_Meadow");
    EXPECT_EQ(m_pModel->m_vecHighlightedZones.size(), 1U);

    // Anew at every fourth check, as long as he stays.
    TakeMessages();
    // Two messages in 16 s are one in 8 s, so the fourth of checks that come every 2 s.
    m_clock.Pass(16000);
    EXPECT_EQ(TakeMessages().size(), 2U);
    Walk(20, 50);
    m_clock.Pass(2000);
    EXPECT_TRUE(m_pModel->m_vecHighlightedZones.empty());
}

TEST_F(SeismicTest, ATapOnAnotherTrackLeadsThere)
{
    BeginTrack("12");
    auto* const screen =
        static_cast<STO::StakeoutControllerC*>(m_pApplication->GetController(SeismicApplC::CTL_Seismic));
    const auto tap = [&](const wchar_t* id) {
        const auto point = ODM::DbTechnicalPointC::Find(screen->GetStakeoutJob(), id);
        screen->GetGsvCtrl()->Tap(GSV::ObjectKeyC{screen->GetStakeoutJob(), GSV::OT_Point, point.GetUniqueId()});
        OS::EventLoopC::Get().ProcessPending();
    };
    const auto getNeighbours = [this] {
        return m_pModel->m_tracks.m_strPrevious.ToUtf8() + " " + m_pModel->m_tracks.m_strName.ToUtf8() + " " +
               m_pModel->m_tracks.m_strNext.ToUtf8();
    };
    EXPECT_EQ(getNeighbours(), "11 12 13");
    constexpr int no = 8, yes = 4;
    GUI::ScreenC::Instance()->AnswerNext(no);
    tap(L"1305");
    EXPECT_EQ(GetTarget(), "1201");

    // From the far end back, and the pond on it is known.
    GUI::ScreenC::Instance()->AnswerNext(yes);
    tap(L"1305");
    EXPECT_EQ(GetTarget(), "1305");
    // Entered from its far end, track 13 is walked backwards: nothing lies before it, and 12
    // follows.
    EXPECT_EQ(getNeighbours(), " 13 12");
    TakeMessages();
    AnswerWithKey(GUI::F2);
    // From 1305 the next would be 1304 in the pond. F2 passes it by and 1303 becomes the target.
    Act(R"([["Key", 4]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8009});
    EXPECT_EQ(GetTarget(), "1303");

    Act(R"([["Key", 10]])");
    EXPECT_EQ(getNeighbours(), "12 13 ");
    // F1 accepts 1304 this time, and that answer is remembered for the turn below.
    AnswerWithKey(GUI::F1);
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTarget(), "1304");
    TakeMessages();
    Act(R"([["Key", 10]])");
    EXPECT_TRUE(TakeMessages().empty()) << "he knows that 1304 lies in the pond";
}

TEST_F(SeismicTest, AfterAPowerCutTheCrewGoesOnWhereItWas)
{
    BeginTrack("12");
    Act(R"([["Key", 2]])");
    Act(R"([["Key", 10]])");  // turned
    // The same number as in Open. Values have to be read in the order and with the types in which
    // they were written, and the chain of && stops at the first failure.
    CPI::ConfigSetArchiveC archive(16000, 3);
    StringC file, track;
    short device = 0, kind = 0, direction = 0;
    bool isOnTracks = false;
    EXPECT_TRUE(archive.Load() && archive.Read(file) && archive.Read(device) && archive.Read(kind) &&
                archive.Read(isOnTracks) && archive.Read(track) && archive.Read(direction));
    EXPECT_EQ(track.ToUtf8(), "12");
    EXPECT_EQ(direction, 1);

    Act(R"([["Key", 10]])");
    const auto restart = [this] {
        End();
        Open();
        // Both pages are confirmed as they come up, with the choices kept from before.
        Act(R"([["Key", 0]])");
        Act(R"([["Key", 0]])");
        m_clock.Pass(1000);
    };
    restart();
    EXPECT_EQ(GetTarget(), "1202") << "1201 is staked";

    AnswerWithKey(GUI::F2);  // round the meadow
    Act(R"([["Key", 4]])");
    // 1204 is staked here, 1 m off. After the restart 1205 is expected; 1202 and 1203 are still
    // unstaked, but were left out on the way.
    Walk(31, 20);
    Act(R"([["Key", 2]])");
    restart();
    EXPECT_EQ(GetTarget(), "1205") << "not back to those left out";
}

TEST_F(SeismicTest, APointPassedByIsNotProposedAgain)
{
    BeginTrack("12");
    // Beginning at the end of the track leaves nothing ahead of 1205, so the way turns back to
    // 1204.
    Walk(40, 20);
    Act(R"([["Key", 1]])");
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetTarget(), "1204");
    Walk(30, 20);
    AnswerWithKey(GUI::F2);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetTarget(), "1202") << "1203 lies in the meadow, and behind it all is staked";
    // 1 m short of the meadow. 1203 is 6 m away and 1201 is 14 m, yet the refused one is not
    // offered again.
    Walk(14, 20);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetTarget(), "1201") << "though 1203 is nearer";
    Walk(1, 20);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetTarget(), "");
}

TEST_F(SeismicTest, TheWayBackLeadsPastTheMeadowToo)
{
    BeginTrack("12");
    Act(R"([["Key", 4]])");
    Walk(10.1, 20);
    AnswerWithKey(GUI::F2);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetTarget(), "1204") << "1203 lies in the meadow";
    Act(R"([["Key", 10]])");
    // Turned round, 1203 comes up again and is refused again. Behind it 1202 is staked, which
    // leaves 1201.
    AnswerWithKey(GUI::F2);
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTarget(), "1201") << "1204 is nearer, but he comes from there";
}

TEST_F(SeismicTest, FromTheEndOfTheTrackTheWayBackLeadsToWhatIsLeft)
{
    BeginTrack("12");
    // One answer is enough for the loop: the question comes once, after 1202, and the refused 1203
    // does not return.
    AnswerWithKey(GUI::F2);
    for (const double east : {0, 10, 30, 40}) {
        Walk(east, 20);
        Act(R"([["Key", 2]])");
    }
    EXPECT_EQ(GetTarget(), "") << "1203 lies in the meadow";
    // The turn makes the refused peg a candidate again; this time F1 takes it.
    AnswerWithKey(GUI::F1);
    Act(R"([["Key", 10]])");
    EXPECT_EQ(GetTarget(), "1203") << "1205 comes first, but is staked";
}

TEST_F(SeismicTest, APositionLostWhileStoringDoesNotEndTheTrack)
{
    BeginTrack("12");
    // Key 0 comes while there still is a position; the solution is gone before key 2. One point is
    // stored all the same, and the target moves on.
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    m_world.SetSolution(0, 0, 0);
    m_clock.Pass(1000);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(CountPoints(), 1);
    EXPECT_EQ(GetTarget(), "1202");
}

TEST_F(SeismicTest, WithoutTracksTheWholeListTurns)
{
    // 4 is yes. No track is chosen after it, so key 4 steps through the list of all pegs.
    GUI::ScreenC::Instance()->AnswerNext(4);  // without zones
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    const auto step = [this] {
        Act(R"([["Key", 4]])");
        return GetTarget();
    };
    EXPECT_EQ(GetTarget(), "1101");
    EXPECT_EQ(step(), "1102");
    EXPECT_EQ(step(), "1103");
    // Turning keeps the target; it is the next step that goes the other way.
    Act(R"([["Key", 10]])");
    EXPECT_EQ(GetTarget(), "1103");
    EXPECT_EQ(step(), "1102");
    Act(R"([["Key", 10]])");
    EXPECT_EQ(step(), "1103");
}

TEST_F(SeismicTest, WhatWasMeasuredBesideADesignIsNotOnTheLine)
{
    End();
    Activate("Site", ABL::AppSystemInfoC::JM_DataJob);  // measured into as well
    // 1 and 3 are designs on a line due east; 5, 2 and 4 were measured 30 m north of it. If one of
    // them counted as a neighbour, the azimuth would leave pi / 2.
    AddPeg(5, 20, 30, SDI::PositionC::CC_Measured);
    AddPeg(1, 0, 0);
    AddPeg(2, 3, 30, SDI::PositionC::CC_Measured);
    AddPeg(3, 10, 0);
    AddPeg(4, 5, 30, SDI::PositionC::CC_Measured);
    Open();
    GUI::ScreenC::Instance()->AnswerNext(4);  // without zones
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    ODM::DbTechnicalPointC::Find(GetJob(ABL::AppSystemInfoC::JM_DataJob), L"4")->Delete();  // as in another list
    for (const char* const target : {"1", "3"}) {
        EXPECT_EQ(GetTarget(), target);
        EXPECT_NEAR(m_pModel->m_dLineAzimuth, M_PI / 2, 1e-9) << target;
        Act(R"([["Key", 4]])");
    }
}

TEST_F(SeismicTest, TheSlopeDistanceIsThatToThePegBesideItsDesign)
{
    End();
    Activate("Site", ABL::AppSystemInfoC::JM_DataJob);  // measured into as well
    AddPeg(1, 0, 0);
    AddPeg(2, 10, 0);
    Open();
    GUI::ScreenC::Instance()->AnswerNext(4);  // without zones
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    // Design and staked peg are both called 1 in the same job. The peg stands at 0.3, so from 4
    // the distance is 3.700; to the design it would be 4.000.
    Walk(0.3, 0);
    Act(R"([["Key", 2]])");
    Walk(10, 0);
    Act(R"([["Key", 2]])");
    Act(R"([["Tab", 1]])");
    Act(R"([["Choose", 5, "1"]])");
    Walk(4, 0);
    EXPECT_EQ(GetText(5) + " " + GetText(6), "1 3.700");
}

TEST_F(SeismicTest, ADeletedPegIsStakedAnew)
{
    BeginTrack("11");
    Walk(0, 0);
    Act(R"([["Key", 2], ["Key", 1]])");
    EXPECT_EQ(GetTarget(), "1102") << "the nearest one that is left";
    const auto target = ODM::DbTechnicalPointC::Find(GetJob(ABL::AppSystemInfoC::JM_DataJob), L"1101");
    // Clears just the staked mark of the design. The rover is still at its place, so 1101 is the
    // nearest again.
    target->SetFlags(0, ODM::DbTechnicalPointC::FL_Staked);  // as when the list of points deletes its peg
    Act(R"([["Key", 1]])");
    EXPECT_EQ(GetTarget(), "1101");
}

TEST_F(SeismicTest, ThePointThatWasRefusedLastIsNoTarget)
{
    AddPeg(1306, 30, 40);  // in the pond
    Act(R"([["Open", "#1"]])");
    Act(R"([["Choose", "#0", 0], ["Key", 0]])");
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    // Fifteen steps lead through all 16 pegs from the first. The question comes before 1203, 1304
    // and 1306; F1 accepts the first two and F2 refuses the last, so no target is left at the end.
    for (int i = 1; i < 16; ++i) {
        if (const std::string before = GetTarget(); before == "1202" || before == "1303") {
            AnswerWithKey(GUI::F1);
        } else if (before == "1305") {
            AnswerWithKey(GUI::F2);
        }
        Act(R"([["Key", 4]])");
    }
    EXPECT_EQ(GetTarget(), "");

    // The other way round the refused one comes first, and is asked about again.
    TakeMessages();
    AnswerWithKey(GUI::F2);
    Act(R"([["Key", 10]])");
    EXPECT_EQ(TakeMessages().at(0), 8009U);
    EXPECT_NE(GetTarget(), "1306");
}

TEST_F(SeismicTest, TheFirstScreenTellsAndChangesWhosePointsAreStaked)
{
    const auto isStaked = [](const char* job) {
        return GetScreen()["text"].get<std::string>().find(job) != std::string::npos;
    };
    EXPECT_TRUE(isStaked("Tracks"));
    Act(R"([["Key", 1]])");
    Act(R"([["Open", "#0"]])");
    Act(R"([["Choose", "#0", "Site"]])");
    Act(R"([["Key", 0]])");
    EXPECT_TRUE(isStaked("Site"));
    EXPECT_EQ(m_pModel->m_oControlJob.GetDatabase(), GetJob());
}

TEST_F(SeismicTest, TheTargetOutlastsALookAtTheControlJobButNoOtherOne)
{
    BeginTrack("12");
    // Two escapes lead back to the first page, where key 1 opens the choice of the job. Leaving
    // that by escape keeps the target; choosing another job drops it.
    Act(R"([["Escape"]])");
    Act(R"([["Escape"]])");
    Act(R"([["Key", 1]])");
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTarget(), "1201");
    Act(R"([["Key", 1]])");
    Act(R"([["Open", "#0"]])");
    Act(R"([["Choose", "#0", "Site"]])");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTarget(), "");
}

TEST_F(SeismicTest, ATargetThatIsMovedIntoAZoneIsAskedAbout)
{
    BeginTrack("12");
    EXPECT_EQ(GetTarget(), "1201");
    const auto target = ODM::DbTechnicalPointC::Find(GetJob(ABL::AppSystemInfoC::JM_DataJob), L"1201");
    SDI::PositionC position = target->GetPosition();
    position.SetCoordinates({NORTH + 20, EAST + 20, 400});
    AnswerWithKey(GUI::F1);
    // Moves the design into the meadow behind the program's back. It finds out as time passes, so
    // the answer is queued before.
    target->SetPosition(position);
    m_clock.Pass(2000);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8009});
}

TEST_F(SeismicTest, ATrackHasWhatIsTypedCorrectedAndDeletedInItsList)
{
    BeginTrack("12");
    OpenList();
    Act(R"([["Key", 1]])");
    // Fields 5480, 5114 and 5113 take name, east and north: 1206 comes to (22, 24), inside the
    // meadow that ends at 25.
    Act(R"([["Enter", 5480, "1206"], ["Enter", 5114, "600022"], ["Enter", 5113, "5200024"], ["Key", 0]])");
    AnswerWithKey(GUI::F1);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTarget(), "1206");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8009}) << "it lies in the meadow";

    OpenList();
    // Row 4, counted from 0, is 1205, which moves to 60 m east. The target 1206 is not touched by
    // it.
    Act(R"([["Choose", "#0", 4], ["Key", 2]])");
    Act(R"([["Enter", 5114, "600060"], ["Key", 0]])");
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTarget(), "1206");
    Walk(55, 20);
    Act(R"([["Key", 1]])");
    EXPECT_EQ(GetTarget(), "1205");

    const auto getAzimuth = [this] { return std::lround(m_pModel->m_dLineAzimuth * 200 / M_PI); };
    // From 1201 at (0, 20) to 1206 at (22, 24) it is 22 m east and 4 m north, which is about 88.55
    // gons.
    EXPECT_EQ(getAzimuth(), 89);
    OpenList();
    ODM::DbTechnicalPointC::Find(GetJob(ABL::AppSystemInfoC::JM_DataJob), L"1206")->Delete();
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTarget(), "1205");
    EXPECT_EQ(getAzimuth(), 100) << "the line ends at 1205 again";
}

TEST_F(SeismicTest, WhoTypesAPointBesideAMeadowIsNotLedBackIntoIt)
{
    const auto choose = [](const char* id, const char* north) {
        OpenList();
        Act(R"([["Key", 1]])");
        // The east is fixed at 20 m, so the north alone decides: 30 lies 5 m beyond the meadow, 24
        // inside it.
        Act(R"([["Enter", 5480, ")" + std::string(id) + R"("], ["Enter", 5114, "600020"], ["Enter", 5113, ")" + north +
            R"("], ["Key", 0]])");
        Act(R"([["Key", 0]])");
    };
    BeginTrack("12");
    Walk(11, 20);
    Act(R"([["Key", 1]])");
    AnswerWithKey(GUI::F2);
    Act(R"([["Key", 2]])");
    choose("1203A", "5200030");
    EXPECT_EQ(GetTarget(), "1203A");
    Walk(20, 30);
    Act(R"([["Key", 2]])");
    // From (20, 30) it is 10 m to 1203 and about 14 m to 1204. 1203 was refused with F2 and stays
    // out.
    EXPECT_EQ(GetTarget(), "1204") << "though 1203 is nearer";

    TakeMessages();
    AnswerWithKey(GUI::F1);
    choose("Spare", "5200024");
    EXPECT_EQ(GetTarget(), "Spare") << "of no track";
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8009}) << "it lies in the meadow";
}

TEST_F(SeismicTest, AJobWithoutClosedLinesIsNotTakenForSafety)
{
    constexpr int no = 8, yes = 4;
    // Entry 3 takes the zones from a job. Tracks holds pegs but no closed line, so the program
    // asks whether to go on without zones.
    Act(R"([["Choose", "#0", 3], ["Open", "#3"]])");
    Act(R"([["Choose", "#3", "Tracks"]])");
    GUI::ScreenC::Instance()->AnswerNext(no);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8000});
    EXPECT_EQ(GetTitle(), "Exclusion zones");
    GUI::ScreenC::Instance()->AnswerNext(yes);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Line");
    EXPECT_FALSE(m_pModel->m_bZonesActive);
}

TEST_F(SeismicTest, ZonesOfAJobNeedItsGridNotItsName)
{
    // Equal grids under different names: the zones are shown without a message.
    TST::SetUtm32(GetJob(), "UTM32N");
    TST::SetUtm32(GetJob(ABL::AppSystemInfoC::JM_DataJob), "UTM 32");
    Act(R"([["Choose", "#0", 3], ["Open", "#3"]])");
    Act(R"([["Choose", "#3", "Site"]])");
    Act(R"([["Key", 3]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());
    EXPECT_EQ(GetTitle(), "Site") << "its zones";
    Act(R"([["Escape"]])");

    const auto projection = GetJob()->GetJob()->GetCoordinateSystem()->GetProjection();
    CVT::ProjectionC neighbour = projection->GetProjection();
    // Now the zone number alone differs, and that is enough for message 8015.
    neighbour.zoneNumber = 33;
    projection->SetProjection(neighbour);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8015});
}

TEST_F(SeismicTest, NobodyStakesOnWithoutTheZones)
{
    BeginTrack("12");
    // Toggling the entry in the settings makes the zones be read anew, which fails without this
    // file. The shapefile is still there, so they can be read again on the way back.
    std::filesystem::remove(m_zones + "/Site.xnz");
    Act(R"([["Key", 6]])");
    Act(R"([["Tab", 1]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Toggle", "#4"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8002});
    EXPECT_EQ(GetTitle(), "Line");
    Act(R"([["Escape"]])");
    Act(R"([["Key", 0]])");  // the zones are read again
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Quakepin");
}

TEST_F(SeismicTest, AsksAboutZonesThatLieElsewhere)
{
    constexpr int no = 8, yes = 4;
    // A box around all pegs would now reach from 600000 to 3600000 east and hold the zones in
    // feet, at about 1968570. Question 8020 must come all the same.
    AddPeg(9, 3e6, 2e7);  // typed wrongly, far beyond the zones that follow
    const auto choose = [this](double scale) {
        RingT ring = MakeBox(15, 25, 15, 25);
        for (VertexT& corner : ring) {
            corner = {scale * corner.m_dX, scale * corner.m_dY};
        }
        std::filesystem::remove(m_zones + "/Site.xnz");
        WriteShapefile(m_zones + "/Site", {{ring}}, {"Meadow"});
        Act(R"([["Open", "#1"]])");
        Act(R"([["Choose", "#0", 0], ["Key", 0]])");
        TakeMessages();
    };
    choose(1e-5);  // as if in degrees
    GUI::ScreenC::Instance()->AnswerNext(no);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8019});
    EXPECT_EQ(GetTitle(), "Exclusion zones");
    choose(1 / 0.3048);  // in feet
    GUI::ScreenC::Instance()->AnswerNext(no);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8020});
    EXPECT_EQ(GetTitle(), "Exclusion zones");
    GUI::ScreenC::Instance()->AnswerNext(yes);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Line");
    TakeMessages();

    UTL::UtilitySettingsC::Get().SetDistanceUnit(1);
    Act(R"([["Escape"]])");
    // Twice, because a declined question has to come again and must not count as answered.
    for (int times = 0; times < 2; ++times) {
        GUI::ScreenC::Instance()->AnswerNext(no);
        Act(R"([["Key", 0]])");
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8021}) << "the same file, but read in feet";
    }
    // The settings are shared, so the unit is put back for the tests that follow.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
}

TEST_F(SeismicTest, ZonesOfAWarningCanBeLookedAt)
{
    BeginTrack("12");
    Walk(20, 20);
    AnswerWithKey(GUI::F4);
    // F4 opens the list of zones instead of deciding. After it is closed the question still needs
    // its answer, the F2 below.
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetTitle(), "Zones here");
    EXPECT_EQ(GetRows(), "0");
    Walk(200, 200);  // while he reads
    AnswerWithKey(GUI::F2);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetAnnotation(L"1201", 1), "0_Meadow");
    const SDI::PositionC stored = STO::ToGrid(ODM::DbTechnicalPointC::Find(GetJob(), L"1201")->GetPosition());
    EXPECT_NEAR(stored.GetEasting(), EAST + 20, 0.001) << "where he was warned";
}

TEST_F(SeismicTest, SettingsAndChoicesOutlastTheProgram)
{
    BeginTrack("12 ");  // with a blank of the keyboard
    Act(R"([["Key", 6]])");
    Act(R"([["Tab", 1]])");
    Act(R"([["Enter", "#3", "500"], ["Toggle", "#4"], ["Tab", 5]])");
    Act(R"([["Toggle", "#0"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Quakepin");
    // What was typed before an escape is gone.
    Act(R"([["Key", 6]])");
    Act(R"([["Tab", 1]])");
    Act(R"([["Enter", "#3", "700"], ["Tab", 0]])");
    Act(R"([["Escape"]])");
    End();
    Open();
    EXPECT_EQ(GetText("#1"), "Site");
    EXPECT_EQ(m_pConfig->m_zones.m_dNavigationRadius, 500);
    EXPECT_TRUE(m_pConfig->m_zones.m_bKeepOutline);
    EXPECT_TRUE(m_pConfig->GetLogOn());
    EXPECT_EQ(m_pConfig->m_lines.m_strTrack, StringC("12"));

    // Who only looks at another kind of source has chosen nothing.
    Act(R"([["Choose", "#0", "Zone file"]])");
    End();
    Open();
    EXPECT_EQ(GetText("#1"), "Site");

    // No file is a choice, too.
    Act(R"([["Choose", "#1", "-----"]])");
    End();
    Open();
    EXPECT_EQ(GetText("#1"), "-----");
}

/// Millions of points take seconds.
TEST_F(SeismicTest, WhoWaitsForTheZonesIsTold)
{
    BeginTrack("12");
    m_pConfig->m_zones.m_bKeepOutline = true;  // so that they are read anew
    // Shared with the request, which may outlive this scope. It is posted before GetZones, so that
    // it can run while that call is still reading.
    const auto progress = std::make_shared<nlohmann::json>();
    GUI::ScreenC::Instance()->PostRequest([progress] { *progress = GetScreen()["progress"]; });
    EXPECT_NE(m_pModel->GetZones(), nullptr);
    EXPECT_TRUE(progress->is_object()) << *progress;
}

/// A value of another type in front: none of those behind it is where it is looked for.
TEST_F(SeismicTest, SettingsThatDontFitLeaveTheDefaults)
{
    constexpr int strange = 7;
    m_pConfig->m_zones = {.m_dNavigationRadius = 500, .m_nMaxNavigationZones = 50};
    for (const bool isStrange : {false, true}) {
        SCOPED_TRACE(isStrange);
        CPI::TemporaryArchiveC archive(16000, 1);
        // The extra number shifts what follows, so the settings read no longer fit. Expected are
        // the defaults as a whole, not a mixture.
        if (isStrange) {
            archive.Write(strange);
        }
        m_pConfig->WriteSettings(archive);
        ConfigModelC stored;
        stored.ReadSettings(&archive);
        EXPECT_EQ(stored.m_zones, isStrange ? ConfigModelC::ZoneSettingsT() : m_pConfig->m_zones);
    }
}

TEST_F(SeismicTest, StakedPointsGoIntoTheLog)
{
    StringC folder;
    CPI::Sensor()->GetPath(CPI::SensorC::DE_Internal, CPI::SensorC::ftUserAscii, folder);
    const auto log = API::ToSystemPath(folder + L"Pegs.csv");
    const auto read = [&log] {
        std::ifstream file(log);
        return std::string(std::istreambuf_iterator<char>(file), {});
    };
    m_pConfig->SetLogOn(true);
    m_pConfig->SetLogFile(L"Pegs.csv");
    BeginTrack("11");
    Walk(1, 0);
    Act(R"([["Key", 2]])");
    const std::string first = read();
    // Name, east, north and height: the place of the rover at 1 m, not that of the design at 0.
    EXPECT_TRUE(first.starts_with("1101,600001.000,5200000.000,400.000,,")) << first;

    // The card fails: the point counts all the same, and the crew hears of it.
    std::filesystem::rename(log, log.string() + "x");
    // A folder of the same name makes the log impossible to open for writing.
    std::filesystem::create_directory(log);
    Walk(11, 0);
    TakeMessages();
    Act(R"([["Key", 2]])");
    EXPECT_EQ(CountPoints(), 2);
    EXPECT_TRUE(GetScreen()["info"].get<std::string>().starts_with("Stored in the job, but missing in the log: 1102."));
    std::filesystem::remove(log);
    std::filesystem::rename(log.string() + "x", log);
    Walk(21, 0);
    Act(R"([["Key", 2]])");
    // 1101 and 1103 have their lines; 1102 is not added later.
    EXPECT_EQ(std::ranges::count(read(), '\n'), 2);
}

}  // namespace
