#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace GUI {
class ControllerC;
class DialogC;
class TabbedDialogC;
}  // namespace GUI

namespace ABL {

class SurveyModelC;

enum AutoSurveyFocusMethodT {
    FM_NotUsed = 0,
    FM_ZigZag = 1,
    FM_SameDirection = 2,
};

/// The page of code buttons on a measuring dialog, and the automatic survey that goes with it.
class VELLOR_EXPORT TilebayDlgHelperC {
public:
    /// Never available.
    TilebayDlgHelperC() = default;
    TilebayDlgHelperC(SurveyModelC* model, GUI::TabbedDialogC* dialog, int tab, const StringC& pauseIcon,
                      const StringC& runIcon);

    /// The user's setting, off at first; callers then leave page and menu entries out.
    static bool IsOn();
    static void SetOn(bool on);
    /// On, with model and dialog.
    bool IsAvailable() const;

    /// A button for each point code of the job; a tap puts the code into the model.
    GUI::DialogC* CreatePage(int maskKey, bool);

    /// Whether this page is in front.
    void SetTabActive(bool active) { m_bTabActive = active; }
    bool IsTabActive() const { return m_bTabActive; }

    // A state that is kept, no more.
    bool IsAutoSurveyOn() const { return m_bAutoSurvey; }
    void SwitchAutoSurvey(bool on, AutoSurveyFocusMethodT, int) { m_bAutoSurvey = on; }
    void AfterStart() {}

    // Store and bring back the order of the buttons. A new one at each call: the caller's screen removes it when it
    // closes.
    GUI::ControllerC* GetSaveTemplateController();
    GUI::ControllerC* GetLoadTemplateController();

private:
    SurveyModelC* m_pModel = nullptr;
    GUI::TabbedDialogC* m_pDialog = nullptr;
    bool m_bTabActive = false;
    bool m_bAutoSurvey = false;
};

}  // namespace ABL
