#pragma once

#include "API_Export.h"
#include "GUI_ListDynCtrl.h"

#include <memory>

namespace ODM {
class DbDatabaseC;
}

namespace ABL {

class DMSettingsC;
class PointListIteratorC;

class VELLOR_EXPORT PointListCtrlBaseC : public GUI::ListDynCtrlC {
public:
    enum ColumnT {
        colName = 0,
        colCode = 1,
        colNorthing = 2,
        colEasting = 3,
        colElevation = 4,
        col3DCQ = 5,
        colClass = 6,
        colTime = 7,
        colDate = 8,
    };
};

/// Table of points; fills the columns of these ids once they are added.
class VELLOR_EXPORT PointListCtrlC : public PointListCtrlBaseC {
public:
    /// Owns list and settings, and walks this very list, which the caller goes on using.
    PointListCtrlC(ODM::DbDatabaseC* job, PointListIteratorC* list, DMSettingsC* settings);
    ~PointListCtrlC() override;

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;
    GUI::ListIteratorC* GetListIterator() override;

private:
    ODM::DbDatabaseC* m_pJob;
    std::unique_ptr<PointListIteratorC> m_pList;
    std::unique_ptr<DMSettingsC> m_pSettings;
};

}  // namespace ABL
