#pragma once

#include "API_String.h"
#include "GUI_ProgressDialog.h"
#include "PCC_Progress.h"

namespace PCC {

/// The host's progress dialog for one long operation, on its stack. Hidden until Show.
class ProgressDialog : public ProgressI {
public:
    virtual ~ProgressDialog() = default;

    void SetTitle(const StringC& title) { m_dialog.SetTitle(title); }
    void SetText(const StringC& text) { m_dialog.SetText(text); }
    /// Appears at once. Operations that never ask IsCancelled offer no key for it.
    void Show(bool canBeCancelled = true);
    void Hide() { m_dialog.Close(); }

    void SetProgress(float percentage) override;
    bool IsCancelled() override { return m_dialog.IsCancelled(); }

private:
    GUI::ProgressDialogC m_dialog;
};

}  // namespace PCC
