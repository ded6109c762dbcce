#pragma once

#include "API_Export.h"

namespace TBL {

enum HandlerAnswerT {
    HK_NotTreated = 0,  ///< logged, and a notice instead of a message
    HK_ErrorMsgOk = 1,
    HK_ErrorInProcess = 4,
    HK_ErrorIgnored = 5,
};

/// What happens when a measurement fails. The handler enabled last is asked, before OnTargetPointMeasFinished(1), which
/// waits for its return; further errors can arrive while it shows a message.
class VELLOR_EXPORT MeasErrorHandlerC {
public:
    /// @param messageSeconds after which the host's message closes by itself; 65535 = never
    explicit MeasErrorHandlerC(int messageSeconds = 65535) : m_iMessageSeconds(messageSeconds) {}
    virtual ~MeasErrorHandlerC();
    MeasErrorHandlerC(const MeasErrorHandlerC&) = delete;
    MeasErrorHandlerC& operator=(const MeasErrorHandlerC&) = delete;

    /// Base: shows the host's message for the code.
    /// @param code TPI::MeasErrorT @param kind its kind @param target SurveyModelC::TargetT
    virtual int HandleMeasError(unsigned code, unsigned kind, int target);
    virtual void Enable();
    virtual void Disable();

    /// Asks the one enabled last, or does as the base.
    static int Handle(unsigned code, unsigned kind, int target);

private:
    int m_iMessageSeconds;
};

}  // namespace TBL
