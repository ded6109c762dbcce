#pragma once

#include "API_Export.h"
#include "API_FormatArgument.h"

#include <functional>
#include <initializer_list>
#include <string>

namespace API {

VELLOR_EXPORT void LogArguments(const char* channel, int level, const char* format,
                                std::initializer_list<FormatArgumentC> arguments);

/// One line, formatted as StringC::Format does. Levels 1 to 6: 3 trace, 4 steps and failures, 6 errors. No channel
/// means the host's own.
template <class... ArgumentsT>
void Log(const char* channel, int level, const char* format, const ArgumentsT&... arguments)
{
    LogArguments(channel, level, format, {FormatArgumentC(arguments)...});
}

using LogSinkT = std::function<void(const char* channel, int level, const std::string& line)>;

/// Takes the place of the log file and gives back the sink before; an empty one brings the file back.
VELLOR_EXPORT LogSinkT SetLogSink(LogSinkT sink);

}  // namespace API
