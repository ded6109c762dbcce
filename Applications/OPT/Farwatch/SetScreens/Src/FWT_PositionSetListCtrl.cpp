/*
 * Shows the stored sets as rows of a table. SetModel defines the columns and starts the first
 * refresh; InitIterator then loads the entries for the model's application and role, and FillRow
 * turns the current entry into texts. The iterator made by CreateIterator is the type that the
 * other methods cast to.
 */
#include "FWT_PositionSetListCtrl.h"

#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_Accessors.h"
#include "FWT_PositionSetDbListIterator.h"
#include "FWT_PositionSetModel.h"
#include "FWT_Texts.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"
#include "ODM_DbError.h"

namespace FWT {
namespace {

// The values tie together the titles, the column views and the cells of FillRow. They are ids, not
// positions: C_SetCount is 2 here, yet its column is added last.
enum SetColumnT { C_Name, C_Points, C_SetCount, C_DateS, C_TimeS, C_DateE, C_TimeE };

}  // namespace

bool PositionSetListDynCtrl::SetModel(GUI::ModelC* model)
{
    if (dynamic_cast<PositionSetModel*>(model) == nullptr || !ModelHandlerC::SetModel(model)) {
        return false;
    }
    constexpr std::pair<SetColumnT, int> columns[] = {
        {C_Name, TT_FWT_POINTS_SETS},    {C_Points, TT_FWT_POINTS_TOT}, {C_DateS, MD_FWT_CREATION_DATE},
        {C_TimeS, MD_FWT_CREATION_TIME}, {C_DateE, MD_FWT_MODIF_DATE},  {C_TimeE, MD_FWT_MODIF_TIME},
        {C_SetCount, MD_FWT_SET_COUNT},
    };
    for (const auto& [column, title] : columns) {
        VERIFY(AddCol(StringC(AT_AppId, title), column));
    }
    // Two views of the same rows: this one has the dates of the last measurement and of the
    // creation, the next one has the times in their place.
    AddColumnView({C_Name, C_Points, C_SetCount, C_DateE, C_DateS});
    AddColumnView({C_Name, C_Points, C_SetCount, C_TimeE, C_TimeS});
    // Comes last, because loading needs the model and the rows need their columns.
    Refresh(true);
    return true;
}

PositionSetDbListIterator* PositionSetListDynCtrl::GetIterator()
{
    return dynamic_cast<PositionSetDbListIterator*>(ListDynCtrlC::GetIterator());
}

GUI::ListIteratorC* PositionSetListDynCtrl::CreateIterator()
{
    return new PositionSetDbListIterator;
}

/// Reads the sets anew.
void PositionSetListDynCtrl::InitIterator(GUI::ListIteratorC* list)
{
    if (const auto* const model = dynamic_cast<PositionSetModel*>(GetModel())) {
        static_cast<PositionSetDbListIterator*>(list)->Load(model->GetAppId(), model->GetPositionRoleName());
        ListDynCtrlC::InitIterator(list);
    }
}

bool PositionSetListDynCtrl::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    auto& sets = static_cast<PositionSetDbListIterator&>(*list);
    // An entry without a name gives no row.
    if (sets.GetElementStr().IsEmpty()) {
        return false;
    }
    try {
        const ODM::DbApplicationRefC entry = sets.GetCurrentItem();
        row->SetItemText(C_Name, sets.GetElementStr());
        row->SetItemText(C_Points, StringC(std::to_string(sets.GetPositionsCount())));
        row->SetItemText(C_DateS, GUI::Date2String(entry->GetCreationTime()));
        row->SetItemText(C_TimeS, GUI::Time2String(entry->GetCreationTime()));

        DbMonitoringMeasResultAccessor measured;
        measured.Attach(*entry);
        // A set that has no count yet counts as not measured, and the count, date and time of
        // measurement all show the text for none instead of a zero or a meaningless date.
        const bool isMeasured = !measured.IsSetCountMissing();
        const StringC none(0, HT_NoneShort);
        row->SetItemText(C_SetCount, isMeasured ? StringC(std::to_string(measured.GetSetCount())) : none);
        row->SetItemText(C_DateE, isMeasured ? GUI::Date2String(measured.GetLastMeas()) : none);
        row->SetItemText(C_TimeE, isMeasured ? GUI::Time2String(measured.GetLastMeas()) : none);
        return true;
    } catch (const ODM::DbErrorC& error) {
        // Database errors end here: the user is told and the row is refused, so that the exception
        // doesn't pass through the list control.
        ABL::ReportDbError(error);
        return false;
    }
}

}  // namespace FWT
