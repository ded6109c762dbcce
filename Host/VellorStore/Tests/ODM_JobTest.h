/*
 * Gives each test a temporary folder with a newly created job in it, and helpers to make
 * positions, store points, count them and read the job back from its file. Store creates the point
 * only if its id isn't found, so storing twice adds to the same point.
 */
#pragma once

#include "ODM_DbDatabase.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

/// Tests on a new, real job in a folder of its own.
class JobTestC : public testing::Test {
protected:
    StringC GetFolder() const { return StringC(m_folder.GetPath().string()); }

    static SDI::PositionC MakePosition(double north, double east, double height = 100.0,
                                       int coordinateClass = SDI::PositionC::CC_Measured)
    {
        SDI::PositionC position;
        position.SetCoordinateClass(coordinateClass);
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
        position.SetCoordinates(SDI::CoordinatePointC(north, east, height));
        return position;
    }

    /// Under a point id that may exist already.
    ODM::DbTechnicalPointRefC Store(const StringC& pointId, const SDI::PositionC& position,
                                    ODM::DbDatabaseC* job = nullptr) const
    {
        job = job != nullptr ? job : m_pJob.get();
        auto point = ODM::DbAbstractPointC::Find(job, pointId);
        if (point.IsNull()) {
            point = ODM::DbAbstractPointC::Create(job, pointId);
        }
        return ODM::DbTechnicalPointC::Create(job, point, position);
    }

    /// Closes the job and opens it from its file.
    void Reopen()
    {
        // Fetched first, since there is no job left to ask after the reset. The reset in turn must
        // come before Open, to let go of the old job first.
        const ODM::DbDatabaseInfoC info = m_pJob->GetInfo();
        m_pJob.reset();
        m_pJob = ODM::DbDatabaseC::Open(GetFolder(), info);
    }

    int CountPoints() const { return ODM::DbTechnicalPointExtentC(m_pJob.get()).Count(); }

    // Must stay above m_pJob, whose initialiser uses the folder. Destruction runs the other way
    // round, so the job pointer goes before the folder.
    TST::TempFolderC m_folder;
    std::shared_ptr<ODM::DbDatabaseC> m_pJob =
        ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Tunnel west"));
};
