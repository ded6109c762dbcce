/*
 * Names the measuring job as its device number, a colon and its name, as in "2:Bridge"; without a
 * name, the text is empty.
 */
#include "FWT_JobInUse.h"

#include "ABL_AppSystemInfo.h"

namespace FWT {

StringC GetJobInUse()
{
    using JobsT = ABL::AppSystemInfoC;
    const StringC name = JobsT::Instance()->GetJobName(JobsT::JM_MeasJob);
    return name.IsEmpty() ? name
                          : StringC(std::to_string(JobsT::Instance()->GetJobDevice(JobsT::JM_MeasJob))) + ":" + name;
}

}  // namespace FWT
