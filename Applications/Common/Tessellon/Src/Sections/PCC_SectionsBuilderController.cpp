/*
 * Asks where cross sections begin and end and how far apart they are, has them cut and opens the
 * results. The range comes from the chainages of a centreline or the length of an axis; lacking
 * both, an axis builder runs first, and the range is worked out again when it closes. F1 checks
 * the input, stores it, compares the points again and only then cuts. Two models are in use: the
 * application model, held by the model handler, and its sections model, which the dialog lines
 * show. Child controllers report back through exit codes, which decide whether this screen goes on
 * or closes.
 */
#include "PCC_SectionsBuilderController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_UserEventHandler.h"
#include "PCC_AppConfigController.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_AxisBuilderController.h"
#include "PCC_CalculationCommand.h"
#include "PCC_DesignSettings.h"
#include "PCC_Extrudable.h"
#include "PCC_Reference.h"
#include "PCC_SectionsAnalyserController.h"
#include "PCC_SectionsBuilderCmd.h"
#include "PCC_SectionsModel.h"
#include "PCC_Tokens.h"
#include "PCC_WendpathLayer.h"

#include <algorithm>

namespace PCC {
namespace {

using M = SectionsModel;

constexpr int RANGE_ARCHIVE = 111;
// OnInitController falls back to the version one below this and empties its ends. Raised to 4,
// that fallback would treat stored items of version 3 in the same way, so both have to change
// together.
constexpr int RANGE_VERSION = 3;
// Also the tolerance within which StoreRange takes an end for one that nobody moved.
constexpr double SHORTEST_INTERVAL = 0.001;

// Load and Save both get their items from here, so that the two lists can't differ.
GUIEx::GModelPersistence GetStoredItems()
{
    GUIEx::GModelPersistence stored(AT_AppId, RANGE_ARCHIVE, GUIEx::GModelPersistence::AK_ConfigSet);
    stored.AddItems({M::MI_SecStartDist, M::MI_SecEndDist, M::MI_SecInterval, M::MI_SecRemoveEmpty});
    return stored;
}

/// The limits are compared with the distances of all points.
bool CompareForSections(AppModel& model)
{
    CalculationCommand calculation;
    calculation.SetModel(&model);
    return calculation.Execute();
}

}  // namespace

std::unique_ptr<AppConfigController> MakeSectionsSettings(GUI::ControllerC* owner, const AppModel& model)
{
    using C = AppConfigController;
    auto settings = std::make_unique<C>(owner);
    settings->SetModel(model.GetConfigModel());
    // The design page is offered only with a centreline; 0 adds no page to the flags.
    const int road = GetSectionsCentreline(model).IsNull() ? 0 : C::PG_Design;
    settings->SetPages(C::PG_Map | C::PG_Filtering | C::PG_ColorScale | road);
    return settings;
}

bool ApplySectionsSettings(AppModel& model)
{
    using C = AppConfigController;
    // The design settings are applied in any case, as they come first in the condition. Only when
    // these report nothing and no filtering item is found either do mesh and distances stay as
    // they are.
    if (!ApplyDesignSettings(model) && !model.GetConfigModel()->ContainsAnyId(C::GetChoiceList(C::PG_Filtering))) {
        return false;
    }
    model.m_sectionsModel->m_Surface.ResetMeshInfo();  // other points belong to the mesh now
    return CompareForSections(model);
}

AppModel& SectionsBuilderController::GetAppModel() const
{
    return static_cast<AppModel&>(*m_mh.GetModel());
}

SectionsModel& SectionsBuilderController::GetSectionsModel() const
{
    return static_cast<SectionsModel&>(*GetModel());
}

bool SectionsBuilderController::SetModel(GUI::ModelC* model)
{
    // The checks here are what the unchecked casts in GetAppModel and GetSectionsModel rely on.
    // The base class gets the sections model, not the one passed in, so GetModel() returns the
    // former.
    auto* appModel = dynamic_cast<AppModel*>(model);
    return VERIFY(appModel != nullptr && appModel->m_sectionsModel != nullptr) && m_mh.SetModel(model) &&
           GControllerC::SetModel(appModel->m_sectionsModel);
}

void SectionsBuilderController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_DEFINE_SECTIONS_INTERVAL_TOK));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    if (M& sections = GetSectionsModel(); !GetStoredItems().Load(&sections, RANGE_VERSION)) {
        // The version before also kept the ends that nobody had moved.
        GetStoredItems().Load(&sections, RANGE_VERSION - 1);
        VERIFY(sections.SetItemEmpty(M::MI_SecStartDist) && sections.SetItemEmpty(M::MI_SecEndDist));
    }
    // The order matters: SetRangeFromReference looks up lines of this dialog, compares the range
    // loaded above with the axis, and measures the axis that InitAxisFromReference may just have
    // set.
    CreateIntervalDialog();
    SetFunctionKeys();
    InitAxisFromReference();
    SetRangeFromReference();
    GControllerC::OnInitController();
    if (HasAxisOrAlignment()) {
        VERIFY(SetActiveDialog(DLG_Interval));
        return;
    }
    // With neither centreline nor axis there is nothing to measure stations on. The interval
    // dialog becomes active only when the axis builder closes with EC_KEY_CONT.
    auto axis = std::make_unique<AxisBuilderController>();
    axis->SetModel(&GetAppModel());
    Open(CTL_AxisBuilder, std::move(axis));
}

void SectionsBuilderController::SetFunctionKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    RefreshKeys();
}

void SectionsBuilderController::CreateIntervalDialog()
{
    auto* dialog = new GUI::StandardDialogC;
    const auto add = [dialog](M::ItemT item, int token, int kind) {
        dialog->AddCtrl(new GUI::ComboLineCtrlC(item, StringC(AT_AppId, token), kind));
    };
    const auto centreline = GetSectionsCentreline(GetAppModel());
    // For lines that only inform: they can't take the focus, and the name goes into the sections
    // model, since that is where a line gets its text.
    const auto addName = [&](M::ItemT item, int token, const StringC& name) {
        auto* line = new GUI::ComboLineCtrlC(item, StringC(AT_AppId, token), GUI::IC_String);
        line->SetCtrlState(GUI::CS_FocusUnable);
        dialog->AddCtrl(line);
        VERIFY(GetSectionsModel().SetItemVal(item, name));
    };
    if (const auto* layer = dynamic_cast<const WendpathLayerI*>(GetAppModel().GetReference())) {
        addName(M::MI_SecLayer, P_PCC_REF_DESIGN_LAYER_TOK, layer->GetLayerName());
    }
    // Along a line the ends are labelled as chainages, along an axis as distances from its first
    // point. The items behind them are the same.
    const bool alongLine = !centreline.IsNull();
    if (alongLine) {
        addName(M::MI_SecCenterline, P_PCC_REF_DESIGN_LAYER_CL_TOK, centreline->GetName());
    }
    add(M::MI_SecStartDist, alongLine ? P_PCC_START_CH_TOK : P_PCC_START_DIST_TOK, GUI::IC_Chainage);
    add(M::MI_SecEndDist, alongLine ? P_PCC_END_CH_TOK : P_PCC_END_DIST_TOK, GUI::IC_Chainage);
    add(M::MI_SecInterval, P_PCC_SECTIONS_INTERVAL_TOK, GUI::IC_Distance);
    dialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(AT_AppId, P_PCC_REMOVE_EMPTY_SECTIONS_TOK)), M::MI_SecRemoveEmpty);
    VERIFY(dialog->Group(M::MI_SecStartDist, M::MI_SecEndDist));
    VERIFY(AddDialog(DLG_Interval, dialog));
}

/// What is made along an axis is cut along it.
void SectionsBuilderController::InitAxisFromReference()
{
    // Null without a design and also for a design without an axis; in both cases an axis set
    // earlier stays.
    const ReferenceI* design = GetSectionsDesign(GetAppModel());
    if (const ExtrudableI* axis = design != nullptr ? design->GetAxis() : nullptr) {
        GetSectionsModel().SetAxis(axis->m_origin, axis->GetEndPoint());
    }
}

bool SectionsBuilderController::HasAxisOrAlignment() const
{
    // The x of each point stands for the whole point: undefined means not set yet.
    return !GetSectionsCentreline(GetAppModel()).IsNull() ||
           (!IsUndefined(GetSectionsModel().m_AxisPtA.x) && !IsUndefined(GetSectionsModel().m_AxisPtB.x));
}

/// Brings the range onto the axis.
void SectionsBuilderController::SetRangeFromReference()
{
    M& sections = GetSectionsModel();
    // These ends hold as long as there is neither a line nor an axis, that is until the axis
    // builder has closed.
    double first = 0.0, last = 1000.0;
    RCL::ChainageInfoC chainages;
    const auto centreline = GetSectionsCentreline(GetAppModel());
    const bool isAlongLine = !centreline.IsNull() && centreline->GetChainageInfo(chainages);
    if (isAlongLine) {
        first = chainages.minimum.GetDbl();
        last = chainages.maximum.GetDbl();
    } else if (HasAxisOrAlignment()) {
        last = sections.m_AxisPtA.DistanceTo(sections.m_AxisPtB);
    }
    for (const int item : {M::MI_SecStartDist, M::MI_SecEndDist}) {
        GetComboLine(item)->GetChainageInputCtrl()->SetRangeStd(first, last);
    }
    // An interval longer than the whole range is refused on input; the same bounds are applied to
    // a stored one below.
    GetComboLine(M::MI_SecInterval)->GetDistanceInputCtrl()->SetRangeStd(SHORTEST_INTERVAL, last - first);

    // StoreRange needs these ends later to tell whether the user moved one.
    m_dFirst = first;
    m_dLast = last;
    double start = first, end = last, interval = 10.0;
    sections.GetRange(start, end, interval);
    // A value outside the axis gives way to the end of the axis. On one of length 40, a stored
    // range from 5 to 60 becomes 5 to 40; one from 30 to 20 becomes 30 to 40.
    start = start > first && start < last ? start : first;
    end = end > start && end < last ? end : last;
    const AppModel& model = GetAppModel();
    double firstMeasured = first, lastMeasured = last;
    if (isAlongLine && model.GetItemVal(AppModel::MI_MinimumChainage, firstMeasured) &&
        model.GetItemVal(AppModel::MI_MaximumChainage, lastMeasured) &&
        (end < firstMeasured || start > lastMeasured)) {  // left over from another design
        // The stored range may fit the line and still miss all that was measured. With 100 to 200
        // stored and points from 500 to 600, it becomes 500 to 600, cut to the ends of the line.
        start = std::max(firstMeasured, first);
        end = std::min(lastMeasured, last);
    }
    VERIFY(sections.SetItemVal(M::MI_SecStartDist, start));
    VERIFY(sections.SetItemVal(M::MI_SecEndDist, end));
    if (interval < SHORTEST_INTERVAL || interval > last - first) {
        // A tenth of the range: from 5 to 40 that gives an interval of 3.5.
        VERIFY(sections.SetItemVal(M::MI_SecInterval, 0.1 * (end - start)));
    }
}

/// Without one of the three values sections would be cut where nobody wants them, or none at all.
bool SectionsBuilderController::CheckRange()
{
    constexpr int missing = 1;

    GUI::WidgetC* refused = nullptr;
    // Validate returns 0 when all is well and otherwise hands back the refused field. A text is
    // shown here only for a missing value; the focus moves to the field in each case.
    const int result = GetDialog(DLG_Interval)->Validate(refused);
    if (result == missing) {
        GUI::ShowInfoText(GUI::GetMissingText(*refused));
    }
    if (refused != nullptr) {
        refused->SetFocus();
    }
    return result == 0;
}

/// An end that nobody moved is stored empty: it would cut off the next wall, if that is longer.
void SectionsBuilderController::StoreRange()
{
    M& sections = GetSectionsModel();
    // Preset with the ends of the axis. On an axis from 0 to 40, a start of 0.0005 still counts as
    // not moved and is stored empty, while 0.002 is kept.
    double start = m_dFirst, end = m_dLast, interval = 0.0;
    sections.GetRange(start, end, interval);
    if (start < m_dFirst + SHORTEST_INTERVAL) {
        VERIFY(sections.SetItemEmpty(M::MI_SecStartDist));
    }
    if (end > m_dLast - SHORTEST_INTERVAL) {
        VERIFY(sections.SetItemEmpty(M::MI_SecEndDist));
    }
    GetStoredItems().Save(&sections, RANGE_VERSION);
    // Only the stored copy goes without the ends; the model gets them back for the dialog and for
    // the cut that follows.
    VERIFY(sections.SetItemVal(M::MI_SecStartDist, start));
    VERIFY(sections.SetItemVal(M::MI_SecEndDist, end));
}

void SectionsBuilderController::OnF1Pressed()
{
    if (!CheckRange()) {
        return;
    }
    StoreRange();
    if (!CompareForSections(GetAppModel())) {  // what was cancelled after a change of the settings
        return;
    }
    // The list of sections adds the centre of each one deleted there; a new cut starts with none.
    GetSectionsModel().m_Deleted.clear();
    SectionsBuilderCmd command;
    command.SetModel(&GetAppModel());
    // After a failure or a cancel the former sections are still in the model, so the results
    // aren't opened and the user stays at the interval.
    if (!VERIFY(command.CanExecute()) || !command.Execute()) {
        return;
    }
    if (GetSectionsModel().m_Sections.empty()) {
        GUI::ShowInfoText(StringC(AT_AppId, M_PCC_INF_NO_SECTIONS_CREATED_TOK));
    } else {
        StartResults();
    }
}

void SectionsBuilderController::StartResults()
{
    auto results = std::make_unique<SectionsAnalyserController>();
    results->SetModel(&GetAppModel());
    Open(CTL_Results, std::move(results));
}

void SectionsBuilderController::OnSHF1Pressed()
{
    // SetFunctionKeys brings the key back when the settings close.
    ShowKey(SHIFT_F1, false);  // not within the settings
    Open(CTL_Config, MakeSectionsSettings(this, GetAppModel()));
}

void SectionsBuilderController::OnActiveControllerClosed(int id, int exitCode)
{
    // Quit is passed on at once. An axis builder left without an axis, or results that were
    // finished, close this screen too. In all other cases the user returns to the interval dialog.
    const bool goesOn = exitCode == EC_KEY_CONT;
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
    } else if ((id == CTL_AxisBuilder && !goesOn) || (id == CTL_Results && goesOn)) {
        Close(EC_KEY_CONT);
    } else {
        if (id == CTL_AxisBuilder) {
            // The axis exists only now; until here the range was the preset one.
            SetRangeFromReference();
        }
        if (id == CTL_Config && goesOn) {
            // The result isn't needed: if the comparison was cancelled, F1 runs it again before it
            // cuts.
            ApplySectionsSettings(GetAppModel());
        }
        SetFunctionKeys();
        RemoveController(id);
        VERIFY(SetActiveDialog(DLG_Interval, IsActive()));
    }
}

}  // namespace PCC
