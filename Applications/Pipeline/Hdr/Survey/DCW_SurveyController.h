#pragma once

#include "DCW_Survey.h"
#include "TLY_Survey.h"

namespace DCW {

class ConfigModelC;

/// Measures points of the pipeline, alone or several for a bend. As with TLY::SurveyControllerC a sensor joins it.
class VELLOR_EXPORT SurveyControllerC : public TLY::SurveyControllerC {
public:
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnF4Pressed() override;  ///< begins a bend, and finishes it

protected:
    /// @param model null for one of its own, when the host makes the screen
    SurveyControllerC(PipelineModelC* model, const ConfigModelC* config, int kind);

    void ShowCommonKeys(bool isReady) override;
    bool ConfirmStore() override;

private:
    enum { CTL_BendItemID = 7, CTL_LengthUpdate = 8 };

    PipelineModelC& GetPipelineModel() const;
    void UpdatePosition();

    StringC GetRecordName() const override { return L"Pipeline"; }
    std::unique_ptr<GUI::ControllerC> CreateItemController() override;
    void AddCtrls(GUI::StandardDialogC& survey) override { m_survey.AddCtrls(survey, GetAnswer()); }
    void AddPages(GUI::TabbedDialogC& pages) override { m_survey.AddPages(pages); }
    bool AddToPoint(const ODM::DbPointResultRefC& result) override { return m_survey.StorePointResult(result); }
    void OnPointStored(const ODM::DbTechnicalPointRefC& point) override { m_survey.OnPointStored(point); }
    void CheckPointAveraging() override;

    SurveyC m_survey;
    OBS::ObserverC m_positionObserver;
};

}  // namespace DCW
