#pragma once

#include "MAT_Inverse.h"
#include "TLY_Config.h"

namespace CPI {
class ArchiveC;
}

namespace DCW {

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
    int m_ePUPIdSuffix = PIS_Number;

    bool m_bCheckWeldAdjacentJointsLength = true;
    double m_dWeldAdjacentJointsLengthLimit = 0.05;
    int m_eWeldAdjacentJointsLengthType = MAT::DK_Slope;
    bool m_bCheckWeldReferenceLineOffset = false;
    double m_dWeldReferenceLineOffsetLimit = 0.2;

    bool m_bComputeDepthOfCover = true;
    int m_eCoverReference = CR_NewestGroundPoint;
    double m_dCoverHzDistanceLimit = 5.0;
    StringC m_strFixedHeightPoint;  ///< its id
    bool m_bCheckWeldDepthOfCover = true;
    double m_dWeldDepthLimit = 1.5;
};

/// What is missing in an older archive stays as it is.
VELLOR_EXPORT void ReadSettings(CPI::ArchiveC& archive, unsigned version, ConfigModelDataC& settings);
VELLOR_EXPORT void WriteSettings(CPI::ArchiveC& archive, const ConfigModelDataC& settings);

/// The settings of one sensor.
class VELLOR_EXPORT ConfigModelC : public TLY::ConfigModelC {
public:
    ConfigModelDataC m_settings;
};

}  // namespace DCW
