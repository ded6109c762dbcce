#pragma once

#include "OBS_Observer.h"
#include "OBS_Subject.h"
#include "RCL_Chainage.h"

namespace WP {

/// Keeps the chainage whose scope the user is asked for.
class SelectScopeBaseC {
public:
    static constexpr int DLG_SelectScope = 17;

    SelectScopeBaseC();
    SelectScopeBaseC(const SelectScopeBaseC&) = delete;
    SelectScopeBaseC& operator=(const SelectScopeBaseC&) = delete;
    virtual ~SelectScopeBaseC() = default;

    const RCL::ChainageC& GetSelectedChainage() const { return m_pendingChainage; }
    /// (0, DLG_SelectScope) once the user has chosen.
    OBS::SubjectC& GetScopeSelectionSubject() { return m_subject; }

protected:
    /// A chainage that has its scope from the list now.
    virtual void OnChainageChecked(const RCL::ChainageC&) {}
    void SetPendingChainage(const RCL::ChainageC& chainage) { m_pendingChainage = chainage; }

private:
    void OnSelectScopeDlgClosed(int, int dialogId);

    RCL::ChainageC m_pendingChainage;
    OBS::SubjectC m_subject;
    OBS::ObserverC m_observer;
};

}  // namespace WP
