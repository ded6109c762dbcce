#pragma once

#include "GUI_ListDynCtrl.h"
#include "GUI_ModelHandler.h"

namespace FWT {

class PointResultDbListIterator;

/// The positions of its PositionSetModel's set. Monitoring sets have two columns more.
class PositionListDynControl : public GUI::ListDynCtrlC, public GUI::ModelHandlerC {
public:
    bool SetModel(GUI::ModelC* model) override;  ///< once, with the set that the list shows from then on
    PointResultDbListIterator* GetIterator();

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;
    GUI::ListIteratorC* CreateIterator() override;
    void InitIterator(GUI::ListIteratorC* list) override;
};

}  // namespace FWT
