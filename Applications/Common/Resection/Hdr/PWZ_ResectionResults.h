#pragma once

#include "GMP_Undefined.h"
#include "MAT_StationSolver.h"
#include "PWZ_ResectionTarget.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"

#include <array>
#include <memory>
#include <vector>

namespace PWZ {

inline bool IsValueDefined(const double* value)
{
    return !GMP::IsNAN(*value);
}

/// How one target fits: measured − computed, undefined where it took no part.
struct TargetResidualsT {
    MAT::ResidualValue m_direction;
    MAT::ResidualValue m_distance;
    MAT::ResidualValue m_height;
    double m_dEasting = GMP::UNDEFINED;
    double m_dNorthing = GMP::UNDEFINED;
};

/// What the last computation of a resection gave.
class ResectionResults {
public:
    static constexpr std::size_t MAX_TARGETS = 10;
    static constexpr int NOT_ENOUGH_OBSERVATIONS = 12;
    enum KindT { RK_None = 1, RK_Position = 2, RK_Height = 3, RK_PositionAndHeight = 4 };
    enum ErrorT { RE_None = 0, RE_BadData = 1, RE_BadDistribution = 2, RE_NotConverted = 3 };

    ResectionResults() { Reset(); }
    void Reset();

    bool IsPositionValid() const { return m_kind == RK_Position || m_kind == RK_PositionAndHeight; }
    bool IsHeightValid() const { return m_kind == RK_Height || m_kind == RK_PositionAndHeight; }
    bool IsHelmert() const { return m_bHelmert; }
    bool HasSecondSolution() const { return m_bSecondSolution; }
    bool IsSecondSolutionSelected() const { return m_bSecondSelected; }
    /// ErrorT.
    int GetPositionError() const { return GetError(m_iPositionStatus); }
    int GetHeightError() const { return GetError(m_iHeightStatus); }

    int GetTargetCount() const { return m_iTargetCount; }  ///< in the last solution
    int GetPositionObservationCount() const { return static_cast<int>(m_positionTargets.size()); }
    int GetHeightObservationCount() const { return static_cast<int>(m_heightTargets.size()); }
    double GetScale() const { return m_dScale; }
    bool IsScaleComputed() const { return m_bScaleComputed; }
    const SDI::PositionC& GetStation() const { return m_bSecondSelected ? m_station2 : m_station1; }
    /// One or two, each with its station; none without a position.
    std::vector<const SDI::OPTSetupDataC*> GetSolutions() const;
    const SDI::OPTSetupDataC& GetSetup() const { return m_bSecondSelected ? m_setup2 : m_setup1; }

    // Of the selected solution. False when it has no such part.
    bool IsOrientationWithinTolerance(double radians) const;
    bool IsPositionWithinTolerance(double metres) const;
    bool IsHeightWithinTolerance(double metres) const;
    /// Within 1000 ppm; false when no scale was computed.
    bool IsScalePlausible() const;

    bool HasDirectionOutlier() const { return HasOutlier(m_direction); }
    bool HasDistanceOutlier() const { return HasOutlier(m_distance); }
    bool HasHeightOutlier() const { return HasOutlier(m_height); }
    /// Of the selected solution. Targets that took no part have no residuals, so entries can't be counted off.
    TargetResidualsT GetResiduals(const ResectionTarget& target) const;
    /// In direction or distance; its height is not looked at.
    bool IsTargetOutlier(const ResectionTarget& target) const;
    /// By how many metres such targets draw the station aside.
    double GetPullOfOutliers() const { return m_dPullOfOutliers; }

private:
    friend class Resection;
    using ResidualsT = std::array<MAT::ResidualValue, MAX_TARGETS>;
    using OffsetsT = std::array<double, MAX_TARGETS>;

    static int GetError(int status);
    static bool HasOutlier(const ResidualsT& residuals);

    ResidualsT m_direction;
    ResidualsT m_distance;
    ResidualsT m_height;
    OffsetsT m_east;
    OffsetsT m_east2;
    OffsetsT m_north;
    OffsetsT m_north2;
    SDI::PositionC m_station1;
    SDI::PositionC m_station2;
    SDI::OPTSetupDataC m_setup1;
    SDI::OPTSetupDataC m_setup2;
    int m_iPositionStatus = 0;
    int m_iHeightStatus = 0;
    double m_dScale = 1.0;
    bool m_bScaleComputed = false;
    double m_dPullOfOutliers = 0.0;
    bool m_bSecondSolution = false;
    bool m_bSecondSelected = false;
    KindT m_kind = RK_None;
    bool m_bHelmert = false;
    int m_iTargetCount = 0;
    std::vector<std::shared_ptr<ResectionTarget>> m_positionTargets;  ///< in the order of the residuals
    std::vector<std::shared_ptr<ResectionTarget>> m_heightTargets;
};

}  // namespace PWZ
