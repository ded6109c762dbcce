/*
 * Checks the page of buttons that offers the codes of the job, from one application through its
 * whole run. The helper builds the page and the screens that save and load a template of the
 * button order, and a pressed button writes its code into the survey model. Results are read from
 * the JSON of the screen and from the model. The static switches of helper and key handler are set
 * on the way and cleared at the end.
 */
#include "ABL_TilebayDlgHelper.h"

#include "ABL_CommonSurveyModel.h"
#include "ABL_QuickCodeHandler.h"
#include "GUI_Application.h"
#include "GUI_Controller.h"
#include "GUI_Dialog.h"
#include "GUI_TabbedDialog.h"
#include "ODM_DbCodeDescriptor.h"
#include "TST_Screen.h"

#include <nlohmann/json.hpp>

namespace {

class ApplicationC : public GUI::ApplicationC {
public:
    explicit ApplicationC(ABL::SurveyModelC* model) : m_helper(model, &m_tabs, 0, "", "") {}

    void OnInitApplication() override
    {
        auto* screen = new GUI::ControllerC;
        screen->AddDialog(1, m_helper.CreatePage(2, false), true);
        AddController(1, screen, true);
    }

    // Declared before the helper, which is given its address in the constructor.
    GUI::TabbedDialogC m_tabs;
    ABL::TilebayDlgHelperC m_helper;
};

// Gives the titles in the order of the screen, so a comparison checks the order too.
std::vector<std::string> GetButtons()
{
    std::vector<std::string> titles;
    const auto state = nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson());
    for (const auto& item : state["items"]) {
        titles.push_back(item["title"]);
    }
    return titles;
}

}  // namespace

class CodeButtons : public TST::ScreenTestC {};

TEST_F(CodeButtons, GiveCodesAndKeepTheirOrder)
{
    for (const char* code : {"TREE", "KERB"}) {
        ODM::DbCodeDescriptorC::Create(GetJob(), code, ODM::DbCodeGroupC());
    }
    auto* model = new ABL::CommonSurveyModelC;
    model->IncrementRefCount();
    auto* application = new ApplicationC(model);
    // The helper needs both the switch and a model: this one lacks the first, the default one
    // below the second.
    EXPECT_FALSE(application->m_helper.IsAvailable());
    ABL::TilebayDlgHelperC::SetOn(true);
    EXPECT_TRUE(application->m_helper.IsAvailable());
    EXPECT_FALSE(ABL::TilebayDlgHelperC().IsAvailable());
    ASSERT_EQ(ABL::RunApplication(application, nullptr, 15997, 0, 0), 1);
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(GetButtons(), (std::vector<std::string>{"KERB", "TREE"}));
    // Items count from 0, so 1 is TREE, the second by name.
    Act(R"([["Item", 1]])");
    EXPECT_EQ(model->GetCodeName(), "TREE");

    application->AddController(2, application->m_helper.GetSaveTemplateController());
    application->SetActiveController(2, true);
    // Control 1 takes the name of the template, and key 0 confirms.
    Act(R"([["Enter", 1, "Road"], ["Key", 0]])");

    // A code that came later stands behind those of the template, although its name comes first.
    ODM::DbCodeDescriptorC::Create(GetJob(), "ARCH", ODM::DbCodeGroupC());
    application->AddController(3, application->m_helper.GetLoadTemplateController());
    application->SetActiveController(3, true);
    Act(R"([["Choose", 1, "Road"], ["Key", 0]])");
    EXPECT_EQ(GetButtons(), (std::vector<std::string>{"KERB", "TREE", "ARCH"}));

    // Each says what to type for it, and the code in use is seen as chosen.
    ABL::QuickCodeHandlerC::SetOn(true);
    application->GetController(1)->GetActiveDialog()->RefreshControls();
    ABL::QuickCodeHandlerC quickCodes(model, nullptr);
    bool passOn = true;
    // Numbers go by name and not by button: ARCH is 01 although it stands third, at index 2.
    quickCodes.HandleKey('0', passOn);
    ASSERT_TRUE(quickCodes.HandleKey('1', passOn));
    const auto arch = nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson())["items"][2];
    EXPECT_EQ(arch["text"], "01");
    EXPECT_EQ(arch["selected"], true);
    ABL::QuickCodeHandlerC::SetOn(false);

    // The application ends before the model's last reference here is given back, as its helper
    // works on that model.
    application->Close(EC_KEY_QUIT);
    OS::EventLoopC::Get().ProcessPending();
    ABL::TilebayDlgHelperC::SetOn(false);
    model->DecrementRefCount();
}
