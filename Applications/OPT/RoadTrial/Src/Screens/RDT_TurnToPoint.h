#pragma once

#include "GMP_Point3D.h"

namespace TBL {
class MeasurementC;
}

namespace RDT {

/// Turns the telescope to each point that is to be staked, as the road settings say. Without a reflector it can go on
/// to look for the place where the beam meets the ground at that point.
class TurnToPointC {
public:
    explicit TurnToPointC(TBL::MeasurementC& station) : m_station(station) {}
    TurnToPointC(const TurnToPointC&) = delete;
    TurnToPointC& operator=(const TurnToPointC&) = delete;
    ~TurnToPointC();

    /// After any change of the setout. Nothing happens while the point to stake is the same, or moves with what was
    /// measured.
    void OnSetoutChanged();
    /// The end of a program of the station.
    void OnProgramEnded(int result);
    /// The user aims by himself.
    void Stop();

private:
    void Start();
    void Aim(double height);
    void Finish();
    void SwitchLaser(bool on);

    TBL::MeasurementC& m_station;
    GMP::Point3DC m_point;
    int m_iMeasurementsLeft = 0;
    bool m_bTurning = false;
    bool m_bLaser = false;
};

}  // namespace RDT
