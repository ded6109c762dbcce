#pragma once

#include "API_Export.h"
#include "GUI_ComboLineCtrl.h"

namespace ODM {
class DbDatabaseC;
}

namespace STO {

/// Choice of a line of the job. The text is the line's name.
class VELLOR_EXPORT ManageReferenceCtrlC : public GUI::ComboLineCtrlC {
public:
    explicit ManageReferenceCtrlC(ODM::DbDatabaseC* job);
};

}  // namespace STO
