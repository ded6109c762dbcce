#pragma once

#include "API_Export.h"
#include "GMP_Point3D.h"

namespace GMP {

/// What segments and polycurves have in common.
class VELLOR_EXPORT CurveC : public GeometryBaseC {
public:
    enum ProjectModeT {
        eProjHorizontal = 0,  ///< for elements of a profile: distances are measured along x
        eProjAlongCurve = 2,
    };
    /// How far an operation may leave the curve. Lines go on straight, arcs along their circle, transition curves along
    /// the tangent.
    enum ExtendT {
        eExtendNone = 0,
        eExtendEmbedded = 1,  ///< both ways
        eExtendBegin = 2,
        eExtendEnd = 3,
        eExtendArcBegin = 5,
        eExtendArcEnd = 6,
    };

    /// Null when empty.
    virtual const Point3DC* GetFromPoint() const = 0;
    virtual const Point3DC* GetToPoint() const = 0;
    /// In plan along the curve; undefined when an end has no plan coordinates.
    virtual double GetLength() const = 0;
    /// Point at a distance from the start and an offset to the right, with the height interpolated. Up to 0.0002 m
    /// beyond an end counts as the end itself, more only as `extend` allows.
    virtual HRESULT ComputePointAlongCurve(double along, double offset, Point3DC& out,
                                           ProjectModeT mode = eProjAlongCurve, ExtendT extend = eExtendNone) const = 0;
    /// Perpendicular foot in plan. Up to 0.0001 m outside the ends counts as the end itself, more only as `extend`
    /// allows. A failure still sets the sign of `offset`. On a polycurve the nearest foot of all segments; on the outer
    /// side of a corner that is the corner.
    virtual HRESULT ProjectPoint(const Point3DC& point, ProjectModeT mode, Point3DC& foot, ExtendT extend,
                                 double& along, double& offset, int = 0) const = 0;

protected:
    static bool MayLeaveBegin(ExtendT extend)
    {
        return extend == eExtendEmbedded || extend == eExtendBegin || extend == eExtendArcBegin;
    }
    static bool MayLeaveEnd(ExtendT extend)
    {
        return extend == eExtendEmbedded || extend == eExtendEnd || extend == eExtendArcEnd;
    }
};

}  // namespace GMP
