#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"

namespace TLY {

class InventoryModelC;

/// Several inventory data files become one. Closes with EC_KEY_CONT once it is written; the model's
/// m_bMergeFileCreated tells whether it is to be used from then on.
class VELLOR_EXPORT MergeFilesControllerC : public GUI::ControllerC {
public:
    explicit MergeFilesControllerC(InventoryModelC* model);

    void OnUserEvent(int event, int ctrlId) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF6Pressed() override;

private:
    enum ControllerIdT { CTL_MergeFileSelection = 1, CTL_MergeFileDestination = 2 };
    enum DialogIdT { DLG_Options = 1 };

    InventoryModelC& GetInventoryModel() const;
};

}  // namespace TLY
