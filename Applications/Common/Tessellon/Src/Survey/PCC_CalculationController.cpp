/*
 * Runs the screen on which the user checks reference, offset and design line before a comparison.
 * Opening it loads the stored choices, and once the dialog has filled its lists, a design line
 * that runs elsewhere is unticked. F1 hands the chosen line to the model, runs the calculation
 * command and closes the screen only when that succeeds. Tick and amount of the offset are put
 * back on any other way out. The controls, the stored items and the model share the same item ids.
 */
#include "PCC_CalculationController.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_BusyIndicator.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "GUI_UserEventHandler.h"
#include "ODM_DbDatabase.h"
#include "PCC_Alignment.h"
#include "PCC_AlignmentDesignCtrl.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CalculationCommand.h"
#include "PCC_PointCloud.h"
#include "PCC_ReferenceSource.h"
#include "PCC_StatisticsCalculator.h"
#include "PCC_Surface.h"
#include "PCC_Tokens.h"
#include "PCC_VectorPointCloud.h"

#include <functional>
#include <memory>

namespace PCC {
namespace {

constexpr int STORED_VERSION = 1;

bool IsTicked(const AppModel& model, int item)
{
    // Starts as false, so an item from which nothing is read counts as not ticked.
    bool isTicked = false;
    model.GetItemVal(item, isTicked);
    return isTicked;
}

bool IsDesignUsed(const AppModel& model)
{
    return IsTicked(model, AppModel::MI_UseDesign);
}

// Design and offset are stored apart because they are saved at different moments: the design
// before the calculation, the offset only after it has succeeded.
GUIEx::GModelPersistence GetDesignItems()
{
    GUIEx::GModelPersistence stored(AT_AppId, 107, GUIEx::GModelPersistence::AK_ConfigSet);
    stored.AddItems({AppModel::MI_UseDesign, AppModel::MI_DesignType, AppModel::MI_DesignLayerName});
    return stored;
}

GUIEx::GModelPersistence GetOffsetItems()
{
    GUIEx::GModelPersistence stored(AT_AppId, 109, GUIEx::GModelPersistence::AK_ConfigSet);
    stored.AddItems({AppModel::MI_UseProjectionOffset, AppModel::MI_ProjectionOffset});
    return stored;
}

/// Only the amount is kept for the next reference: a shift belongs to the one that it was entered for.
void LoadOffset(AppModel& model, bool isShifted)
{
    GetOffsetItems().Load(&model, STORED_VERSION);
    // Has to follow the load, which covers the tick as well and would bring back that of an
    // earlier reference.
    model.SetItemVal(AppModel::MI_UseProjectionOffset, isShifted);
}

/// Tells when its lists are filled.
class CalculationDialog : public GUI::StandardDialogC {
public:
    explicit CalculationDialog(std::function<void()> onFilled)
        : StandardDialogC(StringC(AT_AppId, L_PCC_CALCULATION_OVERVIEW_TOK)), m_onFilled(std::move(onFilled))
    {
    }

    void OnDialogActivated() override
    {
        // The base class goes first: the callback reads the selected layer, which needs the filled
        // lists.
        StandardDialogC::OnDialogActivated();
        m_onFilled();
    }

private:
    std::function<void()> m_onFilled;
};

/// What the sign means, where a look at the reference doesn't tell it. Who has inverted it knows.
bool IsPlusOutside(const AppModel& model)
{
    // A missing reference and one that is no surface both give null here, and so false.
    const auto* surface = dynamic_cast<const Surface*>(model.GetReference());
    return surface != nullptr && surface->IsPositiveOutside() && !model.GetConfigModel()->GetInvertProjectionSign();
}

/// A road or tunnel as reference brings its own chainages.
bool OffersDesign(const AppModel& model)
{
    using SystemT = ABL::AppSystemInfoC;
    unsigned char source = 0;
    model.GetItemVal(AppModel::MI_ReferenceSource, source);
    return source != RS_RoadLayer && source != RS_TunnelLayer &&
           (AlignmentDesignCtrl::IsOffered(SystemT::JM_RoadJob) ||
            AlignmentDesignCtrl::IsOffered(SystemT::JM_TunnelJob));
}

/// Null as long as there is nothing but a prism to measure.
const PointCloudI* FindPoints(const AppModel& model)
{
    // The compared cloud takes precedence; the survey cloud counts only when the other has no
    // points.
    for (const PointCloudI* cloud : {model.GetComparedCloud(), model.GetSurveyCloud()}) {
        if (HasPoints(cloud)) {
            return cloud;
        }
    }
    return nullptr;
}

/// Null when the job lacks the line.
std::unique_ptr<Alignment> LoadAlignment(const AlignmentDesignCtrl& design, double reach)
{
    auto alignment = std::make_unique<Alignment>();
    alignment->SetReach(reach);
    const bool isLoaded =
        Alignment::LoadFromRoad(design.GetLayerKind(), *alignment, design.GetSelectedLayer().centrelineId);
    return isLoaded ? std::move(alignment) : nullptr;
}

/// As long as there are no points, the reference tells where they will lie.
bool BelongsToIt(const Alignment& alignment, const PointCloudI* points, const ReferenceI& reference)
{
    if (points != nullptr) {
        return alignment.RunsAlong(*points);
    }
    // The places are put into a cloud because the test of the alignment takes one.
    VectorPointCloud places;
    for (const Point& place : reference.GetPlaces()) {
        places.AddPoint(place);
    }
    return alignment.RunsBeside(places);
}

}  // namespace

AppModel& CalculationController::GetAppModel() const
{
    // The cast is unchecked: an AppModel must be set before any method of this controller runs.
    return static_cast<AppModel&>(*GetModel());
}

void CalculationController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_CALC_TOK));
    SetKey(F1, StringC(0, HT_Continue));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    GetDesignItems().Load(&GetAppModel(), STORED_VERSION);
    // Read before LoadOffset, which overwrites the tick in the model. OnControllerClosed needs
    // this value again to undo changes.
    m_bShifted = IsTicked(GetAppModel(), AppModel::MI_UseProjectionOffset);
    LoadOffset(GetAppModel(), m_bShifted);
    CreateDialog();
    GControllerC::OnInitController();
}

void CalculationController::CreateDialog()
{
    using M = AppModel;
    // The callback holds this controller, so the dialog must not be activated after the controller
    // is gone.
    auto* dialog = new CalculationDialog([this] { UntickFarDesign(); });
    const auto make = [](M::ItemT item, int token, int kind) {
        return new GUI::ComboLineCtrlC(item, StringC(AT_AppId, token), kind);
    };
    const auto addCount = [&](M::ItemT item, int token) {
        auto* line = make(item, token, GUI::IC_Int);
        // Counts are for reading only, so the focus passes them by.
        line->SetCtrlState(GUI::CS_FocusUnable);
        dialog->AddCtrl(line);
    };
    dialog->AddCtrl(make(M::MI_ReferenceName, P_PCC_CALC_REF_TOK, GUI::IC_String));
    auto* offset =
        new GUIEx::CheckBoxContainerCtrl(M::MI_UseProjectionOffset, StringC(AT_AppId, P_PCC_USE_PROJECTION_OFFSET_TOK),
                                         {make(M::MI_ProjectionOffset, P_PCC_PROJECTION_OFFSET_TOK, GUI::IC_Distance)});
    VERIFY(offset->AddToDialog(dialog, false));
    dialog->AddCtrl(m_uxPlusOutside = new GUI::TextCtrlC(StringC(AT_AppId, L_PCC_PLUS_OUTSIDE_TOK)));
    addCount(M::MI_ReferenceTotalPoints, P_PCC_CALC_POINTS_TOK);
    addCount(M::MI_ReferenceTotalTriangles, P_PCC_CALC_TRIANGLES_TOK);
    VERIFY(dialog->Group(M::MI_ReferenceName, M::MI_ReferenceTotalTriangles));
    dialog->AddCtrl(make(M::MI_ComparedName, P_PCC_CALC_CLOUD_TOK, GUI::IC_String));
    addCount(M::MI_ComparedTotalPoints, P_PCC_CALC_POINTS_TOK);
    VERIFY(dialog->Group(M::MI_ComparedName, M::MI_ComparedTotalPoints));
    // Without this block there is no control for MI_DesignType. UntickFarDesign, ApplyDesign and
    // OnF1Pressed take its absence as the sign that no design is offered.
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
    // CalculateMesh sets the number of triangles while this screen is still open. The observer
    // then calls ShowCounts, so a line hidden at 0 appears once there is a mesh.
    m_trianglesObserver.Attach(GetAppModel().GetItemSubject(AppModel::MI_ReferenceTotalTriangles));
    GControllerC::OnControllerActivated();
    ShowCounts();
    m_uxPlusOutside->Show(IsPlusOutside(GetAppModel()));
}

void CalculationController::OnControllerClosed(int exitCode)
{
    m_trianglesObserver.Detach();
    // Leaving without a comparison drops what was typed: the amount comes from the store, the tick
    // from the moment of opening.
    if (exitCode != EC_KEY_CONT) {
        LoadOffset(GetAppModel(), m_bShifted);
    }
    GControllerC::OnControllerClosed(exitCode);
}

/// Only what there is.
void CalculationController::ShowCounts()
{
    for (const int item :
         {AppModel::MI_ReferenceTotalPoints, AppModel::MI_ReferenceTotalTriangles, AppModel::MI_ComparedTotalPoints}) {
        // Stays 0 when the item yields nothing, which hides its line.
        unsigned count = 0;
        GetAppModel().GetItemVal(item, count);
        if (GUI::CtrlC* line = GetCtrl(item)) {
            line->Show(count > 0);
        }
    }
}

/// Who compares something beside the road wants no chainages, unless he says so: a comparison that has them keeps them.
/// What he chose before is kept for the next one.
void CalculationController::UntickFarDesign()
{
    AppModel& model = GetAppModel();
    const auto* design = dynamic_cast<AlignmentDesignCtrl*>(GetCtrl(AppModel::MI_DesignType));
    const PointCloudI* cloud = FindPoints(model);
    // An alignment already in the model is taken as the user's choice only if there are no points
    // yet or the results are complete. With points but incomplete results it is tested like a new
    // one.
    const bool isBegun = cloud == nullptr || model.HasCompleteResults();
    const bool isChosen = isBegun && model.GetAlignment() != nullptr;
    // Coming back from another screen must not repeat the test, or a tick that the user has set
    // again would be lost.
    if (IsReturning() || design == nullptr || isChosen || !IsDesignUsed(model)) {
        return;
    }
    const GUI::BusyIndicatorC busy;
    const auto alignment = LoadAlignment(*design, model.GetConfigModel()->GetReach());
    if (alignment == nullptr || !BelongsToIt(*alignment, cloud, *model.GetReference())) {
        // Saved while the tick is still set; after the next line the store would lose the user's
        // choice.
        GetDesignItems().Save(&model, STORED_VERSION);
        model.SetItemVal(AppModel::MI_UseDesign, false);
        // Tells OnF1Pressed not to save this untick, and ApplyDesign that the line has already
        // failed the test.
        m_bUnticked = true;
    }
}

/// The line that gives the points their chainages.
void CalculationController::ApplyDesign()
{
    AppModel& model = GetAppModel();
    const auto* design = dynamic_cast<AlignmentDesignCtrl*>(GetCtrl(AppModel::MI_DesignType));
    if (design == nullptr || !IsDesignUsed(model)) {
        // Without a design in use the model must have no alignment, or the calculation would go on
        // filling in chainages.
        if (model.GetAlignment() != nullptr) {
            model.SetAlignment(nullptr);
        }
        return;
    }
    const auto* present = dynamic_cast<const Alignment*>(model.GetAlignment());
    const double reach = model.GetConfigModel()->GetReach();
    const ODM::DbDatabaseC* job = ABL::AppSystemInfoC::Instance()->GetJobDatabase(design->GetLayerKind());
    // The present line stays only if job, kind, centreline and reach all agree. A reach changed
    // from 50 to 80 is enough to load it again, and so is a job database that can't be found.
    if (present != nullptr && job != nullptr && present->GetJobPath() == job->GetPath() &&
        present->GetJobMode() == design->GetLayerKind() &&
        present->GetGeometry()->GetUniqueId() == design->GetSelectedLayer().centrelineId &&
        present->GetReach() == reach) {
        return;
    }
    auto alignment = LoadAlignment(*design, reach);
    if (VERIFY(alignment != nullptr)) {
        // Without points, only the places of the reference could be tested, so the line still has
        // to prove itself. If it was unticked here and the user ticked it again, he wants it
        // anyway and it isn't marked.
        alignment->SetUntried(FindPoints(model) == nullptr && !m_bUnticked);
        // The unique pointer gives up the line here; from now on it is the model's.
        model.SetAlignment(alignment.release());
        design->UpdateModel(&model);  // else the old line would go by the new one's name
    }
}

/// A design that none of the points lies near is left out, or sections would be cut along it. The user reads how many
/// got no chainage.
void CalculationController::LeaveOutFarDesign()
{
    AppModel& model = GetAppModel();
    if (model.GetAlignment() == nullptr) {
        return;
    }
    const auto chainages = model.CreateScalarIterator(ProjectionData::S_Chainage);
    // What the statistics don't count has no chainage: 940 counted of 1000 leave 60 missing.
    // Without any points the result is 0 and the alignment stays.
    const unsigned missing = chainages->GetTotalCount() - StatisticsCalculator().CalculateStatistics(*chainages).Count;
    if (missing == 0) {
        return;
    }
    // Fetched before the alignment is removed, so the message can name the design whatever happens
    // to the item.
    const StringC design = model.GetItemWStr(AppModel::MI_DesignLayerName);
    if (missing == chainages->GetTotalCount()) {
        model.SetAlignment(nullptr);
        GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_PCC_DESIGN_TOO_FAR_TOK, design));
    } else {
        GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_PCC_DESIGN_PARTLY_TOO_FAR_TOK, design, missing));
    }
}

void CalculationController::OnF1Pressed()
{
    const AppModel& model = GetAppModel();
    // Tested before anything is changed: an offset that is ticked but empty sends the user back to
    // its field.
    if (IsTicked(model, AppModel::MI_UseProjectionOffset) && model.IsItemEmpty(AppModel::MI_ProjectionOffset)) {
        GUI::ShowInfoText(GUI::GetMissingText(*GetCtrl(AppModel::MI_ProjectionOffset)));
        GetCtrl(AppModel::MI_ProjectionOffset)->SetFocus();
        return;
    }
    // Must come before the calculation, which computes chainages only if the model has an
    // alignment by then.
    ApplyDesign();
    const bool isOffered = GetCtrl(AppModel::MI_DesignType) != nullptr;
    // The choice is saved if the user made it himself, that is if nothing was unticked for him or
    // he has ticked it again. Otherwise the store keeps what UntickFarDesign saved.
    if (isOffered && (!m_bUnticked || IsDesignUsed(model))) {
        GetDesignItems().Save(&GetAppModel(), STORED_VERSION);
    }
    CalculationCommand calculation;
    calculation.SetModel(&GetAppModel());
    // After a failure or a cancel the screen stays open, and F1 can be pressed again for what is
    // missing.
    if (calculation.Execute()) {
        GetOffsetItems().Save(&GetAppModel(), STORED_VERSION);
        // Goes before BeginResults, so that the statistics are updated after a useless design has
        // left the model.
        LeaveOutFarDesign();
        BeginResults(GetAppModel());
        Close(EC_KEY_CONT);
    }
}

}  // namespace PCC
