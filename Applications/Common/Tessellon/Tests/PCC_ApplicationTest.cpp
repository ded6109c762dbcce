/*
 * Runs the whole application with a simulated screen, clock and surroundings, and checks that
 * figures, pictures and selections keep up with settings, reference, instrument and job. The
 * fixture starts at the results. From there each Escape goes one step back, to calculation, colour
 * scale, point cloud and choice of reference, and key 0 goes forward and recalculates on the way.
 * Tests send keys with Act, let time pass with m_clock and compare deviations in millimetres. An
 * answer must be queued with AnswerNext before the action that asks for it.
 */
#include "PCC_Application.h"

#include "ABL_JobSpaceController.h"
#include "ABL_SensorUse.h"
#include "ABL_SurveyModel.h"
#include "ABL_SystemState.h"
#include "GMAT_DateTime.h"
#include "GUI_GeospatialViewCtrl.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "ODM_DbImgImage.h"
#include "ODM_DbTechnicalPoint.h"
#include "PCC_AppConfigModel.h"
#include "PCC_ColorScaleTemplates.h"
#include "PCC_PlaneHz.h"
#include "PCC_PlaneHzDrawer.h"
#include "PCC_ReferenceSurveyPage.h"
#include "PCC_ResultsController.h"
#include "PCC_ScanTest.h"
#include "PCC_ScreenTest.h"
#include "PCC_SurveyController.h"
#include "PCC_VectorPointCloud.h"
#include "SDI_Position.h"
#include "TPI_InstrumentSetup.h"

#include <fstream>

namespace {

using PCC::AppConfigModel;
using PCC::AppModel;
using A = PCC::Application;

/// The whole application, with a floor at 100 and points that lie 30 and 20 mm above it and 10 mm below.
class ApplicationTest : public ScreenTestC {
protected:
    ApplicationTest()
    {
        m_world.PlaceStation(1000, 1000, 100, 1.5);
        m_world.SetUpStation("S1");
        Start(&m_application, PCC::AT_AppId);
        auto* floor = new PCC::PlaneHz;
        floor->AddPoint({0, 0, 100}, L"F");
        floor->Calculate();
        floor->SetDrawer(std::make_shared<PCC::PlaneHzDrawer>());
        GetModel().SetReference(floor, L"Floor");
        auto* cloud = new PCC::VectorPointCloud;
        for (const double height : {100.03, 100.02, 99.99}) {
            // The easting grows with the height, which puts the points at 1100.03, 1100.02 and
            // 1099.99, so that each has a place of its own on the map.
            cloud->AddPoint({1000.0 + height, 1000, height});
        }
        GetModel().SetComparedCloud(cloud);
        // Floor and cloud are already in the model, so the first three screens are closed as if
        // the user had continued. Key 0 then leaves the calculation screen and produces the
        // results.
        for (const int screen : {A::CTL_ReferenceSelection, A::CTL_PointCloudBuilder, A::CTL_ColourScale}) {
            m_application.GetController(screen)->Close(EC_KEY_CONT);
        }
        Act(R"([["Key", 0]])");
        EXPECT_EQ(m_application.GetActiveControllerID(), A::CTL_Survey);
    }

    ~ApplicationTest() override
    {
        if (GetModel().HasCompleteResults()) {
            GUI::ScreenC::Instance()->AnswerNext(4);  // it asks whether to end
        }
        // The application deletes itself, so it is closed rather than deleted, and the clock runs
        // once for what is pending. The sensor kind is global and has to go back to Opt for the
        // next test.
        m_application.Close(EC_KEY_QUIT);
        m_clock.Pass(0);
        ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt);
    }

    AppModel& GetModel() { return *m_application.GetAppModel(); }
    PCC::SurveyController& GetSurvey()
    {
        return dynamic_cast<PCC::SurveyController&>(*m_application.GetController(A::CTL_Survey));
    }

    /// Smallest and largest deviation in mm, and how many lie in each class of the colour scale; of the points, and as
    /// the statistics tell them.
    std::string GetFromPoints()
    {
        double least = 1.0;
        double most = -1.0;
        // Covers the three points of the compared cloud. The statistics below also take in
        // measured points, so the two can differ once there are some.
        for (unsigned i = 0; i < 3; ++i) {
            const double distance = GetModel().GetComparedCloud()->GetScalar(PCC::ProjectionData::S_Distance, i);
            least = std::min(least, distance);
            most = std::max(most, distance);
        }
        return Format(least, most);
    }
    std::string GetFromStatistics()
    {
        double least = 0.0;
        double most = 0.0;
        GetModel().GetItemVal(AppModel::MI_MinimumError, least);
        GetModel().GetItemVal(AppModel::MI_MaximumError, most);
        return Format(least, most);
    }
    static std::string Format(double least, double most)
    {
        // Rounding to whole millimetres keeps floating-point noise out of the comparisons.
        return std::to_string(std::lround(least * 1000)) + " to " + std::to_string(std::lround(most * 1000));
    }

    /// As the settings screen does with F1.
    void Change(int item, bool value)
    {
        // Key 6 opens the settings and key 0 accepts them. The value is set in the model between
        // the two, so the application has to notice the change when the screen closes.
        Act(R"([["Key", 6]])");
        EXPECT_EQ(m_application.GetActiveControllerID(), A::CTL_Config);
        GetModel().GetConfigModel()->SetItemVal(item, value);
        Act(R"([["Key", 0]])");
    }

    /// On the screen for the choice of a reference.
    void ChooseFile(const char* points)
    {
        // The file name matters: a reference made from New.pts is called New.
        std::ofstream(IO::Path::ToFilesystemPath(IO::Path::Combine(IO::Utils::ComposePath(1, IO::F_Data), "New.pts")))
            << points;
        Act(R"([["Toggle", 100], ["Key", 0]])");
        // The delimiter x is needed because the text itself contains a closing bracket followed by
        // a quote.
        Act(R"x([["Choose", 29, "Point cloud (PTS)"], ["Key", 0]])x");
    }

    /// With the receiver; it isn't stored yet.
    void Occupy()
    {
        m_world.PlaceRover(600010, 5200010, 402.25);
        ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
        m_clock.Pass(1000);
        // Key 3 switches between results and measuring, so pressing it while already measuring
        // would leave that mode.
        if (!GetSurvey().IsMeasureMode()) {
            Act(R"([["Key", 3]])");
        }
        Act(R"([["Key", 0]])");
        m_clock.Pass(3000);
        Act(R"([["Key", 0]])");
    }

    A& m_application = *new A;  ///< deleted when it has ended
};

TEST_F(ApplicationTest, SettingsHoldForAllFiguresWhereverTheyAreChanged)
{
    EXPECT_EQ(GetFromPoints(), "-10 to 30");
    EXPECT_EQ(GetFromStatistics(), "-10 to 30");
    // Inverting turns 30, 20 and -10 into -30, -20 and 10.
    Change(AppConfigModel::MI_InvertProjectionSign, true);
    EXPECT_EQ(m_application.GetActiveControllerID(), A::CTL_Survey);
    EXPECT_EQ(GetFromPoints(), "-30 to 10");
    EXPECT_EQ(GetFromStatistics(), "-30 to 10");

    // One step before the results, where the reference is shifted as well.
    GUI::ScreenC::Instance()->AnswerNext(4);
    Act(R"([["Escape"]])");
    ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_Calculation);
    // The shift of 0.05 is subtracted from each deviation: 30 - 50 = -20 and -10 - 50 = -60.
    GetModel().SetItemVal(AppModel::MI_UseProjectionOffset, true);
    GetModel().SetItemVal(AppModel::MI_ProjectionOffset, 0.05);
    Change(AppConfigModel::MI_InvertProjectionSign, false);
    EXPECT_EQ(GetFromPoints(), "-60 to -20");
    EXPECT_EQ(GetFromStatistics(), "-60 to -20");
    GetModel().SetItemVal(AppModel::MI_UseProjectionOffset, false);
    Act(R"([["Key", 11], ["Escape"], ["Key", 0]])");  // a look at the tools
    ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_Survey);
    EXPECT_EQ(GetFromPoints(), "-10 to 30");
    EXPECT_EQ(GetFromStatistics(), "-10 to 30");
}

TEST_F(ApplicationTest, ANewReferenceBeginsWithoutTheOldShift)
{
    const auto chooseFile = [this](const char* points) {
        m_application.ChooseReference();
        ChooseFile(points);
        EXPECT_EQ(m_application.GetActiveControllerID(), A::CTL_Survey);
    };
    GUI::ScreenC::Instance()->AnswerNext(4);
    // Toggling the shift on without typing a value uses its preset of 0.05.
    Act(R"([["Escape"], ["Toggle", 47], ["Key", 0]])");
    ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_Survey);
    EXPECT_EQ(GetFromStatistics(), "-60 to -20");

    // Too far apart for a mesh: the old one is still there, with all that belongs to it.
    chooseFile("0 0 100\n5000 0 100\n0 5000 100\n");
    EXPECT_EQ(GetModel().GetItemWStr(AppModel::MI_ReferenceName), StringC("Floor"));
    EXPECT_EQ(GetFromStatistics(), "-60 to -20");
    EXPECT_EQ(GetFromPoints(), "-60 to -20");
    EXPECT_EQ(GetModel().GetProjectionOffset(), 0.05);

    // A square of 2 by 2 around the three points, at the same height of 100 as the floor, so
    // without the shift the first figures return.
    chooseFile("1099 999 100\n1101 999 100\n1099 1001 100\n1101 1001 100\n");
    EXPECT_EQ(GetModel().GetItemWStr(AppModel::MI_ReferenceName), StringC("New"));
    EXPECT_EQ(GetFromStatistics(), "-10 to 30");
    EXPECT_EQ(GetModel().GetProjectionOffset(), 0.0);
}

TEST_F(ApplicationTest, AShiftCountsFromContinueOn)
{
    const auto back = [] {
        GUI::ScreenC::Instance()->AnswerNext(4);
        Act(R"([["Escape"]])");
    };
    back();
    // 30 - 30 = 0 and -10 - 30 = -40.
    Act(R"([["Toggle", 47], ["Enter", 48, "0.03"], ["Key", 0]])");
    EXPECT_EQ(GetFromStatistics(), "-40 to 0");
    back();
    // Escape leaves the screen without taking the 0.01, so going forward again gives the figures
    // for 0.03.
    Act(R"([["Enter", 48, "0.01"], ["Escape"], ["Key", 0], ["Key", 0]])");
    EXPECT_EQ(GetFromStatistics(), "-40 to 0");
    back();
    Act(R"([["Toggle", 47], ["Key", 0]])");
    EXPECT_EQ(GetFromStatistics(), "-10 to 30");
    back();
    // The shift is switched on but not confirmed with key 0. A look at the tools brings the
    // figures up to date, and it must not pick up the pending values.
    Act(R"([["Toggle", 47], ["Enter", 48, "0.01"], ["Escape"], ["Key", 11], ["Escape"]])");
    EXPECT_EQ(GetFromStatistics(), "-10 to 30");
    Act(R"([["Key", 0], ["Key", 0]])");
    EXPECT_EQ(GetFromStatistics(), "-10 to 30");
}

TEST_F(ApplicationTest, PicturesStayUntilSomethingElseIsCompared)
{
    const auto takePicture = [this] {
        // Time passes before and after, so that the time stamp lies clearly between two changes of
        // the comparison. Pictures from before the latest change no longer count.
        m_clock.Pass(1000);
        SDI::ImgImageC picture;
        picture.SetTimeStamp(GMAT::Now());
        ODM::DbImgImageC::Create(GetJob(), picture);
        m_clock.Pass(1000);
    };
    const auto countPictures = [this] {
        GetModel().m_Images.Collect();
        return GetModel().m_Images.GetCount();
    };
    const auto back = [](const char* calls) {
        GUI::ScreenC::Instance()->AnswerNext(4);
        Act(calls);
    };
    const auto goOnWithMeasuredPoints = [&back] {
        back(R"([["Escape"], ["Escape"], ["Escape"]])");
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);  // not anew
        Act(R"([["Toggle", 4], ["Key", 0]])");
        Act(R"([["Key", 0], ["Key", 0]])");
    };
    takePicture();
    // Going back and forward with nothing changed is still the same comparison, so the picture
    // stays. The shift in the next step makes it another one.
    back(R"([["Escape"], ["Key", 0]])");
    EXPECT_EQ(countPictures(), 1U);
    back(R"([["Escape"], ["Toggle", 47], ["Key", 0]])");
    EXPECT_EQ(countPictures(), 0U);

    m_world.PlacePrism("T1", 1010, 1000, 100.02);
    m_world.AimAt("T1");
    Act(R"([["Key", 3], ["Key", 0]])");
    m_clock.Pass(5000);
    Act(R"([["Key", 3]])");
    takePicture();
    // The first time, the choice of measured points is new and starts another comparison. The
    // second time it is the same choice, so the picture stays.
    goOnWithMeasuredPoints();
    EXPECT_EQ(countPictures(), 0U);  // it shows the other points as well
    takePicture();
    goOnWithMeasuredPoints();
    EXPECT_EQ(countPictures(), 1U);

    const auto measured = ODM::DbTechnicalPointExtentC(GetJob()).Find(GetModel().GetSurveyCloud()->GetId(0));
    SDI::PositionC corrected = measured->GetPosition();
    // Changes the position in the job alone; the look at the tools takes it into the figures.
    // 100.03 is 30 mm above the floor, less the shift of 50 makes -20, and as the sole point it is
    // both minimum and maximum.
    corrected.SetCoordinates(PCC::Point{1010, 1000, 100.03}.ToSensorPoint());
    measured->SetPosition(corrected);
    Act(R"([["Key", 11], ["Escape"]])");
    EXPECT_EQ(GetFromStatistics(), "-20 to -20");  // of the shifted reference
    EXPECT_EQ(countPictures(), 1U);

    const char* const other = "1099 999 100\n1101 999 100\n1099 1001 100\n1101 1001 100\n";
    m_application.ChooseReference();
    ChooseFile(other);
    EXPECT_EQ(countPictures(), 0U);
    takePicture();
    back(R"([["Escape"], ["Escape"], ["Escape"], ["Escape"]])");
    ChooseFile(other);
    Act(R"([["Escape"]])");  // only a look
    EXPECT_EQ(countPictures(), 1U);
}

TEST_F(ApplicationTest, ALookAtAnotherReferenceKeepsTheResults)
{
    GUI::ScreenC::Instance()->AnswerNext(4);
    Act(R"([["Escape"], ["Escape"], ["Escape"], ["Escape"]])");
    GetModel().m_ReferencePoints = {7};
    // Done twice, because results that were restored after the first look must survive being set
    // aside once more.
    for (int look = 0; look < 2; ++look) {
        ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_ReferenceSelection);
        ChooseFile("1099 999 100\n1101 999 100\n1099 1001 100\n1101 1001 100\n");
        // The new reference is already in the model here, though nothing was compared with it yet.
        // Escape has to bring back the old one together with its points and distances.
        ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_PointCloudBuilder);
        EXPECT_EQ(GetModel().GetItemWStr(AppModel::MI_ReferenceName), StringC("New"));
        Act(R"([["Escape"]])");
        EXPECT_EQ(GetModel().GetItemWStr(AppModel::MI_ReferenceName), StringC("Floor"));
        EXPECT_EQ(GetModel().m_ReferencePoints, std::vector{7U});
        EXPECT_EQ(GetFromPoints(), "-10 to 30");
    }
}

TEST_F(ApplicationTest, WhatIsTappedInABuildingStaysChosenUntilSomethingIsCompared)
{
    GUI::ScreenC::Instance()->AnswerNext(4);
    Act(R"([["Escape"], ["Escape"], ["Escape"]])");
    ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_PointCloudBuilder);
    GetModel().m_TappedElements = {7};
    // Continuing to the colour scale compares nothing yet, so the choice stays. The two steps
    // after it lead to the results and empty it.
    m_application.GetActiveController()->Close(EC_KEY_CONT);
    ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_ColourScale);
    EXPECT_EQ(GetModel().m_TappedElements, std::vector{7U});
    Act(R"([["Key", 0], ["Key", 0]])");
    ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_Survey);
    EXPECT_TRUE(GetModel().m_TappedElements.empty());

    GetModel().m_TappedElements = {7};
    m_application.ChooseReference();
    ChooseFile("1099 999 100\n1101 999 100\n1099 1001 100\n1101 1001 100\n");
    EXPECT_TRUE(GetModel().m_TappedElements.empty());
}

TEST_F(ApplicationTest, ResultsThatComeBackFollowTheSettings)
{
    GUI::ScreenC::Instance()->AnswerNext(4);
    Act(R"([["Escape"], ["Toggle", 47], ["Key", 0]])");
    EXPECT_EQ(GetFromPoints(), "-60 to -20");
    GUI::ScreenC::Instance()->AnswerNext(4);
    Act(R"([["Escape"], ["Escape"], ["Escape"], ["Escape"]])");
    ChooseFile("1099 999 100\n1101 999 100\n1099 1001 100\n1101 1001 100\n");
    // The setting changes while the old results are set aside, so they must be brought up to date
    // when they come back: -30, -20 and 10, each less 50, give -80 to -40.
    Change(AppConfigModel::MI_InvertProjectionSign, true);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetFromPoints(), "-80 to -40");  // the shift goes to the other side
}

TEST_F(ApplicationTest, NoFigureCountsWhatWasDeleted)
{
    std::vector<ODM::DbTechnicalPointRefC> stored;
    auto* measured = new PCC::VectorPointCloud;
    for (const double height : {100.04, 100.05}) {
        const auto id = ODM::DbAbstractPointC::Create(GetJob(), StringC(std::to_string(height)));
        // The records get empty positions; the heights come from the cloud. AddId ties each point
        // to its record, which is how a deleted one is found, so ids have to be added in the order
        // of the points.
        stored.push_back(ODM::DbTechnicalPointC::Create(GetJob(), id, SDI::PositionC()));
        measured->AddPoint({1010, 1000, height});
        measured->AddId(stored.back().GetUniqueId());
    }
    GetModel().SetSurveyCloud(measured);
    const auto lookAtTools = [this] { Act(R"([["Key", 11], ["Escape"]])"); };
    lookAtTools();
    EXPECT_EQ(GetFromStatistics(), "-10 to 50");
    stored[1]->Delete();
    lookAtTools();
    EXPECT_EQ(GetFromStatistics(), "-10 to 40");
    // Here the deletion happens while the choice of a reference is open, and Escape must catch up
    // on it just as the return from the tools does.
    m_application.ChooseReference();
    stored[0]->Delete();
    Act(R"([["Escape"]])");
    EXPECT_EQ(m_application.GetActiveControllerID(), A::CTL_Survey);
    EXPECT_EQ(GetFromStatistics(), "-10 to 30");
}

TEST_F(ApplicationTest, FiguresFollowWhatIsCorrectedInTheJob)
{
    constexpr unsigned referenceMoved = 8023;

    const auto stored = StorePoint("1");
    // Writes to the job and leaves the cloud as it is, so the figures follow once the application
    // reads the position again.
    const auto correct = [&stored](double height) {
        SDI::PositionC position = stored->GetPosition();
        position.SetCoordinates(PCC::Point{1010, 1000, height}.ToSensorPoint());
        stored->SetPosition(position);
    };
    correct(100.04);
    auto* measured = new PCC::VectorPointCloud;
    measured->AddPoint({1010, 1000, 100.04});
    measured->AddId(stored.GetUniqueId());
    GetModel().SetSurveyCloud(measured);
    m_application.ChooseReference();
    correct(100.14);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetFromStatistics(), "-10 to 140");
    Act(R"([["Key", 11]])");
    correct(100.24);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetFromStatistics(), "-10 to 240");
    // The corrected point isn't part of the reference, so this message must not appear.
    EXPECT_EQ(std::ranges::count(TakeMessages(), referenceMoved), 0);

    // The floor lies where this point was.
    GetModel().m_ReferencePoints = {stored.GetUniqueId()};
    m_application.ChooseReference();
    // Now the reference depends on the corrected point, so the message comes, once, and waits for
    // an answer.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Escape"]])");
    EXPECT_EQ(std::ranges::count(TakeMessages(), referenceMoved), 1);

    m_application.ChooseReference();
    correct(100.34);
    // This rectangle reaches from 1000 to 1110, so it lies under the measured point at 1010 as
    // well as under the cloud. The correction made while choosing counts at once, as 340 mm.
    ChooseFile("1000 990 100\n1110 990 100\n1000 1010 100\n1110 1010 100\n");
    EXPECT_EQ(GetFromStatistics(), "-10 to 340");
}

TEST_F(ApplicationTest, TheColourScaleStepChangesTheHistogram)
{
    GUI::ScreenC::Instance()->AnswerNext(4);
    Act(R"([["Escape"], ["Escape"]])");
    ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_ColourScale);
    Change(AppConfigModel::MI_InvertProjectionSign, true);
    ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_ColourScale);
    EXPECT_EQ(GetFromStatistics(), "-30 to 10");
    const std::size_t before = GetModel().m_Histogram.size();
    // The classes follow the stops of the scale, so a scale with another number of classes shows
    // that the histogram was rebuilt.
    Act(R"([["Choose", 1234, 5], ["Key", 0]])");
    ASSERT_EQ(m_application.GetActiveControllerID(), A::CTL_Calculation);
    EXPECT_NE(GetModel().m_Histogram.size(), before);
}

TEST_F(ApplicationTest, AColourScaleIsEditedOnAfterALookAtAnotherPage)
{
    // Turning to another page and back must go on with the same edited scale: its last stop ends
    // at 0.2 rather than 0.1, and one template is stored, not two.
    Act(R"([["Key", 6], ["Tab", 2], ["Key", 2], ["Enter", 1238, "0.1"], ["Tab", 0], ["Tab", 2], ["Enter", 1238, "0.2"]])");
    Act(R"([["Tab", 0], ["Key", 0]])");
    EXPECT_EQ(m_application.GetActiveControllerID(), A::CTL_Survey);
    EXPECT_NEAR(GetModel().GetConfigModel()->m_ColorScale->m_Stops.back().m_dValue, 0.2, 1e-9);
    EXPECT_EQ(PCC::LoadUserTemplates(PCC::AT_AppId).size(), 1u);
}

TEST_F(ApplicationTest, AnotherInstrumentKeepsTheComparison)
{
    // On the results themselves, under the settings and under the tools; the empty text makes an
    // empty list of actions. Each round changes to the instrument that isn't active, so it goes
    // back and forth.
    for (const char* screen : {"", R"(["Key", 6])", R"(["Key", 11])"}) {
        SCOPED_TRACE(screen);
        const int other = ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Gnss) ? ABL::SystemStateC::SK_Opt
                                                                                        : ABL::SystemStateC::SK_Gnss;
        Act(std::string("[") + screen + "]");
        const auto* before = m_application.GetController(A::CTL_Survey);
        ASSERT_TRUE(ABL_SystemState()->SetSensorKind(other));
        m_clock.Pass(0);
        if (*screen != '\0') {
            Act(R"([["Escape"]])");
        }
        EXPECT_EQ(m_application.GetActiveControllerID(), A::CTL_Survey);
        EXPECT_EQ(m_application.GetController(A::CTL_Survey), before);  // with its map, and what is tapped there
        EXPECT_EQ(GetFromStatistics(), "-10 to 30");
    }
    // The new instrument is taken up when measuring begins, after which no other one is pending.
    Act(R"([["Key", 3]])");
    EXPECT_FALSE(GetSurvey().IsOtherInstrumentChosen());
    EXPECT_TRUE(GetSurvey().IsMeasureMode());
    EXPECT_EQ(GetFromStatistics(), "-10 to 30");
}

TEST_F(ApplicationTest, ResultsLetGoOfTheInstrument)
{
    // Into measuring and back, so that the instrument has been in use. If the results still held
    // it, the kind in use wouldn't follow the switches below.
    Act(R"([["Key", 3], ["Key", 3]])");
    for (const int other : {ABL::SystemStateC::SK_Gnss, ABL::SystemStateC::SK_Opt}) {
        ASSERT_TRUE(ABL_SystemState()->SetSensorKind(other));
        m_clock.Pass(0);
        EXPECT_EQ(ABL::SensorUseC::GetKind(), other);
    }
    // The last switch was to Opt, so the prism can be measured, and one point in the cloud proves
    // that measuring works again after letting go.
    m_world.PlacePrism("T1", 1010, 1000, 100.02);
    m_world.AimAt("T1");
    Act(R"([["Key", 3], ["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_EQ(GetModel().GetSurveyCloud()->GetPointCount(), 1U);
}

TEST_F(ApplicationTest, AnotherInstrumentGoesOnWithWhatWasTypedForTheNextPoint)
{
    // Fetched anew at each use, so that the checks after the switch look at the survey model in
    // use by then.
    const auto getNext = [this] { return GetSurvey().GetSurveyModel(); };
    Act(R"([["Key", 3], ["Tab", 2]])");
    getNext()->SetPointId("Sill 4");
    getNext()->SetCode("SILL");
    getNext()->SetAnnotation(0, "cracked");
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    m_clock.Pass(0);
    EXPECT_TRUE(GetSurvey().IsMeasureMode());
    EXPECT_EQ(GetSurvey().GetActivePage(), 2);
    EXPECT_EQ(getNext()->GetPointId(), StringC("Sill 4"));
    EXPECT_EQ(getNext()->GetCodeName(), StringC("SILL"));
    EXPECT_EQ(getNext()->GetAnnotation(0), StringC("cracked"));
}

TEST_F(ApplicationTest, AnotherInstrumentWithoutAStationIsAskedAboutOnce)
{
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    GetModel().SetComparedCloud(nullptr);  // so that it begins with measuring
    // Removed and activated again, so that the survey screen is built for a model without a
    // compared cloud.
    m_application.RemoveController(A::CTL_Survey);
    m_application.SetActiveController(A::CTL_Survey, true);
    ASSERT_TRUE(GetSurvey().IsMeasureMode());
    // An empty setup replaces the station that the constructor set up, and TakeMessages clears
    // what was shown so far, so that the count below covers the switch alone.
    TPI::InstrumentSetupC().PutInForce();
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
    m_clock.Pass(0);
    // A refusal leads out of measuring to the calculation step instead of asking again.
    EXPECT_EQ(m_application.GetActiveControllerID(), A::CTL_Calculation);
    EXPECT_EQ(CountMessages(), 1U);
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    Act(R"([["Key", 0]])");
    EXPECT_TRUE(GetSurvey().IsMeasureMode());
    EXPECT_FALSE(GetSurvey().IsOtherInstrumentChosen());
    EXPECT_EQ(CountMessages(), 0U);
}

TEST_F(ApplicationTest, AnotherInstrumentAsksForAnOccupiedPoint)
{
    // Once with the survey screen on top and once with the settings over it; in both cases Yes has
    // to store the point before the receiver is let go.
    for (const bool underSettings : {false, true}) {
        SCOPED_TRACE(underSettings);
        Occupy();
        if (underSettings) {
            Act(R"([["Key", 6]])");
        }
        const unsigned before = GetModel().GetSurveyCloud()->GetPointCount();
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
        m_clock.Pass(0);
        if (underSettings) {
            Act(R"([["Escape"]])");
        }
        EXPECT_EQ(GetModel().GetSurveyCloud()->GetPointCount(), before + 1);
    }

    // With "Cancel", and when it can't be stored, the receiver stays, and its point with it.
    Occupy();
    const unsigned before = GetModel().GetSurveyCloud()->GetPointCount();
    // The empty id can't be stored despite the Yes, and the good one is held back by Cancel. The
    // count after the loop rises by one, which shows that neither attempt stored the point or lost
    // it.
    for (const char* id : {"", "Last"}) {
        Act(std::string(R"([["Tab", 2], ["Enter", "#1", ")") + id + R"("]])");
        GUI::ScreenC::Instance()->AnswerNext(*id == '\0' ? GUI::MessageDialogC::MBR_Yes
                                                         : GUI::MessageDialogC::MBR_Cancel);
        ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt);
        EXPECT_TRUE(ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Gnss));
    }
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetModel().GetSurveyCloud()->GetPointCount(), before + 1);
}

TEST_F(ApplicationTest, AnInstrumentThatStaysKeepsItsScreen)
{
    Occupy();
    const auto* before = m_application.GetController(A::CTL_Survey);
    Act(R"([["Key", 6]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Cancel);
    // Under the settings the switch succeeds at first. With the return to the survey screen Cancel
    // takes effect, and the receiver is active again.
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
    Act(R"([["Escape"]])");
    ASSERT_TRUE(ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Gnss));
    Act(R"([["Key", 0], ["Key", 6], ["Escape"]])");  // stored, and a look at the settings
    EXPECT_EQ(m_application.GetController(A::CTL_Survey), before);
}

TEST_F(ApplicationTest, WhereTheReceiverStandsDoesntPassForAStoredPoint)
{
    m_world.PlaceRover(600010, 5200010, 402.25);
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    Act(R"([["Key", 3]])");
    m_clock.Pass(2000);
    EXPECT_FALSE(GetModel().IsItemEmpty(AppModel::MI_DistDiff));
    EXPECT_FALSE(dynamic_cast<PCC::ReferenceSurveyPage&>(*GetSurvey().GetPage(0)).IsInGrey());
    Act(R"([["Key", 6]])");
    // The solution changes while the settings cover the survey screen, so on return the deviation
    // shown before must be gone rather than be taken for that of a stored point.
    m_world.SetSolution(0, 0.0, 0.0);
    m_clock.Pass(2000);
    Act(R"([["Escape"]])");
    EXPECT_TRUE(GetModel().IsItemEmpty(AppModel::MI_DistDiff));
}

TEST_F(ApplicationTest, ADistanceShowsItsDeviationFromWhatIsComparedNow)
{
    m_world.PlacePrism("T1", 1010, 1000, 100.02);
    m_world.AimAt("T1");
    Act(R"([["Key", 3], ["Key", 1]])");
    m_clock.Pass(5000);
    dynamic_cast<PCC::ResultsController&>(*m_application.GetController(A::CTL_Survey)).ClearSelection();
    m_application.ChooseReference();  // as the menu does: nothing is chosen any more
    Act(R"([["Escape"]])");
    EXPECT_FALSE(GetModel().IsItemEmpty(AppModel::MI_DistDiff));

    // Even if the mode for picking a triangle is still set, a new distance has to show its
    // deviation.
    GetModel().m_CurrentPoint.m_mode = AppModel::CurrentPointT::PickingTriangle;
    Act(R"([["Key", 1]])");
    m_clock.Pass(5000);
    EXPECT_FALSE(GetModel().IsItemEmpty(AppModel::MI_DistDiff));
}

TEST_F(ApplicationTest, AStoredPointShowsItsDeviationAfterALookAtTheSettingsToo)
{
    m_world.PlacePrism("T1", 1010, 1000, 100.02);
    m_world.PlacePrism("T2", 1000, 1010, 100.01);
    m_world.AimAt("T1");
    Act(R"([["Key", 3], ["Key", 0]])");
    m_clock.Pass(5000);
    // The instrument already aims at the next prism, 10 mm above the floor. After the look at the
    // settings the 20 mm of the stored T1 must still show.
    m_world.AimAt("T2");
    m_clock.Pass(1000);
    Act(R"([["Key", 6], ["Escape"]])");
    double deviation = 0.0;
    EXPECT_TRUE(GetModel().GetItemVal(AppModel::MI_DistDiff, deviation));
    EXPECT_NEAR(deviation, 0.02, 1e-6);
}

TEST_F(ApplicationTest, APointTappedWhileMeasuringCanBeTappedAgainInTheResults)
{
    Act(R"([["ShowView", "#0", 0]])");
    for (const char* screen : {"measuring", "results"}) {
        SCOPED_TRACE(screen);
        // Key 3 leads into measuring in the first round and back to the results in the second.
        Act(R"([["Key", 3]])");
        GUI::ScreenC::Instance()->GetMap("#0")->GetSvg(800, 600);  // what isn't drawn can't be tapped
        // The easting of the second point of the cloud, 1000 + 100.02.
        Act(R"([["Tap", "#0", 1100.02, 1000]])");
        EXPECT_FALSE(GetModel().IsItemEmpty(AppModel::MI_DistDiff));
    }
}

TEST_F(ApplicationTest, WhoLeavesAtTheChoiceOfJobsKeepsHisMarkedScans)
{
    const ODM::DbScanRefC scan = MakeScan(GetJob(), "Front", 1);
    scan->SetSelected(true);
    ABL::JobSpaceCheckC::SetAlwaysAsk(true);
    // A second application starts over the first one and stops at the choice of jobs. The flag is
    // global, so it is cleared at once for whatever starts later.
    Start(new A, PCC::AT_AppId);
    ABL::JobSpaceCheckC::SetAlwaysAsk(false);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), &m_application);
    EXPECT_TRUE(scan->IsSelected());
}

TEST_F(ApplicationTest, WhoDoesntWantToEndSeesTheResultsAgain)
{
    const auto* before = m_application.GetController(A::CTL_Survey);
    // 8 declines to end, where the destructor answers the same question with 4 to agree.
    GUI::ScreenC::Instance()->AnswerNext(8);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(m_application.GetActiveController(), before);
    EXPECT_EQ(GetFromStatistics(), "-10 to 30");
}

}  // namespace
