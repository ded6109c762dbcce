#pragma once

#include "API_String.h"
#include "GUIEx_VectorListIterator.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "PWZ_DbImageCollection.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"

#include <memory>
#include <vector>

namespace TBL {
class SurveyModelC;
}

namespace PWZ {

/// A measured prism and the known point on which it stands.
class ResectionTarget {
public:
    enum UsageT { TU_None = 1, TU_Position = 2, TU_Height = 4, TU_PositionAndHeight = 6 };

    virtual ~ResectionTarget() = default;
    static std::shared_ptr<ResectionTarget> Create() { return std::make_shared<ResectionTarget>(); }

    const StringC& GetPointId() const { return m_strPointId; }
    void SetPointId(const StringC& id) { m_strPointId = id; }

    /// The one just taken, with the fields that are to be stored beside it.
    void SetMeasurement(TBL::SurveyModelC& survey);
    /// @param position where the measurement puts the prism, seen from the station in force
    void SetMeasurement(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& position);
    SDI::OPTMeasDataC& GetMeasurement() { return m_measurement; }
    const SDI::OPTMeasDataC& GetMeasurement() const { return m_measurement; }
    const SDI::PositionC& GetMeasuredPosition() const { return m_measuredPosition; }

    /// Of the known point, in the job's grid.
    const SDI::PositionC& GetSourcePosition() const { return m_sourcePosition; }
    void SetSourcePosition(const SDI::PositionC& position) { m_sourcePosition = position; }
    /// The known point; after a store its copy in the measurement job.
    const ODM::DbTechnicalPointRefC& GetTechPointSource() const { return m_techPointSource; }
    void SetTechPointSource(const ODM::DbTechnicalPointRefC& point) { m_techPointSource = point; }
    /// As seen from the new station; null until it is stored.
    const ODM::DbTechnicalPointRefC& GetTechPointComputed() const { return m_techPointComputed; }
    void SetTechPointComputed(const ODM::DbTechnicalPointRefC& point) { m_techPointComputed = point; }

    int GetUsage() const { return m_iUsage; }
    void SetUsage(int usage) { m_iUsage = usage; }
    /// As lists and records show it.
    StringC ReflectorUsageToString() const;
    /// What it serves for; TU_Position or TU_Height.
    bool IsUsedFor(UsageT purpose) const { return (m_iUsage & purpose) == purpose; }

    DbImageCollection& GetImages() { return m_images; }
    const DbImageCollection& GetImages() const { return m_images; }
    /// Stored with the measurement.
    const ODM::DbGenericResultC& GetGenericResult() const { return m_genericResult; }

    /// False, and a line in the log, for a position that does not convert.
    static bool ConvertToLocalGrid(SDI::PositionC& position, const char* logChannel = nullptr);

private:
    StringC m_strPointId;
    SDI::OPTMeasDataC m_measurement;
    SDI::PositionC m_measuredPosition;
    SDI::PositionC m_sourcePosition;
    int m_iUsage = TU_PositionAndHeight;
    DbImageCollection m_images;
    ODM::DbTechnicalPointRefC m_techPointSource;
    ODM::DbTechnicalPointRefC m_techPointComputed;
    ODM::DbGenericResultC m_genericResult{0, 15000};
};

/// What lists show of a target.
class ResectionTargetName {
public:
    explicit ResectionTargetName(const std::shared_ptr<ResectionTarget>& target) : m_strName(target->GetPointId()) {}
    operator StringC() const { return m_strName; }

private:
    StringC m_strName;
};

/// The targets of a resection in the order measured. Two may have the same id: only the first is found by it.
class ResectionTargetList {
public:
    using TargetT = std::shared_ptr<ResectionTarget>;
    using IteratorT = GUIEx::VectorListIterator<TargetT, ResectionTargetName>;

    void Add(const TargetT& target) { m_vec.push_back(target); }
    void Remove(const StringC& pointId);
    void Remove(const TargetT& target) { std::erase(m_vec, target); }
    void Clear() { m_vec.clear(); }
    int Count() const { return static_cast<int>(m_vec.size()); }
    int IndexOf(const StringC& pointId) const;  ///< -1 when there is none
    bool Exist(const StringC& pointId) const { return IndexOf(pointId) >= 0; }
    /// Never null: a new one, which is not in the list, when there is none.
    TargetT Get(const StringC& pointId) const;
    const std::vector<TargetT>& GetAll() const { return m_vec; }
    /// For a list or combo box, which may delete targets. Only with targets; the list must outlive it.
    std::unique_ptr<IteratorT> CreateIterator();

    /// The instrument stands higher by this than it was said when they were measured.
    void ShiftInstrumentHeight(double difference);
    void ScaleDistances(double factor);

private:
    std::vector<TargetT> m_vec;
};

}  // namespace PWZ
