#pragma once

#include "FWT_PositionSetDbListIterator.h"
#include "GUI_ListDynCtrl.h"

namespace FWT {

/// The monitoring sets of the job, and when they were measured last.
class SetListCtrl : public GUI::ListDynCtrlC {
public:
    SetListCtrl();

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    PositionSetDbListIterator m_sets;
};

}  // namespace FWT
