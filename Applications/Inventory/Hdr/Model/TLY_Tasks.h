#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"

namespace TLY {

class InventoryModelC;

/// Measure items or look at them: the model's m_eTask. Closes with EC_KEY_CONT.
class VELLOR_EXPORT TasksControllerC : public GUI::ControllerC {
public:
    explicit TasksControllerC(InventoryModelC* model);

    void OnF1Pressed() override;

private:
    enum DialogIdT { DLG_Tasks = 1 };
};

}  // namespace TLY
