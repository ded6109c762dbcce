#pragma once

#include "API_String.h"
#include "ODM_DbApplication.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"

#include <deque>

namespace TBL {
class SurveyModelC;
}

namespace FWT {

/// What was measured while the card was full, in memory until there is room.
class UnstoredPoints {
public:
    bool IsEmpty() const { return m_points.empty(); }
    int GetCount() const { return static_cast<int>(m_points.size()); }
    void Add(TBL::SurveyModelC& measured);
    /// The oldest first, into the job of this run. False when there is still no room for all.
    bool Store(const ODM::DbApplicationRefC& run);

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
