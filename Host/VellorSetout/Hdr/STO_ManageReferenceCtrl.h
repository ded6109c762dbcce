#pragma once

#include "ABL_DataManagementPointCtrl.h"
#include "API_Export.h"

namespace STO {

/// Choice of a line of the job. The text is the line's name.
class VELLOR_EXPORT ManageReferenceCtrlC : public ABL::DataManagementLineCtrlC {
public:
    explicit ManageReferenceCtrlC(ODM::DbDatabaseC* job) : DataManagementLineCtrlC(job) {}
};

}  // namespace STO
