#pragma once

#include "API_String.h"
#include "GUI_ModelHandler.h"
#include "GUI_Widget.h"
#include "OBS_Subject.h"

#include <memory>
#include <vector>

namespace OBS {
class ObserverC;
}

namespace GUI {

class AppBaseC;
class CtrlC;
class CtrlListC;
class GModelC;
class TabbedDialogC;
struct LifeT;

/// What a controller shows. Owned by whom it was added to.
class VELLOR_EXPORT BaseDialogC : public WidgetC {
public:
    BaseDialogC();
    BaseDialogC(const BaseDialogC&) = delete;
    BaseDialogC& operator=(const BaseDialogC&) = delete;
    ~BaseDialogC() override;

    void SetTitle(const StringC& title);
    StringC GetTitle() const { return m_strTitle; }
    void SetText(const StringC& text);  ///< explaining text above the controls
    void SetHelpId(int number, int applicationId = 0);

    bool Close(int exitCode);  ///< false when it is not open
    void ShowInfoText(const StringC& text);

    // All controls in the order shown, also those in layouts and on pages.
    CtrlC* GetCtrl(int id) const;
    CtrlC* GetFirstCtrl() const;
    CtrlC* GetNextCtrl(const CtrlC* ctrl) const;

    using WidgetC::SetFocus;
    bool SetFocus(int ctrlId);
    void Init();  ///< OnInitDialog, unless it has run
    bool IsInitialised() const { return m_bInitialised; }

    /// 0 all inputs are valid, 1 a mandatory one is empty, 2 one is refused and has said why; ctrl is the one to focus.
    virtual int Validate(WidgetC*& ctrl);

    /// Controls show the items whose ids they have, and follow their changes.
    void SetItemModel(GModelC* model);
    OBS::SubjectC* GetSubject() { return &m_subject; }  ///< events of the dialog itself

    virtual void OnInitDialog() {}       ///< once, before the first showing
    virtual void OnDialogActivated() {}  ///< at each showing
    virtual void RefreshControls();      ///< values into the controls
    virtual void UpdateData() {}         ///< the way back
    virtual void OnDialogClosed(int exitCode);
    virtual void OnFocusedCtrlChanged(int ctrlId);
    virtual void OnCtrlFocusLost(int ctrlId);
    virtual void OnCtrlFocusGot(int ctrlId);
    /// The user has put the cursor there himself, also where it stood already: Enter and the application move it, too.
    virtual void OnCtrlTapped(int ctrlId);
    virtual bool OnKeyDown(int code);  ///< every key before anything else sees it; false = consumed
    virtual bool OnKeyUp(int code);

protected:
    CtrlListC& GetCtrlList() const { return *m_pCtrlList; }
    virtual std::vector<CtrlC*> GetCtrls() const;  ///< in the order shown

private:
    friend class AppBaseC;
    friend class StageC;
    friend class TabbedDialogC;
    friend class CtrlListC;
    friend class GControllerC;
    friend class ScreenC;
    GModelC* GetItems() const;
    void ShowItems();
    void ShowItem(int itemId);

    StringC m_strTitle;
    StringC m_strText;
    int m_iHelpNumber = 0;
    int m_iHelpApplicationId = 0;
    bool m_bInitialised = false;
    bool m_bShown = false;
    bool m_bOpen = false;  ///< has been shown and not been closed since
    bool m_bClosing = false;
    AppBaseC* m_pOwner = nullptr;
    TabbedDialogC* m_pTabbedDialog = nullptr;  ///< whose page it is
    ModelHandlerC m_items;
    std::unique_ptr<OBS::ObserverC> m_pItemsObserver;
    OBS::SubjectC m_subject;
    std::unique_ptr<CtrlListC> m_pCtrlList;
    std::shared_ptr<LifeT> m_pLife;
};

}  // namespace GUI
