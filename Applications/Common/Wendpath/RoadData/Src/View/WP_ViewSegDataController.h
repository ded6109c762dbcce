/*
 * Lays out the screens for the element of a line: a page for one alignment, the tabbed dialog that
 * holds such pages, and their controller. The pages read the current element from one shared
 * model, which they hold by reference, so it has to outlive them.
 */
#pragma once

#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "RCL_ExtStatus.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace WP {

class ViewDataModelC;
class ViewSegDataModelC;

/// The element of plan or profile on which a line stands, by its start or its end.
class ViewSegDataDialogC : public GUI::StandardDialogC {
public:
    // The tests address the controls by these numbers, such as 2 for the chainage and 9 for the
    // length, so renumbering breaks them.
    enum CtrlT {
        CTRL_LineName = 1,
        CTRL_Chainage = 2,
        CTRL_Easting = 3,
        CTRL_Northing = 4,
        CTRL_Height = 5,
        CTRL_Tangent = 6,
        CTRL_Radius = 7,
        CTRL_Type = 8,
        CTRL_Length = 9,
    };

    ViewSegDataDialogC(ViewSegDataModelC& model, RCL::AlignmentT alignment);

    bool IsStartShown() const { return m_bStart; }

    void OnInitDialog() override;
    void RefreshControls() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;

private:
    GUI::ComboLineCtrlC& GetLine(CtrlT id) const;
    void ShowPositionNotice();

    ViewSegDataModelC& m_model;  ///< held by the controller
    RCL::AlignmentT m_eAlignment;
    // Kept by each page, so the plan can show its end while the profile still shows its start.
    bool m_bStart = true;
};

/// Both, as pages.
class ViewDataSegTabbedDialogC : public GUI::TabbedDialogC {
public:
    explicit ViewDataSegTabbedDialogC(ViewSegDataModelC& model);

    void OnDialogActivated() override;
    void OnDialogClosed(int exitCode) override;
    void OnTabChange(int entered, int left) override;
    void OnF4Pressed() override;

private:
    void ShowKey();
};

class ViewSegDataControllerC : public GUI::ControllerC {
public:
    static constexpr int DLG_ViewDataSeg = 43;

    explicit ViewSegDataControllerC(const ViewDataModelC& data);

    void OnInitController() override;
    void OnF1Pressed() override;
};

}  // namespace WP
