/*
 * Lets the user choose a road or tunnel design, then one of its layers, and shows the centreline
 * of that layer. Choosing a design runs ShowLayers, which reloads the layer list and ends in
 * ShowSelectedLayer; choosing a layer runs only the latter. ShowSelectedLayer keeps m_layer in
 * step with the list and remembers the layer name for each design. CreateLayersCtrl must be called
 * before the control is initialised or exchanges values with a model, while the centreline line is
 * optional.
 */
#include "PCC_AlignmentDesignCtrl.h"

#include "ABL_JobSpaceController.h"
#include "API_Assert.h"
#include "GUI_BusyIndicator.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_GModel.h"
#include "PCC_ReferenceSource.h"
#include "PCC_Tokens.h"

namespace PCC {

namespace {

// With no entry or a single one there is nothing to choose, so the list can't take the focus.
GUI::CtrlStateT GetListState(const GUI::ComboBoxCtrlC& list)
{
    return list.GetItemCount() > 1 ? GUI::CS_ReadWrite : GUI::CS_FocusUnable;
}

}  // namespace

bool AlignmentDesignCtrl::IsOffered(ABL::AppSystemInfoC::JobModeT mode)
{
    return ABL::AppSystemInfoC::Instance()->IsJobAvailable(mode) && ABL::DoesJobFit(mode);
}

AlignmentDesignCtrl::AlignmentDesignCtrl()
    : ComboLineCtrlC(GUI::IC_ComboBox),
      m_designObserver([this](int event, int) {
          if (event == GUI::EV_Chosen) {
              ShowLayers();
          }
      }),
      m_layerObserver([this](int event, int) {
          if (event == GUI::EV_Chosen) {
              ShowSelectedLayer();
          }
      })
{
    SetLabel(StringC(AT_AppId, P_PCC_REF_DESIGN_TYPE_TOK));
}

GUI::ComboLineCtrlC* AlignmentDesignCtrl::CreateLayersCtrl()
{
    if (!VERIFY(m_pclLayers == nullptr)) {
        return nullptr;
    }
    m_pclLayers = new GUI::ComboLineCtrlC(-1, StringC(AT_AppId, P_PCC_REF_DESIGN_LAYER_TOK), GUI::IC_ComboBox);
    return m_pclLayers;
}

GUI::ComboLineCtrlC* AlignmentDesignCtrl::CreateCenterlineCtrl()
{
    if (!VERIFY(m_pclCenterline == nullptr)) {
        return nullptr;
    }
    m_pclCenterline =
        new GUI::ComboLineCtrlC(CENTRELINE, StringC(AT_AppId, P_PCC_REF_DESIGN_LAYER_CL_TOK), GUI::IC_ComboBox);
    VERIFY(m_pclCenterline->SetCtrlState(GUI::CS_FocusUnable));
    return m_pclCenterline;
}

// The design is stored as its numeric id but the layer as its name, and ReadFromModel has to read
// them back in the same form.
void AlignmentDesignCtrl::UpdateModel(GUI::ModelC* model) const
{
    auto* items = dynamic_cast<GUI::GModelC*>(model);
    if (VERIFY(items != nullptr) && VERIFY(m_pclLayers != nullptr)) {
        VERIFY(items->SetItemVal(GetId(), static_cast<unsigned>(GetComboBoxInputCtrl()->GetSelectedId())));
        VERIFY(items->SetItemVal(m_pclLayers->GetId(), m_pclLayers->GetComboBoxInputCtrl()->GetSelectedStr()));
    }
}

void AlignmentDesignCtrl::ReadFromModel(GUI::ModelC* model)
{
    const auto* items = dynamic_cast<const GUI::GModelC*>(model);
    if (!VERIFY(items != nullptr) || !VERIFY(m_pclLayers != nullptr)) {
        return;
    }
    // The starting value for when the model gives none.
    unsigned design = RS_TunnelLayer;
    items->GetItemVal(GetId(), design);
    GetComboBoxInputCtrl()->SetSelectedId(static_cast<int>(design));
    m_pclLayers->GetComboBoxInputCtrl()->SetSelectedStr(items->GetItemWStr(m_pclLayers->GetId()));
}

// Everything but a selected road counts as a tunnel, also when no design is selected.
ABL::AppSystemInfoC::JobModeT AlignmentDesignCtrl::GetLayerKind() const
{
    return GetComboBoxInputCtrl()->GetSelectedId() == RS_RoadLayer ? ABL::AppSystemInfoC::JM_RoadJob
                                                                   : ABL::AppSystemInfoC::JM_TunnelJob;
}

void AlignmentDesignCtrl::InitCtrl()
{
    using SystemT = ABL::AppSystemInfoC;
    // Choices are remembered only from one initialisation to the next.
    m_chosenLayers.clear();
    GUI::ComboBoxCtrlC* designs = GetComboBoxInputCtrl();
    designs->Clear();
    if (IsOffered(SystemT::JM_RoadJob)) {
        designs->AddItem(StringC(AT_AppId, V_PCC_REF_DESIGN_ROAD_TOK), RS_RoadLayer);
    }
    if (IsOffered(SystemT::JM_TunnelJob)) {
        designs->AddItem(StringC(AT_AppId, V_PCC_REF_DESIGN_TUNNEL_TOK), RS_TunnelLayer);
    }
    // Only a control that can be edited is adjusted, so one that was given another state keeps it.
    if (GetCtrlState() == GUI::CS_ReadWrite) {
        designs->SetCtrlState(GetListState(*designs));
    }
    if (VERIFY(m_pclLayers != nullptr)) {
        // The model is read twice because the layer list depends on the design. The first pass
        // selects the design, ShowLayers then loads its layers, and only the second pass can find
        // the layer's name in the list. ShowSelectedLayer follows to bring m_layer in line with
        // that selection.
        ReadFromModel(GetModel());
        ShowLayers();
        ReadFromModel(GetModel());
        ShowSelectedLayer();
        // Attached after the lists are filled and the selection is restored, so the handlers take
        // no part in the set-up.
        m_designObserver.Attach(designs->GetSubject());
        m_layerObserver.Attach(m_pclLayers->GetComboBoxInputCtrl()->GetSubject());
    }
    ComboLineCtrlC::InitCtrl();
}

void AlignmentDesignCtrl::ExitCtrl()
{
    m_designObserver.Detach();
    m_layerObserver.Detach();
    ComboLineCtrlC::ExitCtrl();
}

/// Of the chosen design, with the one selected that was chosen here before, or in use last.
void AlignmentDesignCtrl::ShowLayers()
{
    const GUI::BusyIndicatorC busy;
    m_layers.clear();
    LoadLayerList(GetLayerKind(), m_layers);
    GUI::ComboBoxCtrlC* list = m_pclLayers->GetComboBoxInputCtrl();
    list->Clear();
    for (const RoadLayerInfo& layer : m_layers) {
        list->AddItem(layer.layerName, static_cast<int>(layer.layerId));
    }
    list->SetCtrlState(GetListState(*list));
    StringC name;
    unsigned id = 0;
    // A choice made on this page goes before the one loaded by LoadSelectedLayer. If the user
    // picks road layer A, switches to the tunnel and comes back, A is found here and selected
    // again.
    if (const auto chosen = m_chosenLayers.find(GetLayerKind()); chosen != m_chosenLayers.end()) {
        list->SetSelectedStr(chosen->second);
    } else if (LoadSelectedLayer(name, id, GetLayerKind())) {
        list->SetSelectedStr(name);
    }
    ShowSelectedLayer();
}

void AlignmentDesignCtrl::ShowSelectedLayer()
{
    const int id = m_pclLayers->GetComboBoxInputCtrl()->GetSelectedId();
    // The ids are cast to int just as when the list was filled, so both sides of the comparison
    // match.
    const auto layer =
        std::ranges::find(m_layers, id, [](const RoadLayerInfo& info) { return static_cast<int>(info.layerId); });
    // Without a match m_layer becomes an empty one, so nothing of the layer shown before remains.
    m_layer = layer == m_layers.end() ? RoadLayerInfo() : *layer;
    m_chosenLayers[GetLayerKind()] = m_layer.layerName;
    if (m_pclCenterline != nullptr) {
        GUI::ComboBoxCtrlC* list = m_pclCenterline->GetComboBoxInputCtrl();
        list->Clear();
        list->AddItem(m_layer.centrelineName, static_cast<int>(m_layer.centrelineId));
    }
}

}  // namespace PCC
