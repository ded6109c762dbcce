/*
 * Shows one segment of a line at its start or its end, on a page for plan and a page for profile.
 * Both pages read the same ViewSegDataModelC, each for its own alignment and with its own choice
 * of end. F2 and F3 move the model to the neighbouring segment in that alignment. F4 is taken by
 * the tabbed dialog, which passes it to the page in front and then copies that page's title and
 * renews the key. The page in front is remembered for the next time.
 */
#include "WP_ViewSegDataController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GMAT_Angle.h"
#include "GUI_ComboLineCtrl.h"
#include "WP_PanelInfo.h"
#include "WP_ScaleFactor.h"
#include "WP_SegmentNames.h"
#include "WP_Tokens.h"
#include "WP_ViewDataModel.h"
#include "WP_ViewSegDataModel.h"

#include <cmath>

namespace WP {

namespace {

/// The page that was in front when the screen closed.
int s_iLastSegmentPage = 0;

}  // namespace

ViewSegDataDialogC::ViewSegDataDialogC(ViewSegDataModelC& model, RCL::AlignmentT alignment)
    : m_model(model), m_eAlignment(alignment)
{
    SetHelpId(alignment == RCL::ALN_Horizontal ? 492 : 493);
}

GUI::ComboLineCtrlC& ViewSegDataDialogC::GetLine(CtrlT id) const
{
    return dynamic_cast<GUI::ComboLineCtrlC&>(*GetCtrl(id));
}

void ViewSegDataDialogC::OnInitDialog()
{
    const bool isPlan = m_eAlignment == RCL::ALN_Horizontal;
    const auto add = [this](CtrlT id, const StringC& label, int kind) {
        auto* const line = new GUI::ComboLineCtrlC(id, label, kind);
        // The fields are for display only, so none of them takes the focus.
        line->SetCtrlState(GUI::CS_FocusUnable);
        VERIFY(AddCtrl(line));
    };
    add(CTRL_LineName, StringC(TEXTS, P_WP_VD_LINE_NAME_TOK), GUI::IC_String);
    add(CTRL_Chainage, StringC(TEXTS, P_WP_VED_CHAINAGE_TOK), GUI::IC_Chainage);
    add(CTRL_Easting, StringC(TEXTS, P_WP_VD_EASTING_TOK), GUI::IC_Distance);
    add(CTRL_Northing, StringC(TEXTS, P_WP_VD_NORTHING_TOK), GUI::IC_Distance);
    add(CTRL_Height, StringC(TEXTS, P_WP_VD_HEIGHT_TOK), GUI::IC_Distance);
    // The alignment of a page is fixed when it is made, so labels and input types are chosen once
    // here. ViewDataLineInfoDialogC has to change them at each switch.
    add(CTRL_Tangent, StringC(TEXTS, isPlan ? P_WP_VD_HZ_TANGENT_TOK : P_WP_LAYER_CL_INFO_V_CURR_GRADE_TOK),
        isPlan ? GUI::IC_AngleHz : GUI::IC_Grade3);
    add(CTRL_Radius, StringC(TEXTS, isPlan ? P_WP_VD_HZ_RADIUS_TOK : P_WP_VD_VT_RADIUS_TOK), GUI::IC_Distance);
    add(CTRL_Type, StringC(TEXTS, isPlan ? P_WP_VD_HZ_TYPE_TOK : P_WP_VD_VT_TYPE_TOK), GUI::IC_String);
    add(CTRL_Length, StringC(0, HT_Length), GUI::IC_Distance);
    Group(CTRL_LineName, CTRL_Chainage);
    Group(CTRL_Easting, CTRL_Height);
    Group(CTRL_Tangent, CTRL_Length);
    SetKey(F2, StringC(TEXTS, K_WP_VD_SEG_DEC_TOK));
    SetKey(F3, StringC(TEXTS, K_WP_VD_SEG_INC_TOK));
    SetTitle(StringC(TEXTS, T_WP_VD_SEG_INFO_SP_TOK));
    // The first fill comes last, because RefreshControls needs all the lines to be there.
    RefreshControls();
}

void ViewSegDataDialogC::RefreshControls()
{
    // A refresh can come before OnInitDialog has added the lines, and GetLine would then have
    // nothing to return.
    if (GetFirstCtrl() == nullptr) {
        return;
    }
    const ViewSegDataModelC::EndT& end = m_model.GetEnd(m_eAlignment, m_bStart);
    GetLine(CTRL_LineName).SetText(m_model.GetStringlineName());
    // The model holds the chainage on the grid, the screen shows it on the ground. The radius and
    // the length are converted too, the coordinates and the height are not.
    GetLine(CTRL_Chainage).SetValue(GridChainToGround(end.m_chainage, m_model.GetChainageStringline()).GetDbl());
    GetLine(CTRL_Easting).SetValue(end.m_point.GetX());
    GetLine(CTRL_Northing).SetValue(end.m_point.GetY());
    GetLine(CTRL_Height).SetValue(end.m_point.GetZ());
    const double direction = end.m_direction.GetDbl();
    // In profile the direction is an angle in radians and the field takes a grade, hence the
    // tangent: -0.1 gives -0.1003.
    GetLine(CTRL_Tangent)
        .SetValue(m_eAlignment == RCL::ALN_Horizontal ? GMAT::BearingFromDirection(direction) : std::tan(direction));
    GetLine(CTRL_Radius).SetValue(GridDistToGround(end.m_radius).GetDbl());
    StringC type;
    GetSegmentTypeStr(end.m_iType, type);
    GetLine(CTRL_Type).SetText(type);
    // The length is that of the whole segment, so it stays the same when F4 changes the end.
    GetLine(CTRL_Length).SetValue(GridDistToGround(m_model.GetLength(m_eAlignment)).GetDbl());

    const RCL::ExtStatusT status = m_model.GetExtStatus(m_eAlignment);
    // The user can step off the segments and come back: before the start F2 is off and F3 still
    // works, beyond the end it is the other way round. In a gap both work, and with an invalid
    // status neither does.
    EnableKey(F2, status != RCL::EXT_Invalid && status != RCL::EXT_BeforeStart);
    EnableKey(F3, status != RCL::EXT_Invalid && status != RCL::EXT_BeyondEnd);
}

void ViewSegDataDialogC::OnF2Pressed()
{
    // If there is no segment to go to, the page stays as it is and no notice appears.
    if (m_model.PreviousSegment(m_eAlignment)) {
        RefreshControls();
        ShowPositionNotice();
    }
}

void ViewSegDataDialogC::OnF3Pressed()
{
    if (m_model.NextSegment(m_eAlignment)) {
        RefreshControls();
        ShowPositionNotice();
    }
}

void ViewSegDataDialogC::OnF4Pressed()
{
    // Each page keeps its own end, so changing it in plan leaves the profile alone. The title has
    // to be set here, because the tabbed dialog copies it straight after this call.
    m_bStart = !m_bStart;
    SetTitle(StringC(TEXTS, m_bStart ? T_WP_VD_SEG_INFO_SP_TOK : T_WP_VD_SEG_INFO_EP_TOK));
    RefreshControls();
}

void ViewSegDataDialogC::ShowPositionNotice()
{
    // Called after a step and not when the page opens. On an ordinary segment nothing is said.
    switch (m_model.GetExtStatus(m_eAlignment)) {
        case RCL::EXT_BeforeStart:
            ShowInfoText(StringC(TEXTS, L_WP_VD_BEFORE_ALIGNMENT_TOK));
            break;
        case RCL::EXT_InGap:
            ShowInfoText(StringC(TEXTS, L_WP_VD_IN_GAP_ALIGNMENT_TOK));
            break;
        case RCL::EXT_BeyondEnd:
            ShowInfoText(StringC(TEXTS, L_WP_VD_BEHIND_ALIGNMENT_TOK));
            break;
        default:
            break;
    }
}

ViewDataSegTabbedDialogC::ViewDataSegTabbedDialogC(ViewSegDataModelC& model)
{
    auto* const plan = new ViewSegDataDialogC(model, RCL::ALN_Horizontal);
    plan->SetId(1);
    VERIFY(AddPage(plan, StringC(TEXTS, TT_WP_VD_HZ_ALIGNMENT_TOK)));
    auto* const profile = new ViewSegDataDialogC(model, RCL::ALN_Vertical);
    profile->SetId(2);
    VERIFY(AddPage(profile, StringC(TEXTS, TT_WP_VD_VT_ALIGNMENT_TOK)));
}

void ViewDataSegTabbedDialogC::OnDialogActivated()
{
    // The two pages are added every time, so the remembered index needs no limit. ShowKey has to
    // come after this, because it asks the page in front.
    SetActivePage(s_iLastSegmentPage);
    ShowKey();
    TabbedDialogC::OnDialogActivated();
}

void ViewDataSegTabbedDialogC::OnDialogClosed(int exitCode)
{
    s_iLastSegmentPage = GetActivePage();
    TabbedDialogC::OnDialogClosed(exitCode);
}

void ViewDataSegTabbedDialogC::OnTabChange(int entered, int left)
{
    // The page entered may show the other end. If plan is at its end point and profile at its
    // start point, both the label of F4 and the title have to change.
    ShowKey();
    TabbedDialogC::OnTabChange(entered, left);
}

void ViewDataSegTabbedDialogC::OnF4Pressed()
{
    if (GUI::BaseDialogC* const page = GetPage(GetActivePage())) {
        // The cast relies on the constructor adding pages of this type only. Another kind of page
        // would need a check here and in ShowKey.
        static_cast<ViewSegDataDialogC*>(page)->OnF4Pressed();
        ShowKey();
    }
}

void ViewDataSegTabbedDialogC::ShowKey()
{
    if (const GUI::BaseDialogC* const page = GetPage(GetActivePage())) {
        const bool isStart = static_cast<const ViewSegDataDialogC*>(page)->IsStartShown();
        // The key names the end that F4 leads to, not the one shown.
        SetKey(F4, StringC(TEXTS, isStart ? K_WP_VD_END_POINT_TOK : K_WP_VD_START_POINT_TOK));
        SetTitle(page->GetTitle());
    }
}

ViewSegDataControllerC::ViewSegDataControllerC(const ViewDataModelC& data)
{
    VERIFY(SetModel(new ViewSegDataModelC(data)));
}

void ViewSegDataControllerC::OnInitController()
{
    // The model is set in the constructor, so it is there when the pages take their reference to
    // it.
    VERIFY(
        AddDialog(DLG_ViewDataSeg, new ViewDataSegTabbedDialogC(static_cast<ViewSegDataModelC&>(*GetModel())), true));
    SetKey(F1, StringC(0, HT_Continue));
}

void ViewSegDataControllerC::OnF1Pressed()
{
    VERIFY(Close(EC_KEY_CONT));
}

}  // namespace WP
