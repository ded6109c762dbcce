/*
 * Changes a measuring configuration and puts it in force, and keeps kind, reflector and rod
 * consistent meanwhile. The setters work on this object alone; PutInForce copies it to the sensor
 * and notifies. SetEDMKind and SetReflector both go through ChangeKind, which sets the rod aside
 * when the prism goes and brings its height back when a prism returns. Pack and Unpack turn the
 * record into bytes and back, with a check of the kind.
 */
#include "TPI_MeasData.h"

#include "GMP_Undefined.h"
#include "ODM_DbData.h"
#include "SIM_World.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Reflectors.h"
#include "TPI_Sensor.h"

#include <stdexcept>

namespace TPI {
namespace {

// Without an instrument everything counts as possible, so a configuration can be prepared before
// one is connected.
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
    PutInForce();
    return true;
}

void MeasDataC::PutInForce()
{
    SensorC* const sensor = Sensor();
    sensor->FollowWorld();
    sensor->m_config = *this;
    sensor->m_config.Clear();
    // Notified after the copy is complete, so observers that ask the sensor find the new
    // configuration.
    sensor->m_configSubject.Notify(0);
    sensor->m_settingsSubject.Notify(0);
}

bool MeasDataC::SetEDMMode(int mode)
{
    // Only the precise mode depends on the instrument here; other modes are taken as they come.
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
        // The rod that was set aside comes first; if REFLECTORS does not know its name, the round
        // prism steps in. SetReflector changes the kind as well, so ChangeKind is not called here.
        return SetReflector(GetRodReflector().c_str()) ||
               SetReflector(FindReflector(ReflectorConfigC::RT_Round)->m_szName);
    }
    ChangeKind(kind);
    return true;
}

// Acts only on a change between prism and no prism. From a prism at 1.80 to EK_RL, the rod keeps
// 1.80 and the height becomes 0; on to EK_LongRange nothing more happens, or the 0 would overwrite
// the rod; back to EK_IR the height is 1.80 again.
void MeasDataC::ChangeKind(int kind)
{
    // Has to be read before the kind changes below.
    const bool wasReflectorless = IsReflectorless();
    OPTMeasDataC::SetEDMKind(kind);
    if (IsReflectorless() && !wasReflectorless) {
        PutRodAside();
    } else if (wasReflectorless && !IsReflectorless()) {
        SetReflectorHeight(GetRodHeight(), DS_UserSpecified);
    }
}

void MeasDataC::PutRodAside()
{
    // Name and height must be saved before the height is set to 0.
    SetRodReflector(GetReflectorName());
    SetRodHeight(GetReflectorHeight());
    SetReflectorHeight(0.0F, DS_UserSpecified);
}

void MeasDataC::TakeTargetOf(const SDI::OPTMeasDataC& other)
{
    // The base class's setter avoids ChangeKind: the rod is copied from the other record below,
    // not derived from this one.
    OPTMeasDataC::SetEDMKind(other.GetEDMKind());
    SetReflectorName(other.GetReflectorName());
    SetReflectorType(other.GetReflectorType());
    SetReflectorConstant(other.GetReflectorConstant());
    SetReflectorHeight(other.GetReflectorHeight(), other.GetReflectorHeightSource());
    SetRodReflector(other.GetRodReflector());
    SetRodHeight(other.GetRodHeight());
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
            // Must come before the name is set, because PutRodAside still reads the old
            // reflector's name. For a prism after reflectorless work it also restores the rod's
            // height.
            ChangeKind(reflector.m_iType == ReflectorConfigC::RT_None ? EK_RL : EK_IR);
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
    // True only when all the given bits are set, not just one of them.
    const auto has = [this](unsigned bits) { return (GetValidity() & bits) == bits; };
    // Hz with zenith angle and slope distance gives 11, and so does Hz with horizontal distance
    // and height difference. Hz and zenith angle alone give 0, as does an undefined station
    // height.
    const bool isEnough =
        has(VF_Hz) && (has(VF_V | VF_SlopeDistance) || has(VF_HorizontalDistance | VF_HeightDifference));
    return isEnough && !GMP::IsNAN(stationHeight) ? withHeight : 0;
}

std::string MeasDataC::Pack() const
{
    return ODM::PackData(static_cast<const SDI::OPTMeasDataC&>(*this));
}

MeasDataC MeasDataC::Unpack(const std::string& bytes)
{
    MeasDataC config(ODM::UnpackData<SDI::OPTMeasDataC>(bytes));
    // Bytes may unpack and still hold no usable kind, so values outside the known range are
    // refused before the kind is relied on below.
    if (config.GetEDMKind() <= EK_Unknown || config.GetEDMKind() > EK_LongRange) {
        throw std::runtime_error("These are no settings of a total station");
    }
    // In earlier versions the rod's height stayed in force.
    if (config.IsReflectorless() && config.GetRodReflector().IsEmpty()) {
        // The empty rod name tells such data apart. A height of 1.80 moves to the rod and 0 comes
        // into force; the name that PutRodAside saves is that of the reflectorless target, so the
        // next line replaces it with the round prism.
        config.PutRodAside();
        config.SetRodReflector(FindReflector(ReflectorConfigC::RT_Round)->m_szName);
    }
    return config;
}

}  // namespace TPI
