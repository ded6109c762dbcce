#pragma once

#include "ODM_DbTechnicalPoint.h"
#include "SDI_CoordinatePoint.h"

#include <optional>
#include <vector>

namespace SDI {
class OPTSetupDataC;
}

namespace OCL {

/// A reflector or the tip of a rod. Angles and distances are those from the station.
struct RodPointC {
    StringC m_strId;
    SDI::CoordinatePointC m_place;
    double m_dHz = 0.0;
    double m_dV = 0.0;
    double m_dSlopeDistance = 0.0;
    double m_dHeightDifference = 0.0;
    ODM::DbTechnicalPointRefC m_stored;  ///< null for what is not in the job

    bool HasCoordinates() const;
};

/// As built, from reflector R1 on.
struct RodLengthsT {
    double m_dTip = 0.0;
    double m_dR2 = 0.0;
    double m_dR3 = 0.0;
};

/// What the reflectors of a rod give. Errors are measured minus nominal distances.
struct TipC {
    RodPointC m_point;
    SDI::CoordinatePointC m_quality{0.0, 0.0, 0.0};
    double m_dError = 0.0;  ///< that of R1 to R2; with three reflectors how far the three errors spread
    double m_dErrorR1R2 = 0.0;
    double m_dErrorR1R3 = 0.0;
    double m_dErrorR2R3 = 0.0;
    double m_dScale = 1.0;
    double m_dAzimuth = 0.0;  ///< R1 to R2, from east towards north

    double GetQuality() const;  ///< in space
};

/// Along the rod lie R1, R3, R2 and the tip. They are measured in the order of their numbers.
struct RodC {
    RodLengthsT m_lengths;
    std::vector<RodPointC> m_points;
    std::optional<TipC> m_tip;
};

/// In [0, 2π), from east towards north.
double ComputeAzimuth(const SDI::CoordinatePointC& from, const SDI::CoordinatePointC& to);

/// No tip without two reflectors that lie apart, in reality and by the lengths. A third one counts when the rod has a
/// length for it.
std::optional<TipC> CalcHiddenPoint(const RodC& rod);

/// Angles and distances to a point whose coordinates are known. Who aims gives the scale between ground and grid.
void CalcPolarValues(RodPointC& point, const SDI::OPTSetupDataC& station, double planScale = 1.0);

/// Where R3 is, once R1 and R2 are measured.
SDI::CoordinatePointC CalcThirdReflector(const RodC& rod);

enum ReflectorPairT { RP_R1R2, RP_R1R3, RP_R2R3 };
struct LengthFaultT {
    ReflectorPairT m_ePair;
    double m_dDifference;
};
/// The first distance between reflectors that is off by more than the tolerance.
std::optional<LengthFaultT> CheckRodLength(const RodC& rod, double tolerance);
/// The tip lies above the reflectors, whose distances would be the same had R1 and R2 been taken for each other.
bool MayBeReversed(const RodC& rod, double tolerance);

}  // namespace OCL
