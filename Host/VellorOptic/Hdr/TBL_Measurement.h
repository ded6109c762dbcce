#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbApplication.h"
#include "SDI_OPTMeasData.h"

#include <memory>

namespace ABL {
class IdGeneratorC;
}
namespace GUI {
class ControllerC;
}
namespace OBS {
class SubjectC;
}

namespace TBL {

class CameraServiceC;
class MeasProgramC;
class MeasResultsC;
class SurveyModelC;

enum StartFlagT { MSF_Null = 0, MSF_SetupReminder = 1 };
enum MeasEventT { ME_Started = 1, ME_Completed = 2, ME_Failed = 3, ME_Stopped = 4 };

/// Measures and stores for the controller that also derives from it. Every measurement runs as a program of steps; no
/// virtual is called inside the call that caused it.
///
/// Measure and store: state 2, ME_Started; measurement and position in the survey model; position subject;
/// ME_Completed; state 1 (while tracking it stays 2 and the distances go on); ContinueMeas; Store;
/// OnTargetPointMeasFinished(0).
class VELLOR_EXPORT MeasurementC {
public:
    enum StateT { MS_Ready = 1, MS_Measuring = 2, MS_Averaging = 3 };

    MeasurementC();
    virtual ~MeasurementC();
    MeasurementC(const MeasurementC&) = delete;
    MeasurementC& operator=(const MeasurementC&) = delete;

    void SetSurveyModel(SurveyModelC* model);
    SurveyModelC* GetSurveyModel() const;
    /// At each activation of the controller; what is being measured goes on.
    void Activate();
    /// Ends everything. Not virtual, so that the controller's own stays apart.
    void OnControllerClosed(int exitCode);
    /// Guard before a survey screen: closes with EC_KEY_CONT at once, also without an instrument, of which a notice
    /// tells. It asks first when there is no station, and once when it was set up in another job. MSF_Null is for who
    /// sets a station up himself, or works where nobody is there to answer.
    static GUI::ControllerC* CreateMeasStartController(unsigned flags = MSF_SetupReminder);
    /// Asks the same before the first distance, for screens that somebody may open just to look.
    bool MayMeasure();
    int GetMeasState() const;
    /// A program or a distance runs, tracking included.
    virtual bool IsMeasuring();

    /// Measures and stores; also called by the host's own retries.
    virtual bool ExecuteAll();
    /// Only measures; ends with events, never with OnTargetPointMeasFinished.
    bool StartDist();
    /// Ends program, distance, turn and tracking; the last distance stays. Harmless when idle.
    virtual void StopMeasurement();
    /// The mean so far is the measurement.
    void EndAveraging();
    /// Returns at once; replaces a running program, whose end is then not told.
    /// @param hz, v for the steps that turn to the target
    bool RunProgram(const MeasProgramC& program, double hz, double v, bool);
    /// The telescope stands in this face.
    bool CanMeasure(SDI::OPTMeasDataC::FaceKindT face);
    /// @param mode 1 turns by itself to face II, 2 waits in between for the user
    bool StartTwoFaces(int mode, int, int);
    bool IsWaitingForSecondFaceMeasTrigger() const;
    bool TriggerSecondFace(int);
    void SetSecondFace(const SDI::OPTMeasDataC& measurement);
    bool HasBothFaces() const;
    void AverageFaces(int);
    void TakeMeasurement(unsigned short handle);
    /// The same events as OnMeasurementEvent.
    OBS::SubjectC* GetDistSubject();
    /// Tracking readings carry the instrument's own time.
    bool HasTimeStamps() const;
    void SetMeasMode(int mode);
    bool HasBacksight() const;
    void ResetBacksight();
    void AttachCamera(CameraServiceC* camera);

    // Storing. Every Store override asks in this order; the base's Store does all of it. With records of one's own,
    // StoreWith of the results comes between PrepareStore and AfterStore.
    /// A distance was measured or a measurement set, and not dropped since; else host message 261.
    bool HasMeasurement();
    /// Not now: a distance, turn or search is under way, tracking apart.
    bool IsOnHold();
    /// Asks ValidateMeasData, then gives position, point id, reflector and annotations to the results; writes nothing.
    bool PrepareStore();
    MeasResultsC* GetMeasResults() const;
    /// Drops the measurement unless tracking and offers the next point id.
    void AfterStore();
    ABL::IdGeneratorC* GetIdGenerator() const;
    /// The reflector height or the setup changed after the measurement.
    bool NeedsPositionUpdate();
    bool IsHandOverDue() const { return false; }
    bool HandOver(bool) { return false; }
    /// The record of this name, kind and application in the measurement job, made when missing, committed.
    ODM::DbApplicationRefC GetApplicationRecord(const StringC& name, int kind, int applicationId, unsigned version);
    /// Always a new record.
    ODM::DbApplicationRefC CreateApplicationRecord(const StringC& name, int kind, int applicationId, unsigned version);
    /// Editor for the averaged point just stored.
    GUI::ControllerC* CreatePntAverageController(ODM::DbDatabaseC* job);

    // Called from the event loop; the bases do nothing unless said.
    /// After Activate and at each change of state; sets the function keys.
    virtual void UpdateDisplay(int /*state*/) {}
    virtual void OnMeasurementEvent(int /*event*/, int /*state*/) {}
    /// A prism search of the instrument's functions.
    virtual void OnSearchEvent(int /*event*/, int /*kind*/) {}
    /// Before the first step (0, 0, first) and after each; next is 0 after the last. False ends the program.
    virtual bool ContinueMeas(int error, int /*step*/, int /*next*/) { return error == 0; }
    /// The base writes the point only when the results have an application record.
    virtual bool Store();
    /// May this measurement be stored? Base: there is one, and a point id.
    virtual bool ValidateMeasData();
    virtual void CaptureFace1();
    virtual void CaptureFace2();
    virtual void CreateTwoFaceAverage(bool);
    virtual void CreateTwoFaceAverageResult(bool);
    virtual void OnImageCaptured(bool /*ok*/) {}
    /// 0 program done, 1 failed, 2 any other end. Once for each program that was not replaced.
    virtual void OnTargetPointMeasFinished(int /*result*/) {}

private:
    class EngineC;
    std::shared_ptr<EngineC> m_pEngine;  ///< outlives this object while an event runs in it
};

}  // namespace TBL
