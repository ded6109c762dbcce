/*
 * Shows the cross section held by ViewDataModelC on two pages: one has the values of a single line
 * in fields, the other has the listed lines in a table. Both read the model's list by position and
 * write the chosen line back to the model as a stringline id, so the choice carries over to the
 * other page at its next refresh. Neither page rebuilds the list, so that has to happen before
 * RefreshControls. A typed chainage goes to the controller, which cuts again and refreshes the
 * pages.
 */
#include "WP_ViewDataPages.h"

#include "API_Assert.h"
#include "GMAT_Angle.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_ListMultiColCtrl.h"
#include "WP_RoadLayer.h"
#include "WP_ScaleFactor.h"
#include "WP_SegmentNames.h"
#include "WP_Tokens.h"
#include "WP_ViewDataModel.h"
#include "WP_ViewDataTabbedController.h"

#include <cmath>

namespace WP {

ViewDataLineInfoDialogC::ViewDataLineInfoDialogC(ViewDataModelC& model, ViewDataTabbedControllerC& controller)
    : m_model(model),
      m_controller(controller),
      m_lineObserver(methodToParam(&ViewDataLineInfoDialogC::OnLineSelected), this),
      m_chainageObserver(methodToParam(&ViewDataLineInfoDialogC::OnChainageEntered), this)
{
    SetHelpId(490);
    // The switch between plan and profile is in the model, so it is reset here to make a new page
    // start in plan.
    m_model.SetHorizontal(true);
}

GUI::ComboLineCtrlC& ViewDataLineInfoDialogC::GetLine(CtrlT id) const
{
    // The cast to a reference throws std::bad_cast for a control of another type. Ask for a line
    // only after OnInitDialog has added it.
    return dynamic_cast<GUI::ComboLineCtrlC&>(*GetCtrl(id));
}

void ViewDataLineInfoDialogC::OnInitDialog()
{
    struct LineT {
        CtrlT m_eId;
        int m_iLabel;
        int m_iKind;
    };
    // Lines are added in the order of this table, not of their ids: CTRL_Chainage is 9 but comes
    // second.
    static constexpr LineT lines[] = {
        {CTRL_LineName, P_WP_VD_LINE_NAME_TOK, GUI::IC_ComboBox},
        {CTRL_Chainage, P_WP_VED_CHAINAGE_TOK, GUI::IC_Chainage},
        {CTRL_Easting, P_WP_VD_EASTING_TOK, GUI::IC_Distance},
        {CTRL_Northing, P_WP_VD_NORTHING_TOK, GUI::IC_Distance},
        {CTRL_Height, P_WP_VD_HEIGHT_TOK, GUI::IC_Distance},
        {CTRL_Tangent, P_WP_VD_HZ_TANGENT_TOK, GUI::IC_AngleHz},
        {CTRL_Radius, P_WP_VD_HZ_RADIUS_TOK, GUI::IC_Distance},
        {CTRL_Type, P_WP_VD_HZ_TYPE_TOK, GUI::IC_String},
        {CTRL_Offset, P_WP_VD_HZ_OFFSET_TOK, GUI::IC_Distance},
    };
    for (const LineT& line : lines) {
        auto* const ctrl = new GUI::ComboLineCtrlC(line.m_eId, StringC(TEXTS, line.m_iLabel), line.m_iKind);
        // UpdateLineInfo empties the value fields when the selected line has no node, so they have
        // to accept being empty.
        ctrl->SetEmptyAllowed(true);
        if (line.m_eId != CTRL_LineName && line.m_eId != CTRL_Chainage) {
            ctrl->SetCtrlState(GUI::CS_FocusUnable);
        }
        VERIFY(AddCtrl(ctrl));
    }
    Group(CTRL_LineName, CTRL_Chainage);
    Group(CTRL_Easting, CTRL_Height);
    Group(CTRL_Tangent, CTRL_Offset);

    // The range is in ground chainages, as is the value typed. It is set once, from the layer
    // chosen when the page is initialised, and left out if there is no range.
    if (const auto range = GetGroundChainRange(m_model.GetChainageStringline().Get())) {
        VERIFY(GetLine(CTRL_Chainage).GetChainageInputCtrl()->SetRangeStd(range->first, range->second));
    }
    m_lineObserver.Attach(GetLine(CTRL_LineName).GetSubject());
    m_chainageObserver.Attach(GetLine(CTRL_Chainage).GetSubject());
}

void ViewDataLineInfoDialogC::RefreshControls()
{
    // UpdatePages also calls this for a page whose controls may not exist yet, and GetLine would
    // then have nothing to return.
    if (IsInitialised()) {
        m_model.SelectValidLine();
        UpdateLineInfo();
    }
}

void ViewDataLineInfoDialogC::OnF5Pressed()
{
    m_model.SetHorizontal(!m_model.IsHorizontal());
    UpdateLineInfo();
}

void ViewDataLineInfoDialogC::OnLineSelected(int event, int)
{
    const auto chosen = static_cast<unsigned>(GetLine(CTRL_LineName).GetComboBoxInputCtrl()->GetSelectedId());
    GMP::RefCountPtrC<ListItemC> item;
    // The id in the combo box is a place in the list, which changes when the list is rebuilt. The
    // stringline id is what is kept.
    if (event == GUI::EV_Chosen && m_model.GetListItem(chosen, item)) {
        m_model.SetSelectedLineId(item->GetUniqueId());
        UpdateLineInfo();
    }
}

void ViewDataLineInfoDialogC::OnChainageEntered(int event, int)
{
    if (event != GUI::EV_Entered) {
        return;
    }
    if (GetLine(CTRL_Chainage).IsEmpty()) {
        // An emptied field doesn't count as an entry, so the present chainage is put back.
        ShowChainage();
    } else {
        // The controller refreshes this page too. If the line doesn't have the typed chainage, the
        // model keeps the old one and the refresh writes it over the typed text.
        m_controller.SetChainage(GetLine(CTRL_Chainage).GetChainageInputCtrl()->GetValueStd());
    }
}

void ViewDataLineInfoDialogC::UpdateLineInfo()
{
    // This goes before ShowValues, because it sets the input type of the tangent field, which
    // takes a bearing in plan and a grade in profile.
    ShowAlignment();
    ShowLineList();
    ShowChainage();
    const auto node = m_model.GetNode(m_model.GetSelectedLineId());
    if (!node.IsNull()) {
        ShowValues(*node);
        return;
    }
    // Without a node the fields are emptied, or they would go on showing the values of the line
    // before.
    for (const CtrlT id :
         {CTRL_Easting, CTRL_Northing, CTRL_Height, CTRL_Tangent, CTRL_Radius, CTRL_Type, CTRL_Offset}) {
        GetLine(id).SetEmpty();
    }
}

void ViewDataLineInfoDialogC::ShowAlignment()
{
    const bool isPlan = m_model.IsHorizontal();
    // F5 is labelled with the view that it leads to, not the one on display.
    SetKey(F5, StringC(TEXTS, isPlan ? K_WP_VD_VT_TOK : K_WP_VD_HZ_TOK));
    GetLine(CTRL_Tangent).SetInputInputControlType(isPlan ? GUI::IC_AngleHz : GUI::IC_Grade3);
    const auto setLabel = [this, isPlan](CtrlT id, int plan, int profile) {
        GetLine(id).SetLabel(StringC(TEXTS, isPlan ? plan : profile));
    };
    setLabel(CTRL_Tangent, P_WP_VD_HZ_TANGENT_TOK, P_WP_LAYER_CL_INFO_V_CURR_GRADE_TOK);
    setLabel(CTRL_Radius, P_WP_VD_HZ_RADIUS_TOK, P_WP_VD_VT_RADIUS_TOK);
    setLabel(CTRL_Type, P_WP_VD_HZ_TYPE_TOK, P_WP_VD_VT_TYPE_TOK);
    setLabel(CTRL_Offset, P_WP_VD_HZ_OFFSET_TOK, P_WP_VD_VT_OFFSET_TOK);
}

void ViewDataLineInfoDialogC::ShowLineList()
{
    GUI::ComboLineCtrlC& line = GetLine(CTRL_LineName);
    GUI::ComboBoxCtrlC& list = *line.GetComboBoxInputCtrl();
    list.Clear();
    GMP::RefCountPtrC<ListItemC> item;
    // Stays -1, so that no entry is selected, when the model's line isn't in the list.
    int selected = -1;
    for (unsigned i = 0; m_model.GetListItem(i, item); ++i) {
        list.AddItem(item->GetName(), static_cast<int>(i));
        if (item->GetUniqueId() == m_model.GetSelectedLineId()) {
            selected = static_cast<int>(i);
        }
    }
    list.SetSelectedId(selected);
    line.SetCtrlState(list.GetItemCount() > 0 ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
}

void ViewDataLineInfoDialogC::ShowChainage()
{
    GetLine(CTRL_Chainage).SetValue(m_model.GetGroundChainage().GetDbl());
}

void ViewDataLineInfoDialogC::ShowValues(const RCL::SectionNodeC& node)
{
    const GMP::Point3DC point = node.GetBasePt();
    const bool isPlan = m_model.IsHorizontal();
    const bool hasHeight = node.GetExtStatus(RCL::ALN_Vertical) == RCL::EXT_None;
    GetLine(CTRL_Easting).SetValue(point.GetX());
    GetLine(CTRL_Northing).SetValue(point.GetY());
    GetLine(CTRL_Height).SetValue(hasHeight ? node.GetHeight().GetDbl() : GMP::UNDEFINED);

    const RCL::AlignmentT alignment = isPlan ? RCL::ALN_Horizontal : RCL::ALN_Vertical;
    // Plan values can be read for any node given here, profile values only if the vertical status
    // is good. Otherwise the fields get UNDEFINED and the type is ET_None.
    const bool isKnown = isPlan || hasHeight;
    const double direction = isKnown ? node.GetDirection(alignment).GetDbl() : GMP::UNDEFINED;
    // The direction in profile is an angle in radians and its tangent is the grade: 0.05 gives
    // 0.05004.
    GetLine(CTRL_Tangent).SetValue(isPlan ? GMAT::BearingFromDirection(direction) : std::tan(direction));
    GetLine(CTRL_Radius).SetValue(isKnown ? GridDistToGround(node.GetRadius(alignment)).GetDbl() : GMP::UNDEFINED);
    StringC type;
    GetSegmentTypeStr(isKnown ? node.GetElementType(alignment) : int{RCL::ET_None}, type);
    GetLine(CTRL_Type).SetText(type);
    // In plan this is the node's offset scaled to the ground. In profile it is the height above
    // the chainage line, without scaling: 101.25 against 100.00 gives 1.25, and a lower line gives
    // a negative value.
    const RCL::DoubleC offset = isPlan      ? GridDistToGround(node.GetOffset())
                                : hasHeight ? node.GetHeight() - m_model.GetChainageLineHeight()
                                            : RCL::DoubleC();
    GetLine(CTRL_Offset).SetValue(offset.GetDbl());
}

ViewDataLinesDialogC::ViewDataLinesDialogC(ViewDataModelC& model)
    : m_model(model),
      m_pList(new GUI::ListMultiColCtrlC),
      m_observer(methodToParam(&ViewDataLinesDialogC::OnRowChosen), this)
{
    SetHelpId(491);
    m_pList->AddCol(StringC(TEXTS, MD_WP_VD_LINE_NAME_TOK), COL_StringlineName);
    m_pList->AddCol(StringC(TEXTS, MD_WP_VD_CL_OFF_TOK), COL_Offset);
    m_pList->AddCol(StringC(TEXTS, MD_WP_VD_HT_DIFF_TOK), COL_HtDiff);
    m_pList->AddCol(StringC(TEXTS, MD_WP_LAYER_VERTEX_HEIGHT_TOK), COL_Height);
    VERIFY(AddCtrl(m_pList));
    m_observer.Attach(m_pList->GetSubject());
}

void ViewDataLinesDialogC::RefreshControls()
{
    const auto getCell = [](const RCL::DoubleC& value) {
        // Lines can be listed without a height, and an invalid value is shown as dashes rather
        // than as a number.
        return value.IsValid() ? GUI::FormatValue(value.GetDbl(), GUI::IC_Distance, 0) : StringC("----");
    };
    m_model.SelectValidLine();
    m_pList->Clear();
    const RCL::DoubleC chainageLineHeight = m_model.GetChainageLineHeight();
    GMP::RefCountPtrC<ListItemC> item;
    for (unsigned i = 0; m_model.GetListItem(i, item); ++i) {
        const auto row = static_cast<short>(i);
        // The row id is the place in the model's list, so OnRowChosen can hand it straight to
        // GetListItem.
        m_pList->AddRow(row);
        m_pList->SetCellText(COL_StringlineName, row, item->GetName());
        m_pList->SetCellText(COL_Offset, row, getCell(GridDistToGround(item->GetOffset())));
        // Taken against the chainage line, so its own row shows zero and a line below it a
        // negative value. Offsets are scaled to the ground, heights are not.
        m_pList->SetCellText(COL_HtDiff, row, getCell(item->GetHeight() - chainageLineHeight));
        m_pList->SetCellText(COL_Height, row, getCell(item->GetHeight()));
        if (item->GetUniqueId() == m_model.GetSelectedLineId()) {
            m_pList->SetSelectedId(row);
        }
    }
}

void ViewDataLinesDialogC::OnRowChosen(int event, int)
{
    GMP::RefCountPtrC<ListItemC> item;
    if (event == GUI::EV_Chosen && m_model.GetListItem(static_cast<unsigned>(m_pList->GetSelectedId()), item)) {
        // Only the model changes here. The line page reads the new choice at its next
        // RefreshControls.
        m_model.SetSelectedLineId(item->GetUniqueId());
    }
}

}  // namespace WP
