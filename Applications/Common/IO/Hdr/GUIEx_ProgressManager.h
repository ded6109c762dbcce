#pragma once

namespace GUIEx {

class ProgressI;

/// Counts the items, or bytes, of a long operation and reports on every n-th only. True means go on, false cancelled.
class ProgressManager {
public:
    using CountT = unsigned long long;

    explicit ProgressManager(ProgressI* sink = nullptr) : m_pSink(sink) {}

    void SetMaximum(CountT maximum);  ///< doesn't touch what was counted
    CountT GetMaximum() const { return m_uMaximum; }
    CountT GetInterval() const { return m_uInterval; }  ///< steps between two reports

    bool Step();
    bool Update(CountT steps);
    bool SetPosition(CountT position);
    void Refresh() const;  ///< reports now

private:
    bool ReportAndAsk() const;

    CountT m_uMaximum = 0;
    CountT m_uCurrent = 0;
    CountT m_uInterval = 1;
    ProgressI* m_pSink;
};

}  // namespace GUIEx
