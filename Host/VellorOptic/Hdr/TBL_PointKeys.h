#pragma once

#include "API_Export.h"

#include <initializer_list>

namespace GUI {
class ControllerC;
}

namespace TBL {

class MeasurementC;

/// The keys of a screen that measures points: F1 measures and stores, F2 takes the distance alone, F3 stores it. While
/// distances are averaged, their mean lies over the screen: F1 takes it, F2 drops it, and after Escape it is the
/// distance, but not stored. A member of the screen, which hands on what it gets.
class VELLOR_EXPORT PointKeysC {
public:
    PointKeysC(GUI::ControllerC& screen, MeasurementC& measurement) : m_screen(screen), m_measurement(measurement) {}

    void AddMeanDialog();  ///< as dialog 2 of the screen, once that has its survey model

    /// RefreshKeys is the screen's, which may have more of them.
    void ShowKeys(int state);
    void ShowMean(int state);

    void OnF1Pressed();
    void OnF2Pressed();
    void OnF3Pressed();
    void OnActiveDialogClosed(int id);

private:
    enum { DLG_DistAvg = 2 };

    void Run(std::initializer_list<int> steps);
    bool CheckFace();

    GUI::ControllerC& m_screen;
    MeasurementC& m_measurement;
};

}  // namespace TBL
