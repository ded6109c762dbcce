/*
 * Gives a road map controller its job and, on request, a map dialog of its own, whose view control
 * becomes the one the controller works with. The map itself is set up later, in OnInitController.
 */
#include "WP_RoadBaseMapController.h"

#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "WP_MapKind.h"
#include "WP_PanelInfo.h"

namespace WP {

RoadBaseMapControllerC::RoadBaseMapControllerC(MapStyleT style, int mapDialogId, ODM::DbDatabaseC* roadJob,
                                               bool createDialog)
    : RoadMapHandlerC(style)
{
    SetRoadJobDatabase(roadJob);
    if (!createDialog) {
        return;
    }
    m_pDialog = new GSV::GeospatialViewDialogC;
    SetGsvCtrl(m_pDialog->GetGsvCtrl());
    GetGsvCtrl()->SetMapKind(GetMapKind(false));
    VERIFY(AddDialog(mapDialogId, m_pDialog, true));
}

void RoadBaseMapControllerC::OnInitController()
{
    constexpr int stakeMapTitle = 23;
    SetupMap();
    // The dialog is tested because the constructor may have been told to make none.
    if (GetMapStyle() == MS_Stake && m_pDialog != nullptr) {
        m_pDialog->SetTitle(GetDialogTitleStr(stakeMapTitle));
        m_pDialog->SetHelpId(504);
    }
}

}  // namespace WP
