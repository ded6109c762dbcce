#pragma once

#include "WP_RoadComboLine.h"

namespace WP {

/// A line that guides to the point: how far, and in its label which way, as the user looks.
class StoInfoComboLineC : public RoadComboLineC {
public:
    /// The line with the distance tells whether to go ahead or back.
    static constexpr unsigned DirectionWords = 1;

    StoInfoComboLineC(int labelToken, int item, int kind);

    // They count from the next value on.
    void AddOption(unsigned mask) { m_uOptions |= mask; }
    void ClearOption(unsigned mask) { m_uOptions &= ~mask; }
    unsigned GetOption() const { return m_uOptions; }

    /// Without sign.
    void SetValue(const RCL::DoubleC& value) override;

protected:
    void OnSetoutModelChanged(int item, int) override;
    /// One of two texts of the host, by the sign.
    void SetDirectionLabel(bool negative, int negativeToken, int positiveToken);

private:
    unsigned m_uOptions = 0;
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
    void SetValue(const RCL::DoubleC& value) override;
};

class StoInfoTurnLftRgtC : public StoInfoComboLineC {
public:
    StoInfoTurnLftRgtC(int labelToken, int item) : StoInfoComboLineC(labelToken, item, IC_AngleHz) {}
    void SetValue(const RCL::DoubleC& value) override;
};

}  // namespace WP
