/*
 * Matches measured reflectors with the points of a job and keeps the result for the caller. Search
 * reads the usable points into m_known, gives the matcher the reflectors as sources and selections
 * of m_known as targets, and turns the matches into m_found, leaving the rest in m_strangers.
 * Matches refer to points by index, so m_known must keep its order during a search, those of
 * control class first. Afterwards FollowKnownPoint compares a target with the job again, by the
 * same rules as the search, and Forget gives a reflector back to the strangers.
 */
#include "PWZ_TechnicalPointSearcher.h"

#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GUIEx_ProgressDialog.h"
#include "GUIEx_ProgressManager.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "PWZ_PrismSearchProcedure.h"
#include "PWZ_Texts.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <string>
#include <unordered_map>
#include <unordered_set>

namespace PWZ {
namespace {

// A position without height gets an undefined one, which height comparisons then let pass.
PointC ToPoint(const SDI::PositionC& position)
{
    return {position.GetEasting(), position.GetNorthing(),
            position.GetNumOfDimensions() == 3 ? position.GetHeight() : GMP::UNDEFINED};
}

bool IsControlPoint(const SDI::PositionC& position, bool controlPointsOnly)
{
    const int coordinateClass = position.GetCoordinateClass();
    return position.GetNumOfDimensions() >= 2 && coordinateClass != SDI::PositionC::CC_None &&
           (!controlPointsOnly || coordinateClass == SDI::PositionC::CC_Control);
}

/// Rounds, sights and levelled heights: they say where a point was, not where it is.
std::unordered_set<unsigned> FindSeries(ODM::DbDatabaseC* job)
{
    std::unordered_set<unsigned> ids;
    const ODM::DbTechPointPurposeFilterC series({ODM::DbTechnicalPointC::PU_Series});
    for (auto point = ODM::DbTechnicalPointExtentC(job).Query(&series); !point.IsAtEnd(); point.Next()) {
        ids.insert(point.Get().GetUniqueId());
    }
    return ids;
}

}  // namespace

// The angle v counts from the vertical: a slope distance of 10 at 30 degrees is 5 in plan. The
// direction hz counts from north towards east, so the sine gives the easting.
PointC GetLocalPoint(const SDI::OPTMeasDataC& measurement)
{
    const auto [hz, v] = GetFaceOneAngles(measurement);
    const double distance = measurement.GetSlopeDistance() * std::sin(v);
    return {distance * std::sin(hz), distance * std::cos(hz), measurement.GetRise() - measurement.GetReflectorHeight()};
}

// Asks less than Search does: series, points that aren't given and positions that don't convert
// count here too. A yes is therefore no promise that Search has points to match.
bool TechnicalPointSearcher::HasControlPoints(ODM::DbDatabaseC* job, bool controlPointsOnly)
{
    bool hasPoint = false;
    ODM::DbTechnicalPointC::ForEach(job, [&](unsigned, const StringC&, const SDI::PositionC& position) {
        hasPoint = hasPoint || IsControlPoint(position, controlPointsOnly);
    });
    return hasPoint;
}

void TechnicalPointSearcher::SetSearchingTolerances(double planimetric, double altimetric, bool withScale)
{
    m_matcher.SetSearchingTolerances(planimetric, altimetric, withScale);
}

void TechnicalPointSearcher::Search(const std::vector<TargetT>& reflectors, ODM::DbDatabaseC* job,
                                    GUIEx::ProgressDialog& progress)
{
    API::Log(CHANNEL, 3, "Searching reflectors in database...");
    // Former results go before anything is read, so that a cancelled or failed reading doesn't
    // leave those of the last search.
    m_outcome = MatchingSearcherC::O_Nowhere;
    m_found.clear();
    m_strangers.clear();
    m_samePlaces.clear();
    m_rivals.reset();
    progress.SetTitle(StringC(APP_ID, T_PWZ_READING_DATABASE));
    if (!AddKnownPoints(job, progress)) {
        return;
    }
    API::Log(CHANNEL, 3, "Processing reflectors...");
    API::Log(CHANNEL, 3, " Reflector count: %u", reflectors.size());
    progress.SetTitle(StringC(APP_ID, T_PWZ_PROCESSING_REFLECTORS));
    std::vector<PointC> sources;
    for (const TargetT& reflector : reflectors) {
        sources.push_back(GetLocalPoint(reflector->GetMeasurement()));
    }
    m_matcher.SetSources(std::move(sources));
    std::vector<int> all(m_known.size());
    std::iota(all.begin(), all.end(), 0);
    // AddKnownPoints puts these points first, so their count is enough to select them: 5 of 8 are
    // the indices 0 to 4.
    const auto count = std::ranges::count_if(m_known, &KnownPointT::IsKnown);
    const std::vector<int> known(all.begin(), all.begin() + count);

    // Among a hundred measured points two prisms fit somewhere by chance. Beside the known points that are found, the
    // prisms may stand on measured ones nevertheless: on targets at columns, or where a known point is by now.
    std::vector<MatchC> matches = SearchAmong(known, progress);
    // Taken now, since the next SearchAmong uses the same matcher.
    m_outcome = m_matcher.GetOutcome();
    // Longer only when a measured point lies beside a matched one; otherwise a second search would
    // have nothing new to offer.
    if (const std::vector<int> near = FindNear(matches); near.size() > matches.size()) {
        matches = SearchAmong(near, progress, true);
        if (matches.empty()) {  // what was measured beside a known point fits as well: that is no symmetry
            m_outcome = MatchingSearcherC::O_Nowhere;
        }
        // Has to come before the matcher gets other targets: the rival's numbers refer to the
        // points in near.
        FindRivals(matches, near);
    }
    // The measured points are all tried only when a reflector is left over and there are such
    // points.
    if (matches.size() < reflectors.size() && known.size() < all.size()) {
        auto more = SearchAmong(all, progress);
        const auto outcome = m_matcher.GetOutcome();
        // The outcome decides first, then the number of matches, so the order of the outcome's
        // values matters. With equal outcomes 4 matches replace 3, but another 3 don't.
        if (!more.empty() && std::pair(outcome, more.size()) > std::pair(m_outcome, matches.size())) {
            m_outcome = outcome;
            matches = std::move(more);
            // They were rivals of the matches just replaced.
            m_rivals.reset();
        }
    }
    // Before the results are filled: after a cancel there are no targets, and no reflector counts
    // as a stranger.
    if (progress.IsCanceled()) {
        return;
    }
    // Each reflector starts as a stranger and is taken out by its pointer once it has a match.
    m_strangers = reflectors;
    for (const MatchC& match : matches) {
        std::erase(m_strangers, reflectors[match.m_iSource]);
        AddTarget(reflectors[match.m_iSource], m_known[match.m_iTarget], job);
    }
}

/// @param points the known ones first
std::vector<MatchC> TechnicalPointSearcher::SearchAmong(const std::vector<int>& points, GUIEx::ProgressDialog& progress,
                                                        bool isChosen)
{
    std::vector<PointC> known, measured;
    for (const int point : points) {
        (m_known[point].IsKnown() ? known : measured).push_back(ToPoint(m_known[point].m_position));
    }
    // The matcher's numbers run through the known points and on through the measured ones. They
    // fit the places in the list given here only because the known ones come first in it.
    m_matcher.SetTargets(std::move(known), measured);
    std::vector<MatchC> matches = m_matcher.SearchMatches(&progress, isChosen);
    for (MatchC& match : matches) {
        // From a place in the list to an index into m_known: with points 3, 5 and 9, target 2
        // becomes 9.
        match.m_iTarget = points[match.m_iTarget];
    }
    return matches;
}

/// A peg was set beside its design, or a point was measured from a wrong station: when the prisms fit both, only the
/// surveyor can tell which is right.
/// @param points among which was searched
void TechnicalPointSearcher::FindRivals(std::vector<MatchC> matches, const std::vector<int>& points)
{
    constexpr double sameSpot = 0.01;
    constexpr double sameSpotOfReceiver = 0.05;

    const auto rival = m_matcher.FindRival();
    if (matches.empty() || !rival) {
        return;
    }
    const bool isReceivers = std::ranges::any_of(rival->m_matches, [&](const MatchC& match) {
        return m_known[points[match.m_iTarget]].m_position.GetInstrumentGroup() == SDI::PositionC::IG_GNSS;
    });
    // A shift of 0.03 is reported, unless one of the rival's points is of the GNSS group, for
    // which it has to reach 0.05.
    if (rival->m_dShift < (isReceivers ? sameSpotOfReceiver : sameSpot)) {
        return;
    }
    const auto name = [this](StringC& names, int target) {
        names += (names.IsEmpty() ? StringC() : StringC(", ")) + m_known[target].m_strPointId;
    };
    m_rivals.emplace();
    m_rivals->m_dShift = rival->m_dShift;
    for (const MatchC& other : rival->m_matches) {
        // The rival comes straight from the matcher and still needs translating, while the targets
        // of the matches are already indices into m_known.
        name(m_rivals->m_strOthers, points[other.m_iTarget]);
    }
    // Lists the chosen names in the order of the reflectors. The matches are a copy, so the
    // caller's order stays.
    std::ranges::sort(matches, {}, &MatchC::m_iSource);
    for (const MatchC& match : matches) {
        name(m_rivals->m_strChosen, match.m_iTarget);
    }
}

/// The points on which prisms were found, and what was measured beside them.
std::vector<int> TechnicalPointSearcher::FindNear(const std::vector<MatchC>& matches) const
{
    constexpr double beside = 1.0;

    std::vector<int> points;
    std::vector<PointC> places;
    for (const MatchC& match : matches) {
        points.push_back(match.m_iTarget);
        places.push_back(ToPoint(m_known[match.m_iTarget].m_position));
    }
    // The grid holds the few matched places, and each measured point asks it for one within reach.
    PointGridC found;
    found.Build(std::move(places));
    for (int i = 0; i < static_cast<int>(m_known.size()); ++i) {
        // With an infinite tolerance no height difference excludes a point; the distance in plan
        // decides.
        if (!m_known[i].IsKnown() && found.FindNearest(ToPoint(m_known[i].m_position), beside, INFINITY) >= 0) {
            // Added behind the matched known points, which keeps the order that SearchAmong needs.
            points.push_back(i);
        }
    }
    return points;
}

/// False when the user cancelled or the job can't be read.
bool TechnicalPointSearcher::AddKnownPoints(ODM::DbDatabaseC* job, GUIEx::ProgressDialog& progress)
{
    API::Log(CHANNEL, 3, "Processing database points...");
    m_known.clear();
    m_iNotConverted = 0;
    bool goesOn = true;
    try {
        GUIEx::ProgressManager counter(&progress);
        counter.SetMaximum(static_cast<unsigned>(ODM::DbTechnicalPointExtentC(job).Count()));

        // Measured again, or copied for an earlier station, a point stands in the job several times.
        constexpr unsigned several = 0;
        const std::unordered_set<unsigned> series = FindSeries(job);
        std::vector<KnownPointT> points;
        std::unordered_map<std::string, std::size_t> places;
        ODM::DbTechnicalPointC::ForEach(job, [&](unsigned id, const StringC& pointId, const SDI::PositionC& position) {
            // The remaining points are still visited after a cancel, but goesOn, tested first,
            // keeps the counter from being asked again.
            goesOn = goesOn && counter.Step();
            if (!goesOn || series.contains(id)) {
                return;
            }
            // Maps a name to its place in points: for A, B, A the list is A, B, and the second A
            // merely marks the first.
            const auto [place, isNew] = places.try_emplace(pointId.ToUtf8(), points.size());
            if (isNew) {
                points.push_back({id, pointId, position});
            } else {
                // The mark takes the place of the id, which is no longer needed: the record is
                // looked up anew below.
                points[place->second].m_uId = several;
            }
        });
        for (KnownPointT& point : points) {
            if (point.m_uId == several) {
                // Which of the records gives the place is decided by ABL::FindPlace, not by their
                // order in the job.
                const auto record = ABL::FindPlace(ODM::DbAbstractPointC::Find(job, point.m_strPointId));
                point = {record.GetUniqueId(), point.m_strPointId, ABL::GetPlace(record)};
            }
            // Comes after the lookup, because for a known point the test needs the real id instead
            // of the mark.
            if (!CanHavePrism(point, job)) {
                continue;
            }
            // Converts the position in place, so m_known holds local grid coordinates alone.
            // Failures are counted for IsOtherSystem, which tells a job in another system from one
            // without usable points.
            if (ResectionTarget::ConvertToLocalGrid(point.m_position, CHANNEL)) {
                m_known.push_back(point);
            } else {
                ++m_iNotConverted;
            }
        }
        // Search and SearchAmong rely on the known points being first; within both groups the
        // order of reading stays.
        std::ranges::stable_partition(m_known, &KnownPointT::IsKnown);
    } catch (const ODM::DbErrorC& error) {
        // A partly read list must not pass for the points of the job.
        m_known.clear();
        ABL::ReportDbError(error);
        return false;
    }
    API::Log(CHANNEL, 3, " Point count: %u", m_known.size());
    return goesOn;
}

/// A column's centre as built has the class of a known point, and no prism stands there.
bool TechnicalPointSearcher::CanHavePrism(const KnownPointT& point, ODM::DbDatabaseC* job) const
{
    // A measured point needs no look into the job. One of control class must also be given there,
    // whether or not the filter is on.
    return IsControlPoint(point.m_position, m_bControlPointsOnly) &&
           (!point.IsKnown() || ABL::IsGiven(ODM::DbTechnicalPointRefC(job, point.m_uId)));
}

// Answers whether the target still agrees with the job, and where it doesn't, puts it on the
// point's present name, place and record. When the point is gone the target stays unchanged, and
// the caller can pass it to Forget.
TechnicalPointSearcher::FollowedT TechnicalPointSearcher::FollowKnownPoint(ResectionTarget& target) const
{
    const ODM::DbTechnicalPointRefC former = target.GetTechPointSource();
    ODM::DbDatabaseC* const job = former.GetDatabase();
    try {
        // It may have another id by now, or other records where this one is gone.
        const auto id =
            former.IsInDB() ? former->GetAbstractPoint() : ODM::DbAbstractPointC::Find(job, target.GetPointId());
        const ODM::DbTechnicalPointRefC record = ABL::FindPlace(id);
        if (record.IsNull() || record->GetPurpose() == ODM::DbTechnicalPointC::PU_Series) {
            return FO_Gone;
        }
        KnownPointT known = {record.GetUniqueId(), record->GetName(), ABL::GetPlace(record)};
        // The conversion also makes the position comparable with that of the target, which Search
        // took from m_known after converting.
        if (!CanHavePrism(known, job) || !ResectionTarget::ConvertToLocalGrid(known.m_position, CHANNEL)) {
            return FO_Gone;
        }
        // The place may have a levelled height, which the search does without.
        SDI::PositionC asSearched = record->GetPosition();
        ResectionTarget::ConvertToLocalGrid(asSearched, CHANNEL);
        const SDI::PositionC& before = target.GetSourcePosition();
        const bool isSamePlace = known.m_position == before || asSearched == before;
        // The same place isn't enough: with a new name or a replaced record the target is put on
        // the point again.
        if (former.IsInDB() && isSamePlace && known.m_strPointId == target.GetPointId()) {
            return FO_Same;
        }
        PutOn(known, job, target);
        return FO_Corrected;
    } catch (const ODM::DbErrorC&) {
        return FO_Same;  // storing the station will tell
    }
}

void TechnicalPointSearcher::Forget(const TargetT& target)
{
    if (const auto found = std::ranges::find(m_found, target, &FoundT::m_pTarget); VERIFY(found != m_found.end())) {
        // The reflector goes back, not the target, which bears the point's name. It has to be
        // copied before the erase destroys the entry.
        m_strangers.push_back(found->m_pReflector);
        m_found.erase(found);
    }
}

bool TechnicalPointSearcher::IsStranger(const TargetT& reflector) const
{
    // Compares pointers: it knows the reflector that was given to Search, not a copy such as the
    // target made from it.
    return std::ranges::find(m_strangers, reflector) != m_strangers.end();
}

/// Without a height the point serves for the position alone.
void TechnicalPointSearcher::PutOn(const KnownPointT& known, ODM::DbDatabaseC* job, ResectionTarget& target)
{
    // Must be read before the new position is set below.
    const bool hadNoHeight = target.GetSourcePosition().GetNumOfDimensions() == 2;
    const bool hasNoHeight = known.m_position.GetNumOfDimensions() == 2;
    target.SetPointId(known.m_strPointId);
    target.SetSourcePosition(known.m_position);
    target.SetTechPointSource({job, known.m_uId});
    // The usage changes only when a height is gained or lost, so that a choice made for the target
    // otherwise survives. An unused target stays unused.
    if (hadNoHeight != hasNoHeight && target.GetUsage() != ResectionTarget::TU_None) {
        target.SetUsage(hasNoHeight ? ResectionTarget::TU_Position : ResectionTarget::TU_PositionAndHeight);
    }
}

void TechnicalPointSearcher::AddTarget(const TargetT& reflector, const KnownPointT& known, ODM::DbDatabaseC* job)
{
    // A copy, so that the reflector keeps its own name and place for the case that Forget returns
    // it.
    const auto target = std::make_shared<ResectionTarget>(*reflector);
    PutOn(known, job, *target);
    API::Log(CHANNEL, 3, "Add Target: %S -> %S", reflector->GetPointId(), known.m_strPointId);
    m_found.push_back({reflector, target});
    FindSamePlace(known);
}

void TechnicalPointSearcher::FindSamePlace(const KnownPointT& known)
{
    constexpr double samePlace = 0.01;

    const PointC place = ToPoint(known.m_position);
    for (const KnownPointT& other : m_known) {
        // A measured point at the place of a known one is taken for the same point measured again
        // and not reported. Two known points are, and so are a chosen measured point and any other
        // there.
        const bool isAgain = known.IsKnown() && !other.IsKnown();
        const PointC point = ToPoint(other.m_position);
        // Without a height on either side the comparison is false.
        const bool isAbove = std::abs(point.GetZ() - place.GetZ()) > samePlace;
        // The point itself is left out by its address, so the argument has to be an element of
        // m_known, not a copy.
        if (&other != &known && !isAgain && !isAbove && GetPlanDistance(point, place) < samePlace) {
            m_samePlaces.emplace_back(known.m_strPointId, other.m_strPointId);
        }
    }
}

}  // namespace PWZ
