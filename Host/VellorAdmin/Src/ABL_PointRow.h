/*
 * Declares the columns and rows of point lists, and the texts for class and code that other
 * screens show too.
 */
#pragma once

#include "ODM_DbTechnicalPoint.h"

namespace GUI {
class ListCtrlBaseC;
class ListRowC;
}  // namespace GUI

namespace ABL {

// Columns of PointListCtrlBaseC.

void AddPointColumns(GUI::ListCtrlBaseC& list);
void FillPointRow(const ODM::DbTechnicalPointRefC& point, GUI::ListRowC& row);
StringC GetClassText(int coordinateClass);
StringC GetCodeName(const ODM::DbTechnicalPointRefC& point);

}  // namespace ABL
