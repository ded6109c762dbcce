#pragma once

#include "GUI_ListDynCtrl.h"
#include "GUI_ModelHandler.h"

namespace FWT {

class PositionSetDbListIterator;

/// The stored sets of its PositionSetModel's kind, and how often they were measured.
class PositionSetListDynCtrl : public GUI::ListDynCtrlC, public GUI::ModelHandlerC {
public:
    bool SetModel(GUI::ModelC* model) override;  ///< once
    /// Its present one is the selected set. Null without a model.
    PositionSetDbListIterator* GetIterator();

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;
    GUI::ListIteratorC* CreateIterator() override;
    void InitIterator(GUI::ListIteratorC* list) override;
};

}  // namespace FWT
