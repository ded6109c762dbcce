#pragma once

#include "PWZ_Motion.h"
#include "PWZ_Point.h"
#include "PWZ_PointGrid.h"

#include <optional>
#include <vector>

namespace GUIEx {
class ProgressI;
}

namespace PWZ {

/// A measured point stands on a known one.
struct MatchC {
    int m_iSource;  ///< in the order added, as the target
    int m_iTarget;
    double m_dError;  ///< metres, in plan
};

/// Other matches for the same points.
struct RivalT {
    std::vector<MatchC> m_matches;
    double m_dShift;  ///< metres by which they would move the instrument, or what it measured
};

/// Finds measured points among known ones, wherever the instrument stands and looks to: distances and height
/// differences between points are the same for both.
///
/// Each known pair that is as far apart as two measured points could be them. That places all other measured points,
/// and a known point waits there or it does not. The place where most of them fit best is the answer, unless another
/// place fits nearly as well, or so many known points would fit somewhere by chance.
class MatchingSearcherC {
public:
    /// What a search has come to; the better, the higher.
    enum OutcomeT {
        O_Nowhere,
        O_SeveralWays,  ///< as the corners of a rectangle do
        O_Doubtful,     ///< found, but so few fit by chance now and then: the surveyor knows where the prisms stand
        O_Certain,
    };

    static constexpr double PLANIMETRIC_TOLERANCE = 0.1;
    static constexpr double ALTIMETRIC_TOLERANCE = 0.1;

    void SetSources(std::vector<PointC> points) { m_sources = std::move(points); }
    /// @param measured beside the known ones, and known from that alone; their numbers follow
    void SetTargets(std::vector<PointC> known, const std::vector<PointC>& measured = {});
    /// @param withScale measured distances may be too long or short by one factor; then the first is that of lengths
    void SetSearchingTolerances(double planimetric, double altimetric, bool withScale = false);

    /// The best first; empty when there is no answer, or when it was cancelled.
    /// @param isChosen the targets stand where the sources were found already: none of them fits by chance
    std::vector<MatchC> SearchMatches(GUIEx::ProgressI* progress = nullptr, bool isChosen = false);
    OutcomeT GetOutcome() const { return m_outcome; }
    /// After a search that found known points: measured ones beside them that fit as well, if there are.
    std::optional<RivalT> FindRival() const;

private:
    struct PlaceT {
        std::vector<int> m_targets;  ///< of each source, -1 for none
        MotionC m_motion;
        double m_dCost = 0.0;
    };

    std::vector<int> SpreadSources() const;
    bool SearchPairs(int first, int second, GUIEx::ProgressI* progress);
    void TryPair(int first, int second, int targetOfFirst, int targetOfSecond);
    bool Improve(PlaceT& place) const;
    bool Assign(PlaceT& place) const;
    int FindTarget(int source, const MotionC& motion) const;
    double GetCost(int source, int target, const MotionC& motion) const;
    bool IsOnMeasured(const PlaceT& place) const;
    std::vector<MatchC> GetMatches(const PlaceT& place) const;
    bool IsSamePlace(const PlaceT& a, const PlaceT& b) const;
    void Keep(PlaceT place);
    double CountByChance(const PlaceT& place) const;

    std::vector<PointC> m_sources;
    PointGridC m_targets;
    int m_iKnown = 0;  ///< so many, then the measured ones
    double m_dLengthTolerance = PLANIMETRIC_TOLERANCE;
    double m_dHeightTolerance = ALTIMETRIC_TOLERANCE;
    bool m_bWithScale = false;
    OutcomeT m_outcome = O_Nowhere;
    std::vector<PlaceT> m_places;        ///< that differ, the best first
    std::optional<PlaceT> m_onMeasured;  ///< the best such place, also where the known points are meant
};

}  // namespace PWZ
