#pragma once

#include "EXP_BaseDataInfo.h"
#include "GUI_ProgressDialog.h"

namespace EXP {

/// Shown from its making to its end, with a key to cancel.
class ExportProgress : public ProgressI {
public:
    ExportProgress();
    void ShowProgress(int percent, StageT stage) override;
    bool IsCancelled() override { return m_dialog.IsCancelled(); }

private:
    GUI::ProgressDialogC m_dialog;
    StageT m_stage = PS_Exporting;
};

}  // namespace EXP
