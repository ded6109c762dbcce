#pragma once

#include "GMP_Line.h"
#include "GMP_PointCollection.h"
#include "GMP_Polycurve.h"
#include "RCL_Double.h"
#include "WP_CrossSection.h"

#include <optional>

namespace WP {

/// Answers the questions about one profile of a tunnel. Positions are seen from the axis: x to the right, y up; feet
/// keep the height that the profile's outline has. Offsets are negative inside, whichever way the outline was drawn;
/// distances from the top are positive to the right. Needs the tunnel layer to be the selected one.
class TunnelCalcC {
public:
    enum ResultT {
        TR_Ok = 0,
        TR_BeyondProfile = 103,
        TR_NoElement = 105,
        TR_ElementOutOfRange = 106,
        TR_NoProfile = 108,
        TR_NoElementCurve = 109,
        TR_NothingNear = 113,
        TR_Failed = 114,
        TR_NoTop = 115,
        TR_BeyondBottom = 116,
    };

    /// @param rotation of the profile's axis from the vertical, clockwise; undefined when profiles don't rotate
    TunnelCalcC(const GMP::RefCountPtrC<CrossSectionC>& profile, const RCL::DoubleC& rotation);

    bool IsValid() const;
    /// Of the axis in the outline.
    int GetReferenceHeight(RCL::DoubleC& height);

    int CalcPointAtDistance(const RCL::DoubleC& along, const RCL::DoubleC& offset, double& x, double& y);
    /// @param element counts from 0
    int CalcPointAtElement(unsigned element, double percentage, double offset, double& x, double& y);
    int CalcPointAtDistanceFromTop(const RCL::DoubleC& fromTop, const RCL::DoubleC& offset, double& x, double& y);
    /// Beyond the bottom on its side; the limit then has the sign of the distance.
    bool IsDistanceFromTopOutOfRange(double fromTop, double& limit);

    /// @param element to project on, from 0; null for the nearest
    int ProjectPoint(double x, double y, double& along, double& offset, GMP::Point3DC& foot, const unsigned* element);
    /// Of a profile that is shifted against the axis.
    int CalcDistanceToProfile(const RCL::DoubleC& shiftX, const RCL::DoubleC& shiftY, const RCL::DoubleC& x,
                              const RCL::DoubleC& y, double& offset, GMP::Point3DC& foot);
    /// @param element from 1; read when the nearest one is not wanted
    int CalcActualValues(const RCL::DoubleC& shiftX, const RCL::DoubleC& shiftY, const RCL::DoubleC& x,
                         const RCL::DoubleC& y, bool nearest, unsigned& element, double& percentage, double& offset,
                         double& along, RCL::DoubleC& fromTop, GMP::Point3DC& foot);
    /// Across the rotated axis, and along it.
    int CalcRotatedOffsets(const RCL::DoubleC& shiftX, const RCL::DoubleC& shiftY, const RCL::DoubleC& x,
                           const RCL::DoubleC& y, RCL::DoubleC& across, RCL::DoubleC& along);

    /// Where a ray leaves or enters the profile.
    int CalcRayCrossings(const RCL::DoubleC& x, const RCL::DoubleC& y, const RCL::DoubleC& angle,
                         const bool* onlyToTheRight, GMP::PointCollectionC& crossings);
    /// Where the axis through this point of the outline's plane meets the outline; the lowest is empty when it does so
    /// only once.
    int CalcAxisIntersections(const RCL::DoubleC& x, const RCL::DoubleC& y, GMP::Point3DC& highest,
                              GMP::Point3DC& lowest) const;
    /// Distance along the outline, and the lengths from there to the bottom on both sides.
    int CalcTopPosition(RCL::DoubleC& top, RCL::DoubleC& backArc, RCL::DoubleC& forwardArc);

private:
    bool HasLength(unsigned element) const;
    /// The next one that has a length, beyond the joint of a closed outline; none at a free end.
    std::optional<unsigned> FindNeighbour(unsigned element, bool ahead) const;
    /// Beside a corner the side of one element doesn't tell where the point lies; the mean of both tangents does.
    bool IsRightOfEnd(unsigned element, bool atEnd, const GMP::Point3DC& point) const;
    RCL::DoubleC GetAxisDirection() const;
    double GetElementStart(unsigned element) const;

    RCL::DoubleC m_dRotation;
    GMP::RefCountPtrC<CrossSectionC> m_pProfile;
    GMP::RefCountPtrC<GMP::PolycurveC> m_pOutline;  ///< null without a profile
    RCL::DoubleC m_dRefHeight;                      ///< once it was asked for
};

/// The outlines of the selected tunnel layer are drawn clockwise.
bool IsOutlineClockwise();
bool IsClosedProfile(const CrossSectionC& profile);
/// The nearer end; the end of the curve when both are as near. Keeps the sign of the distance.
void GetNearestEndPoint(const GMP::SegmentC& curve, const GMP::Point3DC& point, GMP::Point3DC& end, double& distance,
                        double& along);

}  // namespace WP
