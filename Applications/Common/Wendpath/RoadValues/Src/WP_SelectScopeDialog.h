#pragma once

#include "GMP_RefCountPtr.h"
#include "GUI_TableDialog.h"
#include "RCL_Collection.h"
#include "RCL_Scope.h"

namespace GUI {
class ListMultiColCtrlC;
}

namespace WP {

/// The places where a line has one and the same chainage, a row for each.
class SelectScopeDialogC : public GUI::TableDialogC {
public:
    /// @param selectedId scope of the row to begin with, or RCL::ChainageC::NO_SCOPE
    SelectScopeDialogC(const RCL::CollectionC<GMP::RefCountPtrC<RCL::ScopeC>>& scopes, unsigned short selectedId);

    unsigned short GetSelectedScopeId() const;

    void OnF1Pressed() override;

private:
    enum ColumnT { COL_Number = 0, COL_Ahead = 1, COL_End = 2, COL_Back = 3 };

    GUI::ListMultiColCtrlC* m_pList;  ///< of the dialog
    unsigned m_uCount;
};

}  // namespace WP
