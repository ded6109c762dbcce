/*
 * Lists the monitoring sets with their number of points, number of measured sets and the date and
 * time of the last measurement. The constructor loads the sets into an iterator and hands it to
 * the base list, and FillRow then reads whichever set that iterator stands on.
 */
#include "FWT_SetListCtrl.h"

#include "API_HostTexts.h"
#include "FWT_Accessors.h"
#include "FWT_MonitoringModel.h"
#include "FWT_Texts.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"

namespace FWT {
namespace {

// These values are the column ids, so AddCol and FillRow must use the same ones.
enum ColumnT { C_Name, C_Points, C_SetCount, C_DateE, C_TimeE };

}  // namespace

SetListCtrl::SetListCtrl()
{
    for (const auto& [column, title] : {std::pair(C_Name, TT_FWT_POINTS_SETS), std::pair(C_Points, TT_FWT_POINTS_TOT),
                                        std::pair(C_SetCount, MD_FWT_SET_COUNT), std::pair(C_DateE, MD_FWT_MODIF_DATE),
                                        std::pair(C_TimeE, MD_FWT_MODIF_TIME)}) {
        AddCol(StringC(AT_AppId, title), column);
    }
    m_sets.Load(DB_APPL_MONITORING_SET, MonitoringModel().GetPositionRoleName());
    // The list gets the address of the member, which is why FillRow can ignore its iterator
    // argument and read m_sets.
    SetIterator(&m_sets);
}

bool SetListCtrl::FillRow(GUI::ListIteratorC*, GUI::ListRowC* row)
{
    DbMonitoringMeasResultAccessor measured;
    measured.Attach(*m_sets.GetCurrentItem());
    // With a count of 0 there is no last measurement to format, so count, date and time show the
    // host's text for none; the number of points is shown regardless.
    const bool isMeasured = measured.GetSetCount() > 0;
    const StringC none(0, HT_NoneShort);
    const auto format = [](auto value) {
        StringC text;
        text.Format("%d", value);
        return text;
    };
    row->SetItemText(C_Name, m_sets.GetElementStr());
    row->SetItemText(C_Points, format(m_sets.GetPositionsCount()));
    row->SetItemText(C_SetCount, isMeasured ? format(measured.GetSetCount()) : none);
    row->SetItemText(C_DateE, isMeasured ? GUI::Date2String(measured.GetLastMeas()) : none);
    row->SetItemText(C_TimeE, isMeasured ? GUI::Time2String(measured.GetLastMeas()) : none);
    return true;
}

}  // namespace FWT
