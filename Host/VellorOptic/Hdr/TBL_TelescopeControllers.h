#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"
#include "GUI_Dialog.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"

#include <optional>

namespace TBL {

class SurveyModelC;

/// Count, mean and standard deviation of the distances while they are averaged. Closes with 2 or 3; the controller then
/// calls EndAveraging.
class VELLOR_EXPORT DistAvgDlgC : public GUI::DialogC {
public:
    explicit DistAvgDlgC(SurveyModelC* model);

    void RefreshControls() override;

private:
    SurveyModelC* m_pModel;
    OBS::ObserverC m_observer;
};

/// Shown while the telescope turns. Closes by itself, with 1 when it got there, else with 2; left by the user it stops.
class VELLOR_EXPORT TurnControllerC : public GUI::ControllerC {
public:
    void OnControllerClosed(int exitCode) override;

protected:
    TurnControllerC();
    void Turn(double hz, double v, int face);

private:
    void OnResult(int order, int error);

    OBS::ObserverC m_observer;
};

/// Turns to the other face when activated.
class VELLOR_EXPORT ChangeFaceControllerC : public TurnControllerC {
public:
    ChangeFaceControllerC(int, int, int) {}

    void OnControllerActivated() override;
};

/// Turns the telescope when activated.
class VELLOR_EXPORT PositTelescopeControllerC : public TurnControllerC {
public:
    PositTelescopeControllerC() = default;

    /// What the circles are to read.
    void SetTarget(double hz);
    void SetTarget(double hz, double v);
    /// Towards what lies in this direction, whatever its height, in the face where the telescope stands.
    void SetDirection(double hz);

    void OnControllerActivated() override;

private:
    double m_dHz = 0.0;
    std::optional<double> m_v;
    int m_iFace = 0;  ///< as TPI::SensorC::Turn
};

class VELLOR_EXPORT PrismSearchC {
public:
    enum SearchKindT {
        SK_Here = 0,  ///< around the present direction
        SK_GW360Degree = 1,
        SK_GW360DegreeCounterClockWise = 2,
    };
};

class VELLOR_EXPORT PrismSearchControllerBaseC : public GUI::ControllerC {};

/// One search run: begins when activated, from the present direction, and stops on the first prism. Closes with 1, else
/// with 2.
class VELLOR_EXPORT PrismSearchControllerC : public PrismSearchControllerBaseC, public OBS::CommandC {
public:
    enum OperationT { SO_Start = 1, SO_Success = 2, SO_Failure = 3, SO_Stop = 4 };

    PrismSearchControllerC(int kind, int, int);

    /// The base's handling closes the controller after 2, 3 and 4.
    virtual void OnSearchOperation(int operation, int detail);
    void EndRun(int, int);

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;

private:
    void OnResult(int order, int error);

    int m_iKind;
    bool m_bRunning = false;
    OBS::ObserverC m_observer;
};

}  // namespace TBL
