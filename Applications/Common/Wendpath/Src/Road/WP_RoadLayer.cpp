/*
 * Manages the stringlines of a road layer, both its own from the road job and additional ones from
 * other sources, and cuts them into a cross section. CutLayer first strips what earlier cuts
 * added, then renews the design nodes, sorts them, joins them by edges and adds the nodes of the
 * additional lines last. When time is short it renews just a share of the nodes, governed by the
 * performance factor of the road model.
 */
#include "WP_RoadLayer.h"

#include "API_Assert.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSection.h"
#include "WP_CrossSectionNode.h"
#include "WP_ModelManager.h"
#include "WP_RoadLoader.h"
#include "WP_RoadModel.h"

#include <algorithm>
#include <limits>

namespace WP {
namespace {

RoadStringlineC* AsRoadLine(const GMP::RefCountPtrC<RCL::StringlineC>& line)
{
    return dynamic_cast<RoadStringlineC*>(line.Get());
}

// Compares id, source and database together, as lines from different sources may have the same id.
bool IsLine(const RoadStringlineC& line, const ElementIdentityC& id)
{
    return ElementIdentityC(line.GetUniqueId(), line.GetSourceData(), line.GetSourceDatabase()) == id;
}

/// What earlier cuts and screens have added to the design of the layer itself.
void RemoveAdditions(CrossSectionC& section)
{
    section.RemoveAdditionalNodes();
    section.RemoveAdditionalEdges();
    section.RemoveEdges();
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    // Runs backwards, so that removing a node does not shift those still to be looked at.
    for (unsigned i = section.GetNodeCount(); i-- > 0;) {
        const auto* road = section.GetNode(i, node) ? dynamic_cast<const CrossSectionNodeC*>(node.Get()) : nullptr;
        if (road != nullptr && road->GetSourceData() != SD_RoadJob) {
            section.RemoveNode(i);
        }
    }
}

}  // namespace

// A line the layer does not know leaves the earlier choice in place, which is expected only while
// the layer has no centreline of its own.
void RoadLayerC::SetChainageStringlineId(const ElementIdentityC& id)
{
    if (id.GetUniqueId() != 0 && GetStringlineByIdentity(id)) {
        m_chainageLine = id;
    } else {
        VERIFY(0 == GetCentrelineId());
    }
}

GMP::RefCountPtrC<RCL::StringlineC> RoadLayerC::GetChainageStringline() const
{
    return GetStringlineByIdentity(m_chainageLine);
}

// The layer's own centreline comes first. Only if it is missing and there are additional lines
// does the chainage line take its place.
GMP::RefCountPtrC<RCL::StringlineC> RoadLayerC::GetCentreline() const
{
    const auto own = LayerC::GetCentreline();
    return own.IsNull() && !m_additionals.empty() ? GetChainageStringline() : own;
}

GMP::RefCountPtrC<RCL::StringlineC> RoadLayerC::GetStringlineByIdentity(const ElementIdentityC& id) const
{
    // Lines of the road job belong to the base layer and need just their id; the rest are looked
    // for among the additional ones.
    if (id.GetSourceData() == SD_RoadJob) {
        return GetStringlineById(id.GetUniqueId());
    }
    const auto found = std::ranges::find_if(m_additionals, [&id](const auto& line) { return IsLine(*line, id); });
    return found != m_additionals.end() ? *found : nullptr;
}

// Refuses null and a line already held, so an identity occurs once at most and removing it takes
// out the whole of it.
bool RoadLayerC::AddStringlineAdditional(const GMP::RefCountPtrC<RoadStringlineC>& line)
{
    if (line.IsNull() || std::ranges::any_of(m_additionals, [&line](const auto& own) {
            return IsLine(*own, {line->GetUniqueId(), line->GetSourceData(), line->GetSourceDatabase()});
        })) {
        return false;
    }
    m_additionals.push_back(line);
    return true;
}

bool RoadLayerC::RemoveStringlineAdditional(const ElementIdentityC& id)
{
    const auto found = std::ranges::find_if(m_additionals, [&id](const auto& line) { return IsLine(*line, id); });
    // Lines of the road job are the layer's own and cannot be removed this way. The checks come
    // before the erase, which must not be given the end.
    if (id.GetUniqueId() == 0 || id.GetSourceData() == SD_RoadJob || found == m_additionals.end()) {
        return false;
    }
    m_additionals.erase(found);
    return true;
}

GMP::RefCountPtrC<RoadStringlineC> RoadLayerC::GetStringlineAdditionalByIndex(unsigned index) const
{
    return index < m_additionals.size() ? m_additionals[index] : nullptr;
}

bool RoadLayerC::LoadStringlineFromJob(const ElementIdentityC& id)
{
    ConfigI* config = ConfigContainerC::Instance()->GetActiveConfig();
    const RoadLoaderC* loader = config == nullptr ? nullptr : config->GetRoadLoader();
    // A null line from the loader is turned down by AddStringlineAdditional, so the result covers
    // loading and adding.
    return VERIFY(loader != nullptr) && AddStringlineAdditional(loader->LoadStringlineFromJob(id));
}

void RoadLayerC::InvalidatePolyline3DInfo()
{
    for (unsigned i = 0; i < GetStringlineCount(); ++i) {
        if (RoadStringlineC* line = AsRoadLine(GetStringline(i)); line != nullptr) {
            line->InvalidatePolyline3DInfo();
        }
    }
    for (const auto& line : m_additionals) {
        line->InvalidatePolyline3DInfo();
    }
}

void RoadLayerC::CutLayer(const GMP::LineC& cuttingLine, const RCL::ChainageC&, CrossSectionC& section)
{
    constexpr unsigned alwaysCut = 20;

    const auto* road = dynamic_cast<const RoadModelC*>(ModelManagerC::Instance()->GetModel(MODEL_Road));
    if (cuttingLine.IsEmpty() || road == nullptr) {
        section.SetEmpty();
        return;
    }
    // Has to come before HoldsSection: nodes of additional lines would upset the count and force a
    // rebuild on each cut.
    RemoveAdditions(section);
    if (!HoldsSection(section)) {
        BuildSection(cuttingLine, section);
    } else if (GetStringlineCount() > alwaysCut && road->IsPerformanceFactorActive() &&
               road->GetPerformanceFactor() < 1.0) {
        // With 60 lines and a factor of 0.5, 30 are cut in this call; with 30 lines the share of
        // 15 is raised to 20.
        const double share = road->GetPerformanceFactor() * GetStringlineCount();
        RecutInTurn(cuttingLine, std::max(static_cast<unsigned>(share), alwaysCut), section);
    } else {
        for (unsigned i = 0; i < section.GetNodeCount(); ++i) {
            RecutNode(i, cuttingLine, section);
        }
    }
    // The order matters: edges join sorted nodes, and the search for missing lines looks at the
    // outermost edges.
    SortNodes(section);
    section.CreateEdges();
    FindMissingLines(section);
    // Added after the edges are made, so that these run between design nodes alone. The next cut
    // takes the nodes out again.
    for (const auto& line : m_additionals) {
        GMP::RefCountPtrC<RCL::SectionNodeC> node;
        line->CutStringline(cuttingLine, node, true, GetCentreline().Get());
        VERIFY(section.AddNode(node));
    }
}

/// The nearest line of each side of the centreline that has no edge here.
void RoadLayerC::FindMissingLines(CrossSectionC& section) const
{
    const auto centreline = GetCentreline();
    for (const bool right : {false, true}) {
        GMP::RefCountPtrC<RCL::StringlineC> missing;
        double nearest = std::numeric_limits<double>::infinity();
        // Edges run from left to right, so the last one tells whether the section goes beyond the
        // centreline on the right, and the first one does so for the left.
        const auto reaches = [&section, right] {
            GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
            const unsigned count = section.GetEdgeCount();
            if (count == 0 || !section.GetEdge(right ? count - 1 : 0, edge)) {
                return true;  // where nothing is nothing goes on
            }
            constexpr double onCentreline = 1e-5;
            return right ? edge->GetSecondNode()->GetOffset() > onCentreline
                         : edge->GetFirstNode()->GetOffset() < -onCentreline;
        };
        for (unsigned i = 0; !centreline.IsNull() && !reaches() && i < GetStringlineCount(); ++i) {
            const auto line = GetStringline(i);
            // The factor makes the wanted side positive. Looking left, sides of -3, -7 and 4
            // become 3, 7 and -4, and the line at 3 is the nearest. Excluded lines get 0, which
            // the next test rejects.
            const double side = line->IsIncluded() ? line->GetSideOf(*centreline) * (right ? 1.0 : -1.0) : 0.0;
            if (side > 0.0 && side < nearest) {
                nearest = side;
                missing = line;
            }
        }
        // Set even when null, which clears the line found by an earlier cut.
        section.SetMissingLine(right, missing);
    }
}

/// A section of another layer may have as many nodes.
bool RoadLayerC::HoldsSection(const CrossSectionC& section) const
{
    // One node for each line is the rule in a section of this layer; the ids then show whether
    // they are its own lines.
    if (section.GetNodeCount() != GetStringlineCount()) {
        return false;
    }
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    for (unsigned i = 0; section.GetNode(i, node); ++i) {
        if (GetStringlineById(node->GetStringlineId()).IsNull()) {
            return false;
        }
    }
    return true;
}

// Null if the id does not belong to a road stringline of this layer. The node is told whether its
// line is included, because CrossSectionC::AddEdges passes over nodes outside the layer surface.
GMP::RefCountPtrC<RCL::SectionNodeC> RoadLayerC::CutOwnLine(unsigned id, const GMP::LineC& cuttingLine) const
{
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    if (RoadStringlineC* line = AsRoadLine(GetStringlineById(id)); line != nullptr) {
        line->CutStringline(cuttingLine, node, true, GetCentreline().Get());
        node->SetInLayerSurface(line->IsIncluded());
    }
    return node;
}

void RoadLayerC::BuildSection(const GMP::LineC& cuttingLine, CrossSectionC& section) const
{
    section.SetEmpty();
    for (unsigned i = 0; i < GetStringlineCount(); ++i) {
        section.AddNode(CutOwnLine(GetStringline(i)->GetUniqueId(), cuttingLine));
    }
}

// Finds the line by the node's id, not by the index, since sorting has taken the nodes out of the
// order of the lines. The new node goes to the old place until SortNodes runs again.
void RoadLayerC::RecutNode(unsigned index, const GMP::LineC& cuttingLine, CrossSectionC& section) const
{
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    if (section.GetNode(index, node)) {
        VERIFY(section.ReplaceNode(index, CutOwnLine(node->GetStringlineId(), cuttingLine)));
    }
}

/// From left to right. Lines above each other, as at a kerb, keep their order in the layer: rounding must not turn the
/// face around.
void RoadLayerC::SortNodes(CrossSectionC& section) const
{
    constexpr double samePlace = 1e-5;

    if (!section.IsSortedByOffset()) {
        section.SortByOffset();
    }
    // Walks through the layer until it meets one of the two lines. At least one must belong to the
    // layer or the walk would not end in time, so nodes of additional lines may not be in the
    // section yet.
    const auto comesFirst = [this](unsigned id, unsigned other) {
        unsigned i = 0;
        while (GetStringline(i)->GetUniqueId() != id && GetStringline(i)->GetUniqueId() != other) {
            ++i;
        }
        return GetStringline(i)->GetUniqueId() == id;
    };
    GMP::RefCountPtrC<RCL::SectionNodeC> left, right;
    for (unsigned i = 1; i < section.GetNodeCount(); ++i) {
        // Moves a node to the left while its neighbour is at the same place but later in the
        // layer. If the layer has a kerb's foot before its top, and they are cut at 3.500000 and
        // 3.499999, sorting by offset puts the top first and this swaps them back.
        for (unsigned j = i; j > 0 && section.GetNode(j - 1, left) && section.GetNode(j, right) &&
                             right->GetOffset() - left->GetOffset() < samePlace &&
                             comesFirst(right->GetStringlineId(), left->GetStringlineId());
             --j) {
            section.ReplaceNode(j - 1, right);
            section.ReplaceNode(j, left);
        }
    }
}

}  // namespace WP
