#pragma once

#include "API_Export.h"
#include "GUI_ActivateListener.h"

namespace ABL {

/// While its application is in front, nobody can switch between total station and GNSS receiver.
class VELLOR_EXPORT LockActiveMeasSysC : public GUI::ActivateListenerI {
public:
    LockActiveMeasSysC() = default;
    ~LockActiveMeasSysC() override;

    LockActiveMeasSysC(const LockActiveMeasSysC&) = delete;
    LockActiveMeasSysC& operator=(const LockActiveMeasSysC&) = delete;

    void OnActivate() override;
    void OnDeactivate() override;

private:
    bool m_bLocked = false;
};

}  // namespace ABL
