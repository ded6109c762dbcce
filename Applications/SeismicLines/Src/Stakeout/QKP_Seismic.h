#pragma once

#include "GMP_Undefined.h"
#include "GUI_Timer.h"
#include "OBS_Observer.h"
#include "QKP_Model.h"
#include "STO_GpsStakeoutController.h"

#include <utility>

namespace QKP {

class SeismicOffsetPageDialogC;
class SeismicStakePageDialogC;

/// Stakes along tracks, watches the exclusion zones and writes what the crew has to know into the staked points.
class QuakepinControllerC : public STO::GPS::GpsStakeoutControllerC {
public:
    enum ControllerT {
        CTL_ControlInsideZone = 100,
        CTL_StakeInsideZone = 101,
        CTL_DefaultLineWidth = 102,
        CTL_OffsettingAnnotation = 103,
        CTL_AzimuthCorrection = 104,
    };

    QuakepinControllerC(GUI::ApplicationC* application, ConfigModelC* config, QuakepinModelC* model);
    ~QuakepinControllerC() override;

    QuakepinModelC& GetSeismicModel() const;

    /// Another point was chosen, by whom ever: computes the line's azimuth and tests the point against the zones.
    void OnTargetChosen();
    /// From here on the other way, and what came before comes next.
    void ReverseDirection();
    void OpenAzimuthCorrection();

    void OnStakeoutStarted(int a, int b) override;
    void OnStakeCalculated() override;
    void RefreshDialog() override;
    bool BuildOrientationLine() override;
    void OnAppEvent(int event, int payload) override;
    void CheckStakeDeviation(int value) override;
    bool FindNextPoint(const SDI::PositionC& position, bool onlyUnstaked, ODM::DbTechnicalPointRefC& point) override;
    bool OnMapSelection(int id, int type) override;
    bool StorePoint() override;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    enum AnnotationT { AN_Offset = 0, AN_Zones = 1, AN_LineWidth = 3 };  ///< of a staked point
    enum IconT { IC_None, IC_NoPeg, IC_WarningOff };
    using LegT = std::pair<unsigned, double>;  ///< the target, and the line's azimuth there

    // Zones around the surveyor.
    void CheckNavigationZones(int = 0, int = 0);
    /// Makes the list of zones nearby anew when the place lies too far from the present one's centre. False when the
    /// zones can't be read; then the stakeout closes.
    bool UpdateNavigationTestZones(const SDI::PositionC& place, bool force);
    bool LoadNavigationZones();
    void EndUnwatched();
    void OnUnwatched(int = 0, int = 0);
    void RemoveNavigationZones();
    void ReduceRadius();
    void UpdateHighlightedZones(const std::vector<ZoneIndex>& inside);
    void ColourZone(const ZoneIndex& zone, const char* colour);
    void ShowInsideMessage(const std::vector<ZoneIndex>& inside);
    void ShowZoneIcon(IconT icon);

    // Zones of the target.
    void CheckControlZones(int = 0, int = 0);
    void RunDeferredCheck();

    // A store.
    void StoreAgain(int = 0, int = 0);
    bool AskToStore(const std::vector<ZoneIndex>& inside);
    void LogStoredPoint() const;
    void RemoveFormerNote(int index);
    bool IsOffsetChecked() const;
    /// Of the settings, as they go with the point.
    StringC GetOffsetNote() const;
    StringC GetLineWidth() const;
    void LineWidthStep();
    /// Changes what went with the point.
    bool WriteAnnotation(int index, const StringC& text);

    // Tracks.
    bool IsLineMode() const;
    void ShowTracks();
    /// This one and those beside it; without points when the job can't be read.
    TracksT ReadTracks(const StringC& track) const;
    /// False when the zones around them can't be read; then the stakeout closes.
    bool UseTracks(TracksT tracks);
    void SwitchTrack(const StringC& track, const ODM::DbTechnicalPointRefC& tapped);
    bool HasDesignChanged() const;
    void RenewTracks();
    /// The target stays without a peg, and is not proposed again.
    void PassTarget();
    bool ReverseJobOrder();
    void AlignAgain();
    /// They hold from now on, whatever happens to the battery.
    void TellLinesChanged();

    /// Shows a message with keys of its own; the key that closed it, or -1.
    int AskWithKeys(unsigned number, const StringC& text, std::initializer_list<std::pair<int, StringC>> keys);
    void OpenTool(int id, std::unique_ptr<GUI::ControllerC> tool);
    SeismicStakePageDialogC* GetStakePage() const;
    SeismicOffsetPageDialogC* GetOffsetPage() const;

    UnstakedPointsC m_unstaked;  ///< of the present track
    unsigned m_uRevision = 0;    ///< of the job, up to which the tracks have its points
    LegT m_leg{0, GMP::UNDEFINED};
    int m_nInsideWarningCount = 0;
    IconT m_eIcon = IC_None;
    bool m_bMessageOpen = false;        ///< positions and timers go on under it, and must not open another one
    bool m_bOffsettingPending = false;  ///< the point of the present store lies beside its target
    bool m_bControlCheckDeferred = false;
    ODM::DbTechnicalPointRefC m_storedPoint;  ///< which the annotations belong to

    // Run after the present event.
    OBS::SubjectC m_oControlCheckTrigger;
    OBS::SubjectC m_oStoreTrigger;
    OBS::SubjectC m_oUnwatchedTrigger;
    OBS::ObserverC m_oControlCheckCmd;
    OBS::ObserverC m_oStoreCmd;
    OBS::ObserverC m_oUnwatchedCmd;
    GUI::TimerC m_oZoneTimer;
    OBS::ObserverC m_oZoneTimerCmd;
};

}  // namespace QKP
