// A chainage that a line has twice means two places, and only the user knows which.

#include "GUI_StandardDialog.h"
#include "WP_ScaleFactor.h"
#include "WP_SelectScopeController.h"
#include "WP_SetoutTest.h"

namespace WP {
namespace {

/// Takes the chainage, as the stake screen does.
class ScopeScreenC : public SelectScopeControllerC {
public:
    explicit ScopeScreenC(GMP::RefCountPtrC<RCL::StringlineC> line) : m_line(line)
    {
        AddDialog(1, new GUI::StandardDialogC("Chainage"), true);
    }
    GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline() const override { return m_line; }
    void OnChainageChecked(const RCL::ChainageC& chainage) override { m_chosen = chainage; }
    // True means that the caller can go on at once, perhaps with a changed scope. False means that
    // the list of places is shown, and the choice arrives later through OnChainageChecked.
    bool Check(RCL::ChainageC& chainage) { return CheckChainage(chainage); }

    GMP::RefCountPtrC<RCL::StringlineC> m_line;
    RCL::ChainageC m_chosen;
};

/// 2 km from 1000. The chainages from 2350 to 2400 occur twice.
class SelectScopeTest : public SetoutTestC {
protected:
    SelectScopeTest()
    {
        UseSampleRoad();
        GUI::ScreenC::Instance()->SetAnswerAll(false);
    }
    GMP::RefCountPtrC<RCL::StringlineC> GetLine() { return m_pWizard->GetSelectedLayer()->GetCentreline(); }

    // This initializer runs before the constructor body, when the sample road is not in use yet.
    // The screen therefore starts without a line, and each test sets m_line itself.
    ScopeScreenC* m_pScreen = Run(new ScopeScreenC(nullptr));
};

TEST_F(SelectScopeTest, AsksOnlyWhenThereAreSeveralPlaces)
{
    constexpr int f1 = 1 << GUI::F1;
    constexpr int f6 = 1 << GUI::F6;
    struct CaseT {
        double m_dChainage;
        unsigned short m_uScope;
        int m_iAnswer;
        unsigned short m_uExpected;
        std::vector<unsigned> m_messages;
    };
    const unsigned short none = RCL::ChainageC::NO_SCOPE;
    // Scope 0 is the part before the chainage jumps back, scope 1 the part after it. 2500 exists
    // in the second part only, so a missing or wrong scope becomes 1 without a question. 500 is
    // not on the line and loses its scope. For 2360 in scope 1 the user is asked: F1 keeps the
    // scope, F6 clears it.
    const CaseT cases[] = {
        {1200, none, 0, 0, {}},   {2500, none, 0, 1, {}},
        {2500, 0, 0, 1, {}},      {500, 0, GUI::MessageDialogC::MBR_Ok, none, {6612}},
        {2360, 1, f1, 1, {6613}}, {2360, 1, f6, none, {6613}},
    };
    m_pScreen->m_line = GetLine();
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_dChainage);
        // An answer is queued only where a message is expected, so none is left over for the next
        // case.
        if (!c.m_messages.empty()) {
            GUI::ScreenC::Instance()->AnswerNext(c.m_iAnswer);
        }
        RCL::ChainageC chainage(c.m_dChainage, c.m_uScope);
        EXPECT_TRUE(m_pScreen->Check(chainage));
        EXPECT_EQ(chainage.GetScopeId(), c.m_uExpected);
        EXPECT_EQ(TakeMessages(), c.m_messages);
    }
    // Without a line there is nothing to compare with: the chainage passes and keeps its scope,
    // even 7.
    m_pScreen->m_line = nullptr;
    RCL::ChainageC chainage(500.0, 7);
    EXPECT_TRUE(m_pScreen->Check(chainage));
    EXPECT_EQ(chainage.GetScopeId(), 7);
}

TEST_F(SelectScopeTest, ListOfPlaces)
{
    m_pScreen->m_line = GetLine();
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    RCL::ChainageC chainage(2360.0);
    EXPECT_FALSE(m_pScreen->Check(chainage));
    EXPECT_EQ(GetRows(), "1 2");
    Act(R"([["Escape"]])");
    EXPECT_FALSE(m_pScreen->m_chosen.IsValid());

    // The list that was left is not in the way of the next one.
    chainage = 2390.0;
    EXPECT_FALSE(m_pScreen->Check(chainage));
    const auto second = GetCtrl("#0")["rows"][1]["cells"];
    // The second part: 1400 m of the 2 km lie before the jump from 2400 back to 2350, and the
    // remaining 600 m end at 2950.
    EXPECT_EQ(second, nlohmann::json({"2", "2+350.000", "2+950.000", "2+400.000"}));
    Act(R"([["Key", 0]])");
    EXPECT_FALSE(m_pScreen->m_chosen.IsValid()) << "nothing is chosen yet";
    Act(R"([["Choose", "#0", 1], ["Key", 0]])");
    EXPECT_EQ(m_pScreen->m_chosen.GetDbl(), 2390.0);
    // Scope ids count from 0 and the rows from 1, so the row named 2 is scope 1.
    EXPECT_EQ(m_pScreen->m_chosen.GetScopeId(), 1);
    EXPECT_EQ(GetTitle(), "Chainage");
}

TEST_F(SelectScopeTest, TheChosenPlaceHasTheChainageThatWasTyped)
{
    EXPECT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_bApplyScaleFactor, true));
    EXPECT_TRUE(m_pSettings->SetItemVal(RoadConfigModelC::MI_dScaleFactor, 0.9996));
    m_pScreen->m_line = GetLine();
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    RCL::ChainageC chainage = GroundChainToGrid(2360.0, GetLine().Get());
    EXPECT_FALSE(m_pScreen->Check(chainage));
    Act(R"([["Choose", "#0", 1], ["Key", 0]])");
    // The scale acts on the distance from the start of the chosen part. 2360 lies 10 m after 2350,
    // and 10 / 0.9996 gives 2360.004. Measured from 1000 it would be 1360 / 0.9996, about 0.54 m
    // more than was typed.
    EXPECT_NEAR(m_pScreen->m_chosen.GetDbl(), 2350.0 + 10.0 / 0.9996, 1e-6);
}

}  // namespace
}  // namespace WP
