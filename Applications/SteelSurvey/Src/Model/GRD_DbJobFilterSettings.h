#pragma once

#include "ABL_BorrowedPointFilter.h"
#include "API_String.h"

namespace ODM {
class DbDatabaseC;
}

namespace GRD {

/// Narrows the lists of a job to the points of one code, and brings back what the job had before.
class DbJobFilterSettings {
public:
    bool IsHeld() const { return m_before.IsBorrowed(); }
    /// False when a state is held already or cannot be kept.
    bool Backup(ABL::AppSystemInfoC::JobModeT mode);
    /// False, and the state is still held, when the job cannot be opened or written.
    bool Restore();
    /// Points of this code, and those without one. False, and no change, for a code that the job lacks.
    static bool ShowOnly(ODM::DbDatabaseC* job, const StringC& code);

private:
    ABL::BorrowedPointFilterC m_before;
};

}  // namespace GRD
