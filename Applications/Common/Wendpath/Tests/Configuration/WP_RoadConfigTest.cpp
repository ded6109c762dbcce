#include "CPI_ConfigSetArchive.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_SingleControllerApp.h"
#include "WP_CheckLayerInfoPageConfig.h"
#include "WP_CogoUtils.h"
#include "WP_PanelInfo.h"
#include "WP_RoadConfigController.h"
#include "WP_SetoutTest.h"
#include "WP_SlopeSigns.h"

#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>
#include <set>

namespace WP {
namespace {

using C = RoadConfigModelC;

class CheckMethodC : public TestSetoutMethodC {
public:
    CheckMethodC() : TestSetoutMethodC(SO_CheckLayer) { SetInfoPageConfig(new CheckLayerInfoPageConfigC); }
};

class RoadConfigTest : public SetoutTestC {
protected:
    RoadConfigTest() { m_observer.Attach(m_pSettings->GetSubject()); }
    ~RoadConfigTest() override { Close(); }

    static void Close()
    {
        while (GUI::ScreenC::Instance()->GetApplication() != nullptr) {
            GUI::ScreenC::Instance()->GetApplication()->Close(EC_KEY_ESC);
            OS::EventLoopC::Get().ProcessPending();
        }
    }

    static void Open()
    {
        auto* application = new GUI::SingleControllerAppC;
        constexpr unsigned withChords = 1;
        application->SetController(new RoadConfigControllerC(withChords));
        TST::ScreenTestC::Start(application, TEXTS);
    }

    static std::string GetTabs()
    {
        std::string titles;
        const auto screen = GetScreen();
        for (const auto& tab : screen["tabs"]) {
            titles += tab["title"].get<std::string>() + "|";
        }
        return titles;
    }

    /// Ids of the controls that the user sees on this page.
    static std::set<int> GetShown()
    {
        std::set<int> ids;
        const auto screen = GetScreen();
        for (const auto& ctrl : screen["ctrls"]) {
            if (ctrl["visible"]) {
                ids.insert(ctrl["id"].get<int>());
            }
        }
        return ids;
    }

    /// Of any type; NaN when empty.
    static double GetValue(const C& settings, int item)
    {
        short choice = 0;
        bool on = false;
        double number = std::nan("");
        return settings.GetItemVal(item, choice) ? choice
               : settings.GetItemVal(item, on)   ? on
                                                 : (settings.GetItemVal(item, number), number);
    }

    std::vector<std::pair<int, int>> m_notices;
    OBS::ObserverC m_observer{[this](int code, int data) { m_notices.emplace_back(code, data); }};
};

template <class... ValuesT>
void Write(CPI::ArchiveC& archive, const ValuesT&... values)
{
    (archive.Write(values), ...);
}

/// As each version wrote it.
void StoreSettings(unsigned version, bool positions, short positionType)
{
    using S = short;
    CPI::ConfigSetArchiveC archive(10040, 9);
    archive.SetVersionNumber(version);
    Write(archive, S{7}, S{3}, StringC("D1"), StringC("P1"), S{0}, false, true, S{2}, 1.5, 35.0, true, S{1}, S{0},
          false, S{1}, true, S{5}, 0.011, 0.012, 0.013, 0.014, -0.015, true, StringC("Mask"), true, positions,
          positionType, 0.21, 0.22, 0.23, 0.24, S{1}, S{8}, true, StringC("log.txt"), StringC("log.xsl"), true, 0.9996,
          true);
    if (version >= 2) {
        Write(archive, true, 20.0);
    }
    if (version >= 3) {
        Write(archive, true, true);
    }
    if (version >= 4) {
        Write(archive, true);
    }
    EXPECT_TRUE(archive.Store());
}

TEST_F(RoadConfigTest, ReadsWhatEachVersionStored)
{
    const std::pair<int, double> always[] = {
        {1, 7},  {2, 3},      {6, 0},      {7, 0},      {8, 1},      {9, 2},       {10, 1.5},    {11, 35},
        {12, 1}, {13, 1},     {14, 0},     {15, 0},     {16, 1},     {17, 1},      {18, 0.9996}, {25, 1},
        {26, 5}, {27, 0.011}, {28, 0.012}, {29, 0.013}, {31, 0.014}, {32, -0.015}, {30, 1},      {33, 1},
        {34, 1}, {36, 0.21},  {37, 0.22},  {38, 0.23},  {39, 0.24},  {40, 1},      {41, 8}};
    struct CaseT {
        unsigned m_uVersion;
        bool m_bPositions;
        short m_iType, m_iExpected;
        double m_dChord, m_dPointId, m_dIntersection;
    };
    const double hundredFeet = 30.480060960152887;
    const CaseT cases[] = {{1, false, 3, 1, hundredFeet, 0, 0}, {2, true, 2, 2, 20, 0, 0},  {3, false, 0, 1, 20, 1, 0},
                           {3, true, 3, 3, 20, 1, 0},           {4, false, 3, 3, 20, 1, 1}, {7, false, 2, 2, 20, 1, 1}};
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_uVersion);
        StoreSettings(c.m_uVersion, c.m_bPositions, c.m_iType);
        const C settings;
        for (const auto& [item, value] : always) {
            EXPECT_EQ(GetValue(settings, item), value) << item;
        }
        EXPECT_EQ(settings.GetItemWStr(C::MI_strDesignPoint), "D1");
        EXPECT_EQ(settings.GetItemWStr(C::MI_strOrientatePoint), "P1");
        EXPECT_EQ(settings.GetDisplayMaskName(), "Mask");
        EXPECT_EQ(settings.GetLogFile(), "log.txt");
        EXPECT_EQ(settings.GetLogFormat(), "log.xsl");
        EXPECT_EQ(GetValue(settings, C::MI_nAutoPositionType), c.m_iExpected);
        EXPECT_EQ(GetValue(settings, C::MI_dChainCalcChordLength), c.m_dChord);
        EXPECT_EQ(GetValue(settings, C::MI_ShowPointIdInOffsets), c.m_dPointId);
        EXPECT_EQ(GetValue(settings, C::MI_bForceInitialIntersection), c.m_dIntersection);
    }
}

TEST_F(RoadConfigTest, FollowsTheConfigurationSet)
{
    StoreSettings(4, true, 1);
    ASSERT_TRUE(m_pSettings->LoadConfigData());
    m_pSettings->SetItemVal(C::MI_strLastPoint, "L7");
    ASSERT_TRUE(ABL::AppConfigModelC::SelectConfigSet("Other site"));
    EXPECT_EQ(GetValue(*m_pSettings, C::MI_dWorkingCorridor), 200.0);
    EXPECT_FALSE(m_pSettings->GetLogOn());
    EXPECT_EQ(m_pSettings->GetItemWStr(C::MI_strLastPoint), "L7") << "no setting";
}

TEST_F(RoadConfigTest, HasThePagesOfTheSetout)
{
    const std::pair<int, const char*> cases[] = {
        {0, "General|Graphics|Quality|Heights|Design|Total station|Log|"},
        {SO_StakeStringline, "General|Graphics|Quality|Heights|Design|Info page|Total station|Log|"},
        {SO_StakeSlope, "General|Graphics|Quality|Design|Info page|Total station|Log|"},
        {SO_CheckIndividualStringline, "General|Quality|Heights|Design|Info page|Total station|Log|"},
        {SO_CheckIndividualSlope, "General|Quality|Design|Info page|Total station|Log|"},
    };
    for (const auto& [setoutType, tabs] : cases) {
        SCOPED_TRACE(setoutType);
        if (setoutType != 0) {
            Start(setoutType);
        }
        Open();
        EXPECT_EQ(GetTabs(), tabs);
        Close();
    }
}

TEST_F(RoadConfigTest, KeepsWhatTheUserConfirms)
{
    Start(SO_StakeStringline);
    m_pConfig->m_methods.GetActiveSetoutMethod()->GetSetoutModel()->SetOrientationReverse(true);
    Open();
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(GetShown(), (std::set<int>{1, 6, 7, 8}));
    Act(R"([["Choose", 1, "Design point"], ["Toggle", 8]])");
    EXPECT_EQ(GetShown(), (std::set<int>{1, 4, 6, 7, 8, 9, 10}));
    EXPECT_FALSE(m_pConfig->m_methods.GetActiveSetoutMethod()->GetSetoutModel()->IsOrientationReverse());
    Act(R"([["Tab", 2]])");
    EXPECT_EQ(GetShown(), (std::set<int>{25, 26, 29, 31, 32}));
    Act(R"([["Enter", 32, ""], ["Choose", 26, "Chainage and offset"]])");
    EXPECT_EQ(GetShown(), (std::set<int>{25, 26, 27, 28}));
    Act(R"([["Tab", 4], ["Enter", 11, "50"], ["Enter", 11, "50.0"], ["Toggle", 15], ["Toggle", 17], ["Enter", 18, ""]])");
    EXPECT_EQ(m_notices, (std::vector<std::pair<int, int>>{{5009, 0}, {5015, 0}, {5020, 0}, {5007, 0}, {5022, 0}}));
    EXPECT_EQ(GetValue(*m_pSettings, C::MI_dScaleFactor), 1.0) << "until there is another one";

    Act(R"([["Tab", 0], ["Key", 0]])");
    ASSERT_EQ(GetScreen()["tabs"][4]["active"], true) << "the scale factor is missing";
    m_notices.clear();
    Act(R"([["Enter", 18, "0.9996"], ["Key", 0]])");
    ASSERT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    EXPECT_EQ(m_notices, (std::vector<std::pair<int, int>>{{5022, 0}, {5021, 0}}));

    const C stored;
    EXPECT_EQ(GetValue(stored, C::MI_nOPTOrientateType), ORIENTATE_DesignPoint);
    EXPECT_EQ(GetValue(stored, C::MI_nQualityCheckType), QUAL_ChOff);
    EXPECT_EQ(GetValue(stored, C::MI_dWorkingCorridor), 50.0);
    EXPECT_EQ(GetValue(stored, C::MI_dScaleFactor), 0.9996);
    EXPECT_TRUE(stored.IsItemEmpty(C::MI_dHeightLimitDown)) << "a cleared limit is none";

    Open();
    m_notices.clear();
    Act(R"([["Tab", 4], ["Enter", 11, "60"], ["Toggle", 15], ["Tab", 5], ["Toggle", "#0"], ["Tab", 0], ["Escape"]])");
    EXPECT_EQ(GetValue(*m_pSettings, C::MI_dWorkingCorridor), 50.0);
    EXPECT_EQ(m_notices, (std::vector<std::pair<int, int>>{{5020, 0}, {5007, 1}, {5020, 0}, {5007, 0}}))
        << "whoever followed the changes has to learn that they are gone";
}

TEST_F(RoadConfigTest, EveryFieldIsKeptWithF1AndOnlyThen)
{
    StorePoint("A1");
    StorePoint("A2");
    Start(SO_StakeStringline);
    Open();
    const char* const fields[] = {
        R"(["Tab", 0], ["Toggle", 23], ["Toggle", 24])",
        R"(["Tab", 1], ["Choose", 1, 3], ["Choose", 4, "A1"], ["Choose", 1, 4], ["Choose", 5, "A2"])",
        R"(["Choose", 6, 0], ["Toggle", 7], ["Toggle", 8], ["Choose", 9, 2], ["Enter", 10, "1.5"])",
        R"(["Tab", 2], ["Choose", 26, 1], ["Enter", 27, "0.03"], ["Enter", 28, "0.04"], ["Enter", 31, "-0.01"])",
        R"(["Enter", 32, "-0.06"], ["Choose", 26, 4], ["Enter", 29, "0.07"], ["Toggle", 25])",
        R"(["Tab", 3], ["Toggle", 30])",
        R"(["Tab", 4], ["Enter", 11, "50"], ["Toggle", 12], ["Choose", 13, 1], ["Choose", 14, 0], ["Choose", 16, 0])",
        R"(["Toggle", 15], ["Toggle", 17], ["Enter", 18, "1.999999"], ["Toggle", 21], ["Enter", 22, "25"])",
        R"(["Toggle", 19])",
        R"(["Tab", 6], ["Toggle", 34], ["Choose", 35, 3], ["Enter", 36, "0.1"], ["Enter", 37, "0.2"])",
        R"(["Choose", 40, 1], ["Choose", 41, 8])",
    };
    const std::pair<int, double> entered[] = {
        {23, 1},    {24, 1},    {1, 4},      {6, 0},      {7, 0},         {8, 1},    {9, 2},   {10, 1.5}, {26, 4},
        {27, 0.03}, {28, 0.04}, {31, -0.01}, {32, -0.06}, {25, 0},        {30, 1},   {11, 50}, {12, 1},   {13, 1},
        {14, 0},    {16, 0},    {15, 0},     {17, 1},     {18, 1.999999}, {21, 1},   {22, 25}, {19, 1},   {34, 1},
        {35, 3},    {36, 0.1},  {37, 0.2},   {40, 1},     {41, 8},        {29, 0.07}};
    const auto changeAll = [&] {
        for (const char* field : fields) {
            Act("[" + std::string(field) + "]");
        }
    };

    const C defaults;
    changeAll();
    Act(R"([["Escape"]])");
    for (const auto& [item, value] : entered) {
        EXPECT_EQ(GetValue(*m_pSettings, item), GetValue(defaults, item)) << item;
        EXPECT_NE(GetValue(defaults, item), value) << item << " was not changed";
    }
    EXPECT_TRUE(m_pSettings->GetItemWStr(C::MI_strDesignPoint).IsEmpty());

    Open();
    changeAll();
    Act(R"([["Key", 0]])");
    const C stored;
    for (const auto& [item, value] : entered) {
        EXPECT_EQ(GetValue(stored, item), value) << item;
    }
    EXPECT_EQ(stored.GetItemWStr(C::MI_strDesignPoint), "A1");
    EXPECT_EQ(stored.GetItemWStr(C::MI_strOrientatePoint), "A2");
}

TEST_F(RoadConfigTest, TakesPointsOfTheJob)
{
    StorePoint("A1");
    StorePoint("A2");
    Start(SO_StakeStringline);
    Open();
    Act(R"([["Tab", 1], ["Choose", 1, "Measured point"]])");
    EXPECT_TRUE(m_pSettings->GetItemWStr(C::MI_strOrientatePoint).IsEmpty());
    Act(R"([["Choose", 5, "A1"]])");
    EXPECT_EQ(m_pSettings->GetItemWStr(C::MI_strOrientatePoint), "A1") << "also the first one has to be chosen";
    Act(R"([["Key", 0]])");
    Open();
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(GetScreen()["ctrls"][2]["text"], "A1");
}

TEST_F(RoadConfigTest, PutsTheInformationPageTogether)
{
    ASSERT_TRUE(m_pConfig->m_methods.AddSetoutMethod(new CheckMethodC));
    ASSERT_TRUE(m_pConfig->m_methods.SetActiveSetoutMethod(SO_CheckLayer));
    InfoPageConfigC& page = *m_pConfig->m_methods.GetActiveSetoutMethod()->GetInfoPageConfig();
    EXPECT_EQ(page.GetLastUsedIndex(), 2);
    int stored = 0;
    OBS::ObserverC observer([&stored](int code, int data) { stored += code == 5013 && data == SO_CheckLayer ? 1 : 0; });
    observer.Attach(page.GetSubject());

    Open();
    Act(R"([["Tab", 4]])");
    const auto ctrls = GetScreen()["ctrls"];
    ASSERT_EQ(ctrls.size(), 19U);
    EXPECT_EQ(ctrls[1]["visible"], false);
    EXPECT_EQ(ctrls[2]["text"], "Check layer");
    EXPECT_EQ(ctrls[3]["text"], "Chainage");
    EXPECT_EQ(ctrls[4]["text"], "Centreline offset");
    EXPECT_EQ(ctrls[5]["text"], "Height over layer");
    EXPECT_EQ(ctrls[6]["text"], "Not used");
    std::set<std::string> names;
    for (const auto& value : ctrls[3]["items"]) {
        names.insert(value["text"]);
    }
    EXPECT_EQ(names.size(), 36U) << "values that cannot be told apart";

    Act(R"([["Key", 3], ["Choose", "#7", "Measured height"], ["Toggle", "#0"], ["Tab", 0]])");
    EXPECT_EQ(stored, 0) << "who turns to another page has not accepted this one";
    Act(R"([["Key", 0]])");
    EXPECT_EQ(stored, 1);
    EXPECT_EQ(page.GetLastUsedIndex(), 4);
    EXPECT_EQ(m_notices, (std::vector<std::pair<int, int>>{{5008, 0}}));
    const CheckLayerInfoPageConfigC again;
    int line = -1;
    unsigned application = 0;
    EXPECT_TRUE(again.GetInfoLineId(4, line, application));
    EXPECT_EQ(line, MVI_ActHgt);
    EXPECT_EQ(application, 10040U);
    EXPECT_TRUE(again.GetInfoLineId(0, line));
    EXPECT_EQ(line, 0);

    Open();
    Act(R"([["Tab", 4], ["Key", 10], ["Choose", "#7", "Measured height"], ["Key", 2]])");
    EXPECT_NE(GetScreen()["ctrls"].size(), 19U) << "the lines of the survey page";
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetScreen()["ctrls"][7]["text"], "Measured height") << "what was chosen survives another screen";
    Act(R"([["Key", 10], ["Key", 0]])");
    EXPECT_EQ(page.GetLastUsedIndex(), 2);
}

TEST_F(RoadConfigTest, KeepsTheSurveyPageOfTheOtherSensor)
{
    m_pSettings->SetDisplayMaskName("Antenna");
    Start(SO_StakeStringline);
    Open();
    Act(R"([["Tab", 5], ["Toggle", "#0"], ["Key", 0]])");
    EXPECT_EQ(C().GetDisplayMaskName(), "Antenna");
    EXPECT_EQ(GetValue(*m_pSettings, C::MI_bShowDisplayMask), 1.0);
}

TEST_F(RoadConfigTest, SlopesHaveTheSignThatTheUserChose)
{
    // A road that falls by 2.5 % to both sides; the slopes count up to the right.
    struct CaseT {
        SlopeSignT m_eSigns;
        double m_dOffset, m_dSlope, m_dShown;
    };
    const CaseT cases[] = {
        {SLOPESI_Math, -3.0, 0.025, 0.025},     {SLOPESI_Math, 3.0, -0.025, -0.025},
        {SLOPESI_Rel, -3.0, 0.025, 0.025},      {SLOPESI_Rel, 3.0, -0.025, 0.025},
        {SLOPESI_RelFrom, -3.0, 0.025, -0.025}, {SLOPESI_RelFrom, 3.0, -0.025, -0.025},
    };
    for (const CaseT& c : cases) {
        m_pSettings->SetItemVal(C::MI_nSlopeSignsType, short{c.m_eSigns});
        EXPECT_EQ(GetSignedSlope(c.m_dSlope, c.m_dOffset, false), c.m_dShown) << c.m_eSigns << ", " << c.m_dOffset;
        const auto toAngle = [](double slope) { return std::numbers::pi / 2.0 - std::atan(slope); };
        EXPECT_NEAR(GetSignedSlope(toAngle(c.m_dSlope), c.m_dOffset, true).GetDbl(), toAngle(c.m_dShown), 1e-12);
    }
    EXPECT_FALSE(GetSignedSlope(0.025, GMP::UNDEFINED, false).IsValid()) << "which side is not known";
}

TEST_F(RoadConfigTest, NamesTheScreens)
{
    struct CaseT {
        int m_iSetoutType;
        int m_iPanel;
        const char* m_szTitle;
    };
    const CaseT cases[] = {
        {SO_StakeStringline, 10, "Stake a line"},
        {SO_CheckStringline, 24, "Check a line"},
        {SO_CheckIndividualSlope, 13, "Slope tools"},
        {SO_CheckDtm, 32, "Define DTM task"},
        {SO_StakeXSlope, 37, "Choose cross slope"},
        {SO_CheckProfile, 32, "Define task"},
        {SO_StakeLayer, 47, "Road jobs"},
    };
    PanelInfoC panels;
    for (const CaseT& c : cases) {
        Start(c.m_iSetoutType);
        EXPECT_EQ(panels.GetTitle(c.m_iPanel), c.m_szTitle) << c.m_iPanel;
    }
}

TEST_F(RoadConfigTest, IgnoresInformationPagesOfOtherVersions)
{
    for (const auto& [version, lines, expected] :
         {std::tuple{4U, 16, int{MVI_ActEst}}, std::tuple{3U, 16, int{MVI_ActSta}},
          std::tuple{4U, 5, int{MVI_ActSta}}}) {
        CPI::ConfigSetArchiveC archive(10040, SO_CheckLayer);
        archive.SetVersionNumber(version);
        for (int i = 0; i < lines; ++i) {
            archive.Write(int{MVI_ActEst});
        }
        ASSERT_TRUE(archive.Store());
        int line = 0;
        EXPECT_TRUE(CheckLayerInfoPageConfigC().GetInfoLineId(0, line));
        EXPECT_EQ(line, expected) << version << ", " << lines;
    }
}

TEST_F(RoadConfigTest, ShowsValuesTheWaySurveyorsReadThem)
{
    struct CaseT {
        int m_iItem;
        double m_dValue;
        const char* m_szLabel;
        const char* m_szText;
    };
    const double level = std::numbers::pi / 2.0;
    const CaseT cases[] = {
        {MVI_ActSta, 1234.5, "Chainage", "1+234.500"},
        {MVI_ActHosPntCtl, -3.25, "Centreline offset", "-3.250"},
        {MVI_ActTngCtl, std::numbers::pi / 4.0, "Centreline direction", "50.0000"},
        {MVI_ActRatXsl, level - std::atan(-0.025), "Cross slope", "-2.50"},
        {MVI_ActRatSlp, level - std::atan(1.0 / 1.5), "Slope", "1:1.50"},
        {MVI_ActRatSlp, GMP::UNDEFINED, "Slope", ""},
        {MVI_ActRatFlwDtm, 0.5, "Slope of DTM", "1:2.00"},
        {MVI_ActTypCtl, RCL::ET_Circle, "Centreline element", "Arc"},
        {MVI_3DCoordQuality, 0.0, "3D quality", ""},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_iItem);
        const std::unique_ptr<GUI::ComboLineCtrlC> line(CogoUtilsC().CreateComboLine(c.m_iItem));
        ASSERT_NE(line, nullptr);
        line->SetValue(c.m_dValue);
        nlohmann::json state;
        line->Describe(state, 0, 0);
        EXPECT_EQ(line->GetLabel(), c.m_szLabel);
        EXPECT_EQ(state["text"], c.m_szText);
        EXPECT_EQ(state["state"], GUI::CS_FocusUnable);
    }
    EXPECT_EQ(CogoUtilsC().CreateComboLine(MVI_ActPnt), nullptr);
}

}  // namespace
}  // namespace WP
