#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbTechnicalPoint.h"

namespace ODM {

/// What a station setup writes into its application record. What was not set reads as undefined, 0 or empty.
class VELLOR_EXPORT DbResectionResultAccessorC : public DbGenericResultAccessorC {
public:
    static constexpr int MAX_TARGETS = 10;
    enum UsageT { RU_3D = 1, RU_2D = 2, RU_None = 3, RU_1D = 4 };

    using DbGenericResultAccessorC::DbGenericResultAccessorC;

    /// Slots 1 to 10, others do nothing; null clears.
    void SetTarget(int slot, const DbTechnicalPointC& source, const DbTechnicalPointC& computed, int usage);
    DbTechnicalPointRefC GetTargetSource(int slot) const;
    DbTechnicalPointRefC GetTargetComputed(int slot) const;
    int GetTargetUsage(int slot) const;

    void SetScale(double scale);
    double GetScale() const;
    void SetTargetCount(int count);
    int GetTargetCount() const;
    void SetWeighting(const StringC& text, int code);
    StringC GetWeightingText() const;
    int GetWeighting() const;
    void SetHeightWeighting(int code);
    int GetHeightWeighting() const;
    void SetMeasJob(const StringC& name, const StringC& creator);
    StringC GetMeasJobName() const;
    StringC GetMeasJobCreator() const;
    void SetControlJob(const StringC& name);
    StringC GetControlJobName() const;
    void SetSigmas(double orientation, double east, double north, double height);
    double GetOrientationSigma() const;
    double GetEastSigma() const;
    double GetNorthSigma() const;
    double GetHeightSigma() const;
    /// 5 or 7.
    void SetOptions(int options);
    int GetOptions() const;
    void SetValue1(int value);
    int GetValue1() const;
    void SetOrientationCorrection(double correction);
    double GetOrientationCorrection() const;
    void SetOldStation(double east, double north, double height);
    double GetOldStationEast() const;
    double GetOldStationNorth() const;
    double GetOldStationHeight() const;
};

}  // namespace ODM
