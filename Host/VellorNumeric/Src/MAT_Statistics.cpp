/*
 * Computes a weighted mean and its standard deviations in two passes, one for the mean and one for
 * the squared deviations.
 */
#include "MAT_Statistics.h"

#include "MAT_Result.h"

#include <cmath>

namespace MAT {

int WeightedMean(int n, const double* values, const double* weights, const double* /*errors*/, double& mean,
                 double& sdMean, double& sdSingle, double*, double*)
{
    if (n < 1) {
        return MAT_DataMissing;
    }
    // Northings have seven digits and differ in the tenth.
    double weightSum = 0.0;
    double sum = 0.0;
    for (int i = 0; i < n; ++i) {
        weightSum += weights[i];
        sum += weights[i] * (values[i] - values[0]);
    }
    // Written as a negation so that a NaN sum is turned away too, before the division.
    if (!(weightSum > 0.0)) {
        return MAT_DataMissing;
    }
    const double reduced = sum / weightSum;
    double squares = 0.0;
    for (int i = 0; i < n; ++i) {
        const double deviation = values[i] - values[0] - reduced;
        squares += weights[i] * deviation * deviation;
    }
    mean = values[0] + reduced;
    // One value has no scatter, and n - 1 would divide by zero.
    sdSingle = n > 1 ? std::sqrt(squares / (n - 1)) : 0.0;
    sdMean = sdSingle / std::sqrt(weightSum);
    return 0;
}

}  // namespace MAT
