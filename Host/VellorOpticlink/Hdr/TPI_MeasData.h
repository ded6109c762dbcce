#pragma once

#include "API_Export.h"
#include "SDI_OPTMeasData.h"

#include <string>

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
    /// As Activate, and an instrument that is silent takes it over once it answers.
    void PutInForce();

    // False when the instrument cannot do it; the old value stays.
    bool SetEDMMode(int mode);
    bool SetEdmModeTracking() { return SetEDMMode(EM_Tracking); }
    bool SetEDMKind(int kind);
    bool SetATRMode(int mode);
    /// By internal name, whatever the case; sets type and constant too.
    bool SetReflector(const wchar_t* name);
    bool IsReflectorless() const { return GetEDMKind() == EK_RL || GetEDMKind() == EK_LongRange; }
    /// The prism with its height, or that there is none, and the rod that waits. The other settings stay.
    void TakeTargetOf(const SDI::OPTMeasDataC& other);
    /// 11 when the measurement gives a point with height, seen from a station of this height; else 0.
    int ComputePosition(double stationHeight) const;

    std::string Pack() const;
    /// Throws when it is damaged.
    static MeasDataC Unpack(const std::string& bytes);

private:
    void ChangeKind(int kind);
    /// Without a prism there is no rod: it waits with its prism and its height for the next one.
    void PutRodAside();
};

}  // namespace TPI
