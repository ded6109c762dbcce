#include "TPI_MeasData.h"

#include "GMP_Undefined.h"
#include "SIM_World.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Reflectors.h"
#include "TPI_Sensor.h"

namespace TPI {
namespace {

bool CanDo(unsigned capability)
{
    const SIM::WorldC& world = SIM::WorldC::Get();
    return !world.IsConnected(SIM::SE_Opt) || (world.GetCapabilities() & capability) != 0;
}

bool IsReachable(const char* call)
{
    SIM::WorldC& world = SIM::WorldC::Get();
    return world.IsConnected(SIM::SE_Opt) && !world.IsRefused(call);
}

}  // namespace

bool MeasDataC::Get()
{
    if (!IsReachable("MeasConfig.Get")) {
        return false;
    }
    Sensor()->FollowWorld();
    SDI::OPTMeasDataC::operator=(Sensor()->m_config);
    return true;
}

bool MeasDataC::Activate()
{
    if (!IsReachable("MeasConfig.Activate")) {
        return false;
    }
    GiveBack();
    return true;
}

void MeasDataC::GiveBack()
{
    SensorC* const sensor = Sensor();
    sensor->FollowWorld();
    sensor->m_config = *this;
    sensor->m_config.Clear();
    sensor->m_configSubject.Notify(0);
    sensor->m_settingsSubject.Notify(0);
}

void MeasDataC::GiveBackDistanceMode(int mode)
{
    MeasDataC config = Sensor()->GetConfig();
    config.OPTMeasDataC::SetEDMMode(mode);
    config.GiveBack();
}

bool MeasDataC::SetEDMMode(int mode)
{
    if (mode == EM_Precise && !CanDo(InstrumentInfoC::DC_Precise)) {
        return false;
    }
    OPTMeasDataC::SetEDMMode(mode);
    return true;
}

bool MeasDataC::SetEDMKind(int kind)
{
    if ((kind == EK_RL || kind == EK_LongRange) && !SIM::WorldC::Get().HasFeature(0)) {
        return false;
    }
    // "Reflectorless" is the reflector of the other kind: its constant would stay in force at the prism.
    if (kind == EK_IR && GetReflectorType() == ReflectorConfigC::RT_None) {
        const wchar_t* const rod = GetRodReflector().c_str();
        return SetReflector(rod) || SetReflector(FindReflector(ReflectorConfigC::RT_Round)->m_szName);
    }
    TakeKind(kind);
    return true;
}

void MeasDataC::TakeKind(int kind)
{
    const bool wasReflectorless = IsReflectorless();
    OPTMeasDataC::SetEDMKind(kind);
    if (IsReflectorless() && !wasReflectorless) {
        SetRodReflector(GetReflectorName());
        SetRodHeight(GetReflectorHeight());
        SetReflectorHeight(0.0F, DS_UserSpecified);
    } else if (!IsReflectorless() && wasReflectorless && !GetRodReflector().IsEmpty()) {
        SetReflectorHeight(GetRodHeight(), DS_UserSpecified);
    }
}

bool MeasDataC::SetATRMode(int mode)
{
    if (mode != AM_Off && !CanDo(InstrumentInfoC::DC_TargetRecognition)) {
        return false;
    }
    OPTMeasDataC::SetATRMode(mode);
    return true;
}

bool MeasDataC::SetReflector(const wchar_t* name)
{
    const StringC wanted(name);
    for (const ReflectorT& reflector : REFLECTORS) {
        if (wanted.CompareNoCase(reflector.m_szName) == 0) {
            TakeKind(reflector.m_iType == ReflectorConfigC::RT_None ? EK_RL : EK_IR);
            SetReflectorName(reflector.m_szName);
            SetReflectorType(reflector.m_iType);
            SetReflectorConstant(reflector.m_dConstant);
            return true;
        }
    }
    return false;
}

int MeasDataC::ComputePosition(double stationHeight) const
{
    constexpr int withHeight = 11;
    const auto has = [this](unsigned bits) { return (GetValidity() & bits) == bits; };
    const bool isEnough =
        has(VF_Hz) && (has(VF_V | VF_SlopeDistance) || has(VF_HorizontalDistance | VF_HeightDifference));
    return isEnough && !GMP::IsNAN(stationHeight) ? withHeight : 0;
}

}  // namespace TPI
