#pragma once

#include <string>

namespace FWT {

/// What the office is told about a station setup. Radians and metres.
struct ResectionResultsData {
    enum ResultT {
        RI_Unknown = 0,
        RI_Done = 1,
        RI_Canceled = 2,
        RI_TwoSolutions = 3,
        RI_NoMinimumTargetsReached = 4,
        RI_BadData = 5,
        RI_BadTargetDistribution = 6,
        RI_ConversionFailed = 7,
        RI_AccuracyNotAchieved = 8,
        RI_HasBadResiduals = 9,
    };
    enum CheckT : unsigned { RC_Orientation = 1, RC_Position = 2, RC_Height = 4 };  ///< outside its tolerance

    std::string m_strStation;  ///< UTF-8
    int m_iResult = RI_Unknown;
    unsigned m_uChecks = 0;
    double m_dOrientation = 0.0;
    // -1 without a station.
    double m_dEasting = -1.0;
    double m_dNorthing = -1.0;
    double m_dHeight = -1.0;
    double m_dOrientationDeviation = -1.0;
    double m_dEastingDeviation = -1.0;
    double m_dNorthingDeviation = -1.0;
    double m_dHeightDeviation = -1.0;
    double m_dScale = 1.0;  ///< 0 with a station whose scale was not computed
};

/// And about each of its targets.
struct ResectionTargetData {
    enum FlagT : unsigned {
        TF_Outlier = 1,
        TF_NoDirection = 4,
        TF_NoDistance = 8,
        TF_NoEast = 16,
        TF_NoNorth = 32,
        TF_NoHeight = 64,
    };

    std::string m_strName;  ///< UTF-8
    unsigned m_uFlags = 0;
    // Residuals, -1 with the flag of one that there is not.
    double m_dDirection = -1.0;
    double m_dDistance = -1.0;
    double m_dEast = -1.0;
    double m_dNorth = -1.0;
    double m_dHeight = -1.0;
};

}  // namespace FWT
