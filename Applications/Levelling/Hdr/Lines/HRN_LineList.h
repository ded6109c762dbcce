#pragma once

#include "GTK_RowData.h"
#include "GUI_ListDynCtrl.h"
#include "ODM_DbApplication.h"

namespace HRN {

/// A levelling line as the lists show it.
struct LineRowDataC : GTK::RowDataC {
    StringC m_strLineId;
    StringC m_strDescription;
    StringC m_strOperator;
    StringC m_strStatus;  ///< as users read it
    double m_dTimeStamp = 0.0;
    double m_dTotalDistance = 0.0;
    double m_dDistanceBalance = 0.0;
    ODM::DbApplicationRefC m_refLine;
    bool m_bClosed = false;
    bool m_bEnded = false;
    bool m_bAdjusted = false;
};

/// All levelling lines of a job, sorted by id.
class LineListIteratorC : public GTK::RowDataListIteratorC {
public:
    explicit LineListIteratorC(ODM::DbDatabaseC* job);

    // Null when there is no such row.
    LineRowDataC* GetSelectedRow() const { return GetRowOf<LineRowDataC>(); }
    LineRowDataC* GetRowAt(int index) const { return GetRowOf<LineRowDataC>(index); }
    ODM::DbApplicationRefC GetSelectedLineRef() const;  ///< null without a row

    bool HasLine(const StringC& lineId, const ODM::DbApplicationRefC& besides = {}) const;

    /// The current line stays so, wherever its row went.
    void Refresh(bool reload) override;

    /// Nearest: the first line whose id begins with the text, else the first of all.
    bool Search(const StringC& text, bool nearest = false) override;
    const StringC& GetElementStr() override;

private:
    void ReadLines();

    ODM::DbDatabaseC* m_pJob;
};

/// Id, date, time, status, distance and distance balance of the lines.
class LineListCtrlC : public GUI::ListDynCtrlC {
public:
    explicit LineListCtrlC(LineListIteratorC* lines);

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    enum ColumnT { colLineId, colDate, colTime, colStatus, colTotalDistance, colDistanceBalance };
};

}  // namespace HRN
