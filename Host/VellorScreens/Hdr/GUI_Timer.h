#pragma once

#include "API_Export.h"
#include "OBS_Subject.h"

namespace GUI {

/// Ticks come from the event loop, also under an open message; never inside Start, and once for several missed ones.
class VELLOR_EXPORT TimerC {
public:
    TimerC() = default;
    TimerC(const TimerC&) = delete;
    TimerC& operator=(const TimerC&) = delete;
    ~TimerC();

    /// Period -1: the same again and again, 0: once. Running, it starts anew.
    void Start(unsigned firstMs, int periodMs = -1);
    void Stop();
    OBS::SubjectC* GetSubject() { return &m_subject; }  ///< (0, 0) for each tick

private:
    int m_iTimer = 0;
    OBS::SubjectC m_subject;
};

}  // namespace GUI
