#pragma once

#include "GUI_TabbedController.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"
#include "PWZ_DbImageCollection.h"
#include "PWZ_PrismSearchProcedure.h"
#include "TBL_Measurement.h"

namespace PWZ {

class AppModel;
class ResectionTarget;
class MeasureDataPage;
class ResectionMapController;

/// Finds and measures the prisms, by itself or where the user aims, and computes the station from them.
///
/// By itself it goes in a circle: FindNextTarget opens a search; its end brings OnSearchControllerClosed, which
/// measures the prism found; the end of that measurement looks for the next one. Each step begins in an event of its
/// own, so that the screen before has closed. It ends at the first prism, or when the whole horizon was seen.
class SurveyController : public GUI::TabbedControllerC, public TBL::MeasurementC {
public:
    enum ControllerIdT { CTL_MeasStart = 1, CTL_PrismSearch = 2, CTL_PositTelescope = 3 };

    SurveyController();

    bool SetModel(GUI::ModelC* model) override;
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnActiveControllerClosed(int id, int exitCode) override;

    void OnF1Pressed() override;  ///< measure, or stop
    void OnF2Pressed() override;  ///< the distance alone
    void OnF3Pressed() override;  ///< store what is measured
    void OnF5Pressed() override;  ///< compute

    void UpdateDisplay(int state) override;
    bool ContinueMeas(int error, int step, int next) override;
    bool ValidateMeasData() override;
    bool Store() override;
    void OnImageCaptured(bool ok) override;
    void OnTargetPointMeasFinished(int result) override;
    void CreateTwoFaceAverage(bool all) override;
    void CreateTwoFaceAverageResult(bool all) override;

private:
    enum EventT { EVT_FindNextTarget = 1, EVT_SearchClosed = 2 };

    AppModel* GetAppModel() const;

    // The search, in PWZ_SurveyControllerSearch.cpp.
    void OnAsyncEvent(int event, int value);
    void FindNextTarget();
    void RestartSearch();
    std::optional<TelescopeAngles> AskForAngles();
    void OnSearchControllerClosed(int exitCode);
    void OnSearchComplete();
    void SwitchToManualMode();
    bool AskUser(int token, int type);

    void PositionTelescope(const TelescopeAngles& angles);
    void StartSkip();
    bool HandleSkipping();
    void SkipFarthestFromFirstReflector();

    bool IsFinishing();
    bool CheckStartFace();
    std::shared_ptr<ResectionTarget> FindCorrected() const;
    bool IsMeasuredBefore() const;
    void Measure();
    bool TurnsByHand() const;
    bool IsOtherFaceDue() const;
    bool IsOnOtherFace() const;
    void MeasureByHand();
    void RunSequence(bool measures);
    void UpdateTitle();
    void ShowHint();
    void WaitForUser(int hint);
    void AfterReflectorsChanged();
    void UndoLastReflector();

    void ComputeAndClose();
    bool Compute();
    bool ConfirmPoints() const;
    void ShowNotLocated(ODM::DbDatabaseC* control) const;
    void ShowSamePlaces() const;
    void ShowLeftOut() const;

    PrismSearchProcedure m_procedure;
    MeasureDataPage* m_pDataPage = nullptr;  ///< held by the tabs, as the map
    ResectionMapController* m_pMap = nullptr;
    DbImageCollection m_newImages;  ///< of the prism that is being measured
    int m_iPendingMessage = 0;      ///< for when the telescope has turned; 0 for none
    bool m_bSkipPending = false;
    bool m_bAlreadyMeasured = false;
    bool m_bTakesBack = false;                     ///< the user wants to, prism after prism
    std::optional<SDI::OPTMeasDataC> m_firstFace;  ///< of a target aimed at by hand, until the other one is there
    bool m_bManualMode = false;
    OBS::SubjectC m_events;
    OBS::ObserverC m_eventObserver;
};

}  // namespace PWZ
