/*
 * Adds the receiver's keys and lines to the survey class it derives from. F1 drives one
 * measurement through its states: it starts the occupation, stops it, then stores, and
 * UpdateDisplay labels the key from the same three cases, so the two must change together. Leaving
 * the screen is refused while a measurement is under way or unstored.
 */
#pragma once

#include "ABL_CreateCtrl.h"
#include "API_HostTexts.h"
#include "GUI_FunctionKey.h"

#include <vector>

namespace TLY {

/// Measuring points with the receiver: its keys and lines.
/// @tparam SurveyT a SensorSurveyC with GBL::MeasurementC
template <class SurveyT>
class GpsKeysC : public SurveyT {
public:
    using SurveyT::SurveyT;

    void OnInitController() override
    {
        SurveyT::OnInitController();
        // Switched on after the reset, so a survey begins with the option on; SHF3 toggles it from
        // there.
        this->GetOption()->Reset();
        this->GetOption()->SetOn(true);
    }

    bool ConfirmClose(bool leaving) override
    {
        // Outside MS_Ready a leave only discards the occupation: false keeps the screen open, and
        // the base class isn't asked.
        if (leaving && this->GetMeasState() != SurveyT::MS_Ready) {
            this->AbortOccupation();
            this->Reset();
            return false;
        }
        return SurveyT::ConfirmClose(leaving);
    }

    void OnF1Pressed() override
    {
        switch (this->GetMeasState()) {
            case SurveyT::MS_Ready:
                this->StartOccupation();
                break;
            case SurveyT::MS_Occupying:
                this->StopOccupation();
                break;
            default:
                this->Store();
        }
    }

    void OnSHF3Pressed() override { this->GetOption()->SetOn(!this->GetOption()->IsOn()); }

    void UpdateDisplay(int state) override
    {
        this->SetKey(GUI::F1, StringC(0, state == SurveyT::MS_Ready       ? HT_Measure
                                         : state == SurveyT::MS_Occupying ? HT_Stop
                                                                          : HT_Store));
        this->ShowCommonKeys(state == SurveyT::MS_Ready);
    }

    void ReportAveraging() override { this->TellAveraging(); }

private:
    std::vector<int> GetLines() const override
    {
        enum LineT { LN_AntennaHeight = 240, LN_Position = 245, LN_Quality = 154 };
        return {ABL::SMC_TYP_PointId, LN_AntennaHeight, LN_Position, LN_Quality};
    }
};

}  // namespace TLY
