/*
 * Forwards title, text, visibility, progress and cancelling to a dialog that it owns, so that code
 * which knows only ProgressI can report how far it is and ask whether to stop.
 */
#pragma once

#include "GUIEx_ProgressDialog.h"
#include "PCC_Progress.h"

namespace PCC {

/// The shared dialog as a sink of this namespace.
class ProgressDialog : public ProgressI {
public:
    virtual ~ProgressDialog() = default;

    void SetTitle(const StringC& title) { m_dialog.SetTitle(title); }
    void SetText(const StringC& text) { m_dialog.SetText(text); }
    void Show(bool canBeCancelled = true) { m_dialog.Show(canBeCancelled); }
    void Hide() { m_dialog.Hide(); }

    void SetProgress(float percentage) override { m_dialog.SetProgress(percentage); }
    bool IsCancelled() override { return m_dialog.IsCanceled(); }

private:
    GUIEx::ProgressDialog m_dialog;
};

}  // namespace PCC
