#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"
#include "TBL_MeasuringController.h"

namespace HRN {

struct LevelPointC;
class ModelC;
class SurveyDialogC;

/// Levels station by station: backsight and foresight in both faces, between them as many intermediate sights as the
/// surveyor wants. The stored foresight is the next backsight.
class SurveyControllerC : public TBL::MeasuringControllerC<GUI::ControllerC> {
public:
    explicit SurveyControllerC(ModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;
    bool ConfirmClose(bool leaving) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnActiveDialogClosed(int id, int exitCode) override;

    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;
    void OnF6Pressed() override;
    void OnSHF5Pressed() override;
    void OnSHF6Pressed() override;

    void UpdateDisplay(int state) override;
    void OnMeasurementEvent(int event, int state) override;

private:
    enum ChildT { CTL_MeasStart = 1, CTL_Coding = 2, DLG_Survey = 1, DLG_LineEndRequest = 3 };

    bool IsIntermediate() const;
    bool StartStation(const StringC& formerId);
    StringC GetNextFreeId(StringC id) const;
    void GoOnWithSights();
    void ShowStation();
    void FinishFace();
    void ReturnToBacksight();
    bool CanStore();
    bool ConfirmStation() const;
    void StoreSight();
    void OpenCoding(const LevelPointC& sight, int label);
    void GoOn();
    void GoOnWithIntermediateSights();
    void EnterIntermediateMode();
    void LeaveIntermediateMode();
    void AskForLineEnd(bool isLeaving);
    bool MayClear() const;
    bool MayDropSights() const;

    ModelC& m_model;
    SurveyDialogC* m_pSurveyDialog = nullptr;  ///< held by this controller
    OBS::SubjectC m_turnFace;
    OBS::ObserverC m_turnFaceObserver{[this](int, int) {
        if (!IsMeasuring()) {  // or the distance that the user has just begun would end without a word
            OnF4Pressed();
        }
    }};
    OBS::SubjectC m_openSights;
    OBS::ObserverC m_openSightsObserver{[this](int, int) { GoOnWithSights(); }};
};

}  // namespace HRN
