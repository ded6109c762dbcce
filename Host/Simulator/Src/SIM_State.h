/*
 * Holds what a simulated total station, its prisms, its surroundings and a satellite rover are
 * made of, with the geometry that turns places into what the telescope sees. WorldC writes its
 * settings into StateT, and a measurement reads them back: a place becomes a sight, the sight is
 * compared with the direction of the telescope, and that direction becomes circle readings with
 * the errors and noise that were set. Angles are in radians. Nothing is moved step by step: where
 * a prism, the rover or the turning telescope is follows from the clock whenever it is asked for.
 */
#pragma once

#include "OS_Clock.h"
#include "SIM_World.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <limits>
#include <map>
#include <numbers>
#include <optional>
#include <random>
#include <string>
#include <utility>
#include <vector>

namespace SIM {

constexpr double PI = std::numbers::pi;
constexpr double CIRCLE = 2.0 * PI;
constexpr double INFINITE = std::numeric_limits<double>::infinity();

// Reach of the instrument.
constexpr double FARTHEST = 3500.0;
constexpr double NEAREST = 0.5;
// At 100 m this takes in prisms up to about 2 m beside the line of sight.
constexpr double RECOGNITION_ANGLE = 0.02;
// Without recognition the telescope must point this closely: 0.1 m at a distance of 100 m.
constexpr double SIGHT_ANGLE = 0.001;
constexpr double LARGEST_TILT = 0.0012;
constexpr double STEEPEST_FOUND = PI / 4.0;  ///< by a search round the horizon, above and below it

// Compared in plan, so the height of the prism on the pole does not matter.
constexpr double POLE_REACH = 0.1;  ///< how far a prism on the rover's pole may lean away from it

constexpr int SPOT = 1;  ///< type of what has no prism

/// TPI::MeasErrorT.
enum ErrorT {
    ER_Aborted = 2,
    ER_TooFar = 4,
    ER_NoSignal = 7,
    ER_Tilted = 15,
    ER_NoPrismNear = 18,
    ER_NoPrismFound = 19,
    ER_LossOfLock = 21,
    ER_LockedAgain = 22,
    ER_TooClose = 30,
};

// Brings an angle into the circle that starts at 0. fmod keeps the sign of its argument, hence the
// added circle: -π/2 becomes 3π/2, and 5π becomes π.
inline double Normalise(double angle)
{
    const double positive = std::fmod(angle, CIRCLE);
    return positive < 0.0 ? positive + CIRCLE : positive;
}

struct PlaceT {
    double e = 0.0, n = 0.0, h = 0.0;
};

/// Something that may be on its way.
struct MovingT {
    PlaceT m_from, m_to;
    long long m_iStart = 0;  ///< microseconds
    double m_dSeconds = 0.0;

    // The duration becomes 0, so Get gives this place at any time and a move under way is dropped.
    void Put(const PlaceT& place) { *this = {place, place}; }
    // Get(now) is worked out before the assignment, so a thing sent elsewhere in mid-move sets off
    // from where it is and does not jump.
    void Send(const PlaceT& to, double seconds, long long now) { *this = {Get(now), to, now, seconds}; }
    // Both ends are shifted and the times stay, so a move under way goes on, parallel to its old
    // path.
    void Shift(const PlaceT& by)
    {
        for (PlaceT* place : {&m_from, &m_to}) {
            *place = {place->e + by.e, place->n + by.n, place->h + by.h};
        }
    }
    /// Seconds until it arrives.
    double GetLeft(long long now) const { return std::max(0.0, m_dSeconds - (now - m_iStart) * 1e-6); }
    PlaceT Get(long long now) const
    {
        // A duration of 0 counts as arrived, which also avoids the division. After 2 s of a 4 s
        // move the share is 0.5; after 5 s the clamp keeps it at 1.
        const double share = m_dSeconds > 0.0 ? std::clamp((now - m_iStart) * 1e-6 / m_dSeconds, 0.0, 1.0) : 1.0;
        return {m_from.e + share * (m_to.e - m_from.e), m_from.n + share * (m_to.n - m_from.n),
                m_from.h + share * (m_to.h - m_from.h)};
    }
};

struct PrismT {
    std::string m_strName;
    MovingT m_place;
    int m_iType = 2;
    bool m_bHidden = false;
};

/// Where the telescope looks: a bearing and a zenith angle from 0 to π, whatever the face.
struct DirectionT {
    double m_dBearing = 0.0;
    double m_dV = PI / 2.0;
};

struct SightT {
    DirectionT m_direction;
    double m_dDistance = 0.0;
};

inline double GetAngle(const DirectionT& a, const DirectionT& b)
{
    // From the chord, which stays exact for small angles.
    const auto x = [](const DirectionT& d) { return std::sin(d.m_dV) * std::sin(d.m_dBearing); };
    const auto y = [](const DirectionT& d) { return std::sin(d.m_dV) * std::cos(d.m_dBearing); };
    const double chord = std::hypot(x(a) - x(b), y(a) - y(b), std::cos(a.m_dV) - std::cos(b.m_dV));
    // For opposite directions rounding can bring half the chord just above 1, where asin would
    // give NaN.
    return 2.0 * std::asin(std::min(chord / 2.0, 1.0));
}

struct FailureT {
    int m_iCode;
    int m_iTimes;  ///< -1 for ever
    std::string m_strPrism;
};

// The order between Start and Finish. The bearing of m_to may lie outside one circle, because its
// difference from m_from also says which way round the telescope goes.
struct OrderStateT {
    int m_iOrder = 0;
    int m_iMode = 0;
    long long m_iStart = 0;
    double m_dSeconds = 0.0;
    DirectionT m_from, m_to;
    int m_iFace = 1;  ///< in the end
    bool m_bInterrupted = false;
    bool m_bFound = false;
};

inline long long Now()
{
    return OS::ClockC::Get().GetUtc();
}

struct WorldC::StateT {
    PlaceT m_station{1000.0, 1000.0, 100.0};
    double m_dInstrumentHeight = 1.5;
    double m_dCircleZero = 0.0;
    StationT m_setup{};  ///< with the place of that moment: it may have been carried since
    double m_dCross = 0.0, m_dLength = 0.0;
    DirectionT m_direction;
    int m_iFace = 1;
    OrderStateT m_order;
    // Empty when nothing is tracked. A name stays usable when m_prisms changes, which a pointer
    // into it would not.
    std::string m_strTracked;
    // Set while the tracked prism is hidden, so that its return can be reported once as
    // ER_LockedAgain.
    bool m_bLost = false;

    std::vector<PrismT> m_prisms;
    std::optional<std::pair<PlaceT, PlaceT>> m_room;  ///< lowest and highest corner
    double m_dSpinUp = 0.0;

    double m_dAngleNoise = 0.0, m_dDistanceNoise = 0.0;
    std::mt19937 m_random{1};
    double m_dCollimation = 0.0, m_dIndex = 0.0, m_dTiltingAxis = 0.0;
    std::deque<ReadingT> m_readings;
    double m_dDistanceTime = 1.0, m_dTrackingTime = 0.1, m_dHalfTurn = 3.0;
    double m_dClock = 0.0;  ///< ms, at m_iClockSet
    // A new state starts the instrument's clock at 0 ms from this moment.
    long long m_iClockSet = Now();
    double m_dDriftPpm = 0.0;

    bool m_bConnected[3] = {false, true, true};
    unsigned m_uCapabilities = ~0U;
    std::map<int, bool> m_features;
    bool m_bClockDrift = false;
    std::string m_strName = "Simulated station", m_strSerialNumber = "1000001";
    int m_iBattery = 100;
    double m_dAutoHeight = 1.5;
    int m_iAutoHeightError = 0;

    MovingT m_rover;
    std::optional<PlaceT> m_roverWgs84;  ///< latitude, longitude, height
    int m_iSolution = 11;
    double m_dSigmaPlan = 0.01, m_dSigmaHeight = 0.02, m_dPositionRate = 1.0;
    int m_iUsed = 14, m_iAvailable = 20;
    unsigned m_uSystems = 15;
    double m_dop[5] = {0.8, 1.2, 0.9, 1.4, 1.7};
    unsigned m_uReferenceStation = 1;
    std::string m_strReceiverName = "Simulated receiver", m_strReceiverSerialNumber = "2000001";
    std::deque<EventT> m_events;

    std::optional<std::vector<ScanPointT>> m_scan;
    unsigned m_uScanSize = 10000;
    double m_dMeter = 5.0, m_dMeterOffset = 0.0;
    int m_iMeterError = 0;

    std::vector<FailureT> m_failures;
    // Refusals left for each call: negative for ever, 0 for none.
    std::map<std::string, int> m_refusals;
    std::vector<std::string> m_log;

    StateT() { m_rover.Put({1010.0, 1000.0, 100.0}); }

    // Finds hidden prisms too, and gives null for an unknown name. The pointer must not be kept
    // while prisms are added or removed.
    PrismT* FindPrism(const std::string& name)
    {
        const auto found = std::ranges::find(m_prisms, name, &PrismT::m_strName);
        return found == m_prisms.end() ? nullptr : &*found;
    }

    SightT GetSight(const PrismT& prism) const { return GetSight(prism.m_place.Get(Now())); }
    // Bearings run from n towards e, hence atan2(e, n), and heights count from the instrument, not
    // the ground. From the default station a prism at 1010, 1000, 101.5 has bearing π/2, zenith
    // angle π/2 and distance 10.
    SightT GetSight(const PlaceT& place) const
    {
        const double e = place.e - m_station.e;
        const double n = place.n - m_station.n;
        const double h = place.h - m_station.h - m_dInstrumentHeight;
        return {{Normalise(std::atan2(e, n)), std::atan2(std::hypot(e, n), h)}, std::hypot(e, n, h)};
    }

    DirectionT GetPresentDirection() const
    {
        const bool isTurning = m_order.m_iOrder == OR_Turn || m_order.m_iOrder == OR_Search;
        if (!isTurning || m_order.m_dSeconds <= 0.0) {
            return m_direction;
        }
        const double share = std::clamp((Now() - m_order.m_iStart) * 1e-6 / m_order.m_dSeconds, 0.0, 1.0);
        // The bearings are not normalised here, so that the telescope turns the way that it was told.
        return {m_order.m_from.m_dBearing + share * (m_order.m_to.m_dBearing - m_order.m_from.m_dBearing),
                m_order.m_from.m_dV + share * (m_order.m_to.m_dV - m_order.m_from.m_dV)};
    }

    // The divisor vanishes straight up and straight down, so the callers test sin(v) first. On the
    // horizon the collimation alone remains.
    double GetHzError(double v) const { return (m_dCollimation + m_dTiltingAxis * std::cos(v)) / std::sin(v); }

    double GetNoise(double sigma) { return sigma > 0.0 ? std::normal_distribution<double>(0.0, sigma)(m_random) : 0.0; }

    ReadingT GetReading(const DirectionT& direction)
    {
        // Straight up there is no horizontal direction to be wrong.
        const double hzError = std::sin(direction.m_dV) > 1e-9 ? GetHzError(direction.m_dV) : 0.0;
        ReadingT reading;
        const double hz = direction.m_dBearing - m_dCircleZero + GetNoise(m_dAngleNoise);
        const double v = direction.m_dV + GetNoise(m_dAngleNoise);
        // Face II reads the other side of the circle with the errors reversed, so the mean of both
        // faces is free of them. With an index of 0.001, a level sight reads π/2 + 0.001 and 3π/2
        // + 0.001.
        reading.hz = Normalise(m_iFace == 1 ? hz + hzError : hz + PI - hzError);
        reading.v = m_iFace == 1 ? v + m_dIndex : CIRCLE - v + m_dIndex;
        reading.cross = m_dCross;
        reading.length = m_dLength;
        reading.stamp = GetStamp();
        reading.valid = 3;
        return reading;
    }

    std::uint32_t GetStamp() const
    {
        const double elapsed = (Now() - m_iClockSet) * 1e-3;
        // The step through 64 bits lets the stamp wrap after 2^32 ms, about 49.7 days; a double
        // too large for 32 bits must not be converted directly. At 10 ppm, 1000 s count as about
        // 1000010 ms.
        return static_cast<std::uint32_t>(static_cast<std::uint64_t>(m_dClock + elapsed * (1.0 + m_dDriftPpm * 1e-6)));
    }

    /// What the circles are to read, as a direction and a face.
    DirectionT GetDirection(double hz, double v, int& face) const
    {
        v = v == CIRCLE ? v : Normalise(v);  // a whole circle is the zenith in face II
        face = v <= PI ? 1 : 2;
        // Undoes GetReading: with an index of 0.001, a wanted 3π/2 gives the zenith angle π/2 +
        // 0.001, which reads 3π/2 again in face II.
        const double zenith = face == 1 ? v - m_dIndex : CIRCLE - v + m_dIndex;
        const double hzError = std::sin(zenith) > 1e-9 ? GetHzError(zenith) : 0.0;
        return {Normalise(hz + m_dCircleZero + (face == 1 ? -hzError : hzError - PI)), zenith};
    }

    /// The visible prism nearest to the line of sight.
    const PrismT* FindInSight(const DirectionT& direction, double widest, bool reflectorless)
    {
        const PrismT* nearest = nullptr;
        for (const PrismT& prism : m_prisms) {
            if (prism.m_bHidden || (prism.m_iType == SPOT) != reflectorless) {
                continue;
            }
            const double angle = GetAngle(GetSight(prism).m_direction, direction);
            // The limit shrinks to the best angle so far, so it serves as limit and record in one.
            // Of two equal angles the later prism wins.
            if (angle <= widest) {
                widest = angle;
                nearest = &prism;
            }
        }
        return nearest;
    }

    /// The place where the line of sight meets what can be scanned, which is made of points a few centimetres apart.
    std::optional<SightT> FindOnSurface(const DirectionT& direction) const
    {
        constexpr double pointSize = 0.05;
        std::optional<SightT> nearest;
        if (!m_scan) {
            return nearest;
        }
        double smallest = INFINITE;
        for (const ScanPointT& point : *m_scan) {
            const SightT sight = GetSight(PlaceT{point.x, point.y, point.z});
            const double angle = GetAngle(sight.m_direction, direction);
            // Near points cover a wider angle: 0.005 at 10 m. Beyond 50 m SIGHT_ANGLE is the
            // larger and applies.
            if (angle < smallest && angle <= std::max(SIGHT_ANGLE, pointSize / sight.m_dDistance)) {
                smallest = angle;
                nearest = sight;
            }
        }
        return nearest;
    }

    double GetDistanceToRoom(const DirectionT& direction) const
    {
        if (!m_room) {
            return INFINITE;
        }
        const double way[3] = {std::sin(direction.m_dV) * std::sin(direction.m_dBearing),
                               std::sin(direction.m_dV) * std::cos(direction.m_dBearing), std::cos(direction.m_dV)};
        const double from[3] = {m_station.e, m_station.n, m_station.h + m_dInstrumentHeight};
        const double low[3] = {m_room->first.e, m_room->first.n, m_room->first.h};
        const double high[3] = {m_room->second.e, m_room->second.n, m_room->second.h};
        double distance = INFINITE;
        for (int axis = 0; axis < 3; ++axis) {
            // A line parallel to a pair of walls does not meet them, and the division would blow
            // up.
            if (std::abs(way[axis]) > 1e-12) {
                const double wall = way[axis] > 0.0 ? high[axis] : low[axis];
                // From inside the room the nearest wall ahead ends the line. With walls at 0 and
                // 10 and the instrument at 4, looking up the axis gives 6 and looking down it
                // gives 4.
                distance = std::min(distance, (wall - from[axis]) / way[axis]);
            }
        }
        return distance > 0.0 ? distance : INFINITE;
    }

    // Takes the first failure that fits, in the order they were added; one without a prism name
    // fits any target. The code is copied first because erase destroys the entry.
    std::optional<int> TakeFailure(const std::string& prism)
    {
        for (auto failure = m_failures.begin(); failure != m_failures.end(); ++failure) {
            if (failure->m_strPrism.empty() || failure->m_strPrism == prism) {
                const int code = failure->m_iCode;
                if (failure->m_iTimes > 0 && --failure->m_iTimes == 0) {
                    m_failures.erase(failure);
                }
                return code;
            }
        }
        return std::nullopt;
    }

    double PlanSearch(int kind, double range);
    SightT Aim(const PrismT* prism, bool recognises, bool isReflectorless) const;
    int MeasureDistance(ReadingT& reading);

    void Log(std::string line)
    {
        constexpr std::size_t most = 100000;  // nobody may ever take them
        // When the log is full, new lines are dropped and the old ones stay until TakeLog empties
        // it.
        if (m_log.size() < most) {
            m_log.push_back(std::move(line));
        }
    }
};

}  // namespace SIM
