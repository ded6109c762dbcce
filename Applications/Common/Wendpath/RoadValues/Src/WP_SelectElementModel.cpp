/*
 * Builds the lists of road lines that a user can pick from and turns a picked position into
 * selected lines, one for each role. UpdateElementLists drives it: the wizard cuts the layer, the
 * lists are refilled, and on request a default position is sought and handed to Pick. The filter
 * of a kind decides whether its list comes from the cross section or from the layer. With m_bLocal
 * set, picks and plot chainage stay in this model, otherwise they go to the active wizard model;
 * layer and section come from the wizard in both cases.
 */
#include "WP_SelectElementModel.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSectionNode.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_SetoutType.h"
#include "WP_WorkingCorridor.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <span>

namespace WP {

namespace {

/// A line that is picked, seen from the one that the user sees as picked.
struct PickT {
    LineRoleT m_eRole;
    // Added to the picked position to reach the list entry for this role.
    int m_iStep;
};

// The first entry has step 0, and GetSelectedLineIdOfKind relies on that. A crown picked at
// position 4 takes entries 4, 3 and 5 for middle, left and right. The arrays are static because
// the span only points to them. SEK_Centreline gives an empty span.
std::span<const PickT> GetPicks(SelectElementKindT kind)
{
    static constexpr PickT stringline[] = {{LINE_Mid, 0}};
    static constexpr PickT secondLine[] = {{LINE_2nd, 0}};
    static constexpr PickT slope[] = {{LINE_LftSlope, 0}, {LINE_RgtSlope, 1}};
    static constexpr PickT crossSlope[] = {{LINE_LftXSlope, 0}, {LINE_RgtXSlope, 1}};
    static constexpr PickT crown[] = {{LINE_MidCrown, 0}, {LINE_LftCrown, -1}, {LINE_RgtCrown, 1}};
    switch (kind) {
        case SEK_Stringline:
            return stringline;
        case SEK_SecondLine:
            return secondLine;
        case SEK_Slope:
            return slope;
        case SEK_CrossSlope:
            return crossSlope;
        case SEK_Crown:
            return crown;
        case SEK_Centreline:
            break;
    }
    return {};
}

ObjectWizardModelC* GetWizard()
{
    return ConfigContainerC::Instance()->GetActiveObjectWizardModel();
}

/// What is picked there doesn't need a height of its own.
bool IsPlanEnough(int setoutType)
{
    return setoutType == SO_StakeStringline || setoutType == SO_StakeManualSlope ||
           setoutType == SO_StakeIndividualSlope || setoutType == SO_CheckStringline ||
           setoutType == SO_CheckManualSlope || setoutType == SO_CheckIndividualSlope;
}

GMP::RefCountPtrC<ListItemC> MakeItem(unsigned index, const ElementIdentityC& id, const StringC& name)
{
    GMP::RefCountPtrC<ListItemC> item(new ListItemC);
    item->SetItemId(static_cast<short>(index));
    item->SetUniqueId(id.GetUniqueId());
    item->SetSourceData(id.GetSourceData(), id.GetSourceDatabase());
    item->SetName(name);
    return item;
}

}  // namespace

// SEF_AllLines makes FillElementList start from the layer's lines; without it only nodes of the
// cross section are listed. Slopes, cross slopes and crowns are made of adjacent lines, so they
// take the cut.
unsigned SelectElementListC::GetFilter() const
{
    switch (m_eKind) {
        case SEK_Stringline:
        case SEK_SecondLine: {
            const int type = ConfigContainerC::Instance()->GetActiveSetoutType();
            const bool isOwnLine = type == SO_StakeIndividualStringline || type == SO_CheckIndividualStringline;
            return SEF_AllLines | SEF_SurfaceOnly | (isOwnLine ? unsigned{SEF_NoCentreline} : 0U);
        }
        case SEK_Slope:
        case SEK_CrossSlope:
        case SEK_Crown:
            return SEF_SurfaceOnly | SEF_Neighbours;
        case SEK_Centreline:
            break;
    }
    return SEF_AllLines;
}

bool SelectElementListC::GetItem(unsigned index, GMP::RefCountPtrC<ListItemC>& item) const
{
    item = index < m_items.size() ? m_items[index] : GMP::RefCountPtrC<ListItemC>();
    return !item.IsNull();
}

bool SelectElementListC::FindItem(const ElementIdentityC& id, unsigned& index) const
{
    const auto found = std::ranges::find_if(m_items, [&](const auto& item) { return *item == id; });
    // ~0U is past the end of the list, so GetItem refuses it if a caller overlooks the result.
    index = found == m_items.end() ? ~0U : static_cast<unsigned>(found - m_items.begin());
    return found != m_items.end();
}

SelectElementModelC::SelectElementModelC(std::initializer_list<SelectElementKindT> kinds, bool local) : m_bLocal(local)
{
    for (const SelectElementKindT kind : kinds) {
        m_lists.emplace_back(new SelectElementListC(kind));
    }
}

RCL::ChainageC SelectElementModelC::GetPlotChainage() const
{
    const ObjectWizardModelC* const wizard = GetWizard();
    if (m_bLocal) {
        return m_plotChainage;
    }
    return wizard == nullptr ? RCL::ChainageC() : wizard->GetPlotChainage();
}

void SelectElementModelC::SetPlotChainage(const RCL::ChainageC& chainage)
{
    if (m_bLocal) {
        m_plotChainage = chainage;
    } else if (ObjectWizardModelC* const wizard = GetWizard()) {
        wizard->SetPlotChainage(chainage);
    }
}

ElementIdentityC SelectElementModelC::GetSelectedLineId(LineRoleT role) const
{
    if (m_bLocal) {
        return m_selectedLines.at(role);
    }
    const ObjectWizardModelC* const wizard = GetWizard();
    return VERIFY(wizard != nullptr) ? wizard->GetSelectedLineId(role) : ElementIdentityC();
}

bool SelectElementModelC::SetSelectedLine(const ElementIdentityC& id, LineRoleT role)
{
    if (m_bLocal) {
        m_selectedLines.at(role) = id;
        return true;
    }
    ObjectWizardModelC* const wizard = GetWizard();
    return VERIFY(wizard != nullptr) && wizard->SetSelectedLine(id, role);
}

ElementIdentityC SelectElementModelC::GetSelectedLineIdOfKind(SelectElementKindT kind) const
{
    // The centreline has no entry in GetPicks, and front() on an empty span is undefined, so its
    // role is named here.
    return GetSelectedLineId(kind == SEK_Centreline ? LINE_Centre : GetPicks(kind).front().m_eRole);
}

GMP::RefCountPtrC<SelectElementListC> SelectElementModelC::FindElementList(SelectElementKindT kind) const
{
    const auto list = std::ranges::find_if(m_lists, [kind](const auto& known) { return known->GetKind() == kind; });
    return list == m_lists.end() ? GMP::RefCountPtrC<SelectElementListC>() : *list;
}

GMP::RefCountPtrC<SelectElementListC> SelectElementModelC::GetElementList(unsigned short index) const
{
    return index < m_lists.size() ? m_lists[index] : GMP::RefCountPtrC<SelectElementListC>();
}

void SelectElementModelC::UpdateElementLists(bool intersectLayer, bool selectDefaults)
{
    ObjectWizardModelC* const wizard = GetWizard();
    if (!VERIFY(wizard != nullptr)) {
        return;
    }
    // The cut comes first because the lists are filled from the resulting section. A default is
    // sought only after its own list is filled.
    wizard->IntersectLayer(intersectLayer);
    for (const auto& list : m_lists) {
        FillElementList(list->GetKind());
        if (selectDefaults) {
            SelectDefaultElement(list->GetKind());
        }
    }
}

void SelectElementModelC::FillElementList(SelectElementKindT kind)
{
    const auto list = FindElementList(kind);
    const ObjectWizardModelC* const wizard = GetWizard();
    if (!VERIFY(!list.IsNull()) || !VERIFY(wizard != nullptr)) {
        return;
    }
    list->Clear();
    if ((list->GetFilter() & SelectElementListC::SEF_AllLines) != 0) {
        AddAllLines(*wizard, *list);
    } else {
        AddCutLines(*wizard, *list);
    }
}

// Lists nodes of the current cross section in node order. The item id is the node index, so
// skipped nodes leave gaps: with node 1 dropped, the ids run 0, 2, 3. Without a layer or a section
// nothing is added.
void SelectElementModelC::AddCutLines(const ObjectWizardModelC& wizard, SelectElementListC& list) const
{
    const auto layer = wizard.GetSelectedLayer();
    const auto section = wizard.GetCrossSection();
    if (layer.IsNull() || section.IsNull()) {
        return;
    }
    const unsigned filter = list.GetFilter();
    const bool isAllLines = (filter & SelectElementListC::SEF_AllLines) != 0;
    const bool isCentrelineAdmitted = isAllLines && (filter & SelectElementListC::SEF_NoCentreline) == 0;
    // Slopes and crowns need a node with a height, except in the setout types where the plan
    // position is enough. Lists with SEF_AllLines accept a node without one.
    const bool isHeightNeeded = !isAllLines && !IsPlanEnough(ConfigContainerC::Instance()->GetActiveSetoutType());
    const RCL::DoubleC corridor = GetHzWorkingCorridor();

    GMP::RefCountPtrC<RCL::SectionNodeC> cut;
    for (unsigned i = 0; section->GetNode(i, cut); ++i) {
        const auto node = cut.Cast<CrossSectionNodeC>();
        if (node.IsNull() || HasStringlineCutFailed(cut, isHeightNeeded) || node->GetOffset().Abs() > corridor) {
            continue;
        }
        const bool isCentreline = isCentrelineAdmitted && node->GetStringlineId() == layer->GetCentrelineId();
        // Nodes outside the layer surface are dropped, with two exceptions: the centreline, where
        // the filter admits it, and lines from the data job.
        if (!node->IsInLayerSurface() && !isCentreline && node->GetSourceData() != SD_DataJob) {
            continue;
        }
        const auto item = MakeItem(i, node->GetIdentity(), node->GetName());
        item->SetOffset(node->GetOffset());
        // A node that was accepted for its plan position alone may lack a height; the item then
        // gets an empty value.
        item->SetHeight(HasStringlineCutFailed(cut, true) ? RCL::DoubleC() : node->GetHeight());
        list.AddItem(item);
    }
}

void SelectElementModelC::AddAllLines(const ObjectWizardModelC& wizard, SelectElementListC& list) const
{
    const auto layer = wizard.GetSelectedLayer().Cast<RoadLayerC>();
    if (layer.IsNull()) {
        return;
    }
    const unsigned filter = list.GetFilter();
    const bool isSurfaceOnly = (filter & SelectElementListC::SEF_SurfaceOnly) != 0;
    const auto section = wizard.GetCrossSection();
    unsigned next = 0;
    // The cut is preferred, as it holds just the lines that exist at the plot chainage. It needs a
    // section and a valid chainage; the second line is listed from the layer in any case.
    if (isSurfaceOnly && list.GetKind() != SEK_SecondLine && !section.IsNull() && GetPlotChainage().IsValid()) {
        AddCutLines(wizard, list);
        // Ids of the additional lines continue after the node count, not after the number of
        // listed items, so they cannot meet the id of a node. With 12 nodes the first two
        // additional lines have 12 and 13, even if only 7 nodes were listed.
        next = section->GetNodeCount();
    } else {
        const bool isCentrelineAdmitted = (filter & SelectElementListC::SEF_NoCentreline) == 0;
        next = layer->GetStringlineCount();
        for (unsigned i = 0; i < next; ++i) {
            const auto line = layer->GetStringline(i);
            const bool isCentreline = isCentrelineAdmitted && line->GetUniqueId() == layer->GetCentrelineId();
            if (!isSurfaceOnly || line->IsIncluded() || isCentreline) {
                list.AddItem(MakeItem(i, {line->GetUniqueId(), SD_RoadJob, nullptr}, line->GetName()));
            }
        }
    }
    for (unsigned i = 0; i < layer->GetStringlineAdditionalsCount(); ++i) {
        const auto line = layer->GetStringlineAdditionalByIndex(i);
        const ElementIdentityC id(line->GetUniqueId(), line->GetSourceData(), line->GetSourceDatabase());
        // The cross section may have it already.
        if (unsigned known = 0; !list.FindItem(id, known)) {
            list.AddItem(MakeItem(next + i, id, line->GetName()));
        }
    }
}

// Tries the line already selected, then the centreline, then the line with the smallest absolute
// offset; the first hit at an allowed position wins. If none fits, position 0 goes to Pick, which
// takes it or clears the selection.
bool SelectElementModelC::SelectDefaultElement(SelectElementKindT kind)
{
    const auto list = FindElementList(kind);
    const ObjectWizardModelC* const wizard = GetWizard();
    if (!VERIFY(!list.IsNull()) || wizard == nullptr) {
        return false;
    }
    const auto layer = wizard->GetSelectedLayer();
    if (layer.IsNull()) {
        return false;
    }
    // Slopes need a neighbour to the right, crowns one to the left, too.
    const bool needsNeighbour = (list->GetFilter() & SelectElementListC::SEF_Neighbours) != 0;
    const unsigned begin = kind == SEK_Crown ? 1 : 0;
    // The end is exclusive. Five entries allow positions 0 to 3 for a slope and 1 to 3 for a
    // crown. An empty list skips the subtraction, since 0 - 1 would wrap around in unsigned
    // arithmetic.
    const unsigned end = list->GetItemCount() - (needsNeighbour && list->GetItemCount() > 0 ? 1 : 0);
    const auto find = [&](const ElementIdentityC& id) -> std::optional<unsigned> {
        unsigned index = 0;
        // A line that is listed but sits at an end without the neighbour it needs counts as not
        // found.
        return list->FindItem(id, index) && index >= begin && index < end ? std::optional(index) : std::nullopt;
    };
    auto position = find(GetSelectedLineIdOfKind(kind));
    if (!position) {
        position = find({layer->GetCentrelineId(), SD_RoadJob, nullptr});
    }
    if (!position) {
        RCL::DoubleC smallest;
        GMP::RefCountPtrC<ListItemC> item;
        for (unsigned i = begin; kind != SEK_Centreline && i < end && list->GetItem(i, item); ++i) {
            const RCL::DoubleC offset = item->GetOffset().Abs();
            // There is no smallest offset at first, and the negated test lets the first valid one
            // in. On a tie the earlier line stays: -3.0, 0.5 and -0.5 end at the second entry.
            // Entries without an offset are passed over.
            if (offset.IsValid() && !(offset >= smallest)) {
                smallest = offset;
                position = i;
            }
        }
    }
    // Position 0 of a crown has no left neighbour, so a crown list with two entries ends in Pick
    // clearing all three roles.
    return Pick(kind, *list, position.value_or(0));
}

// The entries for all roles are gathered before the first one is stored, so that a missing
// neighbour doesn't leave half of a pair selected.
bool SelectElementModelC::Pick(SelectElementKindT kind, const SelectElementListC& list, unsigned position)
{
    GMP::RefCountPtrC<ListItemC> item;
    if (kind == SEK_Centreline) {
        return list.GetItem(position, item);  // belongs to the layer
    }
    const std::span<const PickT> picks = GetPicks(kind);
    std::vector<GMP::RefCountPtrC<ListItemC>> items;
    for (const PickT& pick : picks) {
        // A step of -1 becomes the largest unsigned value and the sum wraps around: position 3
        // gives 2, while position 0 gives an index far past the end, which GetItem refuses.
        if (list.GetItem(position + static_cast<unsigned>(pick.m_iStep), item)) {
            items.push_back(item);
        }
    }
    if (items.size() < picks.size()) {
        // The earlier picks are cleared as well; otherwise they would stay selected although the
        // list no longer offers them as a set.
        for (const PickT& pick : picks) {
            SetSelectedLine(ElementIdentityC(), pick.m_eRole);
        }
        return false;
    }
    if (kind == SEK_Slope) {
        PickSlope(*items[0], *items[1]);
        return true;
    }
    for (std::size_t i = 0; i < picks.size(); ++i) {
        SetSelectedLine(items[i]->GetIdentity(), picks[i].m_eRole);
    }
    return true;
}

void SelectElementModelC::PickSlope(const ListItemC& first, const ListItemC& second)
{
    // Picking the same pair again leaves the hinge side alone, so a side that was set in the
    // meantime survives a refill of the lists.
    if (first.GetUniqueId() == GetSelectedLineId(LINE_LftSlope).GetUniqueId() &&
        second.GetUniqueId() == GetSelectedLineId(LINE_RgtSlope).GetUniqueId()) {
        return;
    }
    SetSelectedLine(first.GetIdentity(), LINE_LftSlope);
    SetSelectedLine(second.GetIdentity(), LINE_RgtSlope);
    ObjectWizardModelC* const wizard = GetWizard();
    // The hinge side is kept by the wizard alone; a local pick ends with the two lines.
    if (m_bLocal || wizard == nullptr) {
        return;
    }
    // The hinge is the line nearer to the centreline.
    const RCL::DoubleC difference = second.GetOffset().Abs() - first.GetOffset().Abs();
    // Offsets 3.0 and 7.5 differ by 4.5, so the left line is the hinge; -7.5 and -3.0 give -4.5,
    // so the right one is. At equal distances the sign of the first offset decides: -5.0 and 5.0
    // give the right line. Two offsets of 0.0 leave the hinge as it was.
    if (difference > 0.0 || (difference == 0.0 && first.GetOffset() > 0.0)) {
        wizard->SetRefHingeLine(RHL_Left);
    } else if (difference < 0.0 || (difference == 0.0 && first.GetOffset() < 0.0)) {
        wizard->SetRefHingeLine(RHL_Right);
    }
}

}  // namespace WP
