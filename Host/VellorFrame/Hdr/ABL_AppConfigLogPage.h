#pragma once

#include "API_Export.h"
#include "GUI_StandardDialog.h"

namespace ABL {

class AppConfigModelC;

/// Page that edits the log settings of a model.
class VELLOR_EXPORT AppConfigLogPageC : public GUI::StandardDialogC {
public:
    explicit AppConfigLogPageC(AppConfigModelC* model);

    void OnInitDialog() override;
    void RefreshControls() override;
    void UpdateData() override;

private:
    GUI::ModelHandlerC m_model;
};

}  // namespace ABL
