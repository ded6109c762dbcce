/*
 * Supplies what a cone adds to the general shape page: texts, input lines, the primitive, its
 * drawer and the stored inputs. Point 0 and distance 0 describe one end of the axis, point 1 and
 * distance 1 the other; building, loading and saving all rely on this numbering. Loading and
 * saving handle the cone's own values first and then call the base class.
 */
#include "PCC_ConeBuilderController.h"

#include "GUI_BaseCtrl.h"
#include "GUI_StandardDialog.h"
#include "PCC_AppModel.h"
#include "PCC_ConeDrawer.h"
#include "PCC_Tokens.h"

namespace PCC {

ShapeBuilderController::TextsT ConeBuilderController::GetTexts() const
{
    return {T_PCC_REF_PRIM_CONE_TOK, L_PCC_REF_PRIM_CONE_TOK, M_PCC_ERR_CREATING_CONE_TOK, V_PCC_REF_CONE_TOK};
}

void ConeBuilderController::AddInputs()
{
    GUI::BaseCtrlC* pointA = AddPoint(P_PCC_REF_PRIM_CYLINDER_PT1_TOK, I_PCC_REF_PRIM_CYLINDER_PT1_TOK);
    // Each radius is added right after its point and grouped with it, so the radii come in the
    // same order as the points.
    GetInputDialog()->Group(pointA, AddRadius());
    GUI::BaseCtrlC* pointB = AddPoint(P_PCC_REF_PRIM_CYLINDER_PT2_TOK, I_PCC_REF_PRIM_CYLINDER_PT2_TOK);
    GetInputDialog()->Group(pointB, AddRadius());
}

std::unique_ptr<PrimitiveI> ConeBuilderController::CreatePrimitive() const
{
    auto cone = std::make_unique<Cone>();
    FeedPoints(*cone);
    cone->SetRadii(GetBuilderModel()->GetDistance(0), GetBuilderModel()->GetDistance(1));
    return cone;
}

std::shared_ptr<CanvasDrawer> ConeBuilderController::CreateDrawer() const
{
    return std::make_shared<ConeDrawer>();
}

void ConeBuilderController::LoadSettings()
{
    unsigned pointA = 0;
    unsigned pointB = 0;
    double radiusA = 0.0;
    double radiusB = 0.0;
    // Without stored values the inputs stay as they are.
    if (GetAppModel()->m_Settings.LoadCone(pointA, pointB, radiusA, radiusB)) {
        RestorePoints({pointA, pointB});
        GetBuilderModel()->SetItemDistance(PrimitiveBuilderModel::MI_Distances, radiusA);
        // The radii are consecutive items from MI_Distances on, so this one is what SaveSettings
        // reads as GetDistance(1).
        GetBuilderModel()->SetItemDistance(PrimitiveBuilderModel::MI_Distances + 1, radiusB);
    }
    ShapeBuilderController::LoadSettings();
}

void ConeBuilderController::SaveSettings()
{
    GetAppModel()->m_Settings.SaveCone(GetPointId(0), GetPointId(1), GetBuilderModel()->GetDistance(0),
                                       GetBuilderModel()->GetDistance(1));
    ShapeBuilderController::SaveSettings();
}

}  // namespace PCC
