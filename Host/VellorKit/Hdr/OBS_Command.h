#pragma once

#include "API_Export.h"
#include "BSS_TSK_MsgObject.h"
#include "OBS_Param0.h"

#include <memory>
#include <vector>

namespace OBS {

class ObserverC;

/// Receiver of notifications, first or second base of screens, lines and models.
class VELLOR_EXPORT CommandC {
public:
    CommandC() = default;
    CommandC(const CommandC&) {}  ///< observers stay with the one that they were made for
    CommandC& operator=(const CommandC&) { return *this; }

    virtual ~CommandC();
    /// Calls the bound member.
    virtual void execute(Param0T method, int code, int data, const std::shared_ptr<BSS::TSK::MsgObjectI>& message);

    template <class T>
    static Param0T methodToParam(void (T::*method)(int, int))
    {
        return OBS::methodToParam(method);
    }
    template <class T>
    static Param0T methodToParamSp(void (T::*method)(int, int, const std::shared_ptr<BSS::TSK::MsgObjectI>&))
    {
        return OBS::methodToParamSp(method);
    }

    bool IsBeingCalled() const { return m_pCalls != nullptr; }  ///< by one of its observers

private:
    friend class ObserverC;
    struct CallT;
    std::vector<ObserverC*> m_observers;  ///< those that call this command
    CallT* m_pCalls = nullptr;            ///< the running calls, innermost first
};

}  // namespace OBS
