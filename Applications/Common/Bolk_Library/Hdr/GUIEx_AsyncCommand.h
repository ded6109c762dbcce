#pragma once

#include "OBS_Observer.h"
#include "OBS_Subject.h"

namespace GUIEx {

/// Work that runs after the handler that asked for it has returned: once for each Post, never after the command has
/// been deleted.
class AsyncCommand {
public:
    AsyncCommand() : m_observer([this](int event, int parameter) { Execute(event, parameter); })
    {
        m_observer.Attach(&m_subject);
    }
    virtual ~AsyncCommand() = default;

    AsyncCommand(const AsyncCommand&) = delete;
    AsyncCommand& operator=(const AsyncCommand&) = delete;

    virtual void Post(int event, int parameter) { m_subject.Post(event, parameter); }
    virtual void Execute(int event, int parameter) = 0;

private:
    OBS::ObserverC m_observer;
    OBS::SubjectC m_subject;
};

}  // namespace GUIEx
