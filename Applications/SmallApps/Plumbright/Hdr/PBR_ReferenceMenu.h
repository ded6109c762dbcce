#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace ABL {
class CdatPointSelectionCtrlC;
class DataManagementPointCtrlC;
}  // namespace ABL
namespace GUIEx {
class RadioButtonMenuDialog;
}

namespace PBR {

class AppModel;

/// Where the line is plumbed from: the station, or a point of a job. Closes with EC_KEY_CONT once the model has it.
class ReferenceMenuController : public GUI::ControllerC {
public:
    enum ItemT { IT_Station = 1, IT_MeasJobPoint = 2, IT_DataJobPoint = 4 };

    void OnInitController() override;

private:
    enum { DLG_Menu = 1 };

    void BuildMenu();
    void LoadSelection();
    void SaveSelection() const;
    void OnMenuEvent(int event);
    void EnableItemControls();
    void ApplyChoice();
    StringC GetChosenPointId() const;

    // Held by the menu; null for what is not offered.
    GUIEx::RadioButtonMenuDialog* m_pMenu = nullptr;
    ABL::DataManagementPointCtrlC* m_pMeasJobPoint = nullptr;
    ABL::DataManagementPointCtrlC* m_pDataJobPoint = nullptr;
    ABL::CdatPointSelectionCtrlC* m_pControlPoint = nullptr;
    OBS::ObserverC m_menuObserver{[this](int event, int) { OnMenuEvent(event); }};
};

}  // namespace PBR
