#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <string>

namespace GUI {

/// Plays a sound again and again; takes the place of the one before, and -1 stops it.
VELLOR_EXPORT void PlayRepeating(const char* name, int intervalMs);

struct RepeatedSoundT {
    std::string m_strName;
    int m_iIntervalMs = -1;
};
VELLOR_EXPORT RepeatedSoundT GetRepeatedSound();  ///< the last one, also when it was stopped

/// Has it played once wherever the screen is shown. For OS::SetSoundPlayer.
VELLOR_EXPORT void ShowSound(const StringC& name);

struct PlayedSoundT {
    std::string m_strName;
    int m_iNumber = 0;  ///< counts them, for the same one may come twice
};
VELLOR_EXPORT PlayedSoundT GetPlayedSound();

}  // namespace GUI
