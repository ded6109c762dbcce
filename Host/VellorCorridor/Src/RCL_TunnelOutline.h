#pragma once

#include "GMP_Polycurve.h"
#include "GMP_Undefined.h"

#include <optional>
#include <vector>

namespace RCL {

/// Outline of a tunnel in its section plane, in plain numbers.
class TunnelOutlineC {
public:
    /// Nothing when it holds other elements than straights and arcs.
    static std::optional<TunnelOutlineC> Create(const GMP::PolycurveC& outline);

    /// The outline between two others, element by element; 0 is the first. Nothing when they don't match.
    static bool Interpolate(const TunnelOutlineC& from, const TunnelOutlineC& to, double share, TunnelOutlineC& result);

    struct PlaceT {
        double x, y;
        double distance;  ///< of the point, negative inside whichever way the outline was drawn
    };
    /// The nearest place on the outline.
    PlaceT Find(double x, double y) const;

private:
    struct ElementT {
        double x0, y0, x1, y1;
        double radius;  ///< 0 on a straight, positive when turning right
        bool isLong;    ///< more than half a turn
        // Of an arc.
        double centreX, centreY, sweep;
    };
    struct TangentsT {
        double sx, sy, ex, ey;
    };

    static bool Complete(ElementT& element);
    static double GetRise(const ElementT& element);
    static void SetRise(ElementT& element, double rise);
    void AddCircle(const ElementT& circle, double centreX, double centreY);
    static TangentsT GetTangents(const ElementT& element);
    static bool HasLength(const ElementT& element);
    const ElementT* FindNeighbour(std::size_t index, bool ahead) const;
    bool FindsDirection();

    std::vector<ElementT> m_elements;
    bool m_bClockwise = true;
    bool m_bClosed = false;
};

}  // namespace RCL
