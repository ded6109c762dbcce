#pragma once

#include "ABL_AppConfigController.h"
#include "OCL_ConfigModel.h"

namespace OCL {

/// The settings screens. Made, it loads the stored settings into the model.
class ConfigControllerC : public ABL::AppConfigControllerC {
public:
    enum GeneralCtrlT {
        CT_UserPage = 1,
        CT_DisplayMask = 2,
        CT_Tolerance = 3,
        CT_DeleteReflectors = 4,
        CT_Reflectors = 5,
        CT_AutoPosition = 6,
        CT_RodLength = 7,
        CT_DistanceR1R2 = 8,
        CT_DistanceR1R3 = 9,
    };

    ConfigControllerC(GUI::AppBaseC* owner, ConfigModelC* model);

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void DropChanges() override;

private:
    ConfigModelC& GetCfgModel() const;

    ConfigModelC::SettingsT m_before;  ///< when the screens were opened
    StringC m_strMaskBefore;
};

/// The instrument turns by itself.
bool IsMotorised();

/// Tells the user what is wrong with the lengths of the rod.
void ShowRodFault(TextT fault);

}  // namespace OCL
