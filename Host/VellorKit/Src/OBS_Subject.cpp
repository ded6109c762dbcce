/*
 * Notifies observers in the order in which they were attached, and lets them attach, detach, die
 * or delete the subject while that goes on. Each running Notify puts a CallT on the chain at
 * m_pCalls. While the chain isn't empty, a removed observer leaves a null in the list, so that the
 * indices of the loops stay valid; the outermost call closes these gaps when it ends. Post runs
 * Notify later, from the event loop.
 */
#include "OBS_Subject.h"

#include "OBS_Observer.h"
#include "OS_EventLoop.h"

namespace OBS {

/// A running notification, on the stack of Notify.
struct SubjectC::CallT {
    explicit CallT(SubjectC* subject) : m_pSubject(subject), m_pOuter(subject->m_pCalls) { subject->m_pCalls = this; }
    ~CallT()
    {
        if (m_pSubject != nullptr) {
            m_pSubject->m_pCalls = m_pOuter;
            m_pSubject->CloseGaps();
        }
    }

    SubjectC* m_pSubject;  ///< null when it died inside the call
    CallT* m_pOuter;
};

SubjectC::SubjectC() : m_pSelf(std::make_shared<SubjectC*>(this)) {}

SubjectC::~SubjectC()
{
    *m_pSelf = nullptr;
    for (CallT* call = m_pCalls; call != nullptr; call = call->m_pOuter) {
        call->m_pSubject = nullptr;
    }
    for (ObserverC* observer : m_observers) {
        if (observer != nullptr) {
            std::erase(observer->m_subjects, this);
        }
    }
}

void SubjectC::Notify(int code, int data, const std::shared_ptr<BSS::TSK::MsgObjectI>& message)
{
    CallT call(this);
    // Those attached meanwhile stand behind the end; those detached have left an empty place.
    const std::size_t count = m_observers.size();
    for (std::size_t i = 0; i < count; ++i) {
        if (ObserverC* observer = m_observers[i]) {
            observer->Call(code, data, message);
            if (call.m_pSubject == nullptr) {
                return;
            }
        }
    }
}

void SubjectC::Post(int code, int data, const std::shared_ptr<BSS::TSK::MsgObjectI>& message)
{
    // The event holds m_pSelf instead of this: the destructor nulls the pointer in it, and an
    // event that comes later does nothing.
    OS::EventLoopC::Get().Post([self = m_pSelf, code, data, message] {
        if (*self != nullptr) {
            (*self)->Notify(code, data, message);
        }
    });
}

void SubjectC::Remove(ObserverC* observer)
{
    *std::ranges::find(m_observers, observer) = nullptr;
    m_bGaps = true;
    CloseGaps();
}

void SubjectC::CloseGaps()
{
    if (m_pCalls == nullptr && m_bGaps) {
        std::erase(m_observers, nullptr);
        m_bGaps = false;
    }
}

}  // namespace OBS
