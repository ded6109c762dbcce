#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTechnicalPointSortCriterion.h"
#include "ODM_DbTransformationSet.h"

#include <functional>
#include <memory>
#include <optional>

namespace FMT {

enum ResultT {
    PRF_OK = 0,
    PRF_Failed = 1,  ///< such as a format file that is none
    PRF_Cancelled = 2,
    PRF_NoMemory = 6,  ///< the device is missing or full
};

/// Writes the points of a job into a text file, laid out by a format file: UTF-8, what stands before the line [Point]
/// is copied once, what follows is repeated for each point. Places are {Id}, {Easting}, {Northing}, {Height}, {Code},
/// {Date}, {Time} and {Unit}, that of the coordinates; {Easting:14} is padded to 14 characters, {Id:-16} on the right.
class VELLOR_EXPORT FormatExportC {
public:
    int SetPointsFilter(const std::shared_ptr<ODM::DbTechnicalPointFilterListC>& filter);
    /// Positions are converted into this system, and those that cannot be have no coordinates in the file. Without one
    /// they are written as they are stored.
    int SetCoordSys(const ODM::DbTransformationSetC& system);

    /// Told now and then how many points are done. False cancels.
    using ProgressT = std::function<bool(int points)>;
    /// A ResultT. An existing file is replaced by the whole new one or stays. No selection: the job's own order.
    int Export(ODM::DbDatabaseC* job, const StringC& outputPath, const StringC& formatPath,
               const std::shared_ptr<ODM::DbTechnicalPointSortCriterionC>& selection, const ProgressT& progress = {});
    int GetCount() const { return m_iCount; }        ///< points written by the last export
    StringC GetError() const { return m_strError; }  ///< why it failed, for the user

private:
    int Fail(int result, const StringC& error);

    std::shared_ptr<ODM::DbTechnicalPointFilterListC> m_pFilter;
    std::optional<ODM::DbTransformationSetC> m_system;
    int m_iCount = 0;
    StringC m_strError;
};

}  // namespace FMT
