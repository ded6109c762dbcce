/*
 * Connects the road application to the survey model and the active configuration, and keeps two
 * timings: the time of the last shot and a performance factor. Changes of the road configuration
 * arrive through an observer attached in the constructor and go on to the active setout method.
 * The performance factor adjusted here decides how many lines RoadLayerC::CutLayer cuts again in
 * one call.
 */
#include "WP_RoadModel.h"

#include "ABL_SurveyModel.h"
#include "ABL_SurveyModelPosition.h"
#include "API_Assert.h"
#include "OS_Clock.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutMethod.h"
#include "WP_TimeOfDay.h"

namespace WP {

RoadModelC::RoadModelC()
    : m_configObserver(methodToParam(&RoadModelC::OnRoadConfigModelChanged), this), m_dLastShot(GetLocalTimeInSeconds())
{
    RoadConfigModelC* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (VERIFY(settings != nullptr)) {
        m_configObserver.Attach(settings->GetSubject());
    }
}

void RoadModelC::AttachMeasurementObserver()
{
    auto* positions = dynamic_cast<ABL::SurveyModelPositionI*>(GetSurveyModel());
    if (VERIFY(positions != nullptr) && m_pMeasurementObserver != nullptr) {
        m_pMeasurementObserver->Attach(positions->GetPositionSubject());
    }
}

void RoadModelC::DetachMeasurementObserver()
{
    if (VERIFY(m_pMeasurementObserver != nullptr)) {
        m_pMeasurementObserver->Detach();
    }
}

bool RoadModelC::SetSurveyModel(ABL::SurveyModelC* model)
{
    return VERIFY(model != nullptr) && m_surveyModel.SetModel(model);
}

ABL::SurveyModelC* RoadModelC::GetSurveyModel() const
{
    return dynamic_cast<ABL::SurveyModelC*>(m_surveyModel.GetModel());
}

// Times come in whole hundredths, so the limit of 0.245 lies between 0.24 s, still refused, and
// 0.25 s, which passes.
bool RoadModelC::Verify4HzUpdate() const
{
    constexpr double interval = 0.25 - 0.005;  // of hundredths, whose difference is a little off
    return DelayedForXSeconds(GetLocalTimeInSeconds(), m_dLastShot) >= interval;
}

void RoadModelC::InitTimeSinceLastShot()
{
    m_dLastShot = GetLocalTimeInSeconds();
}

unsigned RoadModelC::GetSystemTime()
{
    // Milliseconds of a day: the clock's value divided by 1000 has to be in milliseconds for the
    // remainder to be the time since midnight UTC.
    constexpr long long day = 86400000;
    return static_cast<unsigned>(OS::ClockC::Get().GetUtc() / 1000 % day);
}

// Multiplies the factor by 250 over the time spent, held between 2/3 and 1.5 for one call and to
// 1.0 in total. A factor of 0.9 falls to 0.6 after 500, and 200 next time lifts it to 0.75. Equal
// times divide by zero, and the infinity is clamped to 1.5.
void RoadModelC::ModifyPerformanceFactor(unsigned start, unsigned end)
{
    constexpr double interval = 250.0;
    const double spent = end < start ? 4294967295.0 : end - start;  // over midnight it can't be told
    m_dPerformance = std::clamp(m_dPerformance * std::clamp(interval / spent, 2.0 / 3.0, 1.5), 0.0, 1.0);
}

void RoadModelC::OnRoadConfigModelChanged(int code, int)
{
    SetoutMethodI* method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
    if (code == RoadConfigModelC::RC_Recalculate && method != nullptr) {
        method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
    }
}

bool IsContinuousMeasureModeActive()
{
    const auto* model = dynamic_cast<const RoadModelC*>(ModelManagerC::Instance()->GetModel(MODEL_Road));
    return model != nullptr && model->IsContinuousMeasureMode();
}

}  // namespace WP
