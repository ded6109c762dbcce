/*
 * Decides whether the measurement job and the control job can be used together by comparing their
 * coordinate systems. CheckCoordSystems gathers the answer within a job query and afterwards tells
 * the user what is wrong.
 */
#include "DCW_JobSystems.h"

#include "ABL_CoordinateSystem.h"
#include "ABL_JobHelper.h"
#include "ABL_SystemState.h"
#include "DCW_Message.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbTransformationSet.h"
#include "TLY_AskJob.h"

namespace DCW {

SystemsT CompareSystems(const ODM::DbDatabaseC& measurement, const ODM::DbDatabaseC& control, bool isReceiverConnected)
{
    // A missing system, kind 0 and WGS84 all count as having no grid.
    const auto hasGrid = [](const ODM::DbDatabaseC& job) {
        constexpr int wgs84 = 8;
        const auto system = job.GetJob()->GetCoordinateSystem();
        return !system.IsNull() && system->GetKind() != 0 && system->GetKind() != wgs84;
    };
    // Comes first: with a receiver connected, two jobs that both lack a grid are unusable even if
    // their systems are alike.
    if (isReceiverConnected && (!hasGrid(measurement) || !hasGrid(control))) {
        return SystemsT::UnusableForGnss;
    }
    return ABL::IsSameGrid(measurement, control) ? SystemsT::Fit : SystemsT::Differ;
}

bool CheckCoordSystems()
{
    const SystemsT systems = TLY::AskJob([] {
        ABL::JobHelperC control;
        const ODM::DbDatabaseC* measurement = ABL::GetMeasurementJob();
        // With either job missing there is nothing to compare, and the check passes. The
        // comparison stays in here because the control database comes from the local helper.
        return measurement == nullptr || control.Open(ABL::JobHelperC::JUT_DataJob) == nullptr
                   ? SystemsT::Fit
                   : CompareSystems(*measurement, *control.GetDatabase(),
                                    ABL_SystemState()->IsSensorPresent(ABL::SystemStateC::SK_Gnss));
    });
    switch (systems) {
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
