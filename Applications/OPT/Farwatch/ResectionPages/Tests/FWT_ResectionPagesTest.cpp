/*
 * Drives the results screen with keys, tabs and typed values and checks what it shows, what it
 * says and what the instrument holds afterwards. The fixture computes measurements from a known
 * station to four targets, so the right result is known in advance. Each test opens the screen on
 * these targets, acts, and reads the controls back. Questions have to be answered ahead of the key
 * that raises them.
 */
#include "FWT_ResectionResultsController.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "TBL_SurveyModel.h"
#include "TPI_InstrumentSetup.h"
#include "TST_Screen.h"

#include <cmath>

namespace {

using ModelT = PWZ::ResectionResultsModel;

// The format cuts the name after 12 characters and writes the number with three digits: "S1" and 1
// give "S1#001", the id that Open sets.
constexpr PWZ::ResectionUserT USER = {.m_iApplicationId = FWT::AT_AppId,
                                      .m_szRecordName = "TM_Setup",
                                      .m_szLogChannel = FWT::LOG,
                                      .m_szStationIdFormat = "%.12s#%.03d",
                                      .m_iLastStationIdTry = 999,
                                      .m_bKeepsHeightInForce = true,
                                      .m_iLeastHelmertHeights = 2,
                                      .m_bSelectsWithoutSolution = true,
                                      .m_bStoresLastCount = true,
                                      .m_bRenamesStation = true};

/// The results of a station at 1000, 2000, 100 that was thought to stand ten metres beside.
class FarwatchResectionPages : public TST::ScreenTestC {
protected:
    FarwatchResectionPages()
    {
        // The instrument believes in easting 990 while the measurements below are made from 1000,
        // so a result near 1000 can't come from the old setup.
        m_world.PlaceStation(990.0, 2000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        AddTarget("A", 1050, 2050, 104);
        AddTarget("B", 1040, 1930, 99);
        AddTarget("C", 920, 1960, 101);
        AddTarget("D", 960, 2080, 108);
    }
    // The value beside shifts only the measured easting. The stored coordinates stay where they
    // were, which makes a target that doesn't fit.
    void AddTarget(const char* id, double easting, double northing, double height, double beside = 0.0)
    {
        const double dE = easting + beside - 1000.0;
        const double dN = northing - 2000.0;
        // Heights count from the axis of the instrument, 1.5 above the ground point at 100. Target
        // A at 104 lies 2.5 above it.
        const double dH = height - 100.0 - 1.5;
        SDI::OPTMeasDataC measurement;
        // Easting comes first in atan2, so the angle counts from north towards east. Target A, 50
        // east and 50 north, gets 45 degrees.
        measurement.SetHz(std::atan2(dE, dN));
        // The angle counts down from the zenith: a level sight gives a right angle, and a higher
        // target a smaller one.
        measurement.SetV(std::atan2(std::hypot(dE, dN), dH));
        measurement.SetSlopeDistance(std::hypot(dE, dN, dH));
        measurement.SetValidity(15);
        measurement.SetTime(GMAT::Now());
        auto point = StorePoint(id, GetJob(), SDI::PositionC::CC_Control);
        SDI::PositionC position = point->GetPosition();
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        // Northing stands before easting here, the other way round than in the parameters.
        position.SetCoordinates({northing, easting, height});
        point->SetPosition(position);
        const auto target = PWZ::ResectionTarget::Create();
        target->SetPointId(id);
        target->SetMeasurement(measurement, SDI::PositionC());
        target->SetSourcePosition(position);
        target->SetTechPointSource(point);
        m_resection.Targets()->Add(target);
    }
    void Open(bool isRepeated = false)
    {
        auto* const model = new ModelT;
        m_model.SetModel(model);
        model->SetSurveyModel(new TBL::SurveyModelC);
        // The model gets the address of the fixture's resection, so all screens that one test
        // opens work on the same target objects.
        model->SetResection(&m_resection);
        model->Reset();
        model->SetStationId("S1#001");
        model->SetWeightingRobust(false);
        model->SetTolerances(1.5e-4, 0.025, 0.025);
        // The results have to be there before the screen runs, as it shows them from the start.
        model->CalculateResults();
        auto* const screen = new FWT::ResectionResultsController(isRepeated);
        screen->SetModel(model);
        Run(screen);
    }
    // An empty field arrives as null and becomes UNDEFINED, so that a comparison with a number
    // fails instead of the conversion.
    static double GetValue(int item)
    {
        const auto value = GetCtrl(item)["value"];
        return value.is_null() ? GMP::UNDEFINED : double(value);
    }

    // Declared before the model handler and therefore destroyed after it, because the model refers
    // to it.
    PWZ::Resection m_resection{USER};
    GUI::ModelHandlerC m_model;
};

TEST_F(FarwatchResectionPages, ATargetThatDoesNotFitIsLeftOut)
{
    // The target is measured 0.300 beside its place, twelve times the tolerance of 0.025 that Open
    // sets.
    AddTarget("Bad", 1060, 2010, 100, 0.300);
    // Messages are expected while the screen opens, and nobody is there to answer them.
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Open();
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_GT(TakeMessages().size(), 0U);
    EXPECT_TRUE(GetCtrl(ModelT::MI_Easting).contains("beyond")) << "or it looks like a place to trust";
    Act(R"([["Key", 2]])");
    EXPECT_FALSE(GetCtrl(ModelT::MI_Easting).contains("beyond")) << "robust: the target has lost its weight";
    Act(R"([["Key", 2]])");
    // Row 4 is the fifth target added, since rows count from 0.
    Act(R"([["Tab", 3], ["Choose", "#0", 4], ["Key", 2], ["Key", 2], ["Key", 2]])");
    EXPECT_EQ(GetCtrl("#0")["rows"][4]["cells"], nlohmann::json({"Bad", "No", "---", "---", "---"}));
    Act(R"([["Tab", 0]])");
    // The four targets left fit exactly, so the true station has to come out almost without a
    // remainder.
    EXPECT_NEAR(GetValue(ModelT::MI_Easting), 1000.0, 1e-5);
    EXPECT_NEAR(GetValue(ModelT::MI_Northing), 2000.0, 1e-5);
    EXPECT_NEAR(GetValue(ModelT::MI_Height), 100.0, 1e-5);
    EXPECT_FALSE(GetCtrl(ModelT::MI_Easting).contains("beyond"));
}

TEST_F(FarwatchResectionPages, WhoLeavesATargetOutLearnsThatTheNextSetupHasItAgain)
{
    // Only the last case, both repeated and changed, may mention that the choice counts for this
    // time; the first two show that neither condition is enough alone.
    const struct {
        bool m_bRepeated, m_bChanged;
    } cases[] = {{true, false}, {false, true}, {true, true}};
    for (const auto& c : cases) {
        Open(c.m_bRepeated);
        if (c.m_bChanged) {
            Act(R"([["Tab", 3], ["Choose", "#0", 3], ["Key", 2]])");
        }
        // Earlier messages are taken away first, so that the last one found below comes from the
        // key press.
        GUI::ScreenC::Instance()->TakeMessages();
        // The answers are used in order: Yes for the question whether to update the setup, Ok for
        // the message that it was applied.
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(R"([["Key", 0]])");
        const std::string told = GUI::ScreenC::Instance()->TakeMessages().back().m_strText.ToUtf8();
        EXPECT_EQ(told.find("this time only") != std::string::npos, c.m_bRepeated && c.m_bChanged) << told;
    }
}

TEST_F(FarwatchResectionPages, NothingIsAcceptedWithoutAStation)
{
    Open();
    EXPECT_EQ(GetKeyLabel(0), "Set up");
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Tab", 3], ["Choose", "#0", 3]])");
    // Starting at row 3, the three presses take away D, C and B, which leaves A alone.
    for (int i = 0; i < 3; ++i) {  // from the last on, without choosing again
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        Act(R"([["Key", 3]])");
    }
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_EQ(GetRows(), "A");
    // One target gives no station, so the key has lost its label and can't offer to set up.
    EXPECT_EQ(GetKeyLabel(0), "");
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(ModelT::MI_Easting), "");
}

TEST_F(FarwatchResectionPages, TheStationTakesItsIdAndInstrumentHeight)
{
    Open();
    StorePoint("Taken", GetJob(), SDI::PositionC::CC_Reference);
    Act(R"([["Tab", 1], ["Enter", 6, "Taken"]])");
    // A point named "Taken" exists in the job, so the screen refuses that id and keeps the old
    // one.
    EXPECT_EQ(GetText(ModelT::MI_StationId), "S1#001");
    // 10 cm higher above the ground point: that lies 10 cm lower.
    Act(R"([["Enter", 6, "Pier"], ["Enter", 7, "1.6"], ["Enter", 8, "PILLAR"], ["Tab", 0]])");
    // The axis stays at 101.5, as the measurements fix it. With 1.6 instead of 1.5 below it, the
    // ground point comes to 99.9.
    EXPECT_NEAR(GetValue(ModelT::MI_Height), 99.9, 1e-5);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    // Read from the instrument and not from the model, to show that the setup really arrived
    // there.
    TPI::InstrumentSetupC setup;
    setup.Get();
    EXPECT_EQ(setup.GetStationId(), "Pier");
    EXPECT_NEAR(setup.GetStationPosition().GetEasting(), 1000.0, 1e-5);
    EXPECT_NEAR(setup.GetInstrumentHeight(), 1.6, 1e-6);
}

TEST_F(FarwatchResectionPages, AnInstrumentHeightThatNobodyAcceptedGoesAgain)
{
    Open();
    TPI::InstrumentSetupC before;
    before.Get();
    // The typed height changes the borrowed station at once. Escape closes the screen without
    // Keep, so the station is given back.
    Act(R"([["Tab", 1], ["Enter", 7, "1.75"], ["Escape"]])");
    TPI::InstrumentSetupC after;
    after.Get();
    // Compared exactly, without a tolerance, because the old value has to return and not one
    // computed anew.
    EXPECT_EQ(after.GetInstrumentHeight(), before.GetInstrumentHeight());
}

TEST_F(FarwatchResectionPages, ScalesAreFactorsOrPpm)
{
    Open();
    Act(R"([["Tab", 1]])");
    // A factor of exactly 1 is the same as 0.0 ppm. Key 4 changes between the two fields, of which
    // one is hidden at a time.
    EXPECT_EQ(GetText(ModelT::MI_CurrentScale), "1.000000000000");
    EXPECT_EQ(GetText(ModelT::MI_CurrentScalePpm), "hidden");
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetText(ModelT::MI_CurrentScale), "hidden");
    EXPECT_EQ(GetText(ModelT::MI_CurrentScalePpm), "0.0");
}

}  // namespace
