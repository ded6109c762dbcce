#pragma once

#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"

namespace HRN {

class ModelC;

/// The choice of a line; opened it shows the management of all lines.
class LineComboBoxC : public GUI::ComboBoxDynCtrlC, public GUI::ControllerC {
public:
    explicit LineComboBoxC(ModelC* model);

    GUI::ListIteratorC* GetListIterator() override;
    GUI::TableDialogC* OpenSelection() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    ModelC& m_model;
    StringC m_strBefore;  ///< chosen when the list was opened
};

class LineComboLineC : public GUI::ComboLineCtrlC {
public:
    LineComboLineC(int id, const StringC& label, ModelC* model);
};

}  // namespace HRN
