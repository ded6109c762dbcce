/*
 * Routes requests to the functions that answer them and gives the result to a callback. Answer
 * itself handles what is answered later: a wait for the next screen and the passing of time. The
 * rest goes through Dispatch, which tries the user's files first, then a table of paths, and turns
 * exceptions into an answer. A message that opens during Dispatch is reported at once, before the
 * action behind it has ended. ShowFile only notes a file in g_shownFile; the page learns of it
 * through GetStatus.
 */
#include "VLR_Pages.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_SensorUse.h"
#include "API_File.h"
#include "API_Log.h"
#include "CPI_Sensor.h"
#include "GUI_AfterChange.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_GeospatialViewCtrl.h"
#include "GUI_Screen.h"
#include "VLR_Files.h"
#include "VLR_Instruments.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <nlohmann/json.hpp>

namespace VLR {
namespace {

int ReadNumber(const std::string& text, int otherwise)
{
    int number = otherwise;
    // On failure from_chars leaves the number alone, so "" and "abc" give the fallback. Only the
    // beginning has to be a number: "12px" gives 12.
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

std::string Dump(const nlohmann::json& json)
{
    return json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

AnswerT Refuse(int status, const std::string& reason)
{
    return {status, Dump({{"error", reason}})};
}

bool IsScreenKnown(const RequestT& request)
{
    // Compared as text, so a missing or odd parameter just counts as unknown and gets the whole
    // screen.
    return request.m_parameter("after") == std::to_string(GUI::ScreenC::Instance()->GetRevision());
}

AnswerT GetScreen(const RequestT& request)
{
    if (IsScreenKnown(request)) {
        return {204, ""};
    }
    const GUI::ScreenC& screen = *GUI::ScreenC::Instance();
    // Limits what a request can ask for: a negative first row becomes 0, and rows stays between 1
    // and 1000, with 50 as the default.
    return {200, screen.GetJson(std::max(0, ReadNumber(request.m_parameter("first"), 0)),
                                std::clamp(ReadNumber(request.m_parameter("rows"), 50), 1, 1000))};
}

AnswerT Act(const RequestT& request)
{
    std::string error;
    return GUI::ScreenC::Instance()->Act(request.m_strBody, error) ? AnswerT{200, "{}"} : Refuse(409, error);
}

AnswerT GetMap(const RequestT& request)
{
    // Looked up anew for each request, as the map may have left the screen since the page was
    // drawn.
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
        // The root is resolved like the file it is compared with; a link in either path would
        // otherwise make them differ.
        return CPI::Sensor()->GetPath(device, CPI::SensorC::ftRoot, root) == CPI::RC_OK &&
               IsInside(file, std::filesystem::canonical(root.ToUtf8(), failure));
    });
}

/// A photo or drawing that the application shows.
AnswerT GetPicture(const RequestT& request)
{
    std::error_code failure;
    // Resolves links and ".." before IsOnDevice looks at the path, so the check applies to the
    // file that is really sent.
    const auto file = std::filesystem::canonical(request.m_parameter("file"), failure);
    if (failure || !std::filesystem::is_regular_file(file, failure) || !IsOnDevice(file) ||
        !std::string_view(GetFileType(file)).starts_with("image/")) {
        return Refuse(404, "There is no such picture.");
    }
    return {.m_file = file};
}

/// The file that an application or the user wants to see; counted, so that the page notices the same one twice.
struct ShownFileT {
    // Goes up by one with each successful ShowFile; 0 means that none was shown yet.
    int m_iNumber = 0;
    std::string m_strAddress;
    std::string m_strType;
} g_shownFile;

AnswerT GetStatus(const RequestT&)
{
    using ABL::AppSystemInfoC;
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    // The name is given only while the database of the job is there; otherwise the page gets an
    // empty one.
    const bool hasJob = jobs->GetJobDatabase(AppSystemInfoC::JM_MeasJob) != nullptr;
    const nlohmann::json status = {
        {"job", hasJob ? jobs->GetJobName(AppSystemInfoC::JM_MeasJob).ToUtf8() : std::string()},
        {"instrument", ABL::SensorUseC::GetKind()},
        {"unit", GUI::UnitText(GUI::IC_Distance).ToUtf8()},
        {"file",
         {{"number", g_shownFile.m_iNumber}, {"address", g_shownFile.m_strAddress}, {"type", g_shownFile.m_strType}}}};
    return {200, Dump(status)};
}

AnswerT ListFiles(const RequestT&)
{
    nlohmann::json addresses = nlohmann::json::array();
    std::ranges::transform(FindUserFiles(), std::back_inserter(addresses), GetAddress);
    return {200, Dump(addresses)};
}

/// Lists within lists take the parser and everybody behind it deeper into the stack, until it ends.
bool IsTooDeep(std::string_view json)
{
    constexpr int deepest = 20;
    int depth = 0;
    bool isText = false;
    for (std::size_t i = 0; i < json.size(); ++i) {
        // Brackets within texts don't count. In a text a backslash skips the character after it,
        // so an escaped quote doesn't end the text. The 21st open bracket ends the search; whether
        // the JSON is valid is left to the parser.
        if (json[i] == '"') {
            isText = !isText;
        } else if (isText) {
            i += json[i] == '\\' ? 1 : 0;
        } else if (json[i] == '[' || json[i] == '{') {
            if (++depth > deepest) {
                return true;
            }
        } else if (json[i] == ']' || json[i] == '}') {
            --depth;
        }
    }
    return false;
}

AnswerT Dispatch(const RequestT& request)
{
    using AnswererT = AnswerT (*)(const RequestT&);
    // Keyed by the exact path. A new answer needs its method and function here; one that comes
    // later belongs in Answer instead.
    static const std::map<std::string, std::pair<const char*, AnswererT>> answerers = {
        {"/screen", {"GET", GetScreen}},
        {"/act", {"POST", Act}},
        {"/status", {"GET", GetStatus}},
        {"/files", {"GET", ListFiles}},
        {"/instruments", {"GET", GetInstruments}},
        {"/instruments/act", {"POST", ActOnInstruments}},
        {"/instruments/active", {"POST", ActivateInstrument}},
        {"/instruments/office", {"POST", StartOffice}},
        {"/instruments/controller", {"POST", SetController}},
        {"/instruments/restart", {"POST", RestartInstrument}},
        {"/instruments/line/send", {"POST", SendLine}},
        {"/instruments/line/acknowledge", {"POST", AcknowledgeLines}},
        {"/map", {"GET", GetMap}},
        {"/map/state", {"GET", GetMapState}},
        {"/picture", {"GET", GetPicture}}};

    // Files win over the table, but only for GET; other methods go on to the table.
    if (const auto file = FindUserFile(request.m_strPath); request.m_strMethod == "GET" && !file.empty()) {
        return {.m_file = file};
    }
    const auto found = answerers.find(request.m_strPath);
    if (found == answerers.end()) {
        return Refuse(404, "There is nothing at " + request.m_strPath + ".");
    }
    const auto& [method, answer] = found->second;
    if (request.m_strMethod != method) {
        return Refuse(405, std::string("This takes a ") + method + ".");
    }
    // Has to come before the answer, which is where the body gets parsed.
    if (IsTooDeep(request.m_strBody)) {
        return Refuse(409, "A list of calls was expected.");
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

}  // namespace

void Answer(const RequestT& request, const GiveAnswerT& give)
{
    // The page has this revision already, so the request is kept until the screen changes and then
    // goes through Answer again. Request and callback are copied, because they are needed after
    // this call has returned.
    if (request.m_strPath == "/screen" && request.m_parameter("wait") == "1" && IsScreenKnown(request)) {
        GUI::CallAfterChange([request, give] { Answer(request, give); });
        return;
    }
    if (request.m_strPath == "/instruments/time" && request.m_strMethod == "POST" && !IsTooDeep(request.m_strBody)) {
        LetTimePass(request, give);
        return;
    }
    // What was asked for goes on when the message is answered, and a script answers it with its next request.
    GUI::ScreenC& screen = *GUI::ScreenC::Instance();
    // Capturing give by reference works because the former handler is put back before this
    // returns. If a message opens, give is called here and once more when Dispatch is done.
    // Requests that come in meanwhile nest: each saves the handler it found and restores it.
    const auto before = screen.SetMessageOpened([&give] {
        const auto state = nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson(0, 0));
        give({200, Dump({{"message", state["message"]["text"]}})});
    });
    give(Dispatch(request));
    screen.SetMessageOpened(before);
}

bool ShowFile(const StringC& path)
{
    std::error_code failure;
    const auto file = std::filesystem::canonical(API::ToSystemPath(path), failure);
    // A path that doesn't exist or isn't a user file leaves the file shown before, and its number,
    // as they were.
    if (failure || !IsUserFile(file)) {
        return false;
    }
    g_shownFile = {g_shownFile.m_iNumber + 1, GetAddress(file), GetFileType(file)};
    return true;
}

}  // namespace VLR
