#pragma once

#include "RDT_SectionMethod.h"

namespace RDT {

/// Stakes where a slope that begins at a line of the design meets the ground: up where the ground is higher than that
/// line, else down. The slope is MVI_ManSlpCutRatio or MVI_ManSlpFillRatio, as an angle from the vertical.
class SlopeMethodC : public SectionMethodC {
public:
    SlopeMethodC();

    int CalculateDefinedPoint(bool dropCaches) override;
    void CalculateSpecificResults() override;

protected:
    WP::LineRoleT GetLineRole(const WP::ObjectWizardModelC& wizard) const override;

private:
    double GetSide(const PlaceT& hinge) const;
    double GetRun(const RCL::DoubleC& hingeHeight) const;
    /// Where the slope has the height of the measured point.
    RCL::DoubleC GetCatchOffset(const PlaceT& hinge) const;
    bool IsCatchPointKept() const;
    void FollowLayer() const;
    void WriteSlopeResults(const PlaceT& hinge) const;
};

}  // namespace RDT
