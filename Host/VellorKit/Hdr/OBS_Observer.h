#pragma once

#include "API_Export.h"
#include "OBS_Param0.h"

#include <functional>
#include <memory>
#include <vector>

namespace OBS {

class CommandC;
class SubjectC;

/// A subscription, to several subjects at once if need be. Subject, observer and command may die in any order.
class VELLOR_EXPORT ObserverC {
public:
    ObserverC(Param0T method, CommandC* command, int = 0);
    explicit ObserverC(std::function<void(int code, int data)> function);  ///< for classes without CommandC
    ~ObserverC();

    ObserverC(const ObserverC&) = delete;
    ObserverC& operator=(const ObserverC&) = delete;

    void Attach(SubjectC* subject);  ///< the same one twice counts once, null is ignored
    void Detach();                   ///< from all
    void Detach(SubjectC* subject);

private:
    friend class CommandC;
    friend class SubjectC;
    void Call(int code, int data, const std::shared_ptr<BSS::TSK::MsgObjectI>& message);

    Param0T m_method;
    CommandC* m_pCommand = nullptr;
    std::shared_ptr<const std::function<void(int, int)>> m_pFunction;  ///< a running one outlives its observer
    std::vector<SubjectC*> m_subjects;
};

}  // namespace OBS
