/*
 * Joins a plan line, inherited from GtkReference2DC, with a second line in m_profile, whose x is
 * the distance along the plan and whose y is the height. Building, exporting and comparing deal
 * with the plan first and go on to the profile only if that succeeded. The start chainage of the
 * profile is derived from that of the plan, so it has to be set again when either start changes.
 */
#include "GTK_Reference3D.h"

#include "API_Assert.h"
#include "CTT_Compare.h"
#include "GMP_HeightProfile.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GTK_Segments.h"

#include <cmath>

namespace GTK {

GtkReference3DC::GtkReference3DC(unsigned type) : GtkReference2DC(type), m_profile(RT_Line2D, true) {}

// A plan starting at 1000 with a profile whose first x is 20 gives 1020. An empty profile starts
// with the plan.
double GtkReference3DC::GetProfileStartChainage() const
{
    return GetStartChainage() + (m_profile.IsEmpty() ? 0.0 : m_profile.GetStartPoint()->GetX());
}

void GtkReference3DC::SetStartChainage(double chainage)
{
    // The plan comes first, because GetProfileStartChainage reads its new value.
    GtkReference2DC::SetStartChainage(chainage);
    m_profile.SetStartChainage(GetProfileStartChainage());
}

int GtkReference3DC::BuildFromPolyline3D(const GMP::Polyline3DC* line, ODM::DbDatabaseC* job)
{
    if (!VERIFY(line != nullptr) || BuildFromPolyline(line, job) != 0) {
        return 1;
    }
    return m_profile.BuildFromPolyline(GMP::GetHeightProfile(*line).Get(), job, true);
}

// Takes over the plan and makes a profile from the heights of its vertices. Other types than the
// two plain ones are refused before anything is copied.
int GtkReference3DC::CopyFrom2D(const GtkReference2DC& source)
{
    const unsigned sourceType = source.GetGeometryType();
    if (!VERIFY(sourceType == RT_Line2D || sourceType == RT_Area2D) || CopyFrom(source, false) != 0) {
        return 1;
    }
    m_nType = sourceType == RT_Line2D ? RT_Line3D : RT_Area3D;
    m_profile.Clear();
    double along = 0.0;
    // Without 3D points the profile stays empty. Lengths 30 and 20 with heights 5, 8 and 6 give
    // lines from (30 back at 0, 5) to (30, 8) and on to (50, 6). Along an arc the height thus
    // changes evenly with its length.
    for (unsigned i = 0; Is3DPoints() && i < GetSegmentCount(); ++i) {
        const GMP::SegmentC& segment = *GetSegment(i);
        const double end = along + segment.GetLength();
        if (m_profile.AddSegment(GMP::LineC({along, segment.GetFromPoint()->GetZ(), GMP::UNDEFINED},
                                            {end, segment.GetToPoint()->GetZ(), GMP::UNDEFINED})) != 0) {
            return 1;
        }
        along = end;
    }
    m_profile.UpdateExtensions();
    // Has to follow the filling of the profile, whose first x enters its start chainage.
    SetStartChainage(source.GetStartChainage());
    return 0;
}

// The origin is the chainage at which the profile has x = 0. If there is no height, the result is
// false and the caller's value is kept.
bool GtkReference3DC::GetHeightAtChainage(double origin, double chainage, double& height) const
{
    const double found = m_profile.GetHeightAt(chainage - origin);
    if (GMP::IsNAN(found)) {
        return false;
    }
    height = found;
    return true;
}

TYPE_DesignPointT GtkReference3DC::ClassifyProfileChainage(double chainage, const GMP::SegmentC*& segment) const
{
    segment = nullptr;
    if (m_profile.IsEmpty()) {
        return DPT_Undefined;
    }
    const double distance = chainage - GetStartChainage();
    const auto isAt = [distance](double place) { return CTT::IsLessEqual(std::abs(distance - place), TOLERANCE); };
    const double start = m_profile.GetStartPoint()->GetX();
    unsigned index = 0;
    double segmentStart = 0.0;
    // By the distance, as an edited profile may not know its start chainage yet.
    segment = m_profile.FindSegmentAtChainage(distance - start + m_profile.GetStartChainage(), index, segmentStart);
    if (segment == nullptr) {
        return DPT_Undefined;
    }
    // The ends are tested before the joints, and segment is already set for them.
    if (isAt(start)) {
        return DPT_BOP;
    }
    if (isAt(m_profile.GetEndPoint()->GetX())) {
        return DPT_EOP;
    }
    if (index > 0 && isAt(segment->GetFromPoint()->GetX())) {
        // The element that begins here decides: a curve gives DPT_PC, a line behind a line DPT_VPI
        // and a line behind a curve DPT_PT.
        return !IsLine(*segment) ? DPT_PC : IsLine(*m_profile.GetSegment(index - 1)) ? DPT_VPI : DPT_PT;
    }
    return IsLine(*segment) ? DPT_OnLine : GetArc(*segment) != nullptr ? DPT_OnArc : DPT_OnParabola;
}

void GtkReference3DC::ExportToPolyline3D(GMP::Polyline3DC& line) const
{
    VERIFY(ExportGeometry(line) == 0);
}

// The curve must be a GMP::Polyline3DC, as the heights go into the profile it holds.
int GtkReference3DC::ExportGeometry(GMP::PolycurveC& curve) const
{
    auto* line = dynamic_cast<GMP::Polyline3DC*>(&curve);
    if (!VERIFY(line != nullptr) || GtkReference2DC::ExportGeometry(curve) != 0) {
        return 1;
    }
    return m_profile.ExportGeometry(*line->GetProfile());
}

int GtkReference3DC::ExportReversedGeometry(GMP::PolycurveC&) const
{
    return 1;
}

int GtkReference3DC::CreateOffsetLine(double)
{
    return 1;
}

int GtkReference3DC::CompareWithGeometry(const GMP::PolycurveC& curve, ODM::DbDatabaseC* job) const
{
    const int plan = GtkReference2DC::CompareWithGeometry(curve, job);
    if (plan == 1) {
        return 1;
    }
    const auto profile = GMP::GetHeightProfile(static_cast<const GMP::Polyline3DC&>(curve));
    const int heights = m_profile.CompareWithGeometry(*profile, job);
    // A difference in the heights outranks one in the plan: plan 2 with heights 0 gives 2, but
    // with heights 3 it gives 3.
    return heights == 0 ? plan : heights;
}

}  // namespace GTK
