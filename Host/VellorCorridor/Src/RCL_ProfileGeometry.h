#pragma once

#include "GMP_Polycurve.h"
#include "RCL_ExtStatus.h"

#include <vector>

namespace RCL {

/// Height of a line at a place; undefined numbers without one.
struct HeightSpotT {
    double height = GMP::UNDEFINED;
    double grade = GMP::UNDEFINED;   ///< tangent, negative when falling
    double radius = GMP::UNDEFINED;  ///< positive in a sag
    double bend = 0.0;               ///< how fast the grade grows
    ExtStatusT status = EXT_Invalid;
    int type = ET_None;
    int element = -1;  ///< of the profile; -1 before it, their number beyond; in a gap the one behind it
};

/// The profile of a line in plain numbers: height by distance along the line.
class ProfileGeometryC {
public:
    struct ElementT {
        double start, end;
        double startHeight, endHeight;
        double startGrade;
        double bend;              ///< of a parabola
        double centreX, centreY;  ///< of an arc
        double radius;            ///< positive in a sag
        int type;
        int part;
    };

    ProfileGeometryC() = default;
    /// Takes what runs forward; an element that lies over the one before it is left out, and leaves a gap.
    explicit ProfileGeometryC(const GMP::PolycurveC& profile);

    bool IsEmpty() const { return m_elements.empty(); }
    const std::vector<ElementT>& GetElements() const { return m_elements; }

    /// Where two elements meet the one that starts there. This near to its ends the profile still holds.
    HeightSpotT GetHeight(double distance, double tolerance = END_TOLERANCE) const;
    /// On this element, or on the extension before (-1) or behind all.
    HeightSpotT GetHeightOn(int element, double distance) const;

private:
    static constexpr double END_TOLERANCE = 1e-7;

    void Add(const GMP::SegmentC& segment);
    void AddStraight(const GMP::Point3DC& from, const GMP::Point3DC& to, int type);
    void Add(ElementT element);

    std::vector<ElementT> m_elements;
};

}  // namespace RCL
