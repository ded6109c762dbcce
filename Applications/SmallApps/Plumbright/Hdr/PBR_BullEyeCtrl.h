#pragma once

#include "GUI_DeclarativeCtrl.h"
#include "OBS_Observer.h"

namespace PBR {

/// The deviation as a target seen from below. Drawn by BullEyeCtrl.js.
class BullEyeCtrl : public GUI::DeclarativeCtrlC {
public:
    enum PropertyT {
        PR_Run = 1,
        PR_OffsetX = 2,  ///< metres; each offset is followed by its text
        PR_OffsetXText = 3,
        PR_OffsetY = 4,
        PR_OffsetYText = 5,
        PR_OffsetZ = 6,
        PR_OffsetZText = 7,
        PR_SafeZone = 8,  ///< radius; negative when no tolerance is checked
        PR_ScaleText = 9,
        PR_RingRadius = 10,  ///< metres, by the drawing
    };

    explicit BullEyeCtrl(int applicationId);

    void SetSafeZone(double radius) { SetProperty(PR_SafeZone, radius); }
    void SetOffsets(double x, double y, double z);
    void ClearOffsets();

private:
    void OnUnitsChanged();
    void RefreshScale();

    OBS::ObserverC m_settingsObserver{[this](int, int) { OnUnitsChanged(); }};
    OBS::ObserverC m_drawingObserver{[this](int, int) { RefreshScale(); }};
};

}  // namespace PBR
