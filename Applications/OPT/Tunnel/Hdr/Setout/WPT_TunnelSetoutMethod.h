#pragma once

#include "WP_CrossSection.h"
#include "WP_SetoutMethod.h"

namespace WPT {

struct SelectedTunnelT;

/// Stakes points on the profiles of a tunnel, or checks how far they lie from them.
class TunnelSetoutMethodI : public WP::SetoutMethodI {
public:
    using SectionT = GMP::RefCountPtrC<WP::CrossSectionC>;

    /// Answers besides those of WP::TunnelCalcC.
    enum StatusT { ST_Done = 0, ST_NoPoint = 2, ST_NoOffsets = 108, ST_Failed = 114 };
    /// How the user defines a point on the profile, MVI_DefProfilePntType. Others give offsets from the axis.
    enum DefinitionT { DEF_AlongProfile = 1, DEF_OnElement = 2, DEF_FromTop = 3 };

    void Init() override;
    int CalculateDefinedPoint(bool dropCaches) override;
    void CalculateSpecificResults() override;
    void ModifyPlot() override;
    bool IsCheckLineExtensions() const override { return true; }
    /// With profiles at right angles to the axis all goes on at the chainage of the profile that holds the point.
    void HandleChainageChange(RCL::ChainageC& chainage, RCL::DoubleC& distance,
                              const GMP::RefCountPtrC<RCL::Project3DResultC>& projection) override;

    /// The point that the user defined on the profile, as offsets from the axis. Unless `silent` he is told what is
    /// wrong.
    virtual int CalcDefinedOffsets(RCL::ChainageC chainage, const SectionT& section, bool silent);
    /// Tells the user what is wrong with his definition and brings it back into range. True when nothing is.
    virtual bool ReportDefinitionStatus(int status, const SectionT& section);
    /// The measured point on the profile.
    virtual int CalculateProfileResults();

    /// The profile of the last measured point at this chainage, in job coordinates, into the model's polyline.
    bool CalcDesignProfile3D(const RCL::ChainageC& chainage);

protected:
    /// A point of the section, seen from the axis, in job coordinates with the design's shifts.
    bool SectionPointToWorld(const RCL::ChainageC& chainage, const RCL::DoubleC& hz, const RCL::DoubleC& vt,
                             GMP::Point3DC& point);
    // With profiles at right angles to an inclined axis a height in the section lies elsewhere along the axis, and is
    // another height above it. The first is false also where there is nothing to correct.
    bool ConvertHgtDiffPerpToDistAlong(const RCL::ChainageC& chainage, const RCL::DoubleC& height,
                                       RCL::DoubleC& along) const;
    bool ConvertHgtDiffPerpToHgtDiffVertical(const RCL::ChainageC& chainage, const RCL::DoubleC& height,
                                             RCL::DoubleC& vertical) const;
    /// Where a drill rig that stands at the measured point has to be.
    bool CalcJumboGuidancePoint(GMP::Point3DC& point) const;

private:
    void ReportOnce(int status, const SectionT& section);
    /// @param x, y offsets from the axis
    int FindPlaceOnProfile(const SelectedTunnelT& tunnel, const RCL::DoubleC& x, const RCL::DoubleC& y,
                           const RCL::DoubleC& axisHeight);
    void GuideJumbo(const SelectedTunnelT& tunnel);
    void MarkElement(WP::CrossSectionC& section, int element, bool additional);

    bool m_bReport = true;          ///< a problem is told once, until something has worked
    int m_iHighlightedElement = 0;  ///< of the plot, from 1
};

}  // namespace WPT
