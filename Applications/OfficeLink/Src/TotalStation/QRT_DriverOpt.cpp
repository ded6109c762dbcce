/*
 * Serves the office program as a total station. HandleLine matches a request, first as a whole
 * line, then by its beginning; the handlers change the model or the instrument's configuration and
 * queue replies and events. The base class sends the replies and then posts the events to whoever
 * observes the subject. Results go back through the Send methods and Refuse, which write at once
 * to the connection; where an event number is passed, it decides the form of the message. The
 * model carries what a request leaves for later: target angles, picture folder and whether the
 * office program chose the reflector.
 */
#include "QRT_DriverOpt.h"

#include "ABL_SystemState.h"
#include "API_Log.h"
#include "GMAT_Angle.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "QRT_Model.h"
#include "TPI_MeasData.h"
#include "TPI_MeasError.h"
#include "TPI_ReflectorConfig.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace QRT {
namespace {

using TPI::ReflectorConfigC;

struct ReflectorNameT {
    int m_iType;
    const char* m_szName;
};

constexpr ReflectorNameT REFLECTORS[] = {
    {ReflectorConfigC::RT_360, "360"},          {ReflectorConfigC::RT_Foil, "FOLIE"},
    {ReflectorConfigC::RT_HDS, "HDS"},          {ReflectorConfigC::RT_Mini, "MINI"},
    {ReflectorConfigC::RT_MiniZero, "MINI0MM"}, {ReflectorConfigC::RT_Mini360, "MINI360"},
    {ReflectorConfigC::RT_None, "RL"},          {ReflectorConfigC::RT_Round, "RUND"},
};

int ReflectorCodeFromName(const std::string& name)
{
    const auto* found = std::ranges::find_if(REFLECTORS, [&](const auto& known) { return name == known.m_szName; });
    // A name that is not in the table, also one in lower case, counts as the round reflector.
    return found == std::end(REFLECTORS) ? int(ReflectorConfigC::RT_Round) : found->m_iType;
}

const char* ReflectorNameFromCode(int type)
{
    const auto* found = std::ranges::find(REFLECTORS, type, &ReflectorNameT::m_iType);
    return found == std::end(REFLECTORS) ? "" : found->m_szName;
}

StringC GetProperties()
{
    constexpr std::pair<int, const wchar_t*> features[] = {{1, L"POSITION;"},
                                                           {0, L"REFLECTORLESS;"},
                                                           {2, L"REFLECTORSEARCH;"},
                                                           {6, L"LASERPOINTER;"},
                                                           {3, L"GUIDELIGHT;"}};
    StringC text = L"PROPERTIES=TRACKING;REFLECTORCONTROL;";
    for (const auto& [feature, name] : features) {
        text += TPI::Sensor()->HasFeature(feature) ? name : L"";
    }
    return text;
}

/// The office program counts from the reflector that it chose, whose constant it doesn't know.
double GetSentDistance(const SDI::OPTMeasDataC& measurement, bool isOfficeReflector)
{
    constexpr double reflectorless = 0.0344;
    // With a constant of 0.0 a distance of 50.0000 goes out as 50.0344; with 0.0344 nothing is
    // added. Reflectorless measurements and those without a valid slope distance stay as they are.
    const bool isCorrected = isOfficeReflector && measurement.GetEDMKind() != SDI::OPTMeasDataC::EK_RL &&
                             (measurement.GetValidity() & SDI::OPTMeasDataC::VF_SlopeDistance) != 0;
    return measurement.GetSlopeDistance() +
           (isCorrected ? std::abs(measurement.GetReflectorConstant() - reflectorless) : 0.0);
}

}  // namespace

DriverOptC::DriverOptC(QuarrantModelC& model)
    : InstrumentDriverC("Opt", "DirverQuarrOpt::ReciveMessageOpt", GetPorts().m_iStation), m_model(model)
{
}

// Requests.

void DriverOptC::Accept(std::initializer_list<int> events)
{
    // Nothing goes out yet: HandleLines sends the queued OK before it posts the events, so the
    // office program has its answer before any observer hears of the request.
    Reply(L"OK");
    for (const int event : events) {
        Raise(event);
    }
}

void DriverOptC::HandleLine(const std::string& line)
{
    constexpr std::string_view picture = "PICTURE=";
    constexpr std::string_view position = "POSITION=";
    if (HandleExact(line)) {
        return;
    }
    // The value ends at the first blank, enough for "TRACKING=YES". Pictures and positions hold
    // blanks, as in "HZ 100Gon;", and so get the whole rest of the line instead.
    const std::string value = GetValue(line);
    if (line.starts_with("REFLECTORTYPE=")) {
        HandleReflectorType(value);
    } else if (line.starts_with("TRACKING=") && (value == "YES" || value == "NO")) {
        Accept({value == "YES" ? OE_TrackingOn : OE_TrackingOff});
    } else if (line.starts_with("CHANGEFACE=") && (value == "SWAP" || value == "I" || value == "II")) {
        Accept({value == "SWAP" ? OE_ChangeFace : value == "I" ? OE_Face1 : OE_Face2});
    } else if (line.starts_with("PICTURE=SOURCE")) {
        HandlePicture(line.substr(picture.size()));
    } else if (line.starts_with("ACTION=")) {
        HandleAction(value);
    } else if (line.starts_with(position)) {
        HandlePosition(line.substr(position.size()));
    } else {
        API::Log("QRT_Quarrant", 4, "No request of the total station: %s", line);
    }
}

bool DriverOptC::HandleExact(const std::string& line)
{
    static const std::map<std::string, std::vector<const wchar_t*>> answers{
        {"DRIVER", {L"DRIVER=SOLVANE_OPT", L"ACTIVE=YES"}},
        {"NAME", {L"NAME="}},
        {"REFLECTORTYPE", {L"REFLECTORTYPE="}},
        {"REFLECTORNAME", {L"REFLECTORNAME="}},
        {"ACTIVE", {L"ACTIVE=NO", L"ACTIVE=YES"}},
        {"MINIMIZE", {L"OK"}}};
    // The whole text has to match, semicolons and order included: "MEASURE=VZ;HZ;" is not found
    // and ends up in the log.
    static const std::map<std::string, int> requests{{"MEASURE=HZ;", OE_Hz},
                                                     {"MEASURE=VZ;", OE_V},
                                                     {"MEASURE=HZ;VZ;", OE_Angles},
                                                     {"MEASURE=VZ;SD;", OE_VAndDistance},
                                                     {"MEASURE=HZ;VZ;SD;", OE_Distance},
                                                     {"CLOSE", EVENT_BRING_TO_FRONT},
                                                     {"BRINGTOTOP", EVENT_BRING_TO_FRONT}};
    if (const auto found = answers.find(line); found != answers.end()) {
        std::ranges::for_each(found->second, [this](const wchar_t* answer) { Reply(answer); });
    } else if (const auto request = requests.find(line); request != requests.end()) {
        // CLOSE raises the same event, but only BRINGTOTOP also sets the sensor kind.
        if (line == "BRINGTOTOP") {
            ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt);
        }
        Accept({request->second});
    } else if (line == "PROPERTIES") {
        Reply(GetProperties());
    } else if (line == "STATE") {
        m_model.RefreshLaserPointerState(false);
        Reply(m_model.GetStateText());
    } else if (line == "REFLECTOR") {
        TPI::MeasDataC config;
        config.Get();
        Reply(config.GetEDMKind() == SDI::OPTMeasDataC::EK_RL ? L"REFLECTOR=NO" : L"REFLECTOR=YES");
    } else if (line == "REFLECTOR=YES" || line == "REFLECTOR=NO") {
        HandleReflector(line == "REFLECTOR=YES");
    } else {
        return false;
    }
    return true;
}

void DriverOptC::HandleReflector(bool isWanted)
{
    // From here on distances go out without the correction, until HandleReflectorType has
    // activated a reflector again.
    m_model.m_bOfficeReflector = false;
    TPI::MeasDataC config;
    if (config.Get() && config.SetEDMKind(isWanted ? SDI::OPTMeasDataC::EK_IR : SDI::OPTMeasDataC::EK_RL)) {
        config.Activate();
    }
    Accept({});
}

void DriverOptC::HandleReflectorType(const std::string& name)
{
    const int type = ReflectorCodeFromName(name);
    ReflectorConfigC reflectors;
    bool isThere = reflectors.Get() && reflectors.First();
    // Stops at the first reflector of the type, or with isThere false when Next finds no more.
    while (isThere && reflectors.GetType() != type) {
        isThere = reflectors.Next();
    }
    TPI::MeasDataC config;
    // Each step needs the one before. Only when the last has worked is the flag set and the OK
    // queued; otherwise the request stays without a reply and the flag keeps its value.
    if (isThere && config.Get() && config.SetReflector(reflectors.GetName().c_str()) && config.Activate()) {
        m_model.m_bOfficeReflector = true;
        Accept({});
    }
}

void DriverOptC::HandlePicture(const std::string& parameters)
{
    const auto pairs = SplitPairs(parameters);
    // Only the values count here: the first chooses the camera, the second is the folder. The
    // folder may hold blanks, as SplitPairs cuts at the first one, but no semicolon.
    const bool isOverview = !pairs.empty() && pairs[0].second == "OVERVIEW";
    if (pairs.size() < 2 || (!isOverview && pairs[0].second != "TELESCOPE")) {
        return;
    }
    if (!ABL_SystemState()->HasOption(isOverview ? CFA::CT_OVC : CFA::CT_OAC)) {
        Reply(L"CAMERAERROR=");
        return;
    }
    m_model.m_strPictureFolder = StringC(pairs[1].second);
    m_model.m_iPictureRequest = isOverview ? OE_OverviewPicture : OE_TelescopePicture;
    Accept({EVENT_BRING_TO_FRONT, m_model.m_iPictureRequest});
}

void DriverOptC::HandleAction(const std::string& action)
{
    struct ActionT {
        bool m_bToFront;
        int m_iEvent;
    };
    // Where the flag is true, the event for the front is queued before that of the action: LEVEL
    // gives EVENT_BRING_TO_FRONT, then OE_Level; TRACKLIGHT gives only OE_GuideLight.
    static const std::map<std::string, ActionT> actions{
        {"JOYSTICK", {true, OE_Joystick}},          {"LEVEL", {true, OE_Level}},
        {"LAYERPOINTER", {false, OE_LaserPointer}}, {"TRACKLIGHT", {false, OE_GuideLight}},
        {"SEARCH", {true, OE_SearchRight}},         {"SEARCHRIGHT", {true, OE_SearchRight}},
        {"SEARCHLEFT", {true, OE_SearchLeft}},      {"SEARCHPARAMETER", {true, OE_SearchParameters}},
        {"TARGETFOLLOW", {false, OE_TargetFollow}}, {"TARGETADJUST", {false, OE_TargetAdjust}}};
    if (const auto found = actions.find(action); found != actions.end()) {
        Accept({});
        if (found->second.m_bToFront) {
            Raise(EVENT_BRING_TO_FRONT);
        }
        Raise(found->second.m_iEvent);
    } else if (action == "VIDEO" && ABL_SystemState()->HasOption(CFA::CT_OVC)) {
        Accept({EVENT_BRING_TO_FRONT});
    }
}

void DriverOptC::HandlePosition(const std::string& parameters)
{
    const auto pairs = SplitPairs(parameters);
    if (pairs.empty()) {
        return;
    }
    // For "HZ 100Gon;VZ 98.5Gon;" the model gets about 1.5708 and 1.5472 radians. The direction is
    // looked for in the first pair, the vertical angle in the second. Both targets are
    // overwritten, so none survives from an earlier request.
    m_model.m_dTargetHz = pairs[0].first == "HZ" ? ParseAngle(pairs[0].second) : GMP::UNDEFINED;
    m_model.m_dTargetV = GMP::UNDEFINED;
    if (pairs.size() > 1 && pairs[1].first == "VZ") {
        m_model.m_dTargetV = ParseAngle(pairs[1].second);
        if (GMP::IsNAN(m_model.m_dTargetV)) {
            m_model.m_dTargetHz = GMP::UNDEFINED;  // half a turn would look like the whole one
        }
    }
    Accept({OE_Position});
}

void DriverOptC::SetTracking(bool on)
{
    // Takes the path of a request from the office program: HandleLine queues the OK and the event,
    // and HandleLines has to follow to send them. It also handles lines that were waiting.
    HandleLine(on ? "TRACKING=YES" : "TRACKING=NO");
    HandleLines();
}

// Answers of the instrument.

bool DriverOptC::SendMeasurementValues(const SDI::OPTMeasDataC& measurement, int event)
{
    const double hz = GMAT::FromRadians(m_model.KeepDirection(measurement.GetHz()), GMAT::AU_Gon);
    const double v = GMAT::FromRadians(measurement.GetV(), GMAT::AU_Gon);
    const double distance = GetSentDistance(measurement, m_model.m_bOfficeReflector);
    StringC line = event == OE_TrackingOn ? L"TRACKINGVALUES=" : L"MEASUREVALUES=";
    StringC part;
    // The event chooses the parts: OE_VAndDistance gives "MEASUREVALUES=VZ 98.50000Gon;SD
    // 12.3400;", OE_Angles has HZ and VZ, and tracking has all three under its own name.
    if (event != OE_V && event != OE_VAndDistance) {
        part.Format(L"HZ %.5fGon;", hz);
        line += part;
    }
    if (event != OE_Hz) {
        part.Format(L"VZ %.5fGon;", v);
        line += part;
    }
    if (event == OE_VAndDistance || event == OE_Distance || event == OE_TrackingOn) {
        part.Format(L"SD %.4f;", distance);
        line += part;
    }
    return SendMessage(line);
}

bool DriverOptC::SendMeasurementOptError(unsigned code)
{
    StringC line;
    line.Format(L"MEASURERROR=%s", code > TPI::ME_LockingIn ? "Unknown2" : TPI::GetMeasErrorName(code));
    return SendMessage(line);
}

void DriverOptC::Refuse(int event)
{
    // These ranges rest on the order of the event numbers: a new event put between OE_Hz and
    // OE_TrackingOn would be answered as a failed measurement. Events outside the three cases get
    // no message.
    if (event >= OE_Hz && event <= OE_TrackingOn) {
        SendMeasurementOptError(TPI::ME_AbortedOrOccupied);
    } else if (event >= OE_ChangeFace && event <= OE_Face2) {
        SendMessage("CHANGEFACEERROR");
    } else if (event == OE_Position) {
        SendMessage("POSITIONERROR");
    }
}

bool DriverOptC::SendPicture(const StringC& fileName, int event)
{
    const StringC source =
        IO::Path::Combine(IO::Path::Combine(IO::Utils::GetFolderPath(IO::F_MeasJob), L"Images"), fileName);
    const StringC target = IO::Path::Combine(m_model.m_strPictureFolder, fileName);
    const bool isCopied = IO::File::Copy(source, target, false);
    API::Log("QRT_Quarrant", 4, isCopied ? "Copy image done: %s" : "Copy image failed: %s", target);
    // A failed copy is no error when a file of that name is already in the folder; it is then
    // reported like a fresh one.
    if (!isCopied && !IO::File::Exists(target)) {
        return SendMessage(StringC(L"CAMERAERROR="));
    }
    StringC line;
    line.Format(L"PICTURE=SOURCE %s;NAME %s;", event == OE_OverviewPicture ? "OVERVIEW" : "TELESCOPE", fileName);
    return SendMessage(line);
}

bool DriverOptC::SendCurrentStatusOpt()
{
    // The same text as the reply to STATE, but without refreshing the laser pointer state first.
    return SendMessage(m_model.GetStateText());
}

bool DriverOptC::SendReflectorType(int type)
{
    StringC line;
    // A type that is not in the table leaves nothing behind the equals sign.
    line.Format(L"REFLECTORTYPE=%s", ReflectorNameFromCode(type));
    return SendMessage(line);
}

}  // namespace QRT
