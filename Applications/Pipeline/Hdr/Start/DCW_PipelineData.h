#pragma once

#include "GUI_TabbedController.h"
#include "TLY_CodeData.h"

namespace GUI {
class ComboBoxCtrlC;
}

namespace DCW {

class CodeDataControllerC;
class PipelineModelC;
class ReferenceControllerC;

/// The first screen: codes and their roles on one page, the reference line on the other. Closes with EC_KEY_CONT when
/// all fits together.
class PipelineDataControllerC : public GUI::TabbedControllerC {
public:
    explicit PipelineDataControllerC(PipelineModelC* model);

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    enum PageT { PG_CodeData = 0, PG_Reference = 1 };

    CodeDataControllerC* m_pCodeDataController = nullptr;  ///< both pages are this controller's
    ReferenceControllerC* m_pReferenceController = nullptr;
};

class CodeDataControllerC : public TLY::CodeDataControllerC {
public:
    explicit CodeDataControllerC(PipelineModelC* model);

    bool Check();  ///< the user's choices; what is wrong is told

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void OnPageActivated() override;

private:
    enum { CTL_CodeMapping = 10 };

    GUI::ComboBoxCtrlC* m_pUnit = nullptr;  ///< the dialog's; null until the page is shown
};

/// Choice of the reference line and of what counts as its height.
class ReferenceControllerC : public GUI::ControllerC {
public:
    explicit ReferenceControllerC(PipelineModelC* model);

    bool Check();  ///< builds the chosen line; what is wrong is told

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }

private:
    enum DialogIdT { DLG_Alignement = 2 };
};

}  // namespace DCW
