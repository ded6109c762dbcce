#pragma once

#include "API_Export.h"
#include "ODM_DbGenericResultAccessor.h"

namespace TLY {

/// Where a point comes from that was not measured itself: bearing and distance from one point, or the distances from
/// two. Lengths in metres, angles in radians.
class VELLOR_EXPORT HiddenPointResultAccessorC : public ODM::DbGenericResultAccessorC {
public:
    using DbGenericResultAccessorC::DbGenericResultAccessorC;

    void SetAuxPoint(const ODM::DbTechnicalPointRefC& point);
    ODM::DbTechnicalPointRefC GetAuxPoint() const;  ///< null for none, and for one that was deleted since
    void SetBearing(double bearing);
    void SetBearingKind(int kind);
    void SetDistKind(int kind);
    void SetHorizDist(double distance);

    void SetAuxPoint1(const ODM::DbTechnicalPointRefC& point);
    void SetAuxPoint2(const ODM::DbTechnicalPointRefC& point);
    void SetDistKind1(int kind);
    void SetDistKind2(int kind);
    void SetHorizDist1(double distance);
    void SetHorizDist2(double distance);
    void SetLocation(int location);

    /// Both forms, without points.
    void InitDefaults() override;
};

}  // namespace TLY
