#pragma once

#include "RCL_Layer.h"
#include "WP_ElementIdentity.h"
#include "WP_RoadStringline.h"

#include <vector>

namespace WP {

class CrossSectionC;

/// A line that lies less far beside the centreline runs along the middle of the road: in bends the two differ a little,
/// and more when one was drawn in chords.
inline constexpr double MIDDLE_OF_ROAD = 0.2;

/// A layer of a road with the line that its chainages count on, and lines of other jobs that the user adds. Copies
/// share the lines.
class RoadLayerC : public RCL::LayerC {
public:
    /// Answers of SetoutMethodI::CalculateDefinedPoint that all setouts have.
    enum StepResultT { SR_Done = 0, SR_NoNode = 6, SR_Failed = 11 };

    const ElementIdentityC& GetChainageStringlineId() const { return m_chainageLine; }
    /// Stays as it was when the layer doesn't hold the line.
    void SetChainageStringlineId(const ElementIdentityC& id);
    GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline() const;
    /// A layer of added lines alone has its chainage line in this place.
    GMP::RefCountPtrC<RCL::StringlineC> GetCentreline() const override;
    /// Null when there is none.
    GMP::RefCountPtrC<RCL::StringlineC> GetStringlineByIdentity(const ElementIdentityC& id) const;

    // Lines of other jobs. False for null, one that is there already, or one that is not there.
    bool AddStringlineAdditional(const GMP::RefCountPtrC<RoadStringlineC>& line);
    bool RemoveStringlineAdditional(const ElementIdentityC& id);
    void ClearStringlineAdditionals() { m_additionals.clear(); }
    unsigned GetStringlineAdditionalsCount() const { return static_cast<unsigned>(m_additionals.size()); }
    GMP::RefCountPtrC<RoadStringlineC> GetStringlineAdditionalByIndex(unsigned index) const;
    bool LoadStringlineFromJob(const ElementIdentityC& id);

    void InvalidatePolyline3DInfo();
    /// The section along a line that starts on the centreline and points to the right: a node for each line, edges
    /// where the layer has a surface. A section of an earlier cut is cut again in place. On a slow instrument large
    /// layers are renewed in turn, what the user works on always.
    virtual void CutLayer(const GMP::LineC& cuttingLine, const RCL::ChainageC& chainage, CrossSectionC& section);

    /// The next chainage of a series, or a tangent point on the way where the user wants to stop. False, and the
    /// chainage as it was, when that leads off the road.
    bool IncrementStation(RCL::ChainageC& chainage, const RCL::ChainageC& series, const RCL::DoubleC& increment) const;

private:
    bool HoldsSection(const CrossSectionC& section) const;
    GMP::RefCountPtrC<RCL::SectionNodeC> CutOwnLine(unsigned id, const GMP::LineC& cuttingLine) const;
    void BuildSection(const GMP::LineC& cuttingLine, CrossSectionC& section) const;
    void RecutNode(unsigned index, const GMP::LineC& cuttingLine, CrossSectionC& section) const;
    void SortNodes(CrossSectionC& section) const;
    void FindMissingLines(CrossSectionC& section) const;
    void RecutInTurn(const GMP::LineC& cuttingLine, unsigned budget, CrossSectionC& section);

    ElementIdentityC m_chainageLine;
    std::vector<unsigned> m_turns;  ///< ids of the layer's own lines, ascending: the order in which they are renewed
    unsigned m_uNextTurn = 0;
    std::vector<GMP::RefCountPtrC<RoadStringlineC>> m_additionals;
};

}  // namespace WP
