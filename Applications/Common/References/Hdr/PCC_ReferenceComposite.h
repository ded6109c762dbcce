#pragma once

#include "PCC_Reference.h"

#include <vector>

namespace PCC {

/// Many references as one: the nearest answers for a point.
class ReferenceComposite : public ReferenceI {
public:
    ReferenceComposite();
    ~ReferenceComposite() override;

    /// With the corners of the box around it.
    void AddReference(std::shared_ptr<ReferenceI> child, const Point& minimum, const Point& maximum);
    const std::vector<std::shared_ptr<ReferenceI>>& GetChildren() const;
    void Reset();  ///< without children again
    /// The box around all; without children the minimum is the largest number and the maximum the smallest.
    void GetBounds(Point& minimum, Point& maximum) const;

    ProjectionData Project(const Point& point) override;
    bool IsThreadSafe() const override;
    /// The cloud also keeps which child has answered, so several clouds can be compared at a time.
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    std::vector<Point> GetPlaces() const override;
    bool CanBeCut() const override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;
    /// A composite of the children's sections.
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

private:
    struct DataT;
    std::unique_ptr<DataT> m_pData;
};

}  // namespace PCC
