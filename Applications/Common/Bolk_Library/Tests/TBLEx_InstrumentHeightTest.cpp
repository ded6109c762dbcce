/*
 * Tests an input for the instrument height that can be filled by a measurement. The fixture
 * focuses the control on a page, Measure sets what the simulated instrument will answer and lets
 * time pass, and the tests follow the value from the measuring dialog back to the page.
 */
#include "GUI_EditValueCtrl.h"
#include "GUI_StandardDialog.h"
#include "TBLEx_InstrumentHeightCtrl.h"
#include "TST_Screen.h"

namespace {

class InstrumentHeight : public TST::ScreenTestC {
protected:
    InstrumentHeight()
    {
        auto* page = new GUI::StandardDialogC(StringC("Station"));
        m_pHeight = new TBLEx::InstrumentHeightCtrl(page);
        page->AddCtrl(m_pHeight, 7);
        page->AddCtrl(new GUI::ComboLineCtrlC(8, StringC("Name"), GUI::IC_String));
        // The page has its own F4, which the control replaces only while it has the focus.
        page->SetKey(GUI::F4, "Other");
        Show(page);
        Act(R"([["Focus", 7]])");
    }

    void Measure(double metres, int error)
    {
        m_world.SetAutoHeight(metres, error);
        Act(R"([["Key", 1]])");
        m_clock.Pass(5000);
    }

    TBLEx::InstrumentHeightCtrl* m_pHeight;
};

TEST_F(InstrumentHeight, ComesFromTheInstrument)
{
    EXPECT_EQ(GetKeyLabel(GUI::F4), "Auto height");
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetTitle(), "Measure the instrument height");
    EXPECT_EQ(GetKeys(), "Measure");
    Act(R"([["Enter", 3, "0.1"]])");
    EXPECT_EQ(GetText(4), "") << "an offset alone is no height";
    Measure(1.634, 0);
    EXPECT_EQ(GetText(4), "1.734");
    // The offset is added to the measured 1.634, so a new offset gives 1.834 without measuring
    // again.
    Act(R"([["Enter", 3, "0.2"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Station");
    EXPECT_NEAR(m_pHeight->GetDistanceInputCtrl()->GetValueStd(), 1.834, 1e-9);

    Act(R"([["Focus", 8]])");
    EXPECT_EQ(GetKeyLabel(GUI::F4), "Other") << "the page has its key back";
}

TEST_F(InstrumentHeight, AFailedMeasurementLeavesNothingToAccept)
{
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 3]])");
    Measure(1.634, 0);
    // The failure must also clear the good height measured just before, and with it the key to
    // accept it.
    Measure(1.634, 255);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{292});
    EXPECT_EQ(GetKeys(), "Measure");
    EXPECT_EQ(GetText(4), "");
    Act(R"([["Escape"]])");
    EXPECT_TRUE(m_pHeight->IsEmpty());
}

}  // namespace
