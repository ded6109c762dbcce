#include "WP_RoadBaseMapController.h"

#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "WP_ConfigContainer.h"
#include "WP_PanelInfo.h"

namespace WP {

namespace {

/// What the map is told about its use; 0 for none.
int GetMapKind(const ConfigContainerC& configs)
{
    const int check = configs.IsCheckSetoutActive() ? 2 : 0;
    switch (configs.GetActiveJobMode()) {
        case ABL::AppSystemInfoC::JM_RoadJob:
            return 6 + check;
        case ABL::AppSystemInfoC::JM_RailJob:
            return 10 + check;
        case ABL::AppSystemInfoC::JM_TunnelJob:
            return 14 + check;
        default:
            return 0;
    }
}

}  // namespace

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
    if (const int kind = GetMapKind(*ConfigContainerC::Instance()); kind != 0) {
        GetGsvCtrl()->SetMapKind(kind);
    }
    VERIFY(AddDialog(mapDialogId, m_pDialog, true));
}

void RoadBaseMapControllerC::OnInitController()
{
    constexpr int stakeMapTitle = 23;
    SetupMap();
    if (GetMapStyle() == MS_Stake && m_pDialog != nullptr) {
        m_pDialog->SetTitle(GetDialogTitleStr(stakeMapTitle));
        m_pDialog->SetHelpId(504);
    }
}

}  // namespace WP
