#pragma once

#include "GUI_Controller.h"

namespace GUI {

/// A controller with tab pages, each a controller with its dialogs, or a plain dialog. Pages count from 0 in the order
/// shown.
class VELLOR_EXPORT TabbedControllerC : public ControllerC {
public:
    explicit TabbedControllerC(int = 0);

    TabbedDialogC* GetTabbedDialog() const;           ///< from construction on
    bool ReplaceTabbedDialog(TabbedDialogC* dialog);  ///< owns the new one, deletes the old; false for null

    /// Owned when true; false for null, when CanRun says no, or when the dialog of another page has the same id.
    bool AddPage(ControllerC* page, const StringC& title, const StringC& icon = StringC());
    bool AddPage(BaseDialogC* page, const StringC& title, const StringC& icon = StringC());

    ControllerC* GetPage(int index) const;  ///< null for a plain dialog
    int GetActivePage() const;
    void SetActivePage(int index);

    virtual bool CanChangeTab(int entered, int left);  ///< only before a change by the user
    /// After every change, and once at the first showing, with -1 for left.
    virtual void OnTabChange(int entered, int left);

    bool ConfirmClose(bool leaving) override;
};

}  // namespace GUI
