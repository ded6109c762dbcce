// What the lines of the stake pages show, take and refuse.

#include "API_HostTexts.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_StandardDialog.h"
#include "WP_CreateComboLine.h"
#include "WP_DefinedChainage.h"
#include "WP_SetoutTest.h"
#include "WP_StakePageControls.h"
#include "WP_StoInfoLines.h"

#include <numbers>

namespace WP {
namespace {

constexpr double PI = std::numbers::pi;

class StakeLinesTest : public SetoutTestC {
protected:
    void UseLine(int setoutType = SO_StakeStringline)
    {
        // One straight line, 500 m long in plan and rising from 100 to 110. It starts at chainage
        // 1000 and so ends at 1500.
        UseRoad({{{0, 0, 100}, {0, 500, 110}}});
        m_pMethod = &Start(setoutType);
        m_pModel = m_pMethod->GetSetoutModel();
    }
    void SetScaleFactor(double factor)
    {
        EXPECT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_bApplyScaleFactor, true));
        EXPECT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_dScaleFactor, factor));
    }
    /// On a page of its own, with this id.
    template <class CtrlT>
    CtrlT* ShowCtrl(CtrlT* ctrl, int id = 7)
    {
        auto* const page = new GUI::StandardDialogC;
        EXPECT_TRUE(page->AddCtrl(ctrl, id));
        Show(page);
        return ctrl;
    }

    TestSetoutMethodC* m_pMethod = nullptr;
    SetoutModelC* m_pModel = nullptr;
};

TEST_F(StakeLinesTest, ShowValuesAsSurveyorsReadThem)
{
    UseLine();
    // A factor that nobody uses, to see who applies it. Heights know none.
    SetScaleFactor(1.1);
    // Slopes are angles from the vertical, so level is pi / 2. A fall of 2.5 % gives an angle
    // slightly above that and reads "-2.50"; a rise of 1 in 1.5 gives a smaller one and reads
    // "1:1.50".
    const double level = PI / 2.0;
    struct CaseT {
        int m_iItem;
        double m_dValue;
        const char* m_szText;
    };
    // A null text means that CreateComboLine makes no line for the item, an empty one that the
    // line exists but shows nothing. The factor turns the offset -10 into -11.000 and leaves the
    // height -10 as it is. For cut and fill the sign becomes a word, and zero counts as fill.
    const CaseT cases[] = {
        {MVI_ActHosPntCtl, -10.0, "-11.000"},
        {MVI_ActVosPntCtl, -10.0, "-10.000"},
        {MVI_ActRatXslCtl, level - std::atan(-0.025), "-2.50"},
        {MVI_ActRatSlp, level - std::atan(1.0 / 1.5), "1:1.50"},
        {MVI_ActRatFlwManDtm, 0.5, nullptr},
        {MVI_ActVosPntCtlCF, 0.5, "Cut 0.500 m"},
        {MVI_ActVosPntCtlCF, -0.5, "Fill 0.500 m"},
        {MVI_ActVosPntCtlCF, 0.0, "Fill 0.000 m"},
        {MVI_ActVosPntCtlCF, GMP::UNDEFINED, ""},
        // Beside another road.
        {MVI_DelHosPntStk, 999.99, "1099.989"},
        {MVI_DelHosPntStk, -999.99999, ""},
        {MVI_ActHgtCtl, 1e10, ""},
        {MVI_ActRadCtl, 1e6, ""},
        {MVI_ActPnt, 0.0, nullptr},
        {19, 0.0, nullptr},
        {269, 0.0, nullptr},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_iItem);
        GUI::ComboLineCtrlC* const line = CreateComboLine(c.m_iItem);
        ASSERT_EQ(line != nullptr, c.m_szText != nullptr);
        if (line == nullptr) {
            continue;
        }
        ShowCtrl(line);
        // The value takes the way it has on a real page: into the model first, then a notification
        // that makes the line show it.
        m_pModel->SetDouble(c.m_iItem, c.m_dValue);
        m_pModel->GetSubject()->Notify(SetoutModelC::SM_AllChanged, 0);
        EXPECT_EQ(GetText(7), c.m_szText);
        End();
    }
    // The line starts at 1000: there ground and grid are the same.
    ShowCtrl(CreateComboLine(MVI_ActSta));
    m_pModel->SetChainage(MVI_ActSta, 1100.0);
    m_pModel->GetSubject()->Notify(MVI_ActSta, 0);
    // 1100 lies 100 m after the start, and only this distance is scaled: 1000 + 100 * 1.1 = 1110.
    EXPECT_EQ(GetText(7), "1+110.000");
}

TEST_F(StakeLinesTest, GuidanceInWords)
{
    UseLine();
    // Sets the value on the line directly, without the model, and compares label and text
    // together, because the sign is found in the one and the magnitude in the other.
    const auto expect = [&](StoInfoComboLineC* line, double value, const char* label, const char* text) {
        line->SetValue(value);
        EXPECT_EQ(line->GetLabel(), label) << value;
        EXPECT_EQ(GetText(7), text) << value;
    };
    // The label token is 0 here, as SetValue chooses the label by the sign. The distance line
    // further down is given a token of its own and keeps that label even for -3.0.
    StoInfoComboLineC* line = ShowCtrl(new StoInfoGoLftRgtC(0, MVI_StkOutGoLftRgt));
    expect(line, -1.2, "Go left", "1.200");
    expect(line, 1.2, "Go right", "1.200");
    line = ShowCtrl(new StoInfoGoInOutC(0, MVI_StkOutGoInOut));
    expect(line, -1.2, "Go back", "1.200");
    expect(line, 1.2, "Go ahead", "1.200");
    line = ShowCtrl(new StoInfoGoDistC(HT_DistanceToGo, MVI_StkOutGoDist));
    expect(line, -3.0, "Distance to go", "3.000");
    line = ShowCtrl(new StoInfoTurnLftRgtC(0, MVI_StkOutTurnLftRgt));
    // Angles are shown in gon, 400 to the circle. 1.5 pi is 300 gon to the right, which is shown
    // as the shorter 100 gon to the left.
    expect(line, 1.5 * PI, "Turn left", "100.0000");
    expect(line, 0.25 * PI, "Turn right", "50.0000");
}

TEST_F(StakeLinesTest, OffsetsOfTheUsersOwn)
{
    UseLine();
    SetScaleFactor(1.1);
    m_pModel->SetBool(MVI_ApplyDefOff, true);
    ShowCtrl(new DefHosStkRefComboLineC);
    TakeMessages();
    // What is typed is a ground distance and what is stored a grid distance: -1.1 / 1.1 = -1.0.
    Act(R"([["Enter", 7, "-1.1"]])");
    EXPECT_DOUBLE_EQ(m_pModel->GetDouble(MVI_DefOff).GetDbl(), -1.0);
    EXPECT_TRUE(TakeMessages().empty());

    // To both sides of the line there is no left.
    m_pModel->SetBool(MVI_ApplyTogHos, true);
    // The entry is still stored with its sign, -2.2 / 1.1 = -2.0, but now a message comes with it.
    Act(R"([["Enter", 7, "-2.2"]])");
    EXPECT_DOUBLE_EQ(m_pModel->GetDouble(MVI_DefOff).GetDbl(), -2.0);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6624});
    ActRefused(R"([["Enter", 7, "1001"]])");
    // Drops whatever the refusal reported, so that the next check sees its own message only.
    TakeMessages();

    ShowCtrl(new DefOffsetAngleToCtlInOutComboLineC)->RefreshControl();
    // An angle of 0 is answered with a message, and the line shows a right angle, 100 gon. The 70
    // gon entered next are taken and stored in radians: 70 / 200 * pi = 0.35 pi.
    Act(R"([["Enter", 7, "0"]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6632});
    EXPECT_EQ(GetText(7), "100.0000");
    Act(R"([["Enter", 7, "70"]])");
    EXPECT_NEAR(m_pModel->GetDouble(MVI_DefDirOffAng).GetDbl(), 0.35 * PI, 1e-12);
}

TEST_F(StakeLinesTest, HeightOfTheUsersOwn)
{
    UseLine();
    auto* const line = ShowCtrl(new DefManualHeightInOutCombolineC);
    const auto compute = [&](double designHeight) {
        m_pModel->SetDouble(MVI_DesHgt, designHeight);
        m_pModel->GetSubject()->Notify(SetoutModelC::SM_AllChanged, 0);
    };
    // Zero is a height like any other and is shown. Only an undefined value counts as none.
    compute(0.0);
    EXPECT_EQ(GetText(7), "0.000");
    Act(R"([["Enter", 7, "2.5"]])");
    // A new design height must not push out the one that the user entered.
    compute(0.5);
    EXPECT_EQ(GetText(7), "2.500");
    Act(R"([["Enter", 7, ""]])");
    EXPECT_EQ(GetText(7), "0.500") << "that of the design again";
    line->RefreshControl();
    EXPECT_EQ(GetText(7), "0.500") << "the page comes up again";
    // The height of the design is only shown in this line. Were it stored as the user's own, it
    // would no longer follow the design.
    EXPECT_FALSE(m_pModel->GetDouble(MVI_ManHgt).IsValid());
}

TEST_F(StakeLinesTest, ChainageToStake)
{
    UseLine();
    GUI::ComboLineCtrlC* const line = ShowCtrl(CreateComboLine(MVI_DefSta));
    int entered = 0;
    // Adds one for each ValueEntered that carries the id of the control; other notifications add
    // nothing.
    OBS::ObserverC screen([&](int code, int id) { entered += code == RoadComboLineC::ValueEntered && id == 7; });
    screen.Attach(line->GetSubject());
    DefinedChainageC staked(*m_pModel, *m_pMethod);
    // Plays the part of the screen after an entry. The typed chainage must be read before
    // BringBackLast, which puts the last accepted one back into the model. Set then tries the
    // typed one, but only if the screen accepts it. The result is what the model holds in the end.
    const auto enter = [&](const char* chainage, bool accepted) {
        Act(std::string("[[\"Enter\", 7, \"") + chainage + "\"]]");
        const RCL::ChainageC typed = m_pModel->GetChainage(MVI_DefSta);
        staked.BringBackLast();
        if (accepted) {
            staked.Set(typed);
        }
        return m_pModel->GetChainage(MVI_DefSta).GetDbl();
    };
    m_pModel->GetSubject()->Notify(MVI_DefSta, 0);
    ActRefused(R"([["Enter", 7, "1600"]])");  // the line ends at 1500
    TakeMessages();
    EXPECT_EQ(enter("1100", true), 1100.0);
    // The refused 1600 sent no ValueEntered, and neither BringBackLast nor Set adds one of its
    // own.
    EXPECT_EQ(entered, 1);
    EXPECT_EQ(m_pMethod->m_definedPoint.GetDbl(), 1100.0);

    // Refused by the screen; then by the method, which has no design there.
    EXPECT_EQ(enter("1200", false), 1100.0);
    EXPECT_EQ(GetText(7), "1+100.000");
    // From here on the method itself refuses. Either answer leaves 1100 in place; they differ in
    // the message, 6604 for SR_NoNode and 6603 for SR_Failed.
    m_pMethod->m_iAnswer = RoadLayerC::SR_NoNode;
    EXPECT_EQ(enter("1300", true), 1100.0);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6604});
    EXPECT_EQ(m_pMethod->m_definedPoint.GetDbl(), 1100.0) << "nobody is guided to the place that was refused";
    m_pMethod->m_iAnswer = RoadLayerC::SR_Failed;
    EXPECT_EQ(enter("1300", true), 1100.0);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{6603});

    // An empty entry clears the chainage, and the height defined along with it must go too.
    m_pModel->SetDouble(MVI_DefHgt, 5.0);
    Act(R"([["Enter", 7, ""]])");
    EXPECT_FALSE(m_pModel->GetChainage(MVI_DefSta).IsValid());
    EXPECT_FALSE(m_pModel->GetDouble(MVI_DefHgt).IsValid());
}

}  // namespace
}  // namespace WP
