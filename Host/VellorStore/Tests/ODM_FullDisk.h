#pragma once

/// While one lives, the disk takes only so many more writes of SQLite's.
class FullDiskC {
public:
    explicit FullDiskC(int writesLeft);
    ~FullDiskC();

    FullDiskC(const FullDiskC&) = delete;
    FullDiskC& operator=(const FullDiskC&) = delete;

    /// Whether a write was refused.
    static bool WasFull();
};
