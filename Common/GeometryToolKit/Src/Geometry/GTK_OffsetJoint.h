#pragma once

#include "GMP_Line.h"

namespace GTK {

/// How two elements meet, and what becomes of that at an offset. A transition curve counts as its tangent there.
struct OffsetJointT {
    enum KindT {
        NoOffset,
        Straight,
        Reversal,  ///< the line turns back on itself
        Corner,
        Sharp,         ///< a corner of a right angle or more
        ShortElement,  ///< nearly straight, and one too short to tell
    };

    OffsetJointT(const GMP::SegmentC& before, const GMP::SegmentC& after, double offset);

    bool IsSmooth() const { return m_eKind == Straight || m_bSmooth; }
    bool HasIntersection() const { return m_eKind == Corner || m_eKind == Sharp; }
    /// Where the two cross at the offset; false when they do not.
    bool FindIntersection(const GMP::SegmentC& before, const GMP::SegmentC& after, double offset,
                          GMP::Point3DC& point) const;

    KindT m_eKind;
    double m_dTurn = 0.0;  ///< positive to the right
    bool m_bSmooth = false;
    // The elements, or their tangents at the joint when they are arcs.
    GMP::LineC m_before;
    GMP::LineC m_after;
};

}  // namespace GTK
