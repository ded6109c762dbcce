/*
 * Builds a dialog of value lines from one table and decides which of them are visible. The
 * constructor makes one control for each row of LINES, in the configured coordinate order, and the
 * other methods find these controls again by their model item. UpdateValueLines works out the
 * visibility from the reference in the application model, so that model must be set before the
 * page is activated. Greying out is a state of the controls themselves; the page keeps no flag for
 * it.
 */
#include "PCC_ReferenceSurveyPage.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_StandardDialog.h"
#include "PCC_AppModel.h"
#include "PCC_DeviationLine.h"
#include "PCC_Reference.h"
#include "PCC_ReferenceSource.h"
#include "PCC_Tokens.h"
#include "UTL_UtilitySettings.h"

#include <algorithm>
#include <iterator>
#include <span>
#include <vector>

namespace PCC {

namespace {

using M = AppModel;

constexpr int HOST = 0;

struct LineT {
    // Serves as the id of the control too, by which GetCtrl, GetComboLine and Group refer to it.
    M::ItemT m_item;
    int m_iKind;
    int m_iApplication;
    int m_iToken;
    // True keeps the line visible even without a value; false leaves the decision to
    // UpdateValueLines.
    bool m_bShown;
};

// The order of the rows is the order on the page, and the groups in the constructor are given by
// their first and last item in it. Each northing must directly follow its easting, because the
// constructor swaps neighbours.
const LineT LINES[] = {
    {M::MI_PointName, GUI::IC_String, HOST, HT_PointId, false},
    {M::MI_DistDiff, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_DISTANCE_TOK, true},
    {M::MI_Side, GUI::IC_String, AT_AppId, P_PCC_SIDE_TOK, true},
    {M::MI_Radius, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_RADIO_TOK, false},
    {M::MI_DistAlongLine, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_DIST_ALONG_LINE_TOK, false},
    {M::MI_DistA, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_DIST_A_TOK, false},
    {M::MI_DistB, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_DIST_B_TOK, false},
    {M::MI_DistC, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_DIST_C_TOK, false},
    {M::MI_Chainage, GUI::IC_Chainage, AT_AppId, P_PCC_PRJ_CHAINAGE_TOK, false},
    {M::MI_OffsetHz, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_OFFSET_HZ_TOK, false},
    {M::MI_OffsetVt, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_OFFSET_VT_TOK, false},
    {M::MI_IfcName, GUI::IC_String, AT_AppId, P_PCC_IFC_NAME_TOK, false},
    {M::MI_IfcClass, GUI::IC_String, AT_AppId, P_PCC_IFC_CLASS_TOK, false},
    {M::MI_Easting, GUI::IC_Distance, HOST, HT_Easting, true},
    {M::MI_Northing, GUI::IC_Distance, HOST, HT_Northing, true},
    {M::MI_Height, GUI::IC_Distance, HOST, HT_HeightLabel, true},
    {M::MI_ProjectedEasting, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_EASTING_TOK, true},
    {M::MI_ProjectedNorthing, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_NORTHING_TOK, true},
    {M::MI_ProjectedHeight, GUI::IC_Distance, AT_AppId, P_PCC_PRJ_HEIGHT_TOK, true},
};

// Lines that stay visible on a reference with an axis, even while the current point has no value
// for them.
constexpr M::ItemT OF_AXIS[] = {M::MI_Radius, M::MI_DistAlongLine};
constexpr M::ItemT OF_CENTRELINE[] = {M::MI_Chainage, M::MI_OffsetHz, M::MI_OffsetVt};

bool Contains(std::span<const M::ItemT> items, M::ItemT item)
{
    return std::ranges::find(items, item) != items.end();
}

}  // namespace

ReferenceSurveyPage::ReferenceSurveyPage(const AppConfigModel& settings)
{
    std::vector<LineT> lines(std::begin(LINES), std::end(LINES));
    const bool isNorthFirst = UTL::UtilitySettingsC::Get().GetCoordinateOrder() == 1;
    for (const M::ItemT easting : {M::MI_Easting, M::MI_ProjectedEasting}) {
        // With coordinate order 1, Easting, Northing, Height becomes Northing, Easting, Height,
        // and the projected three change likewise. The swap works on a copy because LINES is
        // constant and shared by all pages.
        if (const auto line = std::ranges::find(lines, easting, &LineT::m_item); isNorthFirst) {
            std::iter_swap(line, line + 1);
        }
    }
    auto* dialog = new GUI::StandardDialogC;
    for (const LineT& line : lines) {
        const StringC label(line.m_iApplication, line.m_iToken);
        const bool isDeviation = line.m_item == M::MI_DistDiff;
        auto* ctrl = isDeviation ? new DeviationLine(line.m_item, label, settings)
                                 : new GUI::ComboLineCtrlC(line.m_item, label, line.m_iKind);
        ctrl->SetAnswer(isDeviation);
        ctrl->SetCtrlState(GUI::CS_FocusUnable);
        ctrl->Show(line.m_bShown);
        dialog->AddCtrl(ctrl);
    }
    dialog->Group(M::MI_DistA, M::MI_DistC);
    dialog->Group(M::MI_Chainage, M::MI_OffsetVt);
    // Spans the two groups above as well, since their rows lie between the deviation and the
    // vertical offset.
    dialog->Group(M::MI_DistDiff, M::MI_OffsetVt);
    dialog->Group(M::MI_IfcName, M::MI_IfcClass);
    // The group has to start with whichever coordinate comes first after the swap, or the other
    // one would be left outside.
    dialog->Group(isNorthFirst ? M::MI_Northing : M::MI_Easting, M::MI_Height);
    dialog->Group(isNorthFirst ? M::MI_ProjectedNorthing : M::MI_ProjectedEasting, M::MI_ProjectedHeight);
    VERIFY(AddDialog(DLG_Dialog, dialog, true));
}

bool ReferenceSurveyPage::CanRun(WhereToRunFlagT where)
{
    return (where & WTR_TabbedDialog) != 0;
}

void ReferenceSurveyPage::OnControllerActivated()
{
    UpdateValueLines();
    GControllerC::OnControllerActivated();
}

void ReferenceSurveyPage::UpdateValueLines()
{
    const auto* model = dynamic_cast<AppModel*>(GetModel());
    if (!VERIFY(model != nullptr)) {
        return;
    }
    const int source = model->GetReferenceSource();
    const bool hasAxis = model->GetReference() != nullptr && model->GetReference()->GetAxis() != nullptr;
    // A road or tunnel layer counts even while the model has no alignment; any other source needs
    // one.
    const bool hasChainage = source == RS_RoadLayer || source == RS_TunnelLayer || model->GetAlignment() != nullptr;
    for (const LineT& line : LINES) {
        // MI_Radius, for example, is visible with an axis even when empty, and without an axis
        // only when the model has a value. MI_IfcName is in neither list, so its value alone
        // decides.
        const bool isExpected = line.m_bShown || (hasAxis && Contains(OF_AXIS, line.m_item)) ||
                                (hasChainage && Contains(OF_CENTRELINE, line.m_item));
        GetCtrl(line.m_item)->Show(isExpected || !model->IsItemEmpty(line.m_item));
    }
}

void ReferenceSurveyPage::ShowInGrey(bool on)
{
    for (const LineT& line : LINES) {
        GetComboLine(line.m_item)->SetCtrlState(on ? GUI::CS_Disabled : GUI::CS_FocusUnable);
    }
}

bool ReferenceSurveyPage::IsInGrey() const
{
    // ShowInGrey gives all lines the same state, so one of them can answer for the page.
    return GetComboLine(M::MI_DistDiff)->GetCtrlState() == GUI::CS_Disabled;
}

}  // namespace PCC
