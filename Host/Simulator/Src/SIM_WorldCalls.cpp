#include "SIM_Call.h"
#include "SIM_State.h"

namespace SIM {

std::string WorldC::Describe() const
{
    const StateT& state = *m_pState;
    const DirectionT direction = state.GetPresentDirection();
    nlohmann::json described;
    described["station"] = {{"id", state.m_setup.id},
                            {"e", state.m_station.e},
                            {"n", state.m_station.n},
                            {"h", state.m_station.h},
                            {"instrumentHeight", state.m_dInstrumentHeight},
                            {"circleZero", state.m_dCircleZero},
                            {"tilt", {state.m_dCross, state.m_dLength}},
                            {"axisErrors", {state.m_dCollimation, state.m_dIndex, state.m_dTiltingAxis}},
                            {"battery", state.m_iBattery},
                            {"clock", state.GetStamp()},
                            {"hasClockDrift", state.m_bClockDrift},
                            {"spinUp", state.m_dSpinUp},
                            {"capabilities", state.m_uCapabilities},
                            {"scanSize", state.m_uScanSize},
                            {"meter", state.m_dMeter}};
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
                                       {"hidden", prism.m_bHidden},
                                       {"moving", prism.m_place.GetLeft(Now()) > 0.0}});
    }
    const RoverT rover = GetRover();
    described["rover"] = {{"e", rover.e},
                          {"n", rover.n},
                          {"h", rover.h},
                          {"solution", rover.kind},
                          {"moving", state.m_rover.GetLeft(Now()) > 0.0}};
    described["connected"] = {{"gnss", IsConnected(SE_Gnss)}, {"opt", IsConnected(SE_Opt)}};
    return described.dump();
}

namespace {

/// Where it stands now and where it is on its way to.
void AddMoving(nlohmann::json& calls, const char* put, const char* send, const nlohmann::json& name,
               const MovingT& moving, const nlohmann::json& type)
{
    const long long now = Now();
    const auto add = [&](const char* call, const PlaceT& place, const nlohmann::json& last) {
        nlohmann::json& made = calls.emplace_back(nlohmann::json::array({call}));
        if (!name.is_null()) {
            made.push_back(name);
        }
        for (const double value : {place.e, place.n, place.h}) {
            made.push_back(value);
        }
        if (!last.is_null()) {
            made.push_back(last);
        }
    };
    add(put, moving.Get(now), type);
    if (const double left = moving.GetLeft(now); left > 0.0) {
        add(send, moving.m_to, left);
    }
}

}  // namespace

std::string WorldC::ToCalls() const
{
    using nlohmann::json;
    const StateT& state = *m_pState;
    const DirectionT direction = state.GetPresentDirection();
    json calls = json::array();
    const auto add = [&calls](auto... values) { calls.push_back(json::array({values...})); };

    add("PlaceStation", state.m_station.e, state.m_station.n, state.m_station.h, state.m_dInstrumentHeight,
        state.m_dCircleZero);
    add("SetUpStation", state.m_setup.id);
    add("Aim", state.m_iFace == 1 ? direction.m_dBearing : direction.m_dBearing + PI,
        state.m_iFace == 1 ? direction.m_dV : CIRCLE - direction.m_dV);
    add("SetTilt", state.m_dCross, state.m_dLength);
    for (const PrismT& prism : state.m_prisms) {
        AddMoving(calls, "PlacePrism", "MovePrism", prism.m_strName, prism.m_place, prism.m_iType);
        add("HidePrism", prism.m_strName, prism.m_bHidden);
    }
    if (state.m_room) {
        const auto& [low, high] = *state.m_room;
        add("SetRoom", low.e, low.n, low.h, high.e - low.e, high.n - low.n, high.h - low.h);
    }
    add("SetSpinUp", state.m_dSpinUp);
    add("SetNoise", state.m_dAngleNoise, state.m_dDistanceNoise);
    add("SetAxisErrors", state.m_dCollimation, state.m_dIndex, state.m_dTiltingAxis);
    add("SetTimes", state.m_dDistanceTime, state.m_dTrackingTime, state.m_dHalfTurn);
    add("SetInstrumentClock", state.GetStamp(), state.m_dDriftPpm);

    for (const int sensor : {SE_Gnss, SE_Opt}) {
        add("Connect", sensor, state.m_bConnected[sensor]);
    }
    add("SetCapabilities", state.m_uCapabilities);
    for (const auto& [feature, isOn] : state.m_features) {
        add("SetFeature", feature, isOn);
    }
    add("SetClockDrift", state.m_bClockDrift);
    add("SetIdentity", state.m_strName, state.m_strSerialNumber);
    add("SetBattery", state.m_iBattery);
    add("SetAutoHeight", state.m_dAutoHeight, state.m_iAutoHeightError);

    AddMoving(calls, "PlaceRover", "MoveRover", nullptr, state.m_rover, nullptr);
    if (state.m_roverWgs84) {
        add("PlaceRoverWgs84", state.m_roverWgs84->e, state.m_roverWgs84->n, state.m_roverWgs84->h);
    }
    add("SetSolution", state.m_iSolution, state.m_dSigmaPlan, state.m_dSigmaHeight);
    add("SetPositionRate", state.m_dPositionRate);
    add("SetSky", state.m_iUsed, state.m_iAvailable, state.m_uSystems);
    add("SetDop", state.m_dop[0], state.m_dop[1], state.m_dop[2], state.m_dop[3], state.m_dop[4]);
    add("SetReferenceStation", state.m_uReferenceStation);
    add("SetReceiverIdentity", state.m_strReceiverName, state.m_strReceiverSerialNumber);

    if (state.m_scan) {
        json points = json::array();
        for (const ScanPointT& point : *state.m_scan) {
            points.push_back(
                json::array({point.x, point.y, point.z, point.intensity, point.red, point.green, point.blue}));
        }
        add("SetScan", points);
    }
    add("SetScanSize", state.m_uScanSize);
    add("SetMeter", state.m_dMeter, state.m_dMeterOffset, state.m_iMeterError);
    for (const FailureT& failure : state.m_failures) {
        add("Fail", failure.m_iCode, failure.m_iTimes, failure.m_strPrism);
    }
    for (const auto& [call, times] : state.m_refusals) {
        add("Refuse", call, times);
    }
    return calls.dump();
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
        table->Add("TurnBy", &WorldC::TurnBy, 0.0);
        table->Add("SetTilt", &WorldC::SetTilt);
        table->Add("Carry", &WorldC::Carry, 0.0);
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
        table->Add("SetReceiverIdentity", &WorldC::SetReceiverIdentity);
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

/// Empty when the call does without. A script that aims at nothing would measure what the telescope saw before.
std::string GetNeededPrism(const nlohmann::json& call)
{
    const bool isNamed = call.is_array() && call.size() > 1 && call[0].is_string() && call[1].is_string();
    const bool needsOne = isNamed && (call[0] == "AimAt" || call[0] == "MovePrism" || call[0] == "HidePrism");
    return needsOne ? call[1].get<std::string>() : "";
}

}  // namespace

bool WorldC::Run(const std::string& json, std::string& error)
{
    const nlohmann::json calls = nlohmann::json::parse(json, nullptr, false);
    if (!calls.is_array()) {
        error = "The calls are no JSON list.";
        return false;
    }
    return std::ranges::all_of(calls, [&](const nlohmann::json& call) {
        const std::string prism = GetNeededPrism(call);
        if (!prism.empty() && m_pState->FindPrism(prism) == nullptr) {
            error = "There is no prism \"" + prism + "\".";
            return false;
        }
        return GetCalls().Call(*this, call, error);
    });
}

}  // namespace SIM
