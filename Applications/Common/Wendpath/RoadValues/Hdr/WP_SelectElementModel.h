#pragma once

#include "RCL_Chainage.h"
#include "WP_ListItem.h"
#include "WP_TaskTypes.h"

#include <array>
#include <initializer_list>
#include <vector>

namespace WP {

class ObjectWizardModelC;

/// What the user picks from a layer for the setout to work on.
enum SelectElementKindT {
    SEK_Stringline = 1,
    SEK_Slope = 2,
    SEK_CrossSlope = 3,
    SEK_Crown = 4,
    SEK_SecondLine = 5,
    SEK_Centreline = 6,
};

/// The lines that can be picked for one kind.
class SelectElementListC : public GMP::RefCountC {
public:
    /// Bits of GetFilter.
    enum FilterT {
        SEF_AllLines = 1,      ///< also lines that are not cut, and the additional ones
        SEF_SurfaceOnly = 2,   ///< besides lines of other jobs
        SEF_Neighbours = 4,    ///< picked together with the lines beside them
        SEF_NoCentreline = 8,  ///< the centreline needs to be in the surface like any other
    };

    explicit SelectElementListC(SelectElementKindT kind) : m_eKind(kind) {}

    SelectElementKindT GetKind() const { return m_eKind; }
    unsigned GetFilter() const;
    unsigned GetItemCount() const { return static_cast<unsigned>(m_items.size()); }
    /// False, and null, past the end.
    bool GetItem(unsigned index, GMP::RefCountPtrC<ListItemC>& item) const;
    bool FindItem(const ElementIdentityC& id, unsigned& index) const;

    void Clear() { m_items.clear(); }
    void AddItem(const GMP::RefCountPtrC<ListItemC>& item) { m_items.push_back(item); }

private:
    SelectElementKindT m_eKind;
    std::vector<GMP::RefCountPtrC<ListItemC>> m_items;
};

/// Lists of the elements that can be staked, and what is picked: of the current task, or, when local, of a screen's
/// own that leaves the task alone.
class SelectElementModelC {
public:
    explicit SelectElementModelC(std::initializer_list<SelectElementKindT> kinds, bool local = false);

    /// Where the layer is cut for the lists.
    RCL::ChainageC GetPlotChainage() const;
    void SetPlotChainage(const RCL::ChainageC& chainage);
    ElementIdentityC GetSelectedLineId(LineRoleT role) const;
    bool SetSelectedLine(const ElementIdentityC& id, LineRoleT role);
    ElementIdentityC GetSelectedLineIdOfKind(SelectElementKindT kind) const;

    // Null when there is none.
    GMP::RefCountPtrC<SelectElementListC> FindElementList(SelectElementKindT kind) const;
    GMP::RefCountPtrC<SelectElementListC> GetElementList(unsigned short index) const;

    /// Cuts the layer and fills all lists; with `selectDefaults` what is picked is in them afterwards.
    void UpdateElementLists(bool intersectLayer, bool selectDefaults);
    void FillElementList(SelectElementKindT kind);
    /// Keeps a pick that is in the list, else takes the centreline or what is nearest to it. False when nothing fits;
    /// the pick is cleared then.
    bool SelectDefaultElement(SelectElementKindT kind);

private:
    void AddCutLines(const ObjectWizardModelC& wizard, SelectElementListC& list) const;
    void AddAllLines(const ObjectWizardModelC& wizard, SelectElementListC& list) const;
    bool Pick(SelectElementKindT kind, const SelectElementListC& list, unsigned position);
    void PickSlope(const ListItemC& first, const ListItemC& second);

    RCL::ChainageC m_plotChainage;
    std::array<ElementIdentityC, LINE_Centre + 1> m_selectedLines;
    bool m_bLocal;
    std::vector<GMP::RefCountPtrC<SelectElementListC>> m_lists;
};

}  // namespace WP
