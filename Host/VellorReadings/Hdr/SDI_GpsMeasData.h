/*
 * Keeps what a receiver reported beside one position: the time, the quality figures, the satellite
 * counts and the antenna. The setters shown inline only store, so week and milliseconds have to be
 * set as a pair. Satellite counts for all systems together are asked for as system 0, through the
 * same method that answers for a single one.
 */
#pragma once

#include "API_Export.h"
#include "SDI_Antenna.h"

namespace SDI {

/// Receiver data that belong to one GNSS position.
class VELLOR_EXPORT GpsMeasDataC {
public:
    enum SystemT { GS_Gps = 1, GS_Glonass = 2, GS_Galileo = 3, GS_BeiDou = 4 };
    struct SatellitesT {
        // Zero is a real answer, no satellite used, so it can't stand for a missing one.
        int m_iUsed = -1;  ///< -1: the receiver does not say
        int m_iTracked = -1;
    };

    int GetWeek() const { return m_iWeek; }
    void SetWeek(int week) { m_iWeek = week; }
    /// Of the week.
    unsigned GetMilliseconds() const { return m_uMilliseconds; }
    // A week has 604,800,000 ms; nothing here carries an excess into the week.
    void SetMilliseconds(unsigned milliseconds) { m_uMilliseconds = milliseconds; }
    /// Days.
    double GetDuration() const { return m_dDuration; }
    // A caller with seconds divides by 86400 first: 30 s is about 0.000347.
    void SetDuration(double duration) { m_dDuration = duration; }
    int GetCount() const { return m_iCount; }
    void SetCount(int count) { m_iCount = count; }
    bool IsPhaseProcessed() const { return m_bPhaseProcessed; }
    void SetPhaseProcessed(bool phaseProcessed) { m_bPhaseProcessed = phaseProcessed; }
    /// 0 none.
    unsigned GetReferenceStationId() const { return m_uReferenceStationId; }
    void SetReferenceStationId(unsigned referenceStationId) { m_uReferenceStationId = referenceStationId; }

    /// False without them.
    bool GetDop(double& h, double& v, double& t, double& p, double& g) const;
    void SetDop(double h, double v, double t, double p, double g);

    /// Of all systems; false when the receiver does not say.
    bool GetSatellites(int& used, int& available) const { return GetSatellites(0, used, available); }
    bool GetSatellites(int system, int& used, int& tracked) const;
    /// System 0: all.
    void SetSatellites(int system, int used, int tracked);

    AntennaC& GetAntenna() { return m_antenna; }
    const AntennaC& GetAntenna() const { return m_antenna; }
    // Takes over height and offset together, whereas SetHeight on the antenna shifts the offset.
    void SetAntenna(const AntennaC& antenna) { m_antenna = antenna; }

private:
    int m_iWeek = 0;
    unsigned m_uMilliseconds = 0;
    double m_dDuration = 0.0;
    int m_iCount = 0;
    bool m_bPhaseProcessed = false;
    unsigned m_uReferenceStationId = 0;
    double m_dop[5] = {};
    bool m_bDop = false;
    // The SystemT values 1 to 4 fit the slots after 0, so a further system needs a longer array.
    SatellitesT m_satellites[5];  ///< all, then by system
    AntennaC m_antenna;
};

}  // namespace SDI
