#pragma once

#include "GMP_Polycurve.h"
#include "RCL_ExtStatus.h"
#include "RCL_ProfileGeometry.h"

#include <vector>

namespace RCL {

/// A place on a line.
struct LineSpotT {
    double distance;  ///< along the line, in plan
    double x, y;
    double ux, uy;     ///< tangent, length 1
    double direction;  ///< of the tangent where it is known already, else undefined
    double offset;     ///< of what was searched: of the point, positive right, or along the cutting line
    double fromPiece;  ///< distance from the start of its piece
    int piece;         ///< on an extension the neighbour
    ExtStatusT status;
};

/// A line in plain numbers. It never changes, so threads may search it at the same time; only counted pointers to it
/// stay on one thread.
///
/// All elements are broken into pieces that bend little. A foot lies where the point stops being ahead of the line, a
/// crossing where the line changes its side, so both are seen from the ends of a piece, and a tree of circles tells
/// which pieces need no look.
class LineGeometryC : public GMP::RefCountC {
public:
    struct ElementT {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        double start;
        double length;
        int type;
        int part;  ///< grows across a gap
        unsigned firstPiece;
    };

    /// Null without any element that has a length. The stations, one for each path, tell how long gaps are.
    static GMP::RefCountPtrC<LineGeometryC> Create(const GMP::PolycurveC& line, const std::vector<double>& stations);

    double GetLength() const { return m_dLength; }
    const std::vector<ElementT>& GetElements() const { return m_elements; }
    const ProfileGeometryC& GetProfile() const { return m_profile; }
    bool HasHeights() const { return m_bHeights; }

    // In order along the line; those on extensions, too. They replace the list's content.
    void FindFeet(double x, double y, std::vector<LineSpotT>& feet) const;
    void FindCrossings(double x, double y, double ux, double uy, std::vector<LineSpotT>& crossings) const;

    /// At a joint the piece that starts there, unless the element given ends there.
    LineSpotT GetSpot(double distance, int element = -1) const;
    /// From the profile or from the vertices.
    HeightSpotT GetHeight(const LineSpotT& spot) const;
    /// Foot at right angles to the inclined line, by its distance along the line; undefined without heights.
    double FindInclinedFoot(const LineSpotT& foot, const HeightSpotT& height, double pointHeight) const;

    /// Positive when turning left; 0 on straights.
    double GetCurvature(const LineSpotT& spot) const;
    /// Element at a spot; for one in a gap the element behind it.
    int GetElement(const LineSpotT& spot) const { return m_pieces[static_cast<std::size_t>(spot.piece)].element; }
    bool IsInGap(double distance) const;
    /// It bends so little that no section of it meets it again.
    bool IsNearlyStraight() const { return m_cones.front().cosine > 0.7072; }

    /// Places close enough to draw the line within the tolerances; a gap starts a new part.
    std::vector<std::vector<LineSpotT>> Sample(double toleranceHz, double toleranceVt) const;

    struct MeasureT {
        double distance;
        double measure;
    };
    /// How far the line has come at places so near each other that it is straight on between them, when each length on
    /// a curve counts by this factor of its curvature.
    std::vector<MeasureT> Measure(double (*getFactor)(double curvature, double chord), double chord) const;

private:
    enum PieceKindT { PK_Straight, PK_Arc, PK_Curve, PK_Gap };

    struct PieceT {
        double x, y, ux, uy;      ///< start, and tangent there
        double ex, ey, eux, euy;  ///< end
        double length;            ///< of the curve itself
        double start;             ///< along the line
        double scale;             ///< a gap may count longer or shorter than it is
        double curvature, endCurvature;
        double fromElement;  ///< distance from the start of the element
        double direction;    ///< of a straight, else undefined
        double startHeight, endHeight;
        int element;
        PieceKindT kind;
    };
    /// Circle around pieces. Small, so that those on the way to a point of many lines stay in the fastest cache.
    struct NodeT {
        double x, y, radius;
        unsigned first : 27;
        unsigned size : 5;  ///< of a leaf, else 0
        unsigned right;     ///< the second half; the first one follows this node
    };
    /// Holds the tangents of a node's pieces.
    struct ConeT {
        double ux, uy, cosine, sine;
    };
    struct PlaceT {
        double x, y, ux, uy;
    };

    void AddSegment(const GMP::RefCountPtrC<GMP::SegmentC>& segment, double gapLength);
    void AddPiece(const PieceT& piece);
    unsigned BuildTree(unsigned first, unsigned end);
    template <class SkipT, class LookT>
    void Walk(SkipT&& skip, LookT&& look) const;

    PlaceT GetPlace(const PieceT& piece, double along) const;
    double GetPieceCurvature(const PieceT& piece, double along) const;
    LineSpotT MakeSpot(std::size_t piece, double along, double offset) const;
    LineSpotT MakeExtensionSpot(bool atEnd, double beyond, double offset) const;
    // Undefined without one. "Ahead" is how far the point lies ahead of the piece's ends.
    double FindFootOnPiece(const PieceT& piece, double x, double y, double ahead, double aheadOfEnd) const;
    double FindFootOnCurve(const PieceT& piece, double x, double y, double ahead, double aheadOfEnd) const;

    std::vector<ElementT> m_elements;
    std::vector<PieceT> m_pieces;
    std::vector<NodeT> m_nodes;
    std::vector<ConeT> m_cones;
    double m_dLength = 0.0;
    bool m_bHeights = false;
    ProfileGeometryC m_profile;
};

}  // namespace RCL
