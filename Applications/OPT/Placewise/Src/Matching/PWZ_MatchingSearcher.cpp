#include "PWZ_MatchingSearcher.h"

#include "GMAT_Constants.h"
#include "GUIEx_Progress.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace PWZ {
namespace {

// How well a measured point fits is counted in squares of these, as are the fixed costs below.
constexpr double PLAN_SIGMA = 0.005;
constexpr double HEIGHT_SIGMA = 0.01;
/// Of a known point that was moved or surveyed wrongly. Two cost more than one stranger, or a place that misses both
/// would be taken for the one where all but one fit.
constexpr double COST_OF_BAD_POINT = 28.0;
constexpr double COST_OF_STRANGER = 55.0;  ///< a prism that stands on no known point
/// Another place that costs no more than this in addition could be the right one.
constexpr double CLEAR_LEAD = 16.0;

}  // namespace

void MatchingSearcherC::SetTargets(std::vector<PointC> known, const std::vector<PointC>& measured)
{
    m_iKnown = static_cast<int>(known.size());
    known.insert(known.end(), measured.begin(), measured.end());
    m_targets.Build(std::move(known));
}

void MatchingSearcherC::SetSearchingTolerances(double planimetric, double altimetric, bool withScale)
{
    m_dLengthTolerance = planimetric;
    m_dHeightTolerance = altimetric;
    m_bWithScale = withScale;
}

/// Each one as far as possible from those before: two points close together tell little about the direction.
std::vector<int> MatchingSearcherC::SpreadSources() const
{
    std::vector<int> order(m_sources.size());
    std::iota(order.begin(), order.end(), 0);
    for (std::size_t next = 1; next < order.size(); ++next) {
        const auto getDistance = [&](int source) {
            double distance = INFINITY;
            for (std::size_t i = 0; i < next; ++i) {
                distance = std::min(distance, GetPlanDistance(m_sources[order[i]], m_sources[source]));
            }
            return distance;
        };
        std::iter_swap(order.begin() + next, std::max_element(order.begin() + next, order.end(), [&](int a, int b) {
                           return getDistance(a) < getDistance(b);
                       }));
    }
    return order;
}

std::vector<MatchC> MatchingSearcherC::SearchMatches(GUIEx::ProgressI* progress, bool isChosen)
{
    // Beyond, what is found may as well be chance. Any two fit with a scale of their own, and no result would show it.
    const double mostToAsk = m_bWithScale ? 0.1 : 0.5;

    m_outcome = O_Nowhere;
    m_places.clear();
    m_onMeasured.reset();
    const std::vector<int> order = SpreadSources();
    for (std::size_t next = 1; next < order.size(); ++next) {
        for (std::size_t i = 0; i < next; ++i) {
            if (!SearchPairs(order[i], order[next], progress)) {
                return {};
            }
        }
        // A place that could still compete has so few strangers that two of these points fit there.
        if (!m_places.empty() && next > (m_places[0].m_dCost + CLEAR_LEAD) / COST_OF_STRANGER + 1.0) {
            break;
        }
        if (progress != nullptr) {
            progress->SetProgress(100.0F * static_cast<float>(next) / static_cast<float>(order.size()));
        }
    }
    if (m_places.empty()) {
        return {};
    }
    const PlaceT& place = m_places[0];
    // Where one prism is a stranger's, the others may be as well.
    const double mostByChance = std::ranges::count(place.m_targets, -1) > 0 ? 0.001 : 0.01;
    const double byChance = isChosen ? 0.0 : CountByChance(place);
    if (m_places.size() > 1 && m_places[1].m_dCost < place.m_dCost + CLEAR_LEAD) {
        m_outcome = byChance > mostByChance ? O_Nowhere : O_SeveralWays;
        return {};
    }
    if (byChance > mostToAsk) {
        return {};
    }
    m_outcome = byChance > mostByChance ? O_Doubtful : O_Certain;
    std::vector<MatchC> matches = GetMatches(place);
    std::ranges::stable_sort(matches, {}, &MatchC::m_dError);
    return matches;
}

std::vector<MatchC> MatchingSearcherC::GetMatches(const PlaceT& place) const
{
    std::vector<MatchC> matches;
    for (int i = 0; i < static_cast<int>(m_sources.size()); ++i) {
        if (const int target = place.m_targets[i]; target >= 0) {
            matches.push_back(
                {i, target, GetPlanDistance(place.m_motion.Apply(m_sources[i]), m_targets.GetPoints()[target])});
        }
    }
    return matches;
}

std::optional<RivalT> MatchingSearcherC::FindRival() const
{
    if (m_places.empty() || IsOnMeasured(m_places[0]) || !m_onMeasured ||
        m_onMeasured->m_dCost > m_places[0].m_dCost + CLEAR_LEAD) {
        return std::nullopt;
    }
    const auto getShift = [this](const PointC& point) {
        return GetPlanDistance(m_places[0].m_motion.Apply(point), m_onMeasured->m_motion.Apply(point));
    };
    RivalT rival{GetMatches(*m_onMeasured), getShift({})};
    for (const PointC& source : m_sources) {
        rival.m_dShift = std::max(rival.m_dShift, getShift(source));
    }
    return rival;
}

bool MatchingSearcherC::SearchPairs(int first, int second, GUIEx::ProgressI* progress)
{
    constexpr int pairsBetweenQuestions = 4096;

    bool isCancelled = progress != nullptr && progress->IsCanceled();
    if (isCancelled) {
        return false;
    }
    const double rise = m_sources[second].GetZ() - m_sources[first].GetZ();
    int count = 0;
    m_targets.ForEachPair(GetPlanDistance(m_sources[first], m_sources[second]), m_dLengthTolerance, [&](int a, int b) {
        const double knownRise = m_targets.GetPoints()[b].GetZ() - m_targets.GetPoints()[a].GetZ();
        // Where a height is missing, both ways round are possible.
        if (!(std::abs(rise - knownRise) > m_dHeightTolerance)) {
            TryPair(first, second, a, b);
        }
        if (!(std::abs(rise + knownRise) > m_dHeightTolerance)) {
            TryPair(first, second, b, a);
        }
        isCancelled = ++count % pairsBetweenQuestions == 0 && progress != nullptr && progress->IsCanceled();
        return !isCancelled;
    });
    return !isCancelled;
}

void MatchingSearcherC::TryPair(int first, int second, int targetOfFirst, int targetOfSecond)
{
    PlaceT place;
    place.m_motion = MotionC::Fit({{m_sources[first], m_targets.GetPoints()[targetOfFirst]},
                                   {m_sources[second], m_targets.GetPoints()[targetOfSecond]}},
                                  m_bWithScale);
    if (Improve(place) && (m_places.empty() || place.m_dCost < m_places[0].m_dCost + CLEAR_LEAD)) {
        Keep(std::move(place));
    }
}

/// Takes in all points that fit, and turns and moves a little so that most of them fit best.
bool MatchingSearcherC::Improve(PlaceT& place) const
{
    constexpr int maxRounds = 10;

    const double most = m_places.empty() ? INFINITY : m_places[0].m_dCost + CLEAR_LEAD;
    for (int round = 0; round < maxRounds; ++round) {
        const std::vector<int> before = place.m_targets;
        if (!Assign(place)) {
            return false;
        }
        const auto strangers = std::ranges::count(place.m_targets, -1);
        if (static_cast<double>(strangers) * COST_OF_STRANGER > most) {
            return false;
        }
        std::vector<PointPairT> pairs;
        place.m_dCost = static_cast<double>(strangers) * COST_OF_STRANGER;
        for (int i = 0; i < static_cast<int>(m_sources.size()); ++i) {
            if (place.m_targets[i] >= 0) {
                const double cost = GetCost(i, place.m_targets[i], place.m_motion);
                place.m_dCost += std::min(cost, COST_OF_BAD_POINT);
                pairs.push_back(
                    {m_sources[i], m_targets.GetPoints()[place.m_targets[i]], 1.0 / std::max(1.0, std::sqrt(cost))});
            }
        }
        if (round > 1 && place.m_targets == before) {
            break;
        }
        place.m_motion = MotionC::Fit(pairs, m_bWithScale);
    }
    return true;
}

/// False when fewer than two points fit.
bool MatchingSearcherC::Assign(PlaceT& place) const
{
    place.m_targets.assign(m_sources.size(), -1);
    int count = 0;
    for (std::size_t i = 0; i < m_sources.size(); ++i) {
        const int target = FindTarget(static_cast<int>(i), place.m_motion);
        const auto taken = std::ranges::find(place.m_targets, target);
        if (target < 0) {
            continue;
        }
        if (taken == place.m_targets.end()) {
            place.m_targets[i] = target;
            ++count;
        } else if (const auto other = static_cast<int>(taken - place.m_targets.begin());
                   GetCost(static_cast<int>(i), target, place.m_motion) < GetCost(other, target, place.m_motion)) {
            *taken = -1;
            place.m_targets[i] = target;
        }
    }
    return count >= 2;
}

/// The nearest one, and the known one where it was measured again.
int MatchingSearcherC::FindTarget(int source, const MotionC& motion) const
{
    constexpr double noise = 4.0;

    const auto find = [&](int end) {
        return m_targets.FindNearest(motion.Apply(m_sources[source]), PLANIMETRIC_TOLERANCE, m_dHeightTolerance, end);
    };
    const int nearest = find(static_cast<int>(m_targets.GetPoints().size()));
    const int known = nearest < m_iKnown ? nearest : find(m_iKnown);
    const bool isKnown = known >= 0 && GetCost(source, known, motion) < GetCost(source, nearest, motion) + noise;
    return isKnown ? known : nearest;
}

double MatchingSearcherC::GetCost(int source, int target, const MotionC& motion) const
{
    const PointC place = motion.Apply(m_sources[source]);
    const PointC& known = m_targets.GetPoints()[target];
    const double distance = GetPlanDistance(place, known) / PLAN_SIGMA;
    const double rise = place.Is3D() && known.Is3D() ? (place.GetZ() - known.GetZ()) / HEIGHT_SIGMA : 0.0;
    return distance * distance + rise * rise;
}

bool MatchingSearcherC::IsOnMeasured(const PlaceT& place) const
{
    return std::ranges::any_of(place.m_targets, [this](int target) { return target >= m_iKnown; });
}

/// Two that put the prisms on the same known points, also when one of them leaves some out, or that put the instrument
/// and all that it measured where the other one does.
bool MatchingSearcherC::IsSamePlace(const PlaceT& a, const PlaceT& b) const
{
    // Known points that were measured from a wrong station lie beside themselves.
    const double sameSpot = IsOnMeasured(a) == IsOnMeasured(b) ? 0.02 : PLANIMETRIC_TOLERANCE;

    int common = 0;
    bool isContradiction = false;
    for (std::size_t i = 0; i < m_sources.size(); ++i) {
        const bool isInBoth = a.m_targets[i] >= 0 && b.m_targets[i] >= 0;
        common += isInBoth ? 1 : 0;
        isContradiction = isContradiction || (isInBoth && a.m_targets[i] != b.m_targets[i]);
    }
    if (common >= 2 && !isContradiction) {
        return true;
    }
    const auto isNear = [&](const PointC& point) {
        return GetPlanDistance(a.m_motion.Apply(point), b.m_motion.Apply(point)) < sameSpot;
    };
    return isNear({0.0, 0.0, 0.0}) && std::ranges::all_of(m_sources, isNear);
}

void MatchingSearcherC::Keep(PlaceT place)
{
    constexpr std::size_t enough = 4;

    if (IsOnMeasured(place) && (!m_onMeasured || place.m_dCost < m_onMeasured->m_dCost)) {
        m_onMeasured = place;
    }
    // What was measured from one station always fits itself better than known points fit the world. So they are meant,
    // unless they fit clearly worse.
    const auto getRank = [this](const PlaceT& each) { return each.m_dCost + (IsOnMeasured(each) ? CLEAR_LEAD : 0.0); };
    const auto isSame = [&](const PlaceT& other) { return IsSamePlace(place, other); };
    const auto isBetter = [&](const PlaceT& other) { return isSame(other) && getRank(other) <= getRank(place); };
    if (std::ranges::any_of(m_places, isBetter)) {
        return;
    }
    std::erase_if(m_places, isSame);
    m_places.insert(std::ranges::upper_bound(m_places, place.m_dCost, {}, &PlaceT::m_dCost), std::move(place));
    m_places.resize(std::min(m_places.size(), enough));
}

/// How many places would fit as well as this one if the known points were strewn at random.
double MatchingSearcherC::CountByChance(const PlaceT& place) const
{
    constexpr double leastMisfit = 0.005;

    double misfit = leastMisfit;
    double heightMisfit = 2.0 * HEIGHT_SIGMA;
    double length = 0.0;  // to the farthest from the first
    double rise = 0.0;
    PointC first;
    int fitting = 0;
    int fittingWell = 0;
    int withHeight = 0;
    for (int i = 0; i < static_cast<int>(m_sources.size()); ++i) {
        if (place.m_targets[i] < 0) {
            continue;
        }
        const PointC& known = m_targets.GetPoints()[place.m_targets[i]];
        const PointC measured = place.m_motion.Apply(m_sources[i]);
        misfit = std::max(misfit, GetPlanDistance(measured, known));
        first = fitting == 0 ? known : first;
        length = std::max(length, GetPlanDistance(first, known));
        ++fitting;
        fittingWell += GetCost(i, place.m_targets[i], place.m_motion) <= COST_OF_BAD_POINT ? 1 : 0;
        if (measured.Is3D() && known.Is3D()) {
            heightMisfit = std::max(heightMisfit, std::abs(measured.GetZ() - known.GetZ()));
            rise = std::max(rise, std::abs(known.GetZ() - first.GetZ()));
            ++withHeight;
        }
    }
    if (fittingWell < 2) {
        return INFINITY;
    }
    const auto known = static_cast<double>(m_targets.GetPoints().size());
    // Few points are as far away or as high up as one that lies apart from most.
    const double area = std::max(m_targets.GetArea(), length * length);
    const double range = std::max({m_targets.GetHeightRange(), rise, 1e-3});
    const double sameHeight = std::min(1.0, 2.0 * heightMisfit / range);
    // A scale lets any two points fit exactly.
    const double stretch = std::abs(place.m_motion.GetScale() - 1.0) * length;
    const double width = std::max(4.0 * misfit, 2.0 * stretch);
    const double pairs = known * (known - 1.0) * std::min(1.0, 2.0 * GMAT::PI * length * width / area);
    const double further = known * std::min(1.0, GMAT::PI * 4.0 * misfit * misfit / area);
    double choices = 1.0;
    for (int i = 0; i < fitting; ++i) {
        choices *= static_cast<double>(m_sources.size() - i) / (i + 1.0);
    }
    return choices * pairs * std::pow(further, fitting - 2) * std::pow(sameHeight, std::max(0, withHeight - 1));
}

}  // namespace PWZ
