#pragma once

#include "PCC_Primitive.h"
#include "PCC_Reference.h"

#include <optional>
#include <vector>

namespace PCC {

/// What planes have in common: the points that define them, and distances that are positive on the side of the normal.
class PlanePrimitive : public PrimitiveI, public ReferenceI {
public:
    /// In the order in which they were added.
    const std::vector<NamedPoint>& GetPoints() const { return m_points; }
    /// To the side of positive distances, of length 1; none until the plane is defined.
    const std::optional<Point>& GetNormal() const { return m_normal; }

    ProjectionData Project(const Point& point) override;
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    std::vector<Point> GetPlaces() const override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;

protected:
    explicit PlanePrimitive(const char* xmlElement) : m_szXmlElement(xmlElement) {}

    /// False when there are so many points already.
    bool AddPointUpTo(unsigned count, const Point& point, const StringC& name);

    std::vector<NamedPoint> m_points;
    std::optional<Point> m_normal;

private:
    const char* m_szXmlElement;
};

}  // namespace PCC
