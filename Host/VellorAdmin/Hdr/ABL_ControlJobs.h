#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_Export.h"

#include <map>
#include <string>
#include <utility>

namespace ABL {

/// Name and device; an empty name for none.
using JobKeyT = std::pair<std::string, int>;

VELLOR_EXPORT JobKeyT GetJobInUse(AppSystemInfoC::JobModeT mode);
VELLOR_EXPORT bool UseControlJob(const JobKeyT& job);

/// The control job that each job had last. Points are called 1, 2, 3 in all of them: with the control job of
/// another one, a station would come out there, and nothing tells.
class VELLOR_EXPORT ControlJobsC {
public:
    ControlJobsC();

    /// Each later choice is kept when it is made.
    void KeepNew();
    void Keep();
    /// One that is new here takes the present control job, unless that only serves itself.
    JobKeyT FindFor(const JobKeyT& job) const;
    /// For the job just opened.
    void TakeUp() const;

private:
    static constexpr int ARCHIVE = 1404;
    std::map<JobKeyT, JobKeyT> m_jobs;
};

}  // namespace ABL
