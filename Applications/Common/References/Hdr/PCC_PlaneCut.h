#pragma once

#include "PCC_Point.h"

#include <array>
#include <map>
#include <memory>
#include <span>
#include <vector>

namespace PCC {

class Profiles;

/// Gathers what a plane cuts out of faces and joins the pieces to lines as the faces touch. Where edges lie in the
/// plane it is cut beside them, so that a body gives one outline there too.
class PlaneCut {
public:
    using LineT = std::vector<Point>;

    /// A point of a line and the ends of the edge that was cut there, both the same where a corner lies in the plane.
    struct CutT {
        Point m_point, m_from, m_to;
    };

    PlaneCut(const Point& point, const Point& normal);

    /// False when the plane passes by.
    bool AddTriangle(const std::array<Point, 3>& corners);
    /// A flat face; each ring is an outline or a hole and ends where it began.
    bool AddFace(std::span<const LineT> rings);

    /// A closed line ends with its first point.
    std::vector<LineT> GetLines() const;
    std::vector<std::vector<CutT>> GetCuts() const;  ///< the same lines

private:
    struct EndT : CutT {
        bool m_bIsCorner;  ///< that lies in the plane
    };
    struct PieceT {
        EndT m_from, m_to;
    };
    enum SideT { Above = 0, Below = 1, SideCount = 2 };  ///< to which corners in the plane are counted

    double GetHeight(const Point& point) const;
    static void AddCrossing(const Point& a, const Point& b, double heightA, double heightB, SideT side,
                            std::vector<EndT>& ends);
    void AddPieces(std::vector<EndT>& ends, SideT side);

    Point m_point;
    Point m_normal;
    std::array<std::vector<PieceT>, SideCount> m_pieces;
    std::array<std::vector<EndT>, SideCount> m_ends;  ///< of the present face
};

/// Both ends of an outline that was drawn out to a body, with as many points each.
struct DrawnOutT {
    PlaneCut::LineT m_start, m_end;
};

/// The outlines where a plane cuts a body between outlines, those of its holes among them; null where it doesn't.
std::shared_ptr<Profiles> CutBody(std::span<const DrawnOutT> outlines, const Point& point, const Point& normal);

}  // namespace PCC
