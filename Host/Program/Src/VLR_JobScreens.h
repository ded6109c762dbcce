#pragma once

#include "GUI_Controller.h"

namespace GUI {
class ListDynCtrlC;
}

namespace VLR {

/// All jobs for measuring: opens one, makes a new one, closes the one in use.
class JobsControllerC : public GUI::ControllerC {
public:
    JobsControllerC();

    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    GUI::ListDynCtrlC* m_pList;  ///< held by the dialog
};

}  // namespace VLR
