/*
 * Carries the steps shared by builders of simple shapes: it sets up the screen, turns the chosen
 * points into a primitive, and either draws that on the canvas or passes it to the application
 * model as the reference. Derived classes supply texts, inputs, primitive and drawer. Preview and
 * final build both start from a newly created primitive, so no calculated state passes between
 * them. Point inputs have consecutive ids from MI_Points, which the loops here rely on.
 */
#include "PCC_ShapeBuilderController.h"

#include "API_Assert.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CanvasDrawer.h"
#include "PCC_Primitive.h"
#include "PCC_Reference.h"
#include "PCC_Tokens.h"

namespace PCC {

using M = PrimitiveBuilderModel;

AppModel* ShapeBuilderController::GetAppModel() const
{
    auto* appModel = dynamic_cast<AppModel*>(GetModel());
    VERIFY(appModel != nullptr);
    return appModel;
}

void ShapeBuilderController::OnInitController()
{
    constexpr int help = 150041;

    if (GetAppModel() == nullptr) {
        return;
    }
    // The input page has to exist before its dialog is fetched and before AddInputs runs; the base
    // class initialises last, once job and pages are set.
    SetTitle(StringC(AT_AppId, GetTexts().m_iTitle));
    GetBuilderModel()->SetJob(GetAppModel()->m_JobHelper);
    AddInputPage();
    GetInputDialog()->SetText(StringC(AT_AppId, GetTexts().m_iExplanation));
    GetInputDialog()->SetHelpId(help);
    AddInputs();
    AddGsvPage();
    PrimitiveBuilderController::OnInitController();
}

GUI::BaseCtrlC* ShapeBuilderController::AddPoint(int captionToken, int labelToken)
{
    GUI::BaseCtrlC* uxPoint = AddPointInput(StringC(AT_AppId, labelToken));
    uxPoint->SetLabel(StringC(AT_AppId, captionToken));
    return uxPoint;
}

GUI::BaseCtrlC* ShapeBuilderController::AddRadius()
{
    constexpr double first = 1.0;

    GUI::BaseCtrlC* uxRadius = AddDistanceInput();
    uxRadius->SetLabel(StringC(AT_AppId, P_PCC_REF_PRIM_CYLINDER_RADIUS_TOK));
    GetBuilderModel()->SetItemDistance(uxRadius->GetId(), first);
    return uxRadius;
}

void ShapeBuilderController::FeedPoints(PrimitiveI& primitive) const
{
    // Stops at the first id without an input and skips inputs with no point yet: with three inputs
    // and the second empty, the primitive gets the first and third.
    for (int itemId = M::MI_Points; GetBuilderModel()->ItemPointExist(itemId); ++itemId) {
        const ItemPoint& item = GetBuilderModel()->GetItemPoint(itemId);
        if (item.point) {
            primitive.AddPoint(Point::FromGmpPoint(*item.point), item.name);
        }
    }
}

unsigned ShapeBuilderController::GetPointId(int index) const
{
    return GetBuilderModel()->GetLastingId(M::MI_Points + index);
}

void ShapeBuilderController::RestorePoints(std::initializer_list<unsigned> uniqueIds)
{
    // Ids are matched by position, so the third one goes to input MI_Points + 2.
    int itemId = M::MI_Points;
    for (const unsigned uniqueId : uniqueIds) {
        GetBuilderModel()->ReadItemPoint(itemId++, uniqueId, GetBuilderModel()->GetJob().GetDatabase());
    }
}

bool ShapeBuilderController::DrawPrimitive()
{
    const std::unique_ptr<PrimitiveI> primitive = CreatePrimitive();
    primitive->Calculate();
    GetCanvas().Clear();
    const std::shared_ptr<CanvasDrawer> drawer = CreateDrawer();
    drawer->SetCanvas(&GetCanvas());
    // Only a second view of the object that primitive still owns.
    auto* reference = dynamic_cast<ReferenceI*>(primitive.get());
    reference->SetSignInverted(GetAppModel()->GetConfigModel()->GetInvertProjectionSign());  // for the arrow
    drawer->SetReference(reference);
    drawer->DrawSurface();
    return true;
}

bool ShapeBuilderController::BuildReference()
{
    constexpr unsigned noShape = 8008;

    std::unique_ptr<PrimitiveI> primitive = CreatePrimitive();
    // A failed calculation returns here, before the application model is touched.
    if (!primitive->Calculate()) {
        GUI::Tell(noShape, StringC(AT_AppId, GetTexts().m_iFailure));
        return false;
    }
    AppModel* appModel = GetAppModel();
    // After release nothing in this function deletes the shape.
    auto* reference = dynamic_cast<ReferenceI*>(primitive.release());
    reference->SetDrawer(CreateDrawer());
    appModel->SetReference(reference, StringC(AT_AppId, GetTexts().m_iReferenceName));
    appModel->SetReferenceTotalPoints(0);
    appModel->SetReferenceTotalTriangles(0);
    for (int itemId = M::MI_Points; GetBuilderModel()->ItemPointExist(itemId); ++itemId) {
        appModel->m_ReferencePoints.push_back(GetBuilderModel()->GetLastingId(itemId));
    }
    return true;
}

}  // namespace PCC
