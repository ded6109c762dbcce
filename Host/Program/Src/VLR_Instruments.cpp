/*
 * Answers requests about the simulated instrument and the controller around it. Handlers that
 * expect a value parse the body as JSON without exceptions, check its type, and only then touch
 * the simulation, the system state or the serial line. They return 200 when the thing was done and
 * 409 with a reason through Refuse when it was not. GetInstruments reads the table SWITCHES and
 * SetController writes through it, so a new switch needs one more entry there. LetTimePass gets a
 * callback instead of returning, because its answer comes later.
 */
#include "VLR_Instruments.h"

#include "ABL_JobManagementController.h"
#include "ABL_QuickCodeHandler.h"
#include "ABL_SystemState.h"
#include "ABL_TilebayDlgHelper.h"
#include "ABL_UserSwitch.h"
#include "CPI_Sensor.h"
#include "OS_Clock.h"
#include "OS_EventLoop.h"
#include "OS_PassTime.h"
#include "OS_System.h"
#include "SIM_World.h"
#include "TPI_Sensor.h"
#include "VLR_Settings.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace VLR {
namespace {

using nlohmann::json;

AnswerT Refuse(const std::string& reason)
{
    // With "replace", a reason with bytes that aren't UTF-8 is still sent; the default handler
    // would throw here.
    return {409, json({{"error", reason}}).dump(-1, ' ', false, json::error_handler_t::replace)};
}

struct SwitchT {
    const char* m_szName;
    bool (*m_set)(bool on);
    bool (*m_isOn)();
};

// The device is a template parameter because only lambdas without captures convert to the plain
// function pointers of SwitchT.
template <unsigned DEVICE>
constexpr SwitchT MakeDeviceSwitch(const char* name)
{
    return {name,
            [](bool on) {
                const bool isDone = CPI::Sensor()->SetPresent(DEVICE, on);
                // Jobs come and go with their device. The notice is sent even when SetPresent
                // returned false.
                ABL::JobManagementControllerC::NotifyJobListChanged();
                return isDone;
            },
            [] { return (CPI::Sensor()->GetPresentDevices() & DEVICE) != 0; }};
}

const SwitchT SWITCHES[] = {
    MakeDeviceSwitch<CPI::SensorC::DE_SDCard>("sdCard"),
    MakeDeviceSwitch<CPI::SensorC::DE_Usb>("usbStick"),
    {"codePage",
     [](bool on) {
         ABL::TilebayDlgHelperC::SetOn(on);
         return true;
     },
     [] { return ABL::TilebayDlgHelperC::IsOn(); }},
    {"quickCodes",
     [](bool on) {
         ABL::QuickCodeHandlerC::SetOn(on);
         return true;
     },
     [] { return ABL::UserSwitchC::IsOn(ABL::UserSwitchC::US_QuickCodes); }},
};

}  // namespace

std::unique_ptr<LineC>& Line()
{
    // Made empty at the first call and handed out by reference, so that the line can be put in
    // from elsewhere; the handlers below check for null.
    static std::unique_ptr<LineC> line;
    return line;
}

AnswerT GetInstruments(const RequestT&)
{
    constexpr int microseconds = 1000;
    json instruments = json::parse(SIM::WorldC::Get().Describe());
    instruments["station"]["id"] = TPI::Sensor()->GetSetup().GetStationId().ToUtf8();  // whoever has set it up
    instruments["active"] = ABL_SystemState()->GetSensorKind();
    instruments["clock"] = OS::ClockC::Get().GetUtc() / microseconds;
    instruments["passing"] = OS::IsTimePassing();
    // Without a line the entry is there as null, not left out.
    instruments["line"] = Line() != nullptr ? json::parse(Line()->Describe()) : json();
    for (const SwitchT& one : SWITCHES) {
        instruments["controller"][one.m_szName] = one.m_isOn();
    }
    return {200, instruments.dump()};
}

AnswerT ActOnInstruments(const RequestT& request)
{
    std::string error;
    const bool isDone = SIM::WorldC::Get().Run(request.m_strBody, error);
    KeepSettings();  // the station may have been carried or set up
    return isDone ? AnswerT{200, "{}"} : Refuse(error);
}

/// What the controller's sensor key does: the instrument that applications measure with.
AnswerT ActivateInstrument(const RequestT& request)
{
    // A body that isn't JSON gives a discarded value, no exception. That is no integer either, so
    // text such as "abc" asks for kind 0.
    const json kind = json::parse(request.m_strBody, nullptr, false);
    return ABL_SystemState()->SetSensorKind(kind.is_number_integer() ? kind.get<int>() : 0)
               ? AnswerT{200, "{}"}
               : Refuse("It is not connected, or the application in front keeps the present one.");
}

AnswerT SetController(const RequestT& request)
{
    const json wanted = json::parse(request.m_strBody, nullptr, false);
    const auto isSwitch = [](const auto& entry) {
        return entry.value().is_boolean() &&
               std::ranges::find(SWITCHES, entry.key(), &SwitchT::m_szName) != std::end(SWITCHES);
    };
    const auto entries = wanted.items();
    // All entries are checked before the first is set: {"sdCard": true, "other": true} is refused
    // and changes nothing. The test for an object comes first, since the keys of an array would be
    // mere indexes.
    if (!wanted.is_object() || wanted.empty() || !std::all_of(entries.begin(), entries.end(), isSwitch)) {
        return Refuse(R"(Some of sdCard, usbStick, codePage and quickCodes were expected, as {"sdCard": true}.)");
    }
    for (const SwitchT& one : SWITCHES) {
        // contains has to come first, because operator[] on a constant object needs a key that
        // exists. Switches are set in the order of the table, not of the request, and those before
        // a failing one stay set.
        if (wanted.contains(one.m_szName) && !one.m_set(wanted[one.m_szName])) {
            return Refuse("The folder cannot be changed.");
        }
    }
    return {200, "{}"};
}

AnswerT RestartInstrument(const RequestT&)
{
    constexpr int afterAnswer = 200;  // milliseconds
    constexpr int controller = 1;
    // Run from the event loop 200 milliseconds later, so that the answer below can go out before
    // the controller resets.
    OS::EventLoopC::Get().StartTimer(afterAnswer, 0,
                                     [] { ABL::JobManagementControllerC::PrepareDeviceForReset(controller); });
    return {200, "{}"};
}

AnswerT StartOffice(const RequestT&)
{
    StringC path;
    // GetProgramPath fills the path that StartProgram needs. A failure of either one gives the
    // same refusal.
    return OS::GetProgramPath(OFFICE_PROGRAM, path) && OS::StartProgram(path, {})
               ? AnswerT{200, "{}"}
               : Refuse("The office program is not installed.");
}

AnswerT SendLine(const RequestT& request)
{
    const json text = json::parse(request.m_strBody, nullptr, false);
    if (Line() == nullptr || !text.is_string()) {
        return Refuse(Line() == nullptr ? "The program has no serial line." : "A text was expected.");
    }
    return Line()->Send(text) ? AnswerT{200, "{}"} : Refuse("No application has opened the line.");
}

AnswerT AcknowledgeLines(const RequestT& request)
{
    const json on = json::parse(request.m_strBody, nullptr, false);
    if (Line() == nullptr || !on.is_boolean()) {
        return Refuse(Line() == nullptr ? "The program has no serial line." : "true or false was expected.");
    }
    Line()->SetAcknowledging(on);
    return {200, "{}"};
}

void LetTimePass(const RequestT& request, const GiveAnswerT& give)
{
    // Ten years of 366 days, 316224000 seconds.
    constexpr long long longest = 10LL * 366 * 86400;
    const json seconds = json::parse(request.m_strBody, nullptr, false);
    // The comparisons count only once the value is known to be a number. Fractions pass and are
    // cut off below: 1.5 becomes 1.
    if (!seconds.is_number() || seconds < 0 || seconds > longest) {
        give(Refuse("A number of seconds was expected, ten years at most."));
        return;
    }
    // The callback is captured by value, since the reference may be gone by the time the seconds
    // are over.
    OS::PassTime(seconds.get<long long>(), [give] { give({200, "{}"}); });
}

}  // namespace VLR
