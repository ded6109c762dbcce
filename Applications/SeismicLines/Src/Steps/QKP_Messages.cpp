/*
 * Shows what several steps share: an error message for unreadable zones, and a progress dialog
 * that also accompanies the reading of track points.
 */
#include "QKP_Messages.h"

#include "GUI_Message.h"

namespace QKP {

void ShowZonesUnreadable()
{
    constexpr unsigned unreadable = 8002;
    GUI::Tell(unreadable, Text(M_QKP_ZONES_UNREADABLE), GUI::MessageDialogC::MT_Error);
}

TrackPointsT ReadTrackPoints(ODM::DbDatabaseC* job)
{
    ProgressC progress(M_QKP_READING_TRACKS);
    // The total isn't known beforehand, so the callback only keeps the dialog refreshed at -1 and
    // offers no cancelling.
    return ReadTrackPoints(job, [&progress] { progress.Refresh(); });
}

ProgressC::ProgressC(TextT text, unsigned points) : m_uPoints(points), m_iPercent(points > 0 ? 0 : -1)
{
    m_dialog.SetText(Text(text));
    m_dialog.ShowCancelKey(points > 0);
    m_dialog.Show();
    Refresh();
}

bool ProgressC::Show(unsigned points)
{
    constexpr int step = 5;  // each one goes to the page
    const int percent = static_cast<int>(100.0 * points / std::max(m_uPoints, 1U));
    // With 200 points the dialog is updated every 10, and cancelling is noticed only then.
    if (percent >= m_iPercent + step || percent < m_iPercent) {  // or it began anew
        m_iPercent = percent;
        m_dialog.SetProgress(percent);
        m_bCancelled = m_dialog.IsCancelled();
    }
    return !m_bCancelled;
}

}  // namespace QKP
