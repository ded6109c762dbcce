/*
 * Carries one set of instrument errors together with the time that belongs to it. The setters
 * store a value as given, without a range check or a conversion, and none of them touches the
 * time. Whoever renews a value therefore has to set the time as well.
 */
#pragma once

#include "API_Export.h"

namespace SDI {

/// Instrument errors, radians.
class VELLOR_EXPORT OPTCalibrationC {
public:
    // Virtual, so that an object of a derived class can be deleted through a pointer to this one.
    virtual ~OPTCalibrationC() = default;

    double GetCompensatorLengthIndex() const { return m_dCompensatorLengthIndex; }
    // Expects radians like the other angles: 0.01° has to arrive as about 0.0001745.
    void SetCompensatorLengthIndex(double compensatorLengthIndex)
    {
        m_dCompensatorLengthIndex = compensatorLengthIndex;
    }
    double GetCompensatorCrossIndex() const { return m_dCompensatorCrossIndex; }
    void SetCompensatorCrossIndex(double compensatorCrossIndex) { m_dCompensatorCrossIndex = compensatorCrossIndex; }
    double GetVerticalIndex() const { return m_dVerticalIndex; }
    void SetVerticalIndex(double verticalIndex) { m_dVerticalIndex = verticalIndex; }
    double GetHzCollimation() const { return m_dHzCollimation; }
    void SetHzCollimation(double hzCollimation) { m_dHzCollimation = hzCollimation; }
    double GetTiltingAxis() const { return m_dTiltingAxis; }
    void SetTiltingAxis(double tiltingAxis) { m_dTiltingAxis = tiltingAxis; }
    double GetATRHz() const { return m_dATRHz; }
    void SetATRHz(double hz) { m_dATRHz = hz; }
    double GetATRV() const { return m_dATRV; }
    void SetATRV(double v) { m_dATRV = v; }
    double GetCameraHz() const { return m_dCameraHz; }
    void SetCameraHz(double cameraHz) { m_dCameraHz = cameraHz; }
    double GetCameraV() const { return m_dCameraV; }
    void SetCameraV(double cameraV) { m_dCameraV = cameraV; }
    /// Date-time.
    double GetTime() const { return m_dTime; }
    void SetTime(double time) { m_dTime = time; }

private:
    // Zero is the start value of all the errors, so an error that was not set can't be told from
    // one determined as zero.
    double m_dCompensatorLengthIndex = 0.0;
    double m_dCompensatorCrossIndex = 0.0;
    double m_dVerticalIndex = 0.0;
    double m_dHzCollimation = 0.0;
    double m_dTiltingAxis = 0.0;
    double m_dATRHz = 0.0;
    double m_dATRV = 0.0;
    double m_dCameraHz = 0.0;
    double m_dCameraV = 0.0;
    double m_dTime = 0.0;
};

}  // namespace SDI
