#pragma once

#include "FWT_MeasErrorHandler.h"
#include "FWT_MeasurementEngine.h"
#include "GUI_TabbedController.h"
#include "GUI_Timer.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"
#include "SDI_CoordinatePoint.h"
#include "TBL_Measurement.h"
#include "TPI_Borrowed.h"

#include <memory>
#include <optional>

namespace FWT {

class MapController;
class MeasModel;
class Position;
struct PositionMeasData;

/// Measures the positions of a set in turn, and again from the first. Its model is a MeasModel. What a run does with
/// the results is the derived controllers'.
class MeasController : public GUI::TabbedControllerC, public TBL::MeasurementC, public MeasurementEngineI {
public:
    /// What GetSubject tells, each with a value.
    enum NoticeT {
        NT_State = 1,           ///< the new state
        NT_SetCompleted = 2,    ///< cycles completed
        NT_PositionMeas = 3,    ///< 0
        NT_PositionFailed = 4,  ///< 0
    };
    enum ControllerIdT { CTL_MeasStart = 1, CTL_ErrorHandler = 3 };

    MeasController();
    ~MeasController() override;

    OBS::SubjectC* GetSubject() { return &m_subject; }
    MeasModel* GetMeasModel() const;  ///< null and reported when there is none
    bool IsLevelOpen() const { return GetActiveControllerID() == CTL_ErrorHandler; }
    /// Ends the measurement under way, then the screen, whatever message is open.
    void StopAndClose(int exitCode);

    int GetState() const override { return m_state; }
    void Start() override;
    void Stop() override;
    void Pause() override;
    void Resume() override;
    void Skip() override;

    bool SetModel(GUI::ModelC* model) override;
    bool Close(int exitCode, bool ask = false) override;
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    bool ConfirmClose(bool) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF5Pressed() override;

    bool ContinueMeas(int error, int step, int next) override;
    bool Store() override;
    void OnTargetPointMeasFinished(int result) override;

protected:
    // What the office is told of the current target.
    PositionMeasData MakeMeasData(const SDI::CoordinatePointC& measured) const;
    PositionMeasData MakeErrorData(int code) const;

    // What derived runs add. Those with a body here are called by the overrides.
    virtual bool ConfirmStation();      ///< asks whoever starts the run or goes on with it; false: not now
    virtual void ApplyMeasConfig() {}   ///< before the first target is aimed at
    virtual ODM::DbApplicationRefC CreateEntry() const;  ///< in the job, for the points of this run
    virtual bool StorePoint();          ///< into the job, when the set wants it; false: it counts as failed
    virtual void OnBeginSet() {}        ///< another pass begins; not at the very first
    /// False: the position is not looked for there.
    virtual bool OnPositionMeas(const SDI::CoordinatePointC& measured);
    virtual void OnPositionMeasError(int code);
    virtual void OnSetCompleted();
    virtual void OnNotReady();           ///< nothing can be measured for now: the run pauses
    virtual StringC GetRunText() const;  ///< in the title, behind the target

    bool CanStore();
    void ShowWhyNotReady() const;  ///< as far as it is the station
    /// The pause is the question's, and nobody has wanted it.
    bool IsStopAsked() const { return m_bStopAsked; }

private:
    /// False when somebody who was told changed it again.
    bool SetState(EngineStateT state);

    // One position after the other, in FWT_MeasControllerPass.cpp.
    void MeasureNext();
    void MeasurePosition();
    bool ComputeAngles(double& hz, double& v);
    void SetReflector();
    void PassUnreachable();
    bool HandleFailure();
    void OpenLevel(std::unique_ptr<GUI::ControllerC> level);
    void CloseLevel();
    void KeepPlaces(const Position& position);
    void KeepFailure();

    void PauseByItself();
    bool ConfirmStop();

    // Pages, title and keys.
    void CreatePages();
    void UpdateTitle();
    void UpdateFunctionKeys();

    EngineStateT m_state = S_Idle;
    int m_iRetries = 0;
    bool m_bFirstStep = true;  ///< turn to the target, also when the telescope follows it already
    unsigned m_uChange = 0;    ///< counts state changes: who waited does not go on with what was replaced
    int m_iUnreachable = 0;    ///< one after the other
    MeasErrorHandler m_errorHandler;
    TPI::BorrowedC m_measConfig{TPI::BorrowedC::BS_Configuration};  ///< the user's, until he gets it back
    StringC m_strUsersReflector;
    bool m_bStopAsked = false;
    std::optional<int> m_pendingClose;  ///< exit code, until the measurement under way has ended
    MapController* m_pMap = nullptr;    ///< a page
    OBS::SubjectC m_subject;

    std::optional<int> m_closeBehindMessage;  ///< exit code, until the message about an error is answered
    OBS::ObserverC m_messageObserver;
    OBS::SubjectC m_unreachable;  ///< (state change, 0), from the event loop
    OBS::ObserverC m_unreachableObserver;
    bool m_bLevelled = false;     ///< the level was left with "Continue"
    GUI::TimerC m_levelTimer;     ///< whoever levels the instrument may forget to go on
    unsigned m_uLevelChange = 0;  ///< the state in which the level was opened
    OBS::ObserverC m_levelObserver;
};

}  // namespace FWT
