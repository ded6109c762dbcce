#pragma once

#include "ABL_CreateCtrl.h"
#include "API_HostTexts.h"
#include "GUI_Message.h"
#include "TBL_MeasProgram.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"

#include <initializer_list>
#include <vector>

namespace TLY {

/// Measuring points with the total station: its keys, lines and the mean of several distances.
/// @tparam SurveyT a SensorSurveyC with TBL::MeasurementC
template <class SurveyT>
class OptKeysC : public SurveyT {
public:
    using SurveyT::SurveyT;

    void OnInitController() override
    {
        SurveyT::OnInitController();
        this->AddDialog(DLG_Mean, new TBL::DistAvgDlgC(this->GetSurveyModel()));
        this->GetMeasResults()->SetAveragingReporter([this] { this->TellAveraging(); });
    }

    void OnActiveDialogClosed(int id, int) override
    {
        if (id == DLG_Mean) {
            this->EndAveraging();
        }
    }

    void OnF1Pressed() override
    {
        if (this->GetMeasState() == SurveyT::MS_Averaging) {
            this->EndAveraging();
        } else if (this->GetMeasState() != SurveyT::MS_Ready) {
            this->StopMeasurement();
        } else if (!this->IsOnHold()) {
            Run({TBL::MeasProgramC::MP_Measure, TBL::MeasProgramC::MP_Store});
        }
    }

    void OnF2Pressed() override
    {
        if (this->GetMeasState() == SurveyT::MS_Averaging) {
            this->EndAveraging();
        } else if (this->GetMeasState() == SurveyT::MS_Ready) {
            Run({TBL::MeasProgramC::MP_Measure});
        }
    }

    void OnF3Pressed() override
    {
        if (this->GetMeasState() == SurveyT::MS_Measuring) {
            this->StopMeasurement();  // the last distance stays
        }
        if (!this->IsOnHold()) {
            Run({TBL::MeasProgramC::MP_Store});
        }
    }

    void UpdateDisplay(int state) override
    {
        this->RemoveKey(GUI::F2);
        this->RemoveKey(GUI::F3);
        if (state == SurveyT::MS_Ready) {
            this->SetKey(GUI::F1, StringC(0, HT_MeasureOptic));
            this->SetKey(GUI::F2, StringC(0, HT_Distance));
            this->SetKey(GUI::F3, StringC(0, HT_Store));
        } else {
            this->SetKey(GUI::F1, StringC(0, HT_Stop));
            if (state == SurveyT::MS_Averaging) {
                this->SetKey(GUI::F2, StringC(0, HT_Clear));
            } else {
                this->SetKey(GUI::F3, StringC(0, HT_Store));
            }
        }
        this->ShowCommonKeys(state == SurveyT::MS_Ready);
        const bool isMeanShown = this->GetActiveDialogID() == DLG_Mean;
        if (state == SurveyT::MS_Averaging && !isMeanShown) {
            this->SetActiveDialog(DLG_Mean);
        } else if (state != SurveyT::MS_Averaging && isMeanShown) {
            this->GetDialog(DLG_Mean)->Close(EC_KEY_CONT);
        }
    }

    bool Store() override
    {
        return this->HasMeasurement() && SurveyT::Store();  // before anything is asked about the point
    }

private:
    enum { DLG_Mean = 2 };

    std::vector<int> GetLines() const override
    {
        enum LineT { LN_ReflectorHeight = 321, LN_Distance = 310, LN_HeightDifference = 309 };
        return {ABL::SMC_TYP_PointId, LN_ReflectorHeight, LN_Distance, LN_HeightDifference};
    }

    /// In face II of a motorised instrument the key turns the telescope over, and the next press measures.
    void Run(std::initializer_list<int> steps)
    {
        TBL::MeasProgramC program;
        if (this->CanMeasure(SDI::OPTMeasDataC::FK_Face1)) {
            for (const int step : steps) {
                program.Append(step);
            }
        } else if (TPI::Sensor()->IsDeviceAvailable(TPI::InstrumentInfoC::DC_Motorised)) {
            program.Append(TBL::MeasProgramC::MP_ChangeFace);
        } else {
            return;
        }
        this->RunProgram(program, 0.0, 0.0, true);
    }
};

}  // namespace TLY
