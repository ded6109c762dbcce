/*
 * Shows a menu that starts the host's stakeout with satellite or optical sensor and lets the user
 * choose the jobs. A chosen item reaches m_choice, which runs the controller of that id, or the
 * job choice if no control job is confirmed. CreateController then builds the controller asked
 * for. When it closes, it is removed, the job entry is written again and the menu is back in use,
 * unless the exit code asks to quit.
 */
#include "ABL_DefaultExecuteTester.h"
#include "ABL_JobHelper.h"
#include "ABL_JobSpaceController.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "GUI_Application.h"
#include "GUI_Format.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_TabbedDialog.h"
#include "OBS_Observer.h"
#include "STO_GpsStakeoutController.h"
#include "STO_OptStakeoutController.h"
#include "STO_OptStakeoutModel.h"
#include "STO_StoGpsStakeoutModel.h"

namespace STT {
namespace {

constexpr int APP_ID = 16998;
constexpr int MENU = 1;

// The gaps are in use: OnRunApplication reads the text after each sensor's name as token + 1, so 2
// and 4 must not be given to anything else.
enum TokenT { T_STT_NAME = 0, L_STT_SAT = 1, L_STT_OPTIC = 3, L_STT_JOBS_INFO = 5 };
enum ControllerT { CTL_Sat = 1, CTL_Optic = 2, CTL_Jobs = 3 };

// Fits any config type that has the setters called here, so both sensors start with the same
// settings.
template <class ConfigT>
ConfigT* MakeConfig()
{
    constexpr short on = 0;
    auto* const config = new ConfigT;
    config->SetNextPointUse(on);
    config->SetPosCheckUse(on);
    config->SetBeepUse(on);
    config->SetDistType(STO::ConfigModelC::DT_Plan);
    config->SetBeepDistance(3.0);
    return config;
}

/// Where the points are stored, and where those to stake come from.
std::unique_ptr<GUI::ControllerC> MakeJobChoice()
{
    auto jobs = std::make_unique<ABL::JobSpaceControllerC>(0);
    auto* const tabs = static_cast<GUI::TabbedDialogC*>(jobs->GetDialog(ABL::JobSpaceControllerC::DLG_Tabs));
    // Later pages move down after each removal, so the index stays 1 until just page 0 is left.
    while (tabs->GetPageCount() > 1) {
        tabs->RemovePage(1);
    }
    return jobs;
}

/// Tries the host's stakeout with either sensor.
class TrialApplicationC : public GUI::ApplicationC {
public:
    TrialApplicationC() : ApplicationC(APP_ID) {}

    void OnRunApplication() override
    {
        auto* const menu = m_pMenu = new GUI::GraphMenuDialogC(StringC(APP_ID, T_STT_NAME));
        for (const auto& [id, token] : {std::pair(CTL_Sat, L_STT_SAT), std::pair(CTL_Optic, L_STT_OPTIC)}) {
            menu->AddItem(StringC(), StringC(), StringC(APP_ID, token), StringC(APP_ID, token + 1), 0, id);
        }
        // Needs m_pMenu, which is set above.
        ShowJob();
        m_choice.Attach(menu->GetSubject());
        VERIFY(AddDialog(MENU, menu));
        VERIFY(SetActiveDialog(MENU));
    }

    void OnActiveControllerClosed(int id, int exitCode) override
    {
        RemoveController(id);
        // The closed controller may have changed the job, so its name is read again.
        ShowJob();
        if (exitCode == EC_KEY_QUIT) {
            Close(exitCode);
        }
    }

protected:
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override
    {
        using namespace STO;
        if (id == CTL_Sat) {
            return std::make_unique<GPS::GpsStakeoutControllerC>(this, MakeConfig<GPS::StoGpsConfigModelC>(), nullptr,
                                                                 1);
        }
        if (id == CTL_Jobs) {
            return MakeJobChoice();
        }
        // Any id not caught above ends here, so a new controller needs its own branch before this
        // line.
        return std::make_unique<OPT::OptStakeoutControllerC>(this, MakeConfig<OPT::OptConfigModelC>());
    }

private:
    void ShowJob()
    {
        ABL::JobHelperC job;
        job.Open(ABL::JobHelperC::JUT_DataJob);
        m_pMenu->AddItem(StringC(), StringC(), StringC(0, HT_Jobs),
                         GUI::FormatText(APP_ID, L_STT_JOBS_INFO, job.GetJobName()), 0, CTL_Jobs);
    }

    GUI::GraphMenuDialogC* m_pMenu = nullptr;
    // Choosing the jobs skips the check, since the left side of the || is already true. For a
    // sensor the check runs, and a refusal leads to the job choice instead.
    OBS::ObserverC m_choice{
        [this](int, int id) { RunController(id == CTL_Jobs || ABL::ConfirmControlJob() ? id : CTL_Jobs); }};
};

}  // namespace
}  // namespace STT

extern "C" VELLOR_EXPORT int Start16998(int a, int b)
{
    return ABL::RunApplication(new STT::TrialApplicationC, new ABL::DefaultExecuteTesterC, STT::APP_ID, a, b);
}
