/*
 * Ties the survey by receiver to the shared measuring sequence: F1 only calls GoOn, and the
 * private overrides supply the steps for stopping and ending an occupation. A leave while
 * measuring aborts and keeps the screen open. A close without leaving reaches EndMeasuring through
 * the base class, which asks whether to store if that returns true.
 */
#pragma once

#include "ABL_CreateCtrl.h"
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

    void OnF1Pressed() override { this->GoOn(); }

    void OnSHF3Pressed() override { this->GetOption()->SetOn(!this->GetOption()->IsOn()); }

    void UpdateDisplay(int state) override
    {
        this->SetKey(GUI::F1, this->GetGoOnText());
        // Comes before ShowKey, so that the line for SHIFT_F5 has the last word on that key.
        this->ShowCommonKeys(state == BaseT::MS_Ready);
        this->ShowKey(GUI::SHIFT_F5, true);  // the id may change until the point is stored
        this->RefreshKeys();
    }

private:
    void StopMeasuring() override { this->AbortOccupation(); }
    bool EndMeasuring() override
    {
        // Stopped before the state is read: only an occupation that ends in MS_Occupied counts as
        // an unstored point, otherwise the close goes on without a question.
        this->StopOccupation();
        return this->GetMeasState() == BaseT::MS_Occupied;
    }

    std::vector<int> GetLines() const override
    {
        return {ABL::SMC_TYP_PointId, ABL::SMC_TYP_AntennaHeight, ABL::SMC_TYP_Position, ABL::SMC_TYP_Quality3D};
    }
    int GetAnswer() const override { return ABL::SMC_TYP_Quality3D; }
};

}  // namespace TLY
