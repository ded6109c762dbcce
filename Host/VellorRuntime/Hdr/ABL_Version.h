#pragma once

#include "API_Export.h"
#include "SDI_Version.h"

namespace ABL {

using VersionC = SDI::VersionC;

/// All applications and components have the suite's version; false only for ids below 1.
VELLOR_EXPORT bool GetInstalledVersion(int applicationId, VersionC& version);

}  // namespace ABL
