#pragma once

#include "API_String.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTechnicalPointSortCriterion.h"

#include <filesystem>
#include <memory>

namespace ODM {
class DbDatabaseC;
}

namespace EXP {

/// How an export ended; also the numbers of the messages.
enum ResultT {
    RC_Ok = 8001,
    RC_NotWritten = 8003,  ///< a file could not be made or written whole
    RC_NoJob = 8005,
    RC_JobError = 8006,
    RC_NoSpace = 8007,
    RC_Cancelled = 8009,
};

/// Kinds of objects, as bits of the stored settings.
enum ExportFlagT : unsigned { E_EXP_Points = 1, E_EXP_Lines = 2, E_EXP_Areas = 4 };

/// What one run exports, and where to.
struct BaseConfigC {
    ODM::DbDatabaseC* m_pJob = nullptr;
    unsigned m_uExportFlags = E_EXP_Points | E_EXP_Lines | E_EXP_Areas;
    /// All points without these.
    std::shared_ptr<ODM::DbTechnicalPointFilterListC> m_pFilter = nullptr;
    std::shared_ptr<ODM::DbTechnicalPointSortCriterionC> m_pOrder = nullptr;
    std::filesystem::path m_outputPath = {};
    StringC m_strOutputName = {};
    /// Into a folder beside the export that is named after it: Site.shp has Site_shp.
    bool m_bCopyImages = false;
    bool m_bCopyScans = false;

    bool IsItemOn(ExportFlagT flag) const { return (m_uExportFlags & flag) != 0; }
};

}  // namespace EXP
