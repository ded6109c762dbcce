/*
 * Keeps the pages of a tabbed dialog, each either a dialog or a controller that the page owns,
 * together with the index of the one in front. Adding and removing pages adjusts that index first
 * and then lets StageC bring up whatever is in front. Changes to pages and tabs call
 * CountRevision. Data, validation and the list of controls are gathered from all pages, not just
 * the visible one.
 */
#include "GUI_TabbedDialog.h"

#include "GUI_Controller.h"
#include "GUI_CtrlList.h"
#include "GUI_Stage.h"
#include "GUI_TabbedPage.h"

#include <algorithm>

namespace GUI {

TabbedDialogC::TabbedDialogC() = default;

TabbedDialogC::~TabbedDialogC() = default;

bool TabbedDialogC::AddPage(BaseDialogC* page, const StringC& title, const StringC& icon)
{
    return HasPlaceFor(page) && InsertPage(GetPageCount(), page, title, icon);
}

bool TabbedDialogC::AddPage(ControllerC* page, const StringC& title, const StringC& icon)
{
    // A controller may come without a dialog; there is no id to compare then, and it is let in.
    return page != nullptr && HasPlaceFor(page->GetActiveDialog(), true) &&
           InsertPage(GetPageCount(), page, title, icon);
}

// Pages with id -1 can be added repeatedly, any other id just once: with a page of id 5 present, a
// second 5 is refused.
bool TabbedDialogC::HasPlaceFor(const BaseDialogC* page, bool withoutDialog) const
{
    return page == nullptr ? withoutDialog : page->GetId() == -1 || FindPage(page->GetId()) == -1;
}

// The dialog takes ownership only when the result is true. An index equal to the page count
// appends. Unlike AddPage, this doesn't look for a page with the same id.
bool TabbedDialogC::InsertPage(int index, BaseDialogC* page, const StringC& title, const StringC& icon)
{
    if (page == nullptr || index < 0 || index > GetPageCount()) {
        return false;
    }
    page->m_pTabbedDialog = this;
    Insert(index, PageT{std::unique_ptr<BaseDialogC>(page), nullptr, title, icon});
    return true;
}

bool TabbedDialogC::InsertPage(int index, ControllerC* page, const StringC& title, const StringC& icon)
{
    if (page == nullptr || index < 0 || index > GetPageCount() || !page->CanRun(ControllerC::WTR_TabbedDialog)) {
        return false;
    }
    page->m_pTabbedDialog = this;
    Insert(index, PageT{nullptr, std::unique_ptr<ControllerC>(page), title, icon});
    return true;
}

void TabbedDialogC::Insert(int index, PageT page)
{
    m_pages.insert(m_pages.begin() + index, std::make_unique<PageT>(std::move(page)));
    CountRevision();
    // A first page may have to come up at once. Otherwise the index follows its page: with page 2
    // in front, inserting at 1 makes it 3, while inserting at 3 changes nothing. If nothing is
    // shown and the index is still 0, a page inserted at 0 becomes the one to start with.
    if (GetPageCount() == 1) {
        StageC::Get().ShowNewPage(*this);
    } else if (index <= m_iActivePage && (m_bShown || m_iActivePage > 0)) {
        ++m_iActivePage;  // the page in front, or chosen to begin with, stays the same
    }
}

bool TabbedDialogC::RemovePage(int index)
{
    if (FindPageAt(index) == nullptr) {
        return false;
    }
    const HoldC hold(StageC::GetLives(*this));
    // It leaves first: its handlers may close all and open it again, or remove further pages.
    const std::unique_ptr<PageT> page = std::move(m_pages[index]);
    m_pages.erase(m_pages.begin() + index);
    CountRevision();
    // With three pages and 2 in front, removing 0 or 2 gives 1. With 1 in front, removing 1 keeps
    // the index and the next page moves up into it. Removing the sole page leaves 0.
    if (index < m_iActivePage || m_iActivePage == GetPageCount()) {
        m_iActivePage = std::max(0, m_iActivePage - 1);
    }
    StageC::Get().ClosePage(page->m_pController.get(), page->m_pDialog.get());
    // Its own handler may be running, and close it once more.
    if (ControllerC* controller = page->m_pController.release()) {
        // The link back is cut because the page may outlive its place in this dialog.
        controller->m_pTabbedDialog = nullptr;
        controller->m_bClosed = true;
        StageC::Destroy(controller);
    }
    if (BaseDialogC* dialog = page->m_pDialog.release()) {
        dialog->m_pTabbedDialog = nullptr;
        StageC::Destroy(dialog);
    }
    // The removal may have put another page in front, which has not come up yet.
    StageC::Get().ShowNewPage(*this);
    StageC::Get().Settle();  // a screen that the page had opened may have gone with it
    return true;
}

void TabbedDialogC::RemoveAllPages()
{
    while (GetPageCount() > 0) {
        const int last = GetPageCount() - 1;
        // This avoids bringing up pages just to remove them. With three pages and 2 in front, page
        // 1 goes first, then 0, then the one in front; with 0 in front the order is 2, 1, 0.
        RemovePage(last == m_iActivePage && last > 0 ? last - 1 : last);  // the one in front goes last
    }
}

int TabbedDialogC::GetPageCount() const
{
    return static_cast<int>(m_pages.size());
}

TabbedDialogC::PageT* TabbedDialogC::FindPageAt(int index) const
{
    // Any index out of range, -1 included, gives null, and callers rely on that instead of
    // checking it themselves.
    return index >= 0 && index < GetPageCount() ? m_pages[index].get() : nullptr;
}

BaseDialogC* TabbedDialogC::GetPage(int index) const
{
    return StageC::GetPageDialog(*this, index);
}

ControllerC* TabbedDialogC::GetPageController(int index) const
{
    const PageT* page = FindPageAt(index);
    return page != nullptr ? page->m_pController.get() : nullptr;
}

int TabbedDialogC::FindPage(int pageId) const
{
    for (int index = 0; index < GetPageCount(); ++index) {
        const BaseDialogC* dialog = GetPage(index);
        // A page whose controller has no dialog at the moment can't be found by id.
        if (dialog != nullptr && dialog->GetId() == pageId) {
            return index;
        }
    }
    return -1;
}

bool TabbedDialogC::SetActivePage(int index)
{
    // Not a change by the user, so CanChangeTab has no say in it.
    return StageC::Get().ChangePage(*this, index, false);
}

bool TabbedDialogC::SetTabVisible(int index)
{
    return ShowTab(index, true);
}

bool TabbedDialogC::SetTabInvisible(int index)
{
    return ShowTab(index, false);
}

bool TabbedDialogC::ShowTab(int index, bool show)
{
    PageT* page = FindPageAt(index);
    if (page == nullptr) {
        return false;
    }
    // Concerns the tab alone: the page in front stays in front even when its own tab is hidden.
    page->m_bVisible = show;
    CountRevision();
    return true;
}

bool TabbedDialogC::IsTabVisible(int index) const
{
    const PageT* page = FindPageAt(index);
    return page != nullptr && page->m_bVisible;
}

void TabbedDialogC::ShowTabs(bool show)
{
    m_bTabsShown = show;
    CountRevision();
}

bool TabbedDialogC::SetTabTitle(int index, const StringC& title)
{
    PageT* page = FindPageAt(index);
    if (page == nullptr) {
        return false;
    }
    page->m_strTitle = title;
    CountRevision();
    return true;
}

bool TabbedDialogC::SetTabIcon(int index, const StringC& icon)
{
    PageT* page = FindPageAt(index);
    if (page == nullptr) {
        return false;
    }
    page->m_strIcon = icon;
    CountRevision();
    return true;
}

bool TabbedDialogC::AddCtrl(CtrlC* ctrl)
{
    // Goes to the tabbed dialog's own controls, outside the pages.
    return GetCtrlList().Add(ctrl, -1);
}

bool TabbedDialogC::CanChangeTab(int, int)
{
    return true;
}

void TabbedDialogC::OnTabChange(int, int) {}

void TabbedDialogC::UpdateData()
{
    const HoldC hold(StageC::GetLives(*this));
    // Count and page are read anew in each round, since UpdateData of a page may remove pages.
    for (int index = 0; index < GetPageCount(); ++index) {
        BaseDialogC* page = GetPage(index);
        if (page != nullptr && page->IsInitialised()) {
            const HoldC holdPage(StageC::GetLives(*page));
            page->UpdateData();
        }
    }
}

int TabbedDialogC::Validate(WidgetC*& ctrl)
{
    for (int index = 0; index < GetPageCount(); ++index) {
        BaseDialogC* page = GetPage(index);
        // Pages not initialised yet count as valid. The first result other than 0 ends the search,
        // so later pages are not asked.
        const int result = page != nullptr && page->IsInitialised() ? page->Validate(ctrl) : 0;
        if (result != 0) {
            return result;
        }
    }
    return 0;
}

std::vector<CtrlC*> TabbedDialogC::GetCtrls() const
{
    // The dialog's own controls come first, then those of the pages in tab order.
    std::vector<CtrlC*> ctrls = BaseDialogC::GetCtrls();
    for (int index = 0; index < GetPageCount(); ++index) {
        if (const BaseDialogC* page = GetPage(index)) {
            const auto further = page->GetCtrls();
            ctrls.insert(ctrls.end(), further.begin(), further.end());
        }
    }
    return ctrls;
}

}  // namespace GUI
