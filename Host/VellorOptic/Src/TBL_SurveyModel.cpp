/*
 * Keeps what a survey screen shows and stores: the current measurement, its position, the point id
 * and the configuration, which is either the model's own or that of the instrument. The public
 * methods work on a StateT, which tracks whether a measurement may still be stored, is merely
 * still shown, or has given way to the present angles. The getters for measurement and position
 * call UpdateAngles() first, so reading is what moves this state on. Screens take a target with
 * TakeTarget() and have to return it with GiveBackTarget().
 */
#include "TBL_SurveyModel.h"

#include "MAT_Angle.h"
#include "TBL_SurveyModelState.h"
#include "TPI_Sensor.h"
#include "UTL_TextIncrementer.h"

#include <cmath>

namespace TBL {
namespace {

void KeepOnlyAngles(SDI::OPTMeasDataC& measurement)
{
    using DataT = SDI::OPTMeasDataC;
    measurement.RestoreDistances(0.0, 0.0, false);
    measurement.SetHeightDifference(0.0);
    // Bits are only taken away here, so an angle that was invalid stays invalid.
    measurement.SetValidity(measurement.GetValidity() & (DataT::VF_Hz | DataT::VF_V));
}

/// How far beside the first reading's line of sight the other one passes.
double GetSeparation(const SDI::OPTMeasDataC& first, const SDI::OPTMeasDataC& other)
{
    // At a zenith angle V, a turn in Hz shifts the line of sight by only sin V of it. At 50 m, a
    // separation of 0.002 rad makes the 0.1 m of samePrism.
    const double turned = MAT::AngleDifference(other.GetHz(), first.GetHz()) * std::sin(first.GetV());
    return std::hypot(turned, other.GetV() - first.GetV()) * other.GetSlopeDistance();
}

}  // namespace

void DistanceMeanT::Add(const SDI::OPTMeasDataC& reading)
{
    constexpr double samePrism = 0.1;  // metres: a rod is never quite still

    if (m_iCount == 0 || GetSeparation(m_first, reading) > samePrism) {
        *this = {};
        m_first = reading;
    }
    ++m_iCount;
    // Mean and squares are carried along without a list of readings: 50.000 and then 50.004 give a
    // deviation of 0.004, a mean of 50.002 and squares of 0.004 * 0.002 = 8e-6.
    const double deviation = reading.GetSlopeDistance() - m_dMean;
    m_dMean += deviation / m_iCount;
    m_dSquares += deviation * (reading.GetSlopeDistance() - m_dMean);
}

SurveyModelC::StateT::StateT(SurveyModelC& model)
    : m_model(model), m_configObserver([this](int, int) { m_model.m_configSubject.Notify(0); })
{
    m_configObserver.Attach(TPI::Sensor()->GetConfigSubject());
}

void SurveyModelC::StateT::SetMeasurement(const SDI::OPTMeasDataC& measurement)
{
    m_measurement = measurement;
    m_bMeasured = m_bShown = true;
    // The count and the angles below are snapshots: a different count later ends IsMeasured(), and
    // a move away from the angles ends the display of a dropped measurement.
    m_uResets = TPI::Sensor()->GetDistResets();
    m_setup.Get();
    TPI::Sensor()->GetAngles(m_lineOfSight);
}

bool SurveyModelC::StateT::IsMeasured() const
{
    return m_bMeasured && m_uResets == TPI::Sensor()->GetDistResets();
}

void SurveyModelC::StateT::LoseMeasurement()
{
    // Cleared before the notifications, since an observer that reads the model back must not find
    // the lost values.
    m_bMeasured = m_bShown = false;
    m_position = SDI::PositionC();
    KeepOnlyAngles(m_measurement);
    m_model.m_measSubject.Notify(1);
    m_model.m_positionSubject.Notify(0);
}

void SurveyModelC::StateT::UpdateAngles()
{
    constexpr double atRest = 3e-4;  // two readings differ by 1e-4 in wind, or with an instrument of 5"

    SDI::OPTMeasDataC angles;
    if (IsMeasured() || !TPI::Sensor()->GetAngles(angles)) {
        return;
    }
    if (m_bShown) {
        const double turned = MAT::AngleDifference(angles.GetHz(), m_lineOfSight.GetHz()) * std::sin(angles.GetV());
        if (std::hypot(turned, angles.GetV() - m_lineOfSight.GetV()) < atRest) {
            return;
        }
        m_bShown = false;
        m_position = SDI::PositionC();
    }
    if (TPI::Sensor()->GetMeasurement(TPI::Sensor()->GetMeasHandleLast(), angles)) {
        KeepOnlyAngles(angles);
        m_measurement = angles;
    }
}

void SurveyModelC::StateT::TakeTarget()
{
    // Screens overlap, so only the first one takes and the last one gives back: A opens (1), B
    // opens (2), A closes (1), B closes (0). With TG_Chosen nothing is counted, hence m_target
    // must not change while a screen is open.
    if (m_target == TG_Chosen || m_iScreens++ > 0) {
        return;
    }
    TPI::MeasDataC config = TPI::Sensor()->GetConfig();
    if (m_target == TG_Prism) {
        m_targetBefore.Borrow();
        if (m_prism) {
            config.TakeTargetOf(*m_prism);
        } else {
            config.SetEDMKind(SDI::OPTMeasDataC::EK_IR);
            config.SetReflectorHeight(0.0F, SDI::OPTMeasDataC::DS_UserSpecified);
        }
    } else if (config.IsReflectorless()) {
        m_reflectorless.Borrow();
        config.SetEDMKind(SDI::OPTMeasDataC::EK_IR);
    }
    if (config.GetEDMMode() == SDI::OPTMeasDataC::EM_Tracking) {
        config.SetEDMMode(SDI::OPTMeasDataC::EM_Standard);  // it belonged to the screen before
    }
    config.PutInForce();
}

void SurveyModelC::StateT::GiveBackTarget()
{
    if (m_target == TG_Chosen || --m_iScreens > 0) {
        return;
    }
    if (m_target == TG_Prism) {
        // Read before the give-back, which brings the former configuration into force again.
        m_prism = TPI::Sensor()->GetConfig();
    }
    m_targetBefore.GiveBack();
    m_reflectorless.GiveBack();
}

SurveyModelC::SurveyModelC(int) : ABL::SurveyModelC(2), m_pState(std::make_unique<StateT>(*this)) {}

SurveyModelC::~SurveyModelC() = default;

// Const, yet it may refresh the state. The reference is to the model's own copy, whose content the
// next call can change.
const TPI::MeasDataC& SurveyModelC::GetCurrentMeasurement() const
{
    m_pState->UpdateAngles();
    return m_pState->m_measurement;
}

bool SurveyModelC::IsOfPointBefore() const
{
    // A prism that is watched keeps its id, and the values are its own.
    const std::deque<StringC>& stored = m_pState->m_storedIds;
    return m_pState->IsDropped() && (stored.empty() || stored.back() != GetPointId());
}

void SurveyModelC::SetCurrentMeasurement(const SDI::OPTMeasDataC& measurement)
{
    m_pState->SetMeasurement(measurement);
}

SDI::PositionC SurveyModelC::GetCurrentPosition()
{
    m_pState->UpdateAngles();
    return m_pState->m_position;
}

void SurveyModelC::SetCurrentPosition(const SDI::PositionC& position)
{
    m_pState->m_position = position;
    m_positionSubject.Notify(0);
}

bool SurveyModelC::HasOwnMeasConfig() const
{
    return m_pState->m_own.has_value();
}

TPI::MeasDataC SurveyModelC::GetMeasConfig() const
{
    return m_pState->m_own ? *m_pState->m_own : TPI::Sensor()->GetConfig();
}

void SurveyModelC::SetTarget(TargetT target)
{
    m_pState->m_target = target;
}

// An own configuration does not reach the instrument and is announced only if notify is set. For a
// shared one notify has no effect: m_configObserver passes on the change that the sensor reports.
void SurveyModelC::SetMeasConfig(const SDI::OPTMeasDataC& config, bool own, bool notify)
{
    if (own) {
        m_pState->m_own = config;
        if (notify) {
            m_configSubject.Notify(0);
        }
    } else {
        m_pState->m_own.reset();
        TPI::MeasDataC(config).PutInForce();
    }
}

TPI::InstrumentSetupC SurveyModelC::GetSetup() const
{
    TPI::InstrumentSetupC setup;
    setup.Get();
    return setup;
}

void SurveyModelC::SetSetup(const SDI::OPTSetupDataC& setup)
{
    TPI::InstrumentSetupC(setup).Activate();
}

TPI::CorrectionC SurveyModelC::GetCorrection() const
{
    TPI::CorrectionC correction;
    correction.Get();
    return correction;
}

int SurveyModelC::GetPointIdMode() const
{
    return IsIndividualId() ? 1 : 0;
}

void SurveyModelC::StepBackPointId()
{
    // The ids that were stored need not follow each other; only those before this screen have to be guessed.
    std::deque<StringC>& stored = m_pState->m_storedIds;
    if (!stored.empty()) {
        SetPointId(stored.back());
        stored.pop_back();
        return;
    }
    UTL::TextIncrementerC previous(GetPointId(), -1);
    if (previous.Inc()) {
        SetPointId(previous.GetText());
    }
}

void SurveyModelC::CompleteMeasurement(TPI::MeasDataC& measurement) const
{
    const TPI::MeasDataC config = GetMeasConfig();
    measurement.SetReflectorName(config.GetReflectorName());
    measurement.SetReflectorType(config.GetReflectorType());
    measurement.SetReflectorConstant(config.GetReflectorConstant());
    measurement.SetReflectorHeight(config.GetReflectorHeight(), config.GetReflectorHeightSource());
    // The qualified calls pick the setters of SDI::OPTMeasDataC, not those that TPI::MeasDataC may
    // have under the same names.
    measurement.SDI::OPTMeasDataC::SetEDMKind(config.GetEDMKind());
    measurement.SDI::OPTMeasDataC::SetEDMMode(config.GetEDMMode());
    measurement.SDI::OPTMeasDataC::SetATRMode(config.GetATRMode());
    measurement.SetInstrumentHeight(GetSetup().GetInstrumentHeight());
}

}  // namespace TBL
