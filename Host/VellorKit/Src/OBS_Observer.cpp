/*
 * Ties observers to subjects and runs an observer's method or function when a subject notifies.
 * Attach writes the link into the lists of both sides and Detach takes it out of both, so
 * whichever dies first can unhook itself from the other. Call takes the command if there is one,
 * otherwise the function.
 */
#include "OBS_Observer.h"

#include "OBS_CommandCall.h"
#include "OBS_Subject.h"

namespace OBS {

ObserverC::ObserverC(Param0T method, CommandC* command, int) : m_method(method), m_pCommand(command)
{
    if (m_pCommand != nullptr) {
        m_pCommand->m_observers.push_back(this);
    }
}

ObserverC::ObserverC(std::function<void(int, int)> function)
    : m_pFunction(std::make_shared<const std::function<void(int, int)>>(std::move(function)))
{
}

ObserverC::~ObserverC()
{
    Detach();
    if (m_pCommand != nullptr) {
        std::erase(m_pCommand->m_observers, this);
    }
}

void ObserverC::Attach(SubjectC* subject)
{
    if (subject != nullptr && std::ranges::find(m_subjects, subject) == m_subjects.end()) {
        m_subjects.push_back(subject);
        subject->m_observers.push_back(this);
    }
}

void ObserverC::Detach()
{
    // The call erases the subject from m_subjects, which is what ends the loop.
    while (!m_subjects.empty()) {
        Detach(m_subjects.back());
    }
}

void ObserverC::Detach(SubjectC* subject)
{
    if (std::erase(m_subjects, subject) > 0) {
        subject->Remove(this);
    }
}

void ObserverC::Call(int code, int data, const std::shared_ptr<BSS::TSK::MsgObjectI>& message)
{
    // Nothing of this object is used after the call: it may be gone.
    if (m_pCommand != nullptr) {
        const CommandC::CallT call(m_pCommand);
        m_pCommand->execute(m_method, code, data, message);
    } else if (m_pFunction != nullptr && *m_pFunction) {
        // This copy keeps the function alive while it runs, even when it deletes the observer.
        const auto function = m_pFunction;
        (*function)(code, data);
    }
}

}  // namespace OBS
