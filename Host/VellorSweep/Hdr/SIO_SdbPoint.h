#pragma once

namespace SIO {

/// Point of a scan: job grid, metres, x easting, y northing, z height.
struct SdbPointC {
    double x, y, z;
    unsigned short intensity;
    unsigned char colour[3];
};

/// Writes a scan point into a target of the caller's own type; called in this order for each point.
class SdbPointModifierI {
public:
    virtual ~SdbPointModifierI() = default;
    virtual void SetPosition(double& /*x*/, double& /*y*/, double& /*z*/) {}
    virtual void SetIntensity(unsigned short&) {}
    virtual void SetColour(unsigned char (&)[3]) {}
};

}  // namespace SIO
