/*
 * Keeps the state that the pages of the data screen share: the layers, the chosen one, the
 * chainage, the selected line and the cross section cut there. SetGroundChainage and StepChainage
 * move the chainage but don't cut, so IntersectLayer has to follow, and after it the list has to
 * be built again from the new section. SelectValidLine comes last, because it checks the selected
 * line against that list. The chainage is held on the grid and converted where it is typed or
 * shown.
 */
#include "WP_ViewDataModel.h"

#include "API_Assert.h"
#include "ODM_DbApplication.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSectionNode.h"
#include "WP_CutLayers.h"
#include "WP_PanelInfo.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_ScaleFactor.h"
#include "WP_WorkingCorridor.h"

#include <algorithm>

namespace WP {

ViewDataModelC::ViewDataModelC()
{
    ConfigI* const config = ConfigContainerC::Instance()->GetActiveConfig();
    // Without an active config or its layer terms the flag keeps its initial value.
    if (const PanelInfoViewEditC* const pages = config == nullptr ? nullptr : config->GetLayerTerms()) {
        m_bLinesPage = pages->IsLinesPageVisible();
    }
}

unsigned ViewDataModelC::GetLayerCount() const
{
    return m_pLayers == nullptr ? 0 : m_pLayers->GetItemCount();
}

GMP::RefCountPtrC<RCL::LayerC> ViewDataModelC::GetLayer(unsigned index) const
{
    GMP::RefCountPtrC<RCL::LayerC> layer;
    if (m_pLayers != nullptr) {
        m_pLayers->GetItem(index, layer);
    }
    return layer;
}

GMP::RefCountPtrC<RoadLayerC> ViewDataModelC::GetSelectedRoadLayer() const
{
    return GetSelectedLayer().Cast<RoadLayerC>();
}

GMP::RefCountPtrC<RCL::StringlineC> ViewDataModelC::GetChainageStringline() const
{
    const auto layer = GetSelectedRoadLayer();
    return layer.IsNull() ? GMP::RefCountPtrC<RCL::StringlineC>() : layer->GetChainageStringline();
}

RCL::DoubleC ViewDataModelC::GetGroundChainage() const
{
    return GridChainToGround(m_chainage, GetChainageStringline().Get());
}

void ViewDataModelC::SetGroundChainage(const RCL::DoubleC& chainage)
{
    const auto line = GetChainageStringline();
    RCL::CollectionC<GMP::RefCountPtrC<RCL::ScopeC>> scopes;
    // On failure the old chainage stays. Nothing is returned, so the caller can't tell.
    if (line.IsNull() || !FindGroundScopes(chainage, *line, scopes)) {
        return;
    }
    // Who looks along the road stays on the same stretch of it, when that has the chainage.
    RCL::ChainageC typed = chainage.GetDbl();
    GMP::RefCountPtrC<RCL::ScopeC> scope;
    for (unsigned i = 0; scopes.GetItem(i, scope); ++i) {
        // The first scope found is the fallback, and the present one replaces it if it is among
        // them. With scopes 3 and 5 found, a user in 5 stays in 5, while a user in 4 gets 3.
        if (i == 0 || scope->GetId() == m_chainage.GetScopeId()) {
            typed.SetScopeId(scope->GetId());
        }
    }
    m_chainage = GroundChainToGrid(typed, line.Get());
}

bool ViewDataModelC::StepChainage(const RCL::DoubleC& step)
{
    const auto line = GetChainageStringline();
    RCL::DoubleC distance;
    // A step of zero has to be refused: in a gap the loop below would stay on the same spot and
    // not end.
    if (line.IsNull() || !(step != 0.0) || !step.IsValid() || !line->GetDistance(m_chainage, distance)) {
        return false;
    }
    GMP::RefCountPtrC<RCL::LinePointC> place;
    // The step is a distance along the line, negative to go back. From 95 with a step of 10 and a
    // gap from 100 to 120, it passes over 105 and 115 and stops at 125.
    do {
        distance += step;
        place = line->ComputePoint(distance);
        // There is nothing to see in a gap.
    } while (!place.IsNull() && place->GetExtStatus(0, RCL::ALN_Horizontal) == RCL::EXT_InGap);
    RCL::ChainageC chainage;
    // The chainage is written only after these checks, so a step off either end of the line leaves
    // it as it was.
    if (place.IsNull() || place->GetExtStatus(0, RCL::ALN_Horizontal) != RCL::EXT_None ||
        !line->GetChainage(chainage, distance)) {
        return false;
    }
    m_chainage = chainage;
    return true;
}

bool ViewDataModelC::IntersectLayer()
{
    if (m_pLayers == nullptr) {
        m_sections.Clear();
    } else {
        CutLayers(*m_pLayers, m_uLayer, m_chainage, false, m_sections);
    }
    const auto section = GetCrossSection();
    return !section.IsNull() && !section->IsEmpty();
}

GMP::RefCountPtrC<CrossSectionC> ViewDataModelC::GetCrossSection() const
{
    GMP::RefCountPtrC<CrossSectionC> section;
    // With several sections the chosen layer's index finds its own. A single section is at 0,
    // whatever the index of the layer.
    m_sections.GetItem(m_sections.GetItemCount() > 1 ? m_uLayer : 0, section);
    return section;
}

GMP::RefCountPtrC<RCL::SectionNodeC> ViewDataModelC::GetNode(unsigned lineId) const
{
    const auto section = GetCrossSection();
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    for (unsigned i = 0; !section.IsNull() && section->GetNode(i, node); ++i) {
        // Only the cut in plan has to be good here. A line without a height is still found, and
        // the caller has to check its vertical status.
        if (node->GetStringlineId() == lineId && !HasStringlineCutFailed(node, false)) {
            return node;
        }
    }
    return {};
}

RCL::DoubleC ViewDataModelC::GetChainageLineHeight() const
{
    const auto layer = GetSelectedRoadLayer();
    const auto node = layer.IsNull() ? GMP::RefCountPtrC<RCL::SectionNodeC>()
                                     : GetNode(layer->GetChainageStringlineId().GetUniqueId());
    return HasStringlineCutFailed(node, true) ? RCL::DoubleC() : node->GetHeight();
}

void ViewDataModelC::BuildListItems(ItemsT& items, bool checkVertical) const
{
    items.clear();
    const ConfigI* const config = ConfigContainerC::Instance()->GetActiveConfig();
    const auto section = GetCrossSection();
    const auto layer = GetSelectedLayer();
    if (!VERIFY(config != nullptr) || section.IsNull() || layer.IsNull()) {
        return;
    }
    const bool isRoad = config->GetApplicationId() == ODM::DbApplicationC::AT_Wendpath;
    const RCL::DoubleC corridor = GetHzWorkingCorridor();
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    // Outside the Wendpath application all nodes pass the first test. The corridor applies to the
    // centreline and the selected line as well, and to both sides: with 50, an offset of -60 is
    // left out and 50 stays.
    for (unsigned i = 0; section->GetNode(i, node); ++i) {
        const unsigned id = node->GetStringlineId();
        // A line that was left out is there as long as the user looks at it.
        const bool isListed =
            !isRoad || node->IsInLayerSurface() || id == layer->GetCentrelineId() || id == m_uSelectedLine;
        if (!isListed || HasStringlineCutFailed(node, checkVertical) || node->GetOffset().Abs() > corridor) {
            continue;
        }
        GMP::RefCountPtrC<ListItemC> item(new ListItemC);
        // This is the node's index in the section, not the place in the list. If node 1 of 0, 1
        // and 2 is left out, the ids are 0 and 2, at places 0 and 1.
        item->SetItemId(static_cast<short>(i));
        item->SetUniqueId(id);
        item->SetName(node->GetName());
        item->SetOffset(node->GetOffset());
        item->SetHeight(HasStringlineCutFailed(node, true) ? RCL::DoubleC() : node->GetHeight());
        items.push_back(item);
    }
}

bool ViewDataModelC::GetListItem(unsigned index, GMP::RefCountPtrC<ListItemC>& item) const
{
    // An index past the end gives null and false, which ends the loops of the pages. An id of -1
    // cast to unsigned is the largest value, so it is refused too.
    item = index < m_items.size() ? m_items[index] : GMP::RefCountPtrC<ListItemC>();
    return !item.IsNull();
}

void ViewDataModelC::SelectValidLine()
{
    const auto layer = GetSelectedLayer();
    // An id of 0 stands for no line and doesn't match. The order of choice is the present line,
    // the centreline, the first in the list, then 0.
    const auto isListed = [this](unsigned id) {
        return id != 0 && std::ranges::any_of(m_items, [id](const auto& item) { return item->GetUniqueId() == id; });
    };
    if (isListed(m_uSelectedLine)) {
        return;
    }
    if (!layer.IsNull() && isListed(layer->GetCentrelineId())) {
        m_uSelectedLine = layer->GetCentrelineId();
    } else {
        m_uSelectedLine = m_items.empty() ? 0 : m_items.front()->GetUniqueId();
    }
}

void ViewDataModelC::InvalidateLayers()
{
    const RoadConfigModelC* const settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    const bool isAll = VERIFY(settings != nullptr) && settings->AreAllXSectionLayersVisible();
    for (unsigned i = 0; i < GetLayerCount(); ++i) {
        const auto layer = GetLayer(i).Cast<RoadLayerC>();
        // If not all layers are shown in the section, only the chosen one is invalidated. The
        // caller has to cut again afterwards.
        if (!layer.IsNull() && (isAll || i == m_uLayer)) {
            layer->InvalidatePolyline3DInfo();
        }
    }
}

}  // namespace WP
