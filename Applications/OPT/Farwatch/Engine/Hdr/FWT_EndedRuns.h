#pragma once

#include "API_String.h"
#include "GUI_Timer.h"
#include "OBS_Observer.h"

#include <memory>
#include <vector>

namespace FWT {

class UnstoredPoints;

/// Runs that ended while points of theirs waited for room on the card. These are stored as soon as their job is in use
/// and has some, whatever application runs by then.
class EndedRuns {
public:
    struct RunT {
        std::shared_ptr<UnstoredPoints> m_points;
        unsigned m_uEntry;  ///< of the run; 0 when the card was out from its beginning
        unsigned m_uSet;    ///< entry of its set
        int m_iRound;       ///< the last one
        int m_iUncounted;   ///< rounds that the set does not count yet
        StringC m_strJob;
    };

    static EndedRuns& Get();
    bool IsEmpty() const { return m_runs.empty(); }
    void Add(RunT run);

private:
    EndedRuns();
    void StoreAll();
    static bool Store(RunT& run);

    std::vector<RunT> m_runs;
    GUI::TimerC m_timer;
    OBS::ObserverC m_observer;
};

}  // namespace FWT
