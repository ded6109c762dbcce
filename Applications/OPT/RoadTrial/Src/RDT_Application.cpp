/*
 * Runs the road application: a menu whose items each lead to a screen of their own. A choice
 * reaches Open through m_choice. Open checks the road and the jobs, may put the choice of jobs in
 * place of the item, and then runs the controller that CreateController makes for it. The
 * constructor opens the configuration and the destructor closes it, so the models that HasRoad
 * relies on exist as long as the application does.
 */
#include "RDT_Application.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_JobSpaceController.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "GUI_Format.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_Message.h"
#include "GUI_TabbedDialog.h"
#include "RDT_Config.h"
#include "RDT_TaskController.h"
#include "RDT_Texts.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_SetoutType.h"
#include "WP_ViewEditDataController.h"

namespace RDT {

namespace {

constexpr int MENU = 1;

/// A job for roads with a layer in it.
bool HasRoad()
{
    WP::ObjectWizardModelC* const task = WP::ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    // Has to come before the count below, which would otherwise be that of the layers loaded
    // earlier.
    task->ReloadLayer();  // it may have been edited
    return ABL::AppSystemInfoC::Instance()->GetJobDatabase(ABL::AppSystemInfoC::JM_RoadJob) != nullptr &&
           task->GetLayerCount() > 0;
}

std::unique_ptr<GUI::ControllerC> MakeJobChoice(bool forRoad)
{
    constexpr int firstOther = 3;  // jobs of rails and tunnels
    auto jobs = std::make_unique<ABL::JobSpaceControllerC>(0);
    auto* const tabs = static_cast<GUI::TabbedDialogC*>(jobs->GetDialog(ABL::JobSpaceControllerC::DLG_Tabs));
    // Later pages move up when one is removed, so the index stays the same. Of five pages, 3 and 4
    // go; with three or fewer nothing happens.
    while (tabs->GetPageCount() > firstOther) {
        tabs->RemovePage(firstOther);
    }
    if (forRoad) {
        // The last page that is left, at index 2.
        tabs->SetActivePage(firstOther - 1);
    }
    return jobs;
}

/// Whoever stakes takes places from all jobs in use. Tells the user which one doesn't fit.
bool ConfirmJobs()
{
    using JobsC = ABL::AppSystemInfoC;
    // Stops at the first job that doesn't fit, so the user gets one message at a time. The control
    // job is looked at only when both of these fit.
    for (const auto mode : {JobsC::JM_RoadJob, JobsC::JM_DtmJob}) {
        if (!ABL::DoesJobFit(mode)) {
            JobsC* const jobs = JobsC::Instance();
            GUI::Tell(M_RDT_JOB_UNFIT, GUI::FormatText(APP_ID, M_RDT_JOB_UNFIT, jobs->GetJobName(mode),
                                                       jobs->GetJobName(JobsC::JM_MeasJob)));
            return false;
        }
    }
    return ABL::ConfirmControlJob();
}

}  // namespace

ApplicationC::ApplicationC() : GUI::ApplicationC(APP_ID), m_choice([this](int, int item) { Open(item); })
{
    ConfigC::Open();
}

ApplicationC::~ApplicationC()
{
    ConfigC::Close();
}

void ApplicationC::OnRunApplication()
{
    auto* const menu = new GUI::GraphMenuDialogC(StringC(APP_ID, T_RDT_NAME));
    // The order here is that of the menu and differs from the values of ItemT, which only identify
    // the choice.
    for (const auto& [item, token] : {std::pair(IT_Line, L_RDT_LINE),
                                      {IT_Slope, L_RDT_SLOPE},
                                      {IT_Layer, L_RDT_LAYER},
                                      {IT_CheckLine, L_RDT_CHECK_LINE},
                                      {IT_Check, L_RDT_CHECK},
                                      {IT_Data, L_RDT_DATA},
                                      {IT_Jobs, L_RDT_JOBS}}) {
        // The description has to follow its label directly among the tokens: L_RDT_CHECK_LINE is
        // 13, its description 14.
        menu->AddItem(StringC(), StringC(), StringC(APP_ID, token), StringC(APP_ID, token + 1), 0, item);
    }
    m_choice.Attach(menu->GetSubject());
    VERIFY(AddDialog(MENU, menu));
    VERIFY(SetActiveDialog(MENU));
}

std::unique_ptr<GUI::ControllerC> ApplicationC::CreateController(int item)
{
    switch (item) {
        case IT_Line:
            return std::make_unique<TaskControllerC>(WP::SO_StakeStringline);
        case IT_Slope:
            return std::make_unique<TaskControllerC>(WP::SO_StakeSlope);
        case IT_Layer:
            return std::make_unique<TaskControllerC>(WP::SO_StakeLayer);
        case IT_CheckLine:
            return std::make_unique<TaskControllerC>(WP::SO_CheckStringline);
        case IT_Check:
            return std::make_unique<TaskControllerC>(WP::SO_CheckLayer);
        case IT_Data:
            return std::make_unique<WP::ViewEditDataControllerC>();
        default:
            // Takes in IT_Jobs. Without a road the page for road jobs comes up first; otherwise
            // the dialog keeps its own page.
            return MakeJobChoice(!HasRoad());
    }
}

void ApplicationC::Open(int item)
{
    // Without a road, IT_Line ends up as IT_Jobs after the message. The data of the design need a
    // road too, but not jobs that fit together, as nothing is staked there.
    if (item != IT_Jobs && !HasRoad()) {
        GUI::ShowInfoText(StringC(APP_ID, M_RDT_NO_ROAD));
        item = IT_Jobs;
    } else if (item != IT_Jobs && item != IT_Data && !ConfirmJobs()) {
        item = IT_Jobs;
    }
    RunController(item);
}

void ApplicationC::OnActiveControllerClosed(int id, int exitCode)
{
    RemoveController(id);
    // Other exit codes end only the screen, and the application stays open.
    if (exitCode == EC_KEY_QUIT) {
        Close(exitCode);
    }
}

}  // namespace RDT

extern "C" VELLOR_EXPORT int Start16997(int a, int b)
{
    // The application is constructed before RunApplication is entered, so the configuration is
    // already open by then.
    return ABL::RunApplication(new RDT::ApplicationC, new ABL::DefaultExecuteTesterC, RDT::APP_ID, a, b);
}
