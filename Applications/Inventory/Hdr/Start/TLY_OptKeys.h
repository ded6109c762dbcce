#pragma once

#include "ABL_CreateCtrl.h"
#include "TBL_PointKeys.h"

#include <vector>

namespace TLY {

/// Measuring points with the total station, with the keys of the host's own survey.
/// @tparam SurveyT a SensorSurveyC with TBL::MeasurementC
template <class SurveyT>
class OptKeysC : public SurveyT {
public:
    using SurveyT::SurveyT;

    void OnInitController() override
    {
        SurveyT::OnInitController();
        m_keys.AddMeanDialog();
        this->GetMeasResults()->SetAveragingReporter([this] { this->TellAveraging(); });
    }

    void OnActiveDialogClosed(int id, int) override { m_keys.OnActiveDialogClosed(id); }
    void OnF1Pressed() override { m_keys.OnF1Pressed(); }
    void OnF2Pressed() override { m_keys.OnF2Pressed(); }
    void OnF3Pressed() override { m_keys.OnF3Pressed(); }

    void UpdateDisplay(int state) override
    {
        m_keys.ShowKeys(state);
        this->ShowCommonKeys(state == SurveyT::MS_Ready);
        m_keys.ShowMean(state);
    }

    bool Store() override
    {
        return this->HasMeasurement() && SurveyT::Store();  // before anything is asked about the point
    }

private:
    std::vector<int> GetLines() const override
    {
        enum LineT { LN_ReflectorHeight = 321, LN_Distance = 310, LN_HeightDifference = 309 };
        return {ABL::SMC_TYP_PointId, LN_ReflectorHeight, LN_Distance, LN_HeightDifference};
    }

    TBL::PointKeysC m_keys{*this, *this};
};

}  // namespace TLY
