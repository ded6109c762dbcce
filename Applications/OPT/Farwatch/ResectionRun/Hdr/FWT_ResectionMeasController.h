#pragma once

#include "FWT_MeasController.h"
#include "FWT_MeasModel.h"
#include "GUI_ModelHandler.h"

namespace PWZ {
class Resection;
class ResectionResultsModel;
}  // namespace PWZ

namespace FWT {

class ComAdapter;
class Message;
class ResectionLine;
class ResectionSet;
struct ResectionResultsData;

/// Measures a resection set once, computes from it where the station stands, and puts that in force: when the surveyor
/// accepts it, or when the set asks for no surveyor and the result is good enough. Its model is a MeasModel with a
/// ResectionSet.
class ResectionMeasController : public MeasController {
public:
    enum ControllerIdT { CTL_Results = 100, CTL_ChangeFace = 101 };
    enum ExitCodeT {
        EC_RESECTION_CALC_DONE = 1003,
        EC_RESECTION_CALC_ERROR = 1004,  ///< the station from before stays, as with the next one
        EC_RESECTION_CALC_CANCELED = 1005,
        EC_RESECTION_CALC_REPEAT = 1006,  ///< of the results alone
    };

    ResectionMeasController();
    ~ResectionMeasController() override;

    /// Before the screen is opened; without, the office hears nothing of this setup.
    /// @param request with which it started the setup, null when somebody else did
    void SetComAdapter(ComAdapter& com, const Message* request = nullptr);

    void Stop() override;  ///< and closes
    /// The surveyor may have left a pause, then it begins anew, or results that wait for him: then it also judges by
    /// itself. Else nothing.
    void RepeatUnseen();

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;

protected:
    bool ConfirmStation() override { return true; }  ///< where the instrument stands is what it finds out
    void ApplyMeasConfig() override;
    void OnBeginSet() override;
    bool StorePoint() override;
    bool OnPositionMeas(const SDI::CoordinatePointC& measured) override;
    void OnPositionMeasError(int code) override;
    void OnSetCompleted() override;
    void OnNotReady() override;
    StringC GetRunText() const override { return GetMeasModel()->GetTitleBase(); }

private:
    std::shared_ptr<ResectionSet> GetSet() const;
    PWZ::ResectionResultsModel& GetResults() const;
    bool AddTarget();

    // The computation, in FWT_ResectionMeasControllerResult.cpp.
    void CalculateResection();
    void PrepareCalculation(const ResectionSet& set);
    void ShowResults();
    void AcceptByItself();
    void Fail(int result);
    void SendResectionResult(int exitCode);

    std::unique_ptr<PWZ::Resection> m_pResection;
    GUI::ModelHandlerC m_results;
    std::unique_ptr<ResectionResultsData> m_pOutcome;
    std::unique_ptr<ResectionLine> m_pLine;
    bool m_bRepeats = false;  ///< once this screen is back
    OBS::ObserverC m_stateObserver;
};

}  // namespace FWT
