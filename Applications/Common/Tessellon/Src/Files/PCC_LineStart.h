#pragma once

#include "IO_StreamReader.h"

#include <string>

namespace PCC {

/// The next line of a file. Of one that is longer than the reader's buffer only the start: the reader would hand out
/// the rest as lines of their own. `longLine` keeps that start.
const char* ReadLineStart(IO::StreamReaderC& reader, unsigned bufferSize, std::string& longLine);

}  // namespace PCC
