#pragma once

#include "API_String.h"
#include "GUI_AppBase.h"
#include "GUI_Event.h"
#include "GUI_FunctionKeyEvent.h"
#include "GUI_ModelHandler.h"

namespace GUI {

class ApplicationC;
class ComboLineCtrlC;
class CtrlC;
class TabbedDialogC;

/// One screen. Some are never shown, so construction and destruction leave the screen alone.
class VELLOR_EXPORT ControllerC : public AppBaseC, public ModelHandlerC, public FunctionKeyEventI {
public:
    using enum EventT;

    /// 1 a screen of its own, which is never asked for; 2 a page.
    enum WhereToRunFlagT { WTR_Screen = 1, WTR_TabbedDialog = 2 };

    explicit ControllerC(int = 0);
    ~ControllerC() override;

    // Both are set by adding, or by hand before that. A page has no parent until it is built.
    ApplicationC* GetApplication() const;
    void SetApplication(ApplicationC* application) { m_pApplication = application; }
    AppBaseC* GetParent() const { return m_pParent; }
    void SetParent(AppBaseC* parent) { m_pParent = parent; }

    void SetApplicationId(int id) { m_iApplicationId = id; }
    void SetTitle(const StringC& title);  ///< shown when the dialog in front has none
    StringC GetTitle() const { return m_strTitle; }

    // On any of its dialogs and pages; else null.
    CtrlC* GetCtrl(int ctrlId) const;
    ComboLineCtrlC* GetComboLine(int ctrlId) const;

    /// It comes up again because what covered it has closed: what was typed has to survive.
    bool IsReturning() const;
    bool GetRunInTabbedDialog() const { return m_pTabbedDialog != nullptr; }

    void Init();    ///< OnInitController, unless it has run
    void Update();  ///< shows the present values in the dialog again

    /// With ask, ConfirmClose may refuse. True when closed; a second call is true and changes nothing.
    virtual bool Close(int exitCode, bool ask = false);

    /// Id -1: a page wants to close, and this controller closes with its code.
    void OnActiveControllerClosed(int id, int exitCode) override;

    virtual void OnInitController() {}
    virtual void OnControllerActivated() {}
    virtual void OnControllerClosed(int exitCode);
    virtual bool ConfirmClose(bool leaving);  ///< true for escape and quit, false for a confirming close
    virtual bool CanRun(WhereToRunFlagT where);
    virtual void OnPageActivated() {}
    virtual void OnPageDeactivated() {}
    /// Every event of a control on its dialogs and pages, after the control's observers.
    virtual void OnUserEvent(int event, int ctrlId);

private:
    friend class StageC;
    friend class TabbedDialogC;

    ApplicationC* m_pApplication = nullptr;
    AppBaseC* m_pParent = nullptr;
    TabbedDialogC* m_pTabbedDialog = nullptr;  ///< whose page it is
    int m_iApplicationId = 0;
    StringC m_strTitle;
    bool m_bInitialised = false;
    bool m_bActivated = false;  ///< since it was opened
    bool m_bReturning = false;
    bool m_bPageActivated = false;
    bool m_bClosing = false;
    bool m_bClosed = false;
};

}  // namespace GUI
