/*
 * Drives one export run from start to end. Convert() sets up the conversion to the job's grid and
 * the progress, checks the free space, and then calls the hooks of the derived class in a fixed
 * order: header, points, lines and areas, footer; pictures and scans are copied last. Records are
 * grouped by point id and then by the record that gives the place, so that repeated measurements
 * reach WritePoint() as one point. Both export loops go through CheckStep(), where a cancelled run
 * or a full or missing medium ends them. The first result other than RC_Ok skips the remaining
 * steps, and database errors are caught in Convert().
 */
#include "EXP_BaseConverter.h"

#include "ABL_CoordinateSystem.h"
#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "CVT_CoordinateSystem.h"
#include "CVT_Error.h"
#include "EXP_FileCopier.h"
#include "ODM_DbApplication.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbJob.h"
#include "ODM_DbTransformationSet.h"
#include "ODM_LevelledStation.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>

namespace EXP {
namespace {

// The name is cut at its first dot and the extension taken after the last, so "Survey.2024.shp"
// gives "Survey_shp". A name without a dot keeps the underscore: "Survey" gives "Survey_".
std::filesystem::path GetCopyFolder(const BaseConfigC& config)
{
    const std::string name = config.m_strOutputName.ToUtf8();
    const auto dot = name.rfind('.');
    const std::string extension = dot == name.npos ? "" : name.substr(dot + 1);
    return config.m_outputPath / (name.substr(0, name.find('.')) + "_" + extension);
}

/// Measured on a plumb line, whose floors have one id.
bool IsPlumbed(const ODM::DbTechnicalPointRefC& record)
{
    const ODM::DbApplicationRefC line = record->GetApplication();
    return !line.IsNull() && line->GetApplType() == ODM::DbApplicationC::AT_Plumbright &&
           record->GetPurpose() == ODM::DbTechnicalPointC::PU_Series;
}

SDI::PositionC GetStoredPosition(const ODM::DbTechnicalPointRefC& place,
                                 const std::vector<ODM::DbTechnicalPointRefC>& records)
{
    // Another record may know the height: that of a bench mark is typed alone, or levelled, and a plan has none. A
    // floor has its own.
    const bool hasOwn = records == std::vector{place} || IsPlumbed(place);
    // back() needs at least one record. Each entry of PointsT gets one in the same step that makes
    // it.
    return hasOwn ? place->GetPosition() : ABL::GetPlace(place, records.back());
}

}  // namespace

ResultT BaseConverterC::Convert()
{
    if (m_config.m_pJob == nullptr) {
        return RC_NoJob;
    }
    try {
        const auto system = m_config.m_pJob->GetJob()->GetCoordinateSystem();
        m_converter.emplace(system.IsNull() ? CVT::CoordinateSystemC() : ABL::ReadCoordinateSystem(system));
        m_iUnchecked = 0;
        // Reset() clears all counts and the needed space of an earlier run, so it has to come
        // before CheckSpace(), which sets the needed space again.
        m_info.Reset(CountElements());
        ResultT result = m_info.CheckSpace(m_config.m_outputPath);
        if (result == RC_Ok) {
            result = WriteHeader();
        }
        if (result == RC_Ok && m_config.IsItemOn(E_EXP_Points)) {
            result = ExportPoints();
        }
        if (result == RC_Ok && (m_config.IsItemOn(E_EXP_Lines) || m_config.IsItemOn(E_EXP_Areas))) {
            result = ExportFeatures();
        }
        if (result == RC_Ok) {
            result = WriteFooter();
        }
        // Copying waits for the footer, so a failure here leaves the export itself complete,
        // although the run returns the error.
        return result == RC_Ok ? CopyJobFiles() : result;
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error, 0);
        return RC_JobError;
    }
}

ResultT BaseConverterC::CopyJobFiles()
{
    const std::filesystem::path folder = GetCopyFolder(m_config);
    if (m_config.m_bCopyImages) {
        const ImageCopierC images(m_config.m_pJob);
        if (const ResultT result = images.CopyFiles(folder, m_info); result != RC_Ok) {
            return result;
        }
        // Added rather than set, because a derived class can count pictures of its own through
        // GetInfo(). The number is that of the names in the job, with those whose file is lost or
        // was in the folder already.
        m_info.m_iImages += images.GetFileCount();
    }
    // Who exports into the job's own folder has its scans there already.
    std::error_code error;
    const auto jobFolder = m_config.m_pJob->GetJobFolder();
    // If the comparison itself fails, equivalent() returns false and the scans are copied.
    if (m_config.m_bCopyScans && !std::filesystem::equivalent(m_config.m_outputPath, jobFolder, error)) {
        const ScanCopierC scans(m_config.m_pJob);
        if (const ResultT result = scans.CopyFiles(folder, m_info); result != RC_Ok) {
            return result;
        }
        m_info.m_iScans = scans.GetFileCount();
    }
    return RC_Ok;
}

// Must count just what the export loops step through, or the percentage is off. With lines on and
// areas off, 300 lines and 200 areas still count as 500, since ExportFeatures() steps over the
// areas too.
int BaseConverterC::CountElements() const
{
    int count = 0;
    if (m_config.IsItemOn(E_EXP_Points)) {
        count += ODM::DbTechnicalPointExtentC(m_config.m_pJob).Count(m_config.m_pFilter.get());
    }
    if (m_config.IsItemOn(E_EXP_Lines) || m_config.IsItemOn(E_EXP_Areas)) {
        count += ODM::DbFeatureExtentC(m_config.m_pJob).Count();
    }
    return count;
}

ResultT BaseConverterC::CheckStep()
{
    constexpr int elementsUnchecked = 500;

    if (!m_info.CountElement()) {
        return RC_Cancelled;
    }
    // Asking the medium is slow, so elements 1 to 499 pass at once and the 500th asks. The files
    // are asked before the space: a failed write is then RC_NotWritten, even if the medium is full
    // as well.
    if (++m_iUnchecked < elementsUnchecked) {
        return RC_Ok;
    }
    m_iUnchecked = 0;
    return IsWritable() ? m_info.CheckSpace(m_config.m_outputPath) : RC_NotWritten;
}

ResultT BaseConverterC::ExportPoints()
{
    const auto order = m_config.m_pOrder != nullptr ? *m_config.m_pOrder : ODM::DbTechnicalPointSortCriterionC();
    // ReadPoints() leaves these records out, so the set has to be filled before the loop.
    m_innerLevelling = ODM::FindInnerLevelling(m_config.m_pJob);
    std::unordered_set<unsigned> exported;
    auto hit = ODM::DbTechnicalPointExtentC(m_config.m_pJob).Query(m_config.m_pFilter.get(), order);
    for (; !hit.IsAtEnd(); hit.Next()) {
        if (const ResultT result = CheckStep(); result != RC_Ok) {
            return result;
        }
        const ODM::DbAbstractPointRefC id = hit.Get()->GetAbstractPoint();
        // The first hit of an id exports all its records, and later hits only move the progress
        // on. An id with three records gives three hits but one call of ReadPoints().
        if (exported.insert(id.GetUniqueId()).second) {
            for (const auto& [place, records] : ReadPoints(id)) {
                ExportPoint({m_config.m_pJob, place}, records);
            }
        }
    }
    return RC_Ok;
}

/// What passes the filter under this id, by the record that says where it is, which need not pass: mostly one point,
/// however often it was measured. Lamp 1 and peg 1 are two, and so are two floors of a plumb line.
BaseConverterC::PointsT BaseConverterC::ReadPoints(const ODM::DbAbstractPointRefC& id) const
{
    RecordsT records;
    for (auto hit = id->GetTechnicalPoints().Query(m_config.m_pFilter.get()); !hit.IsAtEnd(); hit.Next()) {
        const ODM::DbTechnicalPointRefC record = hit.Get();
        if ((record->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) == 0 &&
            !m_innerLevelling.contains(record.GetUniqueId())) {
            records.push_back(record);
        }
    }
    // The count ignores the filter, so the place may be a record that is not exported itself. With
    // a single record there is nothing to choose: place stays null, and findPlace returns the
    // record.
    const auto place = id->GetTechnicalPoints().Count() > 1 ? ABL::FindPlace(id) : ODM::DbTechnicalPointRefC();
    const bool isPlaceWanted = std::ranges::find(records, place) != records.end();
    const auto findPlace = [&](const ODM::DbTechnicalPointRefC& record) {
        if (place.IsNull()) {
            return record;
        }
        // A watched prism has thousands of rounds; each is wanted where the point itself isn't.
        const bool isRound = record->GetPurpose() == ODM::DbTechnicalPointC::PU_Series;
        return !isRound ? ABL::FindPlaceOfRow(record) : isPlaceWanted ? place : record;
    };
    PointsT points;
    RecordsT plumbed;
    for (const ODM::DbTechnicalPointRefC& record : records) {
        // Floors share one id and can be told apart only by position, so they wait until the other
        // points of the id are known.
        if (IsPlumbed(record)) {
            plumbed.push_back(record);
            continue;
        }
        const ODM::DbTechnicalPointRefC own = findPlace(record);
        // The record that gives the place goes to the front, and the others keep the order of the
        // query. If the place P is wanted, rounds R1 and R2 both follow it under P; if it is not,
        // they become two points, R1 and R2.
        const bool isFirst =
            record == own || (!isPlaceWanted && record->GetCoordinateClass() == SDI::PositionC::CC_Averaged);
        RecordsT& point = points[own.GetUniqueId()];
        point.insert(isFirst ? point.begin() : point.end(), record);
    }
    if (!plumbed.empty()) {
        AddFloors(points, plumbed);
    }
    return points;
}

/// What was measured again at the same prism is one floor, and its newest measurement says where it is. What lies at
/// another point of the id is none.
void BaseConverterC::AddFloors(PointsT& points, const RecordsT& plumbed) const
{
    constexpr double withoutHeight = std::numeric_limits<double>::lowest();
    std::multimap<double, std::pair<SDI::PositionC, unsigned>> places;  // by height: there may be years of measurements
    const auto findPlace = [&](const ODM::DbTechnicalPointRefC& record, const RecordsT& records) {
        const auto position = GetGridPosition(GetStoredPosition(record, records));
        if (!position) {
            // Gets an entry of its own, which ExportPoint() then counts as a point without place.
            return record.GetUniqueId();
        }
        // fmax() passes over a NaN, so a position without height sorts at the lowest double. A NaN
        // as key would break the order of the map.
        const double height = std::fmax(position->GetHeight(), withoutHeight);
        // Only places within this range of heights are compared, which spares a walk through years
        // of measurements; the separation then decides.
        const auto end = places.upper_bound(height + ABL::FAR_FROM_MEAN);
        auto found = std::find_if(places.lower_bound(height - ABL::FAR_FROM_MEAN), end, [&](const auto& place) {
            return GetSeparation(place.second.first, *position) <= ABL::FAR_FROM_MEAN;
        });
        if (found == end) {
            found = places.emplace(height, std::pair(*position, record.GetUniqueId()));
        }
        return found->second.second;
    };
    for (const auto& [place, records] : points) {
        // Called only to enter the points that are no floors into places; the id it returns is not
        // needed.
        findPlace({m_config.m_pJob, place}, records);
    }
    // Going backwards lets the last record read found its floor. Of A, B and C, with A and C at
    // one prism, C founds a floor, B another, and A joins C.
    for (const ODM::DbTechnicalPointRefC& record : plumbed | std::views::reverse) {
        points[findPlace(record, {record})].push_back(record);
    }
}

void BaseConverterC::ExportPoint(const ODM::DbTechnicalPointRefC& place, const RecordsT& records)
{
    const SDI::PositionC stored = GetStoredPosition(place, records);
    const auto position = GetGridPosition(stored);
    if (!position) {
        ++m_info.m_iPointsWithoutPlace;
        // Taken from the stored position, as there is no converted one. Once true, it stays so for
        // the run.
        m_info.m_bNeedsSystem = m_info.m_bNeedsSystem || stored.GetCRS().GetSystemKind() == SDI::CrsC::CS_Geodetic;
        return;
    }
    m_info.m_iPoints += WritePoint(*position, records) ? 1 : 0;
}

ResultT BaseConverterC::ExportFeatures()
{
    for (auto hit = ODM::DbFeatureExtentC(m_config.m_pJob).Query(); !hit.IsAtEnd(); hit.Next()) {
        if (const ResultT result = CheckStep(); result != RC_Ok) {
            return result;
        }
        const ODM::DbFeatureRefC feature = hit.Get();
        if (feature->IsClosed()) {
            // The item is tested first, so a kind that is off never reaches the derived class,
            // though its elements still count as progress.
            m_info.m_iAreas += m_config.IsItemOn(E_EXP_Areas) && WriteArea(feature) ? 1 : 0;
        } else {
            m_info.m_iLines += m_config.IsItemOn(E_EXP_Lines) && WriteLine(feature) ? 1 : 0;
        }
    }
    return RC_Ok;
}

// Needs m_converter, which Convert() sets, so it can be called only once a run has begun. The
// conversion works on a copy and leaves the stored position alone.
std::optional<SDI::PositionC> BaseConverterC::GetGridPosition(const SDI::PositionC& stored) const
{
    SDI::PositionC position = stored;
    try {
        if (!m_converter->Convert(position) || position.GetCoordinates().IsEmpty()) {
            return std::nullopt;
        }
    } catch (const CVT::ErrorC&) {
        return std::nullopt;  // degrees among metres would put the point anywhere
    }
    return position;
}

}  // namespace EXP
