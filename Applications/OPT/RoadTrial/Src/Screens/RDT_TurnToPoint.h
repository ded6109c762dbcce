#pragma once

#include "GMP_Point3D.h"

namespace TBL {
class MeasurementC;
}

namespace RDT {

/// Turns the telescope to the point to stake when the user wants that, as the road settings say. Without a reflector it
/// can go on to look for the place where the beam meets the ground at that point.
class TurnToPointC {
public:
    explicit TurnToPointC(TBL::MeasurementC& station) : m_station(station) {}
    TurnToPointC(const TurnToPointC&) = delete;
    TurnToPointC& operator=(const TurnToPointC&) = delete;
    ~TurnToPointC();

    static bool IsPossible();
    bool IsTurning() const { return m_bTurning; }

    void Start();
    /// After any change: the telescope doesn't go on to a point that is not to be staked any more.
    void OnSetoutChanged();
    /// The end of a program of the station.
    void OnProgramEnded(int result);
    /// The user aims by himself.
    void Stop();

private:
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
