/*
 * Lists the lines that follow the hinge line in the cross section at the actual chainage, each
 * with its distance and height difference from the line before. The constructor does all the work:
 * it cuts the selected layer, finds hinge and centreline among the nodes and calls Add for each
 * surface node on the way. If a part is missing, the list stays empty.
 */
#include "WP_NextLinesModel.h"

#include "API_Assert.h"
#include "GUI_Format.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_SetoutModel.h"
#include "WP_ViewDataModel.h"

namespace WP {

namespace {

/// Of this layer alone, whatever the map shows.
GMP::RefCountPtrC<CrossSectionC> CutLayer(const GMP::RefCountPtrC<RCL::LayerC>& layer, const RCL::ChainageC& chainage,
                                          RoadConfigModelC& settings)
{
    // Declared before the model that is given its address, so it is destroyed after it.
    ViewDataModelC::LayersT layers;
    layers.Add(layer);
    ViewDataModelC data;
    data.SetLayerCollection(&layers);
    data.SetChainage(chainage);
    const bool isAllLayers = settings.AreAllXSectionLayersVisible();
    // The setting is shared with the map, so it is switched off for this one cut and then put
    // back.
    settings.SetAllXSectionLayersVisible(false);
    data.IntersectLayer();
    settings.SetAllXSectionLayersVisible(isAllLayers);
    return data.GetCrossSection();
}

}  // namespace

NextLinesModelC::NextLinesModelC(const GMP::RefCountPtrC<RCL::StringlineC>& hingeLine)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    if (!VERIFY(model != nullptr) || !VERIFY(wizard != nullptr) || !VERIFY(settings != nullptr) || hingeLine.IsNull()) {
        return;
    }
    const auto layer = wizard->GetSelectedLayer();
    const RCL::ChainageC chainage = model->GetChainage(MVI_ActSta);
    const auto section = layer.IsNull() || !chainage.IsValid() ? GMP::RefCountPtrC<CrossSectionC>()
                                                               : CutLayer(layer, chainage, *settings);
    if (section.IsNull()) {
        return;
    }
    const int count = static_cast<int>(section->GetNodeCount());
    int hinge = -1;
    int centre = -1;
    NodeT node;
    for (int i = 0; i < count && section->GetNode(static_cast<unsigned>(i), node); ++i) {
        // If a line occurs at several nodes the last one counts: nodes 2 and 5 give 5.
        hinge = node->GetStringlineId() == hingeLine->GetUniqueId() ? i : hinge;
        centre = node->GetStringlineId() == layer->GetCentrelineId() ? i : centre;
    }
    if (hinge == -1 || centre == -1) {
        return;
    }
    NodeT previous;
    section->GetNode(static_cast<unsigned>(hinge), previous);
    // Walks from the hinge towards the centreline and on to the far end. Of seven nodes, hinge 1
    // and centre 3 give 2 to 6, while hinge 5 and centre 3 give 4 down to 0.
    const int step = hinge < centre ? 1 : -1;
    for (int i = hinge + step; i >= 0 && i < count; i += step) {
        if (section->GetNode(static_cast<unsigned>(i), node) && node->IsInLayerSurface()) {
            Add(previous, node);
            // A skipped node never becomes the previous one, so the next difference spans it.
            previous = node;
        }
    }
}

void NextLinesModelC::Add(const NodeT& previous, const NodeT& node)
{
    // Each line takes three items, so the third one starts at offset 6.
    const int offset = 3 * m_iCount++;
    VERIFY(AddItem(nextLineId + offset, VT_WString));
    VERIFY(AddItem(nextLineHgtDiffId + offset, VT_WString));
    VERIFY(AddItem(nextLineOffsetId + offset, VT_Real));
    SetItemVal(nextLineId + offset, node->GetName());
    // If either cut failed, the item exists but gets no value.
    if (!HasStringlineCutFailed(node, false) && !HasStringlineCutFailed(previous, false)) {
        // The walk may go either way, so the sign is dropped: from 4.5 to -2 gives 6.5. The height
        // difference below keeps its sign.
        SetItemVal(nextLineOffsetId + offset, (node->GetOffset() - previous->GetOffset()).Abs().GetDbl());
    }
    if (!HasStringlineCutFailed(node, true) && !HasStringlineCutFailed(previous, true)) {
        SetItemVal(nextLineHgtDiffId + offset,
                   GUI::FormatCutFill((node->GetHeight() - previous->GetHeight()).GetDbl(), false));
    }
}

}  // namespace WP
