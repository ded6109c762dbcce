#pragma once

#include "GUI_Controller.h"

namespace GUI {
class ComboLineCtrlC;
}

namespace QKP {

class QuakepinModelC;

/// Proposes the track of the nearest point.
class NearestTrackControllerC : public GUI::ControllerC {
public:
    /// @param present what stands in the settings now; the new number is as long
    NearestTrackControllerC(const QuakepinModelC* model, const StringC& present);

    StringC GetTrack() const;

    void OnF1Pressed() override;

private:
    GUI::ComboLineCtrlC* m_pTrack;  ///< held by the dialog
};

}  // namespace QKP
