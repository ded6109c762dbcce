#pragma once

#include "STO_StoGpsStakeoutModel.h"

namespace CPI {
class ArchiveC;
}

namespace QKP {

/// All settings of the application. The bases hold those of the host's stakeout.
class ConfigModelC : public STO::GPS::StoGpsConfigModelC {
public:
    /// At the notifier.
    enum EventT {
        CE_ZonesChanged = 5001,
        CE_LinesChanged = 5002,  ///< while staking; the application stores them
    };

    /// Edited on the settings screen.
    struct ZoneSettingsT {
        bool m_bKeepOutline = false;      ///< show what a zone was before its buffer
        bool m_bZoneControlCheck = true;  ///< of each target
        bool m_bNavigationCheck = true;   ///< of the own position
        bool m_bInsideMessage = true;
        double m_dNavigationRadius = 3000.0;  ///< half side of the square whose zones are watched
        int m_nMaxNavigationZones = 300;

        bool operator==(const ZoneSettingsT&) const = default;
    };

    /// Edited before and while staking.
    struct LineSettingsT {
        bool m_bUseTracks = false;
        StringC m_strTrack;         ///< what the ids of its points begin with
        int m_nTrackDirection = 0;  ///< 1: from the highest id down
        bool m_bReserved = false;   ///< kept for the record
        bool m_bLineWidthReminder = false;
        int m_nReminderMode = 0;  ///< 0 after a number of points, 1 after a distance
        double m_dReminderDistance = 30.0;
        unsigned short m_nReminderPoints = 2;
        double m_dDefaultLineWidth = 2.0;
        bool m_bAppendWidthText = false;
        StringC m_strWidthText;
        StringC m_strOffsettingAnnotation = L"OFFSET";
        bool m_bAppendAnnotationText = false;
        StringC m_strAnnotationText;
        double m_dAzimuthCorrection = 0.0;  ///< radians
    };

    ConfigModelC();

    /// The record of the settings screen; without an archive, or from a damaged one, the defaults.
    void ReadSettings(CPI::ArchiveC* archive);
    void WriteSettings(CPI::ArchiveC& archive);

    ZoneSettingsT m_zones;
    LineSettingsT m_lines;
    short m_nOffsetCheck = 1;  ///< 0: ask for a note when the staked point is off
};

}  // namespace QKP
