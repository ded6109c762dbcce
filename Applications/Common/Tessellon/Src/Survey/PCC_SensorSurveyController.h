/*
 * Joins the course of a survey, held by SurveyController, with the measuring of one instrument,
 * given as MeasurementT, in a class derived from both. Calls from the survey are passed on to the
 * measuring side, and the measured results go back through StoreMeasured. OpenContainer must set
 * the source and the application record before points are stored under them.
 */
#pragma once

#include "ABL_AppConfigModel.h"
#include "ABL_IdGenerator.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "PCC_SurveyController.h"
#include "PCC_Tokens.h"
#include "TBL_MeasResults.h"

namespace PCC {

/// What the survey does alike with every instrument. MeasurementT is the host's measuring with one, SurveyModelT goes
/// with it.
template <class MeasurementT, class SurveyModelT>
class SensorSurveyController : public SurveyController, public MeasurementT {
public:
    SensorSurveyController() { this->SetSurveyModel(new SurveyModelT); }

    GUI::ControllerC* CreateMeasStart() override { return MeasurementT::CreateMeasStartController(); }
    void ActivateMeasurement() override { this->Activate(); }
    void ReleaseInstrument() override
    {
        // Just an instrument that is ready is let go; in another state the call does nothing.
        if (this->GetMeasState() == MeasurementT::MS_Ready) {
            MeasurementT::OnControllerClosed(0);
        }
    }
    void PrepareMeasurement() override { this->GetIdGenerator()->Start(); }
    void RefreshMeasurementKeys() override { this->UpdateDisplay(this->GetMeasState()); }

    ABL::SurveyModelC* GetSurveyModel() override
    {
        SurveyModelT* model = MeasurementT::GetSurveyModel();
        VERIFY(model != nullptr);
        return model;
    }

    void OnControllerClosed(int exitCode) override
    {
        // The measuring side is closed in measure mode only, and before the survey.
        if (IsMeasureMode()) {
            MeasurementT::OnControllerClosed(exitCode);
        }
        SurveyController::OnControllerClosed(exitCode);
    }

    void SwitchToResults() override
    {
        // The measuring keys go first, because the base class then sets the function keys of the
        // results.
        for (const int key : {0, 1, 2}) {
            RemoveKey(key);
        }
        SurveyController::SwitchToResults();
    }

protected:
    /// @param kind of the record in the job, @param source of the points that belong to it
    void OpenContainer(int kind, int source)
    {
        ABL::VersionC version;
        VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
        this->GetMeasResults()->SetSource(source);
        this->GetMeasResults()->SetApplication(
            this->GetApplicationRecord("TessellonSurvey", kind, AT_AppId, version.GetNumber()));
    }

    bool StoreMeasured()
    {
        API::Log("PCC_Tessellon", 3, "Store %S", GetSurveyModel()->GetPointId());
        return SurveyController::StoreMeasured(*this->GetMeasResults());
    }
};

}  // namespace PCC
