#pragma once

#include "FWT_CloudUploader.h"
#include "GUI_Timer.h"
#include "OBS_Observer.h"

#include <deque>
#include <functional>

namespace FWT {

class PositionSet;

/// The results of each cycle go to the service, while nobody is there.
class CycleUpload {
public:
    /// @param isStationFree sending holds up measuring and screen
    explicit CycleUpload(std::function<bool()> isStationFree = {});

    void InitCloudUploader();  ///< with the present settings
    CloudUploader& GetUploader() { return m_uploader; }

    void SendCycle(const std::shared_ptr<PositionSet>& set);
    /// The memory is full, and a restart would lose what waits for room.
    bool HasUnwrittenCycles() const { return !m_cycles.empty(); }
    /// What could not be sent before. Not for long, and after a failure not soon again: measuring waits meanwhile. Also
    /// comes by itself, since a run may have ended before the service was back.
    /// @param nextRound date-time; what isn't sent by then waits for the end of that round. 0 without pauses
    void RunUploadSilent(double nextRound = 0.0);

private:
    struct CycleT {
        StringC m_strFileName;
        std::string m_strText;
        CloudService::JobT m_job;
    };
    bool Send(const CycleT& cycle);
    bool IsAttemptDue() const;
    void SendByItself();
    bool SendWaiting(long mostSeconds);

    CloudUploader m_uploader;
    std::deque<CycleT> m_cycles;      ///< neither sent nor in a file
    double m_dNextAttempt = 0.0;      ///< date-time
    double m_dNextWithRefused = 0.0;  ///< date-time
    bool m_bRefusing = false;         ///< the service, the last round that it was given
    std::function<bool()> m_isStationFree;
    GUI::TimerC m_timer;
    OBS::ObserverC m_timerObserver;
};

/// Closes by itself.
void ShowUploadError(Internet::Errors error);

}  // namespace FWT
