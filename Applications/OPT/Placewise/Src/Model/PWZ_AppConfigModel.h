/*
 * Declares the settings as numbered items with typed getters over them. Dialog controls bind to
 * the same ids, while calculations ask the getters, which go through GetSwitch and GetTolerance.
 */
#pragma once

#include "ABL_AppConfigModel.h"

namespace CPI {
class ArchiveC;
}

namespace PWZ {

/// The settings that stay from one station to the next.
class AppConfigModel : public ABL::AppConfigModelC {
public:
    // The constructor runs from the first id to the last and takes 7 to 9 as the tolerances, so a
    // new id must leave no gap and not split that group.
    enum ItemT {
        MI_UseTwoFaces = 1,
        MI_FilterControlPoints = 2,
        MI_CalculateScaleFromObs = 3,
        MI_UseHelmert = 4,
        MI_SelectedHeightWeight = 5,  ///< HelmertHeightWeightT
        MI_UseUserEnteredTolerances = 6,
        MI_CQ_Orientation = 7,  ///< radians
        MI_CQ_Position = 8,
        MI_CQ_Height = 9,
        MI_UseGlintwide = 10,  ///< the instrument finds the prisms by itself
    };
    // The underlying type matches the VT_UShort item, and the numbers are stored in the record, so
    // they must not change.
    enum HelmertHeightWeightT : unsigned short { HHW_InverseDistance = 1, HHW_InverseDistanceSquare = 2 };

    AppConfigModel();

    void SetDefaults();
    void Read(CPI::ArchiveC& archive);  ///< the defaults for a damaged record
    void Write(CPI::ArchiveC& archive) const;

    bool GetUseTwoFaces() const { return GetSwitch(MI_UseTwoFaces); }
    bool GetFilterControlPoints() const { return GetSwitch(MI_FilterControlPoints); }
    bool GetCalculateScaleFromObs() const { return GetSwitch(MI_CalculateScaleFromObs); }
    bool GetUseHelmert() const { return GetSwitch(MI_UseHelmert); }
    bool IsHeightWeightInverseDistance() const;
    bool GetUseGlintwide() const { return GetSwitch(MI_UseGlintwide); }
    void SetUseGlintwide(bool use);

    // Those in effect.
    double GetOrientationTolerance() const { return GetTolerance(MI_CQ_Orientation); }
    double GetPositionTolerance() const { return GetTolerance(MI_CQ_Position); }
    double GetHeightTolerance() const { return GetTolerance(MI_CQ_Height); }

private:
    // For boolean items only; another type would fail the VERIFY.
    bool GetSwitch(int item) const;
    double GetTolerance(int item) const;
};

}  // namespace PWZ
