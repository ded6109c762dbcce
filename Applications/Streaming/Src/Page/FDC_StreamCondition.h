#pragma once

#include "SDI_Position.h"

namespace FDC {

class FDCConfigC;

/// Decides which measurements become records.
class StreamConditionC {
public:
    enum ResultT { SR_Wait, SR_Send, SR_NoPosition };

    void Reset() { *this = StreamConditionC(); }
    /// @param time of the instrument's clock, milliseconds. The first one is only what the others are compared with.
    ResultT Check(const FDCConfigC& config, unsigned time, const SDI::PositionC& position);
    /// What could not be sent is due again with the next measurement.
    void SetSent(unsigned time, const SDI::PositionC& position);

private:
    ResultT CheckStationary(const FDCConfigC& config, unsigned time, const SDI::PositionC& position);

    bool m_bStarted = false;
    unsigned m_uSent = 0;
    SDI::PositionC m_sent;
    bool m_bResting = false;  ///< has moved away from the last record
    unsigned m_uRestStart = 0;
    SDI::PositionC m_rest;
};

}  // namespace FDC
