#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <functional>
#include <vector>

namespace OS {

/// Bytes that can still be used, load in percent.
VELLOR_EXPORT void GetMemoryStatus(unsigned long long& available, int& load);

/// An IPv4 route with destination 0; false when the table cannot be read.
VELLOR_EXPORT bool HasDefaultRoute();

/// Where a program is installed, as the host program was set up.
VELLOR_EXPORT bool GetProgramPath(const StringC& name, StringC& path);
VELLOR_EXPORT void SetProgramPath(const StringC& name, const StringC& path);

/// Starts it and goes on; no shell in between.
VELLOR_EXPORT bool StartProgram(const StringC& path, const std::vector<StringC>& arguments);

/// Hands the name to the installed player; silent without one, never waits.
VELLOR_EXPORT void PlaySound(const StringC& name);
VELLOR_EXPORT void SetSoundPlayer(std::function<void(const StringC& name)> player);

}  // namespace OS
