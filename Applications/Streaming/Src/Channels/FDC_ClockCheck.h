#pragma once

#include "GUI_Timer.h"
#include "OBS_Observer.h"

#include <functional>
#include <optional>

namespace FDC {

/// Reads the instrument's clock twice and sees that it runs as fast as ours.
class ClockCheckC {
public:
    /// The two readings; none when the clocks never agreed.
    using ResultT = std::optional<std::pair<unsigned, unsigned>>;
    using DoneT = std::function<void(ResultT)>;

    ClockCheckC();

    /// False, and nothing follows, when the instrument tells no time. Ends a check that still runs.
    bool Start(DoneT done);

private:
    struct PairT {
        unsigned m_uInstrument;
        unsigned m_uController;
    };
    static std::optional<PairT> Read();
    void OnSyncTick();
    void Finish(ResultT result);

    PairT m_first{};
    int m_iTicks = 0;
    DoneT m_done;
    GUI::TimerC m_timer;
    OBS::ObserverC m_observer;
};

}  // namespace FDC
