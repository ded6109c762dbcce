#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_String.h"

#include <vector>

namespace GRD {

/// Narrows the lists of a job to the points of one code, and brings back what the job had before: also after a power
/// cut, since the state from before is kept on disk.
class DbJobFilterSettings {
public:
    DbJobFilterSettings();  ///< with the state that the last run left behind
    ~DbJobFilterSettings();
    DbJobFilterSettings(const DbJobFilterSettings&) = delete;
    DbJobFilterSettings& operator=(const DbJobFilterSettings&) = delete;

    bool IsHeld() const { return !m_strJobName.IsEmpty(); }
    /// False when a state is held already or cannot be kept.
    bool Backup(ABL::AppSystemInfoC::JobModeT mode);
    /// False, and the state is still held, when the job cannot be opened or written.
    bool Restore();
    /// Points of this code, and those without one. False, and no change, for a code that the job lacks.
    static bool ShowOnly(ODM::DbDatabaseC* job, const StringC& code);

private:
    bool Load();
    bool Save() const;
    void Forget();

    StringC m_strJobName;  ///< empty when nothing is held
    int m_iDevice = 0;
    StringC m_strPointFilter;
    std::vector<unsigned> m_enabledCodes;
};

}  // namespace GRD
