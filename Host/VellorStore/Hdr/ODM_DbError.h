#pragma once

#include "API_Export.h"

#include <stdexcept>
#include <string>

namespace ODM {

/// Thrown by any call on a job that the database refuses. What is missing is no error.
class VELLOR_EXPORT DbErrorC : public std::runtime_error {
public:
    enum CodeT {
        DE_General = 10002,
        DE_FileGone = 10003,  ///< deleted or moved away while the job is open
        DE_PointIdExists = 40004,
    };

    DbErrorC(int code, const std::string& text);

    int GetCode() const { return m_iCode; }

    using ReporterT = void (*)(const DbErrorC& error, int kind, int number);
    /// Tells the user; called by DbTransactionC::HandleError.
    static void SetReporter(ReporterT reporter);
    static ReporterT GetReporter();

private:
    int m_iCode;
};

}  // namespace ODM
