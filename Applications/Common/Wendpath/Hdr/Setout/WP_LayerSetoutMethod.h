#pragma once

#include "GMP_Point3D.h"
#include "RCL_Double.h"
#include "WP_ElementIdentity.h"
#include "WP_RoadSetoutMethod.h"

namespace WP {

class CrossSectionC;
class ObjectWizardModelC;
class RoadLayerC;
class RoadStringlineC;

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
    /// @param perpendicular the nearest edge, not the one above or below
    int FindLayerEdgeNodes(const CrossSectionC* section, const RCL::DoubleC& offset, const RCL::DoubleC& height,
                           ElementIdentityC& left, ElementIdentityC& right, bool perpendicular = false) const;

protected:
    /// Where a line meets the section; undefined where it does not.
    struct NodeT {
        RCL::DoubleC m_offset;
        RCL::DoubleC m_height;
        GMP::Point3DC m_point;  ///< in job coordinates
    };
    struct EdgeT {
        NodeT m_left;
        NodeT m_right;
    };

    /// @param centreline lines go on where it does beyond its end; null for none
    static NodeT GetNode(const CrossSectionC& section, const ElementIdentityC& line,
                         RoadStringlineC* centreline = nullptr);
    /// Finds the edge for the measured point and tells the object wizard its lines. Without a usable edge both nodes
    /// are undefined.
    EdgeT FindMeasuredEdge(ObjectWizardModelC& wizard, const CrossSectionC& section, bool perpendicular,
                           bool& isUsable);

    ElementIdentityC m_oIdLft;  ///< of the edge found for the last measured point
    ElementIdentityC m_oIdRgt;
    int m_nEdgeStatus = ES_OnEdge;

private:
    bool IsDefinedOffsetApplied() const;
    void AnnounceDefinedPoint() const;
    int DropDefinedPoint(const RoadLayerC& layer) const;
    int PlaceDefinedPoint(RoadLayerC& layer, const ConfigContainerC& configs);
    int CalculateDefinedHeight(RoadLayerC& layer, const GMP::LineC& cuttingLine, const ConfigContainerC& configs) const;

    RCL::DoubleC WriteLayerResults(const EdgeT& edge) const;
    void FollowMeasuredOffset(const RoadLayerC& layer, bool isUsable, const RCL::DoubleC& edgeHeight,
                              const ConfigContainerC& configs) const;
    RCL::DoubleC GetHeightToStake(const CrossSectionC& section, const RCL::DoubleC& edgeHeight,
                                  const ConfigContainerC& configs) const;
    void WriteStakeResults(const ConfigContainerC& configs) const;
    void WarnOfExtendedSlope(const ConfigContainerC& configs);

    bool m_bSlopeMessageShown = false;
};

}  // namespace WP
