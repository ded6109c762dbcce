#pragma once

#include "GMP_RefCountPtr.h"
#include "GUI_Controller.h"
#include "RCL_Collection.h"
#include "RCL_Scope.h"
#include "WP_SelectScopeBase.h"

namespace RCL {
class StringlineC;
}

namespace WP {

/// Base of screens that take chainages. Where a line has chainage equations the same chainage can stand in several
/// places: the user then chooses one.
class SelectScopeControllerC : public SelectScopeBaseC, public GUI::ControllerC {
public:
    SelectScopeControllerC() = default;

    /// The line that this screen's chainages count on; null for none.
    virtual GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline() const = 0;

    void OnActiveDialogClosed(int id, int exitCode) override;

protected:
    /// True when the chainage can be used, now with its scope. False when the user chooses from a list: then
    /// OnChainageChecked follows, or nothing.
    bool CheckChainage(RCL::ChainageC& chainage);

private:
    using ScopesT = RCL::CollectionC<GMP::RefCountPtrC<RCL::ScopeC>>;
    /// The user has read it on the ground: there it stays the same.
    void MoveToScope(RCL::ChainageC& chainage, unsigned short id) const;
    bool AskForScope(RCL::ChainageC& chainage, const ScopesT& scopes);
    void OpenScopeList(const RCL::ChainageC& chainage, const ScopesT& scopes, unsigned short selectedId);
};

}  // namespace WP
