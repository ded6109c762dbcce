#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace PCC {

/// Menu of what can be done with the cross sections.
class SectionsToolsController : public GUI::ControllerC {
public:
    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    enum { DLG_MenuGraph = 1, CTL_Report = 1 };

    void OnMenuEvent(int event, int itemId);

    OBS::ObserverC m_menuObserver{[this](int event, int itemId) { OnMenuEvent(event, itemId); }};
};

}  // namespace PCC
