#pragma once

#include <string>

namespace FWT {

/// What the office is told about one position that was measured, or could not be.
struct PositionMeasData {
    enum KindT { PK_Monitoring = 1, PK_Resection = 2 };
    static constexpr unsigned short MOVED_TOO_FAR = 1000;

    int m_iKind = PK_Monitoring;
    std::string m_strName;  ///< UTF-8
    double m_dEasting = 0.0;
    double m_dNorthing = 0.0;
    double m_dHeight = 0.0;
    double m_dHz = 0.0;
    double m_dV = 0.0;
    double m_dSlopeDistance = 0.0;
    double m_dTime = 0.0;        ///< date-time
    unsigned short m_uCode = 0;  ///< 0 measured, MOVED_TOO_FAR, else the measuring error + 1
    std::string m_strSerialNumber;
};

}  // namespace FWT
