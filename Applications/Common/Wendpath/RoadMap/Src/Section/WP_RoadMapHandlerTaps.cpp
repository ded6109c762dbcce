// What the user taps in the cross section.

#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "WP_RoadMapHandlerData.h"

namespace WP {

// True just for items that the section mapping ties to a string line; a free node, which has no
// id, gives false.
bool RoadMapHandlerC::IsRoadNode(int item) const
{
    return m_pData->m_sectionItems.FindRoadId(Road2GsvMappingC::MIT_Node, item).has_value();
}

bool RoadMapHandlerC::IsRoadEdge(int item) const
{
    return m_pData->m_sectionItems.FindRoadId(Road2GsvMappingC::MIT_Edge, item).has_value();
}

int RoadMapHandlerC::GetNodeId(int item) const
{
    // An item is looked up as a node first and as an edge second. For an edge the answer is the id
    // of the string line at its left end, which GetEdge relies on. An item in neither mapping
    // gives -1.
    for (const auto type : {Road2GsvMappingC::MIT_Node, Road2GsvMappingC::MIT_Edge}) {
        if (const auto id = m_pData->m_sectionItems.FindRoadId(type, item)) {
            return static_cast<int>(*id);
        }
    }
    return -1;
}

// Leaves line untouched when it returns false, as for an edge item.
bool RoadMapHandlerC::GetStringLineOfNode(ElementIdentityC& line, int item) const
{
    if (!IsRoadNode(item)) {
        return false;
    }
    line = {static_cast<unsigned>(GetNodeId(item)), SD_RoadJob, nullptr};
    return true;
}

bool RoadMapHandlerC::GetSelectedAdditionalLayerIndex(int item, unsigned& layer) const
{
    const auto found = m_pData->m_layerOfEdge.find(item);
    if (found == m_pData->m_layerOfEdge.end()) {
        return false;
    }
    layer = found->second;
    return true;
}

bool RoadMapHandlerC::GetEdge(EdgeT& edge, int item) const
{
    if (!IsRoadEdge(item)) {
        return false;
    }
    // The id kept for an edge names the line it starts from, so the edge is the one to the right
    // of that node.
    edge = GetEdgeToTheRightOfNode(GetNodeId(item));
    return !edge.IsNull();
}

RoadMapHandlerC::EdgeT RoadMapHandlerC::FindEdge(int lineId, bool atLeftEnd) const
{
    const SectionT section = GetCrossSection();
    EdgeT edge;
    // A null section ends the loop before it is dereferenced, and GetEdge returning false ends it
    // after the last edge.
    for (unsigned i = 0; VERIFY(!section.IsNull()) && section->GetEdge(i, edge); ++i) {
        const auto end = atLeftEnd ? edge->GetFirstNode() : edge->GetSecondNode();
        if (!end.IsNull() && static_cast<int>(end->GetStringlineId()) == lineId) {
            return edge;
        }
    }
    return {};
}

RoadMapHandlerC::EdgeT RoadMapHandlerC::GetEdgeToTheRightOfNode(int lineId) const
{
    return FindEdge(lineId, true);
}

RoadMapHandlerC::EdgeT RoadMapHandlerC::GetEdgeToTheLeftOfNode(int lineId) const
{
    return FindEdge(lineId, false);
}

void RoadMapHandlerC::OnRoadCrossSectionSelectionEventArrived(int id)
{
    const SectionT section = GetCrossSection();
    if (!VERIFY(!section.IsNull())) {
        return;
    }
    ElementIdentityC line;
    unsigned layer = 0;
    if (GetStringLineOfNode(line, id)) {
        // Compared before ResetSelection, so that the test sees the earlier choice. A second tap
        // on the same node therefore leaves nothing selected.
        const bool isNew = !(line == m_pData->m_selectedLine);
        ResetSelection();
        if (isNew) {
            section->SelectNode(line);
            RememberSelectedRoadLine(line);
        }
        UpdateCrossSection();
    } else if (GetSelectedAdditionalLayerIndex(id, layer)) {
        const int tapped = static_cast<int>(layer);
        const int before = m_pData->m_iSelectedLayer;
        ResetSelection();
        // With layer 1 chosen, a tap on layer 1 gives -1, which stands for none, and a tap on
        // layer 2 gives 2.
        m_pData->m_iSelectedLayer = tapped == before ? -1 : tapped;
        UpdateCrossSection();
    }
}

void RoadMapHandlerC::UpdateXSectionSelectedLayer()
{
    // A layer is selected by selecting its edges one by one; with -1 none matches.
    for (const auto& [item, layer] : m_pData->m_layerOfEdge) {
        if (static_cast<int>(layer) == m_pData->m_iSelectedLayer) {
            GetSelection()->Select({nullptr, GSV::OT_AppData, static_cast<unsigned>(item)});
        }
    }
}

}  // namespace WP
