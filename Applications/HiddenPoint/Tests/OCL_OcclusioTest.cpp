/*
 * Plays whole sessions of the hidden point program against a simulated instrument and checks
 * titles, messages, texts and what ends up in the job. The fixture sets up a station and places
 * prisms on a slanting rod whose tip is known, so expected coordinates follow from geometry. A
 * test usually stores settings, starts the program, measures the prisms in turn and then names and
 * stores the hidden point. Answers to message boxes are queued before the action that raises them.
 * The simulated clock moves on only when a test lets it pass, so measurements finish at known
 * moments.
 */
#include "ABL_PointCode.h"
#include "OCL_Accessors.h"
#include "OCL_Application.h"
#include "OCL_Config.h"
#include "OCL_Model.h"
#include "OCL_ResultGui.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"
#include "TPI_ReflectorConfig.h"
#include "TST_Screen.h"

#include <sqlite3.h>

namespace OCL {
namespace {

// Answers to a message box are bit masks with the bit of the function key pressed. In these tests
// TAKE accepts a doubtful measurement all the same, and AGAIN discards it to measure anew.
constexpr int TAKE = 1 << GUI::F4;
constexpr int AGAIN = 1 << GUI::F6;

/// A rod whose tip stands at easting 1020, northing 1010, height 100.2.
class OcclusioTest : public TST::ScreenTestC {
protected:
    OcclusioTest()
    {
        // Measurements take no simulated time by default. Tests about tracking or averaging set
        // times of their own.
        m_world.SetTimes(0.0, 0.0, 0.0);
        // The telescope stands at height 101.5, which is 100.0 plus the instrument height 1.5. The
        // tip at 100.2 is therefore 1.3 m below it.
        m_world.PlaceStation(1000.0, 1000.0, 100.0, 1.5);
        m_world.SetUpStation("S1");
        PlaceRod();
    }

    /// @param longer than 2 m
    void PlaceRod(double east = 0.0, double north = 0.0, double longer = 0.0)
    {
        // The rod points along (0.15, 0.2, 0.96825), a vector of length 1. A longer rod moves its
        // prisms along that line while the tip stays put, so the expected coordinates hold for any
        // length.
        const auto place = [&](const char* prism, double e, double n, double h) {
            m_world.PlacePrism(prism, e + east + 0.15 * longer, n + north + 0.2 * longer, h + 0.96825 * longer);
        };
        // Offsets from the tip are 0.3, 0.4 and 1.9365, which gives a distance of 2.0 m. In the
        // same way R2 is 1.3 m and R3 1.7 m from the tip, so they lie 0.7 m and 0.3 m below R1
        // along the rod, as in MakeSettings.
        place("R1", 1020.3, 1010.4, 102.1365);
        place("R2", 1020.195, 1010.26, 101.4587);
        place("R3", 1020.255, 1010.34, 101.846);
    }

    // The settings come by value, so switching the auxiliary rod on leaves the caller's copy as it
    // was. They must be stored before Start, which takes no settings itself.
    void StartWithAuxiliaryRod(ConfigModelC::SettingsT settings)
    {
        settings.m_bAuxiliaryRod = true;
        StoreSettings(settings);
        Start();
        Act(R"([["Item", 2]])");
    }

    static void StoreSettings(const ConfigModelC::SettingsT& settings)
    {
        auto* model = new ConfigModelC;
        ConfigControllerC config(nullptr, model);
        // The settings are assigned after the controller is made, because its constructor fills
        // the model with the stored configuration and would overwrite them.
        model->m_settings = settings;
        // A failed ASSERT leaves this helper but not the test that called it, which then goes on
        // with the earlier configuration.
        ASSERT_TRUE(config.StoreConfigData());
    }

    static ConfigModelC::SettingsT MakeSettings(unsigned short reflectors = 2)
    {
        ConfigModelC::SettingsT settings;
        settings.m_uReflectors = reflectors;
        // In order: from R1 to the tip, from R1 to R2 and from R1 to R3. They must match the
        // places in PlaceRod, or the program raises questions about the distances.
        settings.m_rod = {2.0, 0.7, 0.3};
        return settings;
    }

    static OclApplicationC* Start() { return ScreenTestC::Start(new OclApplicationC, APP_ID); }

    // Key 0 measures and stores in one step, and the second that passes lets the result arrive.
    // Nothing is checked here, so tests can also use it where they expect a refusal.
    void Measure(const std::string& prism)
    {
        m_world.AimAt(prism);
        Act(R"([["Key", 0]])");
        m_clock.Pass(1000);
    }

    /// They come five times a second, of whatever the telescope points at.
    void TrackDistances()
    {
        m_world.SetTimes(0.2, 0.2, 0.0);
        TPI::MeasDataC config;
        // Get loads the present configuration first, so that Activate changes the distance mode
        // and the aiming mode and leaves the rest alone.
        config.Get();
        config.SetEdmModeTracking();
        config.SetATRMode(TPI::MeasDataC::AM_Off);
        config.Activate();
    }

    /// Without the station.
    static int CountMeasured() { return CountPoints() - 1; }

    // Reads one value from the result record of a stored point, which must exist. A key that the
    // record lacks gives an undefined value, which callers test with IsNAN.
    static double GetResultValue(const StringC& pointId, const char* key)
    {
        const auto point = ODM::DbTechnicalPointC::Find(GetJob(), pointId);
        ODM::DbGenericResultAccessorC accessor;
        accessor.Attach(*point->GetPointResults().Query().Get());
        ODM::DbVariantC value;
        return accessor.GetValue(key, value) ? value.GetDoubleVal() : GMP::UNDEFINED;
    }
};

TEST_F(OcclusioTest, MeasuresAHiddenPointAndStoresIt)
{
    // The instrument starts with a reflector height, no prism and tracking switched on, none of
    // which suits the rod. The end of the test checks that the height and the missing prism are
    // back after the program has closed.
    TPI::MeasDataC config;
    config.Get();
    config.SetReflectorHeight(1.75F, 3);
    ASSERT_TRUE(config.SetReflector(L"none") && config.SetEdmModeTracking());
    config.Activate();
    StoreSettings(MakeSettings());
    Start();
    EXPECT_EQ(GetTitle(), "Measure prism R1");
    Measure("R1");
    EXPECT_EQ(GetTitle(), "Measure prism R2");
    Measure("R2");
    EXPECT_EQ(GetTitle(), "Hidden point");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Easting), "1020.000");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Northing), "1010.000");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Height), "100.200");
    EXPECT_EQ(CountMeasured(), 2) << "the reflectors";

    Act(R"([["Enter", 5480, "H1"], ["Key", 0]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    // Storing the hidden point removes the two reflectors, so the count falls from 2 to 1.
    ASSERT_EQ(CountMeasured(), 1);
    const auto point = ODM::DbTechnicalPointC::Find(GetJob(), L"H1");
    ASSERT_FALSE(point.IsNull());
    EXPECT_NEAR(point->GetPosition().GetNorthing(), 1010.0, 3e-4);
    EXPECT_NEAR(point->GetPosition().GetHeight(), 100.2, 3e-4);
    const auto measurement = point->GetMeasurement()->GetMeasData();
    // Easting comes first in atan2 because the angle counts from north: 20 m east and 10 m north
    // give about 1.107 rad.
    EXPECT_NEAR(measurement.GetHz(), std::atan2(20.0, 10.0), 1e-4) << "a bearing, clockwise from north";
    EXPECT_NEAR(measurement.GetSlopeDistance(), std::hypot(20.0, 10.0, 1.3), 3e-4);
    // The stored measurement is worked out as if it had been aimed at the tip itself, so no
    // reflector height may be added to it.
    EXPECT_EQ(measurement.GetReflectorHeight(), 0.0F);
    // X is the northing and Y the easting in these records, unlike the order of PlaceRod's
    // parameters.
    EXPECT_NEAR(GetResultValue("H1", "Rod1CoordX"), 1010.0, 3e-4);
    EXPECT_EQ(GetResultValue("H1", "Rod1Length"), 2.0);
    EXPECT_TRUE(GMP::IsNAN(GetResultValue("H1", "Rod1DistR1R3")));

    config.Get();
    EXPECT_EQ(config.GetRodHeight(), 1.75F) << "as before, and without a prism it waits";
    EXPECT_EQ(config.GetReflectorType(), TPI::ReflectorConfigC::RT_None);
}

TEST_F(OcclusioTest, GivesTheReflectorHeightBackToAnInstrumentThatWasSilent)
{
    TPI::MeasDataC config;
    config.Get();
    config.SetReflectorHeight(1.75F, 3);
    config.Activate();
    StoreSettings(MakeSettings());
    Start();
    // The program ends while the connection is down, so it cannot restore the height at that
    // moment. The height has to be back once the instrument answers again.
    m_world.Connect(SIM::SE_Opt, false);
    End();
    m_world.Connect(SIM::SE_Opt, true);
    EXPECT_TRUE(config.Get());
    EXPECT_EQ(config.GetReflectorHeight(), 1.75F);
}

TEST_F(OcclusioTest, AveragesAndKeepsTheCode)
{
    for (const wchar_t* code : {L"TREE", L"WALL"}) {
        // The codes must exist in the job before the code page can offer them.
        ODM::DbCodeDescriptorC::FindOrCreate(GetJob(), code, ODM::DbCodeDescriptorC::CK_Point, false);
    }
    StoreSettings(MakeSettings(3));
    Start();
    // Measures a three-prism rod, names the hidden point and then runs the given keys. Key 4
    // stores it and goes on with the next rod, while Key 0 would store it and close the program.
    const auto measure = [this](const std::string& id, const std::string& then) {
        Measure("R1");
        Measure("R2");
        Measure("R3");
        Act(R"([["Enter", 5480, ")" + id + R"("]])");
        Act(then);
    };
    measure("H1", R"([["Tab", 1], ["Choose", "#0", "TREE"], ["Key", 4]])");
    measure("H2", R"([["Tab", 1], ["Choose", "#0", "WALL"], ["Key", 4]])");
    EXPECT_EQ(GetTitle(), "Measure prism R1");
    // The same point is measured again 2 cm further east, so the mean lies at 1020.01. No code is
    // chosen this time: H1 has to keep TREE although WALL was the last one used.
    PlaceRod(0.02);
    measure("H1", R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), "Measure prism R1");
    EXPECT_EQ(GetScreen()["info"], "Point H1 is stored. 2 measurements were averaged.");

    const auto getCode = [](const wchar_t* id) {
        return ABL::GetPointCode(ODM::DbTechnicalPointC::Find(GetJob(), id))->GetCode()->GetName();
    };
    EXPECT_EQ(getCode(L"H1"), StringC("TREE"));
    EXPECT_EQ(getCode(L"H2"), StringC("WALL"));
    const auto mean = ODM::DbTechnicalPointC::Find(GetJob(), L"H1", SDI::PositionC::CCF_Averaged);
    ASSERT_FALSE(mean.IsNull());
    EXPECT_NEAR(mean->GetPosition().GetEasting(), 1020.01, 3e-4);
    // H1 counts twice, H2 once and the mean of H1 once. The reflectors are gone by then.
    EXPECT_EQ(CountMeasured(), 4) << "three measurements and a mean";

    // Far off, the user looks at the mean before the next point.
    PlaceRod(0.5);
    // H2 was first measured 0.5 m away from here. The program asks before it averages such a pair,
    // and the answer must be queued before the point is stored.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // the mean all the same
    measure("H2", R"([["Key", 4]])");
    EXPECT_NE(GetTitle(), "Measure prism R1");
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Measure prism R1");
}

TEST_F(OcclusioTest, APointGetsTheCodeThatItsPageShows)
{
    for (const wchar_t* code : {L"LAMP", L"TREE"}) {
        ODM::DbCodeDescriptorC::FindOrCreate(GetJob(), code, ODM::DbCodeDescriptorC::CK_Point, false);
    }
    StoreSettings(MakeSettings());
    OCLModelC& model = Start()->GetOclModel();
    // Returns the code that the page showed next to the one that the job holds, such as "LAMP:
    // LAMP". Comparing both in one string catches a page that shows something else than it stores.
    const auto store = [this](const std::string& id, const std::string& onCodePage) {
        Measure("R1");
        Measure("R2");
        Act(R"([["Enter", 5480, ")" + id + R"("], ["Tab", 1]])");
        Act(onCodePage);
        const std::string shown = GetText();
        Act(R"([["Key", 4]])");
        const auto code = ABL::GetPointCode(ODM::DbTechnicalPointC::Find(GetJob(), StringC(id)));
        return shown + ": " + (code.IsNull() ? "none" : code->GetCode()->GetName().ToUtf8());
    };
    model.SetCode(L"LAMP");  // typed with two digits, at the first reflector
    // A code stays for the points that follow until another is chosen. H2 gets LAMP untouched, H3
    // clears it, and H4 must then stay without one.
    EXPECT_EQ(store("H1", "[]"), "LAMP: LAMP");
    PlaceRod(3.0);
    EXPECT_EQ(store("H2", "[]"), "LAMP: LAMP");
    PlaceRod(6.0);
    EXPECT_EQ(store("H3", R"([["Choose", "#0", "-----"]])"), "-----: none");
    PlaceRod(9.0);
    EXPECT_EQ(store("H4", "[]"), "-----: none");
}

TEST_F(OcclusioTest, ReflectorsOfAnInterruptedRodGoWithTheNextStart)
{
    auto settings = MakeSettings();
    for (const bool goes : {true, false}) {
        settings.m_bDeleteReflectors = goes;
        StoreSettings(settings);
        Start();
        Act(R"([["Enter", 5480, "R7"]])");
        Measure("R1");
        // Starting again without End leaves a half-measured rod behind. Its reflector R7 has to
        // vanish on this start if the settings delete reflectors, and has to stay if they do not.
        Start();  // over the first, which never got to its end
        EXPECT_EQ(ODM::DbTechnicalPointC::Find(GetJob(), L"R7").IsNull(), goes);
        Measure("R1");
        Measure("R2");
        Act(R"([["Enter", 5480, "H1"], ["Key", 0]])");
        // Clearing up at a start may take leftover reflectors, but not a hidden point that was
        // properly stored.
        Start();
        EXPECT_FALSE(ODM::DbTechnicalPointC::Find(GetJob(), L"H1").IsNull());
        End();
    }
}

TEST_F(OcclusioTest, HiddenPointsGoOnFromTheLastOneNotFromTheReflectors)
{
    StoreSettings(MakeSettings());
    Start();
    Act(R"([["Enter", 5480, "R7"]])");
    Measure("R1");
    Measure("R2");
    // The hidden point is named H1 although the reflectors count from R7. The two series run side
    // by side: the next prism is offered R7 again, the next hidden point H2.
    Act(R"([["Enter", 5480, "H1"], ["Key", 4]])");
    EXPECT_EQ(GetText(5480), "R7") << "deleted by now";
    Measure("R1");
    Measure("R2");
    EXPECT_EQ(GetText(5480), "H2");
    Act(R"([["Key", 0]])");

    Start();  // as the next day
    // Key 0 stored H2 and closed the program. The proposal H3 shows that the series outlives the
    // session.
    Measure("R1");
    Measure("R2");
    EXPECT_EQ(GetText(5480), "H3");
}

TEST_F(OcclusioTest, HiddenPointsHaveNumbersOfTheirOwn)
{
    // An ordinary point of the job must not start the series of hidden points: they begin at 1 and
    // do not go on from BM1.
    StorePoint("BM1");
    StoreSettings(MakeSettings());
    Start();
    Measure("R1");
    Measure("R2");
    EXPECT_EQ(GetText(5480), "1");
}

TEST_F(OcclusioTest, PrismsTakePartInNoMean)
{
    // TakeMessages also empties the list, so a count covers what came since the last call.
    // Messages with number 0 are left out.
    const auto countQuestions = [] {
        return std::ranges::count_if(TakeMessages(), [](unsigned number) { return number != 0; });
    };
    auto settings = MakeSettings();
    for (const bool goes : {true, false}) {
        settings.m_bDeleteReflectors = goes;
        StoreSettings(settings);
        Start();
        for (const std::string id : {"1", "2"}) {
            SCOPED_TRACE(id);
            TakeMessages();
            // The second rod stands 3 m away, yet its first prism is again called R1. If prisms
            // were averaged like other points, this would raise a question.
            PlaceRod(id == "1" ? 0.0 : 3.0);
            Act(R"([["Enter", 5480, "R1"]])");
            Measure("R1");
            // The second prism and the hidden point share one name on purpose. Q and P keep the
            // names of the two rounds apart, because the hidden points of the first round are
            // still in the job.
            const std::string name = (goes ? "Q" : "P") + id;
            Act(R"([["Enter", 5480, ")" + name + R"("]])");
            Measure("R2");
            Act(R"([["Enter", 5480, ")" + name + R"("], ["Key", 4]])");
            EXPECT_EQ(countQuestions(), 0);
            EXPECT_EQ(GetScreen()["info"], "Point " + name + " is stored.");
        }
        End();
    }
    // Another point would be where the prism is.
    StorePoint("C1");
    Start();
    // C1 is an ordinary point and P1 a hidden one from the loop above. Giving a prism either name
    // brings one question, and after OK the program still waits for R1.
    for (const std::string id : {"C1", "P1"}) {
        SCOPED_TRACE(id);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(R"([["Enter", 5480, ")" + id + R"("]])");
        Measure("R1");
        EXPECT_EQ(countQuestions(), 1);
        EXPECT_EQ(GetTitle(), "Measure prism R1");
    }
}

TEST_F(OcclusioTest, ByAStationWithoutHeightItHasNone)
{
    TPI::InstrumentSetupC setup;
    ASSERT_TRUE(setup.Get());
    SDI::PositionC station = setup.GetStationPosition();
    // The position is kept and only its height is taken away, so easting and northing can still be
    // computed.
    station.SetHeight(GMP::UNDEFINED, SDI::CrsC::HK_None);
    setup.SetStationPosition(station);
    ASSERT_TRUE(setup.Activate());
    StoreSettings(MakeSettings(3));
    Start();
    for (const char* prism : {"R1", "R2", "R3"}) {
        Measure(prism);
    }
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Easting), "1020.000");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Northing), "1010.000");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Height), "");
    // The height difference needs no station height: the instrument height of 1.5 less the 1.3
    // down to the tip gives 0.2.
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_HeightDifference), "0.200");
    Act(R"([["Enter", 5480, "H1"], ["Key", 0]])");
    const auto point = ODM::DbTechnicalPointC::Find(GetJob(), "H1");
    ASSERT_FALSE(point.IsNull());
    EXPECT_EQ(point->GetPosition().GetNumOfDimensions(), 2);
    // The height is absent from the record too, not written as zero.
    EXPECT_TRUE(GMP::IsNAN(GetResultValue("H1", "Rod1CoordZ")));
}

TEST_F(OcclusioTest, OnlyStopTakesAMean)
{
    StoreSettings(MakeSettings(2));
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get() && config.SetEDMMode(TPI::MeasDataC::EM_Averaging) && config.Activate());
    m_world.SetTimes(0.1, 0.1, 0.1);
    Start();
    m_world.AimAt("R1");
    // A running average is ended in three ways. After the first two the title at the top of the
    // loop must still ask for R1, so they have stored nothing. Only the second press of Key 0
    // takes the mean and moves on to R2.
    for (const char* end : {R"([["Key", 1]])", R"([["Escape"]])", R"([["Key", 0]])"}) {
        EXPECT_EQ(GetTitle(), "Measure prism R1");
        Act(R"([["Key", 0]])");
        m_clock.Pass(3000);
        Act(end);
        m_clock.Pass(1000);
    }
    EXPECT_EQ(GetTitle(), "Measure prism R2");
}

TEST_F(OcclusioTest, SaysHowFarTheReflectorsAreOff)
{
    StoreSettings(MakeSettings());
    Start();
    Measure("R1");
    // R2 hangs 5 cm too low. Its distance from R1 becomes about 0.7485 m instead of 0.7 m, which
    // gives the difference of 0.049 in the message.
    m_world.PlacePrism("R2", 1020.195, 1010.26, 101.4087);
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(AGAIN);
    m_world.AimAt("R2");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    const auto messages = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_FALSE(messages.empty());
    EXPECT_EQ(messages.back().m_uNumber, 5301U);
    EXPECT_NE(messages.back().m_strText.ToUtf8().find("difference 0.049"), std::string::npos)
        << messages.back().m_strText.ToUtf8();
    // Only R2 is to be measured again, and R1 stays stored. With TAKE the same wrong place is then
    // accepted.
    EXPECT_EQ(GetTitle(), "Measure prism R2");
    EXPECT_EQ(CountMeasured(), 1);
    GUI::ScreenC::Instance()->AnswerNext(TAKE);
    Measure("R2");
    EXPECT_EQ(GetTitle(), "Hidden point");
}

TEST_F(OcclusioTest, AsksWhenTheReflectorsSeemSwapped)
{
    StoreSettings(MakeSettings());
    Start();
    // The lower prism is measured as R1, which puts the computed tip above the rod. AGAIN takes
    // both reflectors back, since the mistake concerns their order and not a single prism.
    Measure("R2");
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(AGAIN);
    Measure("R1");
    EXPECT_EQ(TakeMessages().front(), 5308U);
    EXPECT_EQ(GetTitle(), "Measure prism R1");
    EXPECT_EQ(CountMeasured(), 0);
    Measure("R1");
    Measure("R2");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Height), "100.200");
    EXPECT_EQ(std::ranges::count(TakeMessages(), 5308U), 0);

    // The same places with the tip at a ceiling, 1.3 m above the upper reflector.
    Act(R"([["Escape"]])");
    ActRefused(R"([["Escape"]])");
    Measure("R2");
    GUI::ScreenC::Instance()->AnswerNext(TAKE);
    Measure("R1");
    // From the lower prism at 101.4587 the rod now runs 2.0 m upwards: 101.4587 + 2.0 * 0.96825 =
    // 103.395.
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Height), "103.395");
}

TEST_F(OcclusioTest, GoesOnWithoutTheThirdReflectorWhenTheSettingsSaySo)
{
    StoreSettings(MakeSettings(3));
    Start();
    Measure("R1");
    Measure("R2");
    EXPECT_EQ(GetTitle(), "Measure prism R3") << "which a beam hides";
    // Key 6 opens the settings, where the number of reflectors is set to two. Both are already
    // measured, so closing the settings leads straight to the result.
    Act(R"([["Key", 6], ["Choose", 5, 2], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Hidden point");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Height), "100.200");
    EXPECT_EQ(CountMeasured(), 2);
}

TEST_F(OcclusioTest, MeasuresABentRodAgain)
{
    StoreSettings(MakeSettings(3));
    Start();
    const std::string firstId = GetText(5480);
    Measure("R1");
    Measure("R2");
    // The shift of 0.008 east and -0.006 north is 1 cm long and at right angles to the rod. The
    // distance from R1 grows from 0.3 m to only about 0.3002 m, so a check of distances alone
    // would miss it.
    m_world.PlacePrism("R3", 1020.263, 1010.334, 101.846);  // 1 cm beside the rod, which hardly changes its distances
    GUI::ScreenC::Instance()->AnswerNext(AGAIN);
    TakeMessages();
    Measure("R3");
    EXPECT_TRUE(std::ranges::count(TakeMessages(), 5306U));
    // A bent rod does not tell which prism is off, so all three are taken back and measuring
    // starts again at R1.
    EXPECT_EQ(GetTitle(), "Measure prism R1");
    EXPECT_EQ(GetText(5480), firstId) << "or the hidden point would skip the ids of the first attempt";
    EXPECT_EQ(CountMeasured(), 0);
}

TEST_F(OcclusioTest, WhatWasTakenAllTheSameStandsThereAsBeyondTheTolerance)
{
    using enum HptResultPageDialogC::LineT;
    // The two flags keep apart what can go wrong: m_bLength expects a mark at the distance error,
    // m_bQuality marks at the three coordinate qualities. The longer rod is off by 0.05 m at R2
    // and by 0.025 m at R3, hence two questions, yet its prisms still lie on a straight line.
    const struct {
        const char* m_szName;
        RodLengthsT m_rod;
        double m_dBeside;  ///< of R3
        int m_iQuestions;
        bool m_bLength, m_bQuality;
    } cases[] = {
        {"the right rod", {2.0, 0.7, 0.3}, 0.0, 0, false, false},
        {"a longer one: each distance is off, and all alike", {2.0, 0.75, 0.325}, 0.0, 2, true, false},
        {"a bent one", {2.0, 0.7, 0.3}, 0.01, 1, false, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        auto settings = MakeSettings(3);
        settings.m_rod = c.m_rod;
        StoreSettings(settings);
        // The factors 0.8 and -0.6 move R3 at right angles to the rod, so m_dBeside is the true
        // distance from its line.
        m_world.PlacePrism("R3", 1020.255 + 0.8 * c.m_dBeside, 1010.34 - 0.6 * c.m_dBeside, 101.846);
        for (int question = 0; question < c.m_iQuestions; ++question) {
            // Answers queue up, one for each question that the case expects.
            GUI::ScreenC::Instance()->AnswerNext(TAKE);
        }
        Start();
        for (const char* prism : {"R1", "R2", "R3"}) {
            Measure(prism);
        }
        EXPECT_EQ(GetTitle(), "Hidden point");
        EXPECT_EQ(GetCtrl(LN_DistanceError).contains("beyond"), c.m_bLength);
        for (const int line : {LN_QualityNorthing, LN_QualityEasting, LN_QualityHeight}) {
            EXPECT_EQ(GetCtrl(line).contains("beyond"), c.m_bQuality);
        }
        End();
    }
}

TEST_F(OcclusioTest, StoresAllOrNothing)
{
    // A job that takes points, but no results.
    MakeJob("Damaged");
    sqlite3* file = nullptr;
    ASSERT_EQ(sqlite3_open((GetJobsFolder() + "Damaged/Damaged.job").ToUtf8().c_str(), &file), SQLITE_OK);
    // Points can still be inserted, but the result record that belongs to the hidden point is
    // refused. The point must then not stay behind without its record.
    EXPECT_EQ(sqlite3_exec(file,
                           "CREATE TRIGGER refuse BEFORE INSERT ON point_result "
                           "BEGIN SELECT RAISE(ABORT, 'refused'); END",
                           nullptr, nullptr, nullptr),
              SQLITE_OK);
    sqlite3_close(file);
    ASSERT_TRUE(Activate("Damaged", ABL::AppSystemInfoC::JM_MeasJob));
    StoreSettings(MakeSettings());
    Start();
    Measure("R1");
    Measure("R2");
    // Answers whatever messages the failure raises, however many there are. It is switched off
    // again so that later questions are not swallowed.
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Enter", 5480, "H1"], ["Key", 0]])");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_EQ(GetTitle(), "Hidden point");
    EXPECT_TRUE(ODM::DbTechnicalPointC::Find(GetJob(), L"H1").IsNull());
    EXPECT_EQ(CountMeasured(), 2) << "the reflectors";

    Act(R"([["Escape"]])");
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(TAKE);
    // Key 2 stores without measuring. After the failed attempt the values of the hidden point must
    // not be taken for prism R2, so message 261 has to be the only one and R1 the only reflector.
    Act(R"([["Key", 2]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{261U});
    EXPECT_EQ(GetTitle(), "Measure prism R2");
    EXPECT_EQ(CountMeasured(), 1) << "the hidden point is no reflector";
}

TEST_F(OcclusioTest, RefusesTheSameReflectorTwice)
{
    StoreSettings(MakeSettings());
    Start();
    Measure("R1");
    // The second prism lies 0 m from the first instead of 0.7 m. The program offers no way to take
    // it, and R1 remains stored.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Measure("R1");
    EXPECT_EQ(GetTitle(), "Measure prism R2");
    EXPECT_EQ(CountMeasured(), 1);
}

TEST_F(OcclusioTest, StoresNothingWhenTheInstrumentFails)
{
    StoreSettings(MakeSettings());
    Start();
    Measure("R1");
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    m_world.HidePrism("R2");
    Measure("R2");
    // Gives the instrument time to give up on the hidden prism. Afterwards the same step must work
    // again without starting over.
    m_clock.Pass(10'000);
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_EQ(GetTitle(), "Measure prism R2");
    EXPECT_EQ(CountMeasured(), 1);
    m_world.HidePrism("R2", false);
    Measure("R2");
    EXPECT_EQ(GetTitle(), "Hidden point");
}

TEST_F(OcclusioTest, StoresWhatItTracks)
{
    StoreSettings(MakeSettings());
    Start();
    TrackDistances();
    m_world.AimAt("R1");
    // Key 1 starts the distances and Key 2 stores the latest one. Tracking goes on for R2, so Key
    // 1 is not pressed again.
    Act(R"([["Key", 1]])");
    m_clock.Pass(1000);
    Act(R"([["Key", 2]])");
    m_clock.Pass(1000);
    EXPECT_EQ(GetTitle(), "Measure prism R2");
    EXPECT_EQ(GetKeyLabel(GUI::SHIFT_F1), "") << "the settings would lie on a screen that closes by itself";
    m_world.AimAt("R2");
    // A distance to R2 has to arrive before storing, or the latest one would still belong to R1.
    // At five a second, one second is ample.
    m_clock.Pass(1000);
    Act(R"([["Key", 2]])");
    m_clock.Pass(1000);
    EXPECT_EQ(GetTitle(), "Hidden point");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Height), "100.200");
    EXPECT_EQ(CountMeasured(), 2);
}

TEST_F(OcclusioTest, SaysThatThereIsNoStation)
{
    m_world.SetUpStation("");
    StoreSettings(MakeSettings());
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // measures all the same
    Start();
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Measure("R1");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_EQ(TakeMessages().back(), 20113U);
    // CountMeasured would subtract a station point that does not exist here, so all points are
    // counted.
    EXPECT_EQ(CountPoints(), 0);
}

TEST_F(OcclusioTest, OpensTheToolsWhileTheCardIsOut)
{
    StoreSettings(MakeSettings());
    Start();
    const std::filesystem::path card = GetJobsFolder().ToUtf8();
    const std::filesystem::path pocket = m_folder.GetPath() / "pocket";
    // Renaming the jobs folder stands for pulling the card out while the program runs. The tools
    // page must open without it, and the folder is put back afterwards.
    std::filesystem::rename(card, pocket);
    Act(R"([["Key", 11]])");
    EXPECT_EQ(GetTitle(), "Tools");
    std::filesystem::rename(pocket, card);
}

TEST_F(OcclusioTest, TakesBackOneReflectorAfterTheOther)
{
    StoreSettings(MakeSettings());
    Start();
    Measure("R1");
    // The program chose this id itself. It is read from the job to check below that taking the
    // reflector back offers the same id again.
    const auto first = ODM::DbTechnicalPointExtentC(GetJob()).Query().Get()->GetName();
    Measure("R2");
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Measure prism R2");
    EXPECT_EQ(CountMeasured(), 1);
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Measure prism R1");
    EXPECT_EQ(CountMeasured(), 0);
    EXPECT_EQ(StringC(GetText(5480)), first);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    EXPECT_EQ(GetScreen()["info"], "");
    // A session that stored nothing must not leave an application record in the job.
    EXPECT_EQ(ODM::DbApplicationExtentC(GetJob()).Count(), 0);
}

TEST_F(OcclusioTest, ReachesRoundACornerWithTheAuxiliaryRod)
{
    // The auxiliary rod lies from the hidden point at 1019, 1010 to the east: point 1 after 0.5 m, its end after 1.5 m.
    auto settings = MakeSettings();
    // The reflectors have to stay, because the end of this test follows a reference from the
    // record to one of them.
    settings.m_bDeleteReflectors = false;
    StartWithAuxiliaryRod(settings);
    EXPECT_EQ(GetTitle(), "Rod at point 1, prism R1");
    PlaceRod(-0.5);
    Measure("R1");
    Measure("R2");
    EXPECT_EQ(GetTitle(), "Auxiliary rod");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Enter", 1, "0.5"], ["Enter", 2, "0.5"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Auxiliary rod") << "both places would be one";
    Act(R"([["Enter", 1, "1.5"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Rod at far end, prism R1");
    PlaceRod(0.5);
    Measure("R1");
    Measure("R2");
    // The tip stood at 1019.5 and then at 1020.5, which is 1 m apart as 1.5 - 0.5 demands. Going
    // on 0.5 m from point 1, away from the far end, gives 1019.0.
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Easting), "1019.000");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Northing), "1010.000");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Height), "100.200");
    Act(R"([["Enter", 5480, "H1"], ["Key", 0]])");
    EXPECT_NEAR(GetResultValue("H1", "Rod3CoordY"), 1019.0, 1e-3);
    EXPECT_NEAR(GetResultValue("H1", "Rod2CoordY"), 1020.5, 1e-3);
    // Two reflectors at each of the two places and the hidden point make five.
    EXPECT_EQ(CountMeasured(), 5) << "with the reflectors, which the record names";
    ODM::DbGenericResultAccessorC record;
    record.Attach(*ODM::DbTechnicalPointC::Find(GetJob(), L"H1")->GetPointResults().Query().Get());
    ODM::DbVariantC reflector;
    ASSERT_TRUE(record.GetValue("Rod2R1PtRef", reflector));
    // R1 stands 0.3 m east of the tip, and the tip at the far end is at 1020.5.
    EXPECT_NEAR(reflector.GetPointVal()->GetPosition().GetEasting(), 1020.8, 1e-3);
}

TEST_F(OcclusioTest, GivesUpTheAuxiliaryRodWhenTheSettingsSaySo)
{
    StartWithAuxiliaryRod(MakeSettings());
    for (const char* title : {"Measure prism R1", "Rod at point 1, prism R1"}) {  // off, and on again
        Act(R"([["Key", 6], ["Tab", 1], ["Toggle", 1], ["Key", 0]])");
        EXPECT_EQ(GetTitle(), title);
    }
    Measure("R1");
    // With R1 already measured, switching the auxiliary rod off does not change the work in hand.
    // It takes effect once that reflector is taken back, and two prisms are then enough for the
    // result.
    Act(R"([["Key", 6], ["Tab", 1], ["Toggle", 1], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Rod at point 1, prism R2") << "what was begun is finished";
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Measure prism R1");
    Measure("R1");
    Measure("R2");
    EXPECT_EQ(GetTitle(), "Hidden point");
}

TEST_F(OcclusioTest, ALengthTypedInBetweenCountsWhereTheRodHadIt)
{
    using enum GUI::MessageDialogC::MessageBoxResultT;
    // A length typed between the two places raises the question whether it also holds for the
    // first one. Yes recomputes point 1 with it, No leaves point 1 with the length it was measured
    // with. Going back to the old length or emptying the line asks nothing.
    const struct {
        const char* m_szName;
        double m_dBefore;                                  ///< in the settings
        double m_dFirst, m_dSecond;                        ///< the rod is longer than 2 m at the two places
        std::vector<std::pair<const char*, int>> m_typed;  ///< with the answers; 0: not asked
    } cases[] = {
        {"a wrong one put right", 2.1, 0.0, 0.0, {{"2", MBR_Yes}}},
        {"the rod was lengthened", 2.0, 0.0, 0.1, {{"2.1", MBR_No}}},
        {"lengthened, after a slip", 2.0, 0.0, 0.1, {{"3.1", MBR_No}, {"2.1", MBR_No}}},
        {"put right, after a slip", 2.0, 0.1, 0.1, {{"3.1", MBR_No}, {"2.1", MBR_Yes}}},
        {"only a slip", 2.0, 0.0, 0.0, {{"3", MBR_No}, {"2", 0}}},
        {"emptied before", 2.0, 0.0, 0.1, {{"", 0}, {"2.1", MBR_No}}},
        {"a swipe is no answer", 2.0, 0.1, 0.1, {{"2.1", MBR_Cancel}}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        auto settings = MakeSettings();
        settings.m_rod.m_dTip = c.m_dBefore;
        StartWithAuxiliaryRod(settings);
        PlaceRod(-0.5, 0.0, c.m_dFirst);
        Measure("R1");
        Measure("R2");
        Act(R"([["Enter", 1, "1.5"], ["Enter", 2, "0.5"], ["Key", 0]])");
        for (const auto& [length, answer] : c.m_typed) {
            if (answer != 0) {
                // An answer is queued only where a question is due, so that none is left over for
                // a later message.
                GUI::ScreenC::Instance()->AnswerNext(answer);
            }
            Act(R"([["Enter", 1, ")" + std::string(length) + R"("]])");
        }
        if (c.m_typed.back().second == MBR_Cancel) {
            // Cancel leaves the question open, so it comes up once more and is answered with Yes
            // this time.
            GUI::ScreenC::Instance()->AnswerNext(MBR_Yes);
        }
        Act(R"([["Key", 11], ["Escape"]])");  // asked once, whatever is looked at
        PlaceRod(0.5, 0.0, c.m_dSecond);
        Measure("R1");
        Measure("R2");
        // One result serves all cases because PlaceRod keeps the tip in place for any length. A
        // length that is 0.1 m wrong at one place would move that tip by about 0.097 m in height.
        EXPECT_EQ(GetText(HptResultPageDialogC::LN_Easting), "1019.000");
        EXPECT_EQ(GetText(HptResultPageDialogC::LN_Height), "100.200");
        End();
    }
}

TEST_F(OcclusioTest, ALengthWaitsForItsAnswerWhileTheInstrumentTracks)
{
    StartWithAuxiliaryRod(MakeSettings());
    PlaceRod(-0.5);
    Measure("R1");
    Measure("R2");
    Act(R"([["Enter", 1, "1.5"], ["Enter", 2, "0.5"], ["Key", 0]])");
    TrackDistances();
    PlaceRod(0.5, 0.0, 0.1);
    m_world.AimAt("R1");
    Act(R"([["Key", 1]])");
    m_clock.Pass(1000);
    // Typing the length opens a question and waits there, so the answer is posted beforehand to
    // run inside that wait. The second that passes first lets tracked distances come in while the
    // question is open.
    OS::EventLoopC::Get().Post([this] {
        m_clock.Pass(1000);
        Act(R"([["Answer", 8]])");
    });
    Act(R"([["Enter", 1, "2.1"]])");
    Act(R"([["Key", 2]])");
    m_clock.Pass(1000);
    m_world.AimAt("R2");
    m_clock.Pass(1000);
    Act(R"([["Key", 2]])");
    m_clock.Pass(1000);
    // Point 1 was measured with 2.0 m and the far end with 2.1 m. The result comes out right only
    // if both places keep their own length.
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Easting), "1019.000");
    EXPECT_EQ(GetText(HptResultPageDialogC::LN_Height), "100.200");
}

TEST_F(OcclusioTest, AsksForTheLengthsOfTheRodFirst)
{
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    // No settings are stored in this test, so the lengths of the rod are missing and the program
    // opens its settings instead of the first prism.
    Start();
    EXPECT_EQ(TakeMessages().back(), 5305U);
    EXPECT_EQ(GetTitle(), "Hidden point settings");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    std::string error;
    // R2 at 2 m from R1 on a rod of 2 m would sit at the tip, so the page refuses to close. The
    // screen is driven directly because this step is meant to fail, and pending events are run so
    // that the message is there.
    GUI::ScreenC::Instance()->Act(R"([["Enter", 7, "2"], ["Enter", 8, "2"], ["Key", 0]])", error);
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(TakeMessages().back(), 5310U);
    EXPECT_EQ(GetTitle(), "Hidden point settings");
    Act(R"([["Enter", 8, "0.7"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Measure prism R1");

    // Some lengthen the rod from point to point. A power cut must not bring the old length back.
    Act(R"([["Enter", 1, "2.5"]])");
    auto* stored = new ConfigModelC;
    // Making a controller loads the stored configuration into the model. The program is still
    // running, so 2.5 shows that the length was written when it was typed and not at the end.
    const ConfigControllerC config(nullptr, stored);
    EXPECT_EQ(stored->m_settings.m_rod.m_dTip, 2.5);
    End();
    Start();
    EXPECT_EQ(GetText(1), "2.500");
}

}  // namespace
}  // namespace OCL
