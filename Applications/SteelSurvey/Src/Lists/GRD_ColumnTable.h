#pragma once

#include "GUI_Controller.h"
#include "GUI_ListDynCtrl.h"

namespace GRD {

class ColumnListIterator;

class DMColumnListDynControl : public GUI::ListDynCtrlC {
public:
    enum ColumnT {
        C_Name = 0,
        C_Easting = 1,
        C_Northing = 2,
        C_Height = 3,
        C_Code = 4,
        C_PointInfo = 5,
        C_Date = 6,
        C_Time = 7,
        C_StdEasting = 9,
        C_StdNorthing = 10,
        C_StdHeight = 11,
    };

    explicit DMColumnListDynControl(ColumnListIterator* columns);

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    ColumnListIterator* m_pColumns;  ///< the field's
};

/// All columns of a field: to choose, measure, edit and delete them. Moves the field's list to the chosen one.
class DataManagementColumnController : public GUI::ControllerC {
public:
    enum IdT { DLG_Table = 1, CTL_Edit = 1, CTL_New = 2 };

    explicit DataManagementColumnController(ColumnListIterator* columns);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;

private:
    void SetKeys();
    void ReloadColumns();

    ColumnListIterator* m_listItr;
    DMColumnListDynControl* m_pList;  ///< held by the dialog
};

}  // namespace GRD
