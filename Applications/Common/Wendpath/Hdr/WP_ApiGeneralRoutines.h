#pragma once

#include "API_String.h"
#include "GMP_RefCountPtr.h"
#include "RCL_Collection.h"
#include "RCL_Double.h"
#include "RCL_Intersect3DResult.h"
#include "RCL_Polyline3DInfo.h"
#include "RCL_Project3DResult.h"

namespace RCL {
class SectionNodeC;
}

namespace WP {

class RoadStringlineC;

/// When a rotating instrument counts as positioned. Metres on the grid.
struct PositioningInfoT {
    int m_iType = 0;  ///< an AutoPositionT
    double m_dPositTol = 0.005;
    double m_dHeightTol = 0.002;
    double m_dChainageTol = 0.005;
    double m_dOffsetTol = 0.005;
    int m_iLaser = 1;          ///< a LaserT
    int m_iIterationsMax = 4;  ///< a MaxIterationsT
};

/// Empty unless the active application brings titles of its own.
StringC GetDialogTitleStr(int dialogId);

/// Distance, also in `second`; `first` gets the mathematical direction. Undefined arguments give undefined results.
double WP_RectToPolar(double x1, double y1, double x2, double y2, double* first, double* second);
RCL::DoubleC WP_RectToPolar(const RCL::DoubleC& x1, const RCL::DoubleC& y1, const RCL::DoubleC& x2,
                            const RCL::DoubleC& y2, RCL::DoubleC* first, RCL::DoubleC* second);
/// A grade angle, of whichever side, as one in [0, π/2].
RCL::DoubleC WP_GradeAbs(const RCL::DoubleC& grade);

/// Ground distance of a grid distance of 1; 1 unless the road configuration applies a factor.
RCL::DoubleC GetRoadScaleFactor();
RCL::DoubleC GridDistToGround(const RCL::DoubleC& distance);
RCL::DoubleC GroundDistToGrid(const RCL::DoubleC& distance);
RCL::DoubleC GridChainToGround(const RCL::DoubleC& chainage, const RCL::DoubleC& referenceChainage);
RCL::DoubleC GroundChainToGrid(const RCL::DoubleC& chainage, const RCL::DoubleC& referenceChainage);

/// How far from the centreline points still count; 10 km unless configured.
RCL::DoubleC GetHzWorkingCorridor();
PositioningInfoT GetPositioningInfo();

/// The line was not met on itself.
bool HasStringlineCutFailed(const GMP::RefCountPtrC<RCL::SectionNodeC>& node, bool checkVertical);
/// An extension counts, too, when the user has accepted it on this line.
bool HasStringlineCutFailedIncludingExtensions(const GMP::RefCountPtrC<RCL::SectionNodeC>& node,
                                               RoadStringlineC* stringline, bool checkVertical);

/// Leaves one of several projections: the nearest to the distance along the line, or without one the nearest to the
/// line, positions on the line before those on extensions. Gives how many are left.
unsigned GetClosestProjection(RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>>& polylines,
                              RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>>& results,
                              const RCL::DoubleC* referenceDistance);
/// Crossings as if they were projections. False when there is none.
bool GetProjectResultCollection(const RCL::CollectionC<GMP::RefCountPtrC<RCL::Intersect3DResultC>>& intersections,
                                RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>>& results);

}  // namespace WP
