#pragma once

#include "API_Export.h"

#include <functional>

namespace API {

/// Writes one log line and returns; never throws, never ends the program.
VELLOR_EXPORT void ReportAssertion(const char* expression, const char* source, int line) noexcept;

using AssertionReporterT = std::function<void(const char* expression, const char* source, int line)>;

/// Takes the place of the log line and gives back the reporter before; an empty one brings the log line back.
VELLOR_EXPORT AssertionReporterT SetAssertionReporter(AssertionReporterT reporter);

}  // namespace API

/// Gives the condition back, so that the failure path is plain to see: if (!VERIFY(p != nullptr)) { return; }
#define VERIFY(condition) ((condition) ? true : (::API::ReportAssertion(#condition, __FILE_NAME__, __LINE__), false))
