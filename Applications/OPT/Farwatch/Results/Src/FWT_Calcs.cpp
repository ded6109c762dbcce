/*
 * Turns the measurements of one position into mean, spread and latest coordinates, and expresses
 * how far a point lies from the nominal position, as coordinate differences or as along and offset
 * of an alignment. CoordsStatistics has to fill the results first, because CoordsDeltas without a
 * point reads the mean it stored. Values that can't be computed travel on as undefined or empty
 * results.
 */
#include "FWT_Calcs.h"

#include "API_Log.h"
#include "FWT_DbPositionMeasureListIterator.h"
#include "FWT_MonitoringSet.h"
#include "FWT_PositionResults.h"
#include "FWT_Texts.h"
#include "GUIEx_ProgressManager.h"
#include "MAT_Statistics.h"

#include <cmath>

namespace FWT::Calcs {
namespace {

struct MeanT {
    double m_dMean = GMP::UNDEFINED;
    double m_dSigma = GMP::UNDEFINED;
};

/// Undefined for no values and for one that is.
MeanT ComputeMean(const std::vector<double>& values)
{
    // Equal weights make this a plain mean; sigmaOfMean is taken from the call only to be dropped.
    const std::vector<double> weights(values.size(), 1.0);
    const std::vector<double> errors(values.size(), 0.0);
    MeanT result;
    double sigmaOfMean = 0.0;
    if (values.empty() || MAT::WeightedMean(static_cast<int>(values.size()), values.data(), weights.data(),
                                            errors.data(), result.m_dMean, sigmaOfMean, result.m_dSigma) != 0) {
        return {};
    }
    return result;
}

Point GetNominal(const PositionResults& results)
{
    return results.DesignPos->GetCoordinates();
}

}  // namespace

Displacements AlignmentDisplacement(const Point& reference, const Point& point, const AlignmentAzimuth& azimuth)
{
    const Point moved = Deltas(reference, point);
    // Height plays no part, so an undefined Z does not empty the result.
    if (!azimuth.IsActive() || GMP::IsNAN(moved.GetX()) || GMP::IsNAN(moved.GetY())) {
        return {};
    }
    // The azimuth is in radians and counts from Y towards X. With azimuth 0 a move of (2, 5) is 5
    // along and 2 offset; with a quarter turn it is 2 along and -5 offset.
    const double sine = std::sin(azimuth.GetAzimuth());
    const double cosine = std::cos(azimuth.GetAzimuth());
    return {moved.GetX() * sine + moved.GetY() * cosine, moved.GetX() * cosine - moved.GetY() * sine};
}

Displacements AlignmentDisplacement(const PositionResults& results, const MonitoringSet& set, const Point& point)
{
    // The position's own azimuth wins over that of the set; if neither is active, the result is
    // empty.
    const AlignmentAzimuth& own = results.DesignPos->m_alignmentAzimuth;
    return AlignmentDisplacement(GetNominal(results), point, own.IsActive() ? own : set.GetAlignmentAz());
}

Point Deltas(const Point& from, const Point& to)
{
    return {to.GetX() - from.GetX(), to.GetY() - from.GetY(), to.GetZ() - from.GetZ()};
}

Point CoordsDeltas(const PositionResults& results)
{
    return CoordsDeltas(results, results.AvgCoords);
}

Point CoordsDeltas(const PositionResults& results, const Point& point)
{
    return Deltas(GetNominal(results), point);
}

// Starts at the current item and runs to the last, so the list has to stand at its beginning and
// be in time order for the last point to be the newest. When the user cancels, it returns before
// anything is stored in results.
void CoordsStatistics(PositionResults& results, DbPositionMeasureListIterator& measurements,
                      GUIEx::ProgressManager& progress)
{
    API::Log(LOG, 4, "Calcs.CoordsStatistics for point %.32S", results.DesignPos->GetName());
    std::vector<double> x;
    std::vector<double> y;
    std::vector<double> z;
    Point last;
    double lastTime = 0.0;
    for (bool isThere = !measurements.IsEmpty(); isThere; isThere = measurements.Advance()) {
        // A damaged record has no coordinates.
        if (const Point point = measurements.GetCurrentItem()->GetPosition().GetCoordinates(); !point.IsEmpty()) {
            x.push_back(point.GetX());
            y.push_back(point.GetY());
            z.push_back(point.GetZ());
            last = point;
            lastTime = measurements.GetCurrentItem()->GetTimeStamp();
        }
        if (!progress.Step()) {
            return;
        }
    }
    const MeanT meanX = ComputeMean(x);
    const MeanT meanY = ComputeMean(y);
    const MeanT meanZ = ComputeMean(z);
    results.AvgCoords.Set(meanX.m_dMean, meanY.m_dMean, meanZ.m_dMean);
    results.StdCoords.Set(meanX.m_dSigma, meanY.m_dSigma, meanZ.m_dSigma);
    results.SetsCount = static_cast<int>(x.size());
    results.LastCoords = last;
    results.LastTime = lastTime;
    API::Log(LOG, 4, " measures %d", results.SetsCount);
}

}  // namespace FWT::Calcs
