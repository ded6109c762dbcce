#pragma once

#include <optional>
#include <vector>

namespace SDI {
class OPTMeasDataC;
}

namespace PWZ {

/// Radians, as the telescope reads them in face I.
struct TelescopeAngles {
    double m_dHz = 0.0;
    double m_dV = 0.0;
};

/// Those of face I, in whichever it was measured.
TelescopeAngles GetFaceOneAngles(const SDI::OPTMeasDataC& measurement);

/// Keeps account of a search once round the horizon. Each run turns clockwise and ends at the first prism; many runs
/// make the circle.
///
/// An instrument that still gathers speed may stop at once on a prism just behind its start. Such a prism is passed by
/// a skip: the telescope is turned some way beyond it, and the next run begins there.
class PrismSearchProcedure {
public:
    enum StateT {
        Searching = 0,
        PrismFound = 1,
        SearchFailed = 2,
        SearchStopped = 3,
        SearchCompleted = 4,
        SkipRequested = 5,  ///< turn to GetRequiredPositAngles and go on
        SkipAbandoned = 6,  ///< turn back there; skipping did not help
    };

    /// From the present direction; forgets all that was before.
    void Initialize(const TelescopeAngles& angles);
    bool IsSearchInitialized() const { return m_initial.has_value(); }

    void StartSearch(const TelescopeAngles& angles);
    /// The telescope turned. True when it has seen the whole horizon.
    bool FollowTelescope(double hz);
    double GetRemaining() const { return m_dRemaining; }  ///< of the horizon, while a run goes on
    StateT GetState() const { return m_state; }
    void SetState(StateT state) { m_state = state; }
    void EndSearch(const TelescopeAngles& angles);

    bool NoPrismsFound() const { return m_state != PrismFound && m_prisms.empty(); }
    bool NewPrismFound() const { return m_state == PrismFound && RemainingToSearch() > 0.0; }
    double RemainingToSearch() const;
    /// The first prism, found again, ends the search now. An instrument that gathers speed finds it twice at the
    /// beginning, too.
    bool IsNearlyRound() const;
    int PrismCount() const { return static_cast<int>(m_prisms.size()); }
    void RemoveLastPrism();

    // Ask for the state and the angles afterwards.
    void SkipPosition(const TelescopeAngles& angles);
    void SkipOrigin();
    void SkipLastSkip();
    bool HasValidSkippingPosition() const { return m_skippingPosition.has_value(); }
    const TelescopeAngles& GetRequiredPositAngles() const { return m_required; }
    void ResetSkipAttempt() { m_iSkipAttempt = 0; }
    void ResetSkip();
    bool HasValidGatheringSpeedPrism() const { return m_bGatheringSpeedPrism; }

private:
    void AddCoveredAngle(double angle);
    void OnPrismFoundWhenGatheringSpeed(const TelescopeAngles& angles);
    void SkipFarthestPrism();

    std::optional<TelescopeAngles> m_initial;
    std::vector<TelescopeAngles> m_prisms;
    double m_dTotalCovered = 0.0;
    StateT m_state = Searching;

    // Of the present run.
    double m_dRemainingAtBegin = 0.0;
    double m_dRemaining = 0.0;
    double m_dLastHz = 0.0;

    std::optional<TelescopeAngles> m_skippingPosition;  ///< from where the skips began
    int m_iSkipAttempt = 0;
    TelescopeAngles m_required;
    bool m_bGatheringSpeedPrism = false;
};

}  // namespace PWZ
