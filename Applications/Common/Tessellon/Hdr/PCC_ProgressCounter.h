#pragma once

namespace PCC {

class ProgressI;

/// Counts the items of a long operation and reports on every n-th only. True means go on, false cancelled.
struct ProgressCounter {
    unsigned m_uTotal = 0;
    unsigned m_uCurrent = 0;
    unsigned m_uStep = 1;
    ProgressI* m_pSink = nullptr;

    ProgressCounter() = default;
    explicit ProgressCounter(ProgressI* sink) : m_pSink(sink) {}

    /// Doesn't touch what was counted.
    void Init(unsigned total);

    void Report() const;
    bool Step();
    bool Advance(unsigned count);
    bool SetPosition(unsigned position);

private:
    bool ReportAndAsk() const;
};

}  // namespace PCC
