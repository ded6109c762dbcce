#pragma once

#include "ABL_IdGenerator.h"
#include "ABL_PointIdModel.h"
#include "ABL_SensorUse.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"
#include "TBL_MeasProgram.h"
#include "TBL_MeasResults.h"
#include "TBL_Measurement.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace TBL {

/// Runs the programs of one measuring screen. Everything that the screen hears comes from the event loop; after each
/// call the engine looks whether the program was replaced or the screen has gone.
class MeasurementC::EngineC : public std::enable_shared_from_this<MeasurementC::EngineC> {
public:
    explicit EngineC(MeasurementC& owner) : m_pOwner(&owner) {}
    ~EngineC();

    void SetModel(SurveyModelC* model);
    SurveyModelC* GetModel() const;
    void Activate();
    void Deactivate();
    void Forget() { m_pOwner = nullptr; }

    bool StartDistance();
    void Run(std::vector<MeasProgramC::EntryT> steps, double hz, double v);
    void Stop();
    void EndAveraging();
    void Trigger();
    /// Makes a reading the current measurement; false for one without a distance.
    bool TakeReading(unsigned short handle);
    void AverageFaces();
    void ShowAverage();
    void SetState(int state);

    bool IsTracking() const { return m_distance && m_distance->m_bTracking && TPI::Sensor()->IsTracking(); }
    bool IsMeasuring() const { return m_bProgram || m_distance; }
    /// A distance, turn, search or picture is under way, tracking apart.
    bool IsWaiting() const;
    bool IsPaused() const { return m_bPaused; }

    int m_iState = MS_Ready;
    std::unique_ptr<MeasResultsC> m_pResults;
    std::unique_ptr<ABL::IdGeneratorC> m_pIdGenerator =
        std::make_unique<ABL::IdGeneratorC>(ABL::PointIdModelC::IK_Measured, nullptr);
    std::optional<TPI::MeasDataC> m_first;  ///< kept for the average of a pair
    std::optional<TPI::MeasDataC> m_second;
    std::optional<TPI::MeasDataC> m_average;
    CameraServiceC* m_pCamera = nullptr;
    std::optional<std::pair<int, double>> m_confirmedStation;  ///< status and time of its setup
    unsigned m_uForgottenBacksight = 0;                        ///< id of a setup record
    OBS::SubjectC m_distSubject;

private:
    struct DistanceT {
        bool m_bTracking;
        bool m_bReadingTaken = false;  ///< and the end of its order not heard of yet
        bool m_bLockLost = false;
    };

    /// Runs later, unless the screen has closed by then.
    void Later(std::function<void()> function);
    void Tell(int event, int state);
    void TellStart();
    void DoStep();
    bool Begin(MeasProgramC::EntryT step);
    void DoTurn(double hz, double v, int face);
    void TakePicture(int device);
    void FinishStep(int error);
    void EndProgram(int result);
    void OnReading(unsigned short handle);
    void OnOrderDone(int order, int error);
    void OnLock(int error);
    void OnFailure(int error);
    void ReportError(int error) const;
    bool EndDistance() { return std::exchange(m_distance, std::nullopt).has_value(); }  ///< there was one
    void EndTracking();
    void WatchOrder();
    void CheckOrder();
    int GetStep(std::size_t index) const { return index < m_steps.size() ? m_steps[index].m_iStep : 0; }

    MeasurementC* m_pOwner;
    GUI::ModelHandlerC m_model;
    bool m_bActive = false;
    std::optional<ABL::SensorUseC> m_use;
    bool m_bDisplayAwaited = false;
    int m_iCheckTimer = 0;

    std::vector<MeasProgramC::EntryT> m_steps;
    std::size_t m_uStep = 0;
    double m_dHz = 0.0;
    double m_dV = 0.0;
    bool m_bProgram = false;
    unsigned m_uGeneration = 0;  ///< counts programs and stops
    unsigned m_uPrograms = 0;
    bool m_bPaused = false;
    TPI::SensorC::OrderT m_waiting = TPI::SensorC::OR_None;
    std::optional<DistanceT> m_distance;  ///< started here and not ended
    bool m_bStartUntold = false;          ///< of a distance that may have ended since

    OBS::ObserverC m_readings{[this](int handle, int) { OnReading(static_cast<unsigned short>(handle)); }};
    OBS::ObserverC m_orders{[this](int order, int error) { OnOrderDone(order, error); }};
    OBS::ObserverC m_searches{[this](int event, int kind) {
        if (m_pOwner != nullptr) {
            m_pOwner->OnSearchEvent(event, kind);
        }
    }};
};

/// Waits for MeasurementC::TriggerSecondFace.
inline constexpr int MP_WAIT_FOR_USER = 100;

/// (event, kind) of the prism searches among the instrument's functions.
OBS::SubjectC& GetSearchSubject();

}  // namespace TBL
