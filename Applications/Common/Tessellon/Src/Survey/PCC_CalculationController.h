#pragma once

#include "GUI_GController.h"
#include "OBS_Observer.h"

namespace GUI {
class TextCtrlC;
}

namespace PCC {

class AppModel;

/// Shows what is going to be compared, and starts it.
class CalculationController : public GUI::GControllerC {
public:
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;

private:
    enum { DLG_Calculation = 1 };

    AppModel& GetAppModel() const;
    void CreateDialog();
    void ShowCounts();
    void UntickFarDesign();
    void ApplyDesign();
    void LeaveOutFarDesign();

    GUI::TextCtrlC* m_uxPlusOutside = nullptr;
    bool m_bShifted = false;   ///< the reference, when this screen opened
    bool m_bUnticked = false;  ///< the design, and not by the user
    OBS::ObserverC m_trianglesObserver{[this](int, int) { ShowCounts(); }};
};

}  // namespace PCC
