#pragma once

#include "VLR_Server.h"

namespace VLR {

/// Answers the requests that no file answers; runs on the GUI thread. The paths are described in Host/Program/Api.md.
AnswerT Answer(const RequestT& request);

}  // namespace VLR
