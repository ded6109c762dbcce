/*
 * The menu's choice event reaches OnChosen through an observer member. The measuring screen is
 * held by reference, so it has to outlive this controller and can't be exchanged later.
 */
#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace PBR {

class VerticalPlumbController;

/// Menu that turns the telescope.
class SurveyToolsController : public GUI::ControllerC {
public:
    enum MenuItemT { MENU_PositToZenith = 1, MENU_PositToReference = 2 };

    explicit SurveyToolsController(VerticalPlumbController& parent) : m_parent(parent) {}

    void OnInitController() override;

private:
    enum { DLG_Menu = 1 };

    void OnChosen(int itemId);

    VerticalPlumbController& m_parent;
    OBS::ObserverC m_menuObserver{[this](int event, int itemId) {
        if (event == EV_MenuChosen) {
            OnChosen(itemId);
        }
    }};
};

}  // namespace PBR
