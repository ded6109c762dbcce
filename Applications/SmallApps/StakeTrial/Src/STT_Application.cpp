#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "GUI_Application.h"
#include "GUI_GraphMenuDialog.h"
#include "OBS_Observer.h"
#include "STO_GpsStakeoutController.h"
#include "STO_OptStakeoutController.h"
#include "STO_OptStakeoutModel.h"
#include "STO_StoGpsStakeoutModel.h"

namespace STT {
namespace {

constexpr int APP_ID = 16998;
constexpr int MENU = 1;

enum TokenT { T_STT_NAME = 0, L_STT_SAT = 1, L_STT_OPTIC = 3 };
enum ControllerT { CTL_Sat = 1, CTL_Optic = 2 };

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

/// Tries the host's stakeout with either sensor.
class TrialApplicationC : public GUI::ApplicationC {
public:
    TrialApplicationC() : ApplicationC(APP_ID) {}

    void OnRunApplication() override
    {
        auto* const menu = new GUI::GraphMenuDialogC(StringC(APP_ID, T_STT_NAME));
        for (const auto& [id, token] : {std::pair(CTL_Sat, L_STT_SAT), std::pair(CTL_Optic, L_STT_OPTIC)}) {
            menu->AddItem(StringC(), StringC(), StringC(APP_ID, token), StringC(APP_ID, token + 1), 0, id);
        }
        m_choice.Attach(menu->GetSubject());
        VERIFY(AddDialog(MENU, menu));
        VERIFY(SetActiveDialog(MENU));
    }

    void OnActiveControllerClosed(int id, int exitCode) override
    {
        RemoveController(id);
        if (exitCode == EC_KEY_QUIT) {
            Close(exitCode);
        }
    }

private:
    void Open(int id)
    {
        using namespace STO;
        GUI::ControllerC* controller = nullptr;
        if (id == CTL_Sat) {
            controller = new GPS::GpsStakeoutControllerC(this, MakeConfig<GPS::StoGpsConfigModelC>(), nullptr, 1);
        } else {
            controller = new OPT::OptStakeoutControllerC(this, MakeConfig<OPT::OptConfigModelC>());
        }
        VERIFY(AddController(id, controller));
        VERIFY(SetActiveController(id, true));
    }

    OBS::ObserverC m_choice{[this](int, int id) { Open(id); }};
};

}  // namespace
}  // namespace STT

extern "C" VELLOR_EXPORT int Start16998(int a, int b)
{
    return ABL::RunApplication(new STT::TrialApplicationC, new ABL::DefaultExecuteTesterC, STT::APP_ID, a, b);
}
