#pragma once

#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"
#include "HRN_LineList.h"

namespace HRN {

class ModelC;

/// Line id, description and operator; of a line that exists also what can't be changed.
class EditLineDialogC : public GUI::StandardDialogC {
public:
    EditLineDialogC(ModelC& model, bool isNew);

    /// False, and nothing written, when the job refuses; the user has been told. The line is the current one then.
    bool Store();

    void OnInitDialog() override;
    void OnDialogActivated() override;
    int Validate(GUI::WidgetC*& ctrl) override;

private:
    enum LineT { LN_LineId = 1, LN_Description, LN_Operator, LN_Date, LN_Time, LN_Status, LN_Distance, LN_Balance };

    void AddText(int line, int label, const StringC& text);
    void AddFixedLines();
    StringC GetText(int line) const;

    ModelC& m_model;
    LineRowDataC m_line;  ///< as it was; empty for a new one
};

/// Makes a levelling line, or changes how the current one is called.
class EditLineControllerC : public GUI::ControllerC {
public:
    EditLineControllerC(ModelC* model, bool isNew);

    void OnF1Pressed() override;
    bool ConfirmClose(bool leaving) override;

private:
    EditLineDialogC* m_pEditLineDialog;  ///< held by this controller
};

}  // namespace HRN
