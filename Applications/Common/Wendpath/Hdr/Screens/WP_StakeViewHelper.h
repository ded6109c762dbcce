#pragma once

#include "MAT_StakeCalculator.h"
#include "OBS_Command.h"

#include <memory>

namespace GSV {
class GeospatialViewCtrlC;
}

namespace WP {

class SetoutModelC;
class StakeViewHelperDataC;

/// Shows the guidance of a road setout beside the map: feeds its stake calculator and completes what that finds.
class StakeViewHelperC : public OBS::CommandC {
public:
    explicit StakeViewHelperC(GSV::GeospatialViewCtrlC* view);
    StakeViewHelperC(const StakeViewHelperC&) = delete;
    StakeViewHelperC& operator=(const StakeViewHelperC&) = delete;
    ~StakeViewHelperC() override;

    virtual void Draw();
    virtual void Init();
    void Configure();  ///< after each change of the road settings

    void SetReverse(bool reverse);
    bool IsReverse() const;
    /// Whether the screen offers the key that turns the view round.
    bool IsReverseKeyNeeded() const;

protected:
    /// Station or sun for the calculator, in the orientations at station, to station and sun.
    virtual void SupplyOrientationData() = 0;
    virtual void ModifyStakeCalculatorResults();
    virtual void OnSetoutModelChanged(int code, int param);

    MAT::StakeCalculatorC* GetStakeCalculator() const;
    SetoutModelC* GetSetoutModel() const;
    void UpdateStoInfo();

private:
    void HandleStakeCalcEvent(MAT::StakeCalculatorC::NotifyCodeT code);
    void OnStakeCalculatorChanged(int code, int param);

    std::unique_ptr<StakeViewHelperDataC> m_pData;
};

}  // namespace WP
