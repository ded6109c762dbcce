/*
 * Keeps a surveying job and the project of an office program in step by exchanging text lines over
 * a local socket. ConnectToServer sends a greeting, and the first OK makes TakeAnswer call
 * Register; after that OpenProject can bind a project to the connection. Received lines gather in
 * m_lines, from where Ask and WaitForEither take what they wait for, while HandleLine passes
 * notifications on to the handlers, which change the model and raise events. m_iUnanswered tells
 * how many answers are still due, and the connection number tells whether the project in the model
 * still belongs to the present connection.
 */
#include "QRT_DriverTas.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_SystemState.h"
#include "API_File.h"
#include "API_Log.h"
#include "GUI_BusyIndicator.h"
#include "GUI_Message.h"
#include "OS_Clock.h"
#include "OS_EventLoop.h"
#include "QRT_DbHelper.h"
#include "QRT_Model.h"
#include "QRT_Payload.h"
#include "QRT_ProjectFile.h"
#include "QRT_Texts.h"

#include <algorithm>
#include <array>

namespace QRT {
namespace {

constexpr const char* LOG = "QRT_Quarrant";
// HandleRenamed ignores a renaming if either name is longer than this.
constexpr int LONGEST_NAME = 19;
constexpr int PATIENCE = 1000;       ///< milliseconds, with a program that may be drawing
constexpr int LONG_PATIENCE = 5000;  ///< when it has to put a drawing away

/// What the office program says on its own; everything else answers a line of this program.
bool IsNotification(const std::string& line)
{
    // A name missing here would make its lines count as answers, and Ask would take one for the
    // reply to its question. The text before the first parenthesis is compared, or the whole line
    // if there is none: PROJECTCHANGED(OPENED) and a bare NOPROJECT are found, OK is not.
    constexpr std::array names{"CLIENTLINK",       "PROJECTCHANGED", "DOTNOTIFICATION", "DOTRENAMED",
                               "CADSHOW",          "CADSELECTION",   "DOTQUERY",        "PROGRAMNOTIFICATION",
                               "AXISNOTIFICATION", "NOPROJECT"};
    const std::string name = line.substr(0, line.find('('));
    return std::ranges::any_of(names, [&name](const char* known) { return name == known; });
}

}  // namespace

// While it lives, the waits of the driver ask it whether to go on. The notice is only prepared
// here and appears later, from IsGivenUp.
DriverTasC::PatienceC::PatienceC(DriverTasC& office) : m_office(office), m_uStart(OS::ClockC::Get().GetTickCount())
{
    m_notice.SetTitle(StringC(APP_ID, I_QRT_WAITING));
    m_office.m_pPatience = this;
}

DriverTasC::PatienceC::~PatienceC()
{
    // Sets null and not the object before, so only one may exist for a driver at a time.
    m_office.m_pPatience = nullptr;
}

// Called again and again as the condition of a running event loop, which is also what brings up
// the notice in time. Cancelling the notice and interrupting the system both end the wait.
bool DriverTasC::PatienceC::IsGivenUp()
{
    constexpr unsigned unnoticed = 500;  // milliseconds; a notice for less would only flicker
    if (!m_bShown && OS::ClockC::Get().GetTickCount() - m_uStart >= unnoticed) {
        m_bShown = true;
        m_notice.Show();
    }
    return m_notice.IsCancelled() || ABL_SystemState()->IsInterrupted();
}

DriverTasC::DriverTasC(QuarrantModelC& model)
    : DriverCommonC("Tas", "DriverQuarrTasC:ReciveMessage", std::make_unique<SocketClientC>()), m_model(model)
{
}

// Connection.

bool DriverTasC::ConnectToServer()
{
    constexpr int patience = 20;  // milliseconds: on one machine it stands at once or not at all
    if (!IsConnected()) {
        auto& socket = static_cast<SocketClientC&>(*m_pSocket);
        // The steps depend on each other and stop at the first failure. The socket is then closed,
        // so that the next call starts from the beginning.
        if (socket.PrepareSocket("127.0.0.1", GetPorts().m_iCommand, true) != CPI::RC_OK ||
            socket.Connect() != CPI::RC_OK || socket.WaitForConnection(patience) != CPI::RC_OK) {
            socket.Close();
            return false;
        }
        // Lines and open answers of the connection before would be mistaken for replies on this
        // one.
        m_lines.Clear();
        m_iUnanswered = 0;
        m_bRegistered = m_bProjectOpening = m_bProjectAway = false;
        // A new number unbinds whatever project the model holds, because HasProject compares the
        // two. It has to be opened again.
        ++m_uConnection;
    }
    // Repeated with each call until an OK has come, so a greeting that was lost does no lasting
    // harm.
    if (!m_bRegistered) {
        Send(L"Ping");
    }
    return IsConnected();
}

// Returns true once the OK to the greeting has led to Register, which happens while the lines are
// handled.
bool DriverTasC::WaitForGreeting(int milliseconds)
{
    const unsigned start = OS::ClockC::Get().GetTickCount();
    while (!m_bRegistered && IsConnected()) {
        // Counted from the start, so that a stream of other lines cannot stretch the wait.
        const int left = milliseconds - static_cast<int>(OS::ClockC::Get().GetTickCount() - start);
        if (left <= 0 || !WaitForLine(left)) {
            break;
        }
        HandleLines();
    }
    return m_bRegistered;
}

void DriverTasC::Pause(int milliseconds)
{
    const GUI::BusyIndicatorC busy;
    bool isOver = false;
    const int timer = OS::EventLoopC::Get().StartTimer(milliseconds, 0, [&isOver] { isOver = true; });
    OS::EventLoopC::Get().RunUntil([&] { return isOver || IsGivenUp(); });
    // Needed after an early end as well: the timer would otherwise write to isOver when this
    // function has already returned.
    OS::EventLoopC::Get().StopTimer(timer);
}

// Without a patience object there is no notice to cancel, so only the interruption of the system
// counts.
bool DriverTasC::IsGivenUp() const
{
    return m_pPatience != nullptr ? m_pPatience->IsGivenUp() : ABL_SystemState()->IsInterrupted();
}

void DriverTasC::TellConnection()
{
    // Stores the present state and compares the one before with it, so observers hear of a change
    // once and not with each call.
    if (std::exchange(m_bConnectionTold, IsConnected()) != IsConnected()) {
        m_connectionSubject.Post(0);
    }
}

void DriverTasC::Register()
{
    // Set before the lines go out, since these may be answered with OK too, and each OK would
    // otherwise register anew.
    m_bRegistered = true;
    for (const wchar_t* line :
         {L"TASProjektVerwaltung(YES)", L"ClientLink(yes,\"Solvane\",yes)", L"DeviceDriver(Polar,\"SOLVANE_OPT\")",
          L"DeviceDriver(GNSS,\"SOLVANE_GNSS\")", L"CADSERVER(DOT)"}) {
        Send(line);
    }
}

bool DriverTasC::Send(const StringC& line)
{
    // Only a line that was really sent has an answer due; TakeAnswer counts down again. The result
    // tells whether the connection stands, not whether this line went out.
    m_iUnanswered += SendMessage(line) ? 1 : 0;
    return IsConnected();
}

/// The screens go on, the user's input is refused.
bool DriverTasC::WaitForLine(int milliseconds)
{
    if (m_lines.IsEmpty()) {
        ReceiveMessage();
    }
    if (m_lines.IsEmpty() && IsConnected()) {
        const GUI::BusyIndicatorC busy;
        OS::EventLoopC& loop = OS::EventLoopC::Get();
        bool isOver = false;
        // The event loop may run code that calls Ask. With this flag it only sends and does not
        // take the line that is awaited here.
        m_bWaiting = true;
        const int timer = loop.StartTimer(milliseconds, 0, [&isOver] { isOver = true; });
        loop.Watch(m_pSocket->GetHandle(), [this] { ReceiveMessage(); });
        loop.RunUntil([&] { return isOver || !m_lines.IsEmpty() || !IsConnected() || IsGivenUp(); });
        // The callbacks refer to this call, so they are removed before it returns, whichever
        // condition ended the loop.
        loop.Unwatch(m_pSocket->GetHandle());
        loop.StopTimer(timer);
        m_bWaiting = false;
    }
    // Time over, connection lost and given up all look the same to the caller: no line.
    return !m_lines.IsEmpty();
}

/// Late answers to earlier lines come first. Not every office program answers every line: once it has said something
/// and falls silent, that was the answer. What it says on its own meanwhile is handled afterwards.
std::optional<std::string> DriverTasC::Ask(const StringC& question, int milliseconds)
{
    constexpr int silence = 200;  // milliseconds
    // Asked from within another wait: the question goes out but its answer is left to the outer
    // loop. Callers that compare the result with OK treat this as a refusal.
    if (m_bWaiting) {
        Send(question);
        return std::nullopt;
    }
    // Deals with what has already arrived, so that it is not taken for the answer to the new
    // question.
    ReceiveMessage();
    HandleLines();
    const unsigned start = OS::ClockC::Get().GetTickCount();
    if (!Send(question)) {
        return std::nullopt;
    }
    std::vector<std::string> notifications;
    std::optional<std::string> answer;
    // With two earlier lines unanswered the count is 3 after sending, so three answers are read
    // and the last one is returned.
    while (m_iUnanswered > 0) {
        const int left = milliseconds - static_cast<int>(OS::ClockC::Get().GetTickCount() - start);
        // The full time applies until the first answer; from then on 200 milliseconds without a
        // line are enough to end.
        if (left <= 0 || !WaitForLine(answer ? std::min(left, silence) : left)) {
            break;
        }
        const std::string line = *m_lines.Take();
        if (IsNotification(line)) {
            notifications.push_back(line);
        } else {
            TakeAnswer(line);
            answer = line;
        }
    }
    // Put back from the last to the first, so that the earliest is read first again.
    for (auto line = notifications.rbegin(); line != notifications.rend(); ++line) {
        m_lines.PutBack(*line);
    }
    // Answers that did not come are written off, or each later question would wait for them.
    // Without any answer the count stays, so that a late one is recognised next time.
    if (answer) {
        m_iUnanswered = 0;
    }
    return answer;
}

/// What else is said meanwhile belongs to a project that comes or goes.
bool DriverTasC::WaitForEither(const char* line, const char* other, int seconds)
{
    const unsigned start = OS::ClockC::Get().GetTickCount();
    for (;;) {
        // One limit for the whole wait, however many other lines come in between.
        const int left = seconds * 1000 - static_cast<int>(OS::ClockC::Get().GetTickCount() - start);
        if (left <= 0 || !WaitForLine(left)) {
            return false;
        }
        const std::string read = *m_lines.Take();
        if (read == line || read == other) {
            return true;
        }
        // Answers still have to be counted, even while a notification is awaited; other
        // notifications are dropped.
        if (!IsNotification(read)) {
            TakeAnswer(read);
        }
    }
}

// Requests.

bool DriverTasC::HasProject() const
{
    // Zero means that no project is bound. Before the first connection both numbers may be zero,
    // and without the second condition they would count as equal.
    return IsConnected() && m_uConnection != 0 && m_model.m_project.m_uConnection == m_uConnection;
}

bool DriverTasC::IsProjectOpen() const
{
    using ABL::AppSystemInfoC;
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    // The surveyor can change the job while the project stays bound, so the name and the device of
    // the present job are compared each time.
    return HasProject() && m_model.m_project.m_strJobName == jobs->GetJobName(AppSystemInfoC::JM_MeasJob) &&
           m_model.m_project.m_device == jobs->GetJobDevice(AppSystemInfoC::JM_MeasJob);
}

DriverTasC::OpenResultT DriverTasC::OpenProject(GUI::BusyIndicatorC* busy)
{
    constexpr int patience = 120;  // seconds
    if (busy != nullptr) {
        busy->Hide();
    }
    StringC file;
    const bool hasFile = GetJobProjectFile(file);
    if (hasFile) {
        DbHelperC(m_model).ReadJobUpdateTime();
        ImportProjectPoints(m_model, file);
    }
    if (busy != nullptr) {
        busy->Show();
    }
    if (!hasFile) {
        return OR_NoProjectFile;
    }
    MaximizeQuarrant();
    const StringC path(API::ToSystemPath(file).string());
    StringC request;
    request.Format(L"PROJECT(OPEN,%s)", path);
    // OK only says that the command was accepted; the notification says that the project is there.
    // If that comes early, Ask has put it back among the lines, and WaitForEither still finds it.
    if (Ask(request, LONG_PATIENCE) != "OK" || !WaitForEither("PROJECTCHANGED(OPENED)", "", patience)) {
        return OR_NotConfirmed;
    }
    // WaitForEither has taken the OPENED line itself, so HandleNotification never sees it and
    // cannot clear the flag.
    m_bProjectOpening = m_bProjectAway = false;
    m_model.m_project.m_strPath = path;
    SetAxis(m_model, {});  // that of the project before
    for (const wchar_t* line : {L"DOTNOTIFICATION(YES)", L"DotQuery(yes)", L"PROGRAMNOTIFICATION(YES)",
                                L"getinformation(projektattribute)", L"AxisNotification(yes)"}) {
        Send(line);
    }
    // Waits for the answers still due to the lines above as well, before the project is bound. A
    // reply with a path replaces the one set before.
    Ask(L"GetInformation(PROJEKT)");
    m_model.m_project.m_uConnection = m_uConnection;
    return OR_Opened;
}

bool DriverTasC::CloseProject()
{
    constexpr int patience = 60;  // seconds
    // Has to be read before the next line clears the number, as it decides at the end whether the
    // update time is stored.
    const bool hadProject = HasProject();
    // Cleared first, so that a CLOSED handled during the questions below is not taken for one at
    // the office program's own desk.
    m_model.m_project.m_uConnection = 0;
    Ask(L"DOTNOTIFICATION(NO)");
    Ask(L"PROGRAMNOTIFICATION(NO)");
    // NOPROJECT counts as well, for an office program that had none open.
    if (Ask(L"PROJECT(CLOSE)", LONG_PATIENCE) != "OK" ||
        !WaitForEither("PROJECTCHANGED(CLOSED)", "NOPROJECT", patience)) {
        return false;
    }
    m_bProjectOpening = false;
    if (hadProject) {
        DbHelperC(m_model).StoreJobUpdateTime();
    }
    return true;
}

bool DriverTasC::IsAnswering()
{
    // Any answer will do, whatever it says; only silence for a second, or a wait that is given up,
    // gives false.
    return Ask(L"DialogState", PATIENCE).has_value();
}

bool DriverTasC::IsQuarrBusy()
{
    // No answer counts as not busy.
    return IsConnected() && Ask(L"DialogState") == "BUSY";
}

void DriverTasC::MinimizeQuarrant()
{
    if (IsConnected()) {
        Send(L"Minimize");
    }
}

void DriverTasC::MaximizeQuarrant()
{
    Send(L"BringToTop");
}

bool DriverTasC::NotifyPointSelected(const StringC& pointId)
{
    StringC line;
    line.Format(L"CADSELECTIONANSWER(DOT,%s)", pointId);
    return Send(line);
}

void DriverTasC::QuitQuarrant()
{
    // One notice covers the closing and the quitting, and cancelling it cuts both short. Quitting
    // is asked for even if the closing was not confirmed.
    const PatienceC patience(*this);
    CloseProject();
    Ask(L"Quit");
}

// Lines.

void DriverTasC::TakeAnswer(const std::string& line)
{
    constexpr std::string_view project = "PROJEKT=";
    constexpr std::string_view attributes = "PROJEKTATTRIBUTE=";
    // Not below zero, as a line may come that nobody asked for. It is counted before Register,
    // which raises the number again with its own lines.
    m_iUnanswered = std::max(m_iUnanswered - 1, 0);
    // Only the first OK is the reply to the greeting; later ones just count as answers. An empty
    // path or attribute text leaves the model as it is.
    if (line == "OK" && !m_bRegistered) {
        Register();
    } else if (line.starts_with(project) && line.size() > project.size()) {
        m_model.m_project.m_strPath = StringC(line.substr(project.size()));
    } else if (line.starts_with(attributes) && line.size() > attributes.size()) {
        UpdateProjectInfo(m_model.m_project, StringC(line.substr(attributes.size())));
    }
}

void DriverTasC::HandleLine(const std::string& line)
{
    API::Log(LOG, 4, "DriverQuarrTasC::ProccessCommand: %s", line);
    if (!IsNotification(line)) {
        TakeAnswer(line);
        return;
    }
    const auto command = SplitCommand(line);
    if (!command) {
        API::Log(LOG, 4, "A line without its end: %s", line);
    } else if (command->m_parameters) {
        HandleNotification(command->m_strName, *command->m_parameters);
    } else if (command->m_strName == "CLIENTLINK") {
        Raise(TE_Linked);
    } else if (command->m_strName == "AXISNOTIFICATION") {
        // Without parameters there is no axis, so the empty text replaces the one before, as
        // OpenProject does.
        HandleAxis({});
    }
}

void DriverTasC::HandleNotification(const std::string& name, const std::string& parameters)
{
    if (name == "PROJECTCHANGED") {
        // OPEN sets the flag and OPENED clears it. Anything else, such as the CLOSED of the
        // project before, leaves it as it was.
        m_bProjectOpening = parameters == "OPEN" || (m_bProjectOpening && parameters != "OPENED");
        if (parameters == "CLOSED" && HasProject()) {  // at the office program's own desk
            m_bProjectAway = true;
            m_model.m_project.m_uConnection = 0;
            GUI::ShowInfoText(StringC(APP_ID, I_QRT_PROJECT_AWAY));
        }
    }
    // The order of the branches matters: lines during an opening are dropped before anything else,
    // then those for another job or project, and only what remains reaches the handlers.
    if (m_bProjectOpening) {
        API::Log(LOG, 4, "DriverQuarrTasC::IgnoringCommand: %s(%s)", name, parameters);
    } else if (IsForProject(name) && HasProject() && !IsProjectOpen()) {
        // The surveyor has chosen another job meanwhile. The project's own one gets this when it is opened anew.
        API::Log(LOG, 4, "Of another job: %s(%s)", name, parameters);
        // An empty name matches no named job, so IsProjectOpen stays false even if the surveyor
        // returns to the former job, until the project is opened again.
        m_model.m_project.m_strJobName = StringC();
    } else if (m_bProjectAway && IsForProject(name)) {
        API::Log(LOG, 4, "Of another project: %s(%s)", name, parameters);
        GUI::ShowInfoText(StringC(APP_ID, I_QRT_PROJECT_AWAY));
    } else if (name == "DOTNOTIFICATION") {
        HandlePoint(parameters);
    } else if (name == "DOTRENAMED") {
        HandleRenamed(parameters);
    } else if (name == "CADSHOW" && parameters.starts_with("DOT,")) {
        // Cuts off the four characters of "DOT,", so DOT,P7 leaves P7.
        m_model.m_strPointToShow = StringC(parameters.substr(4));
        Raise(TE_ShowPoint);
    } else if (name == "CADSELECTION" && parameters == "DOT") {
        m_model.m_bPointWanted = true;
        Raise(TE_ChoosePoint);
    } else if (name == "DOTQUERY" && !parameters.empty()) {
        HandleQuery(parameters);
    } else if (name == "PROGRAMNOTIFICATION") {
        HandleProgram(parameters);
    } else if (name == "AXISNOTIFICATION") {
        HandleAxis(parameters);
    }
}

/// What changes points of the job or stores new ones. A set-up on the begin panel opens the project first.
bool DriverTasC::IsForProject(const std::string& name) const
{
    return name == "DOTNOTIFICATION" || name == "DOTRENAMED" ||
           (name == "PROGRAMNOTIFICATION" && m_model.m_isSurveying());
}

void DriverTasC::HandlePoint(const std::string& parameters)
{
    // Text that is no point changes nothing. StorePoint works on the model, so the point is put
    // there first.
    if (const auto point = ReadPoint(StringC(parameters))) {
        m_model.m_point = *point;
        if (!DbHelperC(m_model).StorePoint(false)) {
            m_model.m_project.m_uConnection = 0;  // opened anew, the project gives it once more
        }
    }
}

void DriverTasC::HandleRenamed(const std::string& parameters)
{
    const StringC names(parameters);
    // For A1,B1 the comma is at 1. Without one it is -1, and at 0 the old name would be empty; the
    // test for more than 0 excludes both.
    const int comma = names.Find(L",");
    const StringC before = names.Left(comma);
    const StringC after = names.Mid(comma + 1);
    // With a comma in one of the names nobody knows where the other begins.
    if (comma > 0 && after.Find(L",") == -1 && before.GetLength() <= LONGEST_NAME &&
        after.GetLength() <= LONGEST_NAME) {
        DbHelperC(m_model).RenamePoint(before, after);
    }
}

void DriverTasC::HandleQuery(const std::string& pointId)
{
    StringC answer;
    answer.Format(L"DotQueryAnswer(%s)", BuildPointElement(m_model, StringC(pointId)));
    Send(answer);
}

void DriverTasC::HandleProgram(const std::string& parameters)
{
    using ABL::SystemStateC;
    const StringC xml(parameters);
    // Only the very beginning of the text is compared, so any other program is ignored without an
    // answer.
    const bool isStation = parameters.starts_with("<Programm Name=\"Polar\"");
    if (!isStation && !parameters.starts_with("<Programm Name=\"GNSS\"")) {
        return;
    }
    const int refused = isStation ? TE_StationRefused : TE_GnssRefused;
    // Looks for the other kind of sensor: a station request while GNSS is active, and the reverse.
    // The message is about the active kind, and the request itself is still dealt with below.
    if (ABL_SystemState()->IsSensorActive(isStation ? SystemStateC::SK_Gnss : SystemStateC::SK_Opt)) {
        m_sensorSubject.Post(isStation ? TE_GnssRefused : TE_StationRefused);
    }
    // A set-up is complete with this. Only if the text holds none is it read as a request to
    // measure.
    if (isStation && ProcessPolarSetup(m_model, xml)) {
        Raise(m_model.m_isSurveying() ? TE_SetupInSurvey : TE_SetupOutsideSurvey);
        return;
    }
    if (!isStation) {
        // Raised before the request is read, so it comes even if that is then refused.
        Raise(TE_GnssWanted);
    }
    if (const auto request = isStation ? ReadOptMeasRequest(m_model, xml) : ReadGnssMeasRequest(m_model, xml)) {
        m_model.m_requests.push_back(*request);
        // The event carries the index of the request, so it has to be in the list before.
        Raise(TE_StoreRequested, static_cast<int>(m_model.m_requests.size()) - 1);
    } else {
        Raise(refused);
    }
}

void DriverTasC::HandleAxis(const std::string& parameters)
{
    SetAxis(m_model, StringC(parameters));
    Raise(TE_AxisChanged);
}

}  // namespace QRT
