/*
 * Copies setup, correction and calibration between the caller's objects and the simulated
 * instrument. Get and Activate fail while the instrument is not connected or the world refuses the
 * call; GiveBack makes no such check and writes straight to the sensor.
 */
#include "SIM_World.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

namespace TPI {
namespace {

bool IsReachable(const char* call)
{
    SIM::WorldC& world = SIM::WorldC::Get();
    return world.IsConnected(SIM::SE_Opt) && !world.IsRefused(call);
}

}  // namespace

bool InstrumentSetupC::Get()
{
    const bool isReachable = IsReachable("Setup.Get");
    Sensor()->FollowWorld();
    // With the instrument out of reach this object becomes empty and does not keep its former
    // content.
    SDI::OPTSetupDataC::operator=(isReachable ? Sensor()->m_setup : SDI::OPTSetupDataC());
    return GetSetupStatus() != ISS_NullState;
}

bool InstrumentSetupC::Activate()
{
    if (!IsReachable("Setup.Activate")) {
        return false;
    }
    GiveBack();
    return true;
}

void InstrumentSetupC::GiveBack()
{
    // A name or coordinates are enough: an unnamed station at 0, 0, 0 is set, while a setup with
    // neither clears the station.
    const bool isStation = !GetStationId().IsEmpty() || GetStationPosition().GetNumOfDimensions() > 0;
    SetSetupStatus(isStation ? ISS_Set : ISS_NullState);
    // Comes before the assignment, or a pending reset would overwrite it later.
    Sensor()->FollowWorld();
    Sensor()->m_setup = *this;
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
    Sensor()->FollowWorld();
    Sensor()->m_correction = *this;
    Sensor()->m_correction.SetEmpty(false);
    return true;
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
