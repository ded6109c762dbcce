/*
 * Follows a display mask from its creation in an application's settings to the page that shows it
 * while measuring. The application puts a mask control and a log page into a settings screen, and
 * the test works them with scripted keys. Afterwards it looks at the stored masks, the settings
 * and a page built from the new mask. Masks are kept outside the settings, so the test removes its
 * own at the end.
 */
#include "ABL_DisplayMasks.h"

#include "ABL_AppConfigController.h"
#include "ABL_AppConfigLogPage.h"
#include "ABL_AppConfigModel.h"
#include "ABL_CommonSurveyModel.h"
#include "ABL_DisplayMaskCtrl.h"
#include "ABL_DisplayMaskDialog.h"
#include "GUI_Application.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "OBS_Observer.h"
#include "TST_Screen.h"

using ABL::DisplayMasksC;

namespace {

constexpr int TOTAL_STATION = 2;

/// Settings with a display mask and a log.
class ApplicationC : public GUI::ApplicationC {
public:
    explicit ApplicationC(ABL::AppConfigModelC* settings) : m_pSettings(settings) {}

    void OnInitApplication() override
    {
        auto* screen = new ABL::AppConfigControllerC(this);
        screen->SetModel(m_pSettings);
        auto* page = new GUI::StandardDialogC(StringC("Masks"));
        m_pMasks = new ABL::DisplayMaskCtrlC(m_pSettings);
        page->AddCtrl(m_pMasks, 7);
        screen->AddPage(page, "Masks");
        screen->AddPage(new ABL::AppConfigLogPageC(m_pSettings), "Log");
        AddController(1, screen, true);
    }
    void OnActiveControllerClosed(int, int exitCode) override { Close(exitCode); }

    // Belongs to the page it was added to, so it may be used only while the settings screen is
    // open.
    ABL::DisplayMaskCtrlC* m_pMasks = nullptr;

private:
    ABL::AppConfigModelC* m_pSettings;
};

}  // namespace

class DisplayMasks : public TST::ScreenTestC {
protected:
    // Holds a reference for the whole test: the log settings are still read after the application
    // has closed.
    DisplayMasks() { m_pSettings->IncrementRefCount(); }
    ~DisplayMasks() override { m_pSettings->DecrementRefCount(); }

    ABL::AppConfigModelC* m_pSettings = new ABL::AppConfigModelC;
};

TEST_F(DisplayMasks, AreEditedFromTheSettingsAndShownWhileMeasuring)
{
    // Mask 0 exists from the start; index 1 is the free place that the new mask will take.
    EXPECT_TRUE(DisplayMasksC::IsInUse(0, 0, TOTAL_STATION));
    ASSERT_FALSE(DisplayMasksC::IsInUse(1, 0, TOTAL_STATION));
    int changes = 0;
    // Counts display changes alone, since the same subject also reports job changes.
    OBS::ObserverC observer(
        [&changes](int code, int) { changes += code == ABL::AppSystemInfoC::EV_DisplayChanged ? 1 : 0; });
    observer.Attach(ABL::AppSystemInfoC::Instance()->GetSubject());

    auto* application = new ApplicationC(m_pSettings);
    ASSERT_EQ(ABL::RunApplication(application, nullptr, 15996, 0, 0), 1);
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(application->m_pMasks->GetSelection(), "");

    // F3 belongs to the choice of a mask: a new one, with the point id on its second line.
    Act(R"([["Focus", 7], ["Key", 2]])");
    // Names the mask, picks entry 150 for its second line and confirms with F1.
    Act(R"([["Enter", 100, "Levelling"], ["Choose", 2, 150], ["Key", 0]])");
    EXPECT_EQ(application->m_pMasks->GetSelection(), "Levelling");
    EXPECT_EQ(DisplayMasksC::Find("Levelling", TOTAL_STATION), 1);
    // The first line was left alone and stays 0, so the position of the second one is kept.
    EXPECT_EQ(DisplayMasksC::GetLines(1, TOTAL_STATION), (std::vector<int>{0, 150}));
    // The whole edit is reported once, not once per line.
    EXPECT_EQ(changes, 1);

    // Goes to the log page, switches the log on and names its file. Leaving with F1 stores both
    // pages and ends the application.
    Act(R"([["Tab", 1], ["Toggle", "#0"], ["Enter", "#1", "today.txt"], ["Key", 0]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    EXPECT_TRUE(m_pSettings->GetLogOn());
    EXPECT_EQ(m_pSettings->GetLogFile(), "today.txt");
    EXPECT_EQ(m_pSettings->GetLogFormat(), "");

    auto* model = new ABL::CommonSurveyModelC;
    model->SetPointId("17");
    const ABL::DisplayMaskDialogC page(1, 0, model, TOTAL_STATION);
    EXPECT_EQ(page.GetTitle(), "Levelling");
    // Entry 150 of the mask has become a line on the page, and it shows the point id of the model
    // that was passed in.
    const auto* pointId = dynamic_cast<const GUI::ComboLineCtrlC*>(page.GetCtrl(5480));
    ASSERT_NE(pointId, nullptr);
    EXPECT_EQ(pointId->GetStringInputCtrl()->GetString(), "17");

    // An empty name without lines frees the place again, so that later tests find mask 1 unused.
    DisplayMasksC::SetLines(1, TOTAL_STATION, "", {});
    EXPECT_FALSE(DisplayMasksC::IsInUse(1, 0, TOTAL_STATION));
}
