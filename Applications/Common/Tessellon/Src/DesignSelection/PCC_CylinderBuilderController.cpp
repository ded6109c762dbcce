/*
 * Supplies what a cylinder adds to the general shape page: texts, input lines, the primitive, its
 * drawer and the stored inputs. Points 0 and 1 are the ends of the axis and distance 0 is the one
 * radius; building, loading and saving all rely on this numbering. Loading and saving handle the
 * cylinder's own values first and then call the base class.
 */
#include "PCC_CylinderBuilderController.h"

#include "GUI_BaseCtrl.h"
#include "GUI_StandardDialog.h"
#include "PCC_AppModel.h"
#include "PCC_CylinderDrawer.h"
#include "PCC_Tokens.h"

namespace PCC {

ShapeBuilderController::TextsT CylinderBuilderController::GetTexts() const
{
    return {T_PCC_REF_PRIM_CYLINDER_TOK, L_PCC_REF_PRIM_CYLINDER_TOK, M_PCC_ERR_CREATING_CYLINDER_TOK,
            V_PCC_REF_CYLINDER_TOK};
}

void CylinderBuilderController::AddInputs()
{
    GUI::BaseCtrlC* first = AddPoint(P_PCC_REF_PRIM_CYLINDER_PT1_TOK, I_PCC_REF_PRIM_CYLINDER_PT1_TOK);
    GUI::BaseCtrlC* second = AddPoint(P_PCC_REF_PRIM_CYLINDER_PT2_TOK, I_PCC_REF_PRIM_CYLINDER_PT2_TOK);
    // One radius holds for both ends, so the points are grouped with each other and the radius
    // stays ungrouped.
    GetInputDialog()->Group(first, second);
    AddRadius();
}

std::unique_ptr<PrimitiveI> CylinderBuilderController::CreatePrimitive() const
{
    auto cylinder = std::make_unique<Cylinder>();
    FeedPoints(*cylinder);
    cylinder->SetRadius(GetBuilderModel()->GetDistance(0));
    return cylinder;
}

std::shared_ptr<CanvasDrawer> CylinderBuilderController::CreateDrawer() const
{
    return std::make_shared<CylinderDrawer>();
}

void CylinderBuilderController::LoadSettings()
{
    unsigned first = 0;
    unsigned second = 0;
    double radius = 0.0;
    // Without stored values the inputs stay as they are; otherwise the radius goes into the item
    // that GetDistance(0) reads.
    if (GetAppModel()->m_Settings.LoadCylinder(first, second, radius)) {
        RestorePoints({first, second});
        GetBuilderModel()->SetItemDistance(PrimitiveBuilderModel::MI_Distances, radius);
    }
    ShapeBuilderController::LoadSettings();
}

void CylinderBuilderController::SaveSettings()
{
    GetAppModel()->m_Settings.SaveCylinder(GetPointId(0), GetPointId(1), GetBuilderModel()->GetDistance(0));
    ShapeBuilderController::SaveSettings();
}

}  // namespace PCC
