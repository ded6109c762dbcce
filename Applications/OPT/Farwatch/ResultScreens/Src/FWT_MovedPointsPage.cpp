/*
 * Shows in a table how far each point of a monitoring set was from its design position when last
 * measured. The page observes the survey and refreshes the whole list at each notification.
 * FillRow then works out a row from the position on which the list's iterator stands, so nothing
 * computed is kept between refreshes.
 */
#include "FWT_MovedPointsPage.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_Calcs.h"
#include "FWT_MonitoringSet.h"
#include "FWT_PositionResults.h"
#include "FWT_ResultsTable.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"
#include "GUI_TableDialog.h"

namespace FWT {
namespace {

// The order matters: FillRow blanks everything from C_DeltaE to C_Offset in one loop, and
// FillPoint and FillDisplacements are given just the first column of their group.
enum ColumnT { C_Point, C_Time, C_DeltaE, C_DeltaN, C_DeltaHt, C_Along, C_Offset };

StringC FormatLastTime(const Position& position)
{
    const double last = position.m_dLastMeasTime;
    // Zero means that the point has not been measured yet.
    if (last == 0.0) {
        return StringC(0, HT_NoneShort);
    }
    const StringC date = GUI::Date2String(last);
    const bool isToday = date == GUI::Date2String(GMAT::Now());
    const StringC time = isToday ? GUI::Time2String(last) : date + " " + GUI::Time2String(last);
    // After a failed try the time is still that of the last measurement, put into a text that says
    // so.
    return position.m_bLastMeasured ? time : GUI::FormatText(AT_AppId, V_FWT_LAST_TRY_FAILED, time);
}

}  // namespace

class MovedPointsList : public ResultsTable {
public:
    explicit MovedPointsList(const std::shared_ptr<MonitoringSet>& set)
        : m_set(set), m_positions(m_set->GetCollection()->CreateIterator())
    {
        const auto text = [](int token) { return StringC(AT_AppId, token); };
        AddColumns({{C_Point, StringC(0, MD_POINT_ID_TOK)},
                    {C_Time, text(MD_FWT_MODIF_TIME)},
                    {C_DeltaE, text(MD_FWT_DISP_E)},
                    {C_DeltaN, text(MD_FWT_DISP_N)},
                    {C_DeltaHt, text(MD_FWT_DISP_H)},
                    {C_Along, text(MD_FWT_DISPL_LONG)},
                    {C_Offset, text(MD_FWT_DISPL_TRANS)}});
        AddCoordinateView(C_Point, C_DeltaE, C_DeltaN, C_DeltaHt, C_Time);
        VERIFY(AddColumnView({C_Point, C_Along, C_Offset, C_DeltaHt, C_Time}));
        SetIterator(m_positions.get());
    }

    bool FillRow(GUI::ListIteratorC*, GUI::ListRowC* row) override
    {
        const StringC none(0, HT_NoneShort);
        PositionResults position;
        // The row is taken from m_positions, the same iterator the constructor handed to the
        // table.
        position.DesignPos = m_positions->GetCurrentItem();
        row->SetItemText(C_Point, m_positions->GetElementStr());
        row->SetItemText(C_Time, FormatLastTime(*position.DesignPos));
        // Without a measurement there is nothing to compare, so the five columns of differences
        // get the sign for none.
        if (position.DesignPos->m_dLastMeasTime == 0.0) {
            for (int column = C_DeltaE; column <= C_Offset; ++column) {
                row->SetItemText(column, none);
            }
            return true;
        }
        const Point measured = position.DesignPos->GetLastMeasured();
        FillPoint(*row, C_DeltaE, Calcs::CoordsDeltas(position, measured));
        FillDisplacements(*row, C_Along, Calcs::AlignmentDisplacement(position, *m_set, measured), none);
        return true;
    }

private:
    // Must stay ahead of m_positions, which is initialised from it.
    std::shared_ptr<MonitoringSet> m_set;
    std::unique_ptr<PositionListIterator> m_positions;
};

MovedPointsPage::MovedPointsPage(const std::shared_ptr<MonitoringSet>& set, OBS::SubjectC* survey)
    : m_uxList(new MovedPointsList(set)), m_surveyObserver([this](int, int) { m_uxList->Refresh(); })
{
    VERIFY(AddDialog(1, new GUI::TableDialogC(m_uxList), true));
    // Attached last, when the list that the callback refreshes already belongs to a dialog.
    m_surveyObserver.Attach(survey);
}

}  // namespace FWT
