#pragma once

#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

namespace ABL {
class CodeAttributeLineC;
}

namespace HRN {

class ModelC;

/// The code of the point that was just stored, and a line for each attribute of the code.
class CodingDialogC : public GUI::StandardDialogC {
public:
    explicit CodingDialogC(ModelC& model);

    /// False, and the focus on it, when one is missing.
    bool CheckMandatoryAttributes();
    void FillLastValues();
    void FillDefaultValues();
    /// Writes what was changed, inside the caller's transaction.
    void Store() const;
    StringC GetCode() const;  ///< empty for none

    void OnInitDialog() override;
    void OnDialogActivated() override;

private:
    enum LineT { LN_PointId = 101, LN_Code = 102 };  // attributes count from 1

    void RebuildAttributeLines();

    ModelC& m_model;
    GUI::ModelHandlerC m_codeModel;  ///< behind the line for the code
    std::vector<ABL::CodeAttributeLineC*> m_vecCodeAttributeCombolines;
    StringC m_strInitialCode;
    bool m_bCodeOnEntry = false;
    OBS::ObserverC m_codeObserver{[this](int, int) { RebuildAttributeLines(); }};
};

/// Gives a stored sight its code and annotations.
class CodingControllerC : public GUI::ControllerC {
public:
    explicit CodingControllerC(ModelC* model);

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;

private:
    enum { CTL_Annotations = 1 };

    void ReadAnnotations();
    void StoreAnnotations() const;

    ModelC& m_model;
    CodingDialogC* m_pCodingDialog = nullptr;  ///< held by this controller
    bool m_bAnnotationsEdited = false;
};

}  // namespace HRN
