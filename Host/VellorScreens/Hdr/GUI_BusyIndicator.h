#pragma once

#include "API_Export.h"

namespace GUI {

/// While one lives, the user's input is refused; they nest. An open message is answered all the same.
class VELLOR_EXPORT BusyIndicatorC {
public:
    explicit BusyIndicatorC(int = 1);
    BusyIndicatorC(const BusyIndicatorC&) = delete;
    BusyIndicatorC& operator=(const BusyIndicatorC&) = delete;
    ~BusyIndicatorC();

    void Hide();
    void Show();

    static bool IsBusy();

private:
    bool m_bShown = false;
};

}  // namespace GUI
