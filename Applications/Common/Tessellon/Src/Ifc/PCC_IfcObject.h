#pragma once

#include "IfcEngine.h"
#include "PCC_Reference.h"

namespace PCC {

/// An element of the building model with the geometry that was made of it, which answers everything.
class IfcObject : public ReferenceI {
public:
    /// An element of the building model in use.
    explicit IfcObject(IfcObjectApi* object) : m_pObject(object) {}

    IfcObjectApi* GetIfcObjectApi() const { return m_pObject; }

    /// Before anything is asked of this one.
    void SetReference(std::shared_ptr<ReferenceI> reference) { m_pReference = std::move(reference); }
    std::shared_ptr<ReferenceI> GetReference() const { return m_pReference; }

    ProjectionData Project(const Point& point) override { return m_pReference->Project(point); }
    bool IsThreadSafe() const override { return true; }
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override
    {
        m_pReference->Compare(cloud, projection);
    }
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override
    {
        return m_pReference->GetProjection(cloud, pointIndex);
    }
    const ExtrudableI* GetAxis() const override { return m_pReference->GetAxis(); }
    double GetRadiusAt(const Point& point) const override { return m_pReference->GetRadiusAt(point); }
    double GetLargestRadius() const override { return m_pReference->GetLargestRadius(); }
    bool CanBeCut() const override { return m_pReference->CanBeCut(); }
    /// With what the building model knows of the element.
    void WriteXml(IO::XmlStreamWriterC& writer) override;
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override
    {
        return m_pReference->CreateSection(point, normal, size);
    }

private:
    std::shared_ptr<const void> m_pModel = KeepIfcObjects();
    IfcObjectApi* m_pObject;
    std::shared_ptr<ReferenceI> m_pReference;
};

}  // namespace PCC
