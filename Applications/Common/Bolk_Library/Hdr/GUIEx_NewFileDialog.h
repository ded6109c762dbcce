#pragma once

#include "GUI_ModelHandler.h"
#include "GUI_StandardDialog.h"

namespace GUIEx {

/// Asks for the name of a new file. The file model checks it.
class NewFileDialogC : public GUI::StandardDialogC, public GUI::ModelHandlerC {
public:
    bool SetModel(GUI::ModelC* model) override;  ///< a FileComboModelC only

    void OnInitDialog() override;
    void RefreshControls() override;
    void UpdateData() override;
};

}  // namespace GUIEx
