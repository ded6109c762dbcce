#pragma once

#include "GRD_Column.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"

namespace GRD {

class ColumnListIterator;

/// The box of a column field; its list is the table of columns.
class DataManagementColumnComboBox : public GUI::ComboBoxDynCtrlC, public GUI::ControllerC {
public:
    enum ControllerIdT { CTL_DataManagement = 1 };

    explicit DataManagementColumnComboBox(ColumnVecT* columns);
    ~DataManagementColumnComboBox() override;

    ColumnListIterator* GetCurrentListIterator() const { return m_pColumns.get(); }

    GUI::ListIteratorC* GetListIterator() override;
    GUI::TableDialogC* OpenSelection() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    std::unique_ptr<ColumnListIterator> m_pColumns;
    StringC m_selectedBeforeOpenTable;
};

/// Choice of a column. Tells its observers GUI::EV_Chosen.
class DataManagementColumnComboLine : public GUI::ComboLineCtrlC {
public:
    /// @param columns stay the caller's, mostly the model's
    DataManagementColumnComboLine(ColumnVecT* columns, GUI::ModelC* model);

    ColumnListIterator& GetIterator() const;
    ColumnPtrT GetColumn() const;  ///< null in an empty list
    /// After its columns were loaded anew. Shows the column of this key when there is one, else the first.
    void Reload(const StringC& key);
};

/// Null when the line is no column field.
ColumnListIterator* GetColumnListIterator(const GUI::CtrlC* line);

}  // namespace GRD
