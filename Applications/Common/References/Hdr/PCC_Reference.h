#pragma once

#include "PCC_ProjectionData.h"

#include <memory>
#include <vector>

namespace IO {
class XmlStreamWriterC;
}

namespace PCC {

struct ExtrudableI;
class PointCloudI;
class ReferenceDrawer;

/// A design geometry that measured points are compared with.
class ReferenceI {
public:
    ReferenceI();
    virtual ~ReferenceI() = default;

    /// Distance stays NOT_SET for a point that can't be projected.
    virtual ProjectionData Project(const Point& point) = 0;
    /// For a point that is being measured: a tunnel remembers where it was.
    virtual ProjectionData ProjectMeasured(const Point& point) { return Project(point); }
    /// Project for one point after the other, or on all cores.
    virtual std::vector<ProjectionData> ProjectAll(const std::vector<Point>& points);
    /// ProjectAll for what a scanner caught. Nobody aimed at those points: who lies beside the reference has no
    /// distance.
    virtual std::vector<ProjectionData> ProjectScan(const std::vector<Point>& points) { return ProjectAll(points); }
    /// Whether ProjectMeasured and Project keep nothing from point to point, so that several threads may call them.
    virtual bool IsThreadSafe() const { return false; }

    /// Keeps a projection with the point of the cloud whose index it has. A second one for the same point has no
    /// effect.
    virtual void Compare(PointCloudI* cloud, const ProjectionData& projection) = 0;
    /// What Compare has kept.
    virtual ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) = 0;

    /// Along which it was made; null without one.
    virtual const ExtrudableI* GetAxis() const { return nullptr; }
    /// Towards the positive side, at a point of the surface. Without length where the distances around tell it.
    virtual Point FindNormal(const Point&) { return {}; }
    /// Of the surface nearest to a point, and the largest. NOT_SET where it isn't round.
    virtual double GetRadiusAt(const Point&) const { return NOT_SET; }
    virtual double GetLargestRadius() const { return NOT_SET; }
    /// Points that show where it lies: its corners and middle, or those that it was made from. It may reach farther.
    virtual std::vector<Point> GetPlaces() const;
    /// Whether CreateSection can give outlines.
    virtual bool CanBeCut() const { return false; }

    /// One element for the report.
    virtual void WriteXml(IO::XmlStreamWriterC&) {}
    /// The outline where a plane cuts the reference; null where it doesn't. The size is that of the plane.
    virtual std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size);

    /// Also binds the drawer to this reference.
    void SetDrawer(std::shared_ptr<ReferenceDrawer> drawer);
    std::shared_ptr<ReferenceDrawer> GetDrawer() const { return m_pDrawer; }

    int GetId() const { return m_iId; }  ///< -1 = none
    void SetId(int id) { m_iId = id; }

    /// For the arrows that drawers show; no distance of a projection changes with it.
    bool IsSignInverted() const { return m_bSignInverted; }
    void SetSignInverted(bool inverted) { m_bSignInverted = inverted; }

protected:
    ReferenceI(const ReferenceI&) = default;  ///< shares the drawer
    ReferenceI& operator=(const ReferenceI&) = default;

private:
    int m_iId = -1;
    std::shared_ptr<ReferenceDrawer> m_pDrawer;
    bool m_bSignInverted = false;
};

}  // namespace PCC
