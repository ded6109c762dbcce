/*
 * Keeps the outcome of a resection as named fields: up to MAX_TARGETS targets, the weighting, a
 * job's name and creator, the sigmas and the old station. Each target takes three fields whose
 * keys end in its slot number, so setter and getters meet through GetKey. The values are written
 * one by one, without a common step here.
 */
#include "ODM_DbResectionResultAccessor.h"

namespace ODM {
namespace {

std::string GetKey(const char* name, int slot)
{
    // Slot 3 of SOURCE becomes _TargetSource3.
    return name + std::to_string(slot);
}

constexpr char SOURCE[] = "_TargetSource";
constexpr char COMPUTED[] = "_TargetComputed";
constexpr char USAGE[] = "_TargetUsage";

}  // namespace

void DbResectionResultAccessorC::SetTarget(int slot, const DbTechnicalPointC& source, const DbTechnicalPointC& computed,
                                           int usage)
{
    // Slots count from 1; a target beyond MAX_TARGETS is dropped without an error.
    if (slot < 1 || slot > MAX_TARGETS) {
        return;
    }
    SetValue(GetKey(SOURCE, slot).c_str(), DbTechnicalPointRefC(source));
    SetValue(GetKey(COMPUTED, slot).c_str(), DbTechnicalPointRefC(computed));
    SetValue(GetKey(USAGE, slot).c_str(), usage);
}

DbTechnicalPointRefC DbResectionResultAccessorC::GetTargetSource(int slot) const
{
    // The slot isn't tested here: one that SetTarget refuses just names a field that it never
    // wrote.
    return GetPointValue(GetKey(SOURCE, slot).c_str());
}

DbTechnicalPointRefC DbResectionResultAccessorC::GetTargetComputed(int slot) const
{
    return GetPointValue(GetKey(COMPUTED, slot).c_str());
}

int DbResectionResultAccessorC::GetTargetUsage(int slot) const
{
    return GetIntegerValue(GetKey(USAGE, slot).c_str());
}

void DbResectionResultAccessorC::SetWeighting(const StringC& text, int code)
{
    SetValue("_WeightingText", text);
    SetValue("_Weighting", code);
}

void DbResectionResultAccessorC::SetMeasJob(const StringC& name, const StringC& creator)
{
    SetValue("_MeasJobName", name);
    SetValue("_MeasJobCreator", creator);
}

void DbResectionResultAccessorC::SetSigmas(double orientation, double east, double north, double height)
{
    // The unit goes with each number, as a bare double doesn't tell an angle from a length.
    SetValue("_OrientationSigma", DbVariantC(orientation, DbVariantC::VU_Angle));
    SetValue("_EastSigma", DbVariantC(east, DbVariantC::VU_Length));
    SetValue("_NorthSigma", DbVariantC(north, DbVariantC::VU_Length));
    SetValue("_HeightSigma", DbVariantC(height, DbVariantC::VU_Length));
}

void DbResectionResultAccessorC::SetOldStation(double east, double north, double height)
{
    SetValue("_OldStationEast", DbVariantC(east, DbVariantC::VU_Length));
    SetValue("_OldStationNorth", DbVariantC(north, DbVariantC::VU_Length));
    SetValue("_OldStationHeight", DbVariantC(height, DbVariantC::VU_Length));
}

}  // namespace ODM
