#pragma once

#include "GUI_ComboLineCtrl.h"

namespace GUIEx {

/// A time span such as 0:05:00; its unit is the second.
class TimeSpanComboLineCtrl : public GUI::ComboLineCtrlC {
public:
    TimeSpanComboLineCtrl();

    void SetRange(unsigned minSeconds, unsigned maxSeconds);
    void SetSeconds(unsigned seconds);  ///< brought into the range
    unsigned GetSeconds() const;

private:
    unsigned m_uMin = 0;
    unsigned m_uMax = 0;
};

}  // namespace GUIEx
