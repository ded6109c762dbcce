#pragma once

#include "WP_RoadComboLine.h"

namespace WP {

// Lines of the stake pages about the centreline and the chainage to stake.

class ActTypCtlComboLineC : public RoadOutComboLineC {
public:
    ActTypCtlComboLineC();
    void RefreshControl() override;
};

class ActRadCtlComboLineC : public DistanceOutComboLineC {
public:
    ActRadCtlComboLineC();
};

/// The defined chainage where it can't be changed; follows MVI_DefStaShown, not MVI_DefSta.
class DefStaOutComboLineC : public ChainageOutComboLineC {
public:
    DefStaOutComboLineC();
    void RefreshControl() final;
};

class DefStaIncComboLineC : public DistanceInComboLineC {
public:
    DefStaIncComboLineC();

protected:
    void OnCtrlChanged(int event, int) override;
};

/// Takes the chainage to stake and announces it (ValueEntered); the stake screen then answers through
/// GetDefinedChainageSubject. A chainage that can't be staked gives way to the last good one.
class DefStaComboLineC : public RoadComboLineC {
public:
    /// @param followsOffsets computes the point again when its offsets change; one line of a screen does
    explicit DefStaComboLineC(bool followsOffsets = true);
    void RefreshControl() override;

protected:
    void OnSetoutModelChanged(int item, int) override;
    void OnCtrlChanged(int event, int) override;

private:
    void OnDefinedChainageEntered(int code, int accepted);
    void ClearDefinedPoint(SetoutModelC& model);

    bool m_bFollowsOffsets;
    OBS::ObserverC m_enteredObserver;
};

}  // namespace WP
