/*
 * Shows a job with its layers, axis, chainage and step, and takes the layer, chainage and step
 * from the user. The model keeps chainage and step on the grid, so both are converted on their way
 * to the page and back. Refresh fills the page from the top down, because the axis depends on the
 * layer and the chainage range on the axis. Typed values reach the model through UpdateData, which
 * has to run before anyone reads them there.
 */
#include "WP_ViewEditDataDialog.h"

#include "API_Assert.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "WP_PanelInfo.h"
#include "WP_RoadLayer.h"
#include "WP_RoadPages.h"
#include "WP_ScaleFactor.h"
#include "WP_Tokens.h"
#include "WP_ViewEditDataModel.h"

namespace WP {

ViewEditDataDialogC::ViewEditDataDialogC(ViewEditDataModelC& model)
    : m_model(model), m_layerObserver(methodToParam(&ViewEditDataDialogC::OnLayerChosen), this)
{
    SetHelpId(487);
}

GUI::ComboLineCtrlC& ViewEditDataDialogC::GetLine(CtrlT id) const
{
    return dynamic_cast<GUI::ComboLineCtrlC&>(*GetCtrl(id));
}

void ViewEditDataDialogC::OnInitDialog()
{
    SetTitle(StringC(TEXTS, T_WP_VED_VIEW_EDIT_DATA_TOK));
    const auto add = [this](CtrlT id, const StringC& label, int kind, GUI::CtrlStateT state) {
        auto* const line = new GUI::ComboLineCtrlC(id, label, kind);
        // ShowChainage empties the chainage and the step when the axis has no chainages.
        line->SetEmptyAllowed(true);
        line->SetCtrlState(state);
        VERIFY(AddCtrl(line));
    };
    add(CTRL_JobName, StringC(TEXTS, P_WP_VED_JOB_NAME_TOK), GUI::IC_String, GUI::CS_FocusUnable);
    add(CTRL_Layer, StringC(TEXTS, P_WP_VED_LAYER_TOK), GUI::IC_ComboBox, GUI::CS_ReadWrite);
    add(CTRL_LineCount, GetRoadPages().GetNumStringlineStr(), GUI::IC_Int, GUI::CS_FocusUnable);
    add(CTRL_CentreLine, StringC(TEXTS, P_WP_VED_CENTRE_LINE_TOK), GUI::IC_String, GUI::CS_FocusUnable);
    add(CTRL_Chainage, StringC(TEXTS, P_WP_VED_CHAINAGE_TOK), GUI::IC_Chainage, GUI::CS_ReadWrite);
    add(CTRL_Increment, StringC(TEXTS, P_WP_VED_CH_INCREMENT_TOK), GUI::IC_Distance, GUI::CS_ReadWrite);
    Group(CTRL_JobName, CTRL_JobName);
    Group(CTRL_Layer, CTRL_CentreLine);
    Group(CTRL_Chainage, CTRL_Increment);
    m_layerObserver.Attach(GetLine(CTRL_Layer).GetSubject());
    Refresh();
}

void ViewEditDataDialogC::Refresh()
{
    // Before OnInitDialog there are no lines to fill; it calls Refresh itself once they exist.
    if (GetFirstCtrl() == nullptr) {
        return;
    }
    GetLine(CTRL_JobName).SetText(m_model.GetJobName());
    ShowLayers();
    ShowLayer();
    ShowChainage();
}

void ViewEditDataDialogC::ShowLayers()
{
    GUI::ComboBoxCtrlC& list = *GetLine(CTRL_Layer).GetComboBoxInputCtrl();
    list.Clear();
    GMP::RefCountPtrC<RCL::LayerC> layer;
    for (unsigned i = 0; m_model.GetLayers().GetItem(i, layer); ++i) {
        // The item id is the layer's index, so the selected id can go straight back to the model.
        list.AddItem(layer->GetName(), static_cast<int>(i));
    }
    // After a reload the index may be gone: index 4 with two layers left is refused, and the model
    // returns to 0.
    if (!list.SetSelectedId(static_cast<int>(m_model.GetSelectedLayerIndex()))) {
        m_model.SetSelectedLayerIndex(0);
    }
    GetLine(CTRL_Layer).SetCtrlState(list.GetItemCount() > 1 ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
}

void ViewEditDataDialogC::ShowLayer()
{
    const auto layer = m_model.GetSelectedLayer();
    GetLine(CTRL_LineCount).SetValue(GetRoadPages().GetNumStringlines(layer));
    if (!layer.IsNull()) {
        GetLine(CTRL_CentreLine).SetLabel(GetRoadPages().GetChainagePromptStr(layer));
    }
}

void ViewEditDataDialogC::ShowChainage()
{
    const auto line = m_model.GetChainageStringline();
    RCL::ChainageInfoC info;
    const auto range = GetGroundChainRange(line.Get());
    const bool hasChainages = range && line->GetChainageInfo(info);
    for (const CtrlT id : {CTRL_Chainage, CTRL_Increment}) {
        GetLine(id).SetCtrlState(hasChainages ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
    }
    GetLine(CTRL_CentreLine).SetText(line.IsNull() ? StringC() : line->GetName());
    if (!hasChainages) {
        GetLine(CTRL_Chainage).SetEmpty();
        GetLine(CTRL_Increment).SetEmpty();
        // Zero means that no chainages are shown. UpdateData then ignores both fields, and the
        // next axis is not taken for a changed one.
        m_uChainageLine = 0;
        return;
    }
    // Chainages of another axis, or from before it was shifted, mean other places.
    const RCL::DoubleC start = info.start.GetDbl();
    const RCL::DoubleC chainage = GridChainToGround(m_model.GetChainage(), line.Get());
    const bool isOther = m_uChainageLine != 0 && (m_uChainageLine != line->GetUniqueId() || m_start != start);
    // Written as "not inside", so that a chainage for which neither comparison holds counts as
    // outside too. With a range of 1000 to 1500, a chainage of 200 is replaced by the start.
    if (isOther || !(chainage >= range->first && chainage <= range->second)) {
        // The model gets the start as the line stores it, on the grid, and not the converted value
        // in start.
        m_model.SetChainage(info.start);
    }
    m_uChainageLine = line->GetUniqueId();
    m_start = start;
    GUI::ComboLineCtrlC& ctrl = GetLine(CTRL_Chainage);
    VERIFY(ctrl.GetChainageInputCtrl()->SetRangeStd(range->first, range->second));
    // Read from the model again, because the chainage above is out of date if it has just been
    // reset.
    ctrl.SetValue(GridChainToGround(m_model.GetChainage(), line.Get()).GetDbl());
    GetLine(CTRL_Increment).SetValue(GridDistToGround(m_model.GetChainageIncrement()).GetDbl());
}

void ViewEditDataDialogC::OnLayerChosen(int event, int)
{
    if (event == GUI::EV_Chosen) {
        // Has to come before the index changes: UpdateData converts the typed chainage with the
        // axis of the layer that is still selected.
        UpdateData();  // a step that was typed stays
        m_model.SetSelectedLayerIndex(
            static_cast<unsigned>(GetLine(CTRL_Layer).GetComboBoxInputCtrl()->GetSelectedId()));
        // This chainage fails the range test in ShowChainage, which then puts in the start of the
        // new axis.
        m_model.SetChainage(RCL::ChainageC());  // each layer is entered at its start
        ShowLayer();
        ShowChainage();
    }
}

void ViewEditDataDialogC::UpdateData()
{
    if (GetFirstCtrl() == nullptr || m_uChainageLine == 0) {
        return;
    }
    // An untouched field is not written back, or the rounding of display and conversion would
    // creep into the model.
    if (const GUI::ComboLineCtrlC& chainage = GetLine(CTRL_Chainage); chainage.IsInputChanged()) {
        const RCL::ChainageC typed = chainage.GetChainageInputCtrl()->GetValueStd();
        m_model.SetChainage(GroundChainToGrid(typed, m_model.GetChainageStringline().Get()));
    }
    if (const GUI::ComboLineCtrlC& increment = GetLine(CTRL_Increment);
        increment.IsInputChanged() && !increment.IsEmpty()) {
        m_model.SetChainageIncrement(GroundDistToGrid(increment.GetDistanceInputCtrl()->GetValueStd()));
    }
}

}  // namespace WP
