/*
 * Gives each test a reset simulated world, a sensor whose root is a temporary folder, and a fresh
 * active measurement job, in that order, because the job's folder is asked from the sensor.
 */
#pragma once

#include "ABL_AppSystemInfo.h"
#include "CPI_Sensor.h"
#include "ODM_DbDatabase.h"
#include "SIM_World.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

/// Tests on memory devices of their own, with a new measurement job.
class JobTestC : public testing::Test {
protected:
    JobTestC()
    {
        SIM::WorldC::Get().Reset();
        CPI::Sensor()->SetRoot(StringC(m_folder.GetPath().string()));
        ActivateNewJob("Tunnel7");
    }

    static void ActivateNewJob(const StringC& name)
    {
        StringC folder;
        CPI::Sensor()->GetPath(ABL::AppSystemInfoC::eInternalMemory, CPI::SensorC::ftAddJobs, folder);
        const ODM::DbDatabaseInfoC info(name);
        ODM::DbDatabaseC::Create(folder, info);
        // The database must have been created under the same info before it is activated; GetJob
        // then returns the active measurement job.
        ABL::AppSystemInfoC::Instance()->ActivateJob(&info, ABL::AppSystemInfoC::eInternalMemory,
                                                     ABL::AppSystemInfoC::JM_MeasJob);
    }

    static ODM::DbDatabaseC* GetJob()
    {
        return ABL::AppSystemInfoC::Instance()->GetJobDatabase(ABL::AppSystemInfoC::JM_MeasJob);
    }

    TST::TempFolderC m_folder;
};
