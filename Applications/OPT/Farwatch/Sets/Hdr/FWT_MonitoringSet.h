#pragma once

#include "FWT_PositionSet.h"

#include <vector>

namespace FWT {

/// A set that is measured again and again.
class MonitoringSet : public PositionSet {
public:
    enum MeasModeT { MM_Standard = 1, MM_Fast = 2, MM_SynchroTrack = 3 };
    static constexpr int MAX_MASTERS = 15;

    static std::shared_ptr<MonitoringSet> Create() { return std::make_shared<MonitoringSet>(); }

    /// What a master has moved, all others have too. Only when aiming follows the last positions.
    bool GetAsSolid() const { return m_bAsSolid && GetPositToLast(); }
    void SetAsSolid(bool on) { m_bAsSolid = on; }
    /// Tell when a position has moved further than the blunder limit, and don't follow it there.
    bool GetUseBlander() const { return m_bUseBlander; }
    void SetUseBlander(bool on) { m_bUseBlander = on; }
    float GetBlander() const { return m_fBlander; }  ///< metres
    void SetBlander(float metres) { m_fBlander = metres; }
    int GetMeasureMode() const { return m_iMeasureMode; }
    void SetMeasureMode(int mode) { m_iMeasureMode = mode; }
    bool IsTracking() const { return m_iMeasureMode == MM_SynchroTrack; }
    /// It keeps the telescope on one prism, and may still have to be chosen.
    bool CanBeTracked() const { return GetCollection()->Count() <= 1 && !GetUseTwoFaces(); }
    int GetLowVisMode() const { return m_iLowVisMode; }
    void SetLowVisMode(int mode) { m_iLowVisMode = mode; }
    /// Keep what was sent to the office, to send it again after a restart.
    bool GetBackupOn() const { return m_bBackupOn; }
    void SetBackupOn(bool on) { m_bBackupOn = on; }
    /// A cycle begins every so many seconds; otherwise one follows the other.
    bool GetSleepOn() const { return m_bSleepOn; }
    void SetSleepOn(bool on) { m_bSleepOn = on; }
    int GetSleepSeconds() const { return m_iSleepSeconds; }
    void SetSleepSeconds(int seconds) { m_iSleepSeconds = seconds; }
    AlignmentAzimuth GetAlignmentAz() const { return m_alignmentAz; }
    void SetAlignmentAz(const AlignmentAzimuth& azimuth) { m_alignmentAz = azimuth; }

    void SetMaster(const StringC& positionName, bool master);
    bool IsMasterReflector(const StringC& positionName) const;
    StringC GetMasterReflects() const;  ///< names with commas between them
    void SetMasterReflects(const StringC& names);
    void DropMissingMasters();  ///< those that are no positions of the set

private:
    std::vector<StringC> m_MasterCollection;
    bool m_bBackupOn = true;
    bool m_bAsSolid = false;
    bool m_bUseBlander = false;
    float m_fBlander = 0.5F;
    int m_iMeasureMode = MM_Standard;
    int m_iLowVisMode = 0;
    bool m_bSleepOn = false;
    int m_iSleepSeconds = 60;
    AlignmentAzimuth m_alignmentAz;
};

}  // namespace FWT
