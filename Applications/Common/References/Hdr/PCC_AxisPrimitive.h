#pragma once

#include "PCC_Extrudable.h"
#include "PCC_Primitive.h"
#include "PCC_Reference.h"

#include <vector>

namespace PCC {

/// What cylinders, tubes and cones have in common: a surface around an axis from a measured point A to a point B.
class AxisPrimitive : public PrimitiveI, public ReferenceI, public ExtrudableI {
public:
    /// The first is A, every later one B.
    void AddPoint(const Point& point, const StringC& name) override;

    /// A body with end faces, which are nearest to what lies within it close to an end. Else only the mantle counts
    /// there, as for a pipe.
    void SetSolid() { m_bSolid = true; }

    ProjectionData Project(const Point& point) override;
    std::vector<ProjectionData> ProjectScan(const std::vector<Point>& points) override;
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;

    const ExtrudableI* GetAxis() const override { return this; }
    double GetRadiusAt(const Point& point) const override;
    bool CanBeCut() const override { return true; }
    /// Circles across the axis, other outlines where the plane stands askew.
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

    const StringC& GetNameB() const { return m_strNameB; }

protected:
    struct SurfaceT {
        double m_dRadius;    ///< of the surface, from the axis
        double m_dDistance;  ///< signed; positive outside the body
    };
    /// The surface nearest to a point that has this distance from the axis.
    virtual SurfaceT FindSurface(double radius, double along) const = 0;

    /// Across the axis, at this distance from its start.
    virtual std::shared_ptr<ReferenceI> CreateSquareSection(double along) const = 0;
    struct RadiiT {
        double m_dStart, m_dEnd;
    };
    /// One pair for each wall.
    virtual std::vector<RadiiT> GetWalls() const = 0;

    void WriteAxis(IO::XmlStreamWriterC& writer) const;

private:
    /// A mantle without end faces. It goes on where the measured axis ends, and so does its scan.
    bool IsPipe() const;
    bool IsAtRim(const FootT& foot, const SurfaceT& surface) const;

    StringC m_strNameA;
    StringC m_strNameB;
    bool m_bSolid = false;
};

}  // namespace PCC
