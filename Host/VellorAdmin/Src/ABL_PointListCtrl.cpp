/*
 * Supplies point lists with their columns and row texts. AddPointColumns defines the columns once
 * and arranges them in two views, one for coordinates and one for class, quality and time;
 * FillPointRow fills the same columns for one point. PointListCtrlC joins this to an iterator,
 * which decides the point of each row. Lengths are formatted in the user's unit.
 */
#include "ABL_PointListCtrl.h"

#include "ABL_DMPointFilterSetting.h"
#include "ABL_EditorInputs.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointRow.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "SDI_Position.h"

namespace ABL {

// Removes a leading mark set between two @ signs. For "@ab@note" the second sign is found at 2 in
// the text after the first, and the rest starts at 2 + 2 = 4, giving "note". Without a second
// sign, as in "@home", the text stays whole.
StringC WithoutMark(const StringC& note)
{
    const int end = note.BeginsWith(L"@") ? note.Mid(1).Find(L"@") : -1;
    return end >= 0 ? note.Mid(end + 2) : note;
}

StringC GetClassText(int coordinateClass)
{
    using SDI::PositionC;
    switch (coordinateClass) {
        case PositionC::CC_Control:
            return StringC(0, HT_ClassControl);
        case PositionC::CC_Adjusted:
            return StringC(0, HT_ClassAdjusted);
        case PositionC::CC_Reference:
            return StringC(0, HT_ClassReference);
        case PositionC::CC_Averaged:
            return StringC(0, HT_ClassAveraged);
        case PositionC::CC_Measured:
            return StringC(0, HT_ClassMeasured);
        case PositionC::CC_Navigated:
            return StringC(0, HT_ClassNavigated);
        case PositionC::CC_Estimated:
            return StringC(0, HT_ClassEstimated);
        // Any class not listed above is shown as none, so a new one needs its own case to be seen.
        default:
            return StringC(0, HT_ClassNone);
    }
}

StringC GetCodeName(const ODM::DbTechnicalPointRefC& point)
{
    // The first code counts, as in GetPointCode. The point itself must not be null.
    const auto codes = point->GetCodeInstances().Query();
    return codes.IsAtEnd() ? StringC() : codes.Get()->GetCode()->GetName();
}

void AddPointColumns(GUI::ListCtrlBaseC& list)
{
    using ListT = PointListCtrlBaseC;
    // Pairs each column with the text of its heading. A column added here also needs a text in
    // FillPointRow and a place in one of the views below.
    const std::pair<int, int> columns[] = {{ListT::colName, MD_POINT_ID_TOK},     {ListT::colCode, MD_POINT_CODE_TOK},
                                           {ListT::colNorthing, MD_NORTHING_TOK}, {ListT::colEasting, MD_EASTING_TOK},
                                           {ListT::colElevation, MD_HEIGHT_TOK},  {ListT::col3DCQ, MD_DM_3D_CQ_TOK},
                                           {ListT::colClass, MD_DM_CLASS_TOK},    {ListT::colTime, MD_TIME_TOK},
                                           {ListT::colDate, MD_DATE_TOK}};
    const StringC name = GUI::UnitText(GUI::IC_Distance);  // feet and inches have none, but their marks
    const StringC unit = name.IsEmpty() ? StringC() : L" [" + name + L"]";
    for (const auto& [column, text] : columns) {
        // Only the headings of the coordinates carry the unit; the quality is formatted as a
        // distance too, but its heading goes without.
        const bool isLength = text == MD_NORTHING_TOK || text == MD_EASTING_TOK || text == MD_HEIGHT_TOK;
        list.AddCol(StringC(0, text) + (isLength ? unit : StringC()), column);
    }
    // Only the order in the view follows the user's setting. The columns keep their numbers, so
    // FillPointRow need not know about it.
    const auto [first, second] = InUserOrder(ListT::colEasting, ListT::colNorthing);
    list.AddColumnView({ListT::colName, ListT::colCode, first, second, ListT::colElevation});
    list.AddColumnView({ListT::colName, ListT::colClass, ListT::col3DCQ, ListT::colDate, ListT::colTime});
}

void FillPointRow(const ODM::DbTechnicalPointRefC& point, GUI::ListRowC& row)
{
    using ListT = PointListCtrlBaseC;
    // A copy, so that the conversion for display in the next line leaves the stored position
    // alone.
    SDI::PositionC position = point->GetPosition();
    ShowInGrid(position);
    const auto format = [](double metres) { return GUI::FormatValue(metres, GUI::IC_Distance, 0); };
    row.SetItemText(ListT::colName, point->GetName());
    row.SetItemText(ListT::colCode, GetCodeName(point));
    row.SetItemText(ListT::colNorthing, format(position.GetNorthing()));
    row.SetItemText(ListT::colEasting, format(position.GetEasting()));
    row.SetItemText(ListT::colElevation, format(position.GetHeight()));
    double quality = 0.0;
    // A point without this quality gets an empty cell instead of the 0.0 set above, which would
    // read as a perfect one.
    row.SetItemText(ListT::col3DCQ,
                    position.GetCoordinateQuality(SDI::PositionC::QK_Space, quality) ? format(quality) : StringC());
    row.SetItemText(ListT::colClass, GetClassText(point->GetCoordinateClass()));
    row.SetItemText(ListT::colTime, GUI::Time2String(point->GetTimeStamp()));
    row.SetItemText(ListT::colDate, GUI::Date2String(point->GetTimeStamp()));
}

PointListCtrlC::PointListCtrlC(ODM::DbDatabaseC* job, PointListIteratorC* list, DMSettingsC* settings)
    : m_pJob(job), m_pList(list), m_pSettings(settings)
{
    // The base class gets the same iterator that m_pList holds. FillRow depends on this, because
    // it reads the point from m_pList and ignores the iterator passed in.
    SetIterator(list);
}

PointListCtrlC::~PointListCtrlC() = default;

bool PointListCtrlC::FillRow(GUI::ListIteratorC*, GUI::ListRowC* row)
{
    const ODM::DbTechnicalPointRefC point = m_pList->GetPointRef();
    // The list holds ids only, so the record of a row may be gone by the time it is drawn.
    if (point.IsNull()) {
        return false;
    }
    FillPointRow(point, *row);
    return true;
}

GUI::ListIteratorC* PointListCtrlC::GetListIterator()
{
    return m_pList.get();
}

}  // namespace ABL
