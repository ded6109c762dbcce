#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace GUI {
class GraphMenuDialogC;
}

namespace OCL {

class OCLModelC;

/// Rod on the point, or with an auxiliary rod. Closes with EC_KEY_CONT once the model has the choice.
class SelectionMenuControllerC : public GUI::ControllerC {
public:
    void OnInitController() override;

private:
    enum { DLG_MenuSelection = 1 };

    OCLModelC& GetOclModel() const;
    void OfferAuxiliaryRod();
    void OnChosen(int mode);

    GUI::GraphMenuDialogC* m_pMenu = nullptr;  ///< held by the controller
    OBS::ObserverC m_configObserver{[this](int, int) { OfferAuxiliaryRod(); }};
    OBS::ObserverC m_menuObserver{[this](int event, int itemId) {
        if (event == EV_MenuChosen) {
            OnChosen(itemId);
        }
    }};
};

/// Closes with EC_KEY_CONT when something was chosen.
class ToolsMenuControllerC : public GUI::ControllerC {
public:
    enum MenuItemT { MI_ResetBacksight = 0, MI_IndividualId = 1 };

    explicit ToolsMenuControllerC(bool hasBacksight) : m_bHasBacksight(hasBacksight) {}

    int GetChosen() const { return m_iChosen; }

    void OnInitController() override;

private:
    enum { DLG_Tools = 0 };

    bool m_bHasBacksight;
    int m_iChosen = 0;
    OBS::ObserverC m_menuObserver{[this](int event, int itemId) {
        if (event == EV_MenuChosen) {
            m_iChosen = itemId;
            Close(EC_KEY_CONT);
        }
    }};
};

}  // namespace OCL
