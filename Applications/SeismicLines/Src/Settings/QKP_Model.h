#pragma once

#include "ABL_JobHelperRef.h"
#include "QKP_Tracks.h"
#include "QKP_ZonesDataFile.h"
#include "STO_StoGpsStakeoutModel.h"

#include <memory>
#include <vector>

namespace QKP {

class ConfigModelC;
class ZonesListIteratorC;

/// A row of a list of zones, and the zone's item on the map.
struct ZoneIndex {
    int iListId = -1;
    int iItemId = -1;
};

/// Where the surveyor stands, seen from the target.
struct OffsetsT {
    double m_dAlong;   ///< positive: beyond it
    double m_dAcross;  ///< positive: right of the line
};

/// What all screens of the application share, on top of the host's stakeout.
class QuakepinModelC : public STO::GPS::StoGpsStakeoutModelC {
public:
    explicit QuakepinModelC(ConfigModelC* config);
    ~QuakepinModelC() override;

    ConfigModelC* GetConfigModel() const;

    /// The one in use now. The target stays unless it was of another job.
    void OpenControlJob();
    /// As the settings want them; null when they can't be read.
    std::shared_ptr<const ZoneSetC> GetZones();
    /// Makes the list that targets are tested with, when the settings want it.
    /// @param discard the present one is outdated
    /// @return false when the zones can't be read
    bool UpdateControlTestZones(bool discard);
    /// Writes m_vecControlInsideZones; true when the place, in the job's grid, lies in a zone.
    bool IsInsideControlZones(const SDI::PositionC& place);

    ABL::JobHelperRefC m_oControlJob;  ///< with the points to stake

    // Zones.
    ZonesDataFileC m_zonesFile;
    ZoneSourceT::KindT m_eZoneFileType = ZoneSourceT::ZK_Shapefile;
    int m_eZoneFileDevice;
    StringC m_strZoneFileName;         ///< chosen last, without folder and extension
    StringC m_strZoneSource;           ///< name of the one in use, as title
    bool m_bZonesActive = true;        ///< false when the user goes on without
    bool m_bZoneWarningShown = false;  ///< the user looks at the zones that he was warned of
    SDI::PositionC m_oNavigationTestPos;
    SDI::PositionC m_oNavigationListPos;  ///< around which the zones nearby were looked for
    std::vector<ZoneIndex> m_vecNavigationInsideZones;
    std::vector<ZoneIndex> m_vecHighlightedZones;
    std::vector<ZoneIndex> m_vecControlInsideZones;
    ZonesListIteratorC* m_poZonesListIter = nullptr;  ///< on a zones screen, which owns it
    std::unique_ptr<ZonesListIteratorC> m_poControlTestZonesListIter;
    std::unique_ptr<ZonesListIteratorC> m_poNavigationTestZonesListIter;

    // Tracks.
    TracksT m_tracks;
    StringC m_strNearestPoint;

    // Line width.
    int m_nLineCounter = 0;  ///< points since the last reminder
    SDI::PositionC m_oReminderPos;

    // Offset page.
    std::optional<OffsetsT> m_offsets;
    double m_dLineAzimuth = 0.0;
    double m_dUncorrectedAzimuth = 0.0;
    std::optional<double> m_slopeDistance;
    SDI::PositionC m_oSlopeToPointPos;  ///< in the grid; empty without one

private:
    StringC m_strControlJob;  ///< path of the one opened last
};

}  // namespace QKP
