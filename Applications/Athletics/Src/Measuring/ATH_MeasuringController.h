#pragma once

#include "ATH_BaseController.h"
#include "OBS_Observer.h"
#include "TBL_Measurement.h"
#include "TBL_SurveyModel.h"
#include "TPI_Borrowed.h"

namespace ATH {

/// Base of the screens that measure. None of them stores points in the job.
class MeasuringControllerC : public BaseCONFControllerC, public TBL::MeasurementC {
public:
    explicit MeasuringControllerC(AppModelC* model);

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    /// Leaving while something is measured only stops that.
    bool ConfirmClose(bool leaving) override;
    void OnMeasurementEvent(int event, int state) override;

protected:
    void Measure();
    /// True, after telling the user, while the instrument works: a key pressed too early stores nothing.
    bool IsTooEarly();
    /// The last distance is used up: the next store needs another one.
    void FinishMeasurement();
    /// What was measured last, X is the easting; empty unless it has three coordinates.
    GMP::Point3DC GetMeasuredPoint() const;

private:
    TPI::BorrowedC m_mode{TPI::BorrowedC::BS_DistanceMode};
};

/// Base of the screens that declare marks: the point id of their survey model is the athlete's.
class DeclaringControllerC : public MeasuringControllerC {
public:
    explicit DeclaringControllerC(AppModelC* model);

    void OnControllerActivated() override;

protected:
    int GetLeavingQuestion() const override;
    /// Empty, after asking for it.
    StringC TakeAthleteId();
    /// False, after telling the user, when the scoreboard did not take it.
    bool Send(bool isValid, double mark);
    /// The attempt is over, and the next athlete's id can be typed.
    void Finish(bool isLogged, int notice);

    static constexpr int CT_AthleteId = 1;

    bool m_bIdUsed = false;  ///< by an attempt that was declared, and nobody has typed another one since

private:
    OBS::ObserverC m_idObserver{[this](int, int) { m_bIdUsed = false; }};
};

}  // namespace ATH
