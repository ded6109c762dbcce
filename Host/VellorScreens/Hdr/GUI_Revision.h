#pragma once

#include "API_Export.h"

namespace GUI {

/// Whatever changes what the user sees counts this up; the page asks again when it has changed.
VELLOR_EXPORT void CountRevision();
VELLOR_EXPORT unsigned GetRevision();  ///< from any thread
/// Returns as soon as the revision is another than the known one, or after this time. From any thread but that of the
/// GUI.
VELLOR_EXPORT void WaitForRevision(unsigned known, int milliseconds);

}  // namespace GUI
