#pragma once

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "TLY_Model.h"
#include "TLY_Survey.h"

namespace TLY {

/// Joins a survey with the host's measuring by one sensor: each tells the other what it is asked for.
/// @tparam SurveyT SurveyControllerC, or an application's own that derives from it
/// @tparam MeasurementT, SurveyModelT the host's for the sensor
template <class SurveyT, class MeasurementT, class SurveyModelT>
class SensorSurveyC : public SurveyT, public MeasurementT {
public:
    template <class ModelT, class ConfigT>
    SensorSurveyC(ModelT* model, const ConfigT* config, int kind) : SurveyT(model, config, kind)
    {
        this->SetSurveyModel(new SurveyModelT);
        if (auto& former = this->GetInventoryModel().m_formerIds) {
            GetSurveyModel()->GoOnFrom(*former);
            former.reset();
        }
        VERIFY(this->AddGuardController(SurveyT::CTL_MeasStart, MeasurementT::CreateMeasStartController()));
    }

    void OnControllerActivated() override
    {
        this->Activate();
        SurveyT::OnControllerActivated();
    }
    void OnControllerClosed(int exitCode) override
    {
        if (exitCode == EC_KEY_CONT) {  // another instrument was chosen
            this->GetInventoryModel().m_formerIds.emplace().GoOnFrom(*GetSurveyModel());
        }
        MeasurementT::OnControllerClosed(exitCode);
        SurveyT::OnControllerClosed(exitCode);
    }
    /// A confirming close comes when another instrument was chosen. What this one has measured isn't lost.
    bool ConfirmClose(bool leaving) override
    {
        return leaving || !EndMeasuring() ? SurveyT::ConfirmClose(leaving) : AskToStore();
    }
    bool Store() override { return this->StoreMeasured(); }

    SurveyModelT* GetSurveyModel() const override { return MeasurementT::GetSurveyModel(); }
    TBL::MeasResultsC* GetMeasResults() const override { return MeasurementT::GetMeasResults(); }
    ABL::IdGeneratorC* GetIdGenerator() const override { return MeasurementT::GetIdGenerator(); }
    bool IsReady() const override { return this->GetMeasState() == MeasurementT::MS_Ready; }
    void RefreshDisplay() override { this->UpdateDisplay(this->GetMeasState()); }
    bool IsOnHold() override { return MeasurementT::IsOnHold(); }
    bool PrepareStore() override { return MeasurementT::PrepareStore(); }
    void AfterStore() override { MeasurementT::AfterStore(); }

private:
    virtual bool EndMeasuring() = 0;  ///< true when there is a point now that isn't stored

    bool AskToStore()
    {
        const int answer = GUI::ShowHostMessage(HT_ConfirmStore);
        if (answer == GUI::MessageDialogC::MBR_Yes) {
            Store();  // its item comes next, and this screen closes after that
        }
        return answer == GUI::MessageDialogC::MBR_No;
    }
};

}  // namespace TLY
