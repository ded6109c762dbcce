/*
 * Keeps a chainage while its scope is being chosen and delivers it once. It is taken out before
 * OnChainageChecked, so that call may leave a new one pending.
 */
#include "WP_SelectScopeBase.h"

#include <utility>

namespace WP {

SelectScopeBaseC::SelectScopeBaseC()
    : m_observer([this](int code, int dialogId) { OnSelectScopeDlgClosed(code, dialogId); })
{
    m_observer.Attach(&m_subject);
}

void SelectScopeBaseC::OnSelectScopeDlgClosed(int, int dialogId)
{
    const RCL::ChainageC chainage = std::exchange(m_pendingChainage, RCL::ChainageC());
    if (dialogId == DLG_SelectScope && chainage.IsValid()) {
        OnChainageChecked(chainage);
    }
}

}  // namespace WP
