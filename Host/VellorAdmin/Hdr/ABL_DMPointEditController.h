#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"
#include "OBS_Command.h"
#include "ODM_DbFeature.h"

namespace ABL {

class DataManagementModelC;

/// Edits the model's point. The page, dialog 1, is filled after OnInitController has returned; a command posted there
/// finds it complete. The point-id line has control id 5480, the last quality line 5476.
class VELLOR_EXPORT DMPointEditControllerC : public OBS::CommandC, public GUI::ControllerC {
public:
    static constexpr int DLG_Point = 1;
    static constexpr int ID_PointId = 5480;
    static constexpr int ID_LastQuality = 5476;

    explicit DMPointEditControllerC(DataManagementModelC* model);

    void OnInitController() override;
    void OnF1Pressed() override;
    bool ConfirmClose(bool leaving) override;

private:
    DataManagementModelC* GetDataModel() const;
};

/// Editor for the code of a line; null when there is no such feature.
VELLOR_EXPORT GUI::ControllerC* CreateFeatureEditController(ODM::DbDatabaseC* job, const ODM::DbFeatureRefC& feature,
                                                            const StringC& code);

}  // namespace ABL
