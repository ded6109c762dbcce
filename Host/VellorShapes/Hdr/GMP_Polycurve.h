#pragma once

#include "API_Export.h"
#include "GMP_Curve.h"
#include "GMP_Extent.h"
#include "GMP_Path.h"

#include <memory>
#include <vector>

namespace GMP {

/// Segments in order, grouped in paths; they need not join. An empty one is valid map geometry.
class VELLOR_EXPORT PolycurveC : public CurveC {
public:
    PolycurveC() = default;
    PolycurveC(const PolycurveC& other);
    PolycurveC& operator=(const PolycurveC& other);

    /// Appends a copy to the last path; fails for an empty one.
    HRESULT AddSegment(const SegmentC& segment);
    HRESULT AddPath(const PathC& path);  ///< a path of its own
    // Across all paths; the segment itself, no copy.
    unsigned GetSegmentCount() const { return static_cast<unsigned>(m_segments.size()); }
    HRESULT GetSegment(unsigned index, RefCountPtrC<SegmentC>& segment) const;
    unsigned GetPathCount() const { return static_cast<unsigned>(m_pathStarts.size()); }
    HRESULT GetPath(unsigned index, RefCountPtrC<PathC>& path) const;
    /// At a joint the segment that starts there, at the very end the last one; fails outside.
    HRESULT GetSegmentAt(double along, RefCountPtrC<SegmentC>& segment, unsigned* index = nullptr,
                         double* startDistance = nullptr) const;

    double GetArea() const;          ///< in plan, positive, arcs included
    unsigned GetPointCount() const;  ///< different points among the vertices
    bool IsValid() const;            ///< at least one segment, none of them empty

    TypeT GetGeometryType() const override { return GT_Polyline2D; }
    bool IsEmpty() const override { return m_segments.empty(); }
    void Clear() override;
    PolycurveC* Clone() const override { return new PolycurveC(*this); }
    const Point3DC* GetFromPoint() const override;
    const Point3DC* GetToPoint() const override;
    double GetLength() const override;
    HRESULT ComputePointAlongCurve(double along, double offset, Point3DC& out, ProjectModeT mode = eProjAlongCurve,
                                   ExtendT extend = eExtendNone) const override;
    HRESULT ProjectPoint(const Point3DC& point, ProjectModeT mode, Point3DC& foot, ExtendT extend, double& along,
                         double& offset, int = 0) const override;

    bool Move(const MovementT& movement) override;
    void AddTo(ExtentC& extent) const override;
    void Write(GeometryRecordC& record) const override;
    bool Read(GeometryRecordC& record) override;

private:
    const std::vector<double>& GetDistances() const;
    bool HasLength(std::size_t index) const;
    void Forget();

    std::vector<RefCountPtrC<SegmentC>> m_segments;
    std::vector<unsigned> m_pathStarts;  ///< number of each path's first segment
    // Asked for with each measured point, so kept until a segment is added.
    mutable std::vector<double> m_distances;  ///< of the segments' starts, and the whole length
    mutable ExtentC m_extent;
};

class VELLOR_EXPORT Polyline2DC : public PolycurveC {
public:
    Polyline2DC* Clone() const override { return new Polyline2DC(*this); }
};

class VELLOR_EXPORT Polyline3DC : public PolycurveC {
public:
    Polyline3DC();
    Polyline3DC(const Polyline3DC& other);
    Polyline3DC& operator=(const Polyline3DC& other);

    /// x distance from the line's start, y height; owned and stored with the line. Empty when the heights stand in the
    /// vertices.
    PolycurveC* GetProfile() const { return m_pProfile.get(); }

    TypeT GetGeometryType() const override { return GT_Polyline3D; }
    void Clear() override;
    Polyline3DC* Clone() const override { return new Polyline3DC(*this); }
    bool Move(const MovementT& movement) override;
    void Write(GeometryRecordC& record) const override;
    bool Read(GeometryRecordC& record) override;

private:
    std::unique_ptr<PolycurveC> m_pProfile;
};

/// Closed.
class VELLOR_EXPORT Area2DC : public PolycurveC {
public:
    TypeT GetGeometryType() const override { return GT_Area2D; }
    Area2DC* Clone() const override { return new Area2DC(*this); }
};

}  // namespace GMP
