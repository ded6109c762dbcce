#pragma once

namespace PCC {

class ProgressI;

/// Counts the items, or bytes, of a long operation and reports on every n-th only. True means go on, false cancelled.
struct ProgressCounter {
    using CountT = unsigned long long;

    CountT m_uTotal = 0;
    CountT m_uCurrent = 0;
    CountT m_uStep = 1;
    ProgressI* m_pSink = nullptr;

    ProgressCounter() = default;
    explicit ProgressCounter(ProgressI* sink) : m_pSink(sink) {}

    /// Doesn't touch what was counted.
    void Init(CountT total);

    void Report() const;
    bool Step();
    bool Advance(CountT count);
    bool SetPosition(CountT position);

private:
    bool ReportAndAsk() const;
};

}  // namespace PCC
