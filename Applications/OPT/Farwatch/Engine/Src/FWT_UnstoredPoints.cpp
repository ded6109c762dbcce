/*
 * Keeps measurements that could not be stored and writes them to the run's entry later, with the
 * time at which they were taken. Add appends and Store works from the front, so they are written
 * in the order of measuring.
 */
#include "FWT_UnstoredPoints.h"

#include "API_Log.h"
#include "FWT_MeasController.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"

namespace FWT {

void UnstoredPoints::Add(TBL::SurveyModelC& measured)
{
    constexpr std::size_t most = 100'000;  // two weeks of fifty prisms
    // At the limit the oldest gives way to the newest: point 100,001 pushes out the first.
    if (m_points.size() == most) {
        m_points.pop_front();
    }
    m_points.push_back(
        {measured.GetPointId(), GMAT::Now(), measured.GetCurrentMeasurement(), measured.GetCurrentPosition()});
    API::Log(LOG, 6, "%d points wait for room on the card", m_points.size());
}

bool UnstoredPoints::Store(const ODM::DbApplicationRefC& run)
{
    // A point leaves the queue only after it has been stored. On a failure it stays in front, and
    // the next call begins with it.
    for (; !m_points.empty(); m_points.pop_front()) {
        const PointT& point = m_points.front();
        auto* const model = new TBL::SurveyModelC;
        TBL::MeasResultsC late;
        late.SetModel(model);
        model->SetPointId(point.m_strName, false);
        model->SetCurrentMeasurement(point.m_measurement);
        model->SetCurrentPosition(point.m_position);
        late.SetApplication(run);
        late.SetSource(SDI::PositionC::CSRC_TotalStation);
        late.SetTime(point.m_dTime);
        late.SetAveraging(false);
        if (!late.Store()) {
            return false;
        }
    }
    return true;
}

}  // namespace FWT
