/*
 * Keeps one sensor's settings as plain values with their defaults, and hands them one by one to a
 * caller's function in the order of the archive.
 */
#pragma once

#include "MAT_Inverse.h"
#include "TLY_Config.h"

namespace DCW {

// The number itself is stored, as a short, so existing values must keep their meaning.
enum TYPE_CoverReferenceT {
    CR_NewestGroundPoint = 1,
    CR_NearestGroundPoint = 2,
    CR_FixedPoint = 3,
    CR_TerrainModel = 4,
};

enum TYPE_PupIdSuffix { PIS_Number = 1, PIS_Letter = 2 };

/// Lengths in metres.
struct ConfigModelDataC {
    bool m_bPromptForPUP = true;
    double m_dPUPLengthLimit = 0.2;
    short m_ePUPIdSuffix = PIS_Number;

    bool m_bCheckWeldAdjacentJointsLength = true;
    double m_dWeldAdjacentJointsLengthLimit = 0.05;
    short m_eWeldAdjacentJointsLengthType = MAT::DK_Slope;
    bool m_bCheckWeldReferenceLineOffset = false;
    double m_dWeldReferenceLineOffsetLimit = 0.2;

    bool m_bComputeDepthOfCover = true;
    short m_eCoverReference = CR_NewestGroundPoint;
    double m_dCoverHzDistanceLimit = 5.0;
    StringC m_strFixedHeightPoint;  ///< its id
    bool m_bCheckWeldDepthOfCover = true;
    double m_dWeldDepthLimit = 1.5;

    /// In the order in which they are stored. Archives of the first version end before the last three.
    template <class VisitT>
    bool Visit(VisitT visit)
    {
        // The chain ends at the first visit that returns false, and the fields after it keep what
        // they had: in a fresh struct the suffix stays PIS_Number and the offset check off with
        // 0.2. The order differs from that of the declarations, where the suffix is third but
        // visited twelfth; a new field belongs at the end.
        return visit(m_bPromptForPUP) && visit(m_dPUPLengthLimit) && visit(m_bCheckWeldAdjacentJointsLength) &&
               visit(m_dWeldAdjacentJointsLengthLimit) && visit(m_eWeldAdjacentJointsLengthType) &&
               visit(m_bComputeDepthOfCover) && visit(m_eCoverReference) && visit(m_dCoverHzDistanceLimit) &&
               visit(m_strFixedHeightPoint) && visit(m_bCheckWeldDepthOfCover) && visit(m_dWeldDepthLimit) &&
               visit(m_ePUPIdSuffix) && visit(m_bCheckWeldReferenceLineOffset) &&
               visit(m_dWeldReferenceLineOffsetLimit);
    }
};

/// The settings of one sensor.
class VELLOR_EXPORT ConfigModelC : public TLY::ConfigModelC {
public:
    ConfigModelDataC m_settings;
};

}  // namespace DCW
