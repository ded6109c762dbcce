/*
 * Lets the user choose a column in a field whose drop-down list is the whole table of columns.
 * Field and table share one iterator, so a step in the table also moves the field, and closing the
 * table without confirming has to move it back. When the model's columns change, the box first
 * finds its place again and reports a replaced column with a later event.
 */
#include "GRD_DataManagementColumnCtrl.h"

#include "API_Assert.h"
#include "GRD_AppModel.h"
#include "GRD_ColumnListIterator.h"
#include "GRD_ColumnTable.h"
#include "GUI_ExitCode.h"

#include <utility>

namespace GRD {

DataManagementColumnComboBox::DataManagementColumnComboBox(ColumnVecT* columns, GUI::ModelC* model)
    : m_pColumns(std::make_unique<ColumnListIterator>())
{
    m_pColumns->SetVector(columns);
    ControllerC::SetModel(model);
    // With another kind of model the field still works but doesn't follow changes of the columns.
    if (auto* appModel = dynamic_cast<AppModel*>(model)) {
        m_columnsObserver.Attach(appModel->GetColumnsSubject());
    }
    UpdateShownText();
}

DataManagementColumnComboBox::~DataManagementColumnComboBox() = default;

GUI::ListIteratorC* DataManagementColumnComboBox::GetListIterator()
{
    return m_pColumns.get();
}

/// Where the shown one stands by now. A point that was measured again is the mean of both, which is another record.
void DataManagementColumnComboBox::FindShownRow()
{
    // The unique text is tried first, then the plain one, which can still match a record that was
    // replaced. Reset comes when both fail.
    if (!m_pColumns->FindItem(GetSelectedStr(true)) && !m_pColumns->Search(GetSelectedStr())) {
        m_pColumns->Reset();
    }
}

void DataManagementColumnComboBox::FindColumn()
{
    const StringC before = GetSelectedStr(true);
    FindShownRow();
    UpdateShownText();
    // Collected with |= so that a second search can't wipe out a replacement not yet reported. A
    // field that showed nothing has lost nothing.
    m_bReplaced |= GetSelectedStr(true) != before && !before.IsEmpty();
}

void DataManagementColumnComboBox::OnColumnsChanged(int event)
{
    if (event == AppModel::CE_Find) {
        // CE_Find just repositions; observers hear of it with the next other event, and the
        // exchange makes sure they hear once.
        FindColumn();
    } else if (std::exchange(m_bReplaced, false)) {
        RaiseEvent(GUI::EV_Chosen);
    }
}

GUI::TableDialogC* DataManagementColumnComboBox::OpenSelection()
{
    // Kept to tell on closing whether the choice has changed.
    m_selectedBeforeOpenTable = GetSelectedStr(true);
    auto table = std::make_unique<DataManagementColumnController>(m_pColumns.get());
    table->SetModel(ControllerC::GetModel());
    Open(CTL_DataManagement, std::move(table));
    return nullptr;
}

void DataManagementColumnComboBox::OnActiveControllerClosed(int id, int exitCode)
{
    if (exitCode != EC_KEY_CONT) {
        FindShownRow();
    }
    UpdateShownText();
    // Whoever handles EV_Chosen may destroy this box, so the mark is taken before and tested
    // before members are used again.
    const auto life = GetLifeMark();
    if (GetSelectedStr(true) != m_selectedBeforeOpenTable) {
        RaiseEvent(GUI::EV_Chosen);
    }
    if (!life.expired()) {
        ControllerC::OnActiveControllerClosed(id, exitCode);
    }
}

DataManagementColumnComboLine::DataManagementColumnComboLine(ColumnVecT* columns, GUI::ModelC* model)
    : ComboLineCtrlC(GUI::IC_ComboBoxDyn), m_pBox(new DataManagementColumnComboBox(columns, model))
{
    VERIFY(SetInputCtrl(m_pBox, GUI::IC_ComboBoxDyn));
}

ColumnListIterator& DataManagementColumnComboLine::GetColumnListIterator() const
{
    return m_pBox->GetCurrentListIterator();
}

ColumnPtrT DataManagementColumnComboLine::GetColumn() const
{
    return GetColumnListIterator().IsEmpty() ? nullptr : GetColumnListIterator().GetCurrentItem();
}

bool DataManagementColumnComboLine::SelectColumn(const StringC& key)
{
    const bool isFound = GetColumnListIterator().FindItem(key);
    if (isFound) {
        m_pBox->UpdateShownText();
    }
    return isFound;
}

bool DataManagementColumnComboLine::Next()
{
    const bool isMoved = GetColumnListIterator().Advance();
    // Also refreshed when there was no step, which leaves the same column shown.
    m_pBox->UpdateShownText();
    return isMoved;
}

}  // namespace GRD
