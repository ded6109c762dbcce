/*
 * Gives typed access to the fields that describe a whole station setup: its targets in numbered
 * slots, weighting, source jobs, accuracy and the earlier station. Values go under fixed keys, and
 * each is independent of the others, so the writer has to keep related ones, such as slots and
 * target count, in agreement.
 */
#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbTechnicalPoint.h"

namespace ODM {

/// What a station setup writes into its application record. What was not set reads as undefined, 0 or empty.
class VELLOR_EXPORT DbResectionResultAccessorC : public DbGenericResultAccessorC {
public:
    // Slots count from 1, so a loop over them runs up to and including this value.
    static constexpr int MAX_TARGETS = 10;
    // Codes and not bits: 3 is RU_None, not RU_3D together with RU_2D, so compare with ==.
    enum UsageT { RU_3D = 1, RU_2D = 2, RU_None = 3, RU_1D = 4 };

    using DbGenericResultAccessorC::DbGenericResultAccessorC;

    /// Slots 1 to 10, others do nothing; null clears.
    void SetTarget(int slot, const DbTechnicalPointC& source, const DbTechnicalPointC& computed, int usage);
    DbTechnicalPointRefC GetTargetSource(int slot) const;
    DbTechnicalPointRefC GetTargetComputed(int slot) const;
    // 0 stands for a usage that was not set; it is none of UsageT, which starts at 1.
    int GetTargetUsage(int slot) const;

    void SetScale(double scale) { SetValue("_Scale", scale); }
    double GetScale() const { return GetRealValue("_Scale"); }
    // Stored as given and not derived from the slots; write it again when targets are added or
    // cleared.
    void SetTargetCount(int count) { SetValue("_TargetCount", count); }
    int GetTargetCount() const { return GetIntegerValue("_TargetCount"); }
    void SetWeighting(const StringC& text, int code);
    StringC GetWeightingText() const { return GetTextValue("_WeightingText"); }
    int GetWeighting() const { return GetIntegerValue("_Weighting"); }
    void SetHeightWeighting(int code) { SetValue("_HeightWeighting", code); }
    int GetHeightWeighting() const { return GetIntegerValue("_HeightWeighting"); }
    void SetMeasJob(const StringC& name, const StringC& creator);
    void SetControlJob(const StringC& name) { SetValue("_ControlJob", name); }
    StringC GetControlJobName() const { return GetTextValue("_ControlJob"); }
    // Four doubles in a row, east before north; a wrong order compiles.
    void SetSigmas(double orientation, double east, double north, double height);
    double GetOrientationSigma() const { return GetRealValue("_OrientationSigma"); }
    double GetEastSigma() const { return GetRealValue("_EastSigma"); }
    double GetNorthSigma() const { return GetRealValue("_NorthSigma"); }
    double GetHeightSigma() const { return GetRealValue("_HeightSigma"); }
    /// 5 or 7.
    void SetOptions(int options) { SetValue("_Options", options); }
    // 0 means not set, as it is neither of the two valid values.
    int GetOptions() const { return GetIntegerValue("_Options"); }
    void SetValue1(int value) { SetValue("_Value1", value); }
    int GetValue1() const { return GetIntegerValue("_Value1"); }
    void SetOrientationCorrection(double correction)
    {
        SetValue("_OrientationCorrection", DbVariantC(correction, DbVariantC::VU_Angle));
    }
    double GetOrientationCorrection() const { return GetRealValue("_OrientationCorrection"); }
    // East comes first here, whereas DbJobC::GetExtent puts north first.
    void SetOldStation(double east, double north, double height);
    double GetOldStationHeight() const { return GetRealValue("_OldStationHeight"); }
};

}  // namespace ODM
