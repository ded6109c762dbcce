#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbJob.h"

namespace ODM {

/// Which job: all that can be known without opening it.
class VELLOR_EXPORT DbDatabaseInfoC {
public:
    DbDatabaseInfoC(const StringC& jobName = StringC(), int subKind = DbJobC::SK_Survey);

    const StringC& GetJobName() const { return m_strJobName; }
    /// The job's folder below the jobs folder.
    const StringC& GetSubFolder() const { return m_strJobName; }
    int GetSubKind() const { return m_iSubKind; }
    /// 0 for a job with points, lines and areas; 1, 2, 3 for road, rail and tunnel designs.
    int GetKind() const { return m_iSubKind == DbJobC::SK_Survey ? 0 : m_iSubKind; }

private:
    StringC m_strJobName;
    int m_iSubKind;
};

}  // namespace ODM
