#pragma once

#include "WP_ElementIdentity.h"
#include "WP_RoadSetoutMethod.h"

namespace WP {

class CrossSectionC;
class LayerEdgeGeometryC;
class RoadLayerC;

/// Stakes points on a design layer, or checks how far they lie from it.
class LayerSetoutMethodC : public RoadSetoutMethodI {
public:
    /// Where a point lies in the cross section.
    enum EdgeStatusT {
        ES_OnEdge = 0,
        ES_NoEdge = 2,
        ES_LeftOfEdge = 4,
        ES_RightOfEdge = 5,
        ES_Failed = 11,
    };
    /// Answers of CalculateDefinedPoint.
    enum DefinedPointT {
        DP_Done = 0,
        DP_NoCentreline = 2,  ///< the centreline gives no position there
        DP_NoChainage = 3,
        DP_NoNode = 6,  ///< a line of the layer does not reach there; MVI_ErrNamLft or MVI_ErrNamRht names it
        DP_Failed = 11,
    };

    LayerSetoutMethodC();

    void Init() override;
    int CalculateDefinedPoint(bool dropCaches) override;
    void HandleCutLayerResult() override;
    void CalculateSpecificResults() override;
    void ModifyPlot() override;

    /// The edge for this place and the lines at its ends; for ES_NoEdge and ES_Failed both are empty.
    int FindLayerEdgeNodes(const CrossSectionC* section, const RCL::DoubleC& offset, const RCL::DoubleC& height,
                           ElementIdentityC& left, ElementIdentityC& right) const;

protected:
    struct NodeT {
        RCL::DoubleC m_offset;
        RCL::DoubleC m_height;
    };
    /// Where the line meets the section; undefined when it does not, or only on an extension.
    static NodeT GetNode(const CrossSectionC& section, const ElementIdentityC& line);
    /// Tells the object wizard which lines the point lies between; empty identities for none.
    static void SelectEdgeLines(const ElementIdentityC& left, const ElementIdentityC& right);

    ElementIdentityC m_oIdLft;
    ElementIdentityC m_oIdRgt;
    int m_nEdgeStatus = ES_OnEdge;

private:
    struct EdgeT {
        NodeT m_left;
        NodeT m_right;
    };

    int DropDefinedPoint(const RoadLayerC& layer);
    int PlaceDefinedPoint(RoadLayerC& layer);
    int CalculateDefinedHeight(RoadLayerC& layer, const GMP::LineC& cuttingLine);
    void AnnounceDefinedPoint();
    bool IsDefinedOffsetApplied() const;

    void WriteEdgeResults(const EdgeT& edge);
    RCL::DoubleC WriteLayerResults(const EdgeT& edge);
    void FollowMeasuredOffset(const RoadLayerC& layer, bool isUsable, const RCL::DoubleC& edgeHeight);
    RCL::DoubleC GetHeightToStake(const CrossSectionC& section, const RCL::DoubleC& edgeHeight) const;
    void WriteStakeResults(const CrossSectionC& section, const RCL::DoubleC& edgeHeight);
};

}  // namespace WP
