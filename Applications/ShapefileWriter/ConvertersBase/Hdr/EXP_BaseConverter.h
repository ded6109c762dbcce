#pragma once

#include "CVT_Converter.h"
#include "EXP_BaseConfig.h"
#include "EXP_BaseDataInfo.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

#include <map>
#include <optional>
#include <unordered_set>
#include <vector>

namespace EXP {

/// Walks through a job once and hands its points, lines and areas to a derived class, which writes its own format. The
/// job's coordinate system is used here alone: what the surveyor measures in stays as it is.
class BaseConverterC {
public:
    explicit BaseConverterC(const BaseConfigC& config) : m_config(config) {}
    virtual ~BaseConverterC() = default;
    BaseConverterC(const BaseConverterC&) = delete;
    BaseConverterC& operator=(const BaseConverterC&) = delete;

    void SetProgress(ProgressI* progress) { m_info.SetProgressSink(progress); }
    const BaseDataInfoC& GetDataInfo() const { return m_info; }

    virtual ResultT Convert();

    /// In the job's grid; nothing without plan coordinates there.
    std::optional<SDI::PositionC> GetGridPosition(const SDI::PositionC& stored) const;

protected:
    using RecordsT = std::vector<ODM::DbTechnicalPointRefC>;

    virtual ResultT WriteHeader() { return RC_Ok; }
    /// Each is true when something was written.
    /// @param records of the point that are wanted: codes, notes and pictures may be with any of them
    virtual bool WritePoint(const SDI::PositionC& position, const RecordsT& records) = 0;
    virtual bool WriteLine(const ODM::DbFeatureRefC& line) = 0;
    virtual bool WriteArea(const ODM::DbFeatureRefC& area) = 0;
    virtual ResultT WriteFooter() { return RC_Ok; }
    /// The files are still good; asked now and then.
    virtual bool IsWritable() const { return true; }

    const BaseConfigC& GetConfig() const { return m_config; }
    BaseDataInfoC& GetInfo() { return m_info; }

private:
    using PointsT = std::map<unsigned, RecordsT>;  ///< by the record that says where the point is

    ResultT ExportPoints();
    PointsT ReadPoints(const ODM::DbAbstractPointRefC& id) const;
    void AddFloors(PointsT& points, const RecordsT& plumbed) const;
    void ExportPoint(const ODM::DbTechnicalPointRefC& place, const RecordsT& records);
    ResultT ExportFeatures();
    ResultT CheckStep();
    ResultT CopyJobFiles();
    int CountElements() const;

    BaseConfigC m_config;
    BaseDataInfoC m_info;
    std::optional<CVT::ConverterC> m_converter;
    std::unordered_set<unsigned> m_innerLevelling;
    int m_iUnchecked = 0;  ///< elements since the free space was measured
};

}  // namespace EXP
