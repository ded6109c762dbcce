/*
 * Drives a surveying measurement screen against a simulated instrument and checks what reaches the
 * screen, the model and the job database. The fixture sets up a station and two prisms and runs a
 * screen that logs the host's calls. A test starts a measurement, lets simulated time pass on the
 * clock, and then reads the log, the messages and the stored points. Starting a program does none
 * of the work inside the call, so the results can be checked only after the clock has moved on.
 * The log and the message list are shared by the steps of a test and keep growing until they are
 * taken, so counts refer to what happened since the last take.
 */
#include "TBL_Measurement.h"

#include "ABL_LinkImageHandler.h"
#include "ABL_PointCode.h"
#include "API_HostTexts.h"
#include "GMAT_Constants.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "ODM_DbError.h"
#include "ODM_DbImgImage.h"
#include "ODM_DbImgImageInstance.h"
#include "ODM_DbImgInstOwnerFilter.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "OS_EventLoop.h"
#include "TBL_CameraService.h"
#include "TBL_MeasErrorHandler.h"
#include "TBL_MeasProgram.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"
#include "TPI_MeasError.h"
#include "TPI_Sensor.h"
#include "TST_Screen.h"

#include <sqlite3.h>

#include <cmath>
#include <ctime>

namespace {

using DataT = SDI::OPTMeasDataC;
using ProgramT = TBL::MeasProgramC;

constexpr double PI = GMAT::PI;
// One tolerance serves coordinates, distances and angles in radians. It has to stay above the
// rounding of large coordinates: neighbouring doubles near 5200000 lie about 1e-9 apart.
constexpr double EXACT = 1e-6;

/// Writes down what the host calls.
class SurveyScreenC : public GUI::ControllerC, public TBL::MeasurementC {
public:
    SurveyScreenC()
    {
        // One object serves both as the model of the controller and as the survey model, so what a
        // test reads from GetSurveyModel is what the screen works with.
        auto* const model = new TBL::SurveyModelC;
        SetModel(model);
        SetSurveyModel(model);
        AddDialog(1, new GUI::StandardDialogC, true);
        GetMeasResults()->SetApplication(GetApplicationRecord(L"Test", 2, 1, 0));
        GetMeasResults()->SetSource(100);
    }
    void OnControllerActivated() override { Activate(); }
    void OnControllerClosed(int exitCode) override { MeasurementC::OnControllerClosed(exitCode); }

    void UpdateDisplay(int state) override { Write("state", state); }
    void OnMeasurementEvent(int event, int) override
    {
        // The entry is written before the values are taken, so an action hooked to an event runs
        // while the screen does not have the new values yet.
        Write("event", event);
        TakeMeasurement(TPI::Sensor()->GetMeasHandleLast());
    }
    bool ContinueMeas(int error, int step, int next) override
    {
        // Only the step that has just ended is logged, not the error or the next step. Writing
        // comes before the base class goes on, which lets a hooked action stop or replace the
        // program between two steps.
        Write("after", step);
        return MeasurementC::ContinueMeas(error, step, next);
    }
    bool Store() override
    {
        Write("store", 0);
        return MeasurementC::Store();
    }
    void OnTargetPointMeasFinished(int result) override { Write("finished", result); }

    // Hands out the log and empties it in one go. Later counts therefore cover only what comes
    // after.
    std::string TakeLog() { return std::exchange(m_strLog, {}); }
    // Counts occurrences of a text, not of whole entries. "finished" matches an end with any
    // result, "finished 0" only that result, and "after 1" would match "after 13" too.
    int Count(const std::string& what) const
    {
        int count = 0;
        for (auto at = m_strLog.find(what); at != std::string::npos; at = m_strLog.find(what, at + 1)) {
            ++count;
        }
        return count;
    }

    std::string m_strDoAt;  ///< what the screen does when it hears this
    // Has to be set whenever m_strDoAt is, because calling an empty std::function throws. It runs
    // once for each time that m_strDoAt is set.
    std::function<void()> m_do;

private:
    // Adds "what value, " to the log and then runs the hooked action if the entry is the awaited
    // one. The action runs inside the host's call, which is how the tests act from within a
    // handler.
    void Write(const char* what, int value)
    {
        const std::string entry = std::string(what) + " " + std::to_string(value);
        m_strLog += entry + ", ";
        if (entry == m_strDoAt) {
            // Cleared before the action runs. An action such as ExecuteAll can cause the same
            // entry again, and would otherwise be started over and over.
            m_strDoAt.clear();
            m_do();
        }
    }

    std::string m_strLog;
};

class MeasurementTest : public TST::ScreenTestC {
protected:
    MeasurementTest()
    {
        // Messages are answered without the test's doing, so a program can go on past them. Tests
        // that need a question to stay open switch this off.
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        // The telescope stands at 400 + 1.5 = 401.5. T1 lies 30 east, 40 north and 403 - 401.5 =
        // 1.5 above it, and the expected distances and heights below follow from that.
        m_world.PlaceStation(600000, 5200000, 400, 1.5, 0.7);
        m_world.SetUpStation("S1");
        m_world.PlacePrism("T1", 600030, 5200040, 403);
        m_world.PlacePrism("T2", 600050, 5199950, 398);
        m_world.AimAt("T1");
        m_pScreen = Run(new SurveyScreenC);
        m_pModel = m_pScreen->GetSurveyModel();
        // Opening the screen may already have written entries and messages. Both are dropped, so
        // each test starts counting from nothing.
        m_pScreen->TakeLog();
        TakeMessages();
    }

    // Changes two settings of the configuration and passes it on. The chain stops at the first
    // call that fails, so a configuration that was only partly changed is not activated. A failed
    // ASSERT leaves this helper but not the test that called it.
    static void SetMode(int edmMode, int atrMode = DataT::AM_Lock)
    {
        TPI::MeasDataC config;
        ASSERT_TRUE(config.Get() && config.SetEDMMode(edmMode) && config.SetATRMode(atrMode) && config.Activate());
    }

    // Looks for the point among the measured ones, so a typed point of the same id does not answer
    // for it. A point that is missing ends only this helper, and the trace names the id in the
    // failure.
    static void ExpectPoint(const char* id, double east, double north, double height)
    {
        SCOPED_TRACE(id);
        const auto point = ODM::DbTechnicalPointC::Find(GetJob(), id, SDI::PositionC::CCF_Measured);
        ASSERT_FALSE(point.IsNull());
        EXPECT_NEAR(point->GetPosition().GetEasting(), east, EXACT);
        EXPECT_NEAR(point->GetPosition().GetNorthing(), north, EXACT);
        EXPECT_NEAR(point->GetPosition().GetHeight(), height, EXACT);
    }

    // Builds a program from bare step numbers and starts it. hz and v are the direction that
    // turning steps go to, and steps that do not turn can leave them at 0. The caller has to let
    // the clock pass before anything is done.
    void RunSteps(std::initializer_list<int> steps, double hz = 0.0, double v = 0.0)
    {
        ProgramT program;
        for (const int step : steps) {
            program.Append(step);
        }
        m_pScreen->RunProgram(program, hz, v, true);
    }

    SurveyScreenC* m_pScreen;
    TBL::SurveyModelC* m_pModel;
};

TEST_F(MeasurementTest, MeasuresAndStoresAPointWithAllThatBelongsToIt)
{
    TPI::MeasDataC config = m_pModel->GetMeasConfig();
    // The reflector height is taken off the height of the point: 403 - 1.5 = 401.5. The slope
    // distance checked below still goes to the prism itself.
    config.SetReflectorHeight(1.5F, 3);
    m_pModel->SetMeasConfig(config, false, true);
    m_pModel->SetAnnotation(1, L"near the gate");
    EXPECT_EQ(m_pModel->GetPointId(), StringC(L"1"));

    EXPECT_TRUE(m_pScreen->ExecuteAll());
    EXPECT_EQ(m_pScreen->TakeLog(), "") << "nothing is called inside the call";
    m_clock.Pass(1500);
    // The whole string is compared, so the order counts as well as the calls. The distance arrives
    // with event 2 before step 3 ends, the store happens within step 5, and the end is reported
    // last.
    EXPECT_EQ(m_pScreen->TakeLog(),
              "after 0, state 2, event 1, event 2, after 3, state 1, store 0, after 5, finished 0, ");
    ExpectPoint("1", 600030, 5200040, 401.5);
    // Storing moves the model on to the next point: the id counts up and the annotation is
    // emptied, so the next point does not inherit it.
    EXPECT_EQ(m_pModel->GetPointId(), StringC(L"2"));
    EXPECT_TRUE(m_pModel->GetAnnotation(1).IsEmpty());

    const auto point = m_pModel->GetStoredPoint();
    const auto measurement = point->GetMeasurement();
    ASSERT_FALSE(measurement.IsNull());
    EXPECT_EQ(measurement.GetUniqueId(), m_pModel->GetStoredMeasurementId());
    EXPECT_NEAR(measurement->GetMeasData().GetSlopeDistance(), std::hypot(30, 40, 1.5), EXACT);
    // Directions count from north towards east, so the east difference comes first: atan2(30, 40)
    // is about 0.6435.
    EXPECT_NEAR(measurement->GetMeasData().GetHz(), std::atan2(3, 4), EXACT);
    EXPECT_EQ(measurement->GetStationPoint()->GetName(), StringC(L"S1"));
    EXPECT_FALSE(measurement->GetCalibration().IsNull() || measurement->GetCorrection().IsNull());
    EXPECT_EQ(point->GetApplication()->GetName(), StringC(L"Test"));
    StringC annotation;
    ODM::DbTechnicalPointGenResultAccessorC(point).GetPointAnnotation(1, annotation);
    EXPECT_EQ(annotation, StringC(L"near the gate"));

    // The next point refers to the same setup, calibration and application record.
    const auto setup = measurement->GetSetup();
    m_pScreen->ExecuteAll();
    m_clock.Pass(1500);
    EXPECT_TRUE(m_pModel->GetStoredPoint()->GetMeasurement()->GetSetup() == setup);
    EXPECT_EQ(ODM::DbOPTInstrumentSetupExtentC(GetJob()).Count(), 1);
    EXPECT_EQ(ODM::DbOPTCalibrationExtentC(GetJob()).Count(), 1);
    // Asking again with the same arguments gives the record that exists, not a second one.
    EXPECT_TRUE(m_pScreen->GetApplicationRecord(L"Test", 2, 1, 0) == point->GetApplication());
}

TEST_F(MeasurementTest, StoresADistanceOnceAndNeverThatOfAnotherTarget)
{
    // StartDist measures outside of a program. That is why no "finished" is heard, and why the
    // distance waits for a call of Store.
    EXPECT_TRUE(m_pScreen->StartDist());
    EXPECT_TRUE(m_pScreen->IsMeasuring() && m_pScreen->IsOnHold());
    m_clock.Pass(1500);
    EXPECT_EQ(m_pScreen->Count("finished"), 0);
    EXPECT_TRUE(m_pScreen->Store());
    // The validity is a set of flags. Masking it leaves the distance flag alone, whatever the
    // angles say.
    EXPECT_EQ(m_pModel->GetCurrentMeasurement().GetValidity() & DataT::VF_SlopeDistance,
              unsigned(DataT::VF_SlopeDistance))
        << "the values stay on the screen";
    // A distance is used up by storing it, though it is still shown. Another store needs a new
    // distance, and message 261 tells the user, as it does where a store step gets no distance at
    // all.
    EXPECT_FALSE(m_pScreen->Store());
    EXPECT_EQ(TakeMessages(), std::vector{261U});
    m_world.AimAt("T2");
    // Angles follow the telescope, but the distance belongs to the old target. It loses its flag
    // as soon as the telescope points elsewhere, and without it there is no position.
    EXPECT_EQ(m_pModel->GetCurrentMeasurement().GetValidity(), unsigned(DataT::VF_Hz | DataT::VF_V));
    EXPECT_TRUE(m_pModel->GetCurrentPosition().IsEmpty());

    // Measured, then the distance to the next target fails.
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    m_world.AimAt("T1");
    // T2 has been measured but not stored. The failing distance to T1 must not leave that older
    // value behind for Store to pick up.
    m_world.Fail(TPI::ME_EDMSignalTooWeak);
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    EXPECT_FALSE(m_pScreen->Store());

    // Without a station there is no position, and not that of the point before either.
    m_world.SetUpStation("");
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    EXPECT_TRUE(m_pModel->GetCurrentPosition().IsEmpty());
    // What the application resets on the instrument is not stored any more.
    TPI::Sensor()->ResetDist();
    EXPECT_FALSE(m_pScreen->Store());
    ExpectPoint("1", 600030, 5200040, 403);
    // Only the first Store succeeded. A point 2 would mean that one of the refused ones had
    // written something after all.
    EXPECT_TRUE(ODM::DbTechnicalPointC::Find(GetJob(), L"2").IsNull());
}

TEST_F(MeasurementTest, ValuesStayOnTheScreenOfACoarseInstrument)
{
    // Five seconds of arc in radians: 5 / 3600 * pi / 180 is about 2.42e-5.
    constexpr double fiveSeconds = 2.4e-5;
    m_world.SetNoise(fiveSeconds, 0.0);
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    EXPECT_TRUE(m_pScreen->Store());
    // A turn to another target empties the position. With angles that scatter, one reading in many
    // could look like such a turn, hence a long run of them instead of a single check.
    for (int reading = 0; reading < 1000; ++reading) {
        ASSERT_FALSE(m_pModel->GetCurrentPosition().IsEmpty()) << reading;
    }
}

TEST_F(MeasurementTest, ARefusedStoreLeavesNothing)
{
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    // Takes the store apart into its stages. After Check the point and the measurement id can
    // already be read from the model, and Abort has to take both back along with the records.
    ASSERT_TRUE(m_pScreen->PrepareStore());
    // Counted after PrepareStore, so the comparison covers just what Check adds and Abort removes.
    const int points = CountPoints();
    ASSERT_TRUE(m_pScreen->GetMeasResults()->Check());
    EXPECT_FALSE(m_pModel->GetStoredPoint().IsNull());
    EXPECT_NE(m_pModel->GetStoredMeasurementId(), 0U);
    m_pScreen->GetMeasResults()->Abort();
    EXPECT_TRUE(m_pModel->GetStoredPoint().IsNull());
    EXPECT_EQ(m_pModel->GetStoredMeasurementId(), 0U);
    EXPECT_EQ(CountPoints(), points);
    EXPECT_EQ(ODM::DbOPTMeasurementExtentC(GetJob()).Count(), 0);

    // An aborted store does not use up the distance, so it can be stored without measuring again.
    EXPECT_TRUE(m_pScreen->Store());
    ExpectPoint("1", 600030, 5200040, 403);
    // Without an application record nothing is to be stored, and nothing was.
    const auto application = m_pScreen->GetMeasResults()->GetApplication();
    m_pScreen->GetMeasResults()->SetApplication({});
    // True here means that nothing went wrong, not that a point exists. Whoever needs the point
    // has to look at GetStoredPoint, which is null in this case.
    EXPECT_TRUE(m_pScreen->Store());
    EXPECT_TRUE(m_pScreen->GetMeasResults()->GetStoredPoint().IsNull());
    m_pScreen->GetMeasResults()->SetApplication(application);
    // Deleted again, its id comes back.
    m_pModel->GetStoredPoint()->Delete();
    m_pModel->StepBackPointId();
    EXPECT_EQ(m_pModel->GetPointId(), StringC(L"1"));
}

// StoreWith calls back once the point exists, so records can refer to it, and keeps the point and
// the records only if the callback returns true. Returning false takes both back silently, while a
// database error takes them back with a message.
TEST_F(MeasurementTest, APointIsStoredWithTheApplicationsRecordsOrNotAtAll)
{
    TBL::MeasResultsC& results = *m_pScreen->GetMeasResults();
    const auto addRecord = [&](const ODM::DbTechnicalPointRefC& stored) {
        ODM::DbPointResultC::Create(GetJob(), "Offsets", *results.GetApplication(), *stored);
    };
    const int points = CountPoints();
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    EXPECT_FALSE(results.StoreWith([&](const auto& stored) {
        addRecord(stored);
        return false;
    }));
    EXPECT_EQ(TakeMessages().size(), 0U);
    // The return type has to be written out. Without a return statement the lambda would be
    // deduced to return void.
    EXPECT_FALSE(results.StoreWith([&](const auto& stored) -> bool {
        addRecord(stored);
        throw ODM::DbErrorC(1, "the card is out");
    }));
    EXPECT_EQ(TakeMessages().size(), 1U) << "the user is told";
    EXPECT_EQ(CountPoints(), points);
    EXPECT_EQ(ODM::DbPointResultExtentC(GetJob()).Count(), 0);

    // The same distance is still there after two refusals, and it gets id 1 because the refused
    // attempts used up none.
    EXPECT_TRUE(results.StoreWith([&](const auto& stored) {
        addRecord(stored);
        return true;
    }));
    ExpectPoint("1", 600030, 5200040, 403);
    EXPECT_TRUE(ODM::DbPointResultExtentC(GetJob()).Query().Get()->GetTechnicalPoint() == results.GetStoredPoint());
}

// The axis errors act the opposite way in the two faces, so the mean of both lies on the prism
// although neither face does. Each case measures the pair, stores one point and checks that the
// pair is gone afterwards.
TEST_F(MeasurementTest, TwoFacesCancelTheErrorsOfTheInstrument)
{
    struct CaseT {
        const char* m_szName;
        int m_iFirstFace;
        bool m_bWaits;
        double m_dEast, m_dNorth, m_dHeight;
    };
    // Due north, the two directions can fall on either side of 0 and 2 pi, where a plain mean
    // would point south. The last prism is 0.05 aside and 440 - 401.5 = 38.5 up, so a tiny error
    // of the axes turns the horizontal direction a lot.
    const CaseT cases[] = {
        {"level", 1, false, 600030, 5200040, 403},
        {"begun in face II", 2, false, 600030, 5200040, 403},
        {"turned by hand", 1, true, 600030, 5200040, 403},
        {"across north", 1, false, 600000, 5200050, 390},
        {"nearly overhead", 1, false, 600000.05, 5200000, 440},
    };
    int id = 0;
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        m_world.SetAxisErrors(0.0004, 0.0003, 0);
        m_world.PlacePrism("T1", c.m_dEast, c.m_dNorth, c.m_dHeight);
        m_world.AimAt("T1", c.m_iFirstFace);
        m_world.TakeLog();
        EXPECT_TRUE(m_pScreen->StartTwoFaces(c.m_bWaits ? 2 : 1, 1, 1));
        // A program that waits for the user only gets through the first face here. The other kind
        // turns the telescope itself and needs the time for both faces.
        m_clock.Pass(c.m_bWaits ? 3000 : 10000);
        EXPECT_EQ(m_pScreen->IsWaitingForSecondFaceMeasTrigger(), c.m_bWaits);
        if (c.m_bWaits) {
            // 3 minus the face gives the other one: 1 becomes 2, and 2 becomes 1.
            m_world.AimAt("T1", 3 - c.m_iFirstFace);
            EXPECT_TRUE(m_pScreen->TriggerSecondFace(0));
            m_clock.Pass(3000);
        }
        EXPECT_EQ(m_pScreen->Count("finished 0"), 1);
        m_pScreen->TakeLog();
        // Each case stores exactly one point, so the ids run from 1 in step with this counter. A
        // case that stored none or two would upset the names of those after it.
        const std::string name = std::to_string(++id);
        ExpectPoint(name.c_str(), c.m_dEast, c.m_dNorth, c.m_dHeight);
        EXPECT_FALSE(m_pScreen->HasBothFaces());
    }
    // One face alone does not lie there, or the test shows nothing.
    m_world.PlacePrism("T1", 600030, 5200040, 403);
    m_world.AimAt("T1");
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    // An error of 0.0004 at a distance of 50 amounts to 0.02. The limit of 0.005 lies below that
    // and far above the tolerance of the cases.
    EXPECT_GT(std::abs(m_pModel->GetCurrentPosition().GetEasting() - 600030), 0.005);
}

/// Applications also put the pair together from programs of their own, in the order of the faces.
TEST_F(MeasurementTest, AveragesOnlyWhatBelongsTogether)
{
    m_world.SetAxisErrors(0.0004, 0.0003, 0);
    m_world.AimAt("T1", 2);
    // Step 8 keeps a reading for the second face and 7 one for the first. Starting in face II, the
    // reading is therefore kept with 8, step 6 turns the telescope over, and the next one is kept
    // with 7. Step 13 forms the mean and 5 stores it.
    RunSteps({3, 8, 6, 3, 7, 18, 17, 16, 11, 13, 5, 6});
    m_clock.Pass(20000);
    ExpectPoint("1", 600030, 5200040, 403);

    // By hand: one program for each face.
    m_world.AimAt("T1");
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    // Keeps the distance that StartDist has left and turns over. The kept face outlives this
    // program, and the next one completes the pair with it.
    RunSteps({7, 6});
    m_clock.Pass(5000);
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    RunSteps({8, 13, 5});
    m_clock.Pass(1500);
    ExpectPoint("2", 600030, 5200040, 403);

    // A pair left behind by a program that was stopped has nothing to do with the next target.
    m_world.SetAxisErrors(0, 0, 0);
    // Both halves of the pair are kept before the telescope turns over. Stopping after 3000
    // catches the program before step 13, so the pair is complete but not used.
    RunSteps({3, 7, 3, 8, 6, 13, 5});
    m_clock.Pass(3000);
    m_pScreen->StopMeasurement();
    EXPECT_TRUE(m_pScreen->HasBothFaces());
    m_world.AimAt("T2");
    // Step 13 finds the old pair of T1 together with a new distance to T2. It has to leave the
    // pair alone, or the point would not lie at T2.
    RunSteps({3, 13, 5});
    m_clock.Pass(3000);
    ExpectPoint("3", 600050, 5199950, 398);
}

// The height is corrected between the two faces, and the one in force at the second face counts
// for the mean. With the first height the point would come out at 403 - 1.5 = 401.5, with the mean
// of both at 402.25.
TEST_F(MeasurementTest, TheMeanOfTwoFacesHasThePrismHeightThatWasPutRight)
{
    constexpr int keepFirst = 7, keepSecond = 8;
    const auto measure = [this](float height) {
        TPI::MeasDataC config = TPI::Sensor()->GetConfig();
        config.SetReflectorHeight(height, SDI::OPTMeasDataC::DS_UserSpecified);
        config.PutInForce();
        m_pScreen->StartDist();
        m_clock.Pass(1500);
    };
    for (const int face : {1, 2}) {
        SCOPED_TRACE(face);
        m_world.AimAt("T1", face);
        measure(1.5F);
        // The reading goes to the place of the face it was taken in, not to that of the order.
        // When the loop starts in face II, the first reading is kept as the second face.
        RunSteps({face == 1 ? keepFirst : keepSecond, 6});
        m_clock.Pass(5000);
        measure(0.0F);
        RunSteps({face == 1 ? keepSecond : keepFirst, 13, 5});
        m_clock.Pass(1500);
        ExpectPoint(std::to_string(face).c_str(), 600030, 5200040, 403);
    }
}

TEST_F(MeasurementTest, ProgramsTurnToTheirTargets)
{
    // ExecuteAll stores T1 as points 1 and 3 in the two passes, and the program stores T2 as 2 and
    // 4.
    for (const int mode : {DataT::EM_Standard, DataT::EM_Tracking}) {
        SCOPED_TRACE(mode);
        SetMode(mode);
        m_world.AimAt("T1");
        m_pScreen->ExecuteAll();
        m_clock.Pass(1500);
        m_world.TakeLog();
        // The direction to T2, since the telescope still points at T1. T2 is 50 east and 50 south,
        // so Hz is 135 degrees or 0.75 pi. It is 398 - 401.5 = -3.5 in height, which makes the
        // vertical angle a little more than 90 degrees, as it counts from the zenith.
        RunSteps({ProgramT::MP_TurnFace2, ProgramT::MP_Measure, ProgramT::MP_Store}, 0.75 * PI,
                 std::atan2(std::hypot(50, 50), -3.5));
        m_clock.Pass(10000);
        EXPECT_EQ(m_pScreen->Count("finished 0"), 2);
        m_pScreen->TakeLog();
        EXPECT_EQ(TPI::Sensor()->GetFace(), 2);
        // In tracking mode distances go on after the program has ended, so the measurement has to
        // be stopped before the next pass changes the mode.
        m_pScreen->StopMeasurement();
    }
    ExpectPoint("2", 600050, 5199950, 398);
    ExpectPoint("4", 600050, 5199950, 398);

    // Names the point that a picture belongs to. The camera service asks it while it prepares the
    // record, so the point must already be stored.
    struct LinkToPointC : ABL::LinkImageHandlerI {
        int GetHandlerState() override { return 0; }
        int PrepareImageRecord(ABL::ImageRecordT& record) override
        {
            record.point = ODM::DbTechnicalPointC::Find(GetJob(), "2");
            return 0;
        }
    };
    m_pScreen->AttachCamera(TBL::CameraServiceC::Get());
    TBL::CameraServiceC::Get()->SetLinkHandler(new LinkToPointC);
    RunSteps({ProgramT::MP_OverviewPicture});
    m_clock.Pass(3000);
    // The camera service is reached through Get and not owned by the test, so the handler is taken
    // out again before it could be asked for other pictures.
    TBL::CameraServiceC::Get()->SetLinkHandler(nullptr);
    EXPECT_EQ(ODM::DbImgImageExtentC(GetJob()).Count(), 1);
    const ODM::DbImgInstOwnerFilterC ofPoint(ODM::DbImgImageInstanceC::IOT_POINT,
                                             ODM::DbTechnicalPointC::Find(GetJob(), "2").GetUniqueId());
    EXPECT_EQ(ODM::DbImgImageInstanceExtentC(GetJob()).Count(&ofPoint), 1);
    m_world.SetFeature(515, false);
    RunSteps({ProgramT::MP_TelescopePicture});
    m_clock.Pass(3000);
    // With the feature switched off, the step takes no picture but does not fail either. The
    // number of images stays at 1, and the program still ends with 0.
    EXPECT_EQ(ODM::DbImgImageExtentC(GetJob()).Count(), 1);
    EXPECT_EQ(m_pScreen->Count("finished 0"), 2);
}

TEST_F(MeasurementTest, TheModeDecidesWhatIsHit)
{
    struct CaseT {
        const char* m_szName;
        int m_iEdmKind, m_iAtrMode;
        double m_dAside;  ///< how far the telescope points past the prism
        unsigned m_uError;
    };
    const CaseT cases[] = {
        {"aimed by hand", DataT::EK_IR, DataT::AM_Off, 0.0005, 0},
        {"aimed badly by hand", DataT::EK_IR, DataT::AM_Off, 0.01, TPI::ME_EDMSignalTooWeak},
        {"found by the instrument", DataT::EK_IR, DataT::AM_On, 0.01, 0},
        {"locked", DataT::EK_IR, DataT::AM_Lock, 0.01, 0},
        {"too far off to be found", DataT::EK_IR, DataT::AM_On, 0.05, TPI::ME_ATRNoPrismFoundSmallRange},
        {"no wall behind the prism", DataT::EK_RL, DataT::AM_On, 0, TPI::ME_EDMSignalTooWeak},
    };
    // The prism is due north at the height of the telescope, so the exact direction is (0, pi / 2)
    // and m_dAside is the whole error. At a distance of 50, 0.0005 is 0.025 aside, 0.01 is 0.5 and
    // 0.05 is 2.5.
    m_world.PlacePrism("T1", 600000, 5200050, 401.5);
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        TPI::MeasDataC config;
        ASSERT_TRUE(config.Get() && config.SetEDMKind(c.m_iEdmKind) && config.SetATRMode(c.m_iAtrMode) &&
                    config.Activate());
        m_world.Aim(c.m_dAside, PI / 2);
        m_world.TakeLog();
        const int before = ODM::DbOPTMeasurementExtentC(GetJob()).Count();
        m_pScreen->ExecuteAll();
        m_clock.Pass(1500);
        // The difference is taken because the job keeps the measurements of the earlier cases. A
        // failed case must not add one.
        EXPECT_EQ(ODM::DbOPTMeasurementExtentC(GetJob()).Count() - before, c.m_uError == 0 ? 1 : 0);
        if (c.m_uError != 0) {
            EXPECT_NE(m_world.TakeLog().back().find("error " + std::to_string(c.m_uError)), std::string::npos);
        } else if (c.m_iAtrMode != DataT::AM_Off) {
            // Where the instrument finds the prism, the point lies on its centre whatever the aim.
            // Aimed by hand, the point keeps the 0.025 of the aim, which is why that case is left
            // out.
            EXPECT_NEAR(m_pModel->GetStoredPoint()->GetPosition().GetEasting(), 600000, EXACT);
        }
    }
}

TEST_F(MeasurementTest, TracksAPrismThroughALossOfSight)
{
    SetMode(DataT::EM_Tracking);
    m_pScreen->ExecuteAll();
    // Distances come every 100 ms, so 1050 covers ten of them with some margin. The program
    // reports its end once, after the first store, although the distances go on.
    m_clock.Pass(1050);
    EXPECT_EQ(m_pScreen->GetMeasState(), 2);
    EXPECT_EQ(m_pScreen->Count("event 2"), 10);
    EXPECT_EQ(m_pScreen->Count("finished 0"), 1);
    m_world.MovePrism("T1", 600035, 5200040, 403, 2);
    m_clock.Pass(3000);
    // While tracking, Store takes the latest distance. The program has already stored point 1, so
    // this one becomes 2 at the place the prism has moved to.
    EXPECT_TRUE(m_pScreen->Store());
    ExpectPoint("2", 600035, 5200040, 403);

    m_pScreen->TakeLog();
    TakeMessages();
    m_world.HidePrism("T1");
    m_clock.Pass(2000);
    EXPECT_EQ(TakeMessages(), std::vector{1454U}) << "one message, not ten a second";
    EXPECT_FALSE(m_pScreen->Store()) << "the surveyor has gone on since the last distance";
    m_world.HidePrism("T1", false);
    m_clock.Pass(1000);
    EXPECT_TRUE(m_pScreen->Store());
    m_pScreen->StopMeasurement();
    EXPECT_FALSE(m_pScreen->IsMeasuring());
    EXPECT_TRUE(m_pScreen->HasMeasurement()) << "the last distance stays";
    m_clock.Pass(1000);
    EXPECT_EQ(m_pScreen->Count("event 4"), 1);
    // The program had reported its end before the log was taken. Stopping the distances that went
    // on after it must not report a second one.
    EXPECT_EQ(m_pScreen->Count("finished"), 0);

    m_pScreen->StartDist();
    m_clock.Pass(1000);
    m_world.Fail(TPI::ME_EDMSignalTooWeak);
    m_clock.Pass(1000);
    // A failure such as this one ends tracking, unlike the loss of sight above, after which the
    // distances came back by themselves.
    EXPECT_FALSE(m_pScreen->IsMeasuring());
    m_world.MovePrism("T1", 600030, 5200040, 403, 0);
    EXPECT_FALSE(m_pScreen->Store()) << "the rod stands elsewhere";
}

TEST_F(MeasurementTest, StoresTheMeanOfAveragedDistances)
{
    SetMode(DataT::EM_Averaging);
    for (const double distance : {50.000, 50.003, 50.009}) {
        // The readings point due east and level, so the mean shows directly in the easting:
        // (50.000 + 50.003 + 50.009) / 3 = 50.004.
        m_world.AddReading(0.5 * PI, 0.5 * PI, distance);
    }
    m_pScreen->ExecuteAll();
    // Time for three readings, one every 100 ms. Averaging does not end by itself here: the
    // program stays on hold until EndAveraging lets it go on to the store.
    m_clock.Pass(350);
    EXPECT_EQ(m_pScreen->GetMeasState(), 3);
    EXPECT_TRUE(m_pScreen->IsOnHold());
    m_pScreen->EndAveraging();
    m_clock.Pass(100);
    EXPECT_EQ(m_pScreen->Count("finished 0"), 1);
    ExpectPoint("1", 600050.004, 5200000, 401.5);
}

TEST_F(MeasurementTest, APointKeepsItsIdWhileItsPlaceIsAskedAbout)
{
    m_pScreen->ExecuteAll();
    m_clock.Pass(3000);
    m_world.AimAt("T2");
    // Id 1 already lies at T1. Storing T2 under it makes the program ask first, and with
    // SetAnswerAll off the question stays open until the timer below answers it.
    m_pModel->SetPointId("1");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    OS::EventLoopC::Get().StartTimer(5000, 0, [this] {
        m_pModel->SetPointId("7");  // as after another point
        Act(R"([["Answer", 4]])");
    });
    m_pScreen->ExecuteAll();
    m_clock.Pass(10000);
    // The id is settled when the question comes up. Changing the model while it is open affects
    // neither the name of the point nor the number of points.
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), "7").IsNull());
    EXPECT_EQ(m_pScreen->GetMeasResults()->GetStoredPoint()->GetName(), L"1");
}

/// The next screen of an application opens before the last one has closed, and nobody has switched on the instrument.
TEST_F(MeasurementTest, MeasuresThePrismItselfFromTheFirstToTheLastScreen)
{
    const auto setHeight = [](float height) {
        TPI::MeasDataC config = TPI::Sensor()->GetConfig();
        config.SetReflectorHeight(height, DataT::DS_UserSpecified);
        config.PutInForce();
    };
    const auto getHeight = [] { return TPI::Sensor()->GetConfig().GetReflectorHeight(); };
    setHeight(1.5F);
    auto* const model = new TBL::SurveyModelC;
    model->SetTarget(TBL::SurveyModelC::TG_Prism);
    // Two screens share one model, as when one opens on top of the other. The height found before
    // the first activation has to survive until the last of them has closed.
    TBL::MeasurementC first, second;
    first.SetSurveyModel(model);
    second.SetSurveyModel(model);
    m_world.Connect(SIM::SE_Opt, false);
    first.Activate();
    EXPECT_EQ(getHeight(), 0.0F);
    setHeight(0.1F);
    // The same screen is activated a second time. It must not take the 0.1 now in force for the
    // height to give back later, or 1.5 would be lost.
    first.Activate();  // a child has closed
    second.Activate();
    // The second screen is still active, so the height of the prism stays. Only when that one
    // closes as well does the earlier 1.5 return.
    first.OnControllerClosed(0);
    EXPECT_EQ(getHeight(), 0.1F);
    second.OnControllerClosed(0);
    EXPECT_EQ(getHeight(), 1.5F);
    first.Activate();
    EXPECT_EQ(getHeight(), 0.1F) << "typed for the prism before";
    first.OnControllerClosed(0);
    EXPECT_EQ(getHeight(), 1.5F);
}

TEST_F(MeasurementTest, TheMeanOfDistancesBeginsAnewAtAnotherPrism)
{
    SetMode(DataT::EM_Averaging);
    m_world.AddReading(0.5 * PI, 0.5 * PI, 50.000);
    // A quarter turn away from the first reading, so it is another target. The mean starts over
    // with (80.000 + 80.010) / 2 = 80.005. With the first reading included it would be about
    // 70.003.
    m_world.AddReading(PI, 0.5 * PI, 80.000);
    m_world.AddReading(PI, 0.5 * PI, 80.010);
    m_pScreen->ExecuteAll();
    m_clock.Pass(350);
    m_pScreen->EndAveraging();
    m_clock.Pass(100);
    ExpectPoint("1", 600000, 5200000 - 80.005, 401.5);
}

/// However a program ends, its screen hears of it exactly once.
TEST_F(MeasurementTest, EachProgramEndsOnce)
{
    // m_do is what happens in the middle of the program, and m_szEnd the entry that must follow.
    // The result is 0 after a store, 2 when the application stops the program and 1 when something
    // else breaks it off.
    struct CaseT {
        const char* m_szName;
        std::function<void()> m_do;
        const char* m_szEnd;
    };
    const CaseT cases[] = {
        {"stopped", [&] { m_pScreen->StopMeasurement(); }, "finished 2"},
        {"stopped, and a distance begun and stopped",
         [&] {
             m_pScreen->StopMeasurement();
             m_pScreen->StartDist();
             m_pScreen->StopMeasurement();
         },
         "finished 2"},
        {"replaced", [&] { m_pScreen->ExecuteAll(); }, "finished 0"},
        {"stopped at the instrument", [&] { m_world.Interrupt(); }, "finished 1"},
        {"reset by the application", [&] { TPI::Sensor()->ResetDist(); }, "finished 1"},
        {"the telescope turned by somebody else", [&] { TPI::Sensor()->Turn(1, 1, 0); }, "finished 1"},
        {"no prism", [&] { m_world.HidePrism("T1"); }, "finished 1"},
        {"instrument lost", [&] { m_world.Connect(SIM::SE_Opt, false); }, "finished 1"},
        {"no distance to read", [&] { m_world.Refuse("GetMeasurement"); }, "finished 1"},
        {"the store refused", [&] { m_pModel->SetPointId(L""); }, "finished 1"},
    };
    for (const int mode : {DataT::EM_Standard, DataT::EM_Tracking}) {
        for (const CaseT& c : cases) {
            SCOPED_TRACE(std::string(c.m_szName) + (mode == DataT::EM_Tracking ? ", tracking" : ""));
            // Puts back what an earlier case may have changed: the connection, the prism, the aim,
            // the refusal and the id. The log is taken last, so the setup itself does not count.
            m_world.Connect(SIM::SE_Opt);
            m_world.HidePrism("T1", false);
            m_world.AimAt("T1");
            m_world.Refuse("GetMeasurement", 0);
            m_world.SetTimes(1, 1, 3);
            SetMode(mode);
            m_pModel->SetPointId(L"P1");
            m_clock.Pass(100);
            m_pScreen->TakeLog();

            m_pScreen->ExecuteAll();
            // The program has to be still running when the case strikes, or its normal end would
            // be counted.
            m_clock.Pass(500);
            c.m_do();
            m_clock.Pass(5000);
            // The message is evaluated only if the check fails, so the log is still there for the
            // next line. A replaced program ends silently: only the one that took its place is
            // heard.
            EXPECT_EQ(m_pScreen->Count("finished"), 1) << m_pScreen->TakeLog();
            EXPECT_EQ(m_pScreen->Count(c.m_szEnd), 1);
            m_pScreen->StopMeasurement();
            EXPECT_FALSE(m_pScreen->IsOnHold());
        }
    }
}

/// Screens start, stop and close from within everything that they hear.
TEST_F(MeasurementTest, HandlersMayDoAnything)
{
    // The entries that a program in two faces writes, from its start to its end. Each of them is
    // tried as the moment at which the screen acts.
    const char* const moments[] = {"after 0", "state 2", "event 1",  "event 2", "after 3", "after 7",
                                   "after 6", "after 8", "after 13", "store 0", "after 5", "finished 0"};
    for (const char* moment : moments) {
        // At this entry the program is already over. Stopping then changes nothing, and starting
        // another gives a second end, while at the earlier moments the first program is replaced
        // without a word.
        const bool isEnd = std::string(moment) == "finished 0";
        SCOPED_TRACE(moment);
        m_pScreen->TakeLog();
        m_pScreen->m_strDoAt = moment;
        m_pScreen->m_do = [this] { m_pScreen->StopMeasurement(); };
        m_pScreen->StartTwoFaces(1, 1, 1);
        m_clock.Pass(10000);
        EXPECT_EQ(m_pScreen->Count(isEnd ? "finished 0" : "finished 2"), 1) << m_pScreen->TakeLog();
        EXPECT_EQ(m_pScreen->Count("finished"), 1);

        m_pScreen->TakeLog();
        m_pScreen->m_strDoAt = moment;
        m_pScreen->m_do = [this] { m_pScreen->ExecuteAll(); };
        m_pScreen->StartTwoFaces(1, 1, 1);
        m_clock.Pass(15000);
        EXPECT_EQ(m_pScreen->Count("finished 0"), isEnd ? 2 : 1) << m_pScreen->TakeLog();

        m_pScreen->m_strDoAt = moment;
        // The screen closes while one of its own functions is still being called. Afterwards no
        // application may be left, and the instrument must have no order still running.
        m_pScreen->m_do = [this] { m_pScreen->Close(EC_KEY_CONT); };
        m_pScreen->StartTwoFaces(1, 1, 1);
        m_clock.Pass(10000);
        EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
        EXPECT_EQ(TPI::Sensor()->GetOrder(), TPI::SensorC::OR_None);
        // The closed screen must not be used any more. Both pointers of the fixture are renewed
        // before the next moment is tried.
        m_pScreen = Run(new SurveyScreenC);
        m_pModel = m_pScreen->GetSurveyModel();
    }
}

class HandlerC : public TBL::MeasErrorHandlerC {
public:
    explicit HandlerC(SurveyScreenC* screen) : m_pScreen(screen) {}
    // Notes the code and kind of the error and checks that the program has not reported its end
    // yet. A negative m_iAnswer passes the error on to the handling of the base class, and another
    // value is returned as the answer.
    int HandleMeasError(unsigned code, unsigned kind, int word) override
    {
        m_codes.emplace_back(code, kind);
        EXPECT_EQ(m_pScreen->Count("finished"), 0) << "the program waits for the answer";
        return m_iAnswer < 0 ? MeasErrorHandlerC::HandleMeasError(code, kind, word) : m_iAnswer;
    }

    int m_iAnswer = TBL::HK_ErrorIgnored;
    std::vector<std::pair<unsigned, unsigned>> m_codes;

private:
    SurveyScreenC* m_pScreen;
};

TEST_F(MeasurementTest, FailuresGoToTheHandlerEnabledLast)
{
    // An ignored error shows nothing and an untreated one gives a notice. With -1 the base class
    // shows the message that belongs to the error, and for an aborted measurement it shows none.
    struct CaseT {
        unsigned m_uCode, m_uKind;
        int m_iAnswer;
        std::vector<unsigned> m_messages;  ///< 0 for a notice
    };
    const CaseT cases[] = {
        {TPI::ME_EDMSignalTooWeak, 2, TBL::HK_ErrorIgnored, {}},
        {TPI::ME_EDMSignalTooWeak, 2, TBL::HK_NotTreated, {0}},
        {TPI::ME_EDMSignalTooWeak, 2, -1, {255}},
        {TPI::ME_InclineOutOfRange, 3, -1, {352}},
        {TPI::ME_MOTPositNotAchieved, 4, -1, {753}},
        {TPI::ME_ATRBackgroundTooBright, 5, -1, {1461}},
        {TPI::ME_AbortedOrOccupied, 1, -1, {}},
    };
    HandlerC first(m_pScreen);
    first.Enable();
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_uCode);
        // Enabled after first, so it is the one that has to be asked. In the end first must not
        // have heard of a single error.
        HandlerC last(m_pScreen);
        last.Enable();
        last.m_iAnswer = c.m_iAnswer;
        m_world.Fail(static_cast<int>(c.m_uCode));
        m_pScreen->ExecuteAll();
        m_clock.Pass(1500);
        EXPECT_EQ(last.m_codes, (std::vector{std::pair(c.m_uCode, c.m_uKind)}));
        EXPECT_EQ(TakeMessages(), c.m_messages);
        // The answer decides about the message only. The program ends with 1 in each case.
        EXPECT_EQ(m_pScreen->Count("finished 1"), 1);
        // Needed for the check inside the handler, which would otherwise find the end of the case
        // before.
        m_pScreen->TakeLog();
    }
    EXPECT_TRUE(first.m_codes.empty());
    // Not even the station is in the job, since its point comes with the first measurement that is
    // stored.
    EXPECT_EQ(CountPoints(), 0);
}

TEST_F(MeasurementTest, TellsHowToMeasureAWallWhereThePrismCanBeChosen)
{
    using ModelT = TBL::SurveyModelC;
    for (const auto& [target, isTold] : {std::pair(ModelT::TG_Chosen, true), std::pair(ModelT::TG_Rod, false)}) {
        m_pModel->SetTarget(target);
        for (const int error : {TPI::ME_EDMSignalTooWeak, TPI::ME_ATRNoPrismFoundSmallRange}) {
            SCOPED_TRACE(error);
            m_world.Fail(error);
            m_pScreen->ExecuteAll();
            m_clock.Pass(1500);
            // Taken from the screen itself, because the wording matters here and the helper of the
            // fixture gives only the numbers.
            const auto messages = GUI::ScreenC::Instance()->TakeMessages();
            // Has to end the test on failure, since front() of an empty list is undefined.
            ASSERT_EQ(messages.size(), 1U);
            EXPECT_EQ(messages.front().m_strText.ToUtf8().find("Reflectorless") != std::string::npos, isTold);
        }
    }
}

TEST_F(MeasurementTest, NothingIsStoredInAJobThatWasTakenAway)
{
    const std::filesystem::path job = GetJob()->GetPath().ToUtf8();
    const std::filesystem::path away = job.string() + ".away";
    // Moving the job away plays the part of a card that was pulled out. The program must end as
    // failed, and the same screen must store again once the file is back.
    std::filesystem::rename(job, away);
    m_pScreen->ExecuteAll();
    m_clock.Pass(1500);
    EXPECT_EQ(m_pScreen->Count("finished 1"), 1);
    EXPECT_EQ(CountPoints(), 0);
    std::filesystem::rename(away, job);
    m_pScreen->ExecuteAll();
    m_clock.Pass(1500);
    EXPECT_GT(CountPoints(), 0);
}

TEST_F(MeasurementTest, AScreenOpenedWithoutTheCardStoresOnceItIsBack)
{
    const std::filesystem::path job = GetJob()->GetPath().ToUtf8();
    const std::filesystem::path away = job.string() + ".away";
    std::filesystem::rename(job, away);
    // Asked for while the job is away. The record has to turn up in the job later, because the
    // point stored at the end refers to it by name.
    m_pScreen->GetMeasResults()->SetApplication(m_pScreen->GetApplicationRecord(L"Pipes", 2, 1, 0));
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    EXPECT_FALSE(m_pScreen->Store()) << "nobody may believe that it is stored";
    std::filesystem::rename(away, job);
    // No new distance is measured. The one whose store was refused is still good for another
    // attempt.
    EXPECT_TRUE(m_pScreen->Store());
    ExpectPoint("1", 600030, 5200040, 403);
    EXPECT_EQ(m_pModel->GetStoredPoint()->GetApplication()->GetName(), StringC(L"Pipes"));
}

TEST_F(MeasurementTest, APictureTakesNothingOfThePlaceOfACardThatIsOut)
{
    const std::filesystem::path card = GetJob()->GetJobFolder();
    const std::filesystem::path away = card.string() + ".away";
    std::filesystem::rename(card, away);
    // Starts as true, so the test also fails if the callback is never called.
    bool isStored = true;
    TBL::CameraServiceC::Get()->Capture(1, [&isStored](bool ok) { isStored = ok; });
    m_clock.Pass(1500);
    EXPECT_FALSE(isStored);
    EXPECT_FALSE(std::filesystem::exists(card)) << "it could not come back";
    std::filesystem::rename(away, card);
}

TEST_F(MeasurementTest, MeasuringAPointAgainGivesItsMean)
{
    // Measures T1 at the given easting, each time under the same id. Setting the id again is
    // needed because storing moves it on.
    const auto measure = [&](double east, const wchar_t* note = L"") {
        m_world.PlacePrism("T1", east, 5200040, 403);
        m_pModel->SetPointId(L"P");
        m_pModel->SetAnnotation(1, note);
        m_pScreen->ExecuteAll();
        m_clock.Pass(1500);
    };
    const auto getNote = [](const ODM::DbTechnicalPointRefC& point) {
        StringC note;
        ODM::DbTechnicalPointGenResultAccessorC(point).GetPointAnnotation(1, note);
        return note;
    };
    const TBL::MeasResultsC& results = *m_pScreen->GetMeasResults();
    measure(600030, L"leak");
    EXPECT_FALSE(results.TakesPartInAveraging());
    const auto first = results.GetStoredPoint();
    measure(600030.03);
    EXPECT_TRUE(results.TakesPartInAveraging());
    EXPECT_FALSE(results.IsAveragingWanted());
    // (0 + 0.03) / 2 = 0.015. A small difference like this is averaged without a question, so
    // IsAveragingWanted stays false.
    EXPECT_NEAR(results.GetAveragedPoint()->GetPosition().GetEasting(), 600030.015, EXACT);
    EXPECT_EQ(getNote(results.GetAveragedPoint()), "leak") << "the mean is the point now";
    EXPECT_EQ(getNote(first), "");

    // Far off, it asks before anything is stored.
    TakeMessages();
    const int points = CountPoints();
    // The new value lies 0.135 - 0.015 = 0.12 from the mean, which is enough for a question.
    // Without a yes nothing is stored, and the distance stays for use under another id.
    measure(600030.135, L"leak repaired");
    EXPECT_EQ(CountPoints(), points);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ConfirmMean});
    EXPECT_TRUE(m_pScreen->HasMeasurement()) << "for another id";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    measure(600030.135, L"leak repaired");
    EXPECT_TRUE(results.IsAveragingWanted());
    EXPECT_EQ(results.GetAveragingCount(0), 3);
    // (0 + 0.03 + 0.135) / 3 = 0.055. The mean is formed from the three measurements, not from the
    // last mean and the new value, which would give 0.075.
    EXPECT_NEAR(results.GetAveragedPoint()->GetPosition().GetEasting(), 600030.055, EXACT);
    EXPECT_EQ(results.GetAveragedPoint()->GetCoordinateClass(), SDI::PositionC::CC_Averaged);
    // The new note goes to the mean, and the one the mean had before moves to the measurement just
    // stored.
    EXPECT_EQ(getNote(results.GetAveragedPoint()), "leak repaired");
    EXPECT_EQ(getNote(results.GetStoredPoint()), "leak") << "nothing is lost";
    // Three measurements and one mean. The mean is renewed with each measurement instead of piling
    // up.
    EXPECT_EQ(ODM::DbAbstractPointC::Find(GetJob(), L"P")->GetTechnicalPoints().Count(), 4);

    // A monitored prism moves, and nobody wants the mean of that.
    m_pScreen->GetMeasResults()->SetAveraging(false);
    // Without averaging the measurement is simply added, and the mean of before stays in the job:
    // 4 + 1 = 5.
    measure(600031);
    EXPECT_FALSE(results.TakesPartInAveraging());
    EXPECT_TRUE(results.GetAveragedPoint().IsNull());
    EXPECT_EQ(ODM::DbAbstractPointC::Find(GetJob(), L"P")->GetTechnicalPoints().Count(), 5);
}

TEST_F(MeasurementTest, APowerCutLeavesNoMeasurementWithoutItsMean)
{
    m_pModel->SetPointId(L"P");
    m_pScreen->ExecuteAll();
    m_clock.Pass(1500);
    const auto id = m_pModel->GetStoredPoint()->GetAbstractPoint();
    m_pModel->SetPointId(L"P");
    m_pScreen->StartDist();
    m_clock.Pass(1500);
    // Check and Complete are called one by one in place of Store, so the test can look right after
    // Complete. The mean must be there by then and not follow in a later step.
    ASSERT_TRUE(m_pScreen->GetMeasResults()->Check());
    ASSERT_TRUE(m_pScreen->GetMeasResults()->Complete());
    EXPECT_FALSE(ABL::FindPointMean(id).IsNull()) << "it is committed by now";
}

TEST_F(MeasurementTest, AMeasurementCountsWhereItsMeanIsRefused)
{
    sqlite3* file = nullptr;
    ASSERT_EQ(sqlite3_open((GetJobsFolder() + "Site/Site.job").ToUtf8().c_str(), &file), SQLITE_OK);
    // The trigger becomes part of the job file and works for the program's own connection too. It
    // turns away the mean but lets measurements in, so two measurements must leave two points and
    // not three.
    EXPECT_EQ(sqlite3_exec(file,
                           "CREATE TRIGGER refuse BEFORE INSERT ON technical_point WHEN new.class = 30 "
                           "BEGIN SELECT RAISE(ABORT, 'refused'); END",
                           nullptr, nullptr, nullptr),
              SQLITE_OK);
    // Closed before anything is measured, so this second connection cannot hold a lock on the job.
    sqlite3_close(file);
    for (int i = 0; i < 2; ++i) {
        m_pModel->SetPointId(L"P");
        m_pScreen->ExecuteAll();
        m_clock.Pass(1500);
    }
    EXPECT_EQ(ODM::DbAbstractPointC::Find(GetJob(), L"P")->GetTechnicalPoints().Count(), 2);
    EXPECT_FALSE(m_pScreen->GetMeasResults()->TakesPartInAveraging());
}

TEST_F(MeasurementTest, ATypedPointIsNotTheOneMeasuredUnderItsId)
{
    const auto typed = StorePoint("P", GetJob(), SDI::PositionC::CC_Control);
    SDI::PositionC place = typed->GetPosition();
    // The northing comes first here. The typed place is 600030.2 east, 0.2 beside the prism, which
    // is far enough for a question.
    place.SetCoordinates({5200040, 600030.2, 403});
    typed->SetPosition(place);
    ABL::StorePointCode(typed, L"CORNER", {});
    const auto measure = [&] {
        m_pModel->SetPointId(L"P");
        m_pModel->SetCode(L"PEG");
        m_pScreen->ExecuteAll();
        m_clock.Pass(1500);
    };
    const int points = CountPoints();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    measure();
    // A no leaves the job as it was. The point is stored only on the second attempt, which is
    // answered with yes.
    EXPECT_EQ(CountPoints(), points);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ConfirmSecondPlace});
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    measure();
    // Works only for a point that has a code, since the result is used without a check for null.
    // Where the code may be missing, GetPointCode is tested directly.
    const auto getCode = [](const ODM::DbTechnicalPointRefC& point) {
        return ABL::GetPointCode(point)->GetCode()->GetName();
    };
    EXPECT_EQ(getCode(m_pModel->GetStoredPoint()), "PEG");
    EXPECT_EQ(getCode(typed), "CORNER");
    TakeMessages();
    measure();
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>()) << "the mean is where it was measured";
    EXPECT_EQ(getCode(m_pScreen->GetMeasResults()->GetAveragedPoint()), "PEG");

    // Each is edited for itself.
    ABL::StorePointCode(typed, L"WALL", {});
    EXPECT_EQ(getCode(m_pModel->GetStoredPoint()), "PEG");
    EXPECT_EQ(getCode(typed), "WALL");
    ABL::StorePointCode(typed, L"", {});
    EXPECT_TRUE(ABL::GetPointCode(typed).IsNull());

    // Typed where it was measured, it stays there.
    place = m_pModel->GetStoredPoint()->GetPosition();
    // The copied position carries the class of a measured point. It is set back to control, or the
    // typed point would no longer count as typed.
    place.SetCoordinateClass(SDI::PositionC::CC_Control);
    typed->SetPosition(place);
    measure();
    EXPECT_FALSE(m_pScreen->GetMeasResults()->TakesPartInAveraging()) << "nobody hears of a mean that moves nothing";
}

TEST_F(MeasurementTest, StoresWhatWasMeasuredWhenItAsked)
{
    const auto measure = [&] {
        m_pModel->SetPointId(L"P");
        m_pScreen->ExecuteAll();
        m_clock.Pass(1500);
    };
    measure();
    m_world.PlacePrism("T1", 600030.2, 5200040, 403);
    SetMode(DataT::EM_Tracking);
    // The question has to stay open while tracking goes on. The prism moves after 3000 and the
    // answer comes after 6000, both within the 11500 that pass in total.
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    OS::EventLoopC::Get().StartTimer(3000, 0, [&] { m_world.PlacePrism("T1", 600033, 5200040, 403); });
    OS::EventLoopC::Get().StartTimer(6000, 0, [] { Act(R"([["Key", 3]])"); });
    measure();
    m_clock.Pass(10000);
    // The prism was at 600030.2 when the question came up and at 600033 when it was answered.
    // Position and distance must both belong to the first of these.
    EXPECT_NEAR(m_pModel->GetStoredPoint()->GetPosition().GetEasting(), 600030.2, EXACT);
    EXPECT_NEAR(m_pModel->GetStoredPoint()->GetMeasurement()->GetMeasData().GetSlopeDistance(),
                std::hypot(30.2, 40, 1.5), EXACT);
}

TEST_F(MeasurementTest, ADayOfWaitingCostsNoTime)
{
    m_pScreen->ExecuteAll();
    m_clock.Pass(5000);
    const std::clock_t start = std::clock();
    // 24 * 3600 * 1000 milliseconds. An idle instrument must not be polled at short intervals, or
    // the simulated day would cost real processor time.
    m_clock.Pass(86'400'000);
    EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC / 2);
    EXPECT_TRUE(m_pScreen->ExecuteAll());
    m_clock.Pass(5000);
    // One point for the station and one for each of the two measurements.
    EXPECT_EQ(CountPoints(), 3) << "with the station";
}

TEST_F(MeasurementTest, AMissingDistanceHoldsNobodyForEver)
{
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    // A store step without a distance waits for one, but not for longer than the time passed here.
    // Nobody answers the message in this test, and the program has to end all the same.
    RunSteps({ProgramT::MP_Store});
    m_clock.Pass(11000);
    EXPECT_EQ(m_pScreen->Count("finished 1"), 1);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{261});
}

}  // namespace
