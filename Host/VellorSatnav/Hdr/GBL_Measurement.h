#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GBL_Option.h"
#include "ODM_DbApplication.h"

#include <memory>

namespace ABL {
class IdGeneratorC;
}
namespace GUI {
class ControllerC;
}
namespace TBL {
class MeasResultsC;
}

namespace GBL {

class SurveyModelC;

enum StartFlagT { MSF_Null = 0 };

/// Occupies and stores points for the controller that also derives from it. Positions come all the time; an occupation
/// is the mean of those that come between start and stop, where the pole stood last, without the much worse ones.
class VELLOR_EXPORT MeasurementC {
public:
    enum StateT { MS_Ready = 1, MS_Occupying = 2, MS_Occupied = 3 };

    MeasurementC();
    virtual ~MeasurementC();
    MeasurementC(const MeasurementC&) = delete;
    MeasurementC& operator=(const MeasurementC&) = delete;

    // As with the total station.
    void SetSurveyModel(SurveyModelC* model);
    SurveyModelC* GetSurveyModel() const;
    void Activate();
    void OnControllerClosed(int exitCode);
    static GUI::ControllerC* CreateMeasStartController(unsigned flags = MSF_Null);
    int GetMeasState() const;
    bool PrepareStore();
    TBL::MeasResultsC* GetMeasResults() const;
    void AfterStore();
    ABL::IdGeneratorC* GetIdGenerator() const;
    ODM::DbApplicationRefC GetApplicationRecord(const StringC& name, int kind, int applicationId, unsigned version);

    /// Only without a position, since a receiver event stores from every state.
    bool IsOnHold();
    /// State 2; false while one runs or without a position, which it tells the user.
    virtual bool StartOccupation();
    /// State 3, the mean is the current position; true also when none runs. Before the first position it ends with
    /// that. Who asks the user about the point calls it before: the mean stays while he reads.
    virtual bool StopOccupation();
    /// For staking, in place of StopOccupation(): the last position counts, with those that lie around it. State 3 at
    /// once, also when none runs: who asks the user about a position has to store that one.
    bool HoldPosition();
    /// Throws it away; false when there was none.
    virtual bool AbortOccupation();
    /// What F1 of a screen that measures points does, and its label: start, stop, store.
    void GoOn();
    StringC GetGoOnText() const;
    /// Ready for the next point.
    void Reset(int = 1);
    /// After a store.
    bool HandleEndSurvey() { return true; }
    OptionC* GetOption() { return &m_option; }

    // Called on the GUI thread; the bases do nothing unless said.
    virtual void UpdateDisplay(int /*state*/) {}
    /// Stores the current position, with the occupation's mean when there is one. The host never calls it. After a "No"
    /// to its questions the mean stays until the pole is carried on.
    virtual bool Store();
    virtual void ReportAveraging() {}
    /// Once for each position of the receiver, in every state. Overrides call the base first.
    virtual void OnPositionUpdate(int, int);
    /// Once for each receiver event, in order; code 1. What is being occupied stands aside with its id, so that a store
    /// takes the position of this moment and another id, and goes on afterwards. Overrides call the base first.
    virtual void OnReceiverEvent(int code, int input);

private:
    class EngineC;
    std::shared_ptr<EngineC> m_pEngine;
    OptionC m_option;
};

}  // namespace GBL
