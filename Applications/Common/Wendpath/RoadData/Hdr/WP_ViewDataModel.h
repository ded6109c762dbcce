#pragma once

#include "GUI_Model.h"
#include "RCL_Collection.h"
#include "RCL_Layer.h"
#include "WP_CrossSection.h"
#include "WP_ListItem.h"

#include <vector>

namespace WP {

class RoadLayerC;

/// A design cut across at one chainage, with the lines that are met there, one of them selected.
class ViewDataModelC : public GUI::ModelC {
public:
    using LayersT = RCL::CollectionC<GMP::RefCountPtrC<RCL::LayerC>>;
    using SectionsT = RCL::CollectionC<GMP::RefCountPtrC<CrossSectionC>>;
    using ItemsT = std::vector<GMP::RefCountPtrC<ListItemC>>;

    ViewDataModelC();

    void SetLayerCollection(const LayersT* layers) { m_pLayers = layers; }  ///< stays its owner's
    unsigned GetLayerCount() const;
    // Empty when there is none.
    GMP::RefCountPtrC<RCL::LayerC> GetLayer(unsigned index) const;
    GMP::RefCountPtrC<RCL::LayerC> GetSelectedLayer() const { return GetLayer(m_uLayer); }
    GMP::RefCountPtrC<RoadLayerC> GetSelectedRoadLayer() const;
    GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline() const;
    unsigned GetSelectedLayerIndex() const { return m_uLayer; }
    void SetSelectedLayerIndex(unsigned index) { m_uLayer = index; }

    // Grid values.
    const RCL::ChainageC& GetChainage() const { return m_chainage; }
    void SetChainage(const RCL::ChainageC& chainage) { m_chainage = chainage; }
    RCL::DoubleC GetGroundChainage() const;
    void SetGroundChainage(const RCL::DoubleC& chainage);
    const RCL::DoubleC& GetChainageIncrement() const { return m_increment; }
    void SetChainageIncrement(const RCL::DoubleC& increment) { m_increment = increment; }
    // Over gaps. False, and nothing changed, where the line for chainages ends.
    bool StepChainage(const RCL::DoubleC& step);
    bool IncrementChainage() { return StepChainage(m_increment); }
    bool DecrementChainage() { return StepChainage(-m_increment); }

    /// Cuts the selected layer, or, as configured, all. False when the selected one is not met.
    bool IntersectLayer();
    /// Of the selected layer; null before the first cut.
    GMP::RefCountPtrC<CrossSectionC> GetCrossSection() const;
    SectionsT* GetCrossSectionCollection() { return &m_sections; }
    /// Where the cross section meets a line of the selected layer; null when it doesn't.
    GMP::RefCountPtrC<RCL::SectionNodeC> GetNode(unsigned lineId) const;
    RCL::DoubleC GetChainageLineHeight() const;

    /// The lines of the cross section, from left to right.
    void RebuildListItems() { BuildListItems(m_items, false); }
    void BuildListItems(ItemsT& items, bool checkVertical) const;
    unsigned GetListItemCount() const { return static_cast<unsigned>(m_items.size()); }
    /// False, and null, past the end.
    bool GetListItem(unsigned index, GMP::RefCountPtrC<ListItemC>& item) const;

    unsigned GetSelectedLineId() const { return m_uSelectedLine; }  ///< 0 for none
    void SetSelectedLineId(unsigned id) { m_uSelectedLine = id; }
    /// Leaves a line that is listed, else takes the centreline, else the first one.
    void SelectValidLine();

    /// The page with the line's values shows its plan, not its profile.
    bool IsHorizontal() const { return m_bHorizontal; }
    void SetHorizontal(bool horizontal) { m_bHorizontal = horizontal; }
    bool IsLinesPageShown() const { return m_bLinesPage; }

    /// Forgets where lines were cut last, of all layers that are shown.
    void InvalidateLayers();

private:
    const LayersT* m_pLayers = nullptr;
    SectionsT m_sections;
    RCL::ChainageC m_chainage;
    RCL::DoubleC m_increment;
    unsigned m_uSelectedLine = 0;
    ItemsT m_items;
    bool m_bHorizontal = false;
    bool m_bLinesPage = true;
    unsigned m_uLayer = 0;
};

}  // namespace WP
