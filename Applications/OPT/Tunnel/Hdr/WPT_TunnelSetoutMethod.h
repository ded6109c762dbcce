#pragma once

#include "WP_CrossSection.h"
#include "WP_SetoutMethod.h"

namespace WPT {

class TunnelSetoutModelC;

/// Stakes points on the profiles of a tunnel, or checks how far they lie from them.
class TunnelSetoutMethodI : public WP::SetoutMethodI {
public:
    /// Answers besides those of WP::TunnelCalcC.
    enum StatusT { ST_Done = 0, ST_NoPoint = 2, ST_Failed = 114 };

    void Init() override;
    int CalculateDefinedPoint(bool dropCaches) override;
    void CalculateSpecificResults() override;
    void ModifyPlot() override;
    bool IsCheckLineExtensions() const override { return true; }
    void HandleChainageChange(RCL::ChainageC& chainage, RCL::DoubleC& distance,
                              const GMP::RefCountPtrC<RCL::Project3DResultC>& projection) override;

    /// The point that the user defined on the profile, as offsets from the axis.
    virtual int CalcDefinedOffsets(RCL::ChainageC chainage, const GMP::RefCountPtrC<WP::CrossSectionC>& section,
                                   bool silent);
    /// Tells the user what is wrong with his definition and brings it back into range. True when nothing is.
    virtual bool ReportDefinitionStatus(int status, const GMP::RefCountPtrC<WP::CrossSectionC>& section);
    /// The measured point on the profile.
    virtual int CalculateProfileResults();

    /// The profile in job coordinates, into the model's polyline.
    bool CalcDesignProfile3D(const RCL::ChainageC& chainage);

protected:
    /// A point of the section in job coordinates, with the design's shifts.
    bool SectionPointToWorld(const RCL::ChainageC& chainage, const RCL::DoubleC& hz, const RCL::DoubleC& vt,
                             GMP::Point3DC& point) const;
    // With profiles at right angles to an inclined axis a height in the section lies elsewhere along the axis, and is
    // another height above it.
    bool ConvertHgtDiffPerpToDistAlong(const RCL::ChainageC& chainage, const RCL::DoubleC& height,
                                       RCL::DoubleC& along) const;
    bool ConvertHgtDiffPerpToHgtDiffVertical(const RCL::ChainageC& chainage, const RCL::DoubleC& height,
                                             RCL::DoubleC& vertical) const;
    /// Where a drill rig has to point.
    bool CalcJumboGuidancePoint(GMP::Point3DC& point) const;

    bool m_bReport = true;  ///< a problem is told once, until something has worked

private:
    void ReportOnce(int status, const GMP::RefCountPtrC<WP::CrossSectionC>& section);
    void GuideJumbo(TunnelSetoutModelC& model);

    int m_iHighlightedElement = 0;  ///< of the plot, from 1
};

}  // namespace WPT
