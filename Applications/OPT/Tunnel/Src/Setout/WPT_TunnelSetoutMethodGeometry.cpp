#include "API_Assert.h"
#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "GMP_MultipointCurve.h"
#include "RCL_PolarPoint.h"
#include "WPT_SelectedTunnel.h"
#include "WPT_TunnelSetoutMethod.h"
#include "WP_RoadBusinessConfig.h"
#include "WP_SetoutItem.h"

#include <cmath>

// Between the section of a tunnel and the job.

namespace WPT {
namespace {

using namespace WP;

constexpr int PERPENDICULAR = RoadBusinessConfig::TP_Perpendicular;

/// Undefined off the line. Negative where the axis falls.
RCL::DoubleC GetInclination(const RCL::ChainageC& chainage)
{
    const auto tunnel = GetSelectedTunnel();
    RCL::DoubleC distance;
    if (!tunnel || !tunnel->m_pCentreline->GetDistance(chainage, distance)) {
        return {};
    }
    const auto axis = GetAxisPoint(*tunnel->m_pCentreline, distance);
    if (axis.IsNull()) {
        return {};
    }
    const RCL::DoubleC inclination = axis->GetDirection(RCL::ALN_Vertical);
    return inclination > GMAT::PI / 2 ? inclination - 2 * GMAT::PI : inclination;
}

/// Along an arc, so that chords stay close to it.
double GetStep(double radius)
{
    constexpr double tolerance = 0.005;
    return radius * 2.0 * std::asin(std::sqrt(8.0 * radius * tolerance) / (2.0 * radius));
}

}  // namespace

bool TunnelSetoutMethodI::ConvertHgtDiffPerpToDistAlong(const RCL::ChainageC& chainage, const RCL::DoubleC& height,
                                                        RCL::DoubleC& along) const
{
    along.Reset();
    if (height.IsValid() && height != 0.0) {
        along = -height * std::sin(GetInclination(chainage).GetDbl());
    }
    return along.IsValid();
}

bool TunnelSetoutMethodI::ConvertHgtDiffPerpToHgtDiffVertical(const RCL::ChainageC& chainage,
                                                              const RCL::DoubleC& height, RCL::DoubleC& vertical) const
{
    vertical.Reset();
    if (height == 0.0) {
        vertical = 0.0;
    } else if (height.IsValid()) {
        const RCL::DoubleC inclination = GetInclination(chainage);
        vertical = inclination == GMAT::PI / 2 ? RCL::DoubleC(0.0) : height / std::cos(inclination.GetDbl());
    }
    return vertical.IsValid();
}

bool TunnelSetoutMethodI::SectionPointToWorld(const RCL::ChainageC& chainage, const RCL::DoubleC& hz,
                                              const RCL::DoubleC& vt, GMP::Point3DC& point)
{
    point = GMP::Point3DC();
    const auto tunnel = GetSelectedTunnel();
    RCL::DoubleC distance;
    if (!tunnel || !tunnel->m_pCentreline->GetDistance(chainage, distance)) {
        return false;
    }
    auto axis = GetAxisPoint(*tunnel->m_pCentreline, distance);
    const bool isPerpendicular = tunnel->m_iProfileType == PERPENDICULAR;
    RCL::DoubleC correction;
    if (!axis.IsNull() && isPerpendicular && ConvertHgtDiffPerpToDistAlong(chainage, vt, correction)) {
        axis = tunnel->m_pCentreline->ComputePoint(distance + correction);  // at a portal also beyond it
    }
    if (axis.IsNull()) {
        return false;
    }
    if (!CalcShifts(chainage)) {
        HandleShiftResult(false);
        return false;
    }
    RCL::DoubleC height = vt;
    if (isPerpendicular) {
        VERIFY(ConvertHgtDiffPerpToHgtDiffVertical(chainage, vt, height));
    }
    height += tunnel->m_model.GetDouble(MVI_ShiftVert);
    const GMP::Point3DC onAxis = axis->GetPoint();
    const GMP::Point3DC place = RCL::OffsetPoint(onAxis, axis->GetDirection(RCL::ALN_Horizontal), 0.0,
                                                 tunnel->m_model.GetDouble(MVI_ShiftHorz) + hz);
    point = {place.GetX(), place.GetY(), onAxis.GetZ() + height.GetDbl()};
    return true;
}

bool TunnelSetoutMethodI::CalcDesignProfile3D(const RCL::ChainageC& chainage)
{
    const auto tunnel = VERIFY(chainage.IsValid()) ? GetSelectedTunnel() : std::nullopt;
    if (!tunnel) {
        return false;
    }
    const SectionT section = tunnel->GetProfile();
    const auto profile = tunnel->m_model.GetProfilePolyline();
    if (!VERIFY(!section.IsNull() && !profile.IsNull())) {
        return false;
    }
    profile->Clear();
    RCL::DoubleC axisHeight;
    if (tunnel->m_pLayer->GetProfileReferenceHeight(*section, axisHeight) != ST_Done) {
        return false;
    }
    const auto toJob = [&](const GMP::Point3DC& inSection, GMP::Point3DC& point) {
        return SectionPointToWorld(chainage, inSection.GetX(), inSection.GetY() - axisHeight, point);
    };
    for (unsigned i = 0; i < section->GetEdgeCount(); ++i) {
        GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
        section->GetEdge(i, edge);
        const auto curve = edge->GetGeometry();
        if (curve.IsNull()) {
            continue;
        }
        GMP::Point3DC from, to;
        if (!toJob(*curve->GetFromPoint(), from) || !toJob(*curve->GetToPoint(), to)) {
            return false;
        }
        if (curve->GetGeometryType() != GMP::SegmentC::GT_CircularArc) {
            VERIFY(profile->AddSegment(GMP::LineC(from, to)) == S_OK);
            continue;
        }
        GMP::MultipointCurveC arc;
        VERIFY(arc.Create(from, to) == S_OK);
        const double length = curve->GetLength();
        const double step = GetStep(std::abs(static_cast<const GMP::CircularArcC&>(*curve).GetRadius()));
        for (double along = step; along < length; along += step) {
            const GMP::PlaceT place = curve->GetPlace(along);
            GMP::Point3DC between;
            if (!toJob({place.x, place.y, GMP::UNDEFINED}, between)) {
                return false;
            }
            arc.AddPoint(between);
        }
        VERIFY(profile->AddSegment(arc) == S_OK);
    }
    return true;
}

}  // namespace WPT
