#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace RSC {

class VELLOR_EXPORT VoicePromptManagerC {
public:
    enum PromptT { VP_PointStored = 6 };

    static VoicePromptManagerC* getInstance();

    /// The user's setting, off at first; applications then play a sound instead.
    bool IsEnabled() const { return m_bEnabled; }
    void Enable(bool on) { m_bEnabled = on; }
    bool playSound(PromptT prompt);

private:
    bool m_bEnabled = false;
};

/// "POINT_STORED", "MEAS_DIST_END", "AUTO_LOGGED_POINTS".
VELLOR_EXPORT void PlaySystemSound(const StringC& name);

}  // namespace RSC
