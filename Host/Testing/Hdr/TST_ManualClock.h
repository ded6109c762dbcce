#pragma once

namespace TST {

/// While one lives, time stands still but for what the test lets pass; timers follow, nothing waits.
class ManualClockC {
public:
    explicit ManualClockC(long long utc = 1'750'000'000'000'000);  ///< microseconds since 1970; in June 2025
    ~ManualClockC();

    ManualClockC(const ManualClockC&) = delete;
    ManualClockC& operator=(const ManualClockC&) = delete;

    /// Runs the event loop for this long: each timer at its time, and all that it posts.
    void Pass(int milliseconds);
};

}  // namespace TST
