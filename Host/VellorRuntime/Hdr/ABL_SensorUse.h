#pragma once

#include "API_Export.h"

namespace ABL {

/// Held by whoever measures with one sensor whichever is active, so that users read the right name.
class VELLOR_EXPORT SensorUseC {
public:
    explicit SensorUseC(int kind);  ///< SystemStateC::SensorKindT
    ~SensorUseC();
    SensorUseC(const SensorUseC&) = delete;
    SensorUseC& operator=(const SensorUseC&) = delete;

    /// Of the newest use; without any the active sensor.
    static int GetKind();

private:
    int m_iKind;
};

}  // namespace ABL
