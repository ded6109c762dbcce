#pragma once

#include "API_Export.h"

#include <stdexcept>
#include <string>

namespace CVT {

/// Thrown by a conversion that fails; the position is then as it was.
class VELLOR_EXPORT ErrorC : public std::runtime_error {
public:
    enum CodeT {
        NoSystem = 10,
        IncompleteSystem = 11,  ///< without ellipsoid or projection
        OutsideProjection = 12,
        DatumFailed = 20,
        DatumParameters = 21,
        UnsupportedProjection = 30,
        ProjectionFailed = 40,
        LocalFailed = 50,
        GeoidUnusable = 60,
        GeoidFileMissing = 61,
        CorrectionUnusable = 70,
        OutsideCorrection = 71,
    };

    ErrorC(int code, const std::string& text);
    ~ErrorC() override;

    int GetCode() const { return m_iCode; }

    /// Number of the host message that tells the user about an error of this code.
    static int GetMessageNumber(int code);

private:
    int m_iCode;
};

}  // namespace CVT
