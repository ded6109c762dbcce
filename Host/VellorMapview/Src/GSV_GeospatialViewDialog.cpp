/*
 * Wraps one map control in a dialog, which creates and adds it and passes on its selection.
 */
#include "GSV_GeospatialViewDialog.h"

#include "GSV_GeospatialViewCtrl.h"

namespace GSV {

GeospatialViewDialogC::GeospatialViewDialogC() : m_pGsvCtrl(new GeospatialViewCtrlC)
{
    AddCtrl(m_pGsvCtrl);
}

SelectionC* GeospatialViewDialogC::GetSelection() const
{
    return m_pGsvCtrl->GetSelection();
}

}  // namespace GSV
