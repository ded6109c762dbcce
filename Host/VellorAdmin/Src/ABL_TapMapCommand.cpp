/*
 * Takes things out of the map's selection: one command removes the last item, the other clears it.
 * Without a map or a selected item Execute returns false and changes nothing, the same condition
 * as in CanExecute, so it may be called without asking first.
 */
#include "ABL_TapMapCommand.h"

#include "GSV_GeospatialViewCtrl.h"
#include "GSV_Selection.h"

namespace ABL {

GSV::SelectionC* TapMapCommandC::GetSelection() const
{
    return m_pGsvCtrl != nullptr ? m_pGsvCtrl->GetSelection() : nullptr;
}

bool ClearSelectedObjectCommandC::Execute()
{
    GSV::SelectionC* selection = GetSelection();
    if (selection == nullptr || selection->GetItemCount() == 0) {
        return false;
    }
    // Repeated calls take the items off from the end, one at a time.
    selection->Deselect(selection->GetItem(selection->GetItemCount() - 1).GetKey());
    return true;
}

bool ClearSelectedObjectCommandC::CanExecute() const
{
    return GetSelection() != nullptr && GetSelection()->GetItemCount() > 0;
}

bool ClearSelectedObjectsCommandC::Execute()
{
    GSV::SelectionC* selection = GetSelection();
    if (selection == nullptr || selection->GetItemCount() == 0) {
        return false;
    }
    selection->Clear();
    return true;
}

bool ClearSelectedObjectsCommandC::CanExecute() const
{
    return GetSelection() != nullptr && GetSelection()->GetItemCount() > 0;
}

}  // namespace ABL
