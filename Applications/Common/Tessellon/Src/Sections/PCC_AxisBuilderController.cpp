/*
 * Lets the user pick two points and makes them the axis of the sections model. The builder model
 * holds them at POINT_A and POINT_B; GetPoints reads them for both the arrow in the view and the
 * final check in BuildReference. Settings keep the ids of the points, which LoadSettings turns
 * back into points of the job.
 */
#include "PCC_AxisBuilderController.h"

#include "API_Assert.h"
#include "GSV_AppDataManager.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_BaseCtrl.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "PCC_AppModel.h"
#include "PCC_PrimitiveBuilderModel.h"
#include "PCC_SectionsModel.h"
#include "PCC_Tokens.h"

namespace PCC {
namespace {

constexpr int POINT_A = PrimitiveBuilderModel::MI_Points;
constexpr int POINT_B = POINT_A + 1;

}  // namespace

AppModel& AxisBuilderController::GetAppModel() const
{
    return static_cast<AppModel&>(*GetModel());
}

void AxisBuilderController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_DEFINE_AXIS_TOK));
    GetBuilderModel()->SetJob(GetAppModel().m_JobHelper);
    AddInputPage();
    GetInputDialog()->SetText(StringC(AT_AppId, L_PCC_CHOOSE_MEAS_AXIS_TOK));
    // The inputs are added in the order of POINT_A and POINT_B, the indices used for grouping,
    // loading and reading them.
    AddPointInput(StringC(AT_AppId, I_PCC_REF_PRIM_CYLINDER_PT1_TOK))
        ->SetLabel(StringC(AT_AppId, P_PCC_REF_PRIM_CYLINDER_PT1_TOK));
    AddPointInput(StringC(AT_AppId, I_PCC_REF_PRIM_CYLINDER_PT2_TOK))
        ->SetLabel(StringC(AT_AppId, P_PCC_REF_PRIM_CYLINDER_PT2_TOK));
    VERIFY(GetInputDialog()->Group(POINT_A, POINT_B));
    AddGsvPage();
    PrimitiveBuilderController::OnInitController();
}

void AxisBuilderController::LoadSettings()
{
    unsigned a = 0;
    unsigned b = 0;
    // Without a stored axis both points stay as they are.
    if (GetAppModel().m_Settings.LoadAxis(a, b)) {
        ODM::DbDatabaseC* job = GetBuilderModel()->GetJob().GetDatabase();
        GetBuilderModel()->ReadItemPoint(POINT_A, a, job);
        GetBuilderModel()->ReadItemPoint(POINT_B, b, job);
    }
    PrimitiveBuilderController::LoadSettings();
}

void AxisBuilderController::SaveSettings()
{
    GetAppModel().m_Settings.SaveAxis(GetBuilderModel()->GetLastingId(POINT_A),
                                      GetBuilderModel()->GetLastingId(POINT_B));
    PrimitiveBuilderController::SaveSettings();
}

bool AxisBuilderController::GetPoints(Point& a, Point& b) const
{
    const auto first = GetBuilderModel()->GetItemPoint(POINT_A).point;
    const auto second = GetBuilderModel()->GetItemPoint(POINT_B).point;
    // Tested before a and b are written, so the caller's points are untouched on false.
    if (first == nullptr || second == nullptr) {
        return false;
    }
    a = Point::FromGmpPoint(*first);
    b = Point::FromGmpPoint(*second);
    return true;
}

bool AxisBuilderController::DrawPrimitive()
{
    GSV::AppDataManagerC* items = GetGsvCtrl()->GetAppDataManager();
    // Cleared first so that no old arrow stays when a point is missing.
    items->Clear();
    Point a, b;
    if (!GetPoints(a, b)) {
        return false;
    }
    constexpr int headAtEnd = 3;
    items->AddArrow({GSV::CoordPntC(a.ToSensorPoint()), GSV::CoordPntC(b.ToSensorPoint())}, GSV::LS_Solid, headAtEnd,
                    "#f7931e");
    return true;
}

bool AxisBuilderController::BuildReference()
{
    constexpr double shortest = 0.001;
    Point a, b;
    if (!GetPoints(a, b)) {
        return false;
    }
    // Points this close give no usable direction: 0.0005 apart is refused with a hint at the
    // second point, 0.001 is accepted.
    if (a.DistanceTo(b) < shortest) {
        GUI::ShowInfoText(StringC(AT_AppId, I_PCC_REF_PRIM_CYLINDER_PT2_TOK));
        return false;
    }
    GetAppModel().m_sectionsModel->SetAxis(a, b);
    return true;
}

}  // namespace PCC
