/*
 * Gives typed access to the fields a setup result holds for one target. Each value is kept under a
 * fixed key that begins with an underscore, which keeps it apart from the dotted keys of a
 * record's own values. Setter and getter must use the same key.
 */
#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbTechnicalPoint.h"

namespace ODM {

/// What a station setup writes for each target: residuals and use. What was not set reads as undefined, 0 or empty.
class VELLOR_EXPORT DbResectionPointResultAccessorC : public DbGenericResultAccessorC {
public:
    using DbGenericResultAccessorC::DbGenericResultAccessorC;

    void SetKnownPoint(const DbTechnicalPointC& point);
    DbTechnicalPointRefC GetKnownPoint() const;
    // The value carries its kind of unit: angle here, length for the other four residuals.
    void SetDirection(double residual) { SetValue("_Direction", DbVariantC(residual, DbVariantC::VU_Angle)); }
    // Undefined is not 0: a residual of 0 is a perfect fit, so test before adding up.
    double GetDirection() const { return GetRealValue("_Direction"); }
    void SetDistance(double residual) { SetValue("_Distance", DbVariantC(residual, DbVariantC::VU_Length)); }
    double GetDistance() const { return GetRealValue("_Distance"); }
    void SetEasting(double residual) { SetValue("_Easting", DbVariantC(residual, DbVariantC::VU_Length)); }
    double GetEasting() const { return GetRealValue("_Easting"); }
    void SetNorthing(double residual) { SetValue("_Northing", DbVariantC(residual, DbVariantC::VU_Length)); }
    double GetNorthing() const { return GetRealValue("_Northing"); }
    void SetHeight(double residual) { SetValue("_Height", DbVariantC(residual, DbVariantC::VU_Length)); }
    double GetHeight() const { return GetRealValue("_Height"); }
    // Number and text are passed together so that they stay in step.
    void SetUsage(int usage, const StringC& text);
    int GetUsage() const { return GetIntegerValue("_Usage"); }
    StringC GetUsageText() const { return GetTextValue("_UsageText"); }
    void SetRemark(const StringC& remark) { SetValue("_Remark", remark); }
    StringC GetRemark() const { return GetTextValue("_Remark"); }
};

}  // namespace ODM
