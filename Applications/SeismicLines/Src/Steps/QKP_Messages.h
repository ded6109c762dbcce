#pragma once

#include "GUI_ProgressDialog.h"
#include "QKP_Texts.h"
#include "QKP_Tracks.h"

namespace QKP {

void ShowZonesUnreadable();

/// All points to stake, with a progress on the screen. Throws what the job throws.
TrackPointsT ReadTrackPoints(ODM::DbDatabaseC* job);

/// On the screen as long as it lives.
class ProgressC {
public:
    /// @param points how many there are to do; 0: nobody knows, and nobody can cancel
    explicit ProgressC(TextT text, unsigned points = 0);

    /// Answers whoever asks for the screen.
    void Refresh() { m_dialog.SetProgress(m_iPercent); }
    /// False when the user has cancelled.
    bool Show(unsigned points);
    bool IsCancelled() const { return m_bCancelled; }

private:
    GUI::ProgressDialogC m_dialog;
    unsigned m_uPoints;
    int m_iPercent;  ///< -1: nobody knows
    bool m_bCancelled = false;
};

}  // namespace QKP
