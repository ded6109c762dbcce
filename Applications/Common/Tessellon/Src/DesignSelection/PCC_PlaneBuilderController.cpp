/*
 * Supplies what a plane screen needs: texts, input lines, the primitive, its drawer and the points
 * kept from last time. Each method asks the application model for the reference source and
 * branches on it, so nothing about the kind of plane is stored here. The source must therefore
 * stay the same while the screen is open; otherwise the number of inputs would no longer match the
 * primitive, the drawer and the saved points.
 */
#include "PCC_PlaneBuilderController.h"

#include "API_Assert.h"
#include "GUI_BaseCtrl.h"
#include "GUI_StandardDialog.h"
#include "PCC_AppModel.h"
#include "PCC_PlaneDrawer.h"
#include "PCC_PlaneHzDrawer.h"
#include "PCC_PlaneVtDrawer.h"
#include "PCC_Tokens.h"

namespace PCC {

ShapeBuilderController::TextsT PlaneBuilderController::GetTexts() const
{
    switch (GetAppModel()->GetReferenceSource()) {
        case RS_PlaneHz:
            return {T_PCC_REF_PRIM_PLANEHZ_TOK, L_PCC_REF_PRIM_PLANEHZ_TOK, M_PCC_ERR_CREATING_PLANE_TOK,
                    V_PCC_REF_PLANEHZ_TOK};
        case RS_PlaneVt:
            return {T_PCC_REF_PRIM_PLANEVT_TOK, L_PCC_REF_PRIM_PLANEVT_TOK, M_PCC_ERR_CREATING_PLANE_TOK,
                    V_PCC_REF_PLANEVT_TOK};
        default:
            return {T_PCC_REF_PRIM_PLANE_TOK, L_PCC_REF_PRIM_PLANE_TOK, M_PCC_ERR_CREATING_PLANE_TOK,
                    V_PCC_REF_PLANE_TOK};
    }
}

void PlaneBuilderController::AddInputs()
{
    // One point fixes a horizontal plane, two an upright one and three a general one. SaveSettings
    // counts on these numbers when it asks for points 0, 1 and 2.
    const auto source = GetAppModel()->GetReferenceSource();
    if (source == RS_PlaneHz) {
        AddPoint(P_PCC_REF_PRIM_PLANE_PT_TOK, I_PCC_REF_PRIM_PLANE_PT_TOK);
        return;
    }
    GUI::BaseCtrlC* first = AddPoint(P_PCC_REF_PRIM_PLANE_PT1_TOK, I_PCC_REF_PRIM_PLANE_PT1_TOK);
    GUI::BaseCtrlC* last = AddPoint(P_PCC_REF_PRIM_PLANE_PT2_TOK, I_PCC_REF_PRIM_PLANE_PT2_TOK);
    // Only the general plane gets a third line, and last then moves on to it so that the group
    // spans all three. VERIFY reports a source that is no plane at all, which would be treated as
    // a general plane here.
    if (source != RS_PlaneVt) {
        VERIFY(source == RS_Plane);
        last = AddPoint(P_PCC_REF_PRIM_PLANE_PT3_TOK, I_PCC_REF_PRIM_PLANE_PT3_TOK);
    }
    GetInputDialog()->Group(first, last);
}

std::unique_ptr<PrimitiveI> PlaneBuilderController::CreatePrimitive() const
{
    std::unique_ptr<PrimitiveI> plane;
    switch (GetAppModel()->GetReferenceSource()) {
        case RS_PlaneHz:
            plane = std::make_unique<PlaneHz>();
            break;
        case RS_PlaneVt:
            plane = std::make_unique<PlaneVt>();
            break;
        default:
            plane = std::make_unique<Plane>();
    }
    FeedPoints(*plane);
    return plane;
}

std::shared_ptr<CanvasDrawer> PlaneBuilderController::CreateDrawer() const
{
    switch (GetAppModel()->GetReferenceSource()) {
        case RS_PlaneHz:
            return std::make_shared<PlaneHzDrawer>();
        case RS_PlaneVt:
            return std::make_shared<PlaneVtDrawer>();
        default:
            return std::make_shared<PlaneDrawer>();
    }
}

void PlaneBuilderController::LoadSettings()
{
    // Each kind of plane has its own saved points, so saving one kind leaves those of the others
    // alone. When nothing can be loaded, RestorePoints isn't called and the inputs keep the points
    // they started on.
    const AppDbSettings& settings = GetAppModel()->m_Settings;
    unsigned points[3] = {};
    switch (GetAppModel()->GetReferenceSource()) {
        case RS_PlaneHz:
            if (settings.LoadPlaneHz(points[0])) {
                RestorePoints({points[0]});
            }
            break;
        case RS_PlaneVt:
            if (settings.LoadPlaneVt(points[0], points[1])) {
                RestorePoints({points[0], points[1]});
            }
            break;
        default:
            if (settings.LoadPlane(points[0], points[1], points[2])) {
                RestorePoints({points[0], points[1], points[2]});
            }
    }
    ShapeBuilderController::LoadSettings();
}

void PlaneBuilderController::SaveSettings()
{
    AppDbSettings& settings = GetAppModel()->m_Settings;
    switch (GetAppModel()->GetReferenceSource()) {
        case RS_PlaneHz:
            settings.SavePlaneHz(GetPointId(0));
            break;
        case RS_PlaneVt:
            settings.SavePlaneVt(GetPointId(0), GetPointId(1));
            break;
        default:
            settings.SavePlane(GetPointId(0), GetPointId(1), GetPointId(2));
    }
    ShapeBuilderController::SaveSettings();
}

}  // namespace PCC
