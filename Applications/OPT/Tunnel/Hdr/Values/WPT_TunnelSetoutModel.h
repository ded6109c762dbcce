#pragma once

#include "GMP_Polycurve.h"
#include "WP_SetoutModel.h"

namespace WPT {

class PointsAccessorC;

/// Values of a setout in a tunnel, with the profiles that it works on.
class TunnelSetoutModelC : public WP::SetoutModelC {
public:
    using SectionT = GMP::RefCountPtrC<WP::CrossSectionC>;

    TunnelSetoutModelC();

    bool StoreApplSettings() override;
    /// With limits for the profile set, those; else as on roads.
    bool IsOutOfTolerance() const override;
    bool LoadCfgSetData() override;
    bool StoreCfgSetData() override;

    // Never null, and always the same: users fill them in place. The scaled ones are empty without a tunnel shift.
    SectionT GetDefinedSection() const { return m_pDefined; }
    SectionT GetDefinedScaledSection() const { return m_pDefinedScaled; }
    SectionT GetScaledSection() const { return m_pScaled; }
    GMP::RefCountPtrC<GMP::Polyline3DC> GetProfilePolyline() const { return m_pProfile; }

protected:
    void StoreTunnelPointResult(PointsAccessorC& record) const;

private:
    SectionT m_pDefined;
    SectionT m_pDefinedScaled;
    SectionT m_pScaled;
    GMP::RefCountPtrC<GMP::Polyline3DC> m_pProfile;
};

}  // namespace WPT
