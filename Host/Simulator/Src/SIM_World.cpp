#include "SIM_World.h"

#include "OS_Clock.h"
#include "SIM_Call.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <limits>
#include <numbers>
#include <optional>
#include <random>

namespace SIM {
namespace {

constexpr double PI = std::numbers::pi;
constexpr double CIRCLE = 2.0 * PI;
constexpr double INFINITE = std::numeric_limits<double>::infinity();

// Reach of the instrument.
constexpr double FARTHEST = 3500.0;
constexpr double NEAREST = 0.5;
constexpr double RECOGNITION_ANGLE = 0.02;
constexpr double SIGHT_ANGLE = 0.001;
constexpr double LARGEST_TILT = 0.0012;
constexpr double STEEPEST_FOUND = PI / 4.0;  ///< by a search round the horizon, above and below it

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

double Normalise(double angle)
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

    void Put(const PlaceT& place) { *this = {place, place}; }
    void Send(const PlaceT& to, double seconds, long long now) { *this = {Get(now), to, now, seconds}; }
    PlaceT Get(long long now) const
    {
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

double GetAngle(const DirectionT& a, const DirectionT& b)
{
    // From the chord, which stays exact for small angles.
    const auto x = [](const DirectionT& d) { return std::sin(d.m_dV) * std::sin(d.m_dBearing); };
    const auto y = [](const DirectionT& d) { return std::sin(d.m_dV) * std::cos(d.m_dBearing); };
    const double chord = std::hypot(x(a) - x(b), y(a) - y(b), std::cos(a.m_dV) - std::cos(b.m_dV));
    return 2.0 * std::asin(std::min(chord / 2.0, 1.0));
}

struct FailureT {
    int m_iCode;
    int m_iTimes;  ///< -1 for ever
    std::string m_strPrism;
};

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

long long Now()
{
    return OS::ClockC::Get().GetUtc();
}

}  // namespace

struct WorldC::StateT {
    PlaceT m_station{1000.0, 1000.0, 100.0};
    double m_dInstrumentHeight = 1.5;
    double m_dCircleZero = 0.0;
    std::string m_strSetup;
    unsigned m_uSetups = 0;
    double m_dCross = 0.0, m_dLength = 0.0;
    DirectionT m_direction;
    int m_iFace = 1;
    OrderStateT m_order;
    std::string m_strTracked;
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
    std::deque<EventT> m_events;

    std::optional<std::vector<ScanPointT>> m_scan;
    unsigned m_uScanSize = 10000;
    double m_dMeter = 5.0, m_dMeterOffset = 0.0;
    int m_iMeterError = 0;

    std::vector<FailureT> m_failures;
    std::map<std::string, int> m_refusals;
    std::vector<std::string> m_log;

    StateT() { m_rover.Put({1010.0, 1000.0, 100.0}); }

    PrismT* FindPrism(const std::string& name)
    {
        const auto found = std::ranges::find(m_prisms, name, &PrismT::m_strName);
        return found == m_prisms.end() ? nullptr : &*found;
    }

    SightT GetSight(const PrismT& prism) const
    {
        const PlaceT place = prism.m_place.Get(Now());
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

    double GetHzError(double v) const { return (m_dCollimation + m_dTiltingAxis * std::cos(v)) / std::sin(v); }

    double GetNoise(double sigma) { return sigma > 0.0 ? std::normal_distribution<double>(0.0, sigma)(m_random) : 0.0; }

    ReadingT GetReading(const DirectionT& direction)
    {
        // Straight up there is no horizontal direction to be wrong.
        const double hzError = std::sin(direction.m_dV) > 1e-9 ? GetHzError(direction.m_dV) : 0.0;
        ReadingT reading;
        const double hz = direction.m_dBearing - m_dCircleZero + GetNoise(m_dAngleNoise);
        const double v = direction.m_dV + GetNoise(m_dAngleNoise);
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
        return static_cast<std::uint32_t>(static_cast<std::uint64_t>(m_dClock + elapsed * (1.0 + m_dDriftPpm * 1e-6)));
    }

    /// What the circles are to read, as a direction and a face.
    DirectionT GetDirection(double hz, double v, int& face) const
    {
        v = Normalise(v);
        face = v <= PI ? 1 : 2;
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
            if (angle <= widest) {
                widest = angle;
                nearest = &prism;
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
            if (std::abs(way[axis]) > 1e-12) {
                const double wall = way[axis] > 0.0 ? high[axis] : low[axis];
                distance = std::min(distance, (wall - from[axis]) / way[axis]);
            }
        }
        return distance > 0.0 ? distance : INFINITE;
    }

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
    int MeasureDistance(ReadingT& reading);

    void Log(std::string line)
    {
        constexpr std::size_t most = 100000;  // nobody may ever take them
        if (m_log.size() < most) {
            m_log.push_back(std::move(line));
        }
    }
};

WorldC& WorldC::Get()
{
    static auto& world = *new WorldC;
    return world;
}

WorldC::WorldC() : m_pState(std::make_unique<StateT>()) {}

WorldC::~WorldC() = default;

void WorldC::Reset()
{
    *m_pState = StateT();
    ++m_uResets;
}

void WorldC::PlaceStation(double e, double n, double h, double instrumentHeight, double circleZero)
{
    StateT& state = *m_pState;
    state.m_station = {e, n, h};
    state.m_dInstrumentHeight = instrumentHeight;
    state.m_dCircleZero = circleZero;
}

void WorldC::SetUpStation(const std::string& id)
{
    m_pState->m_strSetup = id;
    ++m_pState->m_uSetups;
}

void WorldC::Aim(double bearing, double v)
{
    StateT& state = *m_pState;
    state.m_order = {};
    v = Normalise(v);
    state.m_iFace = v <= PI ? 1 : 2;
    state.m_direction = {Normalise(state.m_iFace == 1 ? bearing : bearing - PI), v <= PI ? v : CIRCLE - v};
}

void WorldC::AimAt(const std::string& prism, int face)
{
    StateT& state = *m_pState;
    if (const PrismT* found = state.FindPrism(prism)) {
        state.m_order = {};
        state.m_direction = state.GetSight(*found).m_direction;
        state.m_iFace = face == 2 ? 2 : 1;
    }
}

void WorldC::SetTilt(double cross, double length)
{
    m_pState->m_dCross = cross;
    m_pState->m_dLength = length;
}

void WorldC::PlacePrism(const std::string& name, double e, double n, double h, int type)
{
    PrismT* prism = m_pState->FindPrism(name);
    if (prism == nullptr) {
        prism = &m_pState->m_prisms.emplace_back();
        prism->m_strName = name;
    }
    prism->m_place.Put({e, n, h});
    prism->m_iType = type;
}

void WorldC::MovePrism(const std::string& name, double e, double n, double h, double seconds)
{
    if (PrismT* prism = m_pState->FindPrism(name)) {
        prism->m_place.Send({e, n, h}, seconds, Now());
    }
}

void WorldC::HidePrism(const std::string& name, bool hidden)
{
    if (PrismT* prism = m_pState->FindPrism(name)) {
        prism->m_bHidden = hidden;
    }
}

void WorldC::RemovePrisms()
{
    m_pState->m_prisms.clear();
}

void WorldC::SetRoom(double e, double n, double h, double width, double depth, double height)
{
    m_pState->m_room = {PlaceT{e, n, h}, PlaceT{e + width, n + depth, h + height}};
}

void WorldC::SetSpinUp(double angle)
{
    m_pState->m_dSpinUp = angle;
}

void WorldC::SetNoise(double angle, double distance, unsigned seed)
{
    m_pState->m_dAngleNoise = angle;
    m_pState->m_dDistanceNoise = distance;
    m_pState->m_random.seed(seed);
}

void WorldC::SetAxisErrors(double collimation, double index, double tiltingAxis)
{
    m_pState->m_dCollimation = collimation;
    m_pState->m_dIndex = index;
    m_pState->m_dTiltingAxis = tiltingAxis;
}

void WorldC::AddReading(double hz, double v, double distance, unsigned stamp, unsigned valid)
{
    ReadingT reading;
    reading.hz = hz;
    reading.v = v;
    reading.distance = distance;
    reading.stamp = stamp;
    reading.valid = valid;
    reading.asShown = true;
    m_pState->m_readings.push_back(reading);
}

void WorldC::SetTimes(double distance, double tracking, double halfTurn)
{
    m_pState->m_dDistanceTime = distance;
    m_pState->m_dTrackingTime = tracking;
    m_pState->m_dHalfTurn = halfTurn;
}

void WorldC::SetInstrumentClock(unsigned ms, double driftPpm)
{
    m_pState->m_dClock = ms;
    m_pState->m_iClockSet = Now();
    m_pState->m_dDriftPpm = driftPpm;
}

void WorldC::Connect(int sensor, bool connected)
{
    if (sensor == SE_Gnss || sensor == SE_Opt) {
        m_pState->m_bConnected[sensor] = connected;
    }
}

void WorldC::SetCapabilities(unsigned bits)
{
    m_pState->m_uCapabilities = bits;
}

void WorldC::SetFeature(int feature, bool on)
{
    m_pState->m_features[feature] = on;
}

void WorldC::SetClockDrift(bool has)
{
    m_pState->m_bClockDrift = has;
}

void WorldC::SetIdentity(const std::string& name, const std::string& serialNumber)
{
    m_pState->m_strName = name;
    m_pState->m_strSerialNumber = serialNumber;
}

void WorldC::SetBattery(int percent)
{
    m_pState->m_iBattery = percent;
}

void WorldC::SetAutoHeight(double metres, int error)
{
    m_pState->m_dAutoHeight = metres;
    m_pState->m_iAutoHeightError = error;
}

void WorldC::PlaceRover(double e, double n, double h)
{
    m_pState->m_rover.Put({e, n, h});
    m_pState->m_roverWgs84.reset();
}

void WorldC::PlaceRoverWgs84(double latitude, double longitude, double height)
{
    m_pState->m_roverWgs84 = {latitude, longitude, height};
}

void WorldC::MoveRover(double e, double n, double h, double seconds)
{
    m_pState->m_rover.Send({e, n, h}, seconds, Now());
    m_pState->m_roverWgs84.reset();
}

void WorldC::SetSolution(int kind, double sigmaPlan, double sigmaHeight)
{
    m_pState->m_iSolution = kind;
    m_pState->m_dSigmaPlan = sigmaPlan;
    m_pState->m_dSigmaHeight = sigmaHeight;
}

void WorldC::SetPositionRate(double perSecond)
{
    m_pState->m_dPositionRate = perSecond;
}

void WorldC::SetSky(int used, int available, unsigned systems)
{
    m_pState->m_iUsed = used;
    m_pState->m_iAvailable = available;
    m_pState->m_uSystems = systems;
}

void WorldC::SetDop(double h, double v, double t, double p, double g)
{
    const double values[] = {h, v, t, p, g};
    std::ranges::copy(values, m_pState->m_dop);
}

void WorldC::SetReferenceStation(unsigned id)
{
    m_pState->m_uReferenceStation = id;
}

void WorldC::RaiseEvent(int input, unsigned count, unsigned week, unsigned ms, unsigned ns)
{
    m_pState->m_events.push_back({input, count, week, ms, ns});
}

void WorldC::SetScan(const std::vector<ScanPointT>& points)
{
    m_pState->m_scan = points;
}

void WorldC::SetScanSize(unsigned points)
{
    m_pState->m_uScanSize = points;
}

void WorldC::SetMeter(double distance, double offset, int error)
{
    m_pState->m_dMeter = distance;
    m_pState->m_dMeterOffset = offset;
    m_pState->m_iMeterError = error;
}

void WorldC::Fail(int code, int times, const std::string& prism)
{
    if (code == 0) {
        m_pState->m_failures.clear();
    } else if (times != 0) {
        m_pState->m_failures.push_back({code, times, prism});
    }
}

void WorldC::Refuse(const std::string& call, int times)
{
    m_pState->m_refusals[call] = times;
}

void WorldC::Interrupt()
{
    m_pState->m_order.m_bInterrupted = true;
}

bool WorldC::IsConnected(int sensor) const
{
    return (sensor == SE_Gnss || sensor == SE_Opt) && m_pState->m_bConnected[sensor];
}

unsigned WorldC::GetCapabilities() const
{
    return m_pState->m_uCapabilities;
}

bool WorldC::HasFeature(int feature) const
{
    const auto found = m_pState->m_features.find(feature);
    return found == m_pState->m_features.end() || found->second;
}

bool WorldC::HasClockDrift() const
{
    return m_pState->m_bClockDrift;
}

std::string WorldC::GetName() const
{
    return m_pState->m_strName;
}

std::string WorldC::GetSerialNumber() const
{
    return m_pState->m_strSerialNumber;
}

int WorldC::GetBattery() const
{
    return m_pState->m_iBattery;
}

void WorldC::GetAxisErrors(double& collimation, double& index, double& tiltingAxis) const
{
    collimation = m_pState->m_dCollimation;
    index = m_pState->m_dIndex;
    tiltingAxis = m_pState->m_dTiltingAxis;
}

bool WorldC::IsRefused(const char* call)
{
    const auto found = m_pState->m_refusals.find(call);
    if (found == m_pState->m_refusals.end() || found->second == 0) {
        return false;
    }
    if (found->second > 0) {
        --found->second;
    }
    return true;
}

StationT WorldC::GetStation() const
{
    const StateT& state = *m_pState;
    return {state.m_strSetup,          state.m_station.e,   state.m_station.n, state.m_station.h,
            state.m_dInstrumentHeight, state.m_dCircleZero, m_uResets,         state.m_uSetups};
}

ReadingT WorldC::Read()
{
    return m_pState->GetReading(m_pState->GetPresentDirection());
}

/// Sets where the search ends, and gives its seconds.
double WorldC::StateT::PlanSearch(int kind, double range)
{
    const DirectionT start = m_direction;
    m_order.m_bFound = false;
    if (kind == 0) {
        if (const PrismT* prism = FindInSight(start, range, false)) {
            m_order.m_to = GetSight(*prism).m_direction;
            m_order.m_bFound = true;
        }
        return m_dDistanceTime;
    }
    const double way = kind % 2 == 1 ? 1.0 : -1.0;
    double shortest = INFINITE;
    DirectionT found;
    for (const PrismT& prism : m_prisms) {
        if (prism.m_bHidden || prism.m_iType == SPOT) {
            continue;
        }
        const DirectionT direction = GetSight(prism).m_direction;
        if (std::abs(direction.m_dV - PI / 2.0) > STEEPEST_FOUND) {
            continue;
        }
        // The one that the telescope looks at already is passed last.
        constexpr double inSight = 1e-4;
        double turn = Normalise(way * (direction.m_dBearing - start.m_dBearing));
        const double behind = CIRCLE - turn;
        if (turn < inSight) {
            turn += CIRCLE;
        } else if (behind > inSight && behind <= m_dSpinUp) {
            turn = -behind;
        }
        if (turn < shortest) {
            shortest = turn;
            found = direction;
        }
    }
    m_order.m_bFound = shortest < INFINITE;
    const double turn = m_order.m_bFound ? shortest : CIRCLE;
    m_order.m_to = {start.m_dBearing + way * turn, m_order.m_bFound ? found.m_dV : start.m_dV};
    return std::abs(turn) / PI * m_dHalfTurn;
}

double WorldC::Start(int order, double hz, double v, int mode)
{
    StateT& state = *m_pState;
    state.m_direction = state.GetPresentDirection();
    state.m_order = {};
    state.m_order.m_iOrder = order;
    state.m_order.m_iMode = mode;
    state.m_order.m_iStart = Now();
    state.m_order.m_from = state.m_order.m_to = state.m_direction;
    state.m_order.m_iFace = state.m_iFace;

    double seconds = state.m_dDistanceTime;
    char line[80];
    if (order == OR_Distance) {
        seconds = (mode & DM_Tracking) != 0 ? state.m_dTrackingTime : state.m_dDistanceTime;
    } else if (order == OR_Turn) {
        const bool isHorizontal = v < 0.0;
        const double wanted = isHorizontal ? (state.m_iFace == 1 ? PI / 2.0 : 1.5 * PI) : v;
        DirectionT to = state.GetDirection(hz, wanted, state.m_order.m_iFace);
        if (isHorizontal) {
            to.m_dV = state.m_direction.m_dV;
        }
        // The shorter way round.
        const double turn = std::remainder(to.m_dBearing - state.m_direction.m_dBearing, CIRCLE);
        state.m_order.m_to = {state.m_direction.m_dBearing + turn, to.m_dV};
        const bool changesFace = state.m_order.m_iFace != state.m_iFace;
        const double widest = changesFace ? PI : std::max(std::abs(turn), std::abs(to.m_dV - state.m_direction.m_dV));
        seconds = widest / PI * state.m_dHalfTurn;
        std::snprintf(line, sizeof line, "turn %.5f %.5f", hz, v);
        state.Log(line);
    } else if (order == OR_Search) {
        seconds = state.PlanSearch(mode, hz);
        std::snprintf(line, sizeof line, "search %d", mode);
        state.Log(line);
    } else {
        state.Log("picture");
    }
    state.m_order.m_dSeconds = seconds;
    return seconds;
}

int WorldC::StateT::MeasureDistance(ReadingT& reading)
{
    const bool recognises = (m_order.m_iMode & DM_TargetRecognition) != 0;
    const bool isReflectorless = (m_order.m_iMode & DM_Reflectorless) != 0;
    const bool isTracking = (m_order.m_iMode & DM_Tracking) != 0 && recognises && !isReflectorless;

    const PrismT* prism = nullptr;
    if (isTracking && !m_strTracked.empty()) {
        prism = FindPrism(m_strTracked);
        if (prism != nullptr && (prism->m_bHidden || m_bLost)) {
            m_bLost = prism->m_bHidden;
            return m_bLost ? ER_LossOfLock : ER_LockedAgain;
        }
    }
    if (prism == nullptr) {
        const double widest = recognises && !isReflectorless ? RECOGNITION_ANGLE : SIGHT_ANGLE;
        prism = FindInSight(m_direction, widest, isReflectorless);
    }
    m_strTracked = isTracking && prism != nullptr ? prism->m_strName : "";

    if (const auto code = TakeFailure(prism != nullptr ? prism->m_strName : "")) {
        return *code;
    }
    if (!m_readings.empty()) {
        reading = m_readings.front();
        m_readings.pop_front();
        if (reading.stamp == 0) {
            reading.stamp = GetStamp();
        }
        reading.type = prism != nullptr ? prism->m_iType : 0;
        return 0;
    }
    if (std::max(std::abs(m_dCross), std::abs(m_dLength)) > LARGEST_TILT) {
        return ER_Tilted;
    }
    double distance = INFINITE;
    int type = SPOT;
    if (prism != nullptr) {
        const SightT sight = GetSight(*prism);
        distance = sight.m_dDistance;
        type = prism->m_iType;
        if (recognises && !isReflectorless) {
            m_direction = sight.m_direction;
        }
    } else if (isReflectorless) {
        distance = GetDistanceToRoom(m_direction);
    }
    if (distance == INFINITE) {
        return recognises && !isReflectorless ? ER_NoPrismNear : ER_NoSignal;
    }
    if (distance > FARTHEST || distance < NEAREST) {
        return distance > FARTHEST ? ER_TooFar : ER_TooClose;
    }
    reading = GetReading(m_direction);
    reading.distance = distance + GetNoise(m_dDistanceNoise);
    reading.type = type;
    reading.valid = 15;
    return 0;
}

int WorldC::Finish(ReadingT& reading)
{
    StateT& state = *m_pState;
    if (state.m_order.m_bInterrupted) {
        state.m_direction = state.GetPresentDirection();
        state.m_order = {};
        return ER_Aborted;
    }
    int error = 0;
    if (state.m_order.m_iOrder == OR_Distance) {
        error = state.MeasureDistance(reading);
        const PrismT* prism = state.FindInSight(state.m_direction, RECOGNITION_ANGLE, false);
        const std::string target = prism != nullptr ? prism->m_strName : "nothing";
        state.Log("measure " + target +
                  (error != 0 ? " error " + std::to_string(error) : " face " + std::to_string(state.m_iFace)));
    } else if (state.m_order.m_iOrder == OR_Turn || state.m_order.m_iOrder == OR_Search) {
        state.m_direction = {Normalise(state.m_order.m_to.m_dBearing), state.m_order.m_to.m_dV};
        state.m_iFace = state.m_order.m_iFace;
        state.m_strTracked.clear();
        if (state.m_order.m_iOrder == OR_Search) {
            const auto code = state.TakeFailure("");
            error = code ? *code : state.m_order.m_bFound ? 0 : ER_NoPrismFound;
        }
        reading = state.GetReading(state.m_direction);
    }
    state.m_order = {};
    return error;
}

RoverT WorldC::GetRover() const
{
    const StateT& state = *m_pState;
    const PlaceT place = state.m_rover.Get(Now());
    const PlaceT wgs84 = state.m_roverWgs84.value_or(PlaceT());
    RoverT rover{state.m_roverWgs84.has_value(),
                 place.e,
                 place.n,
                 place.h,
                 wgs84.e,
                 wgs84.n,
                 wgs84.h,
                 state.m_iSolution,
                 state.m_dSigmaPlan,
                 state.m_dSigmaHeight,
                 state.m_dPositionRate,
                 state.m_iUsed,
                 state.m_iAvailable,
                 state.m_uSystems,
                 {},
                 state.m_uReferenceStation};
    std::ranges::copy(state.m_dop, rover.dop);
    return rover;
}

bool WorldC::TakeEvent(EventT& event)
{
    if (m_pState->m_events.empty()) {
        return false;
    }
    event = m_pState->m_events.front();
    m_pState->m_events.pop_front();
    return true;
}

std::vector<ScanPointT> WorldC::Scan()
{
    const StateT& state = *m_pState;
    if (state.m_scan) {
        return *state.m_scan;
    }
    std::vector<ScanPointT> points;
    if (!state.m_room || state.m_uScanSize == 0) {
        return points;
    }
    // Rows of directions round the station, each as far as the wall.
    const auto rows = std::max(1U, static_cast<unsigned>(std::sqrt(state.m_uScanSize / 2.0)));
    points.reserve(state.m_uScanSize);
    for (unsigned i = 0; i < state.m_uScanSize; ++i) {
        const unsigned row = i % rows;
        const double share = static_cast<double>(i / rows) * rows / state.m_uScanSize;
        const DirectionT direction{CIRCLE * share, PI * (row + 0.5) / rows};
        const double distance = state.GetDistanceToRoom(direction);
        if (distance == INFINITE) {
            continue;
        }
        const double plan = distance * std::sin(direction.m_dV);
        points.push_back({state.m_station.e + plan * std::sin(direction.m_dBearing),
                          state.m_station.n + plan * std::cos(direction.m_dBearing),
                          state.m_station.h + state.m_dInstrumentHeight + distance * std::cos(direction.m_dV), 32768,
                          128, 128, 128});
    }
    return points;
}

int WorldC::MeasureHeight(double& metres)
{
    if (m_pState->m_iAutoHeightError == 0) {
        metres = m_pState->m_dAutoHeight;
    }
    return m_pState->m_iAutoHeightError;
}

int WorldC::MeasureMeter(double& distance, double& offset)
{
    if (m_pState->m_iMeterError == 0) {
        distance = m_pState->m_dMeter;
        offset = m_pState->m_dMeterOffset;
    }
    return m_pState->m_iMeterError;
}

std::vector<std::string> WorldC::TakeLog()
{
    return std::exchange(m_pState->m_log, {});
}

std::string WorldC::Describe() const
{
    const StateT& state = *m_pState;
    const DirectionT direction = state.GetPresentDirection();
    nlohmann::json described;
    described["station"] = {{"id", state.m_strSetup},
                            {"e", state.m_station.e},
                            {"n", state.m_station.n},
                            {"h", state.m_station.h},
                            {"instrumentHeight", state.m_dInstrumentHeight}};
    described["telescope"] = {
        {"bearing", Normalise(direction.m_dBearing)}, {"v", direction.m_dV}, {"face", state.m_iFace}};
    described["order"] = state.m_order.m_iOrder;
    described["prisms"] = nlohmann::json::array();
    for (const PrismT& prism : state.m_prisms) {
        const PlaceT place = prism.m_place.Get(Now());
        described["prisms"].push_back({{"name", prism.m_strName},
                                       {"e", place.e},
                                       {"n", place.n},
                                       {"h", place.h},
                                       {"type", prism.m_iType},
                                       {"hidden", prism.m_bHidden}});
    }
    const RoverT rover = GetRover();
    described["rover"] = {{"e", rover.e}, {"n", rover.n}, {"h", rover.h}, {"solution", rover.kind}};
    described["connected"] = {{"gnss", IsConnected(SE_Gnss)}, {"opt", IsConnected(SE_Opt)}};
    return described.dump();
}

/// [x, y, z, intensity, red, green, blue]; the last four may be left out.
void from_json(const nlohmann::json& json, ScanPointT& point)
{
    const auto get = [&json](std::size_t index, int otherwise) {
        return index < json.size() ? json[index].get<int>() : otherwise;
    };
    point = {json.at(0).get<double>(),
             json.at(1).get<double>(),
             json.at(2).get<double>(),
             static_cast<std::uint16_t>(get(3, 32768)),
             static_cast<std::uint8_t>(get(4, 128)),
             static_cast<std::uint8_t>(get(5, 128)),
             static_cast<std::uint8_t>(get(6, 128))};
}

namespace {

const CallTableC<WorldC>& GetCalls()
{
    static const auto& calls = *[] {
        auto* table = new CallTableC<WorldC>;
        table->Add("Reset", &WorldC::Reset);
        table->Add("PlaceStation", &WorldC::PlaceStation, 0.0);
        table->Add("SetUpStation", &WorldC::SetUpStation);
        table->Add("Aim", &WorldC::Aim);
        table->Add("AimAt", &WorldC::AimAt, 1);
        table->Add("SetTilt", &WorldC::SetTilt);
        table->Add("PlacePrism", &WorldC::PlacePrism, 2);
        table->Add("MovePrism", &WorldC::MovePrism);
        table->Add("HidePrism", &WorldC::HidePrism, true);
        table->Add("RemovePrisms", &WorldC::RemovePrisms);
        table->Add("SetRoom", &WorldC::SetRoom);
        table->Add("SetSpinUp", &WorldC::SetSpinUp);
        table->Add("SetNoise", &WorldC::SetNoise, 1U);
        table->Add("SetAxisErrors", &WorldC::SetAxisErrors);
        table->Add("AddReading", &WorldC::AddReading, 0U, 15U);
        table->Add("SetTimes", &WorldC::SetTimes);
        table->Add("SetInstrumentClock", &WorldC::SetInstrumentClock, 0.0);
        table->Add("Connect", &WorldC::Connect, true);
        table->Add("SetCapabilities", &WorldC::SetCapabilities);
        table->Add("SetFeature", &WorldC::SetFeature);
        table->Add("SetClockDrift", &WorldC::SetClockDrift);
        table->Add("SetIdentity", &WorldC::SetIdentity);
        table->Add("SetBattery", &WorldC::SetBattery);
        table->Add("SetAutoHeight", &WorldC::SetAutoHeight, 0);
        table->Add("PlaceRover", &WorldC::PlaceRover);
        table->Add("PlaceRoverWgs84", &WorldC::PlaceRoverWgs84);
        table->Add("MoveRover", &WorldC::MoveRover);
        table->Add("SetSolution", &WorldC::SetSolution);
        table->Add("SetPositionRate", &WorldC::SetPositionRate);
        table->Add("SetSky", &WorldC::SetSky);
        table->Add("SetDop", &WorldC::SetDop);
        table->Add("SetReferenceStation", &WorldC::SetReferenceStation);
        table->Add("RaiseEvent", &WorldC::RaiseEvent);
        table->Add("SetScan", &WorldC::SetScan);
        table->Add("SetScanSize", &WorldC::SetScanSize);
        table->Add("SetMeter", &WorldC::SetMeter, 0.0, 0);
        table->Add("Fail", &WorldC::Fail, 1, std::string());
        table->Add("Refuse", &WorldC::Refuse, 1);
        table->Add("Interrupt", &WorldC::Interrupt);
        return table;
    }();
    return calls;
}

}  // namespace

bool WorldC::Run(const std::string& json, std::string& error)
{
    const nlohmann::json calls = nlohmann::json::parse(json, nullptr, false);
    if (!calls.is_array()) {
        error = "The calls are no JSON list.";
        return false;
    }
    return std::ranges::all_of(calls, [&](const nlohmann::json& call) { return GetCalls().Call(*this, call, error); });
}

}  // namespace SIM
