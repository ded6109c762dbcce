#pragma once

#include "GTK_Segments.h"

#include <vector>

namespace GTK {

/// What is asked for with each measured point, once for all elements of a line.
class SegmentIndexC {
public:
    SegmentIndexC(const std::vector<SegmentPtrT>& segments, bool isProfile);

    double GetStart(unsigned index) const { return m_starts[index]; }  ///< also of what follows the last element
    double GetLength() const { return m_starts.back(); }
    /// The element at a distance from the start; at a joint the one behind it, outside the line the nearest.
    unsigned Find(double distance) const;

    /// The ends of an element as seen from a place.
    struct EndsT {
        double m_dAheadOfStart;  ///< in the direction there
        double m_dAheadOfEnd;
    };
    EndsT GetEnds(unsigned index, double x, double y) const;
    /// False when no perpendicular from the place can meet the element nearer than at this distance.
    bool CanHaveFoot(unsigned index, const EndsT& ends, double x, double y, double distance) const;

private:
    /// A place on the line and the direction of travel there.
    struct TangentT {
        explicit TangentT(const GMP::PlaceT& place);
        double GetAhead(double x, double y) const { return (x - m_dX) * m_dCosine + (y - m_dY) * m_dSine; }
        double m_dX, m_dY, m_dCosine, m_dSine;
    };
    struct ElementT {
        TangentT m_start;
        TangentT m_end;
        double m_dHalfLength;
        bool m_bSector;  ///< its perpendiculars are those between the two at its ends
    };

    std::vector<double> m_starts;
    std::vector<ElementT> m_elements;
};

}  // namespace GTK
