/*
 * Lists the stored positions of the set in a PositionSetModel. SetModel lays out the columns by
 * the kind of set, InitIterator directs the iterator to the records of the application, and
 * FillRow joins two sources in a row: the position object in the set and the stored record under
 * the iterator. The name links the two, so the set and the records have to match.
 */
#include "FWT_PositionListCtrl.h"

#include "ABL_PointListCtrl.h"
#include "ABL_PointRow.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_MonitoringSet.h"
#include "FWT_PointResultDbListIterator.h"
#include "FWT_PositionSetModel.h"
#include "FWT_Texts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"

namespace FWT {
namespace {

// Ids shared by AddCol, the column views and FillRow. C_Key and C_Alignment get a column only for
// a MonitoringSet.
enum PositionColumnT { C_Name = 1, C_Reflector, C_Code, C_Date, C_Time, C_3DCQ, C_Class, C_Key, C_Alignment };

StringC OrNone(const StringC& text)
{
    return text.IsEmpty() ? StringC(0, HT_NoneShort) : text;
}

}  // namespace

// Works once: a second call fails because a model is already there. A model of another kind is
// refused before the base takes it. The set must already be in the model, as its kind decides the
// columns here and they are not laid out again.
bool PositionListDynControl::SetModel(GUI::ModelC* model)
{
    const auto* const sets = dynamic_cast<PositionSetModel*>(model);
    if (!VERIFY(GetModel() == nullptr) || sets == nullptr || !ModelHandlerC::SetModel(model)) {
        return false;
    }
    constexpr std::pair<PositionColumnT, int> columns[] = {
        {C_Name, MD_DM_POINT_TOK}, {C_Reflector, P_TARGET_TOK}, {C_Code, MD_DM_POINTCODE_TOK}, {C_Date, MD_DATE_TOK},
        {C_Time, MD_TIME_TOK},     {C_3DCQ, MD_DM_3D_CQ_TOK},   {C_Class, MD_DM_CLASS_TOK},
    };
    for (const auto& [column, title] : columns) {
        VERIFY(AddCol(StringC(0, title), column));
    }
    if (std::dynamic_pointer_cast<MonitoringSet>(sets->GetSet()) != nullptr) {
        VERIFY(AddCol(StringC(AT_AppId, V_FWT_COL_MASTER_REFLECTOR), C_Key));
        VERIFY(AddCol(StringC(AT_AppId, MD_FWT_ALIGNMENT), C_Alignment));
        // Each view begins with the name, and here with the master mark too, so a row stays
        // recognisable when the view is switched.
        AddColumnView({C_Name, C_Key, C_Reflector, C_Alignment});
        AddColumnView({C_Name, C_Key, C_Code});
        AddColumnView({C_Name, C_Key, C_Date, C_Time});
        AddColumnView({C_Name, C_Key, C_3DCQ, C_Class});
    } else {
        AddColumnView({C_Name, C_Reflector});
        AddColumnView({C_Name, C_Code});
        AddColumnView({C_Name, C_Date, C_Time});
        AddColumnView({C_Name, C_3DCQ, C_Class});
    }
    return true;
}

PointResultDbListIterator* PositionListDynControl::GetIterator()
{
    // The cast of a null iterator is null, so the result has to be tested.
    return dynamic_cast<PointResultDbListIterator*>(ListDynCtrlC::GetIterator());
}

GUI::ListIteratorC* PositionListDynControl::CreateIterator()
{
    return new PointResultDbListIterator;
}

/// Reads the stored positions anew.
void PositionListDynControl::InitIterator(GUI::ListIteratorC* list)
{
    if (const auto* const sets = dynamic_cast<PositionSetModel*>(GetModel())) {
        // Init chooses the records before the base works with the iterator. Without a
        // PositionSetModel neither step happens.
        static_cast<PointResultDbListIterator*>(list)->Init(sets->GetPositionRoleName(), sets->GetApplicationRef());
        ListDynCtrlC::InitIterator(list);
    }
}

bool PositionListDynControl::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    auto& records = static_cast<PointResultDbListIterator&>(*list);
    const auto set = static_cast<PositionSetModel&>(*GetModel()).GetSet();
    const ODM::DbPointResultRefC record = records.GetCurrentRecord();
    if (!VERIFY(!record.IsNull())) {
        return false;
    }
    const PositionPtrT position = set->GetCollection()->Find(records.GetElementStr());
    // A position of another name would mix the values of two points in one row.
    VERIFY(position->GetName() == records.GetElementStr());
    row->SetItemText(C_Name, position->GetName());
    row->SetItemText(C_Reflector, PositionSetModel::GetReflectorGuiName(position->GetReflectorName()));
    if (const auto monitoring = std::dynamic_pointer_cast<MonitoringSet>(set)) {
        const AlignmentAzimuth azimuth = position->m_alignmentAzimuth;
        row->SetItemText(C_Key, StringC(0, monitoring->IsMasterReflector(position->GetName()) ? V_YES_TOK : V_NO_TOK));
        // An azimuth that is switched off is shown as none, though the position still keeps its
        // value.
        row->SetItemText(C_Alignment, OrNone(azimuth.IsActive() ? GUI::FormatValue(azimuth, GUI::IC_Azimuth) : ""));
    }
    // A scratch row: FillPointRow fills it under its own column ids, and the loop below copies
    // five cells to the ids used here. When the record has no technical point the row stays empty,
    // and the five cells show the text for none.
    GUI::ListRowC stored;
    if (const auto point = record->GetTechnicalPoint(); !point.IsNull()) {
        ABL::FillPointRow(point, stored);
    }
    using PointsT = ABL::PointListCtrlBaseC;
    constexpr std::pair<PositionColumnT, PointsT::ColumnT> cells[] = {{C_Code, PointsT::colCode},
                                                                      {C_Date, PointsT::colDate},
                                                                      {C_Time, PointsT::colTime},
                                                                      {C_3DCQ, PointsT::col3DCQ},
                                                                      {C_Class, PointsT::colClass}};
    for (const auto& [column, cell] : cells) {
        row->SetItemText(column, OrNone(stored.GetItemText(cell)));
    }
    return true;
}

}  // namespace FWT
