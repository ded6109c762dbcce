#pragma once

#include "WP_RoadComboLine.h"

namespace WP {

/// A line that guides to the point: how far, and in its label which way, as the user looks.
class StoInfoComboLineC : public RoadComboLineC {
public:
    StoInfoComboLineC(int labelToken, int item, int kind);

    /// Without sign.
    void SetValue(const RCL::DoubleC& value) override;

protected:
    void OnSetoutModelChanged(int item, int) override;
    /// One of two texts of the host, by the sign.
    void SetDirectionLabel(bool negative, int negativeToken, int positiveToken);
};

class StoInfoGoInOutC : public StoInfoComboLineC {
public:
    StoInfoGoInOutC(int labelToken, int item) : StoInfoComboLineC(labelToken, item, IC_Distance) {}
    void SetValue(const RCL::DoubleC& value) override;
};

class StoInfoGoLftRgtC : public StoInfoComboLineC {
public:
    StoInfoGoLftRgtC(int labelToken, int item) : StoInfoComboLineC(labelToken, item, IC_Distance) {}
    void SetValue(const RCL::DoubleC& value) override;
};

class StoInfoGoDistC : public StoInfoComboLineC {
public:
    StoInfoGoDistC(int labelToken, int item) : StoInfoComboLineC(labelToken, item, IC_Distance) {}
};

class StoInfoTurnLftRgtC : public StoInfoComboLineC {
public:
    StoInfoTurnLftRgtC(int labelToken, int item) : StoInfoComboLineC(labelToken, item, IC_AngleHz) {}
    void SetValue(const RCL::DoubleC& value) override;
};

}  // namespace WP
