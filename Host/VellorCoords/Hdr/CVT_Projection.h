#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace CVT {

/// Map projection; which parameters count depends on the kind. Metres and radians.
class VELLOR_EXPORT ProjectionC {
public:
    enum KindT {
        PK_TransverseMercator = 1,
        PK_Utm = 2,
        PK_Lambert = 3,  ///< one parallel, with scale
        PK_Customized = 4,
        PK_ObliqueMercator = 5,
        PK_CassiniSoldner = 6,
        PK_Mercator = 7,
        PK_LambertTwoParallels = 8,
        PK_PolarStereographic = 9,
        PK_RectifiedSkewOrthomorphic = 10,
        PK_DoubleStereographic = 11,
        PK_None = 12,
    };

    bool operator==(const ProjectionC&) const = default;

    StringC name;
    int kind = PK_None;
    double falseE = 0.0;
    double falseN = 0.0;
    double lambda0 = 0.0;
    double phi0 = 0.0;
    double phi1 = 0.0;
    double phi2 = 0.0;
    double angle = 0.0;
    double zoneWidth = 0.0;
    double scale0 = 1.0;
    int angleChoice = 0;  ///< 0 gamma (of the rectified grid), 1 alpha (azimuth of the central line)
    bool rectify = false;
    int hemisphere = 0;  ///< 0 north, 1 south
    int zoneNumber = 0;
    int customKind = 0;  ///< national projection of kind 4
};

}  // namespace CVT
