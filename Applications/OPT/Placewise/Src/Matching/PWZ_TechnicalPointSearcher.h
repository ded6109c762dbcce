#pragma once

#include "ODM_DbTechnicalPoint.h"
#include "PWZ_MatchingSearcher.h"
#include "PWZ_ResectionTarget.h"

#include <memory>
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

    void SetFilterControlPoints(bool on) { m_bControlPointsOnly = on; }
    void SetSearchingTolerances(double planimetric, double altimetric, bool withScale);

    /// Nothing is found when the user cancels.
    void Search(const std::vector<TargetT>& reflectors, ODM::DbDatabaseC* job, GUIEx::ProgressDialog& progress);

    /// Those that fit best first.
    const std::vector<FoundT>& GetTargets() const { return m_found; }
    bool IsFound(const TargetT& reflector) const;
    bool HasKnownPoints() const { return !m_known.empty(); }
    /// The job has points, and none of them converts into the system of the measurement job.
    bool IsOtherSystem() const { return m_known.empty() && m_iNotConverted > 0; }
    /// Names of two points at the place of one target, the chosen one first.
    const std::vector<std::pair<StringC, StringC>>& GetSamePlaces() const { return m_samePlaces; }

private:
    enum GroupT {
        GR_Known,
        GR_Beside,  ///< measured within a metre of a known point
        GR_Again,   ///< measured where a known point is
        GR_Other
    };

    struct KnownPointT {
        unsigned m_uId;
        StringC m_strPointId;
        SDI::PositionC m_position;
        GroupT m_group = GR_Other;
    };

    bool AddKnownPoints(ODM::DbDatabaseC* job, GUIEx::ProgressDialog& progress);
    void SortByGroup();
    std::size_t GetEnd(GroupT last) const;
    std::vector<MatchC> SearchAmong(std::size_t end, GUIEx::ProgressDialog& progress);
    void AddTarget(const TargetT& reflector, const KnownPointT& known, ODM::DbDatabaseC* job);
    void FindSamePlace(const KnownPointT& known);

    bool m_bControlPointsOnly = false;
    MatchingSearcherC m_matcher;
    std::vector<KnownPointT> m_known;
    int m_iNotConverted = 0;
    std::vector<FoundT> m_found;
    std::vector<std::pair<StringC, StringC>> m_samePlaces;
};

}  // namespace PWZ
