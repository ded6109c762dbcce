#pragma once

#include "GUI_Controller.h"
#include "GUI_ModelHandler.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

#include <vector>

namespace ABL {
class CodeAttributeLineC;
}

namespace PLS {

class PulseModelC;

/// Id, number and time of the event, the point's code and its attributes.
class EventDialogC : public GUI::StandardDialogC {
public:
    enum LineT { LN_PointId = 101, LN_Count = 102, LN_Time = 103, LN_Code = 104 };  // attributes count from 1

    explicit EventDialogC(PulseModelC& model);

    /// False, and the focus on it, when one is missing.
    bool CheckMandatoryAttributes();
    void FillLastValues();
    void FillDefaultValues();
    /// False, and nothing stored, after telling why not.
    bool Store();

    void OnDialogActivated() override;

private:
    StringC GetCode() const;  ///< empty for none
    void RebuildAttributeLines();

    PulseModelC& m_model;
    GUI::ModelHandlerC m_codeModel;  ///< behind the line for the code
    std::vector<ABL::CodeAttributeLineC*> m_attributeLines;
    StringC m_strOpeningCode;
    bool m_bFocusAttribute = false;
    OBS::ObserverC m_codeObserver{[this](int, int) { RebuildAttributeLines(); }};
};

/// What the surveyor adds to the point that was just stored.
class EventControllerC : public GUI::ControllerC {
public:
    explicit EventControllerC(PulseModelC* model);

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;

private:
    enum { CTL_Annotations = 1 };

    bool StoreAnnotations();

    PulseModelC& m_model;
    EventDialogC* m_pEventDialog = nullptr;
    bool m_bAnnotationsEdited = false;
};

}  // namespace PLS
