#pragma once

#include "ABL_CreateCtrl.h"
#include "API_HostTexts.h"
#include "GBL_Measurement.h"
#include "GBL_SurveyModel.h"
#include "ODM_DbApplication.h"
#include "TLY_SensorSurvey.h"

namespace TLY {

/// A survey with the receiver.
/// @tparam SurveyT as in SensorSurveyC
template <class SurveyT>
class GpsMeasuringC : public SensorSurveyC<SurveyT, GBL::MeasurementC, GBL::SurveyModelC> {
    using BaseT = SensorSurveyC<SurveyT, GBL::MeasurementC, GBL::SurveyModelC>;

public:
    template <class ModelT, class ConfigT>
    GpsMeasuringC(ModelT* model, const ConfigT* config) : BaseT(model, config, ODM::DbApplicationC::RK_Gnss)
    {
    }

    void OnInitController() override
    {
        BaseT::OnInitController();
        this->GetOption()->Reset();
        this->GetOption()->SetOn(true);
    }

    bool ConfirmClose(bool leaving) override
    {
        if (leaving && !this->IsReady()) {
            StopMeasuring();
            return false;
        }
        return BaseT::ConfirmClose(leaving);
    }

    void OnF1Pressed() override
    {
        switch (this->GetMeasState()) {
            case BaseT::MS_Ready:
                this->StartOccupation();
                break;
            case BaseT::MS_Occupying:
                this->StopOccupation();
                break;
            default:
                this->Store();
        }
    }

    void OnSHF3Pressed() override { this->GetOption()->SetOn(!this->GetOption()->IsOn()); }

    void UpdateDisplay(int state) override
    {
        this->SetKey(GUI::F1, StringC(0, state == BaseT::MS_Ready       ? HT_Measure
                                         : state == BaseT::MS_Occupying ? HT_Stop
                                                                        : HT_Store));
        this->ShowCommonKeys(state == BaseT::MS_Ready);
    }

private:
    void StopMeasuring() override { this->AbortOccupation(); }

    std::vector<int> GetLines() const override
    {
        enum LineT { LN_AntennaHeight = 240, LN_Position = 245, LN_Quality = 154 };
        return {ABL::SMC_TYP_PointId, LN_AntennaHeight, LN_Position, LN_Quality};
    }
};

}  // namespace TLY
