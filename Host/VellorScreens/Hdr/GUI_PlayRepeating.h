#pragma once

#include "API_Export.h"

#include <string>

namespace GUI {

/// Plays a sound again and again; takes the place of the one before, and -1 stops it.
VELLOR_EXPORT void PlayRepeating(const char* name, int intervalMs);

struct RepeatedSoundT {
    std::string m_strName;
    int m_iIntervalMs = -1;
};
VELLOR_EXPORT RepeatedSoundT GetRepeatedSound();  ///< the last one, also when it was stopped

}  // namespace GUI
