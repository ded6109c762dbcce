#pragma once

#include "API_Export.h"
#include "BSS_TSK_MsgObject.h"

#include <cstddef>
#include <memory>
#include <vector>

namespace OBS {

class ObserverC;

/// Source of notifications.
class VELLOR_EXPORT SubjectC {
public:
    SubjectC();
    ~SubjectC();

    SubjectC(const SubjectC&) = delete;
    SubjectC& operator=(const SubjectC&) = delete;

    /// Calls all observers before it returns, in the order in which they were attached. Everything may happen inside:
    /// one attached meanwhile is not called, one detached meanwhile neither.
    void Notify(int code, int data = 0, const std::shared_ptr<BSS::TSK::MsgObjectI>& message = {});

    /// The same from the event loop, once for each call and in order; from any thread. Dropped when the subject dies.
    void Post(int code, int data = 0, const std::shared_ptr<BSS::TSK::MsgObjectI>& message = {});

private:
    friend class ObserverC;
    struct CallT;

    void Remove(ObserverC* observer);
    void CloseGaps();  ///< unless a notification runs

    std::vector<ObserverC*> m_observers;  ///< null where one was detached while a call runs
    bool m_bGaps = false;
    CallT* m_pCalls = nullptr;           ///< the running notifications, innermost first
    std::shared_ptr<SubjectC*> m_pSelf;  ///< lets a posted notification find out whether the subject still lives
};

}  // namespace OBS
