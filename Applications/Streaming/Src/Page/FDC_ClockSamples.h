#pragma once

#include "SDI_Position.h"

#include <optional>
#include <vector>

namespace FDC {

/// What comparing the clocks has found; milliseconds. Stored in the job.
struct SyncResultT {
    unsigned m_uStamps = 0;  ///< samples of the difference
    int m_iDifference = 0;
    unsigned m_uDelays = 0;  ///< samples of the delay
    int m_iDelay = 0;
    int m_iScatter = 0;
};

/// Compares how far the clocks move on between measurements.
class StampSamplesC {
public:
    void Add(unsigned instrument, unsigned controller);
    unsigned GetCount() const { return m_uCount; }
    SyncResultT GetResult() const;

private:
    unsigned m_uCount = 0;
    int m_iSum = 0;
    unsigned m_uInstrument = 0;
    unsigned m_uController = 0;
};

/// Measures how long a change takes to come back in a measurement: the reflector height jumps by two metres, and the
/// next positions show when it has arrived.
class DelaySamplesC {
public:
    static constexpr double JUMP = 2.0;

    /// How soon after a measurement the height is to jump.
    int GetPeriod() const { return m_iPeriod; }
    /// The height jumps now.
    void SetJumped(unsigned controller) { m_uJumped = controller; }

    /// True when the height is to jump again after the period.
    bool Add(unsigned instrument, unsigned controller, const SDI::PositionC& position);
    bool IsStarted() const { return m_bReference; }
    /// The measurement just added is the one that the others are compared with.
    bool IsReference() const { return m_bReference && m_uStamps == 0; }
    unsigned GetCount() const { return static_cast<unsigned>(m_delays.size()); }
    SyncResultT GetResult() const;

private:
    void MeasureInterval(unsigned controller);
    void Judge(int delay);

    int m_iEvents = 0;  ///< of the first phase, which finds out how often measurements come
    unsigned m_uFirst = 0;
    int m_iMeanInterval = 0;
    int m_iPeriod = 100;

    bool m_bReference = false;
    unsigned m_uInstrument = 0;
    unsigned m_uController = 0;
    unsigned m_uJumped = 0;
    int m_iInterval = 0;
    unsigned m_uStamps = 0;
    int m_iSum = 0;
    SDI::PositionC m_position;
    int m_iRejected = 0;
    std::vector<int> m_delays;  ///< there and back is twice as long
};

}  // namespace FDC
