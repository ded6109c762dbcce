// The design cut across at the present chainage, one layer over the other.

#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_SampleCurve.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadMapHandlerData.h"
#include "WP_WorkingCorridor.h"

#include <cstdio>

namespace WP {

namespace {

using EdgeC = CrossSectionEdgeC;
using NodeC = CrossSectionNodeC;

std::string GetColourText(unsigned colour)
{
    // Ten characters hold the hash sign, eight digits and the closing zero: 0xff0000 gives
    // "#00ff0000".
    char text[10];
    std::snprintf(text, sizeof text, "#%08x", colour);
    return text;
}

/// Met on the line itself, or neither in plan nor in height because nothing was to be met.
bool IsNodeShown(const RCL::SectionNodeC& node)
{
    const RCL::ExtStatusT horizontal = node.GetExtStatus(RCL::ALN_Horizontal);
    return horizontal == node.GetExtStatus(RCL::ALN_Vertical) &&
           (horizontal == RCL::EXT_None || horizontal == RCL::EXT_Invalid);
}

}  // namespace

// With three sections the index of the selected layer picks one; a single section is taken
// whatever that index is. The result can be null, so callers test it.
RoadMapHandlerC::SectionT RoadMapHandlerC::GetCrossSection() const
{
    const SectionsT* const sections = GetSections();
    SectionT section;
    if (sections != nullptr) {
        sections->GetItem(sections->GetItemCount() > 1 ? GetSelectedLayerIndex() : 0, section);
    }
    return section;
}

// The section must not be null. GetNode returns false past the last node, which ends the search,
// and without a layer the search does not start.
GMP::RefCountPtrC<RCL::SectionNodeC> RoadMapHandlerC::GetCenterLineNode(const SectionT& section) const
{
    const auto layer = GetSelectedLayer();
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    for (unsigned i = 0; !layer.IsNull() && section->GetNode(i, node); ++i) {
        if (node->GetStringlineId() == layer->GetCentrelineId()) {
            return node;
        }
    }
    return {};
}

// Added to a height, this gives the height above the centreline: with the centreline at 100 the
// offset is -100, and a node at 102.5 is drawn at 2.5.
RCL::DoubleC RoadMapHandlerC::GetCrossSectionHeightOffset() const
{
    const SectionT section = GetCrossSection();
    const auto node = section.IsNull() ? GMP::RefCountPtrC<RCL::SectionNodeC>() : GetCenterLineNode(section);
    // An axis without a profile has none: then the heights themselves are shown.
    return node.IsNull() || !node->GetHeight().IsValid() ? RCL::DoubleC(0.0) : -node->GetHeight();
}

void RoadMapHandlerC::UpdateCrossSection()
{
    if (GetGsvType() == GSV::VT_CrossSection) {
        // Nodes can be tapped in line mode only. Edges can be tapped in a road job only, and with
        // the last argument false these are the edges of the layers that are not selected.
        UpdateCrossSection(IsLineMode(),
                           ConfigContainerC::Instance()->GetActiveJobMode() == ABL::AppSystemInfoC::JM_RoadJob, false);
        UpdateXSectionSelectedLayer();
    }
}

// Draws by reuse: every item is first marked as unused, drawing claims those it needs or adds new
// ones, and RemoveUndrawnItems deletes what is left. Items that stay keep their numbers. Without
// sections nothing is claimed and the view is emptied.
void RoadMapHandlerC::UpdateCrossSection(bool nodes, bool edges, bool selectedLayer)
{
    if (GetGsvType() != GSV::VT_CrossSection) {
        return;
    }
    DataT& data = *m_pData;
    data.m_sectionItems.SetAllUnused();
    data.m_layerOfEdge.clear();
    data.m_uFreeNodes = data.m_uFreeEdges = 0;

    const SectionsT* const sections = GetSections();
    const unsigned count = sections == nullptr ? 0 : sections->GetItemCount();
    const unsigned selected = count == 1 ? 0 : GetSelectedLayerIndex();
    const RCL::DoubleC heightOffset = GetCrossSectionHeightOffset();
    SectionT section;
    for (unsigned i = 0; i < count; ++i) {
        if (i != selected && sections->GetItem(i, section) && !section.IsNull()) {
            DrawEdges(*section, heightOffset, i, false, edges && !selectedLayer);
        }
    }
    // Last, because layers can share lines, and with them map items.
    if (count > 0 && sections->GetItem(selected, section) && !section.IsNull()) {
        DrawNodes(*section, heightOffset, nodes);
        DrawEdges(*section, heightOffset, selected, true, edges && selectedLayer);
    }
    RemoveUndrawnItems();
}

void RoadMapHandlerC::DrawNodes(const CrossSectionC& section, const RCL::DoubleC& heightOffset, bool selectable)
{
    const auto layer = GetSelectedLayer();
    const unsigned centrelineId = layer.IsNull() ? 0 : layer->GetCentrelineId();
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    for (unsigned i = 0; section.GetNode(i, node); ++i) {
        const auto roadNode = node.Cast<NodeC>();
        // In line mode only lines of the road itself appear as nodes.
        if (roadNode.IsNull() || (IsLineMode() && roadNode->GetSourceData() != SD_RoadJob)) {
            continue;
        }
        const bool isCentreline = m_pData->m_bShowExcludedCentreline && node->GetStringlineId() == centrelineId;
        if (node->IsIncluded() || m_pData->m_bShowExcludedInSection || isCentreline) {
            UpdateNode(*node, heightOffset, selectable ? GSV::ADF_Selectable : 0);
        }
    }
    // Additional nodes are drawn whether included or not, but cannot be tapped.
    for (unsigned i = 0; section.GetAdditionalNode(i, node); ++i) {
        UpdateNode(*node, heightOffset, 0);
    }
}

void RoadMapHandlerC::DrawEdges(const CrossSectionC& section, const RCL::DoubleC& heightOffset, unsigned layer,
                                bool isSelectedLayer, bool selectable)
{
    // The usage decides: terrain takes the colour of the view, a drawing its own, and the rest are
    // red. Layers that are not selected do not ask for it and are grey.
    const auto getColour = [this](const RCL::SectionEdgeC& edge) -> std::string {
        const auto* const roadEdge = dynamic_cast<const EdgeC*>(&edge);
        const int usage = roadEdge == nullptr ? EdgeC::UT_None : roadEdge->GetUsageType();
        return usage == EdgeC::UT_Terrain   ? GetGsvCtrl()->GetEdgeColour()
               : usage == EdgeC::UT_Drawing ? GetColourText(roadEdge->GetColor())
                                            : "red";
    };
    const int flags = (selectable ? GSV::ADF_Selectable : 0) | (isSelectedLayer ? GSV::ADF_SelectedLayer : 0);
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
    for (unsigned i = 0; section.GetEdge(i, edge); ++i) {
        // The result is 0 for an edge that was not drawn or has no lasting item, so only the
        // others can be traced from a tap back to their layer.
        if (const int item =
                UpdateEdge(*edge, heightOffset, isSelectedLayer ? getColour(*edge) : "grey40", flags, false)) {
            m_pData->m_layerOfEdge[item] = layer;
        }
    }
    // Passing true for additional lets these edges reach beyond the corridor.
    for (unsigned i = 0; section.GetAdditionalEdge(i, edge); ++i) {
        UpdateEdge(*edge, heightOffset, getColour(*edge), 0, true);
    }
}

// Gives false if the node is not to be drawn. The usage chooses the symbol first; when a line is
// staked or checked, its role can then replace that symbol.
bool RoadMapHandlerC::DefineNodeSymbology(const CrossSectionNodeC& node, NodeLookT& look) const
{
    const auto layer = GetSelectedLayer();
    if (!VERIFY(!layer.IsNull())) {
        return false;
    }
    const int usage = node.GetUsageType();
    // Id 0 means that the node lies on no line. Without the first test such nodes would pass for
    // the centreline in a layer whose centreline id is 0.
    const bool isCentreline = node.GetStringlineId() != 0 && node.GetStringlineId() == layer->GetCentrelineId();
    const GSV::SymbolT centreline = node.IsInLayerSurface() ? GSV::SYM_CentrelineNode : GSV::SYM_OpenCentrelineNode;
    if (usage == NodeC::UT_Drawing) {
        look.m_uColour = node.GetColor();
        return true;
    }
    look.m_strLabel = node.GetName();
    // A selected centreline node is passed over here, so that it gets the symbol and the state of
    // a selected one below.
    if (isCentreline && usage != NodeC::UT_Selected) {
        look.m_eSymbol = centreline;
    } else if (usage == NodeC::UT_Normal || usage == NodeC::UT_Free) {
        look.m_eSymbol = node.IsInLayerSurface() ? GSV::SYM_Node : GSV::SYM_OpenNode;
    } else if (usage == NodeC::UT_PartOfSelection || usage == NodeC::UT_StakePoint) {
        look.m_eSymbol = GSV::SYM_OtherNode;
    } else if (usage == NodeC::UT_Selected || usage == NodeC::UT_FreeSelected) {
        look.m_eSymbol = GSV::SYM_SelectedNode;
        look.m_bSelected = true;
    } else {
        return false;
    }
    if (!IsStakeCheckLine() || node.GetStringlineId() == 0) {
        return true;
    }
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    const ElementIdentityC workingLine = wizard == nullptr ? ElementIdentityC() : wizard->GetSelectedLineId(LINE_Mid);
    // The order sets the precedence: a node that is both the working line and the remembered line
    // looks selected, not working.
    if (node.GetIdentity() == m_pData->m_selectedLine) {
        look.m_eSymbol = GSV::SYM_SelectedNode;
    } else if (workingLine.IsValid() && node.GetIdentity() == workingLine) {
        look.m_eSymbol = GSV::SYM_WorkingNode;
    } else if (isCentreline) {
        look.m_eSymbol = centreline;
    }
    return true;
}

void RoadMapHandlerC::UpdateNode(const RCL::SectionNodeC& node, const RCL::DoubleC& heightOffset, int flags)
{
    const auto* const roadNode = dynamic_cast<const NodeC*>(&node);
    if (roadNode == nullptr || !IsNodeShown(node)) {
        return;
    }
    const RCL::DoubleC offset = IsDrawReversedXSec() ? -node.GetOffset() : node.GetOffset();
    const RCL::DoubleC height = node.GetHeight() + heightOffset;
    NodeLookT look;
    // Nodes beyond the corridor are left out on both sides: with a corridor of 5 a node at -6 is
    // not drawn.
    if (!height.IsValid() || !(offset.Abs() <= GetHzWorkingCorridor()) || !DefineNodeSymbology(*roadNode, look)) {
        return;
    }
    GSV::AppDataManagerC& manager = *GetGsvCtrl()->GetAppDataManager(GSV::VT_CrossSection);
    DataT& data = *m_pData;
    const GSV::CoordPntC place(0.0, offset.GetDbl(), height.GetDbl());
    // Relies on the order of the usage types: those from UT_Free on are not looked up by their
    // line but take items from a pool in the order of drawing.
    const bool isFree = roadNode->GetUsageType() >= NodeC::UT_Free;
    const bool isDrawing = roadNode->GetUsageType() == NodeC::UT_Drawing;
    const std::string colour = GetColourText(look.m_uColour);
    constexpr int drawingSize = 10;
    flags |= GSV::ADF_CrossSection;

    int item = 0;
    if (isFree) {
        // With three items in the pool and one used, this takes the second. The counter also rises
        // when the pool is exhausted, because the new item is appended below and both stay equal.
        item = data.m_uFreeNodes < data.m_freeNodes.size() ? data.m_freeNodes[data.m_uFreeNodes] : 0;
        ++data.m_uFreeNodes;
    } else {
        item = data.m_sectionItems.Use(Road2GsvMappingC::MIT_Node, node.GetStringlineId()).value_or(0);
    }
    if (item > 0) {
        isDrawing ? manager.UpdateAppData(item, place, drawingSize, colour.c_str(), look.m_strLabel)
                  : manager.UpdateAppData(item, place, look.m_eSymbol, look.m_strLabel);
    } else {
        item = isDrawing ? manager.AddPoint(place, drawingSize, colour.c_str(), look.m_strLabel, flags)
                         : manager.AddSymbol(place, look.m_eSymbol, look.m_strLabel, flags);
        if (isFree) {
            data.m_freeNodes.push_back(item);
        } else {
            data.m_sectionItems.Add(Road2GsvMappingC::MIT_Node, item, node.GetStringlineId());
        }
    }
    ShowSelected(item, look.m_bSelected);
}

// Returns the map item only for an edge that goes by its line. Undrawn edges and those from the
// pool give 0.
int RoadMapHandlerC::UpdateEdge(const RCL::SectionEdgeC& edge, const RCL::DoubleC& heightOffset,
                                const std::string& colour, int flags, bool additional)
{
    const auto* const roadEdge = dynamic_cast<const EdgeC*>(&edge);
    const auto geometry = edge.GetGeometry();
    if (roadEdge == nullptr || roadEdge->GetUsageType() == EdgeC::UT_None || geometry.IsNull() || geometry->IsEmpty()) {
        return 0;
    }
    const RCL::DoubleC corridor = GetHzWorkingCorridor();
    const auto isInCorridor = [&](const GMP::Point3DC& end) { return RCL::DoubleC(end.GetX()).Abs() <= corridor; };
    const int usage = roadEdge->GetUsageType();
    // Both ends must lie within the corridor, as edges are not clipped: with a corridor of 5 an
    // edge from 4 to 6 is left out as a whole. Terrain also follows the display setting for design
    // edges.
    if ((!additional && !(isInCorridor(*geometry->GetFromPoint()) && isInCorridor(*geometry->GetToPoint()))) ||
        (usage == EdgeC::UT_Terrain && !GetGsvCtrl()->IsObjectTypeShown(GSV::OT_DesignEdge))) {
        return 0;
    }
    // The curve has offsets as x and heights as y.
    const double side = IsDrawReversedXSec() ? -1.0 : 1.0;
    GSV::CoordPntVecT points;
    for (const GSV::CoordPntC& point : GSV::SampleCurve(*geometry)) {
        // The sampled offset arrives as easting and the height as northing. They move to the
        // places that the section view uses, mirrored and shifted in the same way as the nodes.
        points.push_back({0.0, side * point.GetEasting(), point.GetNorthing() + heightOffset.GetDbl()});
    }
    GSV::AppDataManagerC& manager = *GetGsvCtrl()->GetAppDataManager(GSV::VT_CrossSection);
    DataT& data = *m_pData;
    const int style = usage == EdgeC::UT_Extension ? GSV::LS_Dashed : GSV::LS_Solid;
    const bool isFree = usage >= EdgeC::UT_Terrain;
    // The node at the start of the edge names the line that its item is kept under.
    const unsigned lineId = edge.GetFirstNode().IsNull() ? 0 : edge.GetFirstNode()->GetStringlineId();

    int item = 0;
    if (isFree) {
        item = data.m_uFreeEdges < data.m_freeEdges.size() ? data.m_freeEdges[data.m_uFreeEdges] : 0;
        ++data.m_uFreeEdges;
    } else {
        item = data.m_sectionItems.Use(Road2GsvMappingC::MIT_Edge, lineId).value_or(0);
    }
    if (item > 0) {
        manager.UpdateAppData(item, points, style, colour.c_str());
    } else {
        item = manager.AddLine(points, style, colour.c_str(), flags | GSV::ADF_CrossSection);
        if (isFree) {
            data.m_freeEdges.push_back(item);
        } else {
            data.m_sectionItems.Add(Road2GsvMappingC::MIT_Edge, item, lineId);
        }
    }
    // A normal edge keeps the selection that it has on the map, so a tapped edge stays selected
    // when the section is drawn again. For the others the usage decides.
    if (usage != EdgeC::UT_Normal) {
        ShowSelected(item, usage == EdgeC::UT_Selected || usage == EdgeC::UT_Design);
    }
    return isFree ? 0 : item;
}

void RoadMapHandlerC::ShowSelected(int item, bool selected)
{
    const GSV::ObjectKeyC key{nullptr, GSV::OT_AppData, static_cast<unsigned>(item)};
    if (selected) {
        GetSelection()->Select(key);
    } else if (GetSelection()->IsSelected(key)) {
        GetSelection()->Deselect(key);
    }
}

// Must follow a complete drawing, since whatever was not claimed by then is deleted.
void RoadMapHandlerC::RemoveUndrawnItems()
{
    GSV::AppDataManagerC& manager = *GetGsvCtrl()->GetAppDataManager(GSV::VT_CrossSection);
    DataT& data = *m_pData;
    std::vector<int> undrawn = data.m_sectionItems.TakeUnused();
    // The items in use stand at the front of a pool: with five items and a count of three the last
    // two are removed. The count cannot exceed the size, because each missing item was appended
    // while drawing.
    const auto takeFrom = [&undrawn](std::vector<int>& items, std::size_t count) {
        undrawn.insert(undrawn.end(), items.begin() + static_cast<std::ptrdiff_t>(count), items.end());
        items.resize(count);
    };
    takeFrom(data.m_freeNodes, data.m_uFreeNodes);
    takeFrom(data.m_freeEdges, data.m_uFreeEdges);
    for (const int item : undrawn) {
        VERIFY(manager.RemoveAppData(item));
    }
}

void RoadMapHandlerC::ResetCrossSectionData()
{
    if (!VERIFY(GetGsvCtrl() != nullptr)) {
        return;
    }
    // Acts like a drawing in which nothing was claimed, so all items of the section go, from the
    // mapping and from both pools.
    m_pData->m_sectionItems.SetAllUnused();
    m_pData->m_uFreeNodes = m_pData->m_uFreeEdges = 0;
    RemoveUndrawnItems();
    GetSelection()->Clear(GSV::OT_AppData);
}

}  // namespace WP
