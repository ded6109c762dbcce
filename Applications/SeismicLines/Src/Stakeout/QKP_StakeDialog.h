#pragma once

#include "STO_GpsStakeoutDialog.h"

namespace QKP {

class QuakepinControllerC;
class QuakepinModelC;

/// The stakeout with a page for offsets.
class QuakepinDialogC : public STO::GPS::GpsStakeoutDialogC {
public:
    enum { PG_Offset = 3 };

    QuakepinDialogC(QuakepinControllerC* controller, QuakepinModelC* model, int stakeValue);

    GUI::StandardDialogC* CreateStakePage() override;
    void SetTitle() override;
    void OnInitDialog() override;
    void OnSHF5Pressed() override;

private:
    QuakepinControllerC& GetSeismicController() const;
};

/// Its list has the points of the present track.
class SeismicStakePageDialogC : public STO::GPS::GpsStakePageDialogC {
public:
    SeismicStakePageDialogC(QuakepinControllerC* controller, int stakeValue);

    void FillPointList() override;
    void OnTargetChanged(int event, int value) override;

    /// The list anew, with this point chosen when it is there.
    void SelectTrackPoint(const ODM::DbTechnicalPointRefC& chosen);
    /// Of the whole track; without tracks from the chosen point to the next one, at the end from the one before it.
    double FindLineAzimuth() const;

private:
    void ShowJobOrder();

    QuakepinControllerC& m_controller;
    bool m_bFilling = false;
};

}  // namespace QKP
