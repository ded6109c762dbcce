/*
 * Carries station setup, corrections and axis errors between value objects and the instrument.
 * Activate checks that the instrument answers and then calls PutInForce, which writes to the
 * sensor without that check and notifies the settings subject last, when the new values are in
 * place. FollowWorld comes before the sensor's members are compared, copied or replaced. The axis
 * errors are only read, straight from SIM::WorldC.
 */
#include "TPI_InstrumentSetup.h"

#include "ABL_AppSystemInfo.h"
#include "ODM_DbData.h"
#include "SIM_World.h"
#include "TPI_Correction.h"
#include "TPI_Packing.h"
#include "TPI_Sensor.h"

namespace TPI {
namespace {

bool IsReachable(const char* call)
{
    SIM::WorldC& world = SIM::WorldC::Get();
    return world.IsConnected(SIM::SE_Opt) && !world.IsRefused(call);
}

// Other fields may differ: a changed copy of the setup in force still counts as the same station.
bool IsSameStation(const SDI::OPTSetupDataC& a, const SDI::OPTSetupDataC& b)
{
    return a.GetTime() == b.GetTime() && a.GetStationId() == b.GetStationId() &&
           a.GetStationPosition() == b.GetStationPosition();
}

StringC GetPresentJobName()
{
    return ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
}

std::vector<StringC> GetPresentJob()
{
    const StringC name = GetPresentJobName();
    return name.IsEmpty() ? std::vector<StringC>() : std::vector{name};
}

}  // namespace

bool InstrumentSetupC::Get()
{
    const bool isReachable = IsReachable("Setup.Get");
    Sensor()->FollowWorld();
    // Assigns the base part only, so m_jobs stays as it was; PutInForce fills an empty list. When
    // the instrument is unreachable, the old setup is replaced by an empty one.
    SDI::OPTSetupDataC::operator=(isReachable ? Sensor()->m_setup : SDI::OPTSetupDataC());
    return GetSetupStatus() != ISS_NullState;
}

bool InstrumentSetupC::Activate()
{
    if (!IsReachable("Setup.Activate")) {
        return false;
    }
    PutInForce();
    return true;
}

void InstrumentSetupC::PutInForce()
{
    SensorC* const sensor = Sensor();
    // Either one is enough: a station with an id but no coordinates is set, too.
    const bool isStation = !GetStationId().IsEmpty() || GetStationPosition().GetNumOfDimensions() > 0;
    SetSetupStatus(isStation ? ISS_Set : ISS_NullState);
    sensor->FollowWorld();
    // Must follow FollowWorld and precede the assignment below, since it compares with the setup
    // still in force. A list that is already filled, as after Unpack, is kept.
    if (m_jobs.empty()) {
        // Applications change copies of its data.
        m_jobs = IsSameStation(*this, sensor->m_setup) ? sensor->m_setup.m_jobs : GetPresentJob();
    }
    sensor->m_setup = *this;
    sensor->m_settingsSubject.Notify(0);
}

void InstrumentSetupC::EndDoubt()
{
    // Removes all empty names, however often SetInDoubt was called. A doubtful list with job A
    // keeps A; one with nothing but the doubt gets the present job; a list without doubt stays,
    // even when empty.
    if (std::erase(m_jobs, StringC()) > 0 && m_jobs.empty()) {
        m_jobs = GetPresentJob();
    }
}

std::string InstrumentSetupC::Pack() const
{
    // The cast leaves out m_jobs, which therefore follow as an array of their own. The empty name
    // that marks a doubt is packed with them, so the doubt survives.
    nlohmann::json packed = {{"setup", ToBinary(ODM::PackData(static_cast<const SDI::OPTSetupDataC&>(*this)))},
                             {"jobs", nlohmann::json::array()}};
    for (const StringC& job : m_jobs) {
        packed["jobs"].push_back(job.ToUtf8());
    }
    return ToBytes(packed);
}

InstrumentSetupC InstrumentSetupC::Unpack(const std::string& bytes)
{
    // Bytes that are not valid CBOR throw here, and a missing key throws in at().
    const nlohmann::json packed = nlohmann::json::from_cbor(bytes);
    InstrumentSetupC setup(ODM::UnpackData<SDI::OPTSetupDataC>(FromBinary(packed.at("setup"))));
    for (const nlohmann::json& job : packed.at("jobs")) {
        setup.m_jobs.emplace_back(job.get<std::string>());
    }
    return setup;
}

bool CorrectionC::Get()
{
    if (!IsReachable("Correction.Get")) {
        return false;
    }
    Sensor()->FollowWorld();
    SDI::OPTCorrectionC::operator=(Sensor()->m_correction);
    return true;
}

bool CorrectionC::Activate()
{
    if (!IsReachable("Correction.Activate")) {
        return false;
    }
    PutInForce();
    return true;
}

void CorrectionC::PutInForce()
{
    Sensor()->FollowWorld();
    Sensor()->m_correction = *this;
    // Marks the sensor's copy only; this object keeps its own flag.
    Sensor()->m_correction.SetEmpty(false);
    Sensor()->m_strCorrectionJob = GetPresentJobName();
    Sensor()->m_settingsSubject.Notify(0);
}

bool CalibrationC::Get()
{
    if (!IsReachable("Calibration.Get")) {
        return false;
    }
    double collimation = 0.0, index = 0.0, tiltingAxis = 0.0;
    SIM::WorldC::Get().GetAxisErrors(collimation, index, tiltingAxis);
    *this = CalibrationC();
    SetHzCollimation(collimation);
    SetVerticalIndex(index);
    SetTiltingAxis(tiltingAxis);
    return true;
}

}  // namespace TPI
