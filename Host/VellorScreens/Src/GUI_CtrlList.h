#pragma once

#include "GUI_CtrlHolder.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace GUI {

class BaseDialogC;
class LayoutC;

/// The controls of one dialog: their order, blocks and focus.
class CtrlListC final : public CtrlHolderI {
public:
    explicit CtrlListC(BaseDialogC& dialog);
    ~CtrlListC();

    std::vector<CtrlC*> GetAll() const;
    CtrlC* Find(int id) const;

    bool Add(CtrlC* ctrl, int id);
    bool InsertBefore(CtrlC* existing, CtrlC* ctrl);
    bool Replace(CtrlC* old, CtrlC* ctrl);
    bool Remove(CtrlC* ctrl);
    void RemoveAll();
    bool Group(CtrlC* first, CtrlC* last);
    void SetLayout(LayoutC* layout);
    /// One took the other's place.
    void LeaveFor(CtrlC* old, CtrlC* ctrl);

    void InitCtrls();     ///< from now on each control is initialised when it comes
    void InitNewCtrls();  ///< nothing before the one above
    void ShowMaps();
    void HideMaps();

    void TellFocus();  ///< a focus that was set before the dialog was built
    void LoseFocus();

    bool IsInEvent(const CtrlC* ctrl) const;
    /// Numbers of the blocks around the control.
    std::vector<int> GetBlockNumbers(const CtrlC* ctrl) const;

    void ForgetCtrl(CtrlC* ctrl) override;
    void HandleCtrlEvent(CtrlC* ctrl, int event, const std::function<void()>& notify) override;
    bool FocusCtrl(CtrlC* ctrl) override;
    bool HasCtrlFocus(const CtrlC* ctrl) const override { return ctrl == m_pFocused; }
    std::vector<std::vector<CtrlC*>> GetBlocks(const CtrlC* ctrl) const override;
    BaseDialogC* GetHolderDialog() const override { return &m_dialog; }

private:
    using BlockT = std::pair<CtrlC*, CtrlC*>;

    bool IsAcceptable(const CtrlC* ctrl, int id) const;
    void Enter(CtrlC* ctrl);
    void Leave(CtrlC* ctrl);  ///< the control still stands
    void CloseBlocks(const CtrlC* ctrl);
    std::vector<CtrlC*> GetCtrls(const BlockT& block) const;

    BaseDialogC& m_dialog;
    std::vector<CtrlC*> m_ctrls;
    std::unique_ptr<LayoutC> m_pLayout;
    std::vector<BlockT> m_blocks;
    std::vector<CtrlC*> m_initialised;
    std::vector<CtrlC*> m_shownMaps;
    bool m_bInitialised = false;
    bool m_bMapsShown = false;
    CtrlC* m_pFocused = nullptr;
    bool m_bFocusTold = false;
    std::vector<CtrlC*> m_inEvent;  ///< their handlers are running, innermost last
    std::vector<CtrlC*> m_retired;  ///< to be deleted once they have returned
};

}  // namespace GUI
