#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <array>

namespace CVT {

/// Datum or local transformation; which parameters count depends on the kind. Metres and radians.
class VELLOR_EXPORT TransformationC {
public:
    enum KindT {
        TK_None = 0,
        TK_Helmert3D = 1,    ///< `rotation`, `origin`, `shift`, `scale`, `model`
        TK_Helmert2D = 2,    ///< `angle`, `scale`, and the first two of `origin` and `shift`: northing, easting
        TK_Affine2D = 3,     ///< only stored
        TK_HeightPlane = 4,  ///< `a`, `b`, `c`, `x0`, `y0`
        TK_Hybrid = 5,       ///< kinds 2 and 4 together, each with its own parameters
        TK_Collocation = 6,  ///< only stored
    };
    enum ModelT { TM_BursaWolf = 1, TM_Molodensky = 2 };

    bool operator==(const TransformationC&) const = default;

    StringC name;
    int kind = TK_None;
    int heightKind = 0;  ///< kept only
    int model = TM_BursaWolf;

    /// To the local datum or grid: origin + shift + scale · R · (point − origin); Bursa-Wolf has no origin.
    std::array<double, 3> rotation{};  ///< of the position vector, anticlockwise seen from the end of each axis
    std::array<double, 3> origin{};
    std::array<double, 3> shift{};
    double scale = 1.0;  ///< factor
    double angle = 0.0;  ///< clockwise

    /// To the local height: height + a + b · (northing − x0) + c · (easting − y0), with the local plan coordinates.
    double a = 0.0;
    double b = 0.0;
    double c = 0.0;
    double x0 = 0.0;
    double y0 = 0.0;
};

}  // namespace CVT
