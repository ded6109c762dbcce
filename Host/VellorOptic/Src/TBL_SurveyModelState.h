#pragma once

#include "OBS_Observer.h"
#include "TBL_SurveyModel.h"

namespace TBL {

/// Distances taken one after the other for their mean.
struct DistanceMeanT {
    int m_iCount = 0;
    double m_dMean = 0.0;
    double m_dSquares = 0.0;  ///< sum of squared deviations

    void Add(double distance)
    {
        ++m_iCount;
        const double deviation = distance - m_dMean;
        m_dMean += deviation / m_iCount;
        m_dSquares += deviation * (distance - m_dMean);
    }
};

struct SurveyModelC::StateT {
    explicit StateT(SurveyModelC& model);

    /// The present angles, unless a distance or a measurement of the application is there.
    void UpdateAngles();

    SurveyModelC& m_model;
    TPI::MeasDataC m_measurement;
    SDI::PositionC m_position;
    bool m_bMeasured = false;             ///< a distance was measured or a measurement set, and not dropped since
    std::optional<TPI::MeasDataC> m_own;  ///< configuration that this model keeps for itself
    DistanceMeanT m_mean;
    OBS::ObserverC m_configObserver;
};

}  // namespace TBL
