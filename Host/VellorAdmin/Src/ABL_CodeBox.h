#pragma once

#include "GUI_ComboLineCtrl.h"
#include "ODM_DbCodeDescriptor.h"

namespace ABL {

/// Choice among the codes of a job, "-----" for none. Takes any other name as well.
class CodeLineC : public GUI::ComboLineCtrlC {
public:
    explicit CodeLineC(int id);

    void SetJob(ODM::DbDatabaseC* job, int kind = ODM::DbCodeDescriptorC::CK_Point);
    StringC GetCode() const;  ///< empty for none
    /// Takes a name that the job lacks as well, or the code of an old point would be lost.
    void SelectCode(const StringC& name);

private:
    class BoxC;
    BoxC* m_pBox;  ///< held by the line
};

/// Gives the owner this code in place of the one it has; an empty name takes it away. Inside the caller's transaction.
void StoreCode(const ODM::DbObjectC& owner, const StringC& name, int kind = ODM::DbCodeDescriptorC::CK_Point);

}  // namespace ABL
