/*
 * Declares the controller of the event menu: hooks for start-up, keys and closing events work
 * through one list dialog, from which the selected event is read.
 */
#pragma once

#include "ATH_BaseController.h"

namespace GUI {
class BitmapTextSelectDialogC;
}

namespace ATH {

/// Chooses the event.
class MainMenuControllerC : public BaseCONFControllerC {
public:
    enum ControllerIdT { CID_HzJumpCtrl = 2, CID_PoleCtrl = 3, CID_ThrowCtrl = 4, CID_LogViewer = 6 };

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF5Pressed() override;

private:
    void SetKeys();
    int GetSelectedEvent() const;

    // Null until the dialog is created, so nothing may follow it earlier.
    GUI::BitmapTextSelectDialogC* m_pEvents = nullptr;  ///< held by the controller
};

}  // namespace ATH
