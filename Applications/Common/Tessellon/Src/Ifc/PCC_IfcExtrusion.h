#pragma once

#include "GMATEx_Polyline.h"
#include "GMAT_Transformation4.h"
#include "PCC_Extrudable.h"
#include "PCC_Polyline3D.h"

#include <memory>
#include <vector>

namespace PCC {

/// What the extruded profiles of the building model have in common. Distances are negative in the material.
class IfcExtrusion : public ReferenceI, public ExtrudableI {
public:
    /// Takes (x, y, 0) of the profile to the start of the extrusion. Before SetExtrusion.
    void SetPlacement(const GMAT::Transformation4C& placement) { m_placement = placement; }
    /// Last; false, and nothing changed, without outline or for an axis without length.
    bool SetExtrusion(const ExtrudableI& axis);

    /// Of a section, from the start of the axis; negative for a whole body.
    double GetStation() const { return m_dStation; }

    const ExtrudableI* GetAxis() const override { return this; }
    bool CanBeCut() const override { return true; }
    ProjectionData Project(const Point& point) override;
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    /// The same profile with the station of the cut; a Profiles where the plane stands askew to the axis.
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

protected:
    using OutlineT = GMATEx::PolylineTempl<double>;

    virtual bool HasOutline() const = 0;
    virtual std::vector<const OutlineT*> GetOutlines() const = 0;
    virtual OutlineT::ProjectionT ProjectOnOutline(const GMAT::Vector2C& point) const = 0;
    /// Can the start and the end be nearer to a point in the material than the outline?
    virtual bool HasEnds() const = 0;
    virtual std::shared_ptr<IfcExtrusion> Copy() const = 0;

    /// In job coordinates; bends as chords within 0.1 mm.
    Polyline3D PlaceOutline(const OutlineT& outline, double station) const;
    static void WriteProfileSegments(IO::XmlStreamWriterC& writer, const OutlineT& outline);

private:
    Point ToWorld(const GMAT::Vector2C& point, double station) const;

    GMAT::Transformation4C m_placement;
    GMAT::Transformation4C m_toProfile;
    double m_dStation = -1.0;
};

}  // namespace PCC
