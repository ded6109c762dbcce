/*
 * Runs the instrument's screens, helpers and job records against a simulated instrument, m_world,
 * and a simulated clock, m_clock. A typical case places station and prism, opens a screen, sends
 * it key presses as JSON through Act(), lets time pass and then compares the screen, the sensor
 * and the job's database. Nothing measured arrives until the clock moves on, so each order needs
 * its Pass() before the check. Answers to message boxes have to be queued with AnswerNext() before
 * the action that raises them, and TakeMessages() empties the list of those shown, which is why it
 * is also called just to forget earlier ones.
 */
#include "ABL_ApplicationManager.h"
#include "ABL_Business.h"
#include "ABL_CommandRegistry.h"
#include "ABL_CreateController.h"
#include "ABL_CreateCtrl.h"
#include "ABL_OptPositionHelper.h"
#include "ABL_OptSensorHelper.h"
#include "ABL_PositTelescopeHelper.h"
#include "ABL_SerialDevice.h"
#include "API_HostTexts.h"
#include "CPI_Result.h"
#include "GMAT_Constants.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbTransaction.h"
#include "ODM_DbTransformationSet.h"
#include "TBL_InterfaceOutput.h"
#include "TBL_MeasResults.h"
#include "TBL_MeasureAutoHeight.h"
#include "TBL_Measurement.h"
#include "TBL_OptJobContext.h"
#include "TBL_StationSetup.h"
#include "TBL_SurveyModel.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasError.h"
#include "TPI_ReflectorConfig.h"
#include "TPI_Sensor.h"
#include "TST_Screen.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <nlohmann/json.hpp>

namespace {

using DataT = SDI::OPTMeasDataC;

constexpr double PI = GMAT::PI;
// Serves for radians and metres alike.
constexpr double EXACT = 1e-6;

/// Tells how it was closed.
template <class ControllerT>
class ClosingC : public ControllerT {
public:
    template <class... ArgumentsT>
    explicit ClosingC(int& exitCode, ArgumentsT... arguments) : ControllerT(arguments...), m_iExitCode(exitCode)
    {
        // Marks a screen that is still open: a case that expects an exit code fails if the screen
        // never closes.
        m_iExitCode = -1;
    }
    void OnControllerClosed(int exitCode) override
    {
        // Noted before the base class cleans up, and in the caller's variable, since the screen
        // itself may be gone when the code is compared.
        m_iExitCode = exitCode;
        ControllerT::OnControllerClosed(exitCode);
    }

private:
    // Refers to a variable of the caller, which has to outlive the screen.
    int& m_iExitCode;
};

// Collects what the height measurement reports, as pairs of metres and error code in the order of
// arrival.
class HeightC : public OBS::CommandC {
public:
    void Take(int, int, const std::shared_ptr<BSS::TSK::MsgObjectI>& message)
    {
        // A cast to a reference: a message of another type throws std::bad_cast and does not pass
        // unnoticed.
        const auto& measured = dynamic_cast<const ATH::AutoHeightMsgT&>(*message);
        // Stays at -1.0 when the message has no height to give, as in the failed measurement
        // further down.
        double metres = -1.0;
        measured.GetHeight(metres);
        m_told.emplace_back(metres, measured.GetErrorCode());
    }
    std::vector<std::pair<double, int>> m_told;
};

class InstrumentScreensTest : public TST::ScreenTestC {
protected:
    // The instrument's axis is at 100 + 1.5 = 101.5, the height of the prism, and the prism is 50
    // m to the north. So a reading to T1 has Hz 0, V PI / 2 and a distance of 50, numbers that the
    // cases below rely on.
    InstrumentScreensTest()
    {
        m_world.PlaceStation(1000, 1000, 100, 1.5, 0.7);
        m_world.SetUpStation("S1");
        m_world.PlacePrism("T1", 1000, 1050, 101.5);
        m_world.AimAt("T1");
    }

    // Reads the newest angles of the sensor; let the clock run after the telescope or the
    // orientation has changed, or they may still be the old ones.
    static DataT GetAngles()
    {
        DataT angles;
        TPI::Sensor()->GetMeasurement(TPI::Sensor()->GetMeasHandleLast(), angles);
        return angles;
    }
};

// The cases build on each other: each starts where the telescope was left by the one before. The
// three failures at the end therefore expect Hz 0 and V PI / 2, the direction in which the search
// found the prism, and the motor that one case takes away stays away for the next.
TEST_F(InstrumentScreensTest, TurnsTheTelescopeAndClosesByItself)
{
    struct CaseT {
        const char* m_szName;
        std::function<void(int&)> m_run;
        int m_iExitCode;
        double m_dHz, m_dV;
    };
    using PositionT = ClosingC<TBL::PositTelescopeControllerC>;
    const auto turn = [](double hz, double v) {
        return [=](int& exitCode) {
            auto* screen = new PositionT(exitCode);
            // A negative v selects the overload without V, which is how the table asks for a turn
            // in Hz alone.
            v < 0 ? screen->SetTarget(hz) : screen->SetTarget(hz, v);
            Run(screen);
        };
    };
    const auto turnTowards = [](double hz) {
        return [=](int& exitCode) {
            auto* screen = new PositionT(exitCode);
            screen->SetDirection(hz);
            Run(screen);
        };
    };
    const auto changeFace = [](int& exitCode) { Run(new ClosingC<TBL::ChangeFaceControllerC>(exitCode, 0, 1, 0)); };
    const auto search = [](int& exitCode) { Run(new ClosingC<TBL::PrismSearchControllerC>(exitCode, 1, 0, 1)); };
    // V beyond PI means face 2: 2 * PI - 1.3 is the same inclination as 1.3 seen from the other
    // side. A direction of 1.0 is thus reached at Hz 1.0 + PI while the telescope stays in face 2,
    // and the change of face then leads to 1.0 and 1.3.
    const CaseT cases[] = {
        {"both angles", turn(2.0, 1.2), EC_KEY_CONT, 2.0, 1.2},
        {"Hz alone", turn(3.0, -1), EC_KEY_CONT, 3.0, 1.2},
        {"into face II", turn(3.0, 2 * PI - 1.3), EC_KEY_CONT, 3.0, 2 * PI - 1.3},
        {"towards something in face II", turnTowards(1.0), EC_KEY_CONT, 1.0 + PI, 2 * PI - 1.3},
        {"back", changeFace, EC_KEY_CONT, 1.0, 1.3},
        {"the next prism clockwise", search, EC_KEY_CONT, 2 * PI, PI / 2},
        {"refused",
         [&](int& exitCode) {
             m_world.Refuse("Turn");
             turn(2.0, 1.2)(exitCode);
         },
         EC_KEY_ESC, 0, PI / 2},
        {"no motor",
         [&](int& exitCode) {
             m_world.SetCapabilities(~unsigned(TPI::InstrumentInfoC::DC_Motorised));
             changeFace(exitCode);
         },
         EC_KEY_ESC, 0, PI / 2},
        {"no prism",
         [&](int& exitCode) {
             m_world.HidePrism("T1");
             search(exitCode);
         },
         EC_KEY_ESC, 0, PI / 2},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        int exitCode = 0;
        c.m_run(exitCode);
        m_clock.Pass(10000);
        EXPECT_EQ(exitCode, c.m_iExitCode);
        EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
        // The remainder folds the difference into -PI to PI, so that a reading of 0 agrees with
        // the expected 2 * PI.
        EXPECT_NEAR(std::remainder(GetAngles().GetHz() - c.m_dHz, 2 * PI), 0, EXACT);
        EXPECT_NEAR(GetAngles().GetV(), c.m_dV, EXACT);
    }
}

// Half a turn takes 10 s here, so after 5 s the telescope has done about PI / 2. The further 10 s
// after Escape would complete the turn if closing the screen did not cancel it; the tolerance of
// 0.1 leaves room for the moment of the stop.
TEST_F(InstrumentScreensTest, StopsTurningWhenTheUserLeaves)
{
    m_world.SetTimes(0.0, 0.0, 10.0);
    const double before = GetAngles().GetHz();
    auto* screen = new TBL::PositTelescopeControllerC;
    screen->SetTarget(before + PI);
    Run(screen);
    m_clock.Pass(5000);
    Act(R"([["Escape"]])");
    m_clock.Pass(10000);
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    EXPECT_NEAR(std::abs(std::remainder(GetAngles().GetHz() - before, 2 * PI)), PI / 2, 0.1);
}

// The instrument stands with its circle at 0.7 and the backsight lies 50 m to the east, at an
// azimuth of PI / 2. Both faces have to give the orientation 0.7.
TEST_F(InstrumentScreensTest, SetsAStationFromABacksight)
{
    m_world.SetUpStation("");
    const auto station = StorePoint("A", GetJob(), SDI::PositionC::CC_Control);
    StorePoint("B", GetJob(), SDI::PositionC::CC_Control);
    m_world.PlaceStation(600000, 5200000, 412, 1.5, 0.7);
    m_world.PlacePrism("T1", 600050, 5200000, 413.5);
    // The second round starts with the orientation of the first in force. Face 2 then reads PI *
    // 1.5, and PI / 2 - PI * 1.5 + PI + 0.7 is 0.7 again; without the former orientation in the
    // sum it would be 0.
    for (const int face : {1, 2}) {
        SCOPED_TRACE(face);
        m_world.AimAt("T1", face);
        // Lets a reading in the new face arrive, which GetAngles() then hands over as the
        // backsight.
        m_clock.Pass(200);
        TBL::StationSetupC setup;
        setup.SetMode(1);
        setup.SetBacksightId(L"B");
        setup.SetBacksight(GetAngles());
        setup.SetAzimuth(PI / 2);
        setup.SetStation(station);
        setup.SetInstrumentHeight(1.5F);
        ASSERT_TRUE(setup.Set());
        TPI::InstrumentSetupC inForce;
        ASSERT_TRUE(inForce.Get());
        EXPECT_NEAR(inForce.GetOrientation(), 0.7, EXACT);
        m_clock.Pass(200);
        EXPECT_NEAR(GetAngles().GetHz(), face == 1 ? PI / 2 : PI * 1.5, EXACT);
    }
    const auto current = TBL::OptJobContextC::Get(GetJob())->GetSetup();
    EXPECT_EQ(current->GetBacksightPoint()->GetName(), StringC(L"B"));

    // Refused by the instrument, it leaves the one before.
    TBL::StationSetupC refused;
    refused.SetStation(station);
    refused.SetAzimuth(1.0);
    m_world.Refuse("Setup.Activate");
    EXPECT_FALSE(refused.Set());
    // The two of the loop. The record of the refused setup was committed and has to be deleted
    // again, and the job's context has to return to the setup before it.
    EXPECT_EQ(ODM::DbOPTInstrumentSetupExtentC(GetJob()).Count(), 2);
    EXPECT_TRUE(TBL::OptJobContextC::Get(GetJob())->GetSetup() == current);
    // Without a station Set() ends before it touches the database or the instrument.
    EXPECT_FALSE(TBL::StationSetupC().Set());

    // Opened again, the job still knows its station and its backsight.
    MakeJob("Other");
    Activate("Other", ABL::AppSystemInfoC::JM_MeasJob);
    Activate("Site", ABL::AppSystemInfoC::JM_MeasJob);
    // Unique ids are compared, as the job was left and activated anew in between.
    EXPECT_EQ(TBL::OptJobContextC::Get(GetJob())->GetSetup().GetUniqueId(), current.GetUniqueId());
}

TEST_F(InstrumentScreensTest, StationsAreSetWithAPrismWhateverWasSurveyed)
{
    const auto getConfig = [] {
        TPI::MeasDataC config;
        EXPECT_TRUE(config.Get());
        return config;
    };
    TPI::MeasDataC survey = getConfig();
    // Each of the three settings is the opposite of what a setup needs, so none of the checks
    // below can pass by chance.
    ASSERT_TRUE(survey.SetReflector(L"none") && survey.SetEdmModeTracking() && survey.SetATRMode(DataT::AM_Off));
    ASSERT_TRUE(survey.Activate());
    // The second round must not take the setup's own configuration for the one to be given back.
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(TBL::STP::SetupHelperC::ActivateSetupMeasConfig());
        EXPECT_EQ(getConfig().GetReflectorType(), TPI::ReflectorConfigC::RT_Round);
        EXPECT_EQ(getConfig().GetEDMKind(), DataT::EK_IR);
        EXPECT_EQ(getConfig().GetEDMMode(), DataT::EM_Standard);
        EXPECT_EQ(getConfig().GetATRMode(), DataT::AM_On);
    }
    // The battery is changed before the user leaves.
    m_world.Connect(SIM::SE_Opt, false);
    // Given back while the instrument is away, the configuration has to be in force once it is
    // connected again.
    TBL::STP::SetupHelperC::ActivateSurveyConfig();
    m_world.Connect(SIM::SE_Opt, true);
    EXPECT_EQ(getConfig().GetReflectorType(), TPI::ReflectorConfigC::RT_None);
    EXPECT_EQ(getConfig().GetEDMMode(), DataT::EM_Tracking);
}

TEST_F(InstrumentScreensTest, TheSetupOfAJobFollowsItsTransactions)
{
    TBL::OptJobContextC* const context = TBL::OptJobContextC::Get(GetJob());
    const auto before = context->GetSetup();
    m_world.Connect(SIM::SE_Opt, false);
    {
        ODM::DbTransactionC transaction(GetJob());
        transaction.Begin();
        // Two setups, so that the abort has to lead back to the one before the transaction and not
        // merely to the one before the last.
        for (int i = 0; i < 2; ++i) {
            context->SetSetup(ODM::DbOPTInstrumentSetupC::Create(before->GetStationPoint(), before->GetSetupData(),
                                                                 before->GetInstrument()));
        }
        EXPECT_FALSE(context->GetSetup() == before);
        transaction.Abort();
    }
    EXPECT_TRUE(context->GetSetup() == before);
}

// The calibration record is reused while nothing changes. New axis errors make a new one, a cable
// that is pulled out keeps the last, and another instrument brings a record under its own serial
// number.
TEST_F(InstrumentScreensTest, AMeasurementRefersToTheInstrumentThatMadeIt)
{
    TBL::OptJobContextC* const context = TBL::OptJobContextC::Get(GetJob());
    const auto first = context->GetCalibration();
    EXPECT_TRUE(context->GetCalibration() == first);
    m_world.SetAxisErrors(0.00001, 0.00002, 0.0);
    const auto determinedAnew = context->GetCalibration();
    EXPECT_FALSE(determinedAnew == first);
    m_world.Connect(SIM::SE_Opt, false);
    EXPECT_TRUE(context->GetCalibration() == determinedAnew) << "the last point is stored with the cable out";
    m_world.SetIdentity("Spare", "777");
    m_world.Connect(SIM::SE_Opt, true);
    EXPECT_EQ(context->GetCalibration()->GetInstrument()->GetSerialNumber(), "777");
}

// Key 1 measures, key 2 stores and key 0 does both. The case follows one open screen through
// standard, averaged and tracked distances, so each step depends on the state that the previous
// one left.
TEST_F(InstrumentScreensTest, ThePointSurveyIsRunByItsKeys)
{
    GUI::ControllerC* const screen = Run(ABL::CreateController(ABL::HS_PointSurvey));
    const auto lines = GetScreen()["ctrls"];
    ASSERT_EQ(lines.size(), 12U);

    const auto getDistance = [] {
        const auto shown = GetScreen()["ctrls"];
        return *std::ranges::find(shown, "Horizontal distance", [](const auto& line) { return line["label"]; });
    };
    Act(R"([["Key", 1]])");
    // Long enough for one standard distance to be completed.
    m_clock.Pass(1500);
    EXPECT_EQ(ODM::DbTechnicalPointExtentC(GetJob()).Count(), 0);
    EXPECT_EQ(getDistance()["state"], int(GUI::CS_FocusUnable));
    Act(R"([["Key", 2]])");
    m_clock.Pass(100);
    EXPECT_EQ(getDistance()["empty"], false) << "who measures with one key reads it now";
    EXPECT_EQ(getDistance()["state"], int(GUI::CS_Disabled)) << "the id above is that of the next point";
    Act(R"([["Key", 0]])");
    m_clock.Pass(1500);
    auto* const model = dynamic_cast<TBL::SurveyModelC*>(screen->GetModel());
    ASSERT_NE(model, nullptr);
    // Key 2 stored point 1 and key 0 point 2, so the next id is 3.
    EXPECT_EQ(model->GetPointId(), StringC(L"3"));
    EXPECT_EQ(model->GetStoredPoint()->GetApplication()->GetKind(), 2);
    // Goes back to the id stored last. The values then belong to the point named on the screen and
    // lose their disabled look, although they are already stored.
    model->SetPointId(L"2");
    m_clock.Pass(100);
    EXPECT_EQ(getDistance()["state"], int(GUI::CS_FocusUnable)) << "a prism that keeps its id";
    model->SetPointId(L"3");

    // Averaged distances come up in a window of their own.
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get() && config.SetEDMMode(DataT::EM_Averaging) && config.Activate());
    Act(R"([["Key", 1]])");
    m_clock.Pass(1050);
    // The first control is the count of distances, ten after 1050 ms. The second press of the key
    // closes the window, and the survey page with its own number of lines is back.
    EXPECT_EQ(GetScreen()["ctrls"][0]["text"], "10");
    Act(R"([["Key", 1]])");
    m_clock.Pass(100);
    EXPECT_EQ(GetScreen()["ctrls"].size(), lines.size());

    // Distance after distance, until the user has enough.
    Act(R"([["Choose", 5182, "Tracking"], ["Key", 1]])");
    m_clock.Pass(1000);
    // Tracking goes on by itself after the first distance. Key 0 ends it before the mode is
    // changed, and the next measurement has to be a single one.
    EXPECT_TRUE(TPI::Sensor()->IsTracking());
    Act(R"([["Key", 0], ["Choose", 5182, "Standard"], ["Key", 1]])");
    m_clock.Pass(1500);
    EXPECT_FALSE(TPI::Sensor()->IsTracking());

    // From here on a stored point closes the screen, so this has to stay the last step.
    model->SetOptions(ABL::SurveyModelC::SO_CloseAfterStore);
    Act(R"([["Key", 2]])");
    m_clock.Pass(100);
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
}

TEST_F(InstrumentScreensTest, WhoMeasuresAPointAgainIsToldThatItsMeanCounts)
{
    Run(ABL::CreateController(ABL::HS_PointSurvey));
    for (const char* const told : {"Point 1 is stored.", "2 measurements were averaged."}) {
        // Storing moves the id on, so it is set back to 1 in each round; otherwise the second
        // measurement would become point 2 and there would be nothing to average.
        dynamic_cast<TBL::SurveyModelC*>(GUI::ScreenC::Instance()->GetActiveController()->GetModel())->SetPointId(L"1");
        Act(R"([["Key", 0]])");
        m_clock.Pass(1500);
        EXPECT_EQ(GetScreen()["info"], told);
    }
}

// While the mean is built up, key 1 clears it, Escape leaves with the mean kept but not stored,
// and key 0 stops and stores. The number of points in the job tells them apart.
TEST_F(InstrumentScreensTest, OnlyStopStoresAveragedDistances)
{
    constexpr unsigned noMeasurement = 261;
    Run(ABL::CreateController(ABL::HS_PointSurvey));
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get() && config.SetEDMMode(DataT::EM_Averaging) && config.Activate());
    // Starts averaging, presses the given key in the window and returns how many points this has
    // added. The call is one JSON array, which is wrapped in a second one for Act().
    const auto measureAnd = [this](const std::string& call) {
        const int before = CountPoints();
        Act(R"([["Key", 0]])");
        m_clock.Pass(1050);
        // Count, mean and standard deviation: the window for the mean is on top, not the survey
        // page.
        EXPECT_EQ(GetScreen()["ctrls"].size(), 3U) << "the mean so far";
        Act("[" + call + "]");
        m_clock.Pass(1000);
        return CountPoints() - before;
    };
    EXPECT_EQ(measureAnd(R"(["Key", 1])"), 0) << "cleared";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 2]])");
    m_clock.Pass(100);
    // After clearing there is nothing to store, and the user is told so.
    EXPECT_EQ(TakeMessages(), std::vector{noMeasurement});
    EXPECT_EQ(measureAnd(R"(["Escape"])"), 0);
    // Stores what Escape has left. This is the first point of the case and gets the id 1, so the
    // measurement with key 0 below adds the second.
    Act(R"([["Key", 2]])");
    m_clock.Pass(100);
    EXPECT_FALSE(ODM::DbAbstractPointC::Find(GetJob(), L"1").IsNull()) << "the mean is there to be stored";
    EXPECT_EQ(measureAnd(R"(["Key", 0])"), 1);
}

// A measurement begun in face 2 first turns the telescope to face 1 if there is a motor, and
// otherwise only tells the user. The distance measured before must not be stored for the new point
// in either case.
TEST_F(InstrumentScreensTest, PointsAreMeasuredInFace1)
{
    constexpr unsigned noMeasurement = 261;
    Run(ABL::CreateController(ABL::HS_PointSurvey));
    const unsigned capabilities = m_world.GetCapabilities();
    for (const bool isMotorised : {true, false}) {
        // Both keys that start a measurement, with storing and without.
        for (const char* key : {"0", "1"}) {
            SCOPED_TRACE(testing::Message() << isMotorised << " " << key);
            m_world.AimAt("T1", 1);
            // Leaves an older distance in the model, the one that could wrongly be stored at the
            // end of the round.
            Act(R"([["Key", 1]])");
            m_clock.Pass(1500);
            m_world.AimAt("T1", 2);
            m_world.SetCapabilities(isMotorised ? capabilities : capabilities & ~TPI::InstrumentInfoC::DC_Motorised);
            Act(std::string(R"([["Key", )") + key + "]]");
            EXPECT_NE(GetScreen()["info"], "");
            Act(R"([["Key", 1]])");  // before it has got there
            m_clock.Pass(5000);
            // Without a motor the telescope has to stay where the user has put it.
            EXPECT_EQ(TPI::Sensor()->GetFace(), isMotorised ? 1 : 2);
            // Forgets the messages of the turn, so that the next list holds only the answer to key
            // 2.
            TakeMessages();
            GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
            Act(R"([["Key", 2]])");
            m_clock.Pass(100);
            EXPECT_EQ(TakeMessages(), std::vector{noMeasurement}) << "the distance was that of another point";
        }
    }
    m_world.AimAt("T1", 1);
    Act(R"([["Key", 1]])");
    m_clock.Pass(1500);
    // Here the telescope is moved after the distance and no new measurement is started, so the
    // finished one remains valid and key 2 stores it.
    m_world.AimAt("T1", 2);
    Act(R"([["Key", 2]])");
    m_clock.Pass(100);
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(GetJob(), L"1").IsNull())
        << "what was measured is stored, wherever the telescope points";
}

TEST_F(InstrumentScreensTest, ThePointSurveyAsksAgainWhenItsStationHasGone)
{
    const auto measure = [this] {
        Act(R"([["Key", 0]])");
        m_clock.Pass(5000);
        // Counts only the question about the missing station; other messages do not disturb the
        // result.
        return std::ranges::count(TakeMessages(), unsigned{HT_ConfirmNoStation});
    };
    m_world.PlacePrism("Rod", 1010, 1010, 101);
    m_world.AimAt("Rod");
    m_world.SetUpStation("S1");
    Run(ABL::CreateController(ABL::HS_PointSurvey));
    EXPECT_EQ(measure(), 0);
    const int points = CountPoints();
    m_world.SetUpStation("");
    // The answer No stops the measurement, so the number of points stays as it was. After Yes the
    // point is stored, and the third measurement passes without a question, which makes two points
    // more.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    EXPECT_EQ(measure(), 1);
    EXPECT_EQ(CountPoints(), points);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    EXPECT_EQ(measure(), 1);
    EXPECT_EQ(measure(), 0) << "once for each station";
    EXPECT_EQ(CountPoints(), points + 2);
}

TEST_F(InstrumentScreensTest, ThePointSurveyStoresForItsApplicationOnceTheCardIsBack)
{
    auto* const survey = dynamic_cast<TBL::MeasurementC*>(Run(ABL::CreateController(ABL::HS_PointSurvey)));
    ASSERT_NE(survey, nullptr);
    const std::filesystem::path job = GetJob()->GetPath().ToUtf8();
    const std::filesystem::path away = job.string() + ".away";
    // With the job's path renamed, storing fails as it would without the card. The measurement has
    // to survive this, as must the application that is set while the path is away.
    std::filesystem::rename(job, away);
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    survey->GetMeasResults()->SetApplication(survey->GetApplicationRecord(L"Pipes", 2, 1, 0));
    Act(R"([["Key", 1]])");
    m_clock.Pass(1500);
    // Forgets what was shown during the measurement, so that the one message counted below is that
    // of the failed storing.
    TakeMessages();
    Act(R"([["Key", 2]])");
    m_clock.Pass(100);
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_EQ(TakeMessages().size(), 1U) << "nobody reads it twice";
    std::filesystem::rename(away, job);
    // The same key again without a new measurement: the distance from before is stored now, and
    // under the application Pipes.
    Act(R"([["Key", 2]])");
    m_clock.Pass(100);
    const auto point = survey->GetSurveyModel()->GetStoredPoint();
    ASSERT_FALSE(point.IsNull());
    EXPECT_EQ(point->GetApplication()->GetName(), StringC(L"Pipes"));
}

// Tracking that is chosen in the survey is in force only while its screen is open: after Escape
// the instrument is back in standard mode, and the next survey starts with tracking again. The
// same holds for the way back to standard.
TEST_F(InstrumentScreensTest, ThePointSurveyKeepsTheTrackingModeToItself)
{
    const auto getMode = [] {
        TPI::MeasDataC config;
        EXPECT_TRUE(config.Get());
        return config.GetEDMMode();
    };
    Run(ABL::CreateController(ABL::HS_PointSurvey));
    Act(R"([["Choose", 5182, "Tracking"], ["Escape"]])");
    EXPECT_EQ(getMode(), DataT::EM_Standard);

    Run(ABL::CreateController(ABL::HS_PointSurvey));
    EXPECT_EQ(getMode(), DataT::EM_Tracking);
    Act(R"([["Choose", 5182, "Standard"], ["Escape"]])");
    Run(ABL::CreateController(ABL::HS_PointSurvey));
    EXPECT_EQ(getMode(), DataT::EM_Standard);
}

TEST_F(InstrumentScreensTest, LinesFollowTheTelescopeAndChangeWhatIsMeasured)
{
    auto* const model = new TBL::SurveyModelC;
    auto* const screen = new GUI::ControllerC;
    screen->SetModel(model);
    auto* const page = new GUI::DialogC;
    // Each line gets its kind as its id, so the numbers below name both. Read by the checks, 329
    // shows V, 323 the distance, 308 the height of the point, 321 the height of the reflector and
    // 388 its type.
    for (const int kind : {329, 323, 308, 321, 388}) {
        page->AddCtrl(ABL::CreateCtrl(kind, model), kind);
    }
    screen->AddDialog(1, page, true);
    Run(screen);
    const auto getValue = [&](int line) {
        auto* const shown = screen->GetComboLine(line);
        // An empty line is told as -1.0, which none of the expected values equals.
        return shown->IsEmpty() ? -1.0 : shown->GetValueInputCtrl()->GetValueStd();
    };
    m_world.Aim(1.0, 1.2);
    m_clock.Pass(200);
    EXPECT_NEAR(getValue(329), 1.2, EXACT);
    EXPECT_EQ(getValue(323), -1.0);

    // A height corrected after the measurement counts for the point on the screen.
    m_world.AimAt("T1");
    auto* const measuring = new TBL::MeasurementC;
    measuring->SetSurveyModel(model);
    measuring->Activate();
    measuring->StartDist();
    m_clock.Pass(1500);
    EXPECT_NEAR(getValue(323), 50, EXACT);
    // The reflector height is still 0, so the point is at the height of the prism, 101.5. Once 1.5
    // is entered, it has to drop to 101.5 - 1.5 = 100 without a new distance.
    EXPECT_NEAR(getValue(308), 101.5, EXACT);
    // The telescope leaves the prism before the height is entered, to show that the point is
    // computed from the stored reading and not from the present angles.
    m_world.Aim(1.0, 1.2);
    Act(R"([["Enter", 321, "1.5"]])");
    m_clock.Pass(200);
    EXPECT_NEAR(getValue(308), 100, EXACT);
    EXPECT_FALSE(measuring->NeedsPositionUpdate());
    EXPECT_EQ(model->GetMeasConfig().GetReflectorHeight(), 1.5F);

    // When the next distance fails, they show where the telescope points.
    m_world.Fail(TPI::ME_EDMSignalTooWeak);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    // The failure has to take the old distance with it: V shows the present 1.2 and the distance
    // is empty, where a kept measurement would still show 50.
    measuring->StartDist();
    m_clock.Pass(1500);
    EXPECT_NEAR(getValue(329), 1.2, EXACT);
    EXPECT_EQ(getValue(323), -1.0);

    // Chosen by the program or by hand; on the instrument or for this model alone.
    const auto getType = [] {
        TPI::MeasDataC config;
        config.Get();
        return config.GetReflectorType();
    };
    auto* const box = screen->GetComboLine(388)->GetComboBoxDynInputCtrl();
    ASSERT_NE(box, nullptr);
    EXPECT_TRUE(box->SetSelectedStr(L"Mini prism"));
    EXPECT_EQ(getType(), TPI::ReflectorConfigC::RT_Mini);
    Act(R"([["Choose", 388, "360° prism"]])");
    EXPECT_EQ(getType(), TPI::ReflectorConfigC::RT_360);
    // From here on the model has its own copy. The choice of Foil changes this copy, while the
    // instrument stays with the 360° prism.
    model->SetMeasConfig(model->GetMeasConfig(), true, true);
    Act(R"([["Choose", 388, "Foil"]])");
    EXPECT_EQ(getType(), TPI::ReflectorConfigC::RT_360);
    EXPECT_EQ(model->GetMeasConfig().GetReflectorType(), TPI::ReflectorConfigC::RT_Foil);
    // Activated by hand and not run by a screen, so it is deleted by hand as well.
    delete measuring;
}

// With the height fixed, the line shows 0.000 and refuses input, and the configuration keeps its
// 0.
TEST_F(InstrumentScreensTest, AFixedPrismHeightIsShownAndNotTyped)
{
    auto* const model = new TBL::SurveyModelC;
    model->FixReflectorHeight();
    auto* const screen = new GUI::ControllerC;
    screen->SetModel(model);
    auto* const page = new GUI::DialogC;
    page->AddCtrl(ABL::CreateCtrl(321, model), 321);
    screen->AddDialog(1, page, true);
    Run(screen);
    EXPECT_EQ(GetText(321), "0.000");
    ActRefused(R"([["Enter", 321, "1.5"]])");
    EXPECT_EQ(model->GetMeasConfig().GetReflectorHeight(), 0.0F);
}

TEST_F(InstrumentScreensTest, FunctionsOfTheInstrument)
{
    ABL::CommandRegistryC* const registry = ABL::CommandRegistryC::Instance();
    // Points 0.15 rad beside the prism, which stands at Hz 0. The first search has to reach it.
    m_world.Aim(0.15, PI / 2);
    EXPECT_TRUE(registry->Execute(1));
    m_clock.Pass(2000);
    EXPECT_NEAR(GetAngles().GetHz(), 0, EXACT);

    // A narrower search does not reach so far.
    EXPECT_TRUE(registry->Execute(225));
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_FALSE(GetScreen()["ctrls"].empty());
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Enter", 1, ""], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ValueMissing}) << "without a range no prism is found";
    // 5 gon are 5 * PI / 200, about 0.079 rad, which is less than the 0.15 rad to the prism. The
    // search that follows has to leave the telescope where it was.
    Act(R"([["Enter", 1, "5"], ["Key", 0]])");  // gon
    m_world.Aim(0.15, PI / 2);
    EXPECT_TRUE(registry->Execute(1));
    m_clock.Pass(2000);
    EXPECT_NEAR(GetAngles().GetHz(), 0.15, EXACT);

    EXPECT_TRUE(registry->Execute(23));
    TPI::MeasDataC config;
    config.Get();
    EXPECT_EQ(config.GetATRMode(), DataT::AM_Lock);
    for (const int id : {12, 26, 31, 47}) {
        EXPECT_TRUE(registry->Execute(id)) << id;
    }
    m_world.Connect(SIM::SE_Opt, false);
    // Without the instrument the command has to report its failure.
    EXPECT_FALSE(registry->Execute(1));

    // The scale typed in is the one that later measurements refer to.
    m_world.Connect(SIM::SE_Opt);
    Run(ABL::CreateController(ABL::HS_Scale));
    Act(R"([["Enter", 1, "25"], ["Key", 0]])");
    // Read from the job's context and not from the instrument, as this is the record that
    // measurements refer to.
    EXPECT_NEAR(TBL::OptJobContextC::Get(GetJob())->GetCorrection()->GetCorrection().GetPpm(0), 25, 1e-4);
    // Both screens have to reject an empty first line and not take it for zero.
    for (const int screen : {ABL::HS_Scale, ABL::HS_Atmosphere}) {
        Run(ABL::CreateController(screen));
        TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(R"([["Enter", 1, ""], ["Key", 0]])");
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ValueMissing}) << screen;
    }
}

TEST_F(InstrumentScreensTest, HelpersForOtherLibraries)
{
    int changes = 0;
    // Counts only event 604, which the activation of a configuration has to bring exactly once.
    OBS::ObserverC events([&](int event, int) { changes += static_cast<int>(event == 604); });
    events.Attach(ABL::ApplicationManagerC::Instance()->GetSubject());
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get() && config.Activate());
    EXPECT_EQ(changes, 1);

    // The ids 9, 7 and 6 are those under which the sensor helpers offer their factories. The casts
    // give null for a helper of the wrong type, which the assertion below catches.
    const auto telescope = std::dynamic_pointer_cast<ABL::PositTelescopeHelperI>(ABL::CreateBusiness(9));
    const auto angles = std::dynamic_pointer_cast<ABL::OptPositionHelperI>(ABL::CreateBusiness(7));
    const auto sensor = std::dynamic_pointer_cast<ABL::OptSensorHelperI>(ABL::CreateBusiness(6));
    ASSERT_TRUE(telescope != nullptr && angles != nullptr && sensor != nullptr);
    DataT newest;
    // Uses the two numbers of the notification to fetch the reading they belong to, so newest
    // holds the last one that arrived before Stop().
    OBS::ObserverC readings([&](int a, int b) { EXPECT_TRUE(angles->GetMeasurement(a, b, newest)); });
    readings.Attach(angles->GetSubject());
    angles->Start();
    EXPECT_TRUE(telescope->Position(2.0, 1.2));
    // Time enough to complete the turn, so that the last reading shows the target direction.
    m_clock.Pass(5000);
    angles->Stop();
    EXPECT_NEAR(newest.GetHz(), 2.0, EXACT);
    SDI::PositionC station;
    EXPECT_TRUE(sensor->GetStationPosition(station));
    EXPECT_EQ(station.GetEasting(), 1000);

    TBL::MeasureAutoHeightC plummet;
    HeightC heights;
    OBS::ObserverC measured(OBS::CommandC::methodToParamSp(&HeightC::Take), &heights);
    measured.Attach(plummet.GetSubject());
    // A good measurement and a failed one. The failed one has to report its code 255 and no
    // height, which HeightC notes as -1.0.
    for (const int error : {0, 255}) {
        m_world.SetAutoHeight(1.634, error);
        EXPECT_EQ(plummet.StartAutoheightMeasurement(), CPI::RC_OK);
        m_clock.Pass(5000);
    }
    EXPECT_EQ(heights.m_told, (std::vector{std::pair(1.634, 0), std::pair(-1.0, 255)}));
    m_world.Connect(SIM::SE_Opt, false);
    EXPECT_NE(plummet.StartAutoheightMeasurement(), CPI::RC_OK);
    // With the instrument gone the factory answers with null, although it handed out the same
    // helper before.
    EXPECT_EQ(ABL::CreateBusiness(9), nullptr);
}

// A pseudo terminal stands in for the cable: the case holds one end as line, and the program opens
// the other by its name. Both directions are tried, then a line that fills up because nobody reads
// it.
TEST_F(InstrumentScreensTest, SendsTextsToThePortsThatAreThere)
{
    std::vector<std::pair<StringC, int>> ports;
    TBL::InterfaceOutputC::GetPorts(ports);
    ASSERT_EQ(ports.size(), 4U);
    // No device is assigned yet, so sending to port 1 fails, as it does with port 4.
    EXPECT_FALSE(TBL::InterfaceOutputC::Send(1, "x", 1));
    EXPECT_FALSE(TBL::InterfaceOutputC::Send(4, "x", 1));

    const int line = posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK);
    ASSERT_TRUE(grantpt(line) == 0 && unlockpt(line) == 0);
    ABL::SerialDeviceC::SetPort("Port1", ptsname(line), 115200);
    // The zero byte in the middle makes sure that the given length counts and not the end of a C
    // string. This is also why the comparison builds both strings with a length of 4.
    constexpr char text[] = "dX\0\n";
    EXPECT_TRUE(TBL::InterfaceOutputC::Send(1, text, 4));
    char received[16] = {};
    ASSERT_EQ(read(line, received, sizeof received), 4);
    EXPECT_EQ(std::string(received, 4), std::string(text, 4));

    // What the other end says is dropped, or the program would be busy with it for ever.
    const int own = open(ptsname(line), O_RDWR | O_NOCTTY | O_NONBLOCK);
    pollfd answer{own, POLLIN, 0};
    ASSERT_EQ(write(line, "ok\n", 3), 3);
    // Waits up to a minute until the text has arrived at the other end. Only then does the event
    // loop run, after which nothing may be left to read.
    EXPECT_EQ(poll(&answer, 1, 60'000), 1);
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(poll(&answer, 1, 0), 0);
    close(own);

    // Nobody reads on, and the line fills up in the middle of a record. The next one waits for its end.
    const std::string much = std::string(20'000, 'x') + "\n";
    const auto begin = std::chrono::steady_clock::now();
    // More than the terminal can hold, so Send() has to give up with false, and within 5 s, where
    // a blocking write would wait without end.
    EXPECT_FALSE(TBL::InterfaceOutputC::Send(1, much.c_str(), static_cast<int>(much.size())));
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(5));
    std::string records;
    const auto readAll = [&] {
        char buffer[4096];
        // The line is opened as non-blocking, so read() returns -1 once it is empty, and this ends
        // the loop.
        for (ssize_t got = 0; (got = read(line, buffer, sizeof buffer)) > 0;) {
            records.append(buffer, got);
        }
    };
    bool isSent = false;
    // Each round makes room by reading, so the rest of the long record can go out before the next
    // one is accepted. The limit of 100 rounds keeps a failure from running on for ever.
    for (int attempt = 0; attempt < 100 && !isSent; ++attempt) {
        readAll();
        isSent = TBL::InterfaceOutputC::Send(1, "next\n", 5, 0);
    }
    readAll();
    EXPECT_TRUE(isSent);
    // The interrupted record has to be complete and to come first, with nothing lost, repeated or
    // mixed into it.
    EXPECT_EQ(records, much + "next\n");
    // Takes the device away from the port before the terminal behind it is closed.
    ABL::SerialDeviceC::SetPort("Port1", "", 0);
    close(line);
}

// The guard decides whether a measuring screen may open. The station first belongs to Site, so
// Other has to ask about it, and a confirmed answer holds for later attempts.
TEST_F(InstrumentScreensTest, TheGuardAsksForAMissingStationAndOnceForThatOfAnotherJob)
{
    MakeJob("Other");
    TPI::Sensor()->GetSetup();  // belongs to the job of this moment
    struct CaseT {
        const char* m_szJob;
        const char* m_szStation;  ///< null: the one before
        unsigned m_uFlags;
        int m_iAnswer;  ///< 0: nobody
        bool m_bOpen;
    };
    // The rows share their state and have to stay in this order. Site needs no question for its
    // own station; Other stays shut on answer 8, opens on 4 and then without being asked. With S2
    // set up in Other, the tables turn and Site has to ask. An empty name removes the station:
    // then only the reminder flag makes the guard ask, and it does so again after a Yes.
    const CaseT cases[] = {
        {"Site", nullptr, TBL::MSF_SetupReminder, 0, true},
        {"Other", nullptr, TBL::MSF_Null, 0, true},
        {"Other", nullptr, TBL::MSF_SetupReminder, 8, false},
        {"Other", nullptr, TBL::MSF_SetupReminder, 4, true},
        {"Other", nullptr, TBL::MSF_SetupReminder, 0, true},
        {"Site", nullptr, TBL::MSF_SetupReminder, 0, true},
        {"Other", "S2", TBL::MSF_SetupReminder, 0, true},
        {"Site", nullptr, TBL::MSF_SetupReminder, 0, false},
        {"Site", "", TBL::MSF_Null, 0, true},
        {"Site", "", TBL::MSF_SetupReminder, 0, false},
        {"Site", "", TBL::MSF_SetupReminder, 4, true},
        {"Site", "", TBL::MSF_SetupReminder, 8, false},
    };
    for (const CaseT& c : cases) {
        // The distance from the start of the table, so that a failure names the row by its index.
        SCOPED_TRACE(&c - cases);
        Activate(c.m_szJob, ABL::AppSystemInfoC::JM_MeasJob);
        // Null keeps the station of the row before, whereas an empty name removes it.
        if (c.m_szStation != nullptr) {
            m_world.SetUpStation(c.m_szStation);
        }
        if (c.m_iAnswer != 0) {
            GUI::ScreenC::Instance()->AnswerNext(c.m_iAnswer);
        }
        struct ScreenT : GUI::ControllerC {
            explicit ScreenT(bool& isOpen) : m_bOpen(isOpen) {}
            // Reached only if the guard lets the screen through, so the flag is the result of the
            // row.
            void OnControllerActivated() override { m_bOpen = true; }
            bool& m_bOpen;
        };
        bool isOpen = false;
        auto* const screen = new ScreenT(isOpen);
        screen->AddDialog(1, new GUI::DialogC, true);
        screen->AddGuardController(1, TBL::MeasurementC::CreateMeasStartController(c.m_uFlags));
        auto* const parent = new GUI::SingleControllerAppC;
        parent->SetController(screen);
        ABL::RunApplication(parent, nullptr, 0, 0, 0);
        m_clock.Pass(100000);
        EXPECT_EQ(isOpen, c.m_bOpen);
        // A row can leave its screen or an unanswered question open. It has to be closed before
        // the next row, and the screen is touched only while an application is still there.
        if (GUI::ScreenC::Instance()->GetApplication() != nullptr) {
            screen->Close(EC_KEY_ESC);
        }
        OS::EventLoopC::Get().ProcessPending();
    }
}

TEST_F(InstrumentScreensTest, TheScaleOfAnotherJobIsAskedFor)
{
    MakeJob("New");
    const auto getScaleIn = [](const char* job) {
        Activate(job, ABL::AppSystemInfoC::JM_MeasJob);
        TBL::ConfirmScale();
        TPI::CorrectionC inForce;
        EXPECT_TRUE(inForce.Get());
        return inForce.GetPpm();
    };
    // Puts the scale on the instrument and into the present job, as the question compares the two
    // when the job changes.
    const auto setScale = [](float ppm) {
        TPI::CorrectionC correction;
        correction.SetPpm(ppm);
        EXPECT_TRUE(correction.Activate());
        ODM::DbOPTCorrectionC::Create(GetJob(), correction);
    };
    // 0.01 ppm is shown as 0.0 with one decimal, like the scale of the new job, so a question
    // would show the user no difference.
    setScale(0.01F);
    getScaleIn("New");
    EXPECT_TRUE(TakeMessages().empty()) << "reads 0.0 as well";
    Activate("Site", ABL::AppSystemInfoC::JM_MeasJob);
    setScale(-400.0F);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    // After No the scale of Site does not go along into the new job, which starts with 0.0.
    EXPECT_EQ(getScaleIn("New"), 0.0);
    const auto asked = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_EQ(asked.size(), 1U);
    EXPECT_EQ(asked[0].m_strText, "The job \"Site\" has a scale of -400.0 ppm. Use it in \"New\", too?");
    // On the way back the present 0.0 differs from the -400.0 that Site has on record. No refuses
    // the present scale and brings the recorded one back.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    EXPECT_EQ(getScaleIn("Site"), -400.0);
    EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().back().m_strText,
              "Distances have a scale of 0.0 ppm. In the job \"Site\" it was -400.0 ppm. Keep the present one?");

    TPI::InstrumentSetupC().PutInForce();  // as after another coordinate system was chosen for the job
    Activate("New", ABL::AppSystemInfoC::JM_MeasJob);
    // Two questions come up, so two answers are queued in their order: Yes to working without a
    // station, No to the scale.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    EXPECT_TRUE(TBL::ConfirmStation());
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{HT_ConfirmNoStation, HT_ConfirmNewScale}));
    EXPECT_EQ(TPI::Sensor()->GetCorrection().GetPpm(), 0.0) << "an office may compute the station from these distances";
}

TEST_F(InstrumentScreensTest, AnotherSystemIsOneForTheWholeJob)
{
    const auto system = ODM::DbTransformationSetC::Create(GetJob(), "UTM");
    TPI::CorrectionC scaled;
    scaled.SetPpm(-400.0F);
    ASSERT_TRUE(scaled.Activate());
    // No comes first because it has to leave everything as it was; Yes changes the job for good.
    // With Yes the job gets the system, and both station and scale of the instrument are cleared,
    // since they belonged to the system before.
    for (const auto answer : {GUI::MessageDialogC::MBR_No, GUI::MessageDialogC::MBR_Yes}) {
        const bool isOld = answer == GUI::MessageDialogC::MBR_No;
        Run(ABL::CreateController(ABL::HS_CoordinateSystem));
        GUI::ScreenC::Instance()->AnswerNext(answer);
        Act(R"([["Choose", "#0", "UTM"], ["Key", 0]])");
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ConfirmSystem});
        EXPECT_EQ(GetJob()->GetJob()->GetCoordinateSystem().IsNull(), isOld);
        // S1 is the station from the fixture; an empty id means that none is set any more.
        EXPECT_EQ(TPI::Sensor()->GetSetup().GetStationId(), isOld ? "S1" : "");
        EXPECT_EQ(TPI::Sensor()->GetCorrection().GetPpm(), isOld ? -400.0 : 0.0);
    }
}

}  // namespace
