#pragma once

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_FunctionKey.h"
#include "TBL_Measurement.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_Sensor.h"

namespace TBL {

/// A screen that measures until it closes. While distances are averaged, their mean lies over it.
/// @tparam ControllerT what the screen is for the host, @tparam MeasurementT a MeasurementC
template <class ControllerT, class MeasurementT = MeasurementC>
class MeasuringControllerC : public ControllerT, public MeasurementT {
public:
    void OnControllerClosed(int exitCode) override
    {
        MeasurementT::OnControllerClosed(exitCode);
        ControllerT::OnControllerClosed(exitCode);
    }

    /// After Escape the mean so far can be stored, but isn't.
    void OnActiveDialogClosed(int id, int exitCode) override
    {
        if (id == DLG_DistAvg) {
            this->StopMeasurement();
            this->RemoveDialog(DLG_DistAvg);
        }
        ControllerT::OnActiveDialogClosed(id, exitCode);
    }

protected:
    static constexpr int DLG_DistAvg = 100;

    /// A key that is not there would still reach its handler.
    void HideKey(int key)
    {
        this->SetKey(key, StringC());
        this->ShowKey(key, false);
    }

    /// F1 measures or stops, F2 takes the distance alone. Of averaged distances F1 takes the mean and F2 drops it.
    void ShowMeasuringKeys(int state)
    {
        const bool isReady = state == MeasurementT::MS_Ready;
        this->SetKey(GUI::F1, StringC(0, isReady ? HT_MeasureOptic : HT_Stop));
        if (state == MeasurementT::MS_Measuring) {
            HideKey(GUI::F2);
        } else {
            this->SetKey(GUI::F2, StringC(0, isReady ? HT_Distance : HT_Clear));
        }
    }

    void ShowAveraging(bool show)
    {
        const bool isShown = this->GetDialog(DLG_DistAvg) != nullptr;
        if (show && !isShown) {
            VERIFY(this->AddDialog(DLG_DistAvg, new DistAvgDlgC(this->GetSurveyModel()), true));
        } else if (!show && isShown) {
            this->RemoveDialog(DLG_DistAvg);
        }
    }

    /// The mean so far is the measurement.
    void FinishAveraging()
    {
        this->EndAveraging();
        this->RemoveDialog(DLG_DistAvg);
    }

    void ClearAveraging()
    {
        this->StopMeasurement();
        TPI::Sensor()->ResetDist();
    }
};

}  // namespace TBL
