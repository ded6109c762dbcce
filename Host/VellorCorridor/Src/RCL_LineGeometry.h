#pragma once

#include "GMP_Polycurve.h"
#include "RCL_ExtStatus.h"
#include "RCL_ProfileGeometry.h"

#include <span>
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
    static constexpr double SHORTEST_GAP = 0.001;  ///< elements that miss each other by less are joined

    enum PieceKindT { PK_Straight, PK_Arc, PK_Curve, PK_Gap };

    /// A place and a direction of length 1: where a line runs, or a cutting line.
    struct PlaceT {
        double x, y, ux, uy;

        /// How far a point lies ahead of it, and to the right.
        double GetAhead(double px, double py) const { return (px - x) * ux + (py - y) * uy; }
        double GetRight(double px, double py) const { return (px - x) * uy - (py - y) * ux; }
        /// How fast another direction leads to the right of this one.
        double GetDrift(const PlaceT& other) const { return other.ux * uy - other.uy * ux; }
    };
    struct PieceT {
        PlaceT from, to;
        double length;       ///< of the curve itself
        double start;        ///< along the line
        double scale = 1.0;  ///< a gap may count longer or shorter than it is
        double curvature = 0.0, endCurvature = 0.0;
        double fromElement = 0.0;           ///< distance from the start of the element
        double direction = GMP::UNDEFINED;  ///< of a straight, else undefined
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

    // RCL_LineGeometryBuilding.cpp makes the line out of elements ...
    void AddElement(const GMP::RefCountPtrC<GMP::SegmentC>& segment, double gapLength);
    bool AddGap(const GMP::Point3DC& to, double length);
    void AddStraight(const GMP::Point3DC& from, const GMP::Point3DC& to);
    void AddBends(const GMP::SegmentC& segment, double length);
    void AddPiece(const PieceT& piece);
    unsigned BuildTree(unsigned first, unsigned end);
    NodeT MakeCircle(unsigned first, unsigned end) const;
    ConeT MakeCone(unsigned first, unsigned end) const;

    // ... RCL_LineGeometry.cpp knows what is where on it ...
    PlaceT GetPlace(const PieceT& piece, double along) const;
    double GetPieceCurvature(const PieceT& piece, double along) const;
    LineSpotT MakeSpot(std::size_t piece, double along) const;
    LineSpotT MakeExtensionSpot(bool atEnd, double beyond, double offset = 0.0) const;
    std::vector<LineSpotT> SamplePart(std::span<const ElementT> elements, double toleranceHz, double toleranceVt) const;

    // ... and RCL_LineGeometrySearch.cpp finds feet and crossings.
    template <class SkipT, class LookT>
    void Walk(SkipT&& skip, LookT&& look) const;
    LineSpotT MakeCornerFoot(std::size_t index, double x, double y) const;
    // How far along the piece; undefined without a foot. "Ahead" is how far the point lies ahead of the piece's start.
    double FindFootOnPiece(const PieceT& piece, double x, double y, double ahead) const;
    double FindFootOnCurve(const PieceT& piece, double x, double y, double ahead) const;
    void AddCrossingOutside(bool atEnd, const PlaceT& cut, std::vector<LineSpotT>& crossings) const;
    bool IsJointOn(const PlaceT& cut, std::size_t index, double side, double endSide) const;
    void AddCrossingsOfCurve(std::size_t index, const PlaceT& cut, std::vector<LineSpotT>& crossings) const;
    bool IsAtJoint(const LineSpotT& spot) const;

    std::vector<ElementT> m_elements;
    std::vector<PieceT> m_pieces;
    std::vector<NodeT> m_nodes;
    std::vector<ConeT> m_cones;
    double m_dLength = 0.0;
    bool m_bHeights = false;
    ProfileGeometryC m_profile;
};

}  // namespace RCL
