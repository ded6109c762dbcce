#include "FWT_ComCommands.h"

#include "API_HostTexts.h"
#include "FWT_ComAdapter.h"
#include "FWT_MeasurementEngine.h"
#include "FWT_Message.h"
#include "FWT_MonitoringSet.h"
#include "FWT_ResectionSet.h"
#include "FWT_StationState.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUI_Message.h"

#include <cmath>

namespace FWT {
namespace {

class Command : public ComCommandI {
public:
    explicit Command(unsigned short id) : m_uId(id) {}
    unsigned short GetMessageId() const final { return m_uId; }
    bool CanProcess(const Message&) const override { return true; }

private:
    unsigned short m_uId;
};

class StateCommand : public Command {
public:
    StateCommand(unsigned short id, StationState& state) : Command(id), m_state(state) {}

protected:
    StationState& m_state;
};

class CmdPing : public Command {
public:
    CmdPing() : Command(Message::MSG_Ping) {}
    void Process(Message& message) override { message.PackAck(Accepted); }
};

class CmdMeasuringState : public StateCommand {
public:
    explicit CmdMeasuringState(StationState& state) : StateCommand(Message::MSG_MeasuringState, state) {}
    void Process(Message& message) override
    {
        Message::PackMeasuringState(message, m_state.m_strSetName, m_state.m_iMeasuringState, m_state.m_iSetKind);
    }
};

class CmdApplicationState : public StateCommand {
public:
    explicit CmdApplicationState(StationState& state) : StateCommand(Message::MSG_AppState, state) {}
    void Process(Message& message) override
    {
        int wanted = 0;
        if (!message.IsSetter()) {
            Message::PackApplicationState(message, m_state.m_iAppState);
        } else if (m_state.m_pChanger == nullptr) {
            message.PackAck(InvalidOperation);
        } else if (!Message::UnPackApplicationState(message, wanted)) {
            message.PackAck(UndefinedError);
        } else {
            m_state.m_pChanger->ChangeAppState(message, wanted);
        }
    }
};

/// The set, then with each further request one of its positions.
template <class SetT>
class SetQuery {
public:
    using PackSetT = void (*)(Message&, const SetT&);
    using PackPositionT = void (*)(Message&, const Position&);
    using SetPtrT = std::shared_ptr<const SetT>;

    SetQuery(const SetPtrT& set, PackSetT packSet, PackPositionT packPosition)
        : m_spSet(set), m_packSet(packSet), m_packPosition(packPosition)
    {
    }
    void AnswerSet(Message& message)
    {
        m_spAsked = m_spSet;
        m_iNext = 0;
        if (m_spAsked == nullptr) {
            message.PackAck(InvalidOperation);
        } else {
            m_packSet(message, *m_spAsked);
        }
    }
    void AnswerPosition(Message& message)
    {
        if (m_spAsked == nullptr || m_iNext >= m_spAsked->GetCollection()->Count()) {
            message.PackAck(InvalidOperation);
        } else {
            m_packPosition(message, **(m_spAsked->GetCollection()->begin() + m_iNext++));
        }
    }

private:
    const SetPtrT& m_spSet;  ///< the present one
    PackSetT m_packSet;
    PackPositionT m_packPosition;
    SetPtrT m_spAsked;
    int m_iNext = 0;
};

/// Setters are for whoever takes new sets.
template <class SetT>
class CmdSetQuery : public Command {
public:
    using QueryPtrT = std::shared_ptr<SetQuery<SetT>>;
    using AnswerT = void (SetQuery<SetT>::*)(Message&);

    CmdSetQuery(unsigned short id, QueryPtrT query, AnswerT answer)
        : Command(id), m_spQuery(std::move(query)), m_answer(answer)
    {
    }
    bool CanProcess(const Message& message) const override { return !message.IsSetter() && !message.IsResponse(); }
    void Process(Message& message) override { (*m_spQuery.*m_answer)(message); }

private:
    QueryPtrT m_spQuery;
    AnswerT m_answer;
};

class CmdReflectorNames : public Command {
public:
    CmdReflectorNames() : Command(Message::MSG_ReflectorNames) {}
    void Process(Message& message) override { Message::PackReflectorNames(message); }
};

/// An office that missed the acknowledgement asks again within seconds. That must not pause and go on at once, or skip
/// two positions.
class MeasurementEngineCommand : public StateCommand {
public:
    using StateCommand::StateCommand;
    bool CanProcess(const Message&) const override { return m_state.m_pEngine != nullptr; }
    void Process(Message& message) override
    {
        if (!IsRepeated(message.GetTransactionId())) {
            Steer(*m_state.m_pEngine);
        }
        message.PackAck(Accepted);
    }

protected:
    virtual void Steer(MeasurementEngineI& engine) = 0;

private:
    bool IsRepeated(unsigned short transaction)
    {
        constexpr double patience = 10.0 / 86400.0;
        const double before = std::exchange(m_dTime, GMAT::Now());
        return std::exchange(m_uTransaction, transaction) == transaction && transaction != 0 &&
               std::abs(m_dTime - before) < patience;
    }

    unsigned short m_uTransaction = 0;
    double m_dTime = 0.0;
};

class CmdStop : public MeasurementEngineCommand {
public:
    explicit CmdStop(StationState& state) : MeasurementEngineCommand(Message::MSG_Stop, state) {}

private:
    void Steer(MeasurementEngineI& engine) override
    {
        GUI::ShowInfoText(StringC(0, HT_Stop));
        engine.Stop();
    }
};

class CmdSkip : public MeasurementEngineCommand {
public:
    explicit CmdSkip(StationState& state) : MeasurementEngineCommand(Message::MSG_Skip, state) {}

private:
    void Steer(MeasurementEngineI& engine) override
    {
        GUI::ShowInfoText(StringC(AT_AppId, K_FWT_SKIP));
        engine.Skip();
    }
};

class CmdPauseResume : public MeasurementEngineCommand {
public:
    explicit CmdPauseResume(StationState& state) : MeasurementEngineCommand(Message::MSG_PauseResume, state) {}

private:
    void Steer(MeasurementEngineI& engine) override
    {
        const bool isPaused = engine.GetState() == MeasurementEngineI::S_Paused;
        GUI::ShowInfoText(StringC(0, isPaused ? HT_Resume : HT_Pause));
        isPaused ? engine.Resume() : engine.Pause();
    }
};

class CmdCloseModalDialog : public Command {
public:
    explicit CmdCloseModalDialog(GUIEx::MessageAutocloser& messages)
        : Command(Message::MSG_PressFunctionKey), m_messages(messages)
    {
    }
    void Process(Message& message) override
    {
        int key = 0;
        if (!Message::UnPackPressFunctionKey(message, key)) {
            message.PackAck(UndefinedError);
        } else {
            message.PackAck(m_messages.PressFunctionKey(key) ? Accepted : IllegalValue);
        }
    }

private:
    GUIEx::MessageAutocloser& m_messages;
};

class CommandProcessor : public Command {
public:
    CommandProcessor(unsigned short id, ComMessageProcessorI& processor) : Command(id), m_processor(processor) {}
    void Process(Message& message) override { m_processor.ProcessMsg(message); }

private:
    ComMessageProcessorI& m_processor;
};

}  // namespace

std::vector<std::unique_ptr<ComCommandI>> MakeCommands(StationState& state)
{
    using MonitoringQueryT = SetQuery<MonitoringSet>;
    using ResectionQueryT = SetQuery<ResectionSet>;
    const auto monitoring = std::make_shared<MonitoringQueryT>(state.m_spMonitoringSet, Message::PackMonitoringSet,
                                                               Message::PackMonitoringPosition);
    const auto resection = std::make_shared<ResectionQueryT>(state.m_spResectionSet, Message::PackResectionSet,
                                                             Message::PackResectionPosition);
    std::vector<std::unique_ptr<ComCommandI>> commands;
    commands.push_back(std::make_unique<CmdPing>());
    commands.push_back(std::make_unique<CmdMeasuringState>(state));
    commands.push_back(std::make_unique<CmdApplicationState>(state));
    commands.push_back(std::make_unique<CmdSetQuery<MonitoringSet>>(Message::MSG_MonitoringSet, monitoring,
                                                                    &MonitoringQueryT::AnswerSet));
    commands.push_back(std::make_unique<CmdSetQuery<MonitoringSet>>(Message::MSG_MonitoringPosition, monitoring,
                                                                    &MonitoringQueryT::AnswerPosition));
    commands.push_back(
        std::make_unique<CmdSetQuery<ResectionSet>>(Message::MSG_ResectionSet, resection, &ResectionQueryT::AnswerSet));
    commands.push_back(std::make_unique<CmdSetQuery<ResectionSet>>(Message::MSG_ResectionPosition, resection,
                                                                   &ResectionQueryT::AnswerPosition));
    commands.push_back(std::make_unique<CmdReflectorNames>());
    commands.push_back(std::make_unique<CmdStop>(state));
    commands.push_back(std::make_unique<CmdSkip>(state));
    commands.push_back(std::make_unique<CmdPauseResume>(state));
    return commands;
}

std::unique_ptr<ComCommandI> MakeCloseModalDialog(GUIEx::MessageAutocloser& messages)
{
    return std::make_unique<CmdCloseModalDialog>(messages);
}

std::unique_ptr<ComCommandI> MakeCommandProcessor(unsigned short id, ComMessageProcessorI& processor)
{
    return std::make_unique<CommandProcessor>(id, processor);
}

}  // namespace FWT
