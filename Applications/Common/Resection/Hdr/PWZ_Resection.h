#pragma once

#include "PWZ_ResectionResults.h"
#include "PWZ_ResectionTarget.h"
#include "PWZ_ResectionUser.h"
#include "SDI_OPTCorrection.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"

#include <optional>
#include <vector>

namespace PWZ {

/// Computes where a total station stands from what it measured to known points.
///
/// Set the options, add the targets, compute position and height, select a solution: then GetSetupComputed() is a setup
/// that can be prepared, stored and put in force by the results model.
class Resection {
public:
    explicit Resection(const ResectionUserT& user) : m_user(user) {}
    virtual ~Resection() = default;

    const ResectionUserT& GetUser() const { return m_user; }

    void SetTolerances(double position, double height);
    bool GetComputeOrientation() const { return m_bComputeOrientation; }
    void SetComputeOrientation(bool compute) { m_bComputeOrientation = compute; }
    /// Off: the station stays where it is, and one target is enough.
    bool GetComputePosition() const { return m_bComputePosition; }
    void SetComputePosition(bool compute) { m_bComputePosition = compute; }
    bool GetComputeHeight() const { return m_bComputeHeight; }
    void SetComputeHeight(bool compute) { m_bComputeHeight = compute; }
    void SetComputeScale(bool compute) { m_bComputeScale = compute; }
    /// 0 standard, 1 robust.
    int GetWeighting() const { return m_iWeighting; }
    void SetWeighting(int weighting) { m_iWeighting = weighting; }
    /// For Helmert heights: 0 by the inverse distance, 1 by its square.
    int GetHeightWeighting() const { return m_iHeightWeighting; }
    void SetHeightWeighting(int weighting) { m_iHeightWeighting = weighting; }

    ResectionTargetList* Targets() { return &m_targets; }
    const ResectionTargetList* Targets() const { return &m_targets; }
    ResectionResults* Results() { return &m_results; }
    const ResectionResults* Results() const { return &m_results; }

    /// In force when the targets were measured. Read from the instrument when nobody sets it.
    const SDI::OPTSetupDataC& GetSetupOld() const { return m_setupOld; }
    void SetSetupOld(const SDI::OPTSetupDataC& setup) { m_setupOld = setup; }
    void SetCorrection(const SDI::OPTCorrectionC& correction) { m_correction = correction; }
    const SDI::OPTSetupDataC& GetSetupComputed() const { return m_setupComputed; }
    SDI::OPTSetupDataC& GetSetupComputed() { return m_setupComputed; }

    // The outcome is in Results(). At most the first ten targets that are used and known enter a solution.
    void CalculateFreeStation();
    void CalculateTransferHeight();  ///< after a free station
    void CalculateHelmert();
    void CalculateHelmertHeight();  ///< after a Helmert transformation
    /// The kind of the last position once more; then the first solution, if there is one. ResectionResults::ErrorT.
    int Calculate();

    void SelectSolutionOne();
    void SelectSolutionTwo();
    bool IsSecondSolutionSelected() const { return m_results.IsSecondSolutionSelected(); }

    /// What has to be added to Hz readings in the old setup, between -π and π.
    double GetOrientationCorrection() const;
    void LogSetup(const SDI::OPTSetupDataC& setup) const;

private:
    using TargetsT = std::vector<std::shared_ptr<ResectionTarget>>;

    void CheckSetup();
    bool ComputesScale() const;
    /// Into the lists that the solvers read.
    TargetsT CollectTargets(ResectionTarget::UsageT purpose);
    void StartPosition(bool isHelmert, int source);
    bool StartHeight(bool isHelmert, int source, int leastTargets);
    int SolveFreeStation(ResectionResults& results, const std::vector<SDI::OPTMeasDataC>& measurements,
                         const std::vector<SDI::PositionC>& positions, bool withScale, int weighting) const;
    std::optional<ResectionResults> SolveWithout(const std::vector<bool>& isOut) const;
    void MarkMisfits();
    void MarkMisfit(std::size_t target, const ResectionResults& others);
    void MarkHeightMisfits(SDI::PositionC station);
    int SolveTransferHeight(SDI::PositionC& station, ResectionResults::ResidualsT& height, int weighting) const;
    void FinishPosition(SDI::OPTSetupDataC& setup, const SDI::PositionC& station, const char* logFormat);
    void FinishHeight(const char* logFormat);
    void FinishSetup();
    void LogObservations() const;
    void LogResiduals(int count) const;

    const ResectionUserT m_user;
    double m_dPositionTolerance = 0.005;
    double m_dHeightTolerance = 0.005;
    bool m_bComputeOrientation = true;
    bool m_bComputePosition = true;
    bool m_bComputeHeight = true;
    bool m_bComputeScale = false;
    int m_iWeighting = 0;
    int m_iHeightWeighting = 0;
    ResectionTargetList m_targets;
    ResectionResults m_results;
    std::vector<SDI::OPTMeasDataC> m_usedMeasurements;
    std::vector<SDI::PositionC> m_usedPositions;
    SDI::OPTSetupDataC m_setupOld;
    SDI::OPTCorrectionC m_correction;
    SDI::OPTSetupDataC m_setupComputed;
};

}  // namespace PWZ
