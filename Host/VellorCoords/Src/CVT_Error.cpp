/*
 * Carries a failed conversion as a code for the program and a text for what(), and maps the code
 * to the number of a host message.
 */
#include "CVT_Error.h"

#include "API_HostTexts.h"

namespace CVT {

ErrorC::ErrorC(int code, const std::string& text) : std::runtime_error(text), m_iCode(code) {}

ErrorC::~ErrorC() = default;

int ErrorC::GetMessageNumber(int code)
{
    switch (code) {
        // Causes that lie in the coordinate system itself share one message, whichever part of it
        // failed.
        case NoSystem:
        case IncompleteSystem:
        case DatumFailed:
        case UnsupportedProjection:
        case ProjectionFailed:
        case LocalFailed:
        case GeoidUnusable:
        case CorrectionUnusable:
            return HT_CheckCoordinateSystem;
        case OutsideProjection:
            return HT_OutsideProjection;
        case DatumParameters:
            return HT_NoTransformation;
        case GeoidFileMissing:
            return HT_NoGeoidFile;
        case OutsideCorrection:
            return HT_OutsideCorrectionModel;
        default:
            return HT_NotConverted;
    }
}

}  // namespace CVT
