#pragma once

#include "GRD_Column.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace GRD {

class ColumnListIterator;

/// The box of a column field; its list is the table of columns.
class DataManagementColumnComboBox : public GUI::ComboBoxDynCtrlC, public GUI::ControllerC {
public:
    enum ControllerIdT { CTL_DataManagement = 1 };

    DataManagementColumnComboBox(ColumnVecT* columns, GUI::ModelC* model);
    ~DataManagementColumnComboBox() override;

    ColumnListIterator& GetCurrentListIterator() const { return *m_pColumns; }

    GUI::ListIteratorC* GetListIterator() override;
    void PositionList(int = 0) override {}  ///< a field begins where its page wants it
    GUI::TableDialogC* OpenSelection() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    void FindShownRow();
    void FindColumn();
    void OnColumnsChanged(int event);

    std::unique_ptr<ColumnListIterator> m_pColumns;
    StringC m_selectedBeforeOpenTable;
    bool m_bReplaced = false;  ///< the shown column is gone, another one stands in its place
    OBS::ObserverC m_columnsObserver{[this](int event, int) { OnColumnsChanged(event); }};
};

/// Choice of a column. Tells its observers GUI::EV_Chosen, also when the chosen column was deleted and another one took
/// its place.
class DataManagementColumnComboLine : public GUI::ComboLineCtrlC {
public:
    /// @param columns one of the model's lists
    /// @param model the AppModel
    DataManagementColumnComboLine(ColumnVecT* columns, GUI::ModelC* model);

    ColumnListIterator& GetColumnListIterator() const;
    ColumnPtrT GetColumn() const;  ///< null in an empty list
    /// By its unique text; false and no change when it is not in the list.
    bool SelectColumn(const StringC& key);
    bool Next();  ///< false at the end, no step

private:
    DataManagementColumnComboBox* m_pBox;  ///< held by the line
};

}  // namespace GRD
