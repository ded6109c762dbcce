#pragma once

#include "API_Export.h"
#include "ODM_DbTechnicalPoint.h"

namespace GUI {
class ListCtrlBaseC;
class ListRowC;
}  // namespace GUI

namespace ABL {

// Columns of PointListCtrlBaseC.

void AddPointColumns(GUI::ListCtrlBaseC& list);
VELLOR_EXPORT void FillPointRow(const ODM::DbTechnicalPointRefC& point, GUI::ListRowC& row);
StringC GetClassText(int coordinateClass);
StringC GetCodeName(const ODM::DbTechnicalPointRefC& point);
/// A note as the user reads it. Applications mark notes that they need, such as item ids.
VELLOR_EXPORT StringC WithoutMark(const StringC& note);

}  // namespace ABL
