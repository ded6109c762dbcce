#pragma once

#include "ATH_MenuController.h"

namespace ATH {

/// Heights of a crossbar above the ground, from angles alone: it carries no prism.
class PoleModelC : public AppModelC {
public:
    PoleModelC() : AppModelC(AE_PoleVault) {}

    bool WriteSetupToLog(int kind) const override;

    /// Of the measured points.
    std::optional<MeasuredGroundT> ComputeGroundPlane() const { return FindGround(m_points); }
    void StoreBasePoints();

    /// None without a station or without bases.
    std::optional<CrossbarC> GetCrossbar() const;
    struct SightT {
        double m_dHeight;
        double m_dHorizontalOffset;  ///< between the sighted point and the middle of the bar
    };
    /// What the telescope points at now.
    std::optional<SightT> ComputeBarHeight() const;

    double m_dOffset = 0.0;  ///< of the bar behind the line of its stands

protected:
    StringC FormatMark() const override;
};

class PoleControllerC : public MenuControllerC {
public:
    enum MenuItemT { MI_MeasGroundPlane = 1, MI_MeasBasePoints = 2, MI_MeasBar = 3 };
    enum ControllerIdT { CID_MeasGroundPlaneCtrl = 1, CID_MeasBasePointsCtrl = 2, CID_MeasCtrl = 3 };

    PoleControllerC() : MenuControllerC(new PoleModelC) {}

    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnActiveDialogClosed(int id, int exitCode) override;

protected:
    std::vector<ItemT> GetItems() const override;
    int GetResumeQuestion() const override { return M_ATH_RESUM_POLE; }
    bool IsSetUp() const override;
    void OnMenuNotification(int item) override;

private:
    PoleModelC& GetPoleModel() const { return static_cast<PoleModelC&>(GetAppModel()); }
    void ShowGround();
    void SelectAfter(int measured);

    int m_iMeasured = 0;  ///< since the event was opened: ground or bases, whichever came last
};

}  // namespace ATH
