#pragma once

#include "ABL_CreateCtrl.h"
#include "API_HostTexts.h"
#include "GUI_Message.h"
#include "ODM_DbApplication.h"
#include "TBL_Instrument.h"
#include "TBL_Measurement.h"
#include "TBL_PointKeys.h"
#include "TBL_SurveyModel.h"
#include "TLY_SensorSurvey.h"

namespace TLY {

/// A survey with the total station, with the keys of the host's own.
/// @tparam SurveyT as in SensorSurveyC
template <class SurveyT>
class OptMeasuringC : public SensorSurveyC<SurveyT, TBL::MeasurementC, TBL::SurveyModelC> {
    using BaseT = SensorSurveyC<SurveyT, TBL::MeasurementC, TBL::SurveyModelC>;

public:
    template <class ModelT, class ConfigT>
    OptMeasuringC(ModelT* model, const ConfigT* config) : BaseT(model, config, ODM::DbApplicationC::RK_TotalStation)
    {
        this->GetSurveyModel()->SetTarget(TBL::SurveyModelC::TG_Rod);  // no page here chooses the prism
    }

    void OnInitController() override
    {
        BaseT::OnInitController();
        m_keys.AddMeanDialog();
    }

    void OnControllerActivated() override
    {
        BaseT::OnControllerActivated();
        const bool hasNoHeight = this->GetSurveyModel()->GetMeasConfig().GetReflectorHeight() == 0.0F;
        if (hasNoHeight && !this->IsReturning() && TBL::CheckInstrument(false)) {  // else that is told already
            GUI::ShowInfoText(StringC(0, HT_NoPrismHeight));  // all points lie too high then, and none beside another
        }
    }

    void OnActiveDialogClosed(int id, int) override { m_keys.OnActiveDialogClosed(id); }
    void OnF1Pressed() override { m_keys.OnF1Pressed(); }
    void OnF2Pressed() override { m_keys.OnF2Pressed(); }
    void OnF3Pressed() override { m_keys.OnF3Pressed(); }

    void UpdateDisplay(int state) override
    {
        m_keys.ShowKeys(state);
        this->ShowCommonKeys(state == BaseT::MS_Ready);
        m_keys.ShowMean(state);
    }

    bool Store() override { return this->HasMeasurement() && BaseT::Store(); }  // before anything is asked about it

private:
    void StopMeasuring() override { this->StopMeasurement(); }
    bool EndMeasuring() override
    {
        if (this->IsMeasuring()) {
            return false;
        }
        const auto& survey = *this->GetSurveyModel();
        if (!survey.GetPointId().IsEmpty()) {
            return this->PrepareStore();
        }
        // That would miss the id, and nobody has asked to store.
        const bool hasDistance =
            (survey.GetCurrentMeasurement().GetValidity() & SDI::OPTMeasDataC::VF_SlopeDistance) != 0;
        return hasDistance && !survey.IsOfPointBefore();
    }

    std::vector<int> GetLines() const override
    {
        return {ABL::SMC_TYP_PointId, ABL::SMC_TYP_ReflectorHeight, ABL::SMC_TYP_HorizontalDistance,
                ABL::SMC_TYP_HeightDifference};
    }
    int GetAnswer() const override { return ABL::SMC_TYP_HorizontalDistance; }

    TBL::PointKeysC m_keys{*this, *this};
};

}  // namespace TLY
