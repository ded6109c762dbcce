#pragma once

#include "GTK_Reference2D.h"

namespace GMP {
class Polyline3DC;
}

namespace GTK {

/// A reference line with heights along it.
class VELLOR_EXPORT GtkReference3DC : public GtkReference2DC {
public:
    explicit GtkReference3DC(unsigned type = RT_Line3D);

    GtkReference2DC* GetVerticalAlignment() { return &m_profile; }
    const GtkReference2DC* GetVerticalAlignment() const { return &m_profile; }
    double GetProfileStartChainage() const;

    /// Heights come from the line's profile, or from its vertices when it has none.
    int BuildFromPolyline3D(const GMP::Polyline3DC* line, ODM::DbDatabaseC* job);
    /// Heights come from the vertices.
    int CopyFrom2D(const GtkReference2DC& source);

    /// False outside the profile.
    /// @param origin chainage at which the profile has its distance 0: the line's start chainage
    bool GetHeightAtChainage(double origin, double chainage, double& height) const;
    /// DPT_Undefined, and no element, outside the profile. At a joint the element behind it.
    TYPE_DesignPointT ClassifyProfileChainage(double chainage, const GMP::SegmentC*& segment) const;
    void ExportToPolyline3D(GMP::Polyline3DC& line) const;

    void SetStartChainage(double chainage) override;  ///< the profile's own goes along
    int CompareWithGeometry(const GMP::PolycurveC& curve, ODM::DbDatabaseC* job) const override;
    int ExportGeometry(GMP::PolycurveC& curve) const override;          ///< into a line in space only
    int ExportReversedGeometry(GMP::PolycurveC& curve) const override;  ///< always refused
    int CreateOffsetLine(double offset) override;                       ///< always refused

private:
    GtkReference2DC m_profile;
};

}  // namespace GTK
