#pragma once

#include "GUI_ProgressDialog.h"
#include "QKP_Texts.h"

namespace QKP {

void ShowZonesUnreadable();

/// On the screen as long as it lives.
class ProgressC {
public:
    /// @param points how many there are to do; 0: nobody knows, and nobody can cancel
    explicit ProgressC(TextT text, unsigned points = 0);

    /// False when the user has cancelled.
    bool Show(unsigned points);
    bool IsCancelled() const { return m_bCancelled; }

private:
    GUI::ProgressDialogC m_dialog;
    unsigned m_uPoints;
    int m_iPercent = 0;
    bool m_bCancelled = false;
};

}  // namespace QKP
