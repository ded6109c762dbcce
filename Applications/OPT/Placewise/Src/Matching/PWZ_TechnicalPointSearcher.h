#pragma once

#include "ODM_DbTechnicalPoint.h"
#include "PWZ_MatchingSearcher.h"
#include "PWZ_ResectionTarget.h"

#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace GUIEx {
class ProgressDialog;
}

namespace PWZ {

/// Where the instrument saw the prism, from the instrument: easting and northing in the orientation in force.
PointC GetLocalPoint(const SDI::OPTMeasDataC& measurement);

/// Finds out on which known points of a job the measured reflectors stand.
class TechnicalPointSearcher {
public:
    using TargetT = std::shared_ptr<ResectionTarget>;
    struct FoundT {
        TargetT m_pReflector;
        TargetT m_pTarget;  ///< measured as the reflector, named and placed as the known point
    };

    /// Whether a search could find anything in this job: points with a place, and of the class asked for.
    static bool HasControlPoints(ODM::DbDatabaseC* job, bool controlPointsOnly);

    bool GetFilterControlPoints() const { return m_bControlPointsOnly; }
    void SetFilterControlPoints(bool on) { m_bControlPointsOnly = on; }
    void SetSearchingTolerances(double planimetric, double altimetric, bool withScale);

    /// Nothing is found when the user cancels.
    void Search(const std::vector<TargetT>& reflectors, ODM::DbDatabaseC* job, GUIEx::ProgressDialog& progress);

    /// Those that fit best first.
    const std::vector<FoundT>& GetTargets() const { return m_found; }
    MatchingSearcherC::OutcomeT GetOutcome() const { return m_outcome; }
    /// The last search found no point for it.
    bool IsStranger(const TargetT& reflector) const;
    /// Since the search somebody may have corrected the known point of a target, or deleted it.
    enum FollowedT { FO_Same, FO_Corrected, FO_Gone };
    FollowedT FollowKnownPoint(ResectionTarget& target) const;
    /// Its point is gone, and it is a stranger's.
    void Forget(const TargetT& target);
    bool HasKnownPoints() const { return !m_known.empty(); }
    /// The job has points, and none of them converts into the system of the measurement job.
    bool IsOtherSystem() const { return m_known.empty() && m_iNotConverted > 0; }
    /// Names of two points at the place of one target, the chosen one first.
    const std::vector<std::pair<StringC, StringC>>& GetSamePlaces() const { return m_samePlaces; }
    /// Points beside the chosen ones that fit as well.
    struct RivalsT {
        StringC m_strChosen;  ///< names
        StringC m_strOthers;
        double m_dShift = 0.0;  ///< so far would they move the station, or what it measures
    };
    const std::optional<RivalsT>& GetRivals() const { return m_rivals; }

private:
    struct KnownPointT {
        unsigned m_uId;
        StringC m_strPointId;
        SDI::PositionC m_position;
        /// Not from measuring alone.
        bool IsKnown() const { return m_position.GetCoordinateClass() == SDI::PositionC::CC_Control; }
    };

    bool AddKnownPoints(ODM::DbDatabaseC* job, GUIEx::ProgressDialog& progress);
    bool CanHavePrism(const KnownPointT& point, ODM::DbDatabaseC* job) const;
    static void PutOn(const KnownPointT& known, ODM::DbDatabaseC* job, ResectionTarget& target);
    std::vector<MatchC> SearchAmong(const std::vector<int>& points, GUIEx::ProgressDialog& progress,
                                    bool isChosen = false);
    std::vector<int> FindNear(const std::vector<MatchC>& matches) const;
    void AddTarget(const TargetT& reflector, const KnownPointT& known, ODM::DbDatabaseC* job);
    void FindSamePlace(const KnownPointT& known);
    void FindRivals(std::vector<MatchC> matches, const std::vector<int>& points);

    bool m_bControlPointsOnly = false;
    MatchingSearcherC m_matcher;
    std::vector<KnownPointT> m_known;  ///< the measured ones last
    int m_iNotConverted = 0;
    MatchingSearcherC::OutcomeT m_outcome = MatchingSearcherC::O_Nowhere;
    std::vector<FoundT> m_found;
    std::vector<TargetT> m_strangers;
    std::vector<std::pair<StringC, StringC>> m_samePlaces;
    std::optional<RivalsT> m_rivals;
};

}  // namespace PWZ
