/*
 * Turns the marks in a scan list into a ScanSelection: TakeSelection walks the base class's list
 * iterator, collects each marked scan and refuses to go on when the collected scans hold no
 * points.
 */
#include "PCC_ScanManagementController.h"

#include "ABL_PointListIterator.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"
#include "PCC_Tokens.h"

namespace PCC {

namespace {

constexpr int SCANS = 20;

void FillScanSelection(ABL::ScanListIteratorC& itr, ScanSelection& selection)
{
    if (itr.IsEmpty()) {
        return;
    }
    // The walk moves the iterator, so the current entry is remembered here and sought again at the
    // end.
    const StringC current = itr.GetUniqueStr();
    itr.Reset();
    do {
        if (!itr.IsMarked()) {
            // In a do-while loop this jumps to the condition, so Advance still runs.
            continue;
        }
        const ODM::DbScanRefC refScan = itr.GetScanRef();
        if (VERIFY(refScan.IsNull() == false)) {
            selection.Add(refScan);
        }
    } while (itr.Advance());
    itr.SearchUnique(current);
}

}  // namespace

ScanManagementController::ScanManagementController(int jobKind)
    : DataSelectionController(jobKind, ABL::DMSettingsC(SCANS))
{
}

bool ScanManagementController::TakeSelection()
{
    m_selection = {};
    auto* itr = dynamic_cast<ABL::ScanListIteratorC*>(GetListIterator());
    if (!VERIFY(itr != 0)) {
        return false;
    }
    try {
        FillScanSelection(*itr, m_selection);
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error, 0);
    }
    if (m_selection.TotalPointCount == 0) {
        GUI::Tell(0, StringC(AT_AppId, M_PCC_SELECT_SCAN_TOK));
        return false;
    }
    return true;
}

}  // namespace PCC
