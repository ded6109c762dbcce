#pragma once

#include "GTK_ReferenceGeometry.h"

#include <memory>
#include <optional>
#include <vector>

namespace GMP {
class Area2DC;
class Polyline2DC;
class TransformC;
class VectorC;
}  // namespace GMP

namespace GTK {

class SegmentIndexC;

/// A reference line in plan, or a profile: x is then the distance from the line's start, y the height, and lengths
/// count along x. Elements never change: an edit puts others in their place, so copies share them.
class VELLOR_EXPORT GtkReference2DC : public GtkReferenceGeometryC {
public:
    explicit GtkReference2DC(unsigned type, bool verticalAlignment = false);
    ~GtkReference2DC() override;
    GtkReference2DC(const GtkReference2DC&);
    GtkReference2DC& operator=(const GtkReference2DC&);

    bool IsVerticalAlignment() const { return m_bVerticalAlignment; }
    bool IsEmpty() const { return m_segments.empty(); }
    void Clear();  ///< keeps type and start chainage
    /// Elements that were left out because they have no length.
    unsigned GetSkippedSegmentCount() const { return m_nSkipped; }

    // These replace what was there. Null fails, and so do 65001 elements.
    int BuildFromPolyline(const GMP::PolycurveC* curve, ODM::DbDatabaseC* job, bool verticalAlignment = false);
    int BuildFromArea(const GMP::Area2DC* area, ODM::DbDatabaseC* job);
    int CopyFrom(const GtkReference2DC& source, bool takeType);

    struct GapT {
        unsigned m_nIndex;  ///< of the element before which it is
        double m_dDistance;
        unsigned m_nType;  ///< TYPE_ReferenceT
    };
    std::optional<GapT> FindGap(double tolerance = TOLERANCE, unsigned first = 0) const;
    /// The gap between end and begin; also when there are less than two elements.
    std::optional<GapT> CheckClosure(double tolerance = TOLERANCE) const;
    bool HasOnlyLinesAndArcs() const;
    bool HasSegmentOfType(int type) const;

    /// Bearing in which the element starts or ends.
    static double GetSegmentDirection(const GMP::SegmentC& segment, bool atStart);
    /// False where the element is straight.
    static bool GetSegmentRadius(const GMP::SegmentC& segment, double& radius, bool& clockwise, bool atEnd);

    /// Of a profile: the height at a distance from the line's start; undefined outside.
    double GetHeightAt(double distance) const;

    // Edits; the element given is copied. With moveFollowing all elements behind it go along, otherwise the next one
    // alone is bent so that the line stays smooth. Nothing changes when that fails. UpdateExtensions comes after them.
    int AddSegment(const GMP::SegmentC& segment);
    int InsertSegment(const GMP::SegmentC& segment, unsigned index, bool moveFollowing);
    int DeleteSegment(unsigned index, bool moveFollowing);
    int UpdateSegment(unsigned index, const GMP::SegmentC& segment, bool moveFollowing);
    int MoveSegments(const GMP::VectorC& translation, unsigned first);
    int RotateSegments(double rotation, unsigned first);  ///< about the start of the first one
    int TransformSegments(const GMP::TransformC& transform, unsigned first);
    // What the edits of these names would answer.
    int CanMoveSegments(const GMP::VectorC& translation, unsigned first) const;
    int CanRotateSegments(double rotation, unsigned first) const;
    virtual int Reserved(int);  ///< no edit yet: reported, and always E_NOTIMPL

    /// The elements alone, also of a line in space.
    void ExportToPolyline(GMP::Polyline2DC& line) const;

    /// Between two elements of lines that lie at an offset. Nothing is written where the joint needs no construction.
    /// 1 failure, 4 they do not meet, 8 an element is too short.
    static int CalculateJointPoint(const GMP::SegmentC& before, const GMP::SegmentC& after, GtkDesignPointC& joint,
                                   double offset);

    unsigned GetGeometryType() const override { return m_nType; }
    const GMP::Point3DC* GetStartPoint() const override;
    const GMP::Point3DC* GetEndPoint() const override;
    double GetLength() const override;
    unsigned GetSegmentCount() const override { return static_cast<unsigned>(m_segments.size()); }
    const GMP::SegmentC* GetSegment(unsigned index) const override;
    const GMP::SegmentC* FindSegmentAtChainage(double chainage, unsigned& index,
                                               double& segmentStartChainage) const override;
    int CalculateDesignPoint(double chainage, double offset, GMP::Point3DC& point) override;
    int ProjectPoint(const GMP::Point3DC& point, GMP::Point3DC& foot, double& distance, double& offset,
                     double stopOffset = 0.0) override;
    int CompareWithGeometry(const GMP::PolycurveC& curve, ODM::DbDatabaseC* job) const override;
    int ExportGeometry(GMP::PolycurveC& curve) const override;
    int ExportReversedGeometry(GMP::PolycurveC& curve) const override;
    int CreateOffsetLine(double offset) override;
    GMP::RefCountPtrC<GMP::SpatialReferenceC> GetSpatialReference() const override;
    void UpdateExtensions() override;

protected:
    using SegmentPtrT = GMP::RefCountPtrC<const GMP::SegmentC>;

    /// Counts elements without length instead of adding them.
    int AddLongSegment(const GMP::SegmentC& segment);

    unsigned m_nType;

private:
    using SegmentsT = std::vector<SegmentPtrT>;
    struct JointT;

    bool IsArea() const { return m_nType == RT_Area2D || m_nType == RT_Area3D; }
    int Build(const GMP::PolycurveC& curve, ODM::DbDatabaseC* job);
    bool ProcessTechnicalPoint(GMP::Point3DC& vertex, bool isFirst);
    SegmentPtrT CreateSegmentFromTechPoints(const GMP::SegmentC& segment);

    SegmentPtrT ReshapeSegmentStart(const GMP::SegmentC& segment, const JointT& start) const;
    bool Transform(SegmentsT& segments, const GMP::TransformC& transform, unsigned first) const;
    int CanTransformSegments(const GMP::TransformC& transform, unsigned first) const;
    bool FitFollowing(SegmentsT& segments, unsigned first, const JointT& old, const JointT& now,
                      bool moveFollowing) const;
    int Replace(SegmentsT segments);

    GMP::CurveC::ExtendT FindDesignElement(double& place);
    int ResolveArcOffset(double offset);
    struct FootT;
    std::optional<FootT> FindFoot(const GMP::Point3DC& point, double stopOffset) const;
    std::optional<FootT> FindExtensionFoot(const GMP::Point3DC& point, double distance) const;
    int MakeParallel(double offset, GtkReference2DC& parallel);
    const SegmentIndexC& GetIndex() const;

    SegmentsT m_segments;
    bool m_bVerticalAlignment;
    unsigned m_nSkipped = 0;
    mutable std::shared_ptr<const SegmentIndexC> m_pIndex;  ///< null after a change
};

}  // namespace GTK
