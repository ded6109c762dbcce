#pragma once

#include "API_String.h"
#include "VLR_Server.h"

namespace VLR {

/// Answers the requests that no file answers; runs on the GUI thread. The paths are described in Host/Program/Api.md.
void Answer(const RequestT& request, const GiveAnswerT& give);

/// For CPI::SensorC: the page shows the file. False when it is none of those that the page may see.
bool ShowFile(const StringC& path);

}  // namespace VLR
