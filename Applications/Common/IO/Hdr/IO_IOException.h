#pragma once

#include "API_String.h"

#include <exception>

namespace IO {

/// Failure of the file layer. Its own `what` says nothing; callers show the two texts.
class IOException : public std::exception {
public:
    IOException(const StringC& message, const StringC& source) : m_strMessage(message), m_strSource(source) {}

    StringC m_strMessage;  ///< fixed English text
    StringC m_strSource;   ///< the class that raised it
};

}  // namespace IO
