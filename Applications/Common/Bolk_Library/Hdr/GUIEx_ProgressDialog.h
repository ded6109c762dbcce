#pragma once

#include "API_String.h"
#include "GUIEx_Progress.h"
#include "GUI_ProgressDialog.h"

namespace GUIEx {

/// The host's progress dialog for one long operation, on its stack. Hidden until Show.
class ProgressDialog : public ProgressI {
public:
    virtual ~ProgressDialog() = default;

    void SetTitle(const StringC& title) { m_dialog.SetTitle(title); }
    void SetText(const StringC& text) { m_dialog.SetText(text); }
    /// Appears at once. Operations that never ask IsCanceled offer no key for it.
    void Show(bool canBeCanceled = true);
    void Hide() { m_dialog.Close(); }

    void SetProgress(float percentage) override;
    bool IsCanceled() override { return m_dialog.IsCancelled(); }

private:
    GUI::ProgressDialogC m_dialog;
};

}  // namespace GUIEx
