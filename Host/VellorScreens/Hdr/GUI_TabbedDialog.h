#pragma once

#include "GUI_BaseDialog.h"
#include "GUI_FunctionKeyEvent.h"

namespace GUI {

class ControllerC;

/// Dialogs as pages, indexed from 0 in the order shown. Owns them.
class VELLOR_EXPORT TabbedDialogC : public BaseDialogC, public FunctionKeyEventI {
public:
    TabbedDialogC();
    ~TabbedDialogC() override;

    bool AddPage(BaseDialogC* page, const StringC& title, const StringC& icon = StringC());
    bool AddPage(ControllerC* page, const StringC& title, const StringC& icon = StringC());
    // Later pages move up. Takes a page whose id another one has.
    bool InsertPage(int index, BaseDialogC* page, const StringC& title, const StringC& icon = StringC());
    bool InsertPage(int index, ControllerC* page, const StringC& title, const StringC& icon = StringC());
    bool RemovePage(int index);  ///< destroys it; when it is in front, a neighbour comes there
    void RemoveAllPages();

    int GetPageCount() const;
    BaseDialogC* GetPage(int index) const;  ///< of a controller its dialog
    ControllerC* GetPageController(int index) const;
    int FindPage(int pageId) const;  ///< index of the page whose dialog has this id, or -1

    int GetActivePage() const { return m_iActivePage; }
    /// An index out of range and the page in front change nothing. Before the first showing it only chooses the page to
    /// begin with.
    bool SetActivePage(int index);

    bool SetTabVisible(int index);
    bool SetTabInvisible(int index);  ///< keeps its index
    bool IsTabVisible(int index) const;
    void ShowTabs(bool show);  ///< the whole row
    bool SetTabTitle(int index, const StringC& title);
    bool SetTabIcon(int index, const StringC& icon);

    bool AddCtrl(CtrlC* ctrl);  ///< beside the pages

    virtual bool CanChangeTab(int entered, int left);
    virtual void OnTabChange(int entered, int left);
    void UpdateData() override;  ///< that of all built pages
    int Validate(WidgetC*& ctrl) override;

protected:
    std::vector<CtrlC*> GetCtrls() const override;

private:
    friend class ScreenC;
    friend class StageC;
    struct PageT;

    bool HasPlaceFor(const BaseDialogC* page, bool withoutDialog = false) const;
    void Insert(int index, PageT page);
    bool ShowTab(int index, bool show);
    PageT* FindPageAt(int index) const;

    std::vector<std::unique_ptr<PageT>> m_pages;
    int m_iActivePage = 0;
    bool m_bTabsShown = true;
    bool m_bTabTold = false;  ///< OnTabChange has been called for the first showing
};

}  // namespace GUI
