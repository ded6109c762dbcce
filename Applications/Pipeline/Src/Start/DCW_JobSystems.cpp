#include "DCW_JobSystems.h"

#include "ABL_JobHelper.h"
#include "ABL_SystemState.h"
#include "CVT_CoordinateSystem.h"
#include "DCW_Message.h"
#include "ODM_DbTransformationSet.h"
#include "TLY_AskJob.h"

namespace DCW {

SystemsT CompareSystems(const JobSystemT& measurement, const JobSystemT& control, bool isReceiverConnected)
{
    constexpr int wgs84 = 8;
    const auto isUsable = [](const JobSystemT& system) { return system.m_iKind != 0 && system.m_iKind != wgs84; };
    if (isReceiverConnected && (!isUsable(measurement) || !isUsable(control))) {
        return SystemsT::UnusableForGnss;
    }
    const bool hasNone = measurement.m_iKind == 0 && control.m_iKind == 0;
    return hasNone || measurement.m_strName.CompareNoCase(control.m_strName) == 0 ? SystemsT::Fit : SystemsT::Differ;
}

bool CheckCoordSystems()
{
    JobSystemT measurement;
    if (const CVT::CoordinateSystemC* active = CVT::GetActiveSystem()) {
        measurement = {active->GetKind(), active->GetName()};
    }
    const JobSystemT control = TLY::AskJob([] {
        ABL::JobHelperC job;
        job.Open(ABL::JobHelperC::JUT_DataJob);
        ODM::DbTransformationSetC system;
        return job.GetJobTrfSet(system) ? JobSystemT{system.GetKind(), system.GetName()} : JobSystemT();
    });
    const bool isReceiverConnected = ABL_SystemState()->IsSensorPresent(ABL::SystemStateC::SK_Gnss);
    switch (CompareSystems(measurement, control, isReceiverConnected)) {
        case SystemsT::UnusableForGnss:
            Tell(8525, M_NoSystemForGnss);
            return false;
        case SystemsT::Differ:
            Tell(8524, M_OtherSystem);
            return false;
        default:
            return true;
    }
}

}  // namespace DCW
