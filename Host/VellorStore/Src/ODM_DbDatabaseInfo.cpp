/*
 * Holds the name and sub kind of a job.
 */
#include "ODM_DbDatabaseInfo.h"

namespace ODM {

DbDatabaseInfoC::DbDatabaseInfoC(const StringC& jobName, int subKind) : m_strJobName(jobName), m_iSubKind(subKind) {}

}  // namespace ODM
