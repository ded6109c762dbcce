/*
 * Drives a small survey screen against a simulated rover and a simulated clock. A test places the
 * rover or sets its solution, lets time pass so that the receiver reads it, and then looks at the
 * model, the screen or the stored points. Placing alone changes nothing for the model: it sees the
 * rover at the next tick, and several tests depend on that. Here a position comes once a second,
 * so seconds passed are positions received. The states seen are 1 when idle, 2 while occupying and
 * 3 with a mean that waits to be stored.
 */
#include "GBL_Measurement.h"

#include "ABL_Business.h"
#include "ABL_CommandRegistry.h"
#include "ABL_CreateCtrl.h"
#include "ABL_GpsPositionHelper.h"
#include "CVT_Converter.h"
#include "CVT_TestSystems.h"
#include "GBL_SurveyModel.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "TBL_MeasResults.h"
#include "TST_Screen.h"

#include <nlohmann/json.hpp>

#include <random>

namespace {

// A micrometre: the expected values are computed, and just the rounding of doubles is allowed for.
constexpr double EXACT = 1e-6;

// The least that a measurement needs around it: a page with three lines and the controller's
// callbacks passed on. It counts what it hears so that the tests can compare.
class SurveyScreenC : public GUI::ControllerC, public GBL::MeasurementC {
public:
    SurveyScreenC()
    {
        auto* const model = new GBL::SurveyModelC;
        SetModel(model);
        SetSurveyModel(model);
        auto* const page = new GUI::StandardDialogC;
        // The kind serves as the id too, so Act, GetText and GetComboLine find a line by the same
        // number.
        for (const int kind : {240, 245, 154}) {
            page->AddCtrl(ABL::CreateCtrl(kind, model), kind);
        }
        AddDialog(1, page, true);
        GetMeasResults()->SetApplication(GetApplicationRecord(L"Test", 3, 1, 0));
    }
    void OnControllerActivated() override { Activate(); }
    void OnControllerClosed(int exitCode) override { MeasurementC::OnControllerClosed(exitCode); }
    void OnPositionUpdate(int code, int data) override
    {
        // The measurement handles the position first; the count is of notifications, including
        // those without a solution.
        MeasurementC::OnPositionUpdate(code, data);
        ++m_iPositions;
    }
    void OnReceiverEvent(int, int input) override
    {
        const GBL::EventInputT& event = GetSurveyModel()->GetEventInput(input);
        StringC text;
        // Input, count and milliseconds go into the annotation, so a stored point tells which
        // event it came from.
        text.Format(L"%d/%d/%u", input, int(event.count), event.ms);
        GetSurveyModel()->SetAnnotation(0, text);
        // One failure stays visible to the end, and after it nothing more is stored.
        m_bStored = m_bStored && Store();
        // Other positions and events come while a message is open.
        if (event.count == 1) {
            GUI::ScreenC::Instance()->SetAnswerAll(true);
            // Called after the point is stored but still inside the handler, so a test can let
            // time pass or close the screen there.
            m_onFirstEvent();
        }
    }
    void ReportAveraging() override { ++m_iReports; }

    int m_iPositions = 0;
    int m_iReports = 0;
    bool m_bStored = true;
    std::function<void()> m_onFirstEvent = [] {};
};

class SatnavTest : public TST::ScreenTestC {
protected:
    SatnavTest()
    {
        // The rover stands before the screen is made, because the model reads a position when it
        // is constructed.
        m_world.PlaceRover(600000, 5200000, 400);
        m_pScreen = Run(new SurveyScreenC);
        m_pModel = m_pScreen->GetSurveyModel();
    }
    // The active system is global, and one set by a test must not reach the next.
    ~SatnavTest() override { CVT::SetActiveSystem(nullptr); }

    SurveyScreenC* m_pScreen;
    GBL::SurveyModelC* m_pModel;
};

TEST_F(SatnavTest, StoresTheMeanOfAnOccupation)
{
    // The rover has moved but the receiver hasn't read it. Had the occupation begun with the
    // position at hand, the mean would have four positions instead of three.
    m_world.PlaceRover(600000.03, 5200000.03, 400.01);  // since the last position
    EXPECT_TRUE(m_pScreen->StartOccupation());
    // One is running already, and a second start is refused.
    EXPECT_FALSE(m_pScreen->StartOccupation());
    m_clock.Pass(1000);
    const SDI::GpsMeasDataC first = m_pModel->GetCurrentMeasurement();
    // Gives sqrt(0.03² + 0.04²) = 0.05 in space, the quality expected of the mean below.
    m_world.SetSolution(SDI::PositionC::CSC_GpsFloat, 0.03, 0.04);
    m_world.PlaceRover(600000, 5200000, 400.01);
    m_clock.Pass(2000);
    // This second brings a notification without a position: four are counted on the screen, three
    // go into the mean.
    m_world.SetSolution(0, 0, 0);
    m_clock.Pass(1000);
    EXPECT_EQ(m_pScreen->m_iPositions, 4);
    EXPECT_EQ(m_pScreen->GetMeasState(), 2);
    EXPECT_TRUE(m_pScreen->StopOccupation());
    EXPECT_EQ(m_pScreen->GetMeasState(), 3);
    EXPECT_EQ(m_pScreen->m_iPositions, 4);

    // The mean stays, whatever the receiver does until it is stored.
    m_world.SetSolution(SDI::PositionC::CSC_GpsXrtk, 0.01, 0.02);
    // Half a kilometre away and with a better solution, so any position that slipped into the
    // finished mean would show.
    m_world.PlaceRover(600500, 5200000, 400);
    m_clock.Pass(3000);
    EXPECT_EQ(m_pModel->GetCurrentMeasurement().GetCount(), 3);
    EXPECT_FALSE(m_pModel->GetCurrentMeasurement().IsPhaseProcessed());
    EXPECT_TRUE(m_pScreen->Store());
    const auto point = ODM::DbTechnicalPointC::Find(GetJob(), L"1");
    ASSERT_FALSE(point.IsNull());
    const SDI::PositionC position = point->GetPosition();
    // One position at 0.03 and two at 0 make 0.01. The heights are all 400.01.
    EXPECT_NEAR(position.GetEasting(), 600000.01, EXACT);
    EXPECT_NEAR(position.GetNorthing(), 5200000.01, EXACT);
    EXPECT_NEAR(position.GetHeight(), 400.01, EXACT);
    double quality = 0;
    EXPECT_TRUE(position.GetCoordinateQuality(SDI::PositionC::QK_Space, quality));
    EXPECT_NEAR(quality, 0.05, EXACT) << "no better than the worst position in it";
    SDI::GpsMeasDataC data;
    EXPECT_TRUE(point->GetGnssData(data));
    EXPECT_EQ(data.GetCount(), 3);
    EXPECT_EQ(data.GetWeek(), first.GetWeek()) << "begins with its first position";
    EXPECT_EQ(data.GetMilliseconds(), first.GetMilliseconds());

    EXPECT_EQ(m_pScreen->GetMeasState(), 1);
    EXPECT_EQ(m_pModel->GetPointId(), StringC(L"2"));
    // With the mean stored, the model shows the live position again, which the rover reached in
    // the meantime.
    EXPECT_NEAR(m_pModel->GetCurrentPosition().GetEasting(), 600500, EXACT);
}

// Each case is a walk in steps of seconds, followed by the key. Expected are the place of the mean
// and the number of positions in it; the count tells which were left out even where the place
// would look right.
TEST_F(SatnavTest, TheMeanIsWhereThePoleStoodLast)
{
    struct SolutionT {
        int m_iKind;
        double m_dPlan, m_dHeight;
    };
    // In space these deviate by about 0.022, 0.5 and 2.5 m, so whole kinds of solution can drop
    // out of a mean for being much worse than the best.
    constexpr SolutionT fixed{SDI::PositionC::CSC_GpsXrtk, 0.01, 0.02},
        floating{SDI::PositionC::CSC_GpsFloat, 0.3, 0.4}, code{SDI::PositionC::CSC_GpsCode, 1.5, 2.0}, none{0, 0, 0};
    struct StepT {
        int m_iSeconds;
        double m_dAhead;  ///< metres past the point
        SolutionT m_solution;
    };
    // Measured ends with StopOccupation and Staked with HoldPosition. The first wants more than
    // one position as proof of a small move, the second goes by the newest.
    enum EndT { Measured, Staked };
    struct CaseT {
        const char* m_szName;
        std::vector<StepT> m_track;
        EndT m_eEnd;
        double m_dAhead;
        int m_iCount;
        double m_dHeight = 400;
    };
    // Two positions after a shift of 0.04 are a new place, while a single one is noise and stays
    // in: 0.04 / 20 = 0.002. A shift of 0.01 is within the solution's own deviation, so all eleven
    // count and eight at -0.01 give -0.08 / 11. A single jump of 0.15 is too far to be noise and
    // is left out.
    const CaseT cases[] = {
        {"from the side", {{8, -0.09, fixed}, {3, 0, fixed}}, Measured, 0, 3},
        {"from close by", {{8, -0.04, fixed}, {2, 0, fixed}}, Measured, 0, 2},
        {"closer still", {{8, -0.02, fixed}, {3, 0, fixed}}, Measured, 0, 3},
        {"within what the solution is worth", {{8, -0.01, fixed}, {3, 0, fixed}}, Measured, -0.08 / 11, 11},
        {"there and back", {{8, 0, fixed}, {4, 0.04, fixed}, {4, 0, fixed}}, Measured, 0, 4},
        {"a small jump at the end", {{19, 0, fixed}, {1, 0.04, fixed}}, Measured, 0.002, 20},
        {"a small jump before the end", {{18, 0, fixed}, {1, 0.04, fixed}, {1, 0, fixed}}, Measured, 0.002, 20},
        {"from the side, where no heights are known", {{8, -3, fixed}, {3, 0, fixed}}, Measured, 0, 3, GMP::UNDEFINED},
        {"from afar, with code alone", {{5, -3, code}, {5, 0, fixed}}, Measured, 0, 5},
        {"at the point, with a poor solution first", {{5, 0.4, floating}, {5, 0, fixed}}, Measured, 0, 5},
        {"a jump at the end", {{50, 0, fixed}, {1, 0.15, fixed}}, Measured, 0, 50},
        {"a jump on the way", {{5, 0, fixed}, {1, 0.15, fixed}, {5, 0, fixed}}, Measured, 0, 10},
        {"lifted before the key", {{20, 0, fixed}, {1, 0.2, fixed}, {1, 0.9, fixed}}, Measured, 0, 20},
        {"still walking", {{5, -3, fixed}, {1, -2, fixed}, {1, -1, fixed}, {1, 0, fixed}}, Measured, 0, 1},
        {"a gap", {{5, 0, fixed}, {5, 0, none}, {5, 0, fixed}}, Measured, 0, 10},
        {"a branch in the wind", {{5, 0, fixed}, {4, 0.2, floating}}, Measured, 0, 5},
        {"into the wood", {{5, -8, fixed}, {5, 0, code}}, Measured, 0, 5},
        {"first position at the peg", {{8, -0.09, fixed}, {1, 0, fixed}}, Staked, 0, 1},
        {"first position at the peg, from close by", {{8, -0.02, fixed}, {1, 0, fixed}}, Staked, 0, 1},
        {"to the peg under a tree", {{8, -0.3, fixed}, {3, 0, floating}}, Staked, 0, 3},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // The case before may have ended with a poor solution. One second with a fixed one gives
        // the start a good current position, and Reset then drops the old mean.
        m_world.SetSolution(fixed.m_iKind, fixed.m_dPlan, fixed.m_dHeight);
        m_clock.Pass(1000);
        m_pScreen->Reset();
        ASSERT_TRUE(m_pScreen->StartOccupation());
        for (const StepT& step : c.m_track) {
            m_world.SetSolution(step.m_solution.m_iKind, step.m_solution.m_dPlan, step.m_solution.m_dHeight);
            // Placed before the time passes, so the first position of a step is already at its new
            // place.
            m_world.PlaceRover(600000 + step.m_dAhead, 5200000, c.m_dHeight);
            m_clock.Pass(1000 * step.m_iSeconds);
        }
        EXPECT_TRUE(c.m_eEnd == Staked ? m_pScreen->HoldPosition() : m_pScreen->StopOccupation());
        // The northing is the same in all cases; only the easting tells the places apart.
        EXPECT_NEAR(m_pModel->GetCurrentPosition().GetEasting(), 600000 + c.m_dAhead, EXACT);
        EXPECT_EQ(m_pModel->GetCurrentMeasurement().GetCount(), c.m_iCount);
    }
}

/// As a fixed solution does it: two millimetres from one position to the next, and a centimetre in some minutes, or
/// under trees in a quarter of a minute.
TEST_F(SatnavTest, NoiseIsNoMoveOfThePole)
{
    constexpr int count = 200;
    // The fixed seed gives the same noise in each run, so a failure can be repeated.
    std::mt19937 random(1);
    std::normal_distribution<double> noise;
    struct CaseT {
        double m_dBeside, m_dSway, m_dSeconds;
    };
    // The sway is a sine with a period of 2π times the seconds: about 250 s for 5 mm, about 31 s
    // for a centimetre. The second case starts 3 cm beside the point and must lose that part.
    for (const auto& [beside, sway, seconds] : {CaseT{0.0, 0.005, 40}, {0.03, 0.005, 40}, {0.0, 0.01, 5}}) {
        SCOPED_TRACE(testing::Message() << beside << " m beside, sways by " << sway);
        m_pScreen->Reset();
        ASSERT_TRUE(m_pScreen->StartOccupation());
        double sum = 0.0;
        const auto stand = [&](double off, int positions) {
            // Begins anew with each stand, so in the end it holds the last one alone, which is
            // what the mean is compared with.
            sum = 0.0;
            for (int i = 0; i < positions; ++i) {
                const double east = off + sway * std::sin(i / seconds) + 0.002 * noise(random);
                sum += east;
                m_world.PlaceRover(600000 + east, 5200000 + 0.002 * noise(random), 400 + 0.004 * noise(random));
                m_clock.Pass(1000);
            }
        };
        // Without an offset there is no first stand, and the occupation starts on the point.
        stand(beside, beside == 0.0 ? 0 : 20);
        stand(0.0, count);
        EXPECT_TRUE(m_pScreen->StopOccupation());
        // Exactly the last stand: noise and sway have cost no position, and none of those beside
        // the point came in.
        EXPECT_EQ(m_pModel->GetCurrentMeasurement().GetCount(), count);
        EXPECT_NEAR(m_pModel->GetCurrentPosition().GetEasting(), 600000 + sum / count, EXACT);
    }
}

TEST_F(SatnavTest, AMeanBelongsToThePlaceWhereTheRoverStands)
{
    const auto getEasting = [this] { return m_pModel->GetCurrentPosition().GetEasting(); };
    // Again the receiver hasn't read this place when both keys are pressed.
    m_world.PlaceRover(600000.5, 5200000, 400);
    EXPECT_TRUE(m_pScreen->StartOccupation() && m_pScreen->StopOccupation());
    EXPECT_EQ(m_pScreen->GetMeasState(), 2) << "the last position is from before the pole was set down";
    m_clock.Pass(1000);
    // The first position after the start completes the occupation that was already stopped.
    EXPECT_EQ(m_pScreen->GetMeasState(), 3);
    EXPECT_NEAR(getEasting(), 600000.5, EXACT);

    // Who stakes a point presses the key first, and walks.
    m_pScreen->Reset();
    EXPECT_TRUE(m_pScreen->StartOccupation());
    m_clock.Pass(2000);
    // Ten metres at 5 m/s take two seconds, so the rover stands for the remaining six of the
    // eight.
    m_world.MoveRover(600010.5, 5200000, 400, 5.0);
    m_clock.Pass(8000);
    EXPECT_TRUE(m_pScreen->StopOccupation());
    // Neither the seconds at the start nor those on the way may pull the mean back.
    EXPECT_NEAR(getEasting(), 600010.5, EXACT);

    // Entered while the mean waits, so the stored data must carry this height and not the one it
    // was measured with.
    Act(R"([["Enter", 240, "1.5"]])");
    EXPECT_TRUE(m_pScreen->Store());
    SDI::GpsMeasDataC data;
    EXPECT_TRUE(m_pModel->GetStoredPoint()->GetGnssData(data));
    EXPECT_EQ(data.GetAntenna().GetHeight(), 1.5F) << "as the screen showed it";
}

// The pole is 2.0 m long but 1.8 is typed at first. Corrected during or after the occupation, it
// lowers the point by 0.2 to 399.8; corrected before, it changes no position.
TEST_F(SatnavTest, ACorrectedAntennaHeightMovesThePointUntilItIsStored)
{
    enum WhenT { Before, AtOnce, Meanwhile, Afterwards };
    struct CaseT {
        WhenT m_eWhen;
        double m_dHeight;
    };
    for (const auto& [when, height] : {CaseT{Before, 400}, {AtOnce, 399.8}, {Meanwhile, 399.8}, {Afterwards, 399.8}}) {
        SCOPED_TRACE(when);
        const auto correct = [=](WhenT now) {
            if (when == now) {
                Act(R"([["Enter", 240, "2.0"]])");
            }
        };
        // The antenna outlives a round, so each one has to start from the wrong height again.
        Act(R"([["Enter", 240, "1.8"]])");
        correct(Before);
        m_clock.Pass(1000);
        // The same key goes through the whole measurement: the first press starts it, the second
        // stops it and the third stores.
        m_pScreen->GoOn();
        correct(AtOnce);
        m_clock.Pass(2000);
        correct(Meanwhile);
        m_clock.Pass(2000);
        m_pScreen->GoOn();
        correct(Afterwards);
        // The line must show the corrected height before anything is stored.
        EXPECT_TRUE(GetText(245).ends_with(when == Before ? "400.000 m" : "399.800 m")) << "at once: " << GetText(245);
        m_pScreen->GoOn();
        const auto point = m_pModel->GetStoredPoint();
        SDI::GpsMeasDataC data;
        ASSERT_TRUE(!point.IsNull() && point->GetGnssData(data));
        EXPECT_NEAR(point->GetPosition().GetHeight(), height, EXACT);
        EXPECT_EQ(data.GetAntenna().GetHeight(), 2.0F);
        // The rover is still at 400. The correction belonged to the mean and must not stay with
        // live positions.
        EXPECT_NEAR(m_pModel->GetCurrentPosition().GetHeight(), 400, EXACT) << "of the next point";
    }
}

/// People walk on before they store, too; but whoever has said "No" has nothing more to store from there.
TEST_F(SatnavTest, AfterANoTheNextPointIsNotWhereTheLastOneWas)
{
    // Each occupation uses the same point id, so storing the second one raises a question.
    const auto occupy = [this](double east) {
        m_world.PlaceRover(east, 5200000, 400);
        m_clock.Pass(1000);
        m_pModel->SetPointId(L"P");
        m_pScreen->GoOn();
        m_clock.Pass(2000);
        m_pScreen->GoOn();
    };
    occupy(600000);
    // Ten metres away before anything was refused: the mean stays, and the point is stored where
    // the pole stood.
    m_world.PlaceRover(600010, 5200000, 400);
    m_clock.Pass(3000);
    EXPECT_TRUE(m_pScreen->Store());
    EXPECT_NEAR(m_pModel->GetStoredPoint()->GetPosition().GetEasting(), 600000, EXACT);

    occupy(600020);
    // The answer is queued beforehand, because Store opens the message and returns after it is
    // answered.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    EXPECT_FALSE(m_pScreen->Store());
    // Two centimetres aside and six up are still the same place, so the refused mean is kept.
    m_world.PlaceRover(600020.02, 5200000, 400.06);
    m_clock.Pass(3000);
    EXPECT_EQ(m_pScreen->GetMeasState(), 3) << "he types another id";
    // Takes the refusal back: the metre walked next would otherwise discard the mean.
    m_pScreen->StopOccupation();
    m_world.PlaceRover(600021, 5200000, 400);
    m_clock.Pass(1000);
    EXPECT_EQ(m_pScreen->GetMeasState(), 3) << "he is asked again, and walks on";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    // Refused again with the rover already a metre away, so the next position is enough to give
    // the mean up.
    EXPECT_FALSE(m_pScreen->Store());
    m_clock.Pass(1000);
    EXPECT_EQ(m_pScreen->GetMeasState(), 1);
    EXPECT_EQ(GetScreen()["info"], "The pole has moved. Measure again.");
}

// The rover moves at 10 m/s, so a wrong moment shows as a wrong easting: one second is ten metres.
TEST_F(SatnavTest, AnEventHasThePlaceOfItsOwnTime)
{
    m_clock.Pass(1000);
    m_world.MoveRover(600100, 5200000, 400, 10.0);
    // The movement begins at this moment, and event times are counted from it.
    const SDI::GpsMeasDataC start = m_pModel->GetCurrentMeasurement();
    const auto raise = [&](unsigned count, unsigned milliseconds) {
        m_world.RaiseEvent(1, count, static_cast<unsigned>(start.GetWeek()), start.GetMilliseconds() + milliseconds, 0);
    };
    // Holds the first handler for two seconds. Fixes go on meanwhile, and the second event has to
    // wait its turn without taking the place of a later moment.
    m_pScreen->m_onFirstEvent = [&] { m_clock.Pass(2000); };  // somebody reads a message
    raise(1, 730);
    m_clock.Pass(500);
    raise(2, 1460);
    m_clock.Pass(5000);
    std::vector<double> eastings;
    for (auto point = ODM::DbTechnicalPointExtentC(GetJob()).Query(); !point.IsAtEnd(); point.Next()) {
        eastings.push_back(point.Get()->GetPosition().GetEasting());
    }
    ASSERT_EQ(eastings.size(), 2U);
    // 0.73 s at 10 m/s, between the fixes at 0 and 10 m.
    EXPECT_NEAR(eastings[0], 600007.3, EXACT);
    // 1.46 s, between 10 and 20 m, although the rover is farther on when the event is handled.
    EXPECT_NEAR(eastings[1], 600014.6, EXACT);
}

TEST_F(SatnavTest, WithoutAPositionNothingIsOccupiedOrStored)
{
    EXPECT_FALSE(m_pScreen->AbortOccupation());
    EXPECT_TRUE(m_pScreen->StartOccupation());
    EXPECT_TRUE(m_pScreen->AbortOccupation());
    // Holding needs no occupation before it; the current position becomes the mean.
    EXPECT_TRUE(m_pScreen->HoldPosition());
    // First there is no solution, then no receiver either. Both leave the model without a
    // position, but the user is told different reasons.
    for (const bool isConnected : {true, false}) {
        m_world.Connect(SIM::SE_Gnss, isConnected);
        m_world.SetSolution(0, 0, 0);
        m_clock.Pass(1000);
        EXPECT_FALSE(m_pScreen->IsOnHold()) << "there is still a mean to store";
        EXPECT_FALSE(m_pScreen->StartOccupation()) << "and it survives";
        EXPECT_EQ(GetScreen()["info"], isConnected ? "There is no GNSS position." : "The receiver is not connected.");
    }
    // The mean from before the loss is stored once, and then there is nothing for a second point.
    EXPECT_TRUE(m_pScreen->Store());
    EXPECT_TRUE(m_pScreen->IsOnHold());
    EXPECT_FALSE(m_pScreen->Store());
    EXPECT_EQ(CountPoints(), 1);
    // The receiver is disconnected since the last round, so neither the helper nor the satellite
    // command is offered.
    EXPECT_EQ(ABL::CreateBusiness(0), nullptr);
    EXPECT_FALSE(ABL::CommandRegistryC::Instance()->Execute(411));
}

TEST_F(SatnavTest, EachReceiverEventStoresAPointInOrder)
{
    // Three positions arrive inside the first handler. Each would read further events if the
    // receiver let nested calls do so, and the order would be lost.
    m_pScreen->m_onFirstEvent = [this] { m_clock.Pass(3000); };
    for (unsigned count = 1; count <= 5; ++count) {
        // The inputs alternate, 1, 2, 1, 2, 1, and both must come through a single queue.
        m_world.RaiseEvent(count % 2 == 0 ? 2 : 1, count, 2400, count * 200, 0);
    }
    m_clock.Pass(5000);
    EXPECT_TRUE(m_pScreen->m_bStored);
    std::string stored;
    for (auto point = ODM::DbTechnicalPointExtentC(GetJob()).Query(); !point.IsAtEnd(); point.Next()) {
        StringC annotation;
        ODM::DbTechnicalPointGenResultAccessorC(point.Get()).GetPointAnnotation(0, annotation);
        stored += (point.Get()->GetName() + L":" + annotation + L" ").ToUtf8();
    }
    // The point ids count up together with the events, so none was skipped, doubled or overtaken.
    EXPECT_EQ(stored, "1:1/1/200 2:2/2/400 3:1/3/600 4:2/4/800 5:1/5/1000 ");
    // An annotation belongs to the point it was stored with, and the next starts without.
    EXPECT_TRUE(m_pModel->GetAnnotation(0).IsEmpty());
}

// The handler that closes the screen is still running when Close is called, with two more events
// waiting behind it.
TEST_F(SatnavTest, AScreenMayCloseWhileItHearsOfAnEvent)
{
    m_pScreen->m_onFirstEvent = [this] { m_pScreen->Close(EC_KEY_CONT); };
    for (unsigned count = 1; count <= 3; ++count) {
        m_world.RaiseEvent(1, count, 2400, count * 200, 0);
    }
    m_clock.Pass(3000);
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    // The first was stored before the screen closed; the other two find nobody to store them.
    EXPECT_EQ(CountPoints(), 1);
}

/// The limit is in metres, though the positions are latitudes and longitudes.
TEST_F(SatnavTest, MeasuringAPointAgainGivesItsMeanInTheGrid)
{
    const CVT::CoordinateSystemC utm = TestSystems::MakeUtm32();
    // From here on the receiver gives WGS84, so the points are stored as latitude and longitude.
    CVT::SetActiveSystem(&utm);
    const auto measure = [&](double east) {
        m_world.PlaceRover(east, 5200000, 400);
        m_clock.Pass(1000);
        // The same id each time makes the later ones repeated measurements of one point.
        m_pModel->SetPointId(L"P");
        EXPECT_TRUE(m_pScreen->Store());
    };
    const TBL::MeasResultsC& results = *m_pScreen->GetMeasResults();
    measure(600000);
    EXPECT_EQ(m_pScreen->m_iReports, 0);
    EXPECT_EQ(m_pModel->GetStoredPoint()->GetPosition().GetCRS().GetSystemKind(), SDI::CrsC::CS_Geodetic);
    // Four centimetres apart is averaged without a question, and the mean lies halfway.
    measure(600000.04);
    EXPECT_EQ(m_pScreen->m_iReports, 1);
    EXPECT_FALSE(results.IsAveragingWanted());
    ASSERT_FALSE(results.GetAveragedPoint().IsNull());
    // A tenth of a millimetre, since the coordinates have gone to WGS84 and back.
    EXPECT_NEAR(results.GetAveragedPoint()->GetPosition().GetEasting(), 600000.02, 1e-4);
    // The third one is too far from the others to be averaged silently, so it takes a Yes.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    measure(600000.26);
    EXPECT_TRUE(results.IsAveragingWanted());
    EXPECT_EQ(results.GetAveragingCount(1), 3);
    // (0 + 0.04 + 0.26) / 3 = 0.10: all three count alike, and the former mean isn't used as a
    // single value.
    EXPECT_NEAR(results.GetAveragedPoint()->GetPosition().GetEasting(), 600000.10, 1e-4);
}

TEST_F(SatnavTest, LinesAndHelpersFollowTheReceiver)
{
    // An empty entry is no height: the line has to show the one before again.
    Act(R"([["Enter", 240, "1.8"], ["Enter", 240, ""]])");
    EXPECT_FALSE(m_pScreen->GetComboLine(240)->IsEmpty()) << "1.8 still counts";
    EXPECT_EQ(m_pModel->GetAntenna().GetHeight(), 1.8F);
    EXPECT_EQ(m_pModel->GetCurrentMeasurement().GetAntenna().GetHeight(), 1.8F);
    EXPECT_FALSE(m_pScreen->GetComboLine(245)->IsEmpty());

    const auto helper = std::dynamic_pointer_cast<ABL::GpsPositionHelperI>(ABL::CreateBusiness(0));
    ASSERT_NE(helper, nullptr);
    int told = 0, found = 0;
    OBS::ObserverC observer([&](int a, int b) {
        // Asked from inside the notification, as users of the helper do it; the position must be
        // up to date by then.
        SDI::PositionC position;
        ++told;
        found += static_cast<int>(helper->GetPosition(a, b, position));
    });
    observer.Attach(helper->GetSubject());
    helper->Start();
    m_clock.Pass(2000);
    m_world.SetSolution(0, 0, 0);
    m_clock.Pass(2000);
    // Two seconds with a solution and two without. Screen and helper share one timer, so nobody is
    // told twice, and a lost solution is reported too.
    EXPECT_EQ(told, 4);
    EXPECT_EQ(found, 2);
    EXPECT_TRUE(m_pScreen->GetComboLine(245)->IsEmpty());
    EXPECT_TRUE(m_pScreen->GetComboLine(154)->IsEmpty());

    // Set before the command runs, but the dialog is checked after another second so that it has
    // had a position of its own.
    m_world.SetSky(9, 17, 3);
    m_world.SetSolution(4, 0.01, 0.02);
    EXPECT_TRUE(ABL::CommandRegistryC::Instance()->Execute(411));
    m_clock.Pass(1000);
    const auto sky = nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson())["ctrls"];
    EXPECT_EQ(sky[0]["text"], "9");
    EXPECT_EQ(sky[1]["text"], "17");
}

}  // namespace
