#pragma once

#include "GUI_StandardDialog.h"
#include "GUI_TableDialog.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"

namespace GUI {
class ComboLineCtrlC;
class ListMultiColCtrlC;
}  // namespace GUI
namespace RCL {
class SectionNodeC;
}

namespace WP {

class ViewDataModelC;
class ViewDataTabbedControllerC;

/// One line of the cross section with its values there, in plan or in profile. F5 goes from one to the other.
class ViewDataLineInfoDialogC : public OBS::CommandC, public GUI::StandardDialogC {
public:
    enum CtrlT {
        CTRL_LineName = 1,
        CTRL_Easting = 2,
        CTRL_Northing = 3,
        CTRL_Height = 4,
        CTRL_Tangent = 5,
        CTRL_Radius = 6,
        CTRL_Type = 7,
        CTRL_Offset = 8,
        CTRL_Chainage = 9,
    };

    ViewDataLineInfoDialogC(ViewDataModelC& model, ViewDataTabbedControllerC& controller);

    void OnInitDialog() override;
    void RefreshControls() override;
    void OnF5Pressed() override;

private:
    GUI::ComboLineCtrlC& GetLine(CtrlT id) const;
    void OnLineSelected(int event, int);
    void OnChainageEntered(int event, int);

    void UpdateLineInfo();
    void ShowAlignment();
    void ShowLineList();
    void ShowChainage();
    void ShowValues(const RCL::SectionNodeC& node);

    ViewDataModelC& m_model;                  ///< held by the controller
    ViewDataTabbedControllerC& m_controller;  ///< whose page this is
    OBS::ObserverC m_lineObserver;
    OBS::ObserverC m_chainageObserver;
};

/// All lines of the cross section. The chosen row is the line that the other pages show.
class ViewDataLinesDialogC : public OBS::CommandC, public GUI::TableDialogC {
public:
    explicit ViewDataLinesDialogC(ViewDataModelC& model);

    void RefreshControls() override;

private:
    enum ColumnT { COL_StringlineName = 0, COL_Offset = 1, COL_HtDiff = 2, COL_Height = 3 };

    void OnRowChosen(int event, int);

    ViewDataModelC& m_model;  ///< held by the controller
    GUI::ListMultiColCtrlC* m_pList;
    OBS::ObserverC m_observer;
};

}  // namespace WP
