#pragma once

#include "ABL_AppSystemInfo.h"
#include "CPI_Sensor.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"
#include "SIM_World.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

namespace TST {

/// Tests on memory devices of their own, with a new job as the measurement job and a site as after a start. For all
/// that stands above VellorFrame. The total station has no setup: m_world.SetUpStation("S1") gives it one.
class JobTestC : public testing::Test {
protected:
    JobTestC()
    {
        m_world.Reset();
        CPI::Sensor()->SetRoot(StringC(m_folder.GetPath().string()));
        MakeJob("Site");
        Activate("Site", ABL::AppSystemInfoC::JM_MeasJob);
        ABL::AppSystemInfoC::Instance()->ActivateJob({}, ABL::AppSystemInfoC::JM_DataJob);  // that of the test before
    }

    static StringC GetJobsFolder()
    {
        StringC folder;
        CPI::Sensor()->GetPath(ABL::AppSystemInfoC::eInternalMemory, CPI::SensorC::ftAddJobs, folder);
        return folder;
    }

    static void MakeJob(const StringC& name) { ODM::DbDatabaseC::Create(GetJobsFolder(), ODM::DbDatabaseInfoC(name)); }

    static bool Activate(const StringC& name, ABL::AppSystemInfoC::JobModeT mode)
    {
        const ODM::DbDatabaseInfoC info(name);
        return ABL::AppSystemInfoC::Instance()->ActivateJob(&info, ABL::AppSystemInfoC::eInternalMemory, mode);
    }

    static ODM::DbDatabaseC* GetJob(ABL::AppSystemInfoC::JobModeT mode = ABL::AppSystemInfoC::JM_MeasJob)
    {
        return ABL::AppSystemInfoC::Instance()->GetJobDatabase(mode);
    }

    static ODM::DbTechnicalPointRefC StorePoint(const StringC& id, ODM::DbDatabaseC* job = GetJob(),
                                                int coordinateClass = SDI::PositionC::CC_Measured)
    {
        SDI::PositionC position;
        position.SetCoordinateClass(coordinateClass);
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
        position.SetCoordinates(SDI::CoordinatePointC(5200000.0, 600000.0, 412.0));
        return ODM::DbTechnicalPointC::Create(job, ODM::DbAbstractPointC::Create(job, id), position);
    }

    static int CountPoints() { return ODM::DbTechnicalPointExtentC(GetJob()).Count(); }

    SIM::WorldC& m_world = SIM::WorldC::Get();
    TempFolderC m_folder;
};

}  // namespace TST
