#pragma once

#include "PCC_AxisPrimitive.h"

namespace PCC {

class Cylinder : public AxisPrimitive {
public:
    void SetRadius(double radius) { m_dRadius = radius; }
    double GetRadius() const { return m_dRadius; }
    /// From an axis that is complete, in place of points and Calculate; false for a radius below 0.1 mm.
    bool SetAxisAndRadius(const ExtrudableI& axis, double radius);

    bool Calculate() override;
    double GetLargestRadius() const override { return m_dRadius; }
    void WriteXml(IO::XmlStreamWriterC& writer) override;

protected:
    SurfaceT FindSurface(double radius, double along) const override;
    std::shared_ptr<ReferenceI> CreateSquareSection(double along) const override;
    std::vector<RadiiT> GetWalls() const override { return {{m_dRadius, m_dRadius}}; }

private:
    double m_dRadius = NOT_SET;
};

}  // namespace PCC
