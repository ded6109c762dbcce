#pragma once

#include "WP_BaseConfigModel.h"

namespace CPI {
class ArchiveC;
}

namespace WP {

// Values of the settings that are a choice. They are stored.

/// What the guidance of a stakeout is oriented to.
enum OrientateT {
    ORIENTATE_North = 0,
    ORIENTATE_Sun = 1,
    ORIENTATE_LastPoint = 2,
    ORIENTATE_DesignPoint = 3,
    ORIENTATE_Point = 4,
    ORIENTATE_Arrow = 5,      ///< the way that the user walks
    ORIENTATE_AtStation = 6,  ///< seen from the instrument
    ORIENTATE_Station = 7,    ///< seen towards the instrument
    ORIENTATE_Alignment = 8,
};
enum StakeModeT { STAKE_Polar = 0, STAKE_Orthogonal = 1 };
enum BeepDistanceT { BEEPDISTANCE_1D = 0, BEEPDISTANCE_2D = 1, BEEPDISTANCE_3D = 2 };
enum TangentPointT { TANGPNT_Hz = 1, TANGPNT_Vt = 2, TANGPNT_Hz_Vt = 3 };
enum SlopeSignT { SLOPESI_Math = 0, SLOPESI_Rel = 1, SLOPESI_RelFrom = 2 };
enum SlopeExtensionT { SLOPEEXP_No = 0, SLOPEEXP_Yes = 1, SLOPEEXP_Yes_Warning = 2 };
/// Which deviations of a staked point are checked: chainage, offset, position, height.
enum QualityCheckT {
    QUAL_ChOffHt = 1,
    QUAL_ChOff = 2,
    QUAL_PosHt = 3,
    QUAL_Pos = 4,
    QUAL_Ht = 5,
    QUAL_Other = 6,  ///< those of another application
};
enum AutoPositionT { AUTOPOS_2D = 0, AUTOPOS_3D = 1, AUTOPOS_2DMeas = 2, AUTOPOS_Advanced = 3 };
enum LaserT { LASER_Off = 0, LASER_OnPoint = 1, LASER_Search = 2 };
enum MaxIterationsT {
    MAXITE_Two = 0,
    MAXITE_Three = 1,
    MAXITE_Four = 2,
    MAXITE_Five = 3,
    MAXITE_Six = 4,
    MAXITE_Seven = 5,
    MAXITE_Eight = 6,
    MAXITE_Nine = 7,
    MAXITE_Ten = 8,
};

/// The user's settings of road stakeouts and checks. Metres on the ground.
class RoadConfigModelC : public BaseConfigModelC {
public:
    /// Controls of the configuration pages have the ids of their items. Derived models go on from 42.
    enum ItemT {
        MI_nOPTOrientateType = 1,
        MI_nGPSOrientateType = 2,
        MI_strLastPoint = 3,  ///< not stored
        MI_strDesignPoint = 4,
        MI_strOrientatePoint = 5,
        MI_nStakeModeType = 6,
        MI_bBullsEyeNearestHalfMeter = 7,
        MI_bBeepFaster = 8,
        MI_nBeepFasterDistType = 9,
        MI_dBeepStartDistance = 10,
        MI_dWorkingCorridor = 11,  ///< to each side of the centreline
        MI_bShowTangentPoint = 12,
        MI_nTangentType = 13,
        MI_nSlopeSignsType = 14,
        MI_bExtendLine = 15,
        MI_nExtendSlopesType = 16,
        MI_bApplyScaleFactor = 17,
        MI_dScaleFactor = 18,
        MI_bForceInitialIntersection = 19,
        MI_bCalcChainAlongChord = 21,
        MI_dChainCalcChordLength = 22,
        MI_ShowPointIdInOffsets = 23,
        MI_ShowStakeChainageInOffsets = 24,
        MI_bQualityCheck = 25,
        MI_nQualityCheckType = 26,
        // Deviations are checked unless the limit is empty.
        MI_dChainageLimit = 27,
        MI_dOffsetLimit = 28,
        MI_dPositionLimit = 29,
        MI_bUseManualHeight = 30,
        MI_dHeightLimitUp = 31,
        MI_dHeightLimitDown = 32,
        MI_bShowDisplayMask = 33,
        MI_bUpdateOnlyIsDistance = 34,
        MI_nAutoPositionType = 35,
        MI_dAutoPositLimit = 36,
        MI_dAutoPositHgtLimit = 37,
        MI_dAutoPositChainLimit = 38,
        MI_dAutoPositOffsetLimit = 39,
        MI_nAutoPositLayerOn = 40,
        MI_nAutoPositIterationsMax = 41,
    };

    /// Notifications of the subject; the data is 0 unless stated.
    enum NotificationT {
        RC_ExtendLine = 5007,  ///< data: 1 when lines are extended
        RC_DisplayMask = 5008,
        RC_Orientation = 5009,
        RC_StakeMode = 5010,
        RC_Beep = 5015,
        RC_Recalculate = 5018,
        RC_WorkingCorridor = 5020,
        RC_Edited = 5021,  ///< the user has left the configuration with changes
        RC_ScaleFactor = 5022,
        RC_ManualHeight = 5026,
        RC_ChordChainage = 5027,
        RC_OffsetTexts = 5028,
    };

    RoadConfigModelC();

    void Init() override;
    /// The information pages of the setout methods, too.
    bool LoadConfigData() override;
    /// All that Load reads.
    void Save(CPI::ArchiveC& archive) const;

    /// The item that orients the guidance with the sensor in use.
    static ItemT GetOrientationItem();
    short GetOrientation() const;  ///< an OrientateT
    /// Of the point that the guidance is oriented to; empty when it is none.
    StringC GetOrientationPointName() const;

    /// Whether deviations are compared with this limit, be it empty or not.
    bool IsLimitInUse(int limit) const;
    /// Undefined for one that is not in use or empty.
    double GetLimit(int limit) const;

    /// Of the screens, never stored.
    bool AreAllXSectionLayersVisible() const { return m_bAllLayersVisible; }
    void SetAllXSectionLayersVisible(const bool& visible) { m_bAllLayersVisible = visible; }

    OBS::SubjectC* GetSubject() { return &m_subject; }

protected:
    /// False only for null. Leaves the archive behind the road settings.
    bool Load(CPI::ConfigSetArchiveC* archive) override;

private:
    OBS::SubjectC m_subject;
    bool m_bAllLayersVisible = false;
};

/// A receiver measures, not a total station: the guidance then has an orientation of its own.
bool IsGpsSensorActive();

}  // namespace WP
