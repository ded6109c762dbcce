/*
 * Returns short lines straight from the reader; of a long one it keeps the start and reads on past
 * the rest.
 */
#include "PCC_LineStart.h"

#include <cstring>

namespace PCC {

const char* ReadLineStart(IO::StreamReaderC& reader, unsigned bufferSize, std::string& longLine)
{
    const auto isWhole = [bufferSize](const char* line) { return std::strlen(line) + 1 < bufferSize; };
    const char* const line = reader.ReadLine();
    if (line == nullptr || isWhole(line)) {
        return line;
    }
    // Copied before the next ReadLine can overwrite the buffer.
    longLine = line;
    for (const char* rest = line; rest != nullptr && !isWhole(rest); rest = reader.ReadLine()) {
    }
    return longLine.c_str();
}

}  // namespace PCC
