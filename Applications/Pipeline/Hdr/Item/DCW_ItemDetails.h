#pragma once

#include "GUI_Controller.h"

namespace DCW {

class PipelineModelC;

/// All that is known of an item, to read only.
class VELLOR_EXPORT ItemDetailsControllerC : public GUI::ControllerC {
public:
    ItemDetailsControllerC(PipelineModelC* model, const StringC& itemId, const StringC& title);

    void OnInitController() override;
    void OnF1Pressed() override { Close(EC_KEY_CONT); }

private:
    enum DialogIdT { DLG_ItemDetails = 1 };

    StringC m_strItemId;
};

/// As a child of the screen; tells the user when there is no such item.
VELLOR_EXPORT void OpenItemDetails(GUI::ControllerC& screen, int controllerId, PipelineModelC& model,
                                   const StringC& itemId, const StringC& title);

}  // namespace DCW
