#include "GBL_Measurement.h"

#include "ABL_IdGenerator.h"
#include "ABL_PointIdModel.h"
#include "ABL_SensorUse.h"
#include "ABL_SystemState.h"
#include "API_HostTexts.h"
#include "GBL_Receiver.h"
#include "GBL_SurveyModel.h"
#include "GMAT_DateTime.h"
#include "GUI_Controller.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"
#include "OS_EventLoop.h"
#include "SIM_World.h"
#include "TBL_MeasResults.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace GBL {
namespace {

/// Lies before a survey screen and closes at once; without a receiver it says so.
class MeasStartControllerC : public GUI::ControllerC {
public:
    void OnControllerActivated() override
    {
        if (!ReceiverC::Get().IsConnected()) {
            GUI::ShowInfoText(StringC(0, HT_NoReceiver));
        }
        Close(EC_KEY_CONT);
    }
};

/// Stores the receiver's data with the point.
class ResultsC : public TBL::MeasResultsC {
protected:
    WriterT TakeMeasurement() override
    {
        const auto* model = dynamic_cast<const SurveyModelC*>(GetModel());
        if (model == nullptr) {
            return {};
        }
        return [data = model->GetCurrentMeasurement()](const ODM::DbTechnicalPointRefC& point) {
            point->SetGnssData(data);
        };
    }
};

/// Metres between two positions of the receiver.
double GetDistance(const SDI::PositionC& a, const SDI::PositionC& b)
{
    constexpr double earthRadius = 6371000.0;
    const bool isGeodetic = a.GetCRS().GetSystemKind() == SDI::CrsC::CS_Geodetic;
    const double toNorth = isGeodetic ? earthRadius : 1.0;
    const double toEast = isGeodetic ? earthRadius * std::cos(a.GetNorthing()) : 1.0;
    return std::hypot((b.GetNorthing() - a.GetNorthing()) * toNorth, (b.GetEasting() - a.GetEasting()) * toEast,
                      b.GetHeight() - a.GetHeight());
}

/// Mean of the positions between start and stop of an occupation. It is taken to be as good as the worst of them,
/// because errors of positions that follow each other are alike and do not cancel out.
class OccupationC {
public:
    bool IsEmpty() const { return m_iCount == 0; }
    /// Further from the mean than positions of one place lie.
    bool HasLeft(const SDI::PositionC& position) const
    {
        constexpr double atRest = 0.05;
        constexpr double widest = 5.0;  // times the standard deviation
        double quality = 0.0;
        position.GetCoordinateQuality(SDI::PositionC::QK_Space, quality);
        return !IsEmpty() &&
               GetDistance(GetMean(), position) > std::max(atRest, widest * std::max(quality, m_dQuality));
    }
    void Add(const SDI::PositionC& position, const SDI::GpsMeasDataC& data)
    {
        // Running means: sums of latitudes would lose the last digits.
        ++m_iCount;
        m_dFirst += (position.GetNorthing() - m_dFirst) / m_iCount;
        m_dSecond += (position.GetEasting() - m_dSecond) / m_iCount;
        m_dHeight += (position.GetHeight() - m_dHeight) / m_iCount;
        double quality = 0.0;
        position.GetCoordinateQuality(SDI::PositionC::QK_Space, quality);
        if (m_iCount == 1 || quality > m_dQuality) {
            m_worst = position;
            m_dQuality = quality;
        }
        if (m_iCount == 1) {
            m_iStartWeek = data.GetWeek();
            m_uStartMilliseconds = data.GetMilliseconds();
        }
        m_bPhase = m_bPhase && data.IsPhaseProcessed();
        m_data = data;
    }
    SDI::PositionC GetMean() const
    {
        SDI::PositionC mean = m_worst;
        mean.SetCoordinates({m_dFirst, m_dSecond, m_dHeight});
        return mean;
    }
    SDI::GpsMeasDataC GetData() const
    {
        SDI::GpsMeasDataC data = m_data;
        data.SetWeek(m_iStartWeek);
        data.SetMilliseconds(m_uStartMilliseconds);
        data.SetCount(m_iCount);
        data.SetDuration(GMAT::Now() - m_dStart);
        data.SetPhaseProcessed(m_bPhase);
        return data;
    }

private:
    int m_iCount = 0;
    double m_dFirst = 0.0, m_dSecond = 0.0, m_dHeight = 0.0;
    SDI::PositionC m_worst;
    double m_dQuality = 0.0;
    SDI::GpsMeasDataC m_data;  ///< of the newest position
    bool m_bPhase = true;
    double m_dStart = GMAT::Now();
    int m_iStartWeek = 0;  ///< time and duration together tell the end
    unsigned m_uStartMilliseconds = 0;
};

}  // namespace

class MeasurementC::EngineC : public std::enable_shared_from_this<MeasurementC::EngineC> {
public:
    explicit EngineC(MeasurementC& owner) : m_pOwner(&owner)
    {
        m_results.SetAveragingReporter([this] {
            if (m_pOwner != nullptr) {
                m_pOwner->ReportAveraging();
            }
        });
    }

    SurveyModelC* GetModel() const { return static_cast<SurveyModelC*>(m_model.GetModel()); }

    void SetState(int state)
    {
        m_iState = state;
        if (!std::exchange(m_bDisplayAwaited, true)) {
            OS::EventLoopC::Get().Post([weak = weak_from_this()] {
                if (const auto engine = weak.lock()) {
                    engine->m_bDisplayAwaited = false;
                    if (engine->m_bActive && engine->m_pOwner != nullptr) {
                        engine->m_pOwner->UpdateDisplay(engine->m_iState);
                    }
                }
            });
        }
    }

    void Activate()
    {
        m_bActive = true;
        m_use.emplace(ABL::SystemStateC::SK_Gnss);
        // After the model, which listens since it was made.
        m_positions.Attach(ReceiverC::Get().GetPositionSubject());
        m_events.Attach(ReceiverC::Get().GetEventSubject());
        if (GetModel()->GetPointId().IsEmpty()) {
            m_pIdGenerator->Start();
        }
        SetState(m_iState);
    }

    void Deactivate()
    {
        m_bActive = false;
        m_use.reset();
        m_positions.Detach();
        m_events.Detach();
        m_iState = MS_Ready;
    }

    void SetOccupationAside()
    {
        if (m_iState == MS_Ready) {
            return;
        }
        SurveyModelC& model = *GetModel();
        OS::EventLoopC::Get().Post([weak = weak_from_this(), state = m_iState, occupation = m_occupation,
                                    mean = model.m_mean, measurement = model.m_meanMeasurement] {
            const auto engine = weak.lock();
            if (engine != nullptr && engine->m_bActive && engine->m_iState == MS_Ready) {
                engine->m_occupation = occupation;
                engine->GetModel()->m_mean = mean;
                engine->GetModel()->m_meanMeasurement = measurement;
                engine->SetState(state);
            }
        });
        m_pOwner->Reset();
    }

    MeasurementC* m_pOwner;
    GUI::ModelHandlerC m_model;
    ResultsC m_results;
    std::unique_ptr<ABL::IdGeneratorC> m_pIdGenerator =
        std::make_unique<ABL::IdGeneratorC>(ABL::PointIdModelC::IK_Measured, nullptr);
    int m_iState = MS_Ready;
    OccupationC m_occupation;
    bool m_bStopAwaited = false;  ///< stopped before the first position came

private:
    bool m_bActive = false;
    std::optional<ABL::SensorUseC> m_use;
    bool m_bDisplayAwaited = false;
    OBS::ObserverC m_positions{[this](int code, int data) {
        const auto self = shared_from_this();
        m_pOwner->OnPositionUpdate(code, data);
    }};
    OBS::ObserverC m_events{[this](int code, int input) {
        const auto self = shared_from_this();
        const ReceiverC::EventDataT event = ReceiverC::Get().GetEvent();
        GetModel()->GetEventInput(input) = {static_cast<std::uint16_t>(event.m_uCount),
                                            static_cast<std::uint16_t>(event.m_uWeek), event.m_uMilliseconds,
                                            event.m_uNanoseconds};
        GetModel()->m_position = event.m_position;
        m_pOwner->OnReceiverEvent(code, input);
        GetModel()->TakePosition();
    }};
};

MeasurementC::MeasurementC() : m_pEngine(std::make_shared<EngineC>(*this)) {}

MeasurementC::~MeasurementC()
{
    m_pEngine->Deactivate();
    m_pEngine->m_pOwner = nullptr;
}

void MeasurementC::SetSurveyModel(SurveyModelC* model)
{
    m_pEngine->m_model.SetModel(model);
    m_pEngine->m_results.SetModel(model);
    m_pEngine->m_pIdGenerator = std::make_unique<ABL::IdGeneratorC>(ABL::PointIdModelC::IK_Measured, model);
}

SurveyModelC* MeasurementC::GetSurveyModel() const
{
    return m_pEngine->GetModel();
}

void MeasurementC::Activate()
{
    m_pEngine->Activate();
}

void MeasurementC::OnControllerClosed(int)
{
    if (GetSurveyModel() != nullptr) {
        GetSurveyModel()->m_mean = {};
    }
    m_pEngine->Deactivate();
}

GUI::ControllerC* MeasurementC::CreateMeasStartController(unsigned)
{
    return new MeasStartControllerC;
}

int MeasurementC::GetMeasState() const
{
    return m_pEngine->m_iState;
}

bool MeasurementC::PrepareStore()
{
    if (!IsOnHold() && GetSurveyModel()->GetPointId().IsEmpty()) {
        GUI::ShowInfoText(StringC(0, HT_ValueMissing));
        return false;
    }
    return !IsOnHold();
}

TBL::MeasResultsC* MeasurementC::GetMeasResults() const
{
    return &m_pEngine->m_results;
}

void MeasurementC::AfterStore()
{
    Reset();
    GetIdGenerator()->Advance();
}

ABL::IdGeneratorC* MeasurementC::GetIdGenerator() const
{
    return m_pEngine->m_pIdGenerator.get();
}

ODM::DbApplicationRefC MeasurementC::GetApplicationRecord(const StringC& name, int kind, int applicationId,
                                                          unsigned version)
{
    return GetMeasResults()->GetApplicationRecord(name, kind, applicationId, version);
}

bool MeasurementC::IsOnHold()
{
    return GetSurveyModel()->GetCurrentPosition().IsEmpty();
}

bool MeasurementC::StartOccupation()
{
    SurveyModelC* const model = GetSurveyModel();
    if (GetMeasState() == MS_Occupying || model->m_position.IsEmpty() ||
        SIM::WorldC::Get().IsRefused("StartOccupation")) {
        return false;
    }
    Reset();  // the last position may be from before the pole was set down
    m_pEngine->SetState(MS_Occupying);
    return true;
}

bool MeasurementC::HoldPosition()
{
    const SurveyModelC& model = *GetSurveyModel();
    if (GetMeasState() == MS_Ready && !model.m_position.IsEmpty()) {
        m_pEngine->m_occupation.Add(model.m_position, model.m_measurement);
        m_pEngine->SetState(MS_Occupying);
    }
    return StopOccupation();
}

bool MeasurementC::StopOccupation()
{
    if (GetMeasState() != MS_Occupying) {
        return true;
    }
    m_pEngine->m_bStopAwaited = m_pEngine->m_occupation.IsEmpty();
    if (!m_pEngine->m_bStopAwaited) {
        GetSurveyModel()->m_mean = m_pEngine->m_occupation.GetMean();
        GetSurveyModel()->m_meanMeasurement = m_pEngine->m_occupation.GetData();
        m_pEngine->SetState(MS_Occupied);
        GetSurveyModel()->m_positionSubject.Notify(0);
    }
    return true;
}

bool MeasurementC::AbortOccupation()
{
    if (GetMeasState() == MS_Ready) {
        return false;
    }
    Reset();
    return true;
}

void MeasurementC::Reset(int)
{
    GetSurveyModel()->m_mean = {};
    m_pEngine->m_occupation = {};
    m_pEngine->m_bStopAwaited = false;
    m_pEngine->SetState(MS_Ready);
}

bool MeasurementC::Store()
{
    if (!PrepareStore() || !GetMeasResults()->Store()) {
        return false;
    }
    GetMeasResults()->Finish();
    AfterStore();
    return true;
}

void MeasurementC::OnReceiverEvent(int, int)
{
    m_pEngine->SetOccupationAside();
}

void MeasurementC::OnPositionUpdate(int, int)
{
    const SDI::PositionC& position = GetSurveyModel()->m_position;
    if (GetMeasState() != MS_Occupying) {
        return;
    }
    if (!position.IsEmpty()) {
        OccupationC& occupation = m_pEngine->m_occupation;
        if (occupation.HasLeft(position)) {
            occupation = {};  // the surveyor walks on to his point, as he does when he stakes
        }
        occupation.Add(position, GetSurveyModel()->m_measurement);
    }
    if (m_pEngine->m_bStopAwaited) {
        position.IsEmpty() ? Reset() : static_cast<void>(StopOccupation());
    }
}

}  // namespace GBL
