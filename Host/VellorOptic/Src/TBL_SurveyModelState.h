#pragma once

#include "OBS_Observer.h"
#include "TBL_SurveyModel.h"
#include "TPI_Borrowed.h"

#include <deque>

namespace TBL {

/// Distances to one prism, taken one after the other for their mean.
struct DistanceMeanT {
    int m_iCount = 0;
    double m_dMean = 0.0;
    double m_dSquares = 0.0;  ///< sum of squared deviations
    SDI::OPTMeasDataC m_first;

    void Add(const SDI::OPTMeasDataC& reading);
};

struct SurveyModelC::StateT {
    explicit StateT(SurveyModelC& model);

    void SetMeasurement(const SDI::OPTMeasDataC& measurement);
    /// It is not to be stored any more. Its values stay until the telescope moves.
    void DropMeasurement() { m_bMeasured = false; }
    /// By now the prism may be anywhere: the values go, too, and the screens hear of it.
    void LoseMeasurement();
    /// A distance was measured or a measurement set, and not dropped since, here or on the instrument.
    bool IsMeasured() const;
    bool IsDropped() const { return m_bShown && !IsMeasured(); }
    /// Once the telescope has left a dropped measurement, the present angles are all that there is.
    void UpdateAngles();
    // For each screen that opens and closes. They may overlap: the next one opens before the last has closed.
    void TakeTarget();
    void GiveBackTarget();

    SurveyModelC& m_model;
    TPI::MeasDataC m_measurement;
    SDI::PositionC m_position;
    TPI::InstrumentSetupC m_setup;        ///< in force when the measurement was taken
    std::optional<TPI::MeasDataC> m_own;  ///< configuration that this model keeps for itself
    TargetT m_target = TG_Chosen;
    int m_iScreens = 0;                     ///< that measure the target
    std::optional<TPI::MeasDataC> m_prism;  ///< as the last of them has left it, for the next one
    TPI::BorrowedC m_targetBefore{TPI::BorrowedC::BS_Target};
    TPI::BorrowedC m_reflectorless{TPI::BorrowedC::BS_Reflectorless};
    DistanceMeanT m_mean;
    std::deque<StringC> m_storedIds;  ///< of the last points
    OBS::ObserverC m_configObserver;

private:
    bool m_bMeasured = false;
    bool m_bShown = false;            ///< the measurement is more than the present angles
    unsigned m_uResets = 0;           ///< of the instrument's distance, when the measurement was taken
    SDI::OPTMeasDataC m_lineOfSight;  ///< at that moment
};

/// Sets the distance, and the height difference that follows from it.
void SetDistance(SDI::OPTMeasDataC& measurement, double slopeDistance);

/// Of a measurement in either face, from the setup in force.
SDI::PositionC ComputePosition(const SDI::OPTMeasDataC& measurement);

}  // namespace TBL
