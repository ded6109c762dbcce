#pragma once

#include <string>

namespace FWT {

/// What the office is told about a station setup. Radians and metres.
struct ResectionResultData {
    enum ResultT { RR_None = 0, RR_Done = 1, RR_Stopped = 2, RR_OutOfTolerance = 8, RR_BadResiduals = 9 };
    enum CheckT : unsigned { RC_Orientation = 1, RC_Position = 2, RC_Height = 4 };  ///< outside its tolerance

    std::string m_strStation;  ///< UTF-8
    int m_iResult = RR_None;
    unsigned m_uChecks = 0;
    double m_dOrientation = 0.0;
    double m_dEasting = 0.0;
    double m_dNorthing = 0.0;
    double m_dHeight = 0.0;
    double m_dOrientationDeviation = 0.0;
    double m_dEastingDeviation = 0.0;
    double m_dNorthingDeviation = 0.0;
    double m_dHeightDeviation = 0.0;
    double m_dScale = 0.0;  ///< 0 when none was computed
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
    // Residuals.
    double m_dDirection = 0.0;
    double m_dDistance = 0.0;
    double m_dEast = 0.0;
    double m_dNorth = 0.0;
    double m_dHeight = 0.0;
};

}  // namespace FWT
