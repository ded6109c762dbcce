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
    void SetDirection(double residual);
    double GetDirection() const;
    void SetDistance(double residual);
    double GetDistance() const;
    void SetEasting(double residual);
    double GetEasting() const;
    void SetNorthing(double residual);
    double GetNorthing() const;
    void SetHeight(double residual);
    double GetHeight() const;
    void SetUsage(int usage, const StringC& text);
    int GetUsage() const;
    StringC GetUsageText() const;
    void SetRemark(const StringC& remark);
    StringC GetRemark() const;
};

}  // namespace ODM
