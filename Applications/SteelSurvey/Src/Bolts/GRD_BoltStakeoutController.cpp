/*
 * Adapts the general stakeout to bolts. Initialisation writes a fixed title, limits and height
 * options into the base class's model and only then lets the base initialise. The measuring itself
 * stays with the base; this class adds the source and application record of the results and takes
 * one key off the display.
 */
#include "GRD_BoltStakeoutController.h"

#include "ABL_AppConfigModel.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "GRD_AppId.h"
#include "ODM_DbApplication.h"
#include "SDI_Position.h"
#include "STO_OptStakeoutModel.h"
#include "TBL_MeasResults.h"

namespace GRD {

BoltStakeoutController::BoltStakeoutController(GUI::ApplicationC* application)
    : OptStakeoutControllerC(application, nullptr, nullptr, 1, 0)
{
}

void BoltStakeoutController::OnInitController()
{
    // On is 0 and Off is 1, the reverse of a bool, so passing true to these setters would mean
    // Off.
    enum UseT : short { On = 0, Off = 1 };
    constexpr double limit = 0.005;
    STO::StakeoutModelC& model = *GetStakeoutModel();
    model.SetItem("MainTitle", "Stake Bolts");
    model.SetItem("AutoPosUse", false);
    auto* const config = dynamic_cast<STO::OPT::OptConfigModelC*>(model.GetConfigModel());
    if (!VERIFY(config != nullptr)) {
        return;
    }
    config->SetPosCheckUse(Off);
    config->SetHgtCheckUse(Off);
    config->SetPosCheckLimit(limit);
    config->SetHgtCheckLimit(limit);
    config->SetHeightValueUse(On);
    config->SetHeightUse(Off);
    config->SetOption(1);
    OptStakeoutControllerC::OnInitController();
}

void BoltStakeoutController::NameMeasResults()
{
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    GetMeasResults()->SetSource(SDI::PositionC::CSRC_TotalStation);
    GetMeasResults()->SetApplication(GetApplicationRecord("GirderonBoltStakeout", ODM::DbApplicationC::RK_TotalStation,
                                                          AT_AppId, version.GetNumber()));
}

void BoltStakeoutController::UpdateDisplay(int state)
{
    OptStakeoutControllerC::UpdateDisplay(state);
    // Comes after the base update, so that a key which the update puts there is gone before the
    // refresh.
    RemoveKey(SHIFT_F1);
    RefreshKeys();
}

}  // namespace GRD
