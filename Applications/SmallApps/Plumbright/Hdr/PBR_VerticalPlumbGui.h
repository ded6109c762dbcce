#pragma once

#include "GUI_ModelHandler.h"
#include "GUI_StandardDialog.h"

namespace PBR {

class AppModel;
class BullEyeCtrl;

/// Page with the deviation as a picture.
class VerticalPlumbDialog : public GUI::DialogC, public GUI::ModelHandlerC {
public:
    explicit VerticalPlumbDialog(AppModel* model);

    void OnInitDialog() override;
    void RefreshControls() override;

private:
    BullEyeCtrl* m_uxPlumb = nullptr;
};

/// Page with the deviation in numbers, its time and the reference point.
class InfoDialog : public GUI::StandardDialogC, public GUI::ModelHandlerC {
public:
    enum LineT {
        LN_DeltaX = 2,
        LN_DeltaY = 3,
        LN_DeltaZ = 4,
        LN_MeasTime = 5,
        LN_NextMeasTime = 6,
        LN_Reference = 7,
        LN_ReferenceX = 8,
        LN_ReferenceY = 9,
        LN_ReferenceZ = 10,
    };

    explicit InfoDialog(AppModel* model);

    void OnInitDialog() override;
    void RefreshControls() override;
};

GUI::BaseDialogC* CreateMapPage();

}  // namespace PBR
