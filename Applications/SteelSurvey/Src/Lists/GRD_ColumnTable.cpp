/*
 * Shows the columns as a table with keys to measure, edit and delete them. The list control and
 * the controller use the same ColumnListIterator, so its current row is both the one being filled
 * and the one the keys act on. After a deletion or an edit the model is loaded again and the row
 * found by its key; then the list and the keys are refreshed. The chosen set of table columns is
 * stored on closing and loaded on the next start.
 */
#include "GRD_ColumnTable.h"

#include "ABL_DMPointFilterSetting.h"
#include "ABL_DataManagementController.h"
#include "ABL_PointCode.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointUse.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Record.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_ColumnListIterator.h"
#include "GRD_ColumnStatistics.h"
#include "GRD_Controllers.h"
#include "GRD_DataManagementColumn.h"
#include "GRD_Texts.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"
#include "GUI_TableDialog.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbError.h"
#include "ODM_PointInfo.h"
#include "UTL_UtilitySettings.h"

namespace GRD {
namespace {

constexpr int VIEW_ARCHIVE = 103;
constexpr unsigned VIEW_VERSION = 1;

struct ViewT {
    int m_iColumns = 0;  ///< which set of them the list shows

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        // The field is passed itself and not as a copy, so a visitor can read or write it. A new
        // field has to be added here too.
        return visit(m_iColumns);
    }
};

StringC FormatOrNone(double value)
{
    return GMP::IsNAN(value) ? StringC(0, HT_NoneShort) : GUI::FormatValue(value);
}

}  // namespace

DMColumnListDynControl::DMColumnListDynControl(ColumnListIterator* columns) : m_pColumns(columns)
{
    const std::pair<int, StringC> titles[] = {
        {C_Name, StringC(0, MD_DM_POINT_TOK)},
        {C_Easting, StringC(0, MD_EASTING_TOK)},
        {C_Northing, StringC(0, MD_NORTHING_TOK)},
        {C_Height, StringC(0, MD_HEIGHT_TOK)},
        {C_Code, StringC(0, MD_DM_POINTCODE_TOK)},
        {C_PointInfo, StringC(0, MD_CODE_INFO_TOK)},
        {C_Date, StringC(0, MD_DATE_TOK)},
        {C_Time, StringC(0, MD_TIME_TOK)},
        {C_StdEasting, StringC(AT_AppId, MD_GRD_SIGMA_X)},
        {C_StdNorthing, StringC(AT_AppId, MD_GRD_SIGMA_Y)},
        {C_StdHeight, StringC(AT_AppId, MD_GRD_SIGMA_HT)},
    };
    for (const auto& [column, title] : titles) {
        VERIFY(AddCol(title, column));
    }
    // Both branches add deviations first, then coordinates, and the code view follows as the
    // third. ViewT stores only the number of the set, so another order would make a stored choice
    // show a different one.
    if (UTL::UtilitySettingsC::Get().GetCoordinateOrder() == 1) {
        AddColumnView({C_Name, C_StdNorthing, C_StdEasting, C_StdHeight});
        AddColumnView({C_Name, C_Northing, C_Easting, C_Height});
    } else {
        AddColumnView({C_Name, C_StdEasting, C_StdNorthing, C_StdHeight});
        AddColumnView({C_Name, C_Easting, C_Northing, C_Height});
    }
    AddColumnView({C_Name, C_Code, C_Time, C_Date, C_PointInfo});
    SetIterator(columns);
}

bool DMColumnListDynControl::FillRow(GUI::ListIteratorC*, GUI::ListRowC* row)
{
    // The row comes from m_pColumns and not from the unnamed argument; the constructor gave the
    // same iterator to SetIterator.
    const ColumnPtrT column = m_pColumns->GetCurrentItem();
    const ODM::DbTechnicalPointRefC point = m_pColumns->GetTechnicalPointRef();
    if (column == nullptr || point.IsNull()) {
        return false;
    }
    const DeviationsT deviations = GetDeviations(*column);
    row->SetItemText(C_Name, column->GetName());
    row->SetItemText(C_StdEasting, FormatOrNone(deviations.m_dEasting));
    row->SetItemText(C_StdNorthing, FormatOrNone(deviations.m_dNorthing));
    row->SetItemText(C_StdHeight, FormatOrNone(deviations.m_dHeight));
    // A database error is reported and ends this row only. Cells that were set before it keep
    // their text, but the result is false.
    try {
        const Point place = GetPlace(point);
        row->SetItemText(C_Easting, FormatOrNone(place.GetX()));
        row->SetItemText(C_Northing, FormatOrNone(place.GetY()));
        row->SetItemText(C_Height, FormatOrNone(place.GetZ()));
        row->SetItemText(C_Date, GUI::Date2String(point->GetTimeStamp()));
        row->SetItemText(C_Time, GUI::Time2String(point->GetTimeStamp()));
        const auto code = ABL::GetPointCode(point);
        row->SetItemText(C_Code, code.IsNull() ? StringC(0, HT_NoneShort) : code->GetCode()->GetName());
        const StringC info = point->GetPointInfo().GetText();
        row->SetItemText(C_PointInfo, info.IsEmpty() ? StringC(0, HT_NoneShort) : info);
        return true;
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
}

DataManagementColumnController::DataManagementColumnController(ColumnListIterator* columns)
    : m_listItr(columns), m_pList(new DMColumnListDynControl(columns))
{
    SetApplicationId(AT_AppId);
    VERIFY(AddDialog(DLG_Table, new GUI::TableDialogC(m_pList), true));
}

void DataManagementColumnController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_GRD_DM_COLUMS));
    ControllerC::OnInitController();
}

void DataManagementColumnController::OnControllerActivated()
{
    ControllerC::OnControllerActivated();
    SetKeys();
    // Only on the first activation. The choice is stored on closing, so loading it on the way back
    // from the menu or the editor would undo what the user has chosen since.
    if (ViewT view; !IsReturning() && CPI::LoadRecord(AT_AppId, VIEW_ARCHIVE, VIEW_VERSION, view)) {
        m_pList->SetColSelection(view.m_iColumns);
    }
}

void DataManagementColumnController::OnControllerClosed(int exitCode)
{
    CPI::StoreRecord(AT_AppId, VIEW_ARCHIVE, VIEW_VERSION, ViewT{m_pList->GetColSelection()});
    ControllerC::OnControllerClosed(exitCode);
}

void DataManagementColumnController::SetKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F2, StringC(0, HT_New));
    const auto* const model = dynamic_cast<const AppModel*>(GetModel());
    ShowKey(F2, model == nullptr || model->GetOffer() != AppModel::OF_Design);  // what is measured is no design
    // Editing and deleting need a row. The list can become empty or get its first row while the
    // controller is open, so SetKeys runs again after each such step.
    if (m_listItr->IsEmpty()) {
        RemoveKey(F3);
        RemoveKey(F4);
    } else {
        SetKey(F3, StringC(0, HT_Edit));
        SetKey(F4, StringC(0, HT_Delete));
    }
    RefreshKeys();
}

void DataManagementColumnController::OnF1Pressed()
{
    VERIFY(Close(EC_KEY_CONT));
}

void DataManagementColumnController::OnF2Pressed()
{
    // The menu gets the current column, or null from an empty list, and needs model and
    // application before it is opened.
    auto menu = CreateMeasureMenu(m_listItr->IsEmpty() ? nullptr : m_listItr->GetCurrentItem());
    menu->SetModel(GetModel());
    menu->SetApplication(GetApplication());
    Open(CTL_New, std::move(menu));
}

void DataManagementColumnController::OnF3Pressed()
{
    if (m_listItr->IsEmpty() || !VERIFY(!m_listItr->GetTechnicalPointRef().IsNull())) {
        return;
    }
    // A design row is edited in the data job and others in the measuring job, so the model takes
    // the database from the iterator. Its list is limited to the one point of the row.
    auto* const model = new ABL::DataManagementModelC(m_listItr->GetTechnicalPointJvq());
    const unsigned ids[] = {m_listItr->GetTechnicalPointRef().GetUniqueId(), 0};
    constexpr int theseIds = 6;
    model->SetList(new ABL::PointListIteratorC(model->GetDatabase(), ABL::FilterSettingC(theseIds, ids)));
    auto editor = std::make_unique<ColumnEditController>(model, m_listItr->GetCurrentItem());
    editor->SetAppModel(GetModel());
    Open(CTL_Edit, std::move(editor));
}

void DataManagementColumnController::OnF4Pressed()
{
    const int measured = m_listItr->IsEmpty() ? 0 : m_listItr->GetCurrentItem()->GetPointCount();
    const StringC more = measured > 0 ? GUI::FormatText(AT_AppId, M_GRD_DELETE_MEASURED, measured) : StringC();
    const auto mayGo = [](const ODM::DbTechnicalPointRefC& point) {
        return point.IsNull() || !point->IsInDB() || ABL::CanDeletePoint(point);
    };
    // The order matters: the user is asked only when every point of the row may go, and nothing is
    // deleted before the answer. All points are checked, because Delete removes the measured ones
    // as well.
    if (!m_listItr->IsDeletable() || !std::ranges::all_of(m_listItr->GetPoints(), mayGo) ||
        !ABL::ConfirmDeleteRow(m_listItr->GetTechnicalPointRef(), more) || !m_listItr->Delete()) {
        return;
    }
    // Delete has already moved to a remaining row, and the reload returns to that one.
    ReloadColumns();
    m_pList->Refresh(false);
    SetKeys();
}

/// A point of the design has come, gone or moved, and each measured column has the nearest one.
void DataManagementColumnController::ReloadColumns()
{
    // Has to be a copy taken before loading: GetUniqueStr returns a member that changes with the
    // next call, and the columns may be replaced.
    const StringC row = m_listItr->GetUniqueStr();
    if (auto* model = dynamic_cast<AppModel*>(GetModel())) {
        // The design goes first, since the measured columns are matched to it.
        model->LoadColsDesign();
        model->LoadColsMeasured();
    }
    m_listItr->SearchUnique(row, true);
}

void DataManagementColumnController::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_New && exitCode == EC_KEY_CONT) {
        // The cast to a reference throws when the controller is no MeasuredI, so whatever is
        // opened as CTL_New has to implement it. The newly measured column becomes current, or the
        // first row if its key is not in the list.
        m_listItr->SearchUnique(dynamic_cast<const MeasuredI&>(*GetController(CTL_New)).GetLastObjectKey(), true);
    } else if (id == CTL_Edit && exitCode == EC_KEY_CONT) {
        // An edit may have moved a point of the design, which can change the match of other
        // columns too.
        ReloadColumns();
    }
    m_pList->Refresh(false);
    ControllerC::OnActiveControllerClosed(id, exitCode);
    SetKeys();
}

}  // namespace GRD
