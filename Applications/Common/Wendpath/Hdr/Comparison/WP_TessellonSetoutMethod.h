#pragma once

#include "WP_LayerSetoutMethod.h"

namespace WP {

/// Compares points with a design layer for the surface inspection; never asks the user anything.
class TessellonSetoutMethod : public LayerSetoutMethodC {
public:
    TessellonSetoutMethod();

    /// The design point lies at right angles to the layer, not above or below the point.
    bool IsPerpendicular() const { return m_bPerpendicular; }
    void SetPerpendicular(bool perpendicular) { m_bPerpendicular = perpendicular; }

    void HandleCutLayerResult() override {}
    void HandleProjToCtlResult(const GMP::RefCountPtrC<RCL::Project3DResultC>&) override {}
    void CalculateSpecificResults() override;
    void ModifyPlot() override {}
    bool IsCheckLineExtensions() const override { return false; }

private:
    void ProjectPerpendicular(const CrossSectionC& section, const EdgeT& edge) const;

    bool m_bPerpendicular = false;
};

/// Foot of the point on the endless line through A and B; t is 0 at A and 1 at B.
GMP::Point3DC ProjectOnLine(const GMP::Point3DC& a, const GMP::Point3DC& b, const GMP::Point3DC& point, double& t);

}  // namespace WP
