#include "CVT_Error.h"

namespace CVT {

ErrorC::ErrorC(int code, const std::string& text) : std::runtime_error(text), m_iCode(code) {}

ErrorC::~ErrorC() = default;

int ErrorC::GetMessageNumber(int code)
{
    switch (code) {
        case NoSystem:
        case IncompleteSystem:
        case DatumFailed:
        case UnsupportedProjection:
        case ProjectionFailed:
        case LocalFailed:
        case GeoidUnusable:
        case CorrectionUnusable:
            return 1694;
        case OutsideProjection:
            return 5511;
        case DatumParameters:
            return 5512;
        case GeoidFileMissing:
            return 6202;
        case OutsideCorrection:
            return 5513;
        default:
            return 5508;
    }
}

}  // namespace CVT
