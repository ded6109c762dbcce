#pragma once

#include "WP_RoadModel.h"

namespace RDT {

/// Passes each position of the instrument in use on to the setout.
class RoadModelC : public WP::RoadModelC {
public:
    RoadModelC();

    bool GetStationPoint(GMP::Point3DC& point) const override;
    double GetTargetHeight() const override;
    double GetVerticalOffset() const override { return 0.0; }
    void OnMeasurementReceived(int, int) override;

private:
    void Recalculate(int change);
    /// Figures of a place that was left would mislead.
    void LosePosition();
};

}  // namespace RDT
