/*
 * Gives controllers their common behaviour: finding the application, starting once, looking up
 * controls and closing. Opening and closing are left to StageC, which Close asks and which the
 * destructor tells to forget the controller. Questions that concern the surroundings climb through
 * m_pParent, while GetCtrl searches downwards through the child dialogs. Several handlers here are
 * plain defaults that do nothing or agree.
 */
#include "GUI_Controller.h"

#include "GUI_Application.h"
#include "GUI_BaseDialog.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Stage.h"
#include "GUI_TabbedDialog.h"

namespace GUI {

ControllerC::ControllerC(int) {}

ControllerC::~ControllerC()
{
    StageC::Get().Forget(*this);
}

ApplicationC* ControllerC::GetApplication() const
{
    if (auto* application = dynamic_cast<ApplicationC*>(m_pParent)) {
        return application;
    }
    // The parent's answer wins over m_pApplication, which counts only when the whole chain above
    // yields nothing.
    const auto* parent = dynamic_cast<const ControllerC*>(m_pParent);
    ApplicationC* application = parent != nullptr ? parent->GetApplication() : nullptr;
    return application != nullptr ? application : m_pApplication;
}

void ControllerC::SetTitle(const StringC& title)
{
    m_strTitle = title;
    CountRevision();
}

CtrlC* ControllerC::GetCtrl(int ctrlId) const
{
    for (const auto& [id, dialog] : m_pChildren->m_dialogs) {
        if (CtrlC* ctrl = dialog->GetCtrl(ctrlId)) {
            return ctrl;
        }
    }
    return nullptr;
}

ComboLineCtrlC* ControllerC::GetComboLine(int ctrlId) const
{
    return dynamic_cast<ComboLineCtrlC*>(GetCtrl(ctrlId));
}

bool ControllerC::IsReturning() const
{
    // The parent is asked only when m_pTabbedDialog is set, so a page also counts as returning
    // while its parent does.
    const auto* tabbed = m_pTabbedDialog != nullptr ? dynamic_cast<const ControllerC*>(m_pParent) : nullptr;
    return m_bReturning || (tabbed != nullptr && tabbed->IsReturning());
}

void ControllerC::Init()
{
    // The flag is set before the handler runs, so a nested Init does nothing.
    if (!std::exchange(m_bInitialised, true)) {
        const HoldC hold(StageC::GetLives(*this));
        OnInitController();
    }
}

void ControllerC::Update()
{
    OnUpdate();
}

bool ControllerC::Close(int exitCode, bool ask)
{
    return StageC::Get().Close(*this, exitCode, ask);
}

void ControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == -1) {  // a page wants to close
        Close(exitCode);
        return;
    }
    const ControllerC* child = GetController(id);
    // A child that the stage still has open is kept.
    if (child != nullptr && !StageC::Get().IsOpen(*child)) {
        RemoveController(id);
    }
}

void ControllerC::OnControllerClosed(int) {}

bool ControllerC::ConfirmClose(bool)
{
    return true;
}

bool ControllerC::CanRun(WhereToRunFlagT)
{
    return true;
}

void ControllerC::OnUserEvent(int, int) {}

}  // namespace GUI
