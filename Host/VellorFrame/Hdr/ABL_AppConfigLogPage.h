#pragma once

#include "API_Export.h"
#include "GUI_ModelHandler.h"
#include "GUI_StandardDialog.h"

namespace GUI {
class CheckBoxCtrlC;
class ComboLineCtrlC;
}  // namespace GUI

namespace ABL {

class AppConfigModelC;

/// Page that edits the log settings of a model.
class VELLOR_EXPORT AppConfigLogPageC : public GUI::StandardDialogC {
public:
    explicit AppConfigLogPageC(AppConfigModelC* model);

    void RefreshControls() override;
    void UpdateData() override;

private:
    GUI::ModelHandlerC m_model;
    // Held by the dialog.
    GUI::CheckBoxCtrlC* m_pOn;
    GUI::ComboLineCtrlC* m_pFile;
    GUI::ComboLineCtrlC* m_pFormat;
};

}  // namespace ABL
