#pragma once

#include "API_Export.h"
#include "OBS_Subject.h"

namespace ABL {

/// What applications tell each other through the host.
class VELLOR_EXPORT ApplicationManagerC {
public:
    enum EventT {
        AE_JobDataChanged = 600,     ///< job data may have changed, lists read again
        AE_MeasConfigChanged = 604,  ///< another measuring configuration is in force on the instrument
    };

    static ApplicationManagerC* Instance();

    /// (application id, 0), after OnInitApplication.
    OBS::SubjectC* GetStartedSubject() { return &m_startedSubject; }
    /// (application id, 0), after the application has gone and the one underneath is active again.
    OBS::SubjectC* GetClosedSubject() { return &m_closedSubject; }
    /// Events by number.
    OBS::SubjectC* GetSubject() { return &m_subject; }

private:
    ApplicationManagerC() = default;

    OBS::SubjectC m_startedSubject;
    OBS::SubjectC m_closedSubject;
    OBS::SubjectC m_subject;
};

}  // namespace ABL
