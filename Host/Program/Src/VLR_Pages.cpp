#include "VLR_Pages.h"

#include "ABL_SystemState.h"
#include "API_Log.h"
#include "CPI_Sensor.h"
#include "GUI_GeospatialViewCtrl.h"
#include "GUI_Screen.h"
#include "SIM_World.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <sstream>

namespace VLR {
namespace {

int ReadNumber(const std::string& text, int otherwise)
{
    int number = otherwise;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

AnswerT Refuse(int status, const std::string& reason)
{
    return {status, nlohmann::json{{"error", reason}}.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace)};
}

AnswerT GetScreen(const RequestT& request)
{
    const GUI::ScreenC& screen = *GUI::ScreenC::Instance();
    const std::string known = request.m_parameter("after");
    if (!known.empty() && known == std::to_string(screen.GetRevision())) {
        return {204, ""};
    }
    return {200,
            screen.GetJson(std::max(0, ReadNumber(request.m_parameter("first"), 0)),
                           std::clamp(ReadNumber(request.m_parameter("rows"), 50), 1, 1000))};
}

AnswerT Act(const RequestT& request)
{
    std::string error;
    return GUI::ScreenC::Instance()->Act(request.m_strBody, error) ? AnswerT{200, "{}"} : Refuse(409, error);
}

AnswerT GetInstruments(const RequestT&)
{
    nlohmann::json instruments = nlohmann::json::parse(SIM::WorldC::Get().Describe());
    instruments["active"] = ABL_SystemState()->GetSensorKind();
    return {200, instruments.dump()};
}

AnswerT SetInstruments(const RequestT& request)
{
    std::string error;
    return SIM::WorldC::Get().Run(request.m_strBody, error) ? AnswerT{200, "{}"} : Refuse(409, error);
}

/// What the controller's sensor key does: the instrument that applications measure with.
AnswerT ActivateInstrument(const RequestT& request)
{
    return ABL_SystemState()->SetSensorKind(ReadNumber(request.m_strBody, 0))
               ? AnswerT{200, "{}"}
               : Refuse(409, "It is not connected, or the application needs the other one.");
}

AnswerT GetMap(const RequestT& request)
{
    GUI::GeospatialViewCtrlC* const map = GUI::ScreenC::Instance()->GetMap(request.m_parameter("ctrl"));
    if (map == nullptr) {
        return Refuse(409, "The screen has no such map.");
    }
    return {200,
            map->GetSvg(ReadNumber(request.m_parameter("width"), 640), ReadNumber(request.m_parameter("height"), 400)),
            "image/svg+xml"};
}

AnswerT GetMapState(const RequestT& request)
{
    GUI::GeospatialViewCtrlC* const map = GUI::ScreenC::Instance()->GetMap(request.m_parameter("ctrl"));
    return map == nullptr ? Refuse(409, "The screen has no such map.")
                          : AnswerT{200, map->GetJson(ReadNumber(request.m_parameter("first"), 0),
                                                         ReadNumber(request.m_parameter("items"), 1000))};
}

/// On one of the controller's memory devices; nothing else is readable from outside.
bool IsOnDevice(const std::filesystem::path& file)
{
    return std::ranges::any_of(CPI::SensorC::Devices, [&file](unsigned device) {
        StringC root;
        std::error_code failure;
        if (CPI::Sensor()->GetPath(device, CPI::SensorC::ftRoot, root) != CPI::RC_OK) {
            return false;
        }
        const auto folder = std::filesystem::canonical(root.ToUtf8(), failure);
        return !failure && std::ranges::mismatch(folder, file).in1 == folder.end();
    });
}

/// A photo or drawing that the application shows.
AnswerT GetPicture(const RequestT& request)
{
    static const std::map<std::string, const char*> types = {
        {".jpg", "image/jpeg"}, {".jpeg", "image/jpeg"}, {".png", "image/png"}, {".bmp", "image/bmp"}};
    std::error_code failure;
    const auto file = std::filesystem::canonical(request.m_parameter("file"), failure);
    const auto type = types.find(file.extension().string());
    if (failure || type == types.end() || !IsOnDevice(file)) {
        return Refuse(404, "There is no such picture.");
    }
    std::ifstream stream(file, std::ios::binary);
    std::stringstream content;
    content << stream.rdbuf();
    return {200, content.str(), type->second};
}

}  // namespace

AnswerT Answer(const RequestT& request)
{
    using AnswererT = AnswerT (*)(const RequestT&);
    static const std::map<std::string, std::pair<const char*, AnswererT>> answerers = {
        {"/screen", {"GET", GetScreen}},
        {"/act", {"POST", Act}},
        {"/instruments", {"GET", GetInstruments}},
        {"/instruments/act", {"POST", SetInstruments}},
        {"/instruments/active", {"POST", ActivateInstrument}},
        {"/map", {"GET", GetMap}},
        {"/map/state", {"GET", GetMapState}},
        {"/picture", {"GET", GetPicture}}};

    const auto found = answerers.find(request.m_strPath);
    if (found == answerers.end()) {
        return Refuse(404, "There is nothing at " + request.m_strPath + ".");
    }
    const auto& [method, answer] = found->second;
    if (request.m_strMethod != method) {
        return Refuse(405, std::string("This takes a ") + method + ".");
    }
    // Lists and maps read the job while they are shown. A card that was pulled out must not end the program.
    try {
        return answer(request);
    } catch (const std::exception& exception) {
        constexpr int failure = 6;
        API::Log(nullptr, failure, "No answer to %s: %s", request.m_strPath, exception.what());
        return Refuse(500, exception.what());
    }
}

}  // namespace VLR
