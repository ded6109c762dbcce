#pragma once

#include "ATH_BaseController.h"
#include "OBS_Observer.h"

namespace ATH {

/// The file of the results.
class ConfigStandardControllerC : public BaseCONFControllerC {
public:
    enum CtrlIdT { CT_WriteLog = 1, CT_File = 2 };
    enum { CID_ConfigAdvancedCtrl = 1 };

    void OnInitController() override;
    void OnF1Pressed() override;
    void OnF5Pressed() override;
    // It is open already.
    void SetConfigKey() override {}
    void OnSHF1Pressed() override {}

private:
    OBS::ObserverC m_advancedObserver{[this](int, int) { OnF5Pressed(); }};
};

/// Radii, rounding and scoreboard, which change once in a season.
class ConfigAdvancedControllerC : public BaseCONFControllerC {
public:
    enum RecordCtrlT { CT_Output = 1, CT_Port = 2, CT_MessageFormat = 3 };

    void OnInitController() override;
    void OnF1Pressed() override;
    void SetConfigKey() override {}
    void OnSHF1Pressed() override {}
};

}  // namespace ATH
