#pragma once

#include "ABL_AppSystemInfo.h"
#include "CPI_Borrowed.h"

namespace ABL {

/// What decides which points the lists of a job show, its filter and the codes that are enabled, while an application
/// narrows it.
class VELLOR_EXPORT BorrowedPointFilterC : public CPI::BorrowedC {
public:
    BorrowedPointFilterC();

    /// False, and nothing borrowed, when there is no such job or it cannot be read.
    bool Borrow(AppSystemInfoC::JobModeT mode);
};

}  // namespace ABL
