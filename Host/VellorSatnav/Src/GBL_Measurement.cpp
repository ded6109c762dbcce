/*
 * Runs the occupation of a point, from the receiver's positions to the stored result. The state
 * goes from ready to occupying to occupied: positions are gathered in the occupation, their mean
 * is put into the survey model, and a store takes it from there and makes everything ready again.
 * The work lies in an engine that the controller shares with callbacks still under way.
 * SetSurveyModel() has to come before Activate(), and closing the controller ends the listening.
 */
#include "GBL_Measurement.h"

#include "ABL_IdGenerator.h"
#include "ABL_PointIdModel.h"
#include "ABL_SensorUse.h"
#include "ABL_SystemState.h"
#include "API_HostTexts.h"
#include "GBL_Occupation.h"
#include "GBL_Receiver.h"
#include "GBL_SurveyModel.h"
#include "GUI_Controller.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"
#include "OS_EventLoop.h"
#include "SIM_World.h"
#include "TBL_MeasResults.h"

#include <utility>

namespace GBL {
namespace {

constexpr int HT_NoGnssPosition = 20074;  // There is no GNSS position.
constexpr int HT_PoleMoved = 20125;       // The pole has moved. Measure again.

/// Lies before a survey screen and closes at once; without a receiver it says so.
class MeasStartControllerC : public GUI::ControllerC {
public:
    void OnControllerActivated() override
    {
        if (!ReceiverC::Get().IsConnected()) {
            GUI::ShowInfoText(StringC(0, HT_NoReceiver));
        }
        // Closes with the same code in both cases, so a missing receiver doesn't stop the
        // sequence.
        Close(EC_KEY_CONT);
    }
};

/// Stores the receiver's data with the point.
class ResultsC : public TBL::MeasResultsC {
public:
    explicit ResultsC(OccupationC& occupation) : m_occupation(occupation) {}

    // Once the user has refused, IsGivenUp() may drop the mean when the pole is carried on.
    void OnRefused() override { m_occupation.Refuse(); }

protected:
    WriterT TakeMeasurement() override
    {
        const auto* model = dynamic_cast<const SurveyModelC*>(GetModel());
        if (model == nullptr) {
            return {};
        }
        // The data are copied into the writer now, so positions that come before it runs don't
        // change them.
        return [data = model->GetCurrentMeasurement()](const ODM::DbTechnicalPointRefC& point) {
            point->SetGnssData(data);
        };
    }

private:
    OccupationC& m_occupation;
};

}  // namespace

// Held by a shared pointer, since posted tasks and running callbacks can meet the end of the
// controller. They hold it weakly or for the length of a call, and look at the owner or at the
// active flag before they go on.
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
        // Several changes in a row lead to one update, which shows the state reached by then.
        // StartOccupation() sets 1 through Reset() and then 2, and the screen is told only 2.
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
        // An id that is already there is kept, so activating a screen again doesn't change the
        // point's id.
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
        // Set directly, since SetState() would post an update for a screen that is no longer
        // active.
        m_iState = MS_Ready;
    }

    // Moves occupation, mean and id into a posted task, which runs after the receiver event has
    // been dealt with. In between the state is ready, so a store takes the event's position. The
    // task puts everything back only if the screen is still active and still ready; an occupation
    // started meanwhile wins.
    void SetOccupationAside()
    {
        if (m_iState == MS_Ready) {
            return;
        }
        SurveyModelC& model = *GetModel();
        auto id = std::make_shared<ABL::PointIdModelC>();
        id->GoOnFrom(model);
        OS::EventLoopC::Get().Post([weak = weak_from_this(), state = m_iState, occupation = std::move(m_occupation),
                                    mean = model.m_mean, measurement = model.m_meanMeasurement, id] {
            const auto engine = weak.lock();
            if (engine != nullptr && engine->m_bActive && engine->m_iState == MS_Ready) {
                engine->m_occupation = occupation;
                engine->GetModel()->m_mean = mean;
                engine->GetModel()->m_meanMeasurement = measurement;
                engine->GetModel()->GoOnFrom(*id);
                engine->SetState(state);
            }
        });
        m_pOwner->Reset();
        // The event's point must not take the id of the one set aside: an individual id is
        // switched off, and if there is none or that fails, the next id after the present one is
        // used.
        if (!model.IsIndividualId() || !m_pIdGenerator->ToggleIndividual()) {
            model.SetPointId(m_pIdGenerator->GetNext(model.GetPointId()));
        }
    }

    // The caller picks the kind of mean. Without a position yet the state stays at occupying and
    // only the wish to stop is noted; OnPositionUpdate() then finishes it. Otherwise the mean is
    // in the model before the observers are told, so they already read it as the current position.
    void EndOccupation(OccupationC::MeanT (OccupationC::*getMean)() const)
    {
        m_bStopAwaited = m_occupation.IsEmpty();
        if (m_bStopAwaited) {
            return;
        }
        const OccupationC::MeanT mean = (m_occupation.*getMean)();
        SurveyModelC& model = *GetModel();
        model.m_mean = mean.m_position;
        model.m_meanMeasurement = mean.m_data;
        SetState(MS_Occupied);
        model.m_positionSubject.Notify(0);
    }

    MeasurementC* m_pOwner;
    GUI::ModelHandlerC m_model;
    // Only keeps the reference here, as m_occupation is constructed after it.
    ResultsC m_results{m_occupation};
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
        // Keeps the engine, and this observer with it, alive if the owner is destroyed during its
        // own call.
        const auto self = shared_from_this();
        m_pOwner->OnPositionUpdate(code, data);
    }};
    OBS::ObserverC m_events{[this](int code, int input) {
        const auto self = shared_from_this();
        const ReceiverC::EventDataT event = ReceiverC::Get().GetEvent();
        GetModel()->GetEventInput(input) = {static_cast<std::uint16_t>(event.m_uCount),
                                            static_cast<std::uint16_t>(event.m_uWeek), event.m_uMilliseconds,
                                            event.m_uNanoseconds};
        // The event's position stands in for the live one while the owner handles the event, so
        // that Store() finds it; TakePosition() follows only afterwards.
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
    // Made anew for the model, so a pointer got earlier from GetIdGenerator() is no longer valid.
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
        // A mean left in the model would go on hiding the live position.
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
    // Only the missing id is reported here; without a position it fails silently.
    if (!IsOnHold() && GetSurveyModel()->GetPointId().IsEmpty()) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_LineMissing, StringC(0, HT_PointId)));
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
    if (GetMeasState() == MS_Occupying) {
        return false;
    }
    if (model->m_position.IsEmpty() || SIM::WorldC::Get().IsRefused("StartOccupation")) {
        GUI::ShowInfoText(StringC(0, ReceiverC::Get().IsConnected() ? HT_NoGnssPosition : HT_NoReceiver));
        return false;
    }
    Reset();  // the last position may be from before the pole was set down
    // The antenna is fixed at the start: Add() writes it into the data of each position, whatever
    // is configured meanwhile.
    m_pEngine->m_occupation = OccupationC(model->GetAntenna());
    m_pEngine->SetState(MS_Occupying);
    return true;
}

bool MeasurementC::HoldPosition()
{
    SurveyModelC& model = *GetSurveyModel();
    // When nothing runs, an occupation of the last position alone is made, which the second step
    // ends at once. Without a position nothing changes, and an occupation that has already ended
    // keeps its mean.
    if (GetMeasState() == MS_Ready && !model.m_position.IsEmpty()) {
        m_pEngine->m_occupation = OccupationC(model.GetAntenna());
        m_pEngine->m_occupation.Add(model.m_position, model.m_measurement);
        m_pEngine->SetState(MS_Occupying);
    }
    if (GetMeasState() == MS_Occupying) {
        m_pEngine->EndOccupation(&OccupationC::GetMeanAroundNewest);
    }
    return true;
}

bool MeasurementC::StopOccupation()
{
    // Comes before the state is looked at, because GoOn() needs it in state 3 too, where the rest
    // does nothing.
    m_pEngine->m_occupation.Keep();
    if (GetMeasState() != MS_Occupying) {
        return true;
    }
    m_pEngine->EndOccupation(&OccupationC::GetMean);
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

void MeasurementC::GoOn()
{
    switch (GetMeasState()) {
        case MS_Ready:
            StartOccupation();
            break;
        case MS_Occupying:
            StopOccupation();
            break;
        default:
            StopOccupation();  // the mean stays, though the pole moves while a question is open
            Store();
    }
}

StringC MeasurementC::GetGoOnText() const
{
    const int state = GetMeasState();
    return StringC(0, state == MS_Ready ? HT_Measure : state == MS_Occupying ? HT_Stop : HT_Store);
}

void MeasurementC::Reset(int)
{
    // With the mean gone, the model's current position is the live one again.
    GetSurveyModel()->m_mean = {};
    m_pEngine->m_occupation = {};
    m_pEngine->m_bStopAwaited = false;
    m_pEngine->SetState(MS_Ready);
}

bool MeasurementC::Store()
{
    // A failure leaves state, mean and id as they are, so the user can try again; only a
    // successful store moves on to the next id.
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
    // The limit is four times the quality of the last stand, kept between 0.05 and 0.5 metres:
    // 0.02 gives 0.08, while 0.005 gives 0.05. Reset() makes the state ready, so this position
    // isn't added to anything.
    if (GetMeasState() == MS_Occupied && m_pEngine->m_occupation.IsGivenUp(position)) {
        Reset();  // or the next point would be stored where that one lies
        GUI::ShowInfoText(StringC(0, HT_PoleMoved));
    }
    if (GetMeasState() != MS_Occupying) {
        return;
    }
    if (!position.IsEmpty()) {
        m_pEngine->m_occupation.Add(position, GetSurveyModel()->m_measurement);
    }
    // The stop came before any position. The first one has just been added, so StopOccupation()
    // now finds it and ends with a mean of that one; an empty one drops the occupation instead.
    if (m_pEngine->m_bStopAwaited) {
        position.IsEmpty() ? Reset() : static_cast<void>(StopOccupation());
    }
}

}  // namespace GBL
