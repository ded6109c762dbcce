/*
 * Runs the simulated world through the one StateT that WorldC owns: some methods set the scene,
 * others act as the instrument and the receiver in it. An order takes two steps. Start notes where
 * the telescope sets off and where it is to end, and returns the seconds this takes; Finish
 * measures or puts the telescope at its end, and clears the order. In between, Read shows the
 * telescope on its way, and Interrupt makes Finish stop it there. Queued readings and events are
 * handed out in the order in which they were added.
 */
#include "SIM_State.h"

namespace SIM {

WorldC& WorldC::Get()
{
    // Never destroyed, so the world can still be used while other static objects are taken down at
    // exit.
    static auto& world = *new WorldC;
    return world;
}

WorldC::WorldC() : m_pState(std::make_unique<StateT>()) {}

// Defined where StateT is complete, which a unique_ptr needs to delete it.
WorldC::~WorldC() = default;

void WorldC::Reset()
{
    *m_pState = StateT();
    // The count lies outside the state and so survives the reset; GetStation passes it on.
    ++m_uResets;
}

void WorldC::PlaceStation(double e, double n, double h, double instrumentHeight, double circleZero)
{
    StateT& state = *m_pState;
    state.m_station = {e, n, h};
    // The automatic height follows the height given here, so a SetAutoHeight that is to differ
    // must come afterwards.
    state.m_dInstrumentHeight = state.m_dAutoHeight = instrumentHeight;
    state.m_dCircleZero = circleZero;
}

// Keeps a copy of the station as it is now; a later PlaceStation or Carry does not change it. The
// old number of setups is read before the assignment replaces it.
void WorldC::SetUpStation(const std::string& id)
{
    StateT& state = *m_pState;
    state.m_setup = {id,
                     state.m_station.e,
                     state.m_station.n,
                     state.m_station.h,
                     state.m_dInstrumentHeight,
                     state.m_dCircleZero,
                     m_uResets,
                     state.m_setup.setups + 1};
}

void WorldC::Aim(double bearing, double v)
{
    StateT& state = *m_pState;
    state.m_order = {};
    state.m_strTracked.clear();
    v = Normalise(v);
    state.m_iFace = v <= PI ? 1 : 2;
    // Beyond half a circle v means face II, where the bearing is that of the opposite side:
    // bearing π/2 with v 3π/2 looks towards 3π/2 at zenith angle π/2.
    state.m_direction = {Normalise(state.m_iFace == 1 ? bearing : bearing - PI), v <= PI ? v : CIRCLE - v};
}

// An unknown name changes nothing, not even a running order. A hidden prism can be aimed at, and a
// face other than 2 counts as 1.
void WorldC::AimAt(const std::string& prism, int face)
{
    StateT& state = *m_pState;
    if (const PrismT* found = state.FindPrism(prism)) {
        state.m_order = {};
        state.m_strTracked.clear();
        state.m_direction = state.GetSight(*found).m_direction;
        state.m_iFace = face == 2 ? 2 : 1;
    }
}

void WorldC::TurnBy(double bearing, double v)
{
    StateT& state = *m_pState;
    // Must come before the order is cleared, since the direction of a turning telescope is worked
    // out from the order.
    const DirectionT direction = state.GetPresentDirection();
    state.m_order = {};
    state.m_strTracked.clear();
    state.m_direction = {Normalise(direction.m_dBearing + bearing), std::clamp(direction.m_dV + v, 0.0, PI)};
}

void WorldC::Carry(const std::string& thing, double e, double n, double h)
{
    StateT& state = *m_pState;
    const PlaceT by{e, n, h};
    if (thing == "station") {
        state.m_station = {state.m_station.e + e, state.m_station.n + n, state.m_station.h + h};
        return;
    }
    const bool isRover = thing == "rover";
    // Taken before the rover is shifted, so that the prisms are compared with the place where the
    // pole still stands.
    const PlaceT pole = state.m_rover.Get(Now());
    for (PrismT& prism : state.m_prisms) {
        const PlaceT place = prism.m_place.Get(Now());
        const bool isOnPole = std::hypot(place.e - pole.e, place.n - pole.n) < POLE_REACH;
        // The slash keeps similar names apart: "P1" takes "P1" and "P1/a" along, but not "P10".
        if (isRover ? isOnPole : prism.m_strName == thing || prism.m_strName.starts_with(thing + "/")) {
            prism.m_place.Shift(by);
        }
    }
    if (isRover) {
        state.m_rover.Shift(by);
        state.m_roverWgs84.reset();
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
    // A known prism keeps its hidden state; its place and type are replaced, and a move under way
    // ends.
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
    // The tracked name may stay behind. MeasureDistance then finds no such prism and looks along
    // the line of sight instead.
    m_pState->m_prisms.clear();
}

void WorldC::SetRoom(double e, double n, double h, double width, double depth, double height)
{
    // GetDistanceToRoom takes the first corner as the lowest on each axis, so the sizes must not
    // be negative.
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
    // The same seed followed by the same calls gives the same noise.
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
    // Seconds for an angle of π, from which Start and PlanSearch scale: at 3.0 a turn by π/2 takes
    // 1.5 s.
    m_pState->m_dHalfTurn = halfTurn;
}

void WorldC::SetInstrumentClock(unsigned ms, double driftPpm)
{
    m_pState->m_dClock = ms;
    // Must be set together with m_dClock, because GetStamp adds the time that has passed since
    // this moment.
    m_pState->m_iClockSet = Now();
    m_pState->m_dDriftPpm = driftPpm;
}

void WorldC::Connect(int sensor, bool connected)
{
    // The test also guards the array index; other sensors are ignored.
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
    // The grid place in m_rover stays as it was. GetRover gives both, with a flag that these
    // coordinates are set.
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

void WorldC::SetReceiverIdentity(const std::string& name, const std::string& serialNumber)
{
    m_pState->m_strReceiverName = name;
    m_pState->m_strReceiverSerialNumber = serialNumber;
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
    // Code 0 withdraws the failures still waiting, and 0 times adds nothing. A negative number of
    // times is never counted down.
    if (code == 0) {
        m_pState->m_failures.clear();
    } else if (times != 0) {
        m_pState->m_failures.push_back({code, times, prism});
    }
}

void WorldC::Refuse(const std::string& call, int times)
{
    // Replaces the number left for this call, whereas Fail adds to what is waiting.
    m_pState->m_refusals[call] = times;
}

void WorldC::Interrupt()
{
    // Sets a mark that Finish acts on. Start makes a new order, so a mark set before it is lost.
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
    // A feature that was never set counts as present.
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

std::string WorldC::GetReceiverName() const
{
    return m_pState->m_strReceiverName;
}

std::string WorldC::GetReceiverSerialNumber() const
{
    return m_pState->m_strReceiverSerialNumber;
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

// Uses up one refusal for each call that it refuses; a negative number is left alone and so
// refuses for ever.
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
    StationT station = m_pState->m_setup;
    // The present count, not that of the setup, so that a caller can notice a Reset.
    station.resets = m_uResets;
    return station;
}

ReadingT WorldC::Read()
{
    // The face changes in Finish, so on the way to the other face the reading is still in the old
    // one.
    return m_pState->GetReading(m_pState->GetPresentDirection());
}

/// Sets where the search ends, and gives its seconds.
double WorldC::StateT::PlanSearch(int kind, double range)
{
    const DirectionT start = m_direction;
    m_order.m_bFound = false;
    if (kind == 0) {
        // Kind 0 looks within range of the line of sight without sweeping. If nothing is there,
        // m_to stays at the present direction, where Start has put it.
        if (const PrismT* prism = FindInSight(start, range, false)) {
            m_order.m_to = GetSight(*prism).m_direction;
            m_order.m_bFound = true;
        }
        return m_dDistanceTime;
    }
    // Odd kinds sweep towards growing bearings, the others the opposite way. The range plays no
    // part here.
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
            // The telescope swings back before it sweeps, so it meets first what lies farthest
            // behind within the spin-up. With a spin-up of 0.1, a prism 0.05 behind gets -0.05
            // instead of about 6.23 and comes before those ahead.
            turn = -behind;
        }
        if (turn < shortest) {
            shortest = turn;
            found = direction;
        }
    }
    m_order.m_bFound = shortest < INFINITE;
    // Without a prism the telescope goes once round, which takes two half turns: 6 s at the
    // default of 3.0.
    const double turn = m_order.m_bFound ? shortest : CIRCLE;
    // The bearing is not normalised, or GetPresentDirection would show no movement for a full
    // circle. Finish normalises it.
    m_order.m_to = {start.m_dBearing + way * turn, m_order.m_bFound ? found.m_dV : start.m_dV};
    return std::abs(turn) / PI * m_dHalfTurn;
}

double WorldC::Start(int order, double hz, double v, int mode)
{
    StateT& state = *m_pState;
    // A new order sets off from where an unfinished turn has got to, so this must precede the
    // clearing of the order.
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
        // A negative v asks for a horizontal turn. The level reading of the present face keeps
        // GetDirection from changing face, and the real height is put back afterwards.
        const double wanted = isHorizontal ? (state.m_iFace == 1 ? PI / 2.0 : 1.5 * PI) : v;
        DirectionT to = state.GetDirection(hz, wanted, state.m_order.m_iFace);
        if (isHorizontal) {
            to.m_dV = state.m_direction.m_dV;
        }
        // The shorter way round.
        const double turn = std::remainder(to.m_dBearing - state.m_direction.m_dBearing, CIRCLE);
        state.m_order.m_to = {state.m_direction.m_dBearing + turn, to.m_dV};
        const bool changesFace = state.m_order.m_iFace != state.m_iFace;
        // Both axes turn at once, so the larger angle sets the time; a change of face counts as a
        // full half turn.
        const double widest = changesFace ? PI : std::max(std::abs(turn), std::abs(to.m_dV - state.m_direction.m_dV));
        seconds = widest / PI * state.m_dHalfTurn;
        std::snprintf(line, sizeof line, "turn %.5f %.5f", hz, v);
        state.Log(line);
    } else if (order == OR_Search) {
        // For a search hz is no direction but the angle within which kind 0 looks.
        seconds = state.PlanSearch(mode, hz);
        std::snprintf(line, sizeof line, "search %d", mode);
        state.Log(line);
    } else {
        state.Log("picture");
    }
    state.m_order.m_dSeconds = seconds;
    return seconds;
}

/// What the telescope aims at in the end, and how far away that is; INFINITE for nothing.
SightT WorldC::StateT::Aim(const PrismT* prism, bool recognises, bool isReflectorless) const
{
    if (prism != nullptr) {
        const SightT sight = GetSight(*prism);
        // Without recognition the distance is that of the prism, but the telescope keeps pointing
        // where it did.
        return {recognises ? sight.m_direction : m_direction, sight.m_dDistance};
    }
    if (!isReflectorless) {
        return {m_direction, INFINITE};
    }
    // Scan points come before the walls of the room, which count when no point is close enough to
    // the line.
    const std::optional<SightT> surface = FindOnSurface(m_direction);
    return surface ? *surface : SightT{m_direction, GetDistanceToRoom(m_direction)};
}

int WorldC::StateT::MeasureDistance(ReadingT& reading)
{
    const bool isReflectorless = (m_order.m_iMode & DM_Reflectorless) != 0;
    const bool recognises = (m_order.m_iMode & DM_TargetRecognition) != 0 && !isReflectorless;
    const bool isTracking = (m_order.m_iMode & DM_Tracking) != 0 && recognises;

    const PrismT* prism = isTracking && !m_strTracked.empty() ? FindPrism(m_strTracked) : nullptr;
    if (prism != nullptr && (prism->m_bHidden || m_bLost)) {
        // While the prism is hidden, each measurement reports the loss. The first one after it
        // reappears reports the new lock, and the next one measures again.
        m_bLost = prism->m_bHidden;
        return m_bLost ? ER_LossOfLock : ER_LockedAgain;
    }
    if (prism == nullptr) {
        prism = FindInSight(m_direction, recognises ? RECOGNITION_ANGLE : SIGHT_ANGLE, isReflectorless);
    }
    // A measurement without tracking clears the name and so ends the lock.
    m_strTracked = isTracking && prism != nullptr ? prism->m_strName : "";

    // Comes before the queued readings, so a failure does not use one up.
    if (const auto code = TakeFailure(prism != nullptr ? prism->m_strName : "")) {
        return *code;
    }
    if (!m_readings.empty()) {
        reading = m_readings.front();
        m_readings.pop_front();
        // A stamp of 0 stands for the moment at which the reading is handed out. Neither tilt nor
        // range is checked for a queued reading.
        reading.stamp = reading.stamp == 0 ? GetStamp() : reading.stamp;
        reading.type = prism != nullptr ? prism->m_iType : 0;
        return 0;
    }
    if (std::max(std::abs(m_dCross), std::abs(m_dLength)) > LARGEST_TILT) {
        return ER_Tilted;
    }
    const SightT sight = Aim(prism, recognises, isReflectorless);
    // With recognition this turns the telescope to the prism, which is how tracking follows one
    // that moves.
    m_direction = sight.m_direction;
    if (sight.m_dDistance == INFINITE) {
        return recognises ? ER_NoPrismNear : ER_NoSignal;
    }
    if (sight.m_dDistance > FARTHEST || sight.m_dDistance < NEAREST) {
        return sight.m_dDistance > FARTHEST ? ER_TooFar : ER_TooClose;
    }
    reading = GetReading(m_direction);
    reading.distance = sight.m_dDistance + GetNoise(m_dDistanceNoise);
    reading.type = prism != nullptr ? prism->m_iType : SPOT;
    reading.valid = 15;
    return 0;
}

int WorldC::Finish(ReadingT& reading)
{
    StateT& state = *m_pState;
    if (state.m_order.m_bInterrupted) {
        // The telescope stops where it has got to, and keeps its old face. The order is needed for
        // this, so it is cleared afterwards.
        state.m_direction = state.GetPresentDirection();
        state.m_order = {};
        return ER_Aborted;
    }
    int error = 0;
    if (state.m_order.m_iOrder == OR_Distance) {
        error = state.MeasureDistance(reading);
        // Looks for a prism in the direction after measuring, so a reflectorless measurement is
        // logged with the prism near its line, or as nothing.
        const PrismT* prism = state.FindInSight(state.m_direction, RECOGNITION_ANGLE, false);
        const std::string target = prism != nullptr ? prism->m_strName : "nothing";
        state.Log("measure " + target +
                  (error != 0 ? " error " + std::to_string(error) : " face " + std::to_string(state.m_iFace)));
    } else if (state.m_order.m_iOrder == OR_Turn || state.m_order.m_iOrder == OR_Search) {
        // Goes to the end of the turn however much time has passed; the caller has to let the
        // seconds from Start go by.
        state.m_direction = {Normalise(state.m_order.m_to.m_dBearing), state.m_order.m_to.m_dV};
        state.m_iFace = state.m_order.m_iFace;
        state.m_strTracked.clear();
        if (state.m_order.m_iOrder == OR_Search) {
            // With an empty name only failures set for no particular prism apply to a search. The
            // telescope has moved and the reading is filled even then.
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
    // An array cannot be copied within the braces, so its values follow here.
    std::ranges::copy(state.m_dop, rover.dop);
    return rover;
}

bool WorldC::TakeEvent(EventT& event)
{
    // Without an event the caller's variable is left untouched.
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
        // The half step keeps the rows off the zenith and nadir, where a whole row would fall on
        // one point.
        const DirectionT direction{CIRCLE * share, PI * (row + 0.5) / rows};
        const double distance = state.GetDistanceToRoom(direction);
        // Directions that meet no wall are left out, so there may be fewer points than the scan
        // size.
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
    // On an error the caller's value stays as it was; MeasureMeter does the same.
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
    // Leaves an empty log behind, so each line is handed out once and there is room for new ones.
    return std::exchange(m_pState->m_log, {});
}

}  // namespace SIM
