/*
 * Supplies what tests of a whole station need: a service that answers in different moods, a way to
 * run one test as a process of its own, and the job, settings and key presses that get a station
 * going. Afterwards the evidence is read back from three sides: the job on the card, office.txt
 * with the messages to the office, and service.txt, into which ServiceC notes the uploads. All
 * these times become seconds since BEGIN, so that the lists can be compared. ServiceC must be
 * given the folder that ROOT_VARIABLE names, or GetSent finds nothing of what it noted.
 */
#include "FWT_StationProgram.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_RunApplication.h"
#include "CPI_Sensor.h"
#include "FWT_AppConfigModel.h"
#include "FWT_Application.h"
#include "FWT_Internet.h"
#include "FWT_Message.h"
#include "FWT_MonitoringModel.h"
#include "FWT_ResectionModel.h"
#include "FWT_Targets.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "GUI_Screen.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbOPTMeasurement.h"
#include "OS_EventLoop.h"
#include "OS_HttpClient.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <set>
#include <thread>

namespace {

constexpr auto CARD = ABL::AppSystemInfoC::eSDCard;
constexpr int PATIENCE = 1;  // seconds, of the station with the service that is silent

/// The folders of the tests: a station brings all that it measures to the disk at once, and a busy one takes its time.
[[maybe_unused]] const bool IS_IN_MEMORY =
    std::filesystem::is_directory("/dev/shm") && setenv("TMPDIR", "/dev/shm", 0) == 0;

// Handles the pending events after the keys, so that their effects are there when the next call
// looks.
void Act(const char* calls)
{
    std::string error;
    EXPECT_TRUE(GUI::ScreenC::Instance()->Act(calls, error)) << calls << error;
    OS::EventLoopC::Get().ProcessPending();
}

void AddPositions(FWT::PositionSet& set, const std::vector<PlacedT>& places)
{
    for (const PlacedT& place : places) {
        AddTarget(set, place.m_szName, {place.m_dNorthing, place.m_dEasting, place.m_dHeight});
    }
}

// Gives an empty list if the file does not exist. ROOT_VARIABLE must be set in the environment.
std::vector<std::string> ReadLines(const std::string& name)
{
    std::ifstream file(std::getenv(ROOT_VARIABLE) + ("/" + name));
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) {
        lines.push_back(line);
    }
    return lines;
}

double GetSecond(double dateTime)
{
    return (dateTime - GMAT::DateTimeFromTimeT(BEGIN)) * DAY;
}

/// Of "250615170640" or "20250615_170640".
double ReadTime(std::string text)
{
    std::erase(text, '_');
    // Keeps the last twelve digits, which drops the century: "20250615_170640" becomes
    // "250615170640" and gives 2025, 6, 15, 17, 6, 40. A text with fewer than twelve digits makes
    // substr throw.
    text = text.substr(text.size() - 12);
    const auto part = [&text](int at) { return std::stol(text.substr(static_cast<std::size_t>(at), 2)); };
    return GetSecond(GMAT::ComposeDateTime(2000 + part(0), part(2), part(4), part(6), part(8), part(10)));
}

}  // namespace

ServiceC::ServiceC(const std::string& folder)
    : m_witness(folder + "/service.txt"),
      m_server(folder, [this](const std::string& request, bool) { return Answer(request); })
{
    // A client that runs out of patience closes its connection; writing to it would otherwise end
    // the whole process with SIGPIPE.
    signal(SIGPIPE, SIG_IGN);
    SetMood(SM_Well);
}

/// Where the machine is busy, a service that means well takes its time.
void ServiceC::SetMood(int mood)
{
    constexpr int minute = 60;
    // With the silent service the client gives up after one second, which keeps the test short. In
    // the other moods a minute allows for a slow machine.
    const int patience = mood == SM_Silent ? PATIENCE : minute;
    m_iMood = mood;
    OS::HttpClientC::ConnectTo("127.0.0.1", m_server.GetPort(), m_server.GetCertificate(), patience);
    FWT::Internet::GetPatience() = std::chrono::seconds(minute);
}

std::string ServiceC::Answer(const std::string& request)
{
    // Read once, so that a change of mood during the wait below cannot mix two behaviours in one
    // answer.
    const int mood = m_iMood;
    if (mood == SM_Silent) {
        constexpr int longer = 100;
        // 1100 ms, just longer than the client waits, so the answer comes too late.
        std::this_thread::sleep_for(std::chrono::milliseconds(PATIENCE * 1000 + longer));
    }
    const bool isKnown = request.find("Authorization: ") != request.npos;
    // Skips the nine characters of "fileName=". The name ends at the first '&' of the whole
    // request, so fileName has to be the first parameter.
    const std::size_t name = request.find("fileName=") + 9;
    if (mood == SM_Well && isKnown && request.starts_with("POST ")) {
        m_witness.Note(request.substr(name, request.find('&') - name) + "\n");
    }
    if (mood == SM_AnswersHalf && isKnown) {
        // Promises 100 bytes, sends four and closes, so the client sees an answer that breaks off.
        return "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 100\r\n\r\nfile";
    }
    // A request without credentials gets 401 and the challenge to send them. It is not noted, so
    // an upload counts once, when it comes back with them.
    const char* const status = mood != SM_Well ? "500 Error" : isKnown ? "200 OK" : "401 Unauthorized";
    return std::string("HTTP/1.1 ") + status +
           "\r\nWWW-Authenticate: Basic realm=\"x\"\r\nConnection: close\r\nContent-Length: 0\r\n\r\n";
}

// Starts the same executable again, so the test begins with fresh singletons, and the variables
// change in the child alone. Disabled tests run too, which lets them be left out of an ordinary
// run. The result is the raw status of waitpid: 0 for success, 256 for exit code 1, the signal
// number if a signal ended it, and 32512 (127 * 256) if the start failed.
int RunTestProgram(const std::string& test, const std::vector<std::pair<std::string, std::string>>& variables)
{
    const std::string filter = "--gtest_filter=" + test;
    const pid_t child = fork();
    if (child == 0) {
        for (const auto& [name, value] : variables) {
            setenv(name.c_str(), value.c_str(), 1);
        }
        execl("/proc/self/exe", "FarwatchPartsTests", filter.c_str(), "--gtest_also_run_disabled_tests",
              static_cast<char*>(nullptr));
        _exit(127);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return status;
}

// A value that is not a number gives 0, not the fallback.
int GetVariable(const char* name, int otherwise)
{
    const char* const value = std::getenv(name);
    return value != nullptr ? std::atoi(value) : otherwise;
}

void UseRoot(const std::string& root)
{
    CPI::Sensor()->SetRoot(StringC(root));
}

void MakeJobWithSets(const std::vector<PlacedT>& wall, const std::vector<PlacedT>& ground)
{
    StringC jobs;
    // The card has to be in before its path is asked for and the job is created on it.
    InsertCard(true);
    CPI::Sensor()->GetPath(CARD, CPI::SensorC::ftAddJobs, jobs);
    const ODM::DbDatabaseInfoC info("Dam");
    ODM::DbDatabaseC::Create(jobs, info);
    ABL::AppSystemInfoC::Instance()->ActivateJob(&info, CARD, ABL::AppSystemInfoC::JM_MeasJob);
    const auto set = MakeMonitoringSet("Wall", INTERVAL);
    set->SetMeasErrorTimeout(5);
    AddPositions(*set, wall);
    FWT::MonitoringModel().SaveSet(set, FWT::DB_APPL_MONITORING_SET);
    const auto firm = FWT::ResectionSet::Create();
    firm->SetName("Ground");
    AddPositions(*firm, ground);
    FWT::ResectionModel().SaveSet(firm, FWT::DB_APPL_RESECTION_SET);
}

// The first opening signs in and starts the setup and the wall by key presses. Later ones press
// nothing, because a station has to go on by itself after a restart.
void OpenStation(bool isFirst)
{
    if (isFirst) {
        FWT::AppConfigModel config;
        config.Load();
        config.SetRemoteControl(true);
        config.Store();
    }
    ABL::RunApplication(new FWT::Application, nullptr, FWT::AT_AppId, 0, 0);
    OS::EventLoopC::Get().ProcessPending();
    if (isFirst) {
        Act(R"([["Escape"], ["Toggle", 5], ["Key", 0]])");
        Act(R"([["Enter", 1, "op7"], ["Enter", 2, "pass"], ["Toggle", 3], ["Key", 6], ["Enter", 4, "dam.example"]])");
        Act(R"([["Key", 0], ["Toggle", 2], ["Key", 0]])");
        Act(R"([["Key", 0]])");
        Act(R"([["Toggle", 1], ["Key", 0]])");
        Act(R"([["Key", 0]])");
        Act(R"([["Key", 0]])");
    }
}

void FillCard(bool full)
{
    // Without this, the first write beyond the limit would kill the process; now it fails with an
    // error, as on a full card.
    signal(SIGXFSZ, SIG_IGN);
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    constexpr rlim_t smallFiles = 4096;
    // Lowers the soft limit alone. The hard one stays, so the process can raise it again without
    // privileges. The limit holds for all files that this process writes, not just those on the
    // card.
    limit.rlim_cur = full ? smallFiles : limit.rlim_max;
    setrlimit(RLIMIT_FSIZE, &limit);
}

void InsertCard(bool in)
{
    CPI::Sensor()->SetPresent(CARD, in);
}

std::vector<MeasuredT> GetMeasured(const char* name)
{
    std::vector<MeasuredT> measured;
    for (auto point = ODM::DbAbstractPointC::Find(ABL::GetMeasurementJob(), name)->GetTechnicalPoints().Query();
         !point.IsAtEnd(); point.Next()) {
        const ODM::DbTechnicalPointRefC stored = point.Get();
        // Points without a measurement, such as the given places of the targets, are passed over.
        if (!stored->GetMeasurement().IsNull()) {
            EXPECT_FALSE(stored->GetApplication().IsNull()) << "the results would not find it";
            const SDI::CoordinatePointC place = stored->GetPosition().GetCoordinates();
            measured.push_back(
                {GetSecond(stored->GetTimeStamp()), place.GetEasting(), place.GetNorthing(), place.GetHeight()});
        }
    }
    return measured;
}

std::vector<double> GetTold(const std::string& name)
{
    constexpr std::size_t time = 8;
    std::vector<double> seconds;
    std::set<double> known;
    for (const std::string& line : ReadLines("office.txt")) {
        FWT::Message message;
        if (message.Read(line.substr(0, line.find('\r'))) && message.GetId() == FWT::Message::MSG_PositionMeasured &&
            message.GetParams()[0] == name && message.GetParams()[1] == "00") {
            const double second = ReadTime(message.GetParams()[time]);
            // A message may arrive more than once, so a time counts at its first arrival. Equal
            // texts give exactly equal numbers, which makes the set of doubles reliable here.
            if (known.insert(second).second) {
                seconds.push_back(second);
            }
        }
    }
    return seconds;
}

std::vector<double> GetSent()
{
    std::vector<double> seconds;
    for (const std::string& name : ReadLines("service.txt")) {
        // File names begin with the time, in the fifteen characters of the pattern.
        seconds.push_back(ReadTime(name.substr(0, std::string("20250615_170640").size())));
    }
    return seconds;
}

std::vector<double> GetSetups()
{
    std::vector<double> seconds;
    for (auto setup = ODM::DbOPTInstrumentSetupExtentC(ABL::GetMeasurementJob()).Query(); !setup.IsAtEnd();
         setup.Next()) {
        // Leaves out the station that the tests start from; what remains are the setups that the
        // station made itself.
        if (setup.Get()->GetStationPoint()->GetName() != "S1") {
            seconds.push_back(GetSecond(setup.Get()->GetTime()));
        }
    }
    return seconds;
}
