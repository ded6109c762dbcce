/*
 * Shows the results of a comparison in one dialog, with a histogram in the middle and rows of
 * figures around it. The dialog is built once at initialisation, and that is also when the rows
 * that depend on the project are chosen. Each activation then recalculates statistics and
 * histogram in the model and hands the histogram control its bars, a second histogram and the
 * colour scale. The count beyond the colours is worked out last, from the fresh results of both
 * calculations.
 */
#include "PCC_StatisticController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Dialog.h"
#include "GUI_Layout.h"
#include "GUI_UserEventHandler.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_DeviationLine.h"
#include "PCC_HistogramCtrl.h"
#include "PCC_PointCloud.h"
#include "PCC_Tokens.h"

#include <algorithm>
#include <initializer_list>

namespace PCC {

namespace {

using M = AppModel;

// One line of a row: the model item that it shows and the token of its label.
struct LineT {
    M::ItemT m_item;
    int m_iToken;
};

// The item serves as the id of its control, which is how OnControllerActivated finds the line of
// excluded points again. All lines of a row share one kind and one state.
GUI::LayoutC* MakeRow(int kind, GUI::CtrlStateT state, std::initializer_list<LineT> lines)
{
    auto* row = new GUI::LayoutC(3);
    for (const LineT& line : lines) {
        auto* ctrl = new GUI::ComboLineCtrlC(line.m_item, StringC(AT_AppId, line.m_iToken), kind);
        ctrl->SetCtrlState(state);
        row->Add(ctrl);
    }
    return row;
}

}  // namespace

// Null when the controller was given no model or one of another type. CreateDialog and
// OnControllerActivated check for that; ShowCountBeyondColours doesn't, and may only run after
// such a check.
AppModel* StatisticController::GetAppModel() const
{
    return dynamic_cast<AppModel*>(GetModel());
}

void StatisticController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_STATISTICS_TOK));
    CreateDialog();
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(SHIFT_F1, StringC());  // covers that of the application
    RefreshKeys();
    SetUserEventHandler(new GUI::UserEventHandlerC);
    GControllerC::OnInitController();
}

void StatisticController::CreateDialog()
{
    const AppModel* appModel = GetAppModel();
    if (!VERIFY(GetDialog(DLG_Statistics) == nullptr) || !VERIFY(appModel != nullptr)) {
        return;
    }
    auto* histogram = new HistogramCtrl;
    histogram->SetId(CI_Histogram);

    auto* layout = new GUI::LayoutC(0);
    layout->Add(
        MakeRow(GUI::IC_String, GUI::CS_ReadWrite,
                {{M::MI_ReferenceName, P_PCC_STATS_REF_NAME_TOK}, {M::MI_ComparedName, P_PCC_STATS_PC_NAME_TOK}}));
    // Decided while the dialog is built: an offset that is set later doesn't bring the row in.
    if (appModel->GetProjectionOffset() != 0.0) {
        layout->Add(MakeRow(GUI::IC_Distance, GUI::CS_FocusUnable,
                            {{M::MI_ProjectionOffset, P_PCC_USE_PROJECTION_OFFSET_TOK}}));
    }
    layout->Add(histogram);
    // This number is no item of the model, so the line has an id from CtrlT and gets its value
    // from ShowCountBeyondColours.
    auto* beyond =
        new GUI::ComboLineCtrlC(CI_BeyondColours, StringC(AT_AppId, P_PCC_STATS_BEYOND_COLOURS_TOK), GUI::IC_Int);
    beyond->SetCtrlState(GUI::CS_FocusUnable);
    layout->Add(beyond);
    layout->Add(MakeRow(GUI::IC_Int, GUI::CS_FocusUnable,
                        {{M::MI_CalculatedPointCount, P_PCC_STATS_POINT_COUNT_TOK},
                         {M::MI_ExcludedPointCount, P_PCC_STATS_EXCLUDED_COUNT_TOK}}));
    auto* deviations = new GUI::LayoutC(3);
    for (const auto& [item, token] :
         {LineT{M::MI_MinimumError, P_PCC_STATS_ERROR_MIN_TOK}, LineT{M::MI_MaximumError, P_PCC_STATS_ERROR_MAX_TOK}}) {
        deviations->Add(new DeviationLine(item, StringC(AT_AppId, token), *appModel->GetConfigModel()));
    }
    deviations->Add(MakeRow(GUI::IC_Distance, GUI::CS_FocusUnable, {{M::MI_StdDeviation, P_PCC_STATS_STD_TOK}}));
    layout->Add(deviations);
    // Starts at zero, which stands for no road layer in the test below. Chainages are shown when
    // there is an alignment or a road layer as reference.
    unsigned layerId = 0;
    appModel->GetItemVal(M::MI_ReferenceRoadLayerId, layerId);
    if (appModel->GetAlignment() != nullptr || layerId > 0) {
        layout->Add(MakeRow(
            GUI::IC_Chainage, GUI::CS_FocusUnable,
            {{M::MI_MinimumChainage, P_PCC_STATS_CH_MIN_TOK}, {M::MI_MaximumChainage, P_PCC_STATS_CH_MAX_TOK}}));
    }
    auto* dialog = new GUI::DialogC(StringC(), 150045);
    dialog->SetLayout(layout);
    VERIFY(AddDialog(DLG_Statistics, dialog, true));
}

void StatisticController::OnControllerActivated()
{
    AppModel* appModel = GetAppModel();
    auto* uxHistogram = dynamic_cast<HistogramCtrl*>(GetCtrl(CI_Histogram));
    if (!VERIFY(appModel != nullptr) || !VERIFY(uxHistogram != nullptr)) {
        return;
    }
    // Both updates must come before the bars are handed over and before ShowCountBeyondColours,
    // which subtracts the bins of the one from the point count of the other.
    appModel->UpdateStatistics();  // by the settings of now
    appModel->UpdateHistogram();
    HistogramT histogram;
    const AppConfigModel& settings = *appModel->GetConfigModel();
    const ColorScale& scale = *settings.m_ColorScale;
    const auto deviations = appModel->CreateDeviationIterator();
    // Without deviations, or with a scale of no width, the second histogram stays as constructed
    // and only the bars of the model carry data.
    if (deviations->GetTotalCount() > 0 && scale.m_dRange > 0.0) {
        // Over the colours, as the bars behind it.
        StatisticsCalculator(scale.m_dMinimum, scale.m_dMinimum + scale.m_dRange)
            .CalculateAutoHistogram(histogram, *deviations, 0);
    }
    uxHistogram->SetColorScale(settings.m_ColorScale, settings.GetCalcMinDist(), settings.GetCalcMaxDist());
    uxHistogram->SetData(appModel->m_Histogram, histogram);
    GControllerC::OnControllerActivated();
    ShowCountBeyondColours();
    // The line is always part of the dialog and is only hidden while its item is empty, so it can
    // come back at a later activation.
    if (GUI::CtrlC* excluded = GetCtrl(M::MI_ExcludedPointCount)) {
        excluded->Show(!appModel->IsItemEmpty(M::MI_ExcludedPointCount));
    }
}

/// They have no bar, and are the worst.
void StatisticController::ShowCountBeyondColours()
{
    // What is left after taking every bin from the calculated points: 1000 points with 990 in the
    // bins leave 10.
    unsigned count = 0;
    GetAppModel()->GetItemVal(M::MI_CalculatedPointCount, count);
    for (const HistogramBin& bin : GetAppModel()->m_Histogram) {
        // Taking at most what is left keeps the unsigned count from wrapping round: with 5 left
        // and a bin of 8 it ends at 0, not at some four thousand million.
        count -= std::min(count, static_cast<unsigned>(bin.Count));
    }
    GUI::ComboLineCtrlC* line = GetComboLine(CI_BeyondColours);
    line->SetValue(count);
    // The value is set even when it is zero, and the line then disappears.
    line->Show(count > 0);
}

void StatisticController::OnF1Pressed()
{
    Close(EC_KEY_CONT);
}

}  // namespace PCC
