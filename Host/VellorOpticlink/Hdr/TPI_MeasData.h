#pragma once

#include "API_Export.h"
#include "SDI_OPTMeasData.h"

namespace TPI {

/// Measuring configuration and measured values in one record. Changes touch the instrument only through Activate.
class VELLOR_EXPORT MeasDataC : public SDI::OPTMeasDataC {
public:
    MeasDataC() = default;
    MeasDataC(const SDI::OPTMeasDataC& data) : SDI::OPTMeasDataC(data) {}

    /// The configuration in force; false when not readable.
    bool Get();
    /// Sends the whole configuration and notifies SensorC::GetConfigSubject.
    bool Activate();
    /// For whoever had changed it for a while: as Activate, and an instrument that is silent takes it over once it
    /// answers.
    void GiveBack();
    /// As GiveBack; the other settings may have been changed meanwhile and stay.
    static void GiveBackDistanceMode(int mode);

    // False when the instrument cannot do it; the old value stays.
    bool SetEDMMode(int mode);
    bool SetEdmModeTracking() { return SetEDMMode(EM_Tracking); }
    bool SetEDMKind(int kind);
    bool SetATRMode(int mode);
    /// By internal name, whatever the case; sets type and constant too.
    bool SetReflector(const wchar_t* name);
    /// 11 when the measurement gives a point with height, seen from a station of this height; else 0.
    int ComputePosition(double stationHeight) const;
    bool IsReflectorless() const { return GetEDMKind() == EK_RL || GetEDMKind() == EK_LongRange; }

private:
    /// Without a prism there is no rod: its height is 0 until the next prism.
    void TakeKind(int kind);
};

}  // namespace TPI
