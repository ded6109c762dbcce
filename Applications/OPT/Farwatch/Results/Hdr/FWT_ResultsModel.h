#pragma once

#include "FWT_MonitoringSet.h"
#include "FWT_PositionResults.h"
#include "GUI_GModel.h"

#include <memory>
#include <vector>

namespace GUIEx {
class ProgressI;
}

namespace FWT {

class DbPositionMeasureListIterator;
class PositionResultsListIterator;

/// Date-times, both included.
struct TimeRange {
    double m_dStart;
    double m_dEnd;
};

/// What the stored measurements of a set say for a time: one result for each position, one of them selected, and the
/// measurements of that one. Screens show its items and compute nothing.
class ResultsModel : public GUI::GModelC {
public:
    enum ItemT {
        MI_TimeRange = 1,
        MI_StartDate,
        MI_StartTime,
        MI_EndDate,
        MI_EndTime,
        MI_SetName,
        MI_SetNumPts,
        MI_SetNumSelectedPts,
        MI_SetNumSets,
        MI_PosName,
        MI_PosNumSets,
        MI_PosAvgX,
        MI_PosAvgY,
        MI_PosAvgZ,
        MI_PosStdX,
        MI_PosStdY,
        MI_PosStdZ,
        MI_PosDeltaX,
        MI_PosDeltaY,
        MI_PosDeltaZ,
        MI_PosDeltaAlong,
        MI_PosDeltaOffset,
        MI_PosMeasTime,
        MI_PosMeasCounter,
        MI_PosMeasEasting,
        MI_PosMeasNorthing,
        MI_PosMeasHeight,
        MI_PosMeasDeltaX,
        MI_PosMeasDeltaY,
        MI_PosMeasDeltaZ,
        MI_PosMeasDisplaceLong,
        MI_PosMeasDisplaceTrans,
        MI_PosMeasVecAz2D,
        MI_PosMeasVecLength2D,
        MI_PosMeasVecAz3D,
        MI_PosMeasVecLength3D,
        MI_StoreAffixType = 38,
        MI_StoreAffixText = 39,
        MI_PosLastTime,
        MI_PosLastDeltaX,
        MI_PosLastDeltaY,
        MI_PosLastDeltaZ,
        MI_PosLastAlong,
        MI_PosLastOffset,
    };

    ResultsModel();
    ~ResultsModel() override;

    /// With the time from when the set was made until it was last measured. Results stay those from before until
    /// Calculate.
    void SetSet(const std::shared_ptr<PositionSet>& set);
    std::shared_ptr<PositionSet> GetSet() const;
    std::shared_ptr<MonitoringSet> GetMonitoringSet() const { return m_spSet; }  ///< null until one was chosen
    int GetSetCount() const;  ///< cycles in the time; -1 when the set was never measured
    TimeRange GetDateTimeRange() const;
    StringC GetStorePointName(const StringC& positionName) const;  ///< under which its mean is stored

    enum Error { NoError = 0, DbError = 1, NoPositions = 2, NoMeasures = 3, Aborted = 4 };
    /// From the measurements of the time; the first position is selected then. Positions that were not measured have no
    /// result.
    Error Calculate(GUIEx::ProgressI& progress);
    const std::vector<PositionResults>& Results() const { return m_vecResults; }
    PositionResultsListIterator* GetResultsListIterator() const { return m_itrListResults.get(); }
    DbPositionMeasureListIterator* GetMeasListIterator() const { return m_itrListMeasures.get(); }

    PositionResults GetPositionSelected() const;  ///< a new one when none is selected
    /// With its newest measurement.
    void SelectPosition(const std::shared_ptr<Position>& position);
    // The measurement that is shown next is the one nearest in time.
    void PrevPosition();
    void NextPosition();
    bool IsPositionAtBegin() const { return m_iSelected <= 0; }
    bool IsPositionAtEnd() const;

    /// Into the items, of the measurement on which that list stands.
    void UpdateMeasuresResults();

private:
    static constexpr int NOTHING = -1;

    Error CalculatePositions(GUIEx::ProgressI& progress);
    void Select(int index);
    void StepPosition(int step);
    void UpdateResults();
    void ClearItems(int first, int last);
    void SetPoint(int firstItem, const Point& point);
    void SetDisplacements(int firstItem, const Displacements& displacements);
    void SetOrClear(int item, double value);

    std::shared_ptr<MonitoringSet> m_spSet;
    std::vector<PositionResults> m_vecResults;
    int m_iSelected = NOTHING;
    std::unique_ptr<PositionResultsListIterator> m_itrListResults;
    std::unique_ptr<DbPositionMeasureListIterator> m_itrListMeasures;
};

}  // namespace FWT
