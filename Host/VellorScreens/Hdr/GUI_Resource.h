#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <string>

namespace GUI {

/// Address of an application's picture or document. A missing file shows nothing and stops nothing.
VELLOR_EXPORT StringC GetAppResourceUrl(int applicationId, const StringC& name);
/// The file itself, to be copied.
VELLOR_EXPORT StringC GetAppResourcePath(int applicationId, const StringC& name);

}  // namespace GUI
