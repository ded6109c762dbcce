#pragma once

#include "WP_ACS_DbPointsAccessor.h"

namespace WPT {

/// What the check of a tunnel found out about a point. Metres.
class PointsAccessorC : public WP::ACS::DbPointsAccessorC {
public:
    explicit PointsAccessorC(ODM::DbGenericResultC* fields = nullptr, bool delayed = false)
        : DbPointsAccessorC(fields, delayed)
    {
    }

    void SetDeltaTunnelSurf(double value) { Write("_DeltaTunnelSurf", value); }  ///< negative inside
    void SetReflectorRad(double value) { Write("_ReflectorRad", value); }
    void SetActDistAlogProf(double value) { Write("_ActDistAlogProf", value); }
    void SetActHosRotPntCtl(double value) { Write("_ActHosRotPntCtl", value); }
    void SetActVosRotPntCtl(double value) { Write("_ActVosRotPntCtl", value); }

private:
    void Write(const char* key, double value) { StoreValue(key, {value, ODM::DbVariantC::VU_Length}); }
};

}  // namespace WPT
