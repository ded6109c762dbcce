/*
 * Ties a controller to a map view. SetGsv points four observers at the map's subjects, and these
 * call the virtual event handlers, which here only write a log entry. GetGsv makes a map when none
 * is set and then runs InitGsv and InitContextMenu, which derived classes can override.
 */
#include "PCC_GsvController.h"

#include "ABL_CommandRegistry.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GSV_ContextMenuCommand.h"
#include "GSV_GeospatialViewCtrl.h"

namespace PCC {
namespace {

void Trace(const char* event, int a, int b)
{
    API::Log("PCC_Tessellon", 3, "%s (%d, %d)", event, a, b);
}

}  // namespace

GsvController::GsvController(const ABL::JobHelperRefC& job) : m_JobHelperRef(job) {}

GsvController::~GsvController() = default;

void GsvController::SetGsv(GSV::GeospatialViewCtrlC* gsv)
{
    // All four let go of the former map before they attach to the new one; with null they stay
    // detached.
    for (OBS::ObserverC* observer : {&m_showObserver, &m_hideObserver, &m_ctrlObserver, &m_selectionObserver}) {
        observer->Detach();
    }
    m_pGsv = gsv;
    if (m_pGsv != nullptr) {
        m_showObserver.Attach(m_pGsv->GetShownSubject());
        m_hideObserver.Attach(m_pGsv->GetHiddenSubject());
        m_ctrlObserver.Attach(m_pGsv->GetSubject());
        m_selectionObserver.Attach(m_pGsv->GetSelection()->GetSubject());
    }
}

GSV::GeospatialViewCtrlC* GsvController::GetGsv()
{
    if (m_pGsv == nullptr) {
        // SetGsv comes first because InitGsv, AddContextMenuItem and AddSeparator need m_pGsv. A
        // map handed in through SetGsv from outside doesn't get the two Init steps here.
        SetGsv(new GSV::GeospatialViewCtrlC);
        InitGsv();
        InitContextMenu();
    }
    return m_pGsv;
}

void GsvController::InitGsv()
{
    if (VERIFY(m_pGsv != nullptr)) {
        VERIFY(m_JobHelperRef.Ptr()->IsOpen());
        m_pGsv->SetJob(m_JobHelperRef);
    }
}

void GsvController::AddContextMenuItem(const StringC& text, int commandId)
{
    if (!VERIFY(m_pGsv != nullptr)) {
        return;
    }
    GSV::ContextMenuCommandI* command = ABL::CommandRegistryC::Instance()->CreateMapCommand(commandId);
    // The command is this method's to delete until the map accepts it, so it is deleted only when
    // the map refuses.
    if (VERIFY(command != nullptr) && !VERIFY(m_pGsv->AddContextMenuItem(command, text, commandId))) {
        delete command;
    }
}

void GsvController::AddSeparator()
{
    if (VERIFY(m_pGsv != nullptr)) {
        m_pGsv->AddContextMenuItem(nullptr, StringC(), -1);
    }
}

void GsvController::OnGsvShowEvent(int a, int b)
{
    Trace("OnGsvShowEvent", a, b);
}

void GsvController::OnGsvHideEvent(int a, int b)
{
    Trace("OnGsvHideEvent", a, b);
}

void GsvController::OnGsvSelectionEvent(int a, int b)
{
    Trace("OnGsvSelectionEvent", a, b);
}

void GsvController::OnGsvCtrlEvent(int a, int b)
{
    Trace("OnGsvCtrlEvent", a, b);
}

}  // namespace PCC
