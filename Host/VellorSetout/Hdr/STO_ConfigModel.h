#pragma once

#include "ABL_AppConfigModel.h"
#include "API_Export.h"
#include "API_String.h"
#include "OBS_Subject.h"

#include <array>

namespace STO {

/// Settings of a stakeout; made and stored by the application. Values ending in `Use` are 0 for on and 1 for off.
class VELLOR_EXPORT ConfigModelC : public ABL::AppConfigModelC {
public:
    enum OrientationT {
        OT_Automatic = 0,   ///< direction of walking; with the total station towards the instrument
        OT_LastStaked = 1,  ///< the point staked last
        OT_North = 2,
        OT_Point = 3,      ///< of the stakeout job
        OT_MeasPoint = 4,  ///< of the measurement job
        OT_Line = 5,       ///< of the stakeout job
        OT_MeasLine = 6,   ///< of the measurement job
        OT_Walking = 9,
    };
    enum StorePtIDMethodT { SPM_Target = 0, SPM_Prefix = 1, SPM_Suffix = 2 };
    enum DistTypeT { DT_Plan = 0, DT_Space = 1, DT_Height = 2 };
    enum StakeModeT {
        SM_Polar = 0,       ///< the way is shown as direction and distance
        SM_Orthogonal = 1,  ///< as the steps ahead and to the side
    };

    ConfigModelC();
    ~ConfigModelC() override;

    /// On: the screen has a page with the display mask.
    short GetMaskUse() const { return m_nMaskUse; }
    void SetMaskUse(short use) { m_nMaskUse = use; }
    /// On: the nearest unstaked point follows a store, off: the next one in the list.
    short GetNextPointUse() const { return m_nNextPointUse; }
    void SetNextPointUse(short use) { m_nNextPointUse = use; }

    // A store that lies further off is told. The first limit is also the ring that turns green, whether checked or not.
    short GetPosCheckUse() const { return m_nPosCheckUse; }
    void SetPosCheckUse(short use) { m_nPosCheckUse = use; }
    double GetPosCheckLimit() const { return m_dPosCheckLimit; }
    void SetPosCheckLimit(double metres) { m_dPosCheckLimit = metres; }
    short GetHgtCheckUse() const { return m_nHgtCheckUse; }
    void SetHgtCheckUse(short use) { m_nHgtCheckUse = use; }
    double GetHgtCheckLimit() const { return m_dHgtCheckLimit; }
    void SetHgtCheckLimit(double metres) { m_dHgtCheckLimit = metres; }

    /// On: targets stand higher than designed by the value.
    short GetHeightValueUse() const { return m_nHeightValueUse; }
    void SetHeightValueUse(short use) { m_nHeightValueUse = use; }
    double GetHeightValue() const { return m_dHeightValue; }
    void SetHeightValue(double metres) { m_dHeightValue = metres; }
    short GetHeightUse() const { return m_nHeightUse; }
    void SetHeightUse(short use) { m_nHeightUse = use; }
    /// Switched on, or needed by another setting that is. Otherwise only the way in plan counts.
    bool UsesHeights() const;
    short GetReserved() const { return m_nReserved; }
    void SetReserved(short value) { m_nReserved = value; }
    /// On: the way is shown as large as the screen allows; off: in one line.
    short GetGuideUse() const { return m_nGuideUse; }
    void SetGuideUse(short use) { m_nGuideUse = use; }

    /// Id of the stored point: the target's, with the text before or behind it.
    short GetStorePtIDMethod() const { return m_nStorePtIDMethod; }
    void SetStorePtIDMethod(short method) { m_nStorePtIDMethod = method; }
    const StringC& GetPrefixorSuffixStr() const { return m_strPrefixorSuffix; }
    void SetPrefixorSuffixStr(const StringC& text) { m_strPrefixorSuffix = text; }

    /// See StakeModeT.
    short GetStakeMode() const { return m_nStakeMode; }
    void SetStakeMode(short mode) { m_nStakeMode = mode; }
    /// What counts as ahead, see OrientationT.
    short GetOrientation() const { return m_nOrientation; }
    void SetOrientation(short orientation) { m_nOrientation = orientation; }
    /// Name of the point or line, for the orientations 3 to 6.
    StringC GetOrientationReference(int orientation) const;
    void SetOrientationReference(int orientation, const StringC& name);

    // A sound quickens from this distance on, see DistTypeT.
    short GetBeepUse() const { return m_nBeepUse; }
    void SetBeepUse(short use) { m_nBeepUse = use; }
    short GetDistType() const { return m_nDistType; }
    void SetDistType(short type) { m_nDistType = type; }
    double GetBeepDistance() const { return m_dBeepDistance; }
    void SetBeepDistance(double metres) { m_dBeepDistance = metres; }

    /// (event, payload) of the application; the running screen gets it in OnAppEvent.
    OBS::SubjectC* GetNotifier() { return &m_notifier; }

private:
    short m_nMaskUse = 1;
    short m_nNextPointUse = 1;
    short m_nPosCheckUse = 1;
    double m_dPosCheckLimit = 0.02;
    short m_nHgtCheckUse = 1;
    double m_dHgtCheckLimit = 0.02;
    short m_nHeightValueUse = 1;
    double m_dHeightValue = 0.0;
    short m_nHeightUse = 0;
    short m_nReserved = 0;
    short m_nGuideUse = 0;
    short m_nStorePtIDMethod = SPM_Target;
    StringC m_strPrefixorSuffix;
    short m_nStakeMode = SM_Orthogonal;
    short m_nOrientation = OT_Automatic;
    std::array<StringC, 4> m_references;  ///< of the orientations 3 to 6
    short m_nBeepUse = 1;
    short m_nDistType = DT_Space;
    double m_dBeepDistance = 0.5;
    OBS::SubjectC m_notifier;
};

}  // namespace STO
