#include "GUI_Layout.h"

#include "GUI_Ctrl.h"
#include "GUI_CtrlList.h"

#include <algorithm>

namespace GUI {

/// Passes on to the dialog, once there is one.
class LayoutC::HolderC final : public CtrlHolderI {
public:
    explicit HolderC(LayoutC& layout) : m_layout(layout) {}

    void ForgetCtrl(CtrlC* ctrl) override
    {
        if (m_pDialog != nullptr) {
            m_pDialog->ForgetCtrl(ctrl);
        }
        std::erase_if(m_layout.m_parts, [ctrl](const PartT& part) { return part.m_pCtrl == ctrl; });
    }

    void HandleCtrlEvent(CtrlC* ctrl, int event, const std::function<void()>& notify) override
    {
        if (m_pDialog != nullptr) {
            m_pDialog->HandleCtrlEvent(ctrl, event, notify);
        } else {
            notify();
        }
    }

    bool FocusCtrl(CtrlC* ctrl) override { return m_pDialog != nullptr && m_pDialog->FocusCtrl(ctrl); }
    bool HasCtrlFocus(const CtrlC* ctrl) const override
    {
        return m_pDialog != nullptr && m_pDialog->HasCtrlFocus(ctrl);
    }
    std::vector<std::vector<CtrlC*>> GetBlocks(const CtrlC* ctrl) const override
    {
        return m_pDialog != nullptr ? m_pDialog->GetBlocks(ctrl) : std::vector<std::vector<CtrlC*>>();
    }

    BaseDialogC* GetHolderDialog() const override
    {
        return m_pDialog != nullptr ? m_pDialog->GetHolderDialog() : nullptr;
    }

    CtrlListC* m_pDialog = nullptr;

private:
    LayoutC& m_layout;
};

LayoutC::LayoutC(int kind) : m_iKind(kind), m_pHolder(std::make_unique<HolderC>(*this)) {}

LayoutC::~LayoutC()
{
    for (const PartT& part : std::exchange(m_parts, {})) {
        if (part.m_pCtrl != nullptr) {
            part.m_pCtrl->SetCtrlHolder(nullptr);
        }
        delete part.m_pCtrl;
        delete part.m_pLayout;
    }
}

void LayoutC::Add(CtrlC* ctrl)
{
    if (ctrl == nullptr || ctrl->IsAdded()) {
        return;
    }
    m_parts.push_back({ctrl, nullptr});
    ctrl->SetCtrlHolder(m_pHolder.get());
    if (m_pHolder->m_pDialog != nullptr) {
        m_pHolder->m_pDialog->InitNewCtrls();
    }
}

void LayoutC::Add(LayoutC* layout)
{
    if (layout != nullptr && layout != this) {
        m_parts.push_back({nullptr, layout});
        layout->Attach(m_pHolder->m_pDialog);
    }
}

bool LayoutC::Replace(CtrlC* old, CtrlC* ctrl)
{
    for (PartT& part : m_parts) {
        if (part.m_pLayout != nullptr && part.m_pLayout->Replace(old, ctrl)) {
            return true;
        }
        if (part.m_pCtrl == old && old != nullptr && ctrl != nullptr && !ctrl->IsAdded()) {
            CtrlListC* dialog = m_pHolder->m_pDialog;
            part.m_pCtrl = ctrl;
            ctrl->SetCtrlHolder(m_pHolder.get());
            if (dialog != nullptr) {
                dialog->LeaveFor(old, ctrl);
            } else {
                old->SetCtrlHolder(nullptr);
            }
            return true;
        }
    }
    return false;
}

bool LayoutC::Remove(CtrlC* ctrl)
{
    return std::ranges::any_of(
               m_parts,
               [ctrl](const PartT& part) { return part.m_pLayout != nullptr && part.m_pLayout->Remove(ctrl); }) ||
           std::erase_if(m_parts, [ctrl](const PartT& part) { return ctrl != nullptr && part.m_pCtrl == ctrl; }) > 0;
}

void LayoutC::Attach(CtrlListC* dialog)
{
    m_pHolder->m_pDialog = dialog;
    for (const PartT& part : m_parts) {
        if (part.m_pLayout != nullptr) {
            part.m_pLayout->Attach(dialog);
        }
    }
    if (dialog != nullptr) {
        dialog->InitNewCtrls();
    }
}

void LayoutC::Collect(std::vector<CtrlC*>& ctrls) const
{
    for (const PartT& part : m_parts) {
        if (part.m_pLayout != nullptr) {
            part.m_pLayout->Collect(ctrls);
        } else {
            ctrls.push_back(part.m_pCtrl);
        }
    }
}

}  // namespace GUI
