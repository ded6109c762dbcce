#pragma once

#include "API_String.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"

#include <deque>

namespace TBL {
class MeasResultsC;
class SurveyModelC;
}  // namespace TBL

namespace FWT {

/// What was measured while the card was full, in memory until there is room.
class UnstoredPoints {
public:
    bool IsEmpty() const { return m_points.empty(); }
    int GetCount() const { return static_cast<int>(m_points.size()); }
    void Add(TBL::SurveyModelC& measured);
    /// The oldest first, under the same record as those results. False when there is still no room for all.
    bool Store(const TBL::MeasResultsC& results);

private:
    struct PointT {
        StringC m_strName;
        double m_dTime;
        SDI::OPTMeasDataC m_measurement;
        SDI::PositionC m_position;
    };
    std::deque<PointT> m_points;
};

}  // namespace FWT
