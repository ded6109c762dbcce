#include "PCC_CalculationController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_UserEventHandler.h"
#include "PCC_Alignment.h"
#include "PCC_AlignmentDesignCtrl.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CalculationCommand.h"
#include "PCC_PointCloud.h"
#include "PCC_ReferenceSource.h"
#include "PCC_StatisticsCalculator.h"
#include "PCC_Tokens.h"

#include <vector>

namespace PCC {
namespace {

constexpr int STORED_VERSION = 1;

std::vector<GUIEx::GModelPersistence> GetStoredItems()
{
    constexpr int design = 107;
    constexpr int offset = 109;
    std::vector<GUIEx::GModelPersistence> stored;
    stored.emplace_back(AT_AppId, design, GUIEx::GModelPersistence::AK_ConfigSet)
        .AddItems({AppModel::MI_UseDesign, AppModel::MI_DesignType, AppModel::MI_DesignLayerName});
    stored.emplace_back(AT_AppId, offset, GUIEx::GModelPersistence::AK_ConfigSet)
        .AddItems({AppModel::MI_UseProjectionOffset, AppModel::MI_ProjectionOffset});
    return stored;
}

/// A road or tunnel as reference brings its own chainages.
bool OffersDesign(const AppModel& model)
{
    using SystemT = ABL::AppSystemInfoC;
    unsigned char source = 0;
    model.GetItemVal(AppModel::MI_ReferenceSource, source);
    return source != RS_RoadLayer && source != RS_TunnelLayer &&
           (SystemT::Instance()->IsJobAvailable(SystemT::JM_RoadJob) ||
            SystemT::Instance()->IsJobAvailable(SystemT::JM_TunnelJob));
}

/// Whether there are results, but none has a value.
bool LacksAllValues(const AppModel& model, int field)
{
    const auto values = model.CreateScalarIterator(field);
    const StatisticsResult range = StatisticsCalculator().CalculateRange(*values);
    return values->GetTotalCount() > 0 && range.ValueMin > range.ValueMax;
}

}  // namespace

AppModel& CalculationController::GetAppModel() const
{
    return static_cast<AppModel&>(*GetModel());
}

void CalculationController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_CALC_TOK));
    SetKey(F1, StringC(0, HT_Continue));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    for (auto& stored : GetStoredItems()) {
        stored.Load(&GetAppModel(), STORED_VERSION);
    }
    CreateDialog();
    GControllerC::OnInitController();
}

void CalculationController::CreateDialog()
{
    using M = AppModel;
    auto* dialog = new GUI::StandardDialogC(StringC(AT_AppId, L_PCC_CALCULATION_OVERVIEW_TOK));
    const auto make = [](M::ItemT item, int token, int kind) {
        return new GUI::ComboLineCtrlC(item, StringC(AT_AppId, token), kind);
    };
    const auto addCount = [&](M::ItemT item, int token) {
        auto* line = make(item, token, GUI::IC_Int);
        line->SetCtrlState(GUI::CS_FocusUnable);
        dialog->AddCtrl(line);
    };
    dialog->AddCtrl(make(M::MI_ReferenceName, P_PCC_CALC_REF_TOK, GUI::IC_String));
    auto* offset =
        new GUIEx::CheckBoxContainerCtrl(M::MI_UseProjectionOffset, StringC(AT_AppId, P_PCC_USE_PROJECTION_OFFSET_TOK),
                                         {make(M::MI_ProjectionOffset, P_PCC_PROJECTION_OFFSET_TOK, GUI::IC_Distance)});
    VERIFY(offset->AddToDialog(dialog, false));
    addCount(M::MI_ReferenceTotalPoints, P_PCC_CALC_POINTS_TOK);
    addCount(M::MI_ReferenceTotalTriangles, P_PCC_CALC_TRIANGLES_TOK);
    VERIFY(dialog->Group(M::MI_ReferenceName, M::MI_ReferenceTotalTriangles));
    dialog->AddCtrl(make(M::MI_ComparedName, P_PCC_CALC_CLOUD_TOK, GUI::IC_String));
    addCount(M::MI_ComparedTotalPoints, P_PCC_CALC_POINTS_TOK);
    VERIFY(dialog->Group(M::MI_ComparedName, M::MI_ComparedTotalPoints));
    if (OffersDesign(GetAppModel())) {
        auto* design = new AlignmentDesignCtrl;
        design->SetId(M::MI_DesignType);
        design->SetModel(&GetAppModel());
        auto* use =
            new GUIEx::CheckBoxContainerCtrl(M::MI_UseDesign, StringC(AT_AppId, P_PCC_USE_DESIGN_DATA_TOK), {design});
        use->AddCtrl(design->CreateLayersCtrl())->SetId(M::MI_DesignLayerName);
        VERIFY(use->AddToDialog(dialog, false));
    }
    VERIFY(AddDialog(DLG_Calculation, dialog, true));
}

void CalculationController::OnControllerActivated()
{
    m_trianglesObserver.Attach(GetAppModel().GetItemSubject(AppModel::MI_ReferenceTotalTriangles));
    GControllerC::OnControllerActivated();
    ShowCounts();
}

void CalculationController::OnControllerClosed(int exitCode)
{
    m_trianglesObserver.Detach();
    GControllerC::OnControllerClosed(exitCode);
}

/// Only what there is.
void CalculationController::ShowCounts()
{
    for (const int item :
         {AppModel::MI_ReferenceTotalPoints, AppModel::MI_ReferenceTotalTriangles, AppModel::MI_ComparedTotalPoints}) {
        unsigned count = 0;
        GetAppModel().GetItemVal(item, count);
        if (GUI::CtrlC* line = GetCtrl(item)) {
            line->Show(count > 0);
        }
    }
}

/// The line that gives the points their chainages.
void CalculationController::ApplyDesign()
{
    AppModel& model = GetAppModel();
    const auto* design = dynamic_cast<AlignmentDesignCtrl*>(GetCtrl(AppModel::MI_DesignType));
    bool use = false;
    model.GetItemVal(AppModel::MI_UseDesign, use);
    if (design == nullptr || !use) {
        if (design == nullptr) {
            model.SetItemEmpty(AppModel::MI_UseDesign);
        }
        model.SetItemEmpty(AppModel::MI_DesignType);
        model.SetItemEmpty(AppModel::MI_DesignLayerName);
        if (model.GetAlignment() != nullptr) {
            model.SetAlignment(nullptr);
        }
        return;
    }
    const auto* present = dynamic_cast<const Alignment*>(model.GetAlignment());
    const unsigned lineId = design->GetSelectedLayer().centrelineId;
    double corridor = 0.0;
    VERIFY(model.GetConfigModel()->GetItemVal(AppConfigModel::MI_WorkingCorridor, corridor));
    const double reach = corridor / 2.0;
    if (present != nullptr && present->GetJobMode() == design->GetLayerKind() &&
        present->GetGeometry()->GetUniqueId() == lineId && present->GetReach() == reach) {
        return;
    }
    auto alignment = std::make_unique<Alignment>();
    alignment->SetReach(reach);
    if (VERIFY(Alignment::LoadFromRoad(design->GetLayerKind(), *alignment, lineId))) {
        model.SetAlignment(alignment.release());
        design->UpdateModel(&model);  // else the old line would go by the new one's name
    }
}

/// A design that none of the points lies near is left out, or sections would be cut along it.
void CalculationController::LeaveOutFarDesign()
{
    AppModel& model = GetAppModel();
    if (model.GetAlignment() != nullptr && LacksAllValues(model, ProjectionData::S_Chainage)) {
        model.SetAlignment(nullptr);
        GUI::ShowInfoText(
            GUI::FormatText(AT_AppId, I_PCC_DESIGN_TOO_FAR_TOK, model.GetItemWStr(AppModel::MI_DesignLayerName)));
    }
}

void CalculationController::OnF1Pressed()
{
    ApplyDesign();
    for (auto& stored : GetStoredItems()) {
        stored.Save(&GetAppModel(), STORED_VERSION);
    }
    CalculationCommand calculation;
    calculation.SetModel(&GetAppModel());
    if (calculation.Execute()) {
        LeaveOutFarDesign();
        GetAppModel().UpdateStatistics();
        if (GetAppModel().IsItemEmpty(AppModel::MI_CalculatedPointCount) &&
            !GetAppModel().IsItemEmpty(AppModel::MI_ExcludedPointCount)) {
            GUI::ShowInfoText(StringC(AT_AppId, I_PCC_NONE_ON_REFERENCE_TOK));  // else an empty map
        }
        Close(EC_KEY_CONT);
    }
}

}  // namespace PCC
