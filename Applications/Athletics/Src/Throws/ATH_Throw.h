#pragma once

#include "ATH_MenuController.h"

namespace ATH {

/// Throws from a circle, or from behind the javelin arc.
class ThrowModelC : public AppModelC {
public:
    using AppModelC::AppModelC;

    double ComputeMark(const GMP::Point3DC& landing) override;
    bool WriteSetupToLog(int kind) const override;

    /// From the measured points of the edge.
    std::optional<CircleT> ComputeCircle() const;
    double GetRadius() const { return GetConfigModel().GetEventSettings(GetEventNumber()).m_fRadius; }

    /// The centre is known since the event was opened, so that it can be checked.
    bool IsFoulMeasured() const { return m_bFoulMeasured; }
    void SetFoulMeasured() { m_bFoulMeasured = true; }

private:
    bool m_bFoulMeasured = false;
};

class ThrowControllerC : public MenuControllerC {
public:
    enum MenuItemT { MI_MeasCentre = 1, MI_MeasCircle = 2, MI_MeasEvent = 3 };
    enum ControllerIdT { CID_MeasCentreCtrl = 1, CID_MeasCircleCtrl = 2, CID_MeasCtrl = 3, CID_Stakeout = 55 };

    explicit ThrowControllerC(int event) : MenuControllerC(new ThrowModelC(event)) {}

    void OnF4Pressed() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnActiveDialogClosed(int id, int exitCode) override;

protected:
    std::vector<ItemT> GetItems() const override;
    int GetResumeQuestion() const override { return M_ATH_RESUM_THROWING; }
    bool IsSetUp() const override { return AppModelC::GetSetups().m_throws.IsCentreDefined(GetEventNumber()); }
    void OnMenuNotification(int item) override;

private:
    ThrowModelC& GetThrowModel() const { return static_cast<ThrowModelC&>(GetAppModel()); }
    std::optional<CircleT> FindMeasuredCircle();
    void ShowCircle();
    void TakeCircle(bool isStaked);
    void StakeCentre();
};

}  // namespace ATH
