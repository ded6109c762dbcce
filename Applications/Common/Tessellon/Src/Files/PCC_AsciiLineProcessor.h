#pragma once

#include "PCC_Point.h"

#include <memory>

namespace PCC {

/// Reads a point from one line of a point file.
class AsciiLineProcessor {
public:
    /// Null for a reference source that is no point file.
    static std::unique_ptr<AsciiLineProcessor> Create(int fileType);
    virtual ~AsciiLineProcessor() = default;

    /// False, and the coordinates stay, when the line holds no point. "nan" and "inf" are numbers here.
    virtual bool ParseLine(const char* line) = 0;

    // Of the last line that held a point.
    double m_X = NOT_SET;
    double m_Y = NOT_SET;
    double m_Z = NOT_SET;
};

/// X Y Z, separated by white space.
class PtsAsciiLineProcessor : public AsciiLineProcessor {
public:
    bool ParseLine(const char* line) override;
};

/// Name, X, Y, Z, separated by blanks and at most one comma or semicolon. Between semicolons or tabs the name may have
/// blanks, and a number a decimal comma.
class PtsXYAsciiLineProcessor : public AsciiLineProcessor {
public:
    bool ParseLine(const char* line) override;
};

/// Name, Y, X, Z.
class PtsYXAsciiLineProcessor : public PtsXYAsciiLineProcessor {
public:
    bool ParseLine(const char* line) override;
};

}  // namespace PCC
