/*
 * Keeps the controls of a dialog in order and takes them through entering, initialising, focus,
 * events and leaving. Controls come from the layout and from m_ctrls, and GetAll joins both into
 * the order on which searches and blocks rely. Handlers called from here may add, remove or
 * refocus controls, so loops work on copies and state is changed before a handler is called. A
 * control removed by RemoveAll while its own event runs waits in m_retired until its last handler
 * has returned.
 */
#include "GUI_CtrlList.h"

#include "GUI_BaseDialog.h"
#include "GUI_GeospatialViewCtrl.h"
#include "GUI_Layout.h"
#include "GUI_Life.h"
#include "GUI_Stage.h"

#include <algorithm>

namespace GUI {

CtrlListC::CtrlListC(BaseDialogC& dialog) : m_dialog(dialog) {}

CtrlListC::~CtrlListC()
{
    RemoveAll();
    std::ranges::for_each(m_retired, [](CtrlC* ctrl) { StageC::Destroy(ctrl); });
}

std::vector<CtrlC*> CtrlListC::GetAll() const
{
    std::vector<CtrlC*> ctrls;
    // Layout controls come before the others, so a block may span both groups.
    if (m_pLayout != nullptr) {
        m_pLayout->Collect(ctrls);
    }
    ctrls.insert(ctrls.end(), m_ctrls.begin(), m_ctrls.end());
    return ctrls;
}

CtrlC* CtrlListC::Find(int id) const
{
    const auto ctrls = GetAll();
    const auto found = std::ranges::find_if(ctrls, [id](const CtrlC* ctrl) { return ctrl->GetId() == id; });
    return found != ctrls.end() ? *found : nullptr;
}

bool CtrlListC::IsAcceptable(const CtrlC* ctrl, int id) const
{
    // An id of -1 skips the check for duplicates, so several controls may carry it.
    return ctrl != nullptr && !ctrl->IsAdded() && (id == -1 || Find(id) == nullptr);
}

bool CtrlListC::Add(CtrlC* ctrl, int id)
{
    // With -1 the control keeps its own id, which must be free too. The id is set only after the
    // check, so a refused control is left unchanged.
    if (!IsAcceptable(ctrl, id != -1 || ctrl == nullptr ? id : ctrl->GetId())) {
        return false;
    }
    if (id != -1) {
        ctrl->SetId(id);
    }
    m_ctrls.push_back(ctrl);
    Enter(ctrl);
    return true;
}

bool CtrlListC::InsertBefore(CtrlC* existing, CtrlC* ctrl)
{
    // Only m_ctrls is searched, so a control in the layout can't be named as the place.
    const auto place = std::ranges::find(m_ctrls, existing);
    if (place == m_ctrls.end() || !IsAcceptable(ctrl, ctrl != nullptr ? ctrl->GetId() : -1)) {
        return false;
    }
    m_ctrls.insert(place, ctrl);
    Enter(ctrl);
    return true;
}

bool CtrlListC::Replace(CtrlC* old, CtrlC* ctrl)
{
    if (m_pLayout != nullptr && m_pLayout->Replace(old, ctrl)) {
        return true;
    }
    const auto place = std::ranges::find(m_ctrls, old);
    // The newcomer may carry the id of the one it replaces. The old control is still in the list,
    // so the check for duplicates has to be skipped then.
    const bool sameId = ctrl != nullptr && place != m_ctrls.end() && old->GetId() == ctrl->GetId();
    if (place == m_ctrls.end() || !IsAcceptable(ctrl, sameId || ctrl == nullptr ? -1 : ctrl->GetId())) {
        return false;
    }
    *place = ctrl;
    ctrl->SetCtrlHolder(this);
    LeaveFor(old, ctrl);
    return true;
}

void CtrlListC::LeaveFor(CtrlC* old, CtrlC* ctrl)
{
    // The blocks move to the new control before the old one leaves, so they keep their extent.
    for (BlockT& block : m_blocks) {
        block.first = block.first == old ? ctrl : block.first;
        block.second = block.second == old ? ctrl : block.second;
    }
    Leave(old);
    InitNewCtrls();
}

bool CtrlListC::Remove(CtrlC* ctrl)
{
    // Blocks are shrunk first, while the neighbours of the control can still be found.
    CloseBlocks(ctrl);
    if (std::erase(m_ctrls, ctrl) == 0 && (m_pLayout == nullptr || !m_pLayout->Remove(ctrl))) {
        return false;
    }
    Leave(ctrl);
    return true;
}

void CtrlListC::RemoveAll()
{
    for (CtrlC* ctrl : GetAll()) {
        if (!Remove(ctrl)) {
            continue;  // went with one before
        }
        // Deleting it now would pull the object away under its running handler.
        if (IsInEvent(ctrl)) {
            m_retired.push_back(ctrl);
        } else {
            StageC::Destroy(ctrl);
        }
    }
    m_pLayout.reset();
}

void CtrlListC::SetLayout(LayoutC* layout)
{
    if (m_pLayout != nullptr) {
        for (CtrlC* ctrl : GetAll()) {
            // Only controls of the old layout leave; those in m_ctrls stay.
            if (std::ranges::find(m_ctrls, ctrl) == m_ctrls.end()) {
                Leave(ctrl);
            }
        }
    }
    m_pLayout.reset(layout);
    if (layout != nullptr) {
        layout->Attach(this);
    }
}

void CtrlListC::Enter(CtrlC* ctrl)
{
    ctrl->SetCtrlHolder(this);
    InitNewCtrls();
}

void CtrlListC::Leave(CtrlC* ctrl)
{
    // Focus, map and initialisation are undone while the holder is still set, so the handlers can
    // reach the dialog. Erasing from the lists decides whether OnHide and ExitCtrl are due, so a
    // control that was never shown or initialised gets neither.
    if (ctrl == m_pFocused) {
        LoseFocus();
    }
    if (std::erase(m_shownMaps, ctrl) > 0) {
        // The cast holds because ShowMaps enters only controls that passed its dynamic_cast.
        static_cast<GeospatialViewCtrlC*>(ctrl)->OnHide();
    }
    if (std::erase(m_initialised, ctrl) > 0) {
        ctrl->ExitCtrl();
    }
    ctrl->SetCtrlHolder(nullptr);
}

void CtrlListC::ForgetCtrl(CtrlC* ctrl)
{
    CloseBlocks(ctrl);
    std::erase(m_ctrls, ctrl);
    std::erase(m_shownMaps, ctrl);
    std::erase(m_initialised, ctrl);
    // The entry is blanked, not erased, because each running event pops one entry at its end. If A
    // is deleted while {A, B} run, {null, B} keeps both pops in step.
    std::ranges::replace(m_inEvent, ctrl, nullptr);
    if (ctrl == m_pFocused) {
        m_pFocused = nullptr;
    }
    CountRevision();
}

void CtrlListC::InitCtrls()
{
    m_bInitialised = true;
    InitNewCtrls();
}

void CtrlListC::InitNewCtrls()
{
    if (!m_bInitialised) {
        return;
    }
    for (CtrlC* ctrl : GetAll()) {
        // InitCtrl may remove controls, and a pointer from the older copy may then be dangling. It
        // is only compared until it is found in the fresh list.
        const auto ctrls = GetAll();  // an earlier one may have taken it out
        if (std::ranges::find(ctrls, ctrl) != ctrls.end() &&
            std::ranges::find(m_initialised, ctrl) == m_initialised.end()) {
            // Noted before the call, since InitCtrl may add a control and so enter this method
            // again.
            m_initialised.push_back(ctrl);
            ctrl->InitCtrl();
        }
    }
    if (m_bMapsShown) {
        ShowMaps();
    }
}

void CtrlListC::ShowMaps()
{
    // While the flag is set, InitNewCtrls also shows maps that come later.
    m_bMapsShown = true;
    for (CtrlC* ctrl : GetAll()) {
        auto* map = dynamic_cast<GeospatialViewCtrlC*>(ctrl);
        if (map != nullptr && std::ranges::find(m_shownMaps, ctrl) == m_shownMaps.end()) {
            m_shownMaps.push_back(ctrl);
            map->OnShow();
        }
    }
}

void CtrlListC::HideMaps()
{
    m_bMapsShown = false;
    while (!m_shownMaps.empty()) {
        // Each map is taken off before its handler runs, so Leave won't hide it a second time. The
        // one shown last goes first.
        auto* map = static_cast<GeospatialViewCtrlC*>(m_shownMaps.back());
        m_shownMaps.pop_back();
        map->OnHide();
    }
}

bool CtrlListC::FocusCtrl(CtrlC* ctrl)
{
    if (ctrl == m_pFocused) {
        return true;
    }
    const HoldC hold(StageC::Get().GetLives(m_dialog));
    // The id is read now because the handler for the lost focus may delete the control.
    const int left = m_pFocused != nullptr ? m_pFocused->GetId() : -1;
    const bool wasTold = m_bFocusTold;
    LoseFocus();
    if (m_pFocused != nullptr) {
        return false;  // the handler has chosen another one
    }
    m_pFocused = ctrl;
    CountRevision();
    // The dialog hears of a loss only if the focus had been told before.
    if (wasTold) {
        m_dialog.OnCtrlFocusLost(left);
    }
    TellFocus();
    return true;
}

void CtrlListC::TellFocus()
{
    // Before the dialog is initialised the focus is only remembered; a later call tells it.
    if (m_pFocused == nullptr || m_bFocusTold || !m_dialog.IsInitialised()) {
        return;
    }
    m_bFocusTold = true;
    CtrlC* ctrl = m_pFocused;
    const int id = ctrl->GetId();
    ctrl->OnFocusGot();
    // Each handler may move the focus, and then the remaining calls for this control are dropped.
    if (m_pFocused == ctrl) {
        m_dialog.OnCtrlFocusGot(id);
    }
    if (m_pFocused == ctrl) {
        m_dialog.OnFocusedCtrlChanged(id);
    }
}

void CtrlListC::LoseFocus()
{
    CtrlC* ctrl = m_pFocused;
    if (ctrl != nullptr && m_bFocusTold) {
        // Cleared before the handler, so a nested change doesn't report the loss twice. If
        // OnFocusLost of A sets the focus to B, m_pFocused is B afterwards and stays so.
        m_bFocusTold = false;
        ctrl->OnFocusLost();
    }
    if (m_pFocused == ctrl) {
        m_pFocused = nullptr;
        CountRevision();
    }
}

bool CtrlListC::IsInEvent(const CtrlC* ctrl) const
{
    return std::ranges::find(m_inEvent, ctrl) != m_inEvent.end();
}

void CtrlListC::HandleCtrlEvent(CtrlC* ctrl, int event, const std::function<void()>& notify)
{
    StageC& stage = StageC::Get();
    const HoldC hold(stage.GetLives(m_dialog));
    const int id = ctrl->GetId();

    // Marks the control as busy for as long as its handlers run. Events can nest: if A raises a
    // second event within its first and is retired there, {A, A} becomes {A} and A is kept. Only
    // the outer pop deletes it.
    struct EventT {
        explicit EventT(CtrlListC& list, CtrlC* ctrl) : m_list(list) { m_list.m_inEvent.push_back(ctrl); }
        ~EventT()
        {
            m_list.m_inEvent.pop_back();
            std::erase_if(m_list.m_retired, [this](CtrlC* retired) {
                const bool hasReturned = !m_list.IsInEvent(retired);
                if (hasReturned) {
                    StageC::Destroy(retired);
                }
                return hasReturned;
            });
        }
        CtrlListC& m_list;
    } running(*this, ctrl);

    // The value reaches the model before the observers run, so they find it there. Editing is
    // raised before the value changes, so there is nothing to store yet.
    if (event != EV_Editing) {
        stage.StoreItem(m_dialog, *ctrl);
    }
    notify();
    // Uses the saved id, since an observer may have deleted the control.
    stage.TellControllers(m_dialog, event, id);
}

bool CtrlListC::Group(CtrlC* first, CtrlC* last)
{
    const auto ctrls = GetAll();
    // A single null end stands for a block of one control. With both null nothing is found and the
    // call fails.
    BlockT block(first != nullptr ? first : last, last != nullptr ? last : first);
    const auto begin = std::ranges::find(ctrls, block.first);
    const auto end = std::ranges::find(ctrls, block.second);
    if (begin == ctrls.end() || end == ctrls.end()) {
        return false;
    }
    if (end < begin) {
        std::swap(block.first, block.second);
    }
    // A block that begins with the same control is formed anew when controls behind it come and go.
    std::erase_if(m_blocks, [&](const BlockT& other) { return other == block; });
    m_blocks.push_back(block);
    CountRevision();
    return true;
}

void CtrlListC::CloseBlocks(const CtrlC* ctrl)
{
    if (m_blocks.empty()) {
        return;
    }
    const auto ctrls = GetAll();
    const auto place = std::ranges::find(ctrls, ctrl);
    // A block of this control alone vanishes. Otherwise its end moves inwards: with controls 1 to
    // 4 and block (2, 4), removing 2 gives (3, 4) and removing 4 gives (2, 3). The neighbour
    // exists because the other end lies on that side.
    std::erase_if(m_blocks, [ctrl](const BlockT& block) { return block.first == ctrl && block.second == ctrl; });
    for (BlockT& block : m_blocks) {
        if (block.first == ctrl) {
            block.first = *(place + 1);
        } else if (block.second == ctrl) {
            block.second = *(place - 1);
        }
    }
}

std::vector<CtrlC*> CtrlListC::GetCtrls(const BlockT& block) const
{
    const auto ctrls = GetAll();
    const auto begin = std::ranges::find(ctrls, block.first);
    const auto end = std::ranges::find(begin, ctrls.end(), block.second);
    // The last control belongs to the block, hence the step beyond it.
    return {begin, end != ctrls.end() ? end + 1 : end};
}

std::vector<std::vector<CtrlC*>> CtrlListC::GetBlocks(const CtrlC* ctrl) const
{
    std::vector<std::vector<CtrlC*>> blocks;
    for (const int number : GetBlockNumbers(ctrl)) {
        blocks.push_back(GetCtrls(m_blocks[number]));
    }
    // Innermost first: blocks of 5 and 2 controls come as 2, then 5, then the whole dialog. Equal
    // sizes keep the order in which they were grouped.
    std::ranges::stable_sort(blocks, {}, &std::vector<CtrlC*>::size);
    blocks.push_back(GetAll());
    return blocks;
}

std::vector<int> CtrlListC::GetBlockNumbers(const CtrlC* ctrl) const
{
    std::vector<int> numbers;
    for (size_t i = 0; i < m_blocks.size(); ++i) {
        const auto ctrls = GetCtrls(m_blocks[i]);
        if (std::ranges::find(ctrls, ctrl) != ctrls.end()) {
            // The numbers are positions in m_blocks and shift when a block before them is erased.
            numbers.push_back(static_cast<int>(i));
        }
    }
    return numbers;
}

}  // namespace GUI
