/*
 * Keeps the outcome of one resection and judges it: solver states as errors, sigmas against
 * tolerances, and the fit of single targets. Resection fills it by calling Reset, then storing the
 * position and then the height. The residual arrays follow the order of m_positionTargets or
 * m_heightTargets, so arrays and lists must come from the same run.
 */
#include "PWZ_ResectionResults.h"

#include "API_Assert.h"
#include "MAT_Result.h"

#include <algorithm>
#include <cmath>

namespace PWZ {

void ResectionResults::Reset()
{
    // The method outlives the reset, because Calculate reads it to repeat the last one.
    const bool isHelmert = m_bHelmert;
    for (ResidualsT* residuals : {&m_direction, &m_distance, &m_height}) {
        residuals->fill({});
    }
    for (OffsetsT* offsets : {&m_east, &m_east2, &m_north, &m_north2}) {
        // A slot without a target must differ from a perfect fit of 0.0. MarkMisfits sums only the
        // defined ones.
        offsets->fill(GMP::UNDEFINED);
    }
    m_station1 = m_station2 = SDI::PositionC();
    m_station1.SetCoordinateClass(SDI::PositionC::CC_Reference);
    m_setup1 = m_setup2 = SDI::OPTSetupDataC();
    m_iPositionStatus = m_iHeightStatus = 0;
    m_dScale = 1.0;
    m_dPullOfOutliers = 0.0;
    m_bScaleComputed = m_bSecondSolution = m_bSecondSelected = false;
    m_kind = RK_None;
    m_bHelmert = isHelmert;
    m_iTargetCount = 0;
    m_positionTargets.clear();
    m_heightTargets.clear();
}

int ResectionResults::GetError(int status)
{
    switch (status) {
        case MAT::MAT_OneSolution:
        case MAT::MAT_TwoSolutions:
        case MAT::MAT_2DSolution:
        case MAT::MAT_3DSolution:
            return RE_None;
        case 1:
        case 3:
        case 6:
        case NOT_ENOUGH_OBSERVATIONS:
            return RE_BadDistribution;
        case 2:
        case 4:
        case 5:
            return RE_BadData;
        default:
            // Codes from MAT_NotConvertible up to 21 mean no convergence. Any code still left is
            // reported and treated as bad data.
            if (status >= MAT::MAT_NotConvertible && status <= 21) {
                return RE_NotConverted;
            }
            VERIFY(!"known solver code");
            return RE_BadData;
    }
}

// The pointers lead into this object, so they last no longer than it does, and Reset empties what
// they point to.
std::vector<const SDI::OPTSetupDataC*> ResectionResults::GetSolutions() const
{
    std::vector<const SDI::OPTSetupDataC*> solutions;
    if (IsPositionValid()) {
        solutions.push_back(&m_setup1);
    }
    if (m_bSecondSolution) {
        solutions.push_back(&m_setup2);
    }
    return solutions;
}

bool ResectionResults::IsOrientationWithinTolerance(double radians) const
{
    return IsPositionValid() && GetSetup().GetOrientationSigma() < 2.0 * radians;
}

bool ResectionResults::IsPositionWithinTolerance(double metres) const
{
    const SDI::QualityC& quality = GetStation().GetQuality();
    // Sigmas of 3 and 4 mm make 5 mm, which passes a tolerance of 3 mm because the limit is twice
    // that, 6 mm.
    return IsPositionValid() && std::hypot(quality.GetSigma(0), quality.GetSigma(2)) < 2.0 * metres;
}

bool ResectionResults::IsHeightWithinTolerance(double metres) const
{
    return IsHeightValid() && GetStation().GetQuality().GetSigma(5) < 2.0 * metres;
}

bool ResectionResults::IsScalePlausible() const
{
    // Allows 1000 ppm either way, limits included.
    return m_bScaleComputed && m_dScale >= 0.999 && m_dScale <= 1.001;
}

bool ResectionResults::HasOutlier(const ResidualsT& residuals)
{
    return std::ranges::any_of(residuals, [](const MAT::ResidualValue& residual) { return residual.outlier != 0; });
}

// Looks the target up by address, not by its name. A target outside a list keeps the default
// values for that part.
TargetResidualsT ResectionResults::GetResiduals(const ResectionTarget& target) const
{
    const auto find = [&](const auto& targets) {
        return static_cast<std::size_t>(std::ranges::find(targets, &target, &std::shared_ptr<ResectionTarget>::get) -
                                        targets.begin());
    };
    TargetResidualsT residuals;
    if (const std::size_t i = find(m_positionTargets); i < m_positionTargets.size()) {
        residuals.m_direction = m_direction[i];
        residuals.m_distance = m_distance[i];
        residuals.m_dEasting = m_bSecondSelected ? m_east2[i] : m_east[i];
        residuals.m_dNorthing = m_bSecondSelected ? m_north2[i] : m_north[i];
    }
    // Needs its own search: the fourth position target may be the second height target.
    if (const std::size_t i = find(m_heightTargets); i < m_heightTargets.size()) {
        residuals.m_height = m_height[i];
    }
    return residuals;
}

// Only direction and distance count; a bad height alone does not make the target an outlier.
bool ResectionResults::IsTargetOutlier(const ResectionTarget& target) const
{
    const TargetResidualsT fit = GetResiduals(target);
    return fit.m_direction.outlier != 0 || fit.m_distance.outlier != 0;
}

}  // namespace PWZ
