#pragma once

#include "ODM_DbRoadSuperElevation.h"
#include "RCL_SectionEdge.h"
#include "WP_RoadLayer.h"

#include <vector>

namespace WPT {

/// A tunnel: its axis, and outlines of the lining at some chainages. Between them the outline changes evenly, behind
/// the last one it stays; before the first there is none.
class TunnelLayerC : public WP::RoadLayerC {
public:
    /// How the outlines are drawn. Jobs keep the numbers.
    enum DirectionT { PD_Unknown = 0, PD_Clockwise = 1, PD_CounterClockwise = 2 };
    /// Why there is no profile.
    enum CutErrorT {
        CE_None = 0,
        CE_NoProfile = 102,
        CE_DifferentElements = 107,
        CE_EmptyProfile = 108,
        CE_BadElement = 109,      ///< an arc too small to reach both its ends
        CE_UnknownElement = 110,  ///< neither a straight nor an arc
        CE_NoChainage = 111,
        CE_NoReferenceHeight = 112,
        CE_Failed = 114,
    };

    /// The profile at absolute heights; for the selected layer also as the task's tunnel shift moves it.
    void CutLayer(const GMP::LineC& cuttingLine, const RCL::ChainageC& chainage, WP::CrossSectionC& section) override;
    int GetLastCutError() const { return m_iLastCutError; }
    /// The same for the defined chainage.
    bool CutDefinedProfile(const GMP::LineC& cuttingLine, const RCL::ChainageC& chainage, WP::CrossSectionC& section,
                           WP::CrossSectionC& scaled);
    /// For many points one after the other: with heights above the axis, and left as it is where the profile doesn't
    /// change. Undefined heights of the axis, and profiles that stand neither upright nor at right angles, give none.
    bool CutProfile(const RCL::ChainageC& chainage, WP::CrossSectionC& section);
    virtual void InvalidateProfileCache();
    bool NeedsProfileUpdate(const RCL::ChainageC& chainage) const;

    bool HasProfileStringlines() const { return GetStringlineCount(true) > 1; }
    int GetProfileDirection() const { return m_iDirection; }
    bool IsProfileClockwise() const { return m_iDirection == PD_Clockwise; }
    void DetermineProfileDirection();
    /// Into the active job.
    bool StoreProfileDirection() const;
    void ReadProfileAttributes(const ODM::DbFeatureRefC& layer);
    /// The profiles turn with the cross fall.
    bool AreProfilesRotated() const { return m_bRotate; }

    /// True when there are any.
    bool LoadSuperElevations(ODM::DbDatabaseC* job);
    unsigned GetSuperElevationCount() const { return static_cast<unsigned>(m_superElevations.size()); }
    const ODM::DbRoadSuperElevationC* GetSuperElevation(unsigned index) const;

    /// Adds the profile to the section, which has the axis already.
    int ComputeProfileSection(const RCL::ChainageC& chainage, WP::CrossSectionC& section, RCL::DoubleC& rotation);
    /// Of the axis in the section.
    int GetProfileReferenceHeight(const WP::CrossSectionC& section, RCL::DoubleC& height) const;
    /// The profile with its edges moved to the left, as seen along the outline.
    bool ScaleSection(const WP::CrossSectionC& section, const RCL::DoubleC& shift, WP::CrossSectionC& scaled) const;

private:
    struct ElementT {
        GMP::Point3DC m_from;
        GMP::Point3DC m_to;
        double m_dRadius = GMP::UNDEFINED;  ///< as an edge has it
        bool m_bLongArc = false;

        bool IsArc() const { return !GMP::IsNAN(m_dRadius); }
        /// How far it leaves its chord, positive to the left.
        double GetRise() const;
        void SetRise(double rise);
    };
    using ElementsT = std::vector<ElementT>;
    struct ProfileT {
        double m_dPlace;  ///< along the axis
        ElementsT m_elements;
        bool m_bKnown = true;  ///< all elements are straights and arcs
    };

    RCL::DoubleC GetPlace(const RCL::ChainageC& chainage) const;
    const std::vector<ProfileT>& GetProfiles() const;
    static ProfileT ReadProfile(double place, const GMP::PolycurveC& outline);
    static ElementT Interpolate(const ElementT& first, const ElementT& second, double factor);
    static ElementsT Interpolate(const ElementsT& first, const ElementsT& second, double factor);
    static bool IsSame(const ElementsT& first, const ElementsT& second);
    int PlaceProfile(const RCL::ChainageC& chainage, const ElementsT& profile, WP::CrossSectionC& section,
                     RCL::DoubleC& rotation) const;
    bool CutAxis(const GMP::LineC& cuttingLine, WP::CrossSectionC& section) const;

    int m_iDirection = PD_Unknown;
    bool m_bRotate = false;
    int m_iLastCutError = CE_None;
    std::vector<ODM::DbRoadSuperElevationC> m_superElevations;
    mutable std::vector<ProfileT> m_profiles;  ///< along the axis; made when first asked for
    // Where the last profile holds.
    RCL::DoubleC m_unchangedFrom;
    RCL::DoubleC m_unchangedTo;
    /// Of the last CutProfile: a section that still has it was not changed since.
    GMP::RefCountPtrC<RCL::SectionEdgeC> m_pLastEdge;
};

}  // namespace WPT
