#pragma once

namespace FDC {

/// Ties the instrument's clock, in milliseconds, to the calendar.
class TimeBaseC {
public:
    bool IsSet() const { return m_uInstrument != 0 || m_dTime != 0.0; }
    int GetOffset() const { return m_iOffset; }

    /// @param dateTime the local one at which the instrument's clock read `instrument`
    void Set(unsigned instrument, double dateTime);
    void ShiftInstrument(int milliseconds) { m_uInstrument += static_cast<unsigned>(milliseconds); }
    void ShiftTime(int milliseconds);

    /// Follows a clock that drifts: in steps, once ten measurements agree on one.
    unsigned Correct(unsigned instrument, double now);
    double GetTime(unsigned instrument) const;
    /// False when the instrument was restarted, or our clock set, since the two were tied together.
    bool Fits(unsigned instrument, double now) const;

private:
    unsigned m_uInstrument = 0;
    double m_dTime = 0.0;
    int m_iOffset = 0;
    int m_iLastSample = 0;
    int m_iChanges = 0;
};

}  // namespace FDC
