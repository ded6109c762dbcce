#pragma once

#include "GUI_Model.h"
#include "GUI_ModelHandler.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"

#include <memory>

namespace ABL {
class SurveyModelC;
}
namespace GMP {
class Point3DC;
}

namespace WP {

/// The road library's way to the instrument: a measuring application derives from it. Keeps computations at four a
/// second, and tells expensive ones how much of their work to do.
class RoadModelC : public OBS::CommandC, public GUI::ModelC {
public:
    RoadModelC();
    RoadModelC(const RoadModelC&) = delete;
    RoadModelC& operator=(const RoadModelC&) = delete;

    virtual void AttachMeasurementObserver();
    void DetachMeasurementObserver();
    /// Position of the instrument.
    virtual bool GetStationPoint(GMP::Point3DC& point) const = 0;
    virtual double GetTargetHeight() const = 0;
    virtual double GetVerticalOffset() const = 0;
    virtual void OnMeasurementReceived(int, int) {}

    OBS::SubjectC* GetSubject() { return &m_subject; }
    /// False for null.
    bool SetSurveyModel(ABL::SurveyModelC* model);
    ABL::SurveyModelC* GetSurveyModel() const;

    bool IsContinuousMeasureMode() const { return m_bContinuous; }
    double GetPerformanceFactor() const { return m_dPerformance; }  ///< [0, 1]
    bool IsPerformanceFactorActive() const { return m_bPerformanceActive; }
    bool IsCoordinatesModified() const { return m_bCoordinatesModified; }
    bool IsRoadCalculationInProgress() const { return m_bCalculating; }

    /// A quarter of a second has passed since InitTimeSinceLastShot.
    bool Verify4HzUpdate() const;

protected:
    void InitTimeSinceLastShot();
    static unsigned GetSystemTime();  ///< milliseconds of the UTC day
    /// From two system times around one computation: a third less at most, half more at most.
    void ModifyPerformanceFactor(unsigned start, unsigned end);

    std::unique_ptr<OBS::ObserverC> m_pMeasurementObserver;
    double m_dPerformance = 1.0;
    bool m_bContinuous = false;
    bool m_bPerformanceActive = false;
    bool m_bCoordinatesModified = false;
    bool m_bCalculating = false;

private:
    void OnRoadConfigModelChanged(int code, int);

    OBS::ObserverC m_configObserver;
    OBS::SubjectC m_subject;
    GUI::ModelHandlerC m_surveyModel;
    double m_dLastShot;  ///< seconds of the day
};

/// Points come one after the other, without a key for each.
bool IsContinuousMeasureModeActive();

}  // namespace WP
