/*
 * Builds the tabbed screen that edits one road layer through a table of its lines, a form for its
 * start chainage and a map. The pages share one EditDataModelC and keep no copy of its data: a
 * key, an entry or a tap changes the model, and the table and the form then fill themselves again
 * from it. The tabbed dialog refreshes a page when it is entered, so what was changed on another
 * page shows up there. The index of the page in front outlives the screen in a file-scope
 * variable.
 */
#include "WP_EditDataPages.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ListMultiColCtrl.h"
#include "WP_EditDataModel.h"
#include "WP_PanelInfo.h"
#include "WP_RoadPages.h"
#include "WP_ScaleFactor.h"
#include "WP_Tokens.h"

#include <algorithm>

namespace WP {

namespace {

/// The page that was in front when the screen closed.
int s_iLastEditPage = 0;

}  // namespace

EditDataLayerDialogC::EditDataLayerDialogC(EditDataModelC& model) : m_model(model), m_pList(new GUI::ListMultiColCtrlC)
{
    SetHelpId(488);
    m_pList->AddCol(StringC(TEXTS, MD_WP_VD_LINE_NAME_TOK), COL_StringlineName);
    m_pList->AddCol(StringC(), COL_CentrelineFlag);
    m_pList->AddCol(StringC(0, MD_STP_USE_TOK), COL_InclExclFlag);
    VERIFY(AddCtrl(m_pList));
    SetKey(F4, StringC(TEXTS, K_WP_CENTR_TOK));
    SetKey(F5, StringC(0, HT_KeyOnOff));
    SetKey(SHIFT_F4, StringC(TEXTS, K_WP_EDIT_DATA_SELECT_ALL_TOK));
    SetKey(SHIFT_F5, StringC(TEXTS, K_WP_EDIT_DATA_SELECT_NONE_TOK));
}

void EditDataLayerDialogC::RefreshControls()
{
    // Read before Clear, since the rows are about to go and the user should stay on the same one.
    const short selected = m_pList->GetSelectedId();
    m_pList->Clear();
    short row = 0;
    for (const StringlineItemC& item : m_model.GetStringlines()) {
        const bool isAxis = item.m_uId == m_model.GetCentrelineId();
        m_pList->AddRow(row);
        m_pList->SetCellText(COL_StringlineName, row, item.m_strName);
        m_pList->SetCellText(COL_CentrelineFlag, row, isAxis ? StringC(TEXTS, V_WP_LINES_TABLE_CL_TOK) : StringC());
        m_pList->SetCellText(COL_InclExclFlag, row, StringC(0, item.m_bIncluded ? V_YES_TOK : V_NO_TOK));
        // With nothing selected before (-1), row 0 is selected first and the axis takes over when
        // its row is reached: with the axis in row 3, row 0 and then row 3 is selected. Otherwise
        // the old row number is selected again.
        if (selected == -1 ? isAxis || row == 0 : row == selected) {
            m_pList->SetSelectedId(row);
        }
        ++row;
    }
}

void EditDataLayerDialogC::OnF4Pressed()
{
    m_model.SetCentreline(static_cast<unsigned>(m_pList->GetSelectedId()));
    RefreshControls();
}

void EditDataLayerDialogC::OnF5Pressed()
{
    const auto row = static_cast<unsigned>(m_pList->GetSelectedId());
    // With no row selected, -1 becomes the largest unsigned number and fails this test, so the key
    // does nothing.
    if (row < m_model.GetStringlines().size()) {
        m_model.UpdateStringlineInEx(row, !m_model.GetStringlines()[row].m_bIncluded);
        RefreshControls();
    }
}

void EditDataLayerDialogC::OnSHF4Pressed()
{
    m_model.SetAllIncluded(true);
    RefreshControls();
}

void EditDataLayerDialogC::OnSHF5Pressed()
{
    m_model.SetAllIncluded(false);
    RefreshControls();
}

EditDataCentrelineDialogC::EditDataCentrelineDialogC(EditDataModelC& model)
    : m_model(model), m_startObserver(methodToParam(&EditDataCentrelineDialogC::OnStartChainageChanged), this)
{
    SetHelpId(489);
    SetKey(F4, StringC(TEXTS, K_WP_RESET_TOK));
}

GUI::ComboLineCtrlC& EditDataCentrelineDialogC::GetLine(CtrlT id) const
{
    // Works only after OnInitDialog has added the lines. The cast is to a reference, so a control
    // of another type throws std::bad_cast instead of giving null.
    return dynamic_cast<GUI::ComboLineCtrlC&>(*GetCtrl(id));
}

void EditDataCentrelineDialogC::OnInitDialog()
{
    const auto add = [this](CtrlT id, const StringC& label, int kind) {
        auto* const line = new GUI::ComboLineCtrlC(id, label, kind);
        // Each line starts locked; RefreshControls opens the start chainage alone, and only while
        // the model has a valid one.
        line->SetCtrlState(GUI::CS_FocusUnable);
        VERIFY(AddCtrl(line));
    };
    add(CTRL_CentreLine, GetRoadPages().GetChainagePromptStr(m_model.GetLayer()), GUI::IC_String);
    add(CTRL_Start, StringC(TEXTS, P_WP_ED_START_CHAINAGE_TOK), GUI::IC_Chainage);
    add(CTRL_End, StringC(TEXTS, P_WP_ED_END_CHAINAGE_TOK), GUI::IC_Chainage);
    Group(CTRL_CentreLine, CTRL_End);
    // The observer can attach only now, because the line it listens to did not exist in the
    // constructor.
    m_startObserver.Attach(GetLine(CTRL_Start).GetSubject());
    RefreshControls();
}

void EditDataCentrelineDialogC::RefreshControls()
{
    // A tab change may refresh the page before OnInitDialog has run, and GetLine would then reach
    // for controls that are not there.
    if (GetFirstCtrl() == nullptr) {
        return;
    }
    const auto line = m_model.GetChainageStringline();
    const RCL::DoubleC start = m_model.GetStartChainage();
    GetLine(CTRL_CentreLine).SetText(line.IsNull() ? StringC(TEXTS, P_WP_ED_CTRLINE_NONE_TOK) : line->GetName());
    GetLine(CTRL_Start).SetValue(start.GetDbl());
    GetLine(CTRL_Start).SetCtrlState(start.IsValid() ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
    // The whole line moves.
    RCL::ChainageInfoC info;
    RCL::DoubleC end;
    if (!line.IsNull() && line->GetChainageInfo(info)) {
        // The end keeps its distance from the start. If the line runs from 0 to 500 on the ground
        // and the start is set to 1000, the end shows 500 + 1000 - 0 = 1500.
        end = GridChainToGround(info.end, line.Get()) + start - info.start.GetDbl();
    }
    GetLine(CTRL_End).SetValue(end.GetDbl());
}

void EditDataCentrelineDialogC::OnStartChainageChanged(int event, int)
{
    if (event == GUI::EV_Entered) {
        // An emptied field does not reach the model; the refresh below puts the model's start back
        // into it.
        if (!GetLine(CTRL_Start).IsEmpty()) {
            m_model.SetStartChainage(GetLine(CTRL_Start).GetChainageInputCtrl()->GetValueStd());
        }
        RefreshControls();
    }
}

void EditDataCentrelineDialogC::OnF4Pressed()
{
    m_model.ResetStartChainage();
    RefreshControls();
}

EditDataMapDialogC::EditDataMapDialogC(EditDataModelC& model)
    : m_model(model), m_mapObserver(methodToParam(&EditDataMapDialogC::OnMapSelection), this)
{
    GetGsvCtrl()->OfferViewType(GSV::VT_Navigation);
    GetGsvCtrl()->SetDesignJobs({model.GetDatabase()});
    GetGsvCtrl()->SetLayerIds({model.GetLayer()->GetUniqueId()});
    GetSelection()->SetSelectableTypes({GSV::OT_RoadElement});
    GetSelection()->SetMultiSelectionMode(true);
    m_mapObserver.Attach(GetSelection()->GetSubject());
}

void EditDataMapDialogC::RefreshControls()
{
    // Both branches are needed: a line that was excluded on the table page may still be selected
    // here from an earlier visit.
    for (const StringlineItemC& item : m_model.GetStringlines()) {
        const GSV::ObjectKeyC key{m_model.GetDatabase(), GSV::OT_RoadElement, item.m_uId};
        if (item.m_bIncluded) {
            GetSelection()->Select(key);
        } else {
            GetSelection()->Deselect(key);
        }
    }
    GeospatialViewDialogC::RefreshControls();
}

void EditDataMapDialogC::OnMapSelection(int id, int type)
{
    if (type == GSV::OT_RoadElement) {
        const auto line = static_cast<unsigned>(id);
        // The flag is read from the selection and not toggled, so a second notice for the same
        // line changes nothing.
        m_model.SetIncludedById(line, GetSelection()->IsSelected({m_model.GetDatabase(), GSV::OT_RoadElement, line}));
    }
}

EditDataTabbedDialogC::EditDataTabbedDialogC(EditDataModelC& model)
{
    SetTitle(model.GetLayer()->GetName());
    const auto add = [this](int id, GUI::BaseDialogC* page, const StringC& title) {
        page->SetId(id);
        VERIFY(AddPage(page, title));
    };
    // The page ids stay 1 to 3 when the first page is left out, but the page indexes move up by
    // one.
    if (GetRoadPages().IsLayerPageVisible()) {
        add(1, new EditDataLayerDialogC(model), StringC(TEXTS, TT_WP_ED_LAYER_TOK));
    }
    add(2, new EditDataCentrelineDialogC(model), GetRoadPages().GetChainagePageStr(model.GetLayer()));
    add(3, new EditDataMapDialogC(model), StringC(TEXTS, TT_WP_MAP_VIEWER_TOK));
}

void EditDataTabbedDialogC::OnDialogActivated()
{
    // The last visit may have had more pages than this one. If index 2 was remembered and there
    // are now two pages, min(2, 1) opens index 1.
    SetActivePage(std::min(s_iLastEditPage, GetPageCount() - 1));
    TabbedDialogC::OnDialogActivated();
}

void EditDataTabbedDialogC::OnDialogClosed(int exitCode)
{
    s_iLastEditPage = GetActivePage();
    TabbedDialogC::OnDialogClosed(exitCode);
}

void EditDataTabbedDialogC::OnTabChange(int entered, int left)
{
    // The entered page may be out of date, because the others change the same model without
    // telling it.
    GetPage(entered)->RefreshControls();
    TabbedDialogC::OnTabChange(entered, left);
}

}  // namespace WP
