#include "EXP_BaseConverter.h"

#include "ABL_CoordinateSystem.h"
#include "ABL_ReportDbError.h"
#include "CVT_CoordinateSystem.h"
#include "CVT_Error.h"
#include "EXP_FileCopier.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbJob.h"
#include "ODM_DbTransformationSet.h"
#include "ODM_LevelledStation.h"

namespace EXP {
namespace {

std::filesystem::path GetCopyFolder(const BaseConfigC& config)
{
    const std::string name = config.m_strOutputName.ToUtf8();
    const auto dot = name.rfind('.');
    const std::string extension = dot == name.npos ? "" : name.substr(dot + 1);
    return config.m_outputPath / (name.substr(0, name.find('.')) + "_" + extension);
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
        m_info.Reset(CountElements());
        ResultT result = m_info.HasFreeSpace(m_config.m_outputPath) ? WriteHeader() : RC_NoSpace;
        if (result == RC_Ok && m_config.IsItemOn(E_EXP_Points)) {
            result = ExportPoints();
        }
        if (result == RC_Ok && (m_config.IsItemOn(E_EXP_Lines) || m_config.IsItemOn(E_EXP_Areas))) {
            result = ExportFeatures();
        }
        if (result == RC_Ok) {
            result = WriteFooter();
        }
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
        m_info.m_iImages += images.GetFileCount();
    }
    // Who exports into the job's own folder has its scans there already.
    std::error_code error;
    const auto jobFolder = m_config.m_pJob->GetJobFolder();
    if (m_config.m_bCopyScans && !std::filesystem::equivalent(m_config.m_outputPath, jobFolder, error)) {
        const ScanCopierC scans(m_config.m_pJob);
        if (const ResultT result = scans.CopyFiles(folder, m_info); result != RC_Ok) {
            return result;
        }
        m_info.m_iScans = scans.GetFileCount();
    }
    return RC_Ok;
}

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
    if (++m_iUnchecked < elementsUnchecked) {
        return RC_Ok;
    }
    m_iUnchecked = 0;
    if (!IsWritable()) {
        return RC_NotWritten;
    }
    return m_info.HasFreeSpace(m_config.m_outputPath) ? RC_Ok : RC_NoSpace;
}

ResultT BaseConverterC::ExportPoints()
{
    const auto order = m_config.m_pOrder != nullptr ? *m_config.m_pOrder : ODM::DbTechnicalPointSortCriterionC();
    auto hit = ODM::DbTechnicalPointExtentC(m_config.m_pJob).Query(m_config.m_pFilter.get(), order);
    for (; !hit.IsAtEnd(); hit.Next()) {
        if (const ResultT result = CheckStep(); result != RC_Ok) {
            return result;
        }
        const ODM::DbTechnicalPointRefC point = hit.Get();
        if ((point->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) != 0 ||
            ODM::IsLevelledStation(point->GetStatus(), point->GetCoordinateClass())) {
            continue;
        }
        const SDI::PositionC stored = point->GetPosition();
        if (const auto position = GetGridPosition(stored); !position) {
            ++m_info.m_iPointsWithoutPlace;
            m_info.m_bNeedsSystem =
                m_info.m_bNeedsSystem || stored.GetCRS().GetSystemKind() == SDI::CrsC::CS_Geodetic;
        } else if (WritePoint(*position, point)) {
            ++m_info.m_iPoints;
        }
    }
    return RC_Ok;
}

ResultT BaseConverterC::ExportFeatures()
{
    for (auto hit = ODM::DbFeatureExtentC(m_config.m_pJob).Query(); !hit.IsAtEnd(); hit.Next()) {
        if (const ResultT result = CheckStep(); result != RC_Ok) {
            return result;
        }
        const ODM::DbFeatureRefC feature = hit.Get();
        if (feature->IsClosed()) {
            m_info.m_iAreas += m_config.IsItemOn(E_EXP_Areas) && WriteArea(feature) ? 1 : 0;
        } else {
            m_info.m_iLines += m_config.IsItemOn(E_EXP_Lines) && WriteLine(feature) ? 1 : 0;
        }
    }
    return RC_Ok;
}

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
