#include "ABL_AppSystemInfo.h"
#include "API_Log.h"
#include "CPI_Sensor.h"
#include "FWT_CloudLogin.h"
#include "FWT_CloudSettings.h"
#include "FWT_CycleUpload.h"
#include "FWT_Exporter.h"
#include "FWT_MonitoringModel.h"
#include "FWT_PropertyTreeIterator.h"
#include "FWT_UploadController.h"
#include "FWT_VigiluxCloud.h"
#include "GMAT_DateTime.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "TST_FullCard.h"
#include "TST_Screen.h"
#include "TST_WebServer.h"

#include <atomic>
#include <chrono>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

namespace {

namespace fs = std::filesystem;
using FWT::Internet;

std::string ReadWhole(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// Takes files, or refuses them with this error.
class ServiceC : public FWT::CloudService {
public:
    const char* GetId() const override { return "Vigilux"; }
    bool SendFile(const StringC& path, const JobT& job) override
    {
        m_strJobs += job.empty() ? "- " : job.front().second.ToUtf8() + " ";
        return SendText(IO::Path::GetFileName(path), {}, job);
    }
    bool SendText(const StringC& file, const std::string&, const JobT&) override
    {
        const std::string name = file.ToUtf8();
        const bool isTaken = m_refusal == Internet::E_NoError && name != m_strRefused;
        SetError(isTaken ? Internet::E_NoError : m_refusal == Internet::E_NoError ? m_refusalOfOne : m_refusal);
        m_strTaken += isTaken ? name + " " : "";
        return isTaken;
    }

    Internet::Errors m_refusal = Internet::E_NoError;
    std::string m_strRefused;
    Internet::Errors m_refusalOfOne = Internet::E_Unknown;
    std::string m_strTaken;
    std::string m_strJobs;  ///< that went along with files, sent or not
};

class FarwatchUploader : public testing::Test {
protected:
    FarwatchUploader() { Start(); }
    /// As after a restart.
    void Start()
    {
        m_pUploader = std::make_unique<FWT::CloudUploader>();
        EXPECT_TRUE(m_pUploader->SetCacheFolder(StringC((m_folder.GetPath() / "cache").string())));
        EXPECT_TRUE(m_pUploader->ReadIndexFile());
        m_pUploader->AddService(m_spService, true);
    }
    bool Send(const std::string& name, const std::string& text = "measured", const std::string& job = "Dam")
    {
        const fs::path path = m_folder.GetPath() / name;
        std::ofstream(path) << text;
        return m_pUploader->SendFileToActiveServices(StringC(path.string()), {{"jobName", StringC(job)}});
    }
    std::string GetWaiting() const
    {
        std::set<std::string> names;
        for (const auto& entry : fs::directory_iterator(m_folder.GetPath() / "cache")) {
            names.insert(entry.path().filename().string());
        }
        names.erase("index.info");
        std::string text;
        for (const std::string& name : names) {
            text += name + " ";
        }
        return text;
    }

    TST::TempFolderC m_folder;
    std::shared_ptr<ServiceC> m_spService = std::make_shared<ServiceC>();
    std::unique_ptr<FWT::CloudUploader> m_pUploader;
};

TEST_F(FarwatchUploader, WhatWaitsGoesFirstAndInOrder)
{
    EXPECT_TRUE(Send("1 a.txt"));
    m_spService->m_refusal = Internet::E_IncorrectUserOrPassword;
    EXPECT_FALSE(Send("2 \"b\" {.txt"));
    EXPECT_EQ(m_pUploader->GetError(), Internet::E_IncorrectUserOrPassword);
    m_spService->m_refusal = Internet::E_NoError;
    EXPECT_FALSE(Send("3 ü.txt")) << "it would overtake the second";
    EXPECT_FALSE(Send("4 empty.txt", ""));
    EXPECT_FALSE(Send("5.txt"));
    EXPECT_FALSE(Send("6.txt"));
    EXPECT_EQ(m_spService->m_strTaken, "1 a.txt ");

    Start();
    fs::remove(m_folder.GetPath() / "cache/3 ü.txt");
    m_spService->m_strRefused = "5.txt";
    EXPECT_TRUE(m_pUploader->HasPendingFiles());
    EXPECT_FALSE(m_pUploader->ProcessCacheFolder());
    EXPECT_EQ(m_pUploader->GetError(), Internet::E_Unknown);
    EXPECT_EQ(m_spService->m_strTaken, "1 a.txt 2 \"b\" {.txt ");
    EXPECT_EQ(GetWaiting(), "5.txt 6.txt ");

    m_spService->m_strRefused.clear();
    EXPECT_TRUE(m_pUploader->ProcessCacheFolder());
    EXPECT_EQ(m_spService->m_strTaken, "1 a.txt 2 \"b\" {.txt 5.txt 6.txt ");
    EXPECT_EQ(GetWaiting(), "");
    EXPECT_FALSE(m_pUploader->HasPendingFiles());
    EXPECT_TRUE(Send("7.txt"));
}

TEST_F(FarwatchUploader, AFileThatTheServiceRefusesHoldsUpNoOther)
{
    m_spService->m_strRefused = "2.txt";
    m_spService->m_refusalOfOne = Internet::E_FileRefused;
    m_spService->m_refusal = Internet::E_CanNotOpenSendRequest;
    for (const char* name : {"1.txt", "2.txt", "3.txt"}) {
        EXPECT_FALSE(Send(name));
    }
    m_spService->m_refusal = Internet::E_NoError;
    EXPECT_FALSE(m_pUploader->ProcessCacheFolder());
    EXPECT_EQ(m_pUploader->GetError(), Internet::E_FileRefused);
    EXPECT_TRUE(Send("4.txt")) << "at once";
    EXPECT_EQ(m_spService->m_strTaken, "1.txt 3.txt 4.txt ");
    EXPECT_EQ(GetWaiting(), "2.txt ");

    Start();
    m_spService->m_strRefused.clear();
    EXPECT_TRUE(m_pUploader->ProcessCacheFolder({}, false));
    EXPECT_EQ(GetWaiting(), "2.txt ") << "not with each round";
    EXPECT_TRUE(m_pUploader->ProcessCacheFolder());
    EXPECT_EQ(GetWaiting(), "");
}

TEST_F(FarwatchUploader, WhatWasRefusedFollowsTheFirstThatIsTaken)
{
    m_spService->m_refusal = Internet::E_FileRefused;
    for (const char* name : {"1.txt", "2.txt", "3.txt", "4.txt"}) {
        EXPECT_FALSE(Send(name));
    }
    const auto processOne = [this] {
        int asked = 0;
        m_pUploader->ProcessCacheFolder([&asked] { return ++asked > 1; });
    };
    fs::remove(m_folder.GetPath() / "cache/1.txt");
    processOne();
    EXPECT_FALSE(m_pUploader->HasFilesToSend(false)) << "the service never took the one that is gone";

    m_spService->m_refusal = Internet::E_NoError;
    processOne();
    EXPECT_EQ(m_spService->m_strTaken, "2.txt ");
    EXPECT_TRUE(m_pUploader->ProcessCacheFolder({}, false));
    EXPECT_EQ(m_spService->m_strTaken, "2.txt 3.txt 4.txt ");
}

TEST_F(FarwatchUploader, AFileGoesWithTheJobThatWasMeasured)
{
    m_spService->m_refusal = Internet::E_CanNotOpenSendRequest;
    Send("1.txt", "measured", "Dam \"2\"");
    Send("2.txt", "measured", "Wall");
    std::ofstream(m_folder.GetPath() / "cache/3.txt") << "measured";
    m_spService->m_refusal = Internet::E_NoError;
    m_spService->m_strJobs.clear();
    Start();
    m_pUploader->ListForgottenFiles();
    EXPECT_TRUE(m_pUploader->ProcessCacheFolder());
    EXPECT_EQ(m_spService->m_strJobs, "Dam \"2\" Wall - ");
}

TEST_F(FarwatchUploader, WhatWasBeingSentWhenThePowerWentGoesLater)
{
    m_spService->m_refusal = Internet::E_CanNotOpenSendRequest;
    Send("1.txt");
    for (const char* name : {"3.txt", "2.txt", ".new-17-1"}) {
        std::ofstream(m_folder.GetPath() / "cache" / name) << "measured";
    }
    m_spService->m_refusal = Internet::E_NoError;
    Start();
    m_pUploader->ListForgottenFiles();
    m_pUploader->ListForgottenFiles();
    Start();
    EXPECT_TRUE(m_pUploader->ProcessCacheFolder());
    EXPECT_EQ(m_spService->m_strTaken, "1.txt 2.txt 3.txt ");
}

TEST_F(FarwatchUploader, StopsWhenItIsEnoughAndGoesOnLater)
{
    m_spService->m_refusal = Internet::E_CanNotOpenSendRequest;
    for (const char* name : {"1", "2", "3"}) {
        Send(name);
    }
    m_spService->m_refusal = Internet::E_NoError;
    int asked = 0;
    EXPECT_TRUE(m_pUploader->ProcessCacheFolder([&asked] { return ++asked > 2; }));
    EXPECT_EQ(m_spService->m_strTaken, "1 2 ");
    EXPECT_TRUE(m_pUploader->HasPendingFiles());
}

TEST_F(FarwatchUploader, ADamagedListIsNoEnd)
{
    std::ofstream(m_folder.GetPath() / "cache/index.info") << "Services { \"";
    FWT::CloudUploader uploader;
    uploader.SetCacheFolder(StringC((m_folder.GetPath() / "cache").string()));
    EXPECT_FALSE(uploader.ReadIndexFile());
    EXPECT_FALSE(uploader.HasPendingFiles());
    EXPECT_FALSE(uploader.ProcessCacheFolder());
}

constexpr const char* PASSWORD = "s3cret&Pass";
constexpr const char* LOGIN = "Authorization: Basic b3A3OnMzY3JldCZQYXNz\r\n";  // base64 of op7:s3cret&Pass

/// A service behind a real connection, and a job with a name that needs care.
class FarwatchCloud : public TST::ScreenTestC {
protected:
    static constexpr int minute = 60;

    FarwatchCloud()
    {
        std::signal(SIGPIPE, SIG_IGN);
        MakeJob("Dam & hall #1");
        Activate("Dam & hall #1", ABL::AppSystemInfoC::JM_MeasJob);
        GetJob()->GetJob()->SetCreator("op7");
        OS::HttpClientC::ConnectTo("127.0.0.1", m_server.GetPort(), m_server.GetCertificate());
        Internet::GetPatience() = std::chrono::seconds(minute);
        m_logSink = API::SetLogSink([this](const char*, int, const std::string& line) { m_strLog += line + "\n"; });
    }
    ~FarwatchCloud() override
    {
        End();
        API::SetLogSink(m_logSink);
        OS::HttpClientC::ConnectTo("", 0, "");
    }
    std::string Answer(const std::string& request)
    {
        while (m_bSilent) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        if (m_bSlow) {
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        if (m_bTakesNothing && request.starts_with("POST")) {
            ++m_iUnanswered;
            return "";
        }
        const bool isKnown = request.find(LOGIN) != request.npos;
        if (isKnown) {
            m_requests.push_back(request);
        }
        const bool isForPeople = request.starts_with("GET /sorry") || request.starts_with("POST /sorry");
        const bool isRefused = !m_strRefused.empty() && request.find(m_strRefused) != request.npos;
        const std::string status = isForPeople ? "200 OK"
                                   : !isKnown  ? "401 Unauthorized"
                                   : isRefused ? "403 Forbidden"
                                               : m_strStatus;
        return "HTTP/1.1 " + status +
               "\r\nWWW-Authenticate: Basic realm=\"x\"\r\nConnection: close\r\nContent-Length: " +
               std::to_string(m_strBody.size()) + "\r\n\r\n" + m_strBody;
    }
    StringC MakeFile()
    {
        const fs::path path = m_folder.GetPath() / "r&1.txt";
        std::ofstream(path) << "measured";
        return StringC(path.string());
    }

    static void LogIn(FWT::CycleUpload& upload, const char* user)
    {
        FWT::CloudSettings settings = FWT::CloudSettings::Read();
        settings.Server = "dam.example";
        settings.Login = {user, PASSWORD, true};
        settings.Write();
        upload.InitCloudUploader();
    }
    static void Measure(FWT::CycleUpload& upload)
    {
        FWT::MonitoringModel sets;
        sets.NewSet();
        upload.SendCycle(sets.GetSet());
    }
    /// Taken or not.
    std::ptrdiff_t CountSent() const
    {
        return std::ranges::count_if(m_requests, [](const std::string& one) { return one.starts_with("POST"); });
    }

    std::string m_strStatus = "200 OK";
    std::string m_strRefused;  ///< a part of the requests that are; empty: none
    std::atomic<bool> m_bSilent = false;
    bool m_bSlow = false;
    bool m_bTakesNothing = false;
    int m_iUnanswered = 0;
    std::string m_strBody;
    std::vector<std::string> m_requests;  ///< with the login
    std::string m_strLog;
    API::LogSinkT m_logSink;
    TST::WebServerC m_server{m_folder.GetPath(), [this](const std::string& request, bool) { return Answer(request); }};
};

TEST_F(FarwatchCloud, SendsAFileWithItsJob)
{
    FWT::VigiluxCloud cloud;
    cloud.SetApiRest(" dam.example ", "api");  // as people type it
    cloud.SetLogin("op7", PASSWORD);
    EXPECT_TRUE(cloud.SendFile(MakeFile()));
    ASSERT_EQ(m_requests.size(), 2U);
    EXPECT_TRUE(m_requests[0].starts_with("GET /api/help HTTP"));
    EXPECT_TRUE(m_requests[1].starts_with(
        "POST "
        "/api/Upload/?fileName=r%261.txt&jobName=Dam%20%26%20hall%20%231&jobCreator=op7&fileCreationTime=2025-06-"))
        << m_requests[1];
    EXPECT_TRUE(m_requests[1].ends_with("\r\n\r\nmeasured"));
}

TEST_F(FarwatchCloud, TellsWhyNothingWasSent)
{
    struct CaseT {
        const char *m_szServer, *m_szPassword, *m_szStatus;
        Internet::Errors m_error;
    };
    const CaseT cases[] = {
        {"dam.example", PASSWORD, "500 Error", Internet::E_Unknown},
        {"dam.example", "guess", "200 OK", Internet::E_IncorrectUserOrPassword},
        {"other.example", PASSWORD, "200 OK", Internet::E_CertificateRefused},  // the certificate is for another one
        {"dam.example/x", PASSWORD, "200 OK", Internet::E_CanNotConnectToServer},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(std::string(c.m_szServer) + c.m_szPassword + c.m_szStatus);
        m_requests.clear();
        m_strStatus = c.m_szStatus;
        FWT::VigiluxCloud cloud;
        cloud.SetApiRest(c.m_szServer, "/api/");
        cloud.SetLogin("op7", c.m_szPassword);
        EXPECT_FALSE(cloud.SendFile(MakeFile()));
        EXPECT_EQ(cloud.GetError(), c.m_error);
        EXPECT_EQ(m_requests.size(), c.m_error == Internet::E_Unknown ? 1U : 0U);
    }
}

TEST_F(FarwatchCloud, APageForPeopleHasNotTakenTheFile)
{
    FWT::VigiluxCloud cloud;
    cloud.SetApiRest("dam.example", "/api/");
    cloud.SetLogin("op7", PASSWORD);
    m_strStatus = "302 Found\r\nLocation: /sorry";  // which answers "200 OK"
    EXPECT_FALSE(cloud.SendFile(MakeFile()));
    EXPECT_EQ(cloud.GetError(), Internet::E_Unknown);
    EXPECT_FALSE(cloud.ValidateLogin("op7", PASSWORD));
}

TEST_F(FarwatchCloud, BringsBackFilesAndNoErrorPages)
{
    Internet internet;
    internet.SetServer("dam.example");
    internet.SetApiRest("/api/");
    EXPECT_FALSE(internet.GetDashboard()) << "not connected";
    ASSERT_TRUE(internet.Connect("op7", PASSWORD, true));
    constexpr unsigned card = CPI::SensorC::DE_SDCard;
    ASSERT_TRUE(CPI::Sensor()->SetPresent(card, true));
    const fs::path report = m_folder.GetPath() / "r&1.txt_dw";
    const fs::path dashboard =
        IO::Path::ToFilesystemPath(IO::Utils::ComposePath(card, IO::F_Data)) / "FW_Dashboard.xml";

    m_strBody = "<not found>";
    m_strStatus = "404 Not Found";
    EXPECT_FALSE(internet.DownloadFile(MakeFile()) || internet.GetDashboard());
    EXPECT_FALSE(fs::exists(report) || fs::exists(dashboard));

    m_strBody = "<measured>";
    m_strStatus = "200 OK";
    EXPECT_TRUE(internet.DownloadFile(MakeFile()));
    EXPECT_TRUE(internet.GetDashboard());
    EXPECT_EQ(ReadWhole(report) + ReadWhole(dashboard), "<measured><measured>");
    EXPECT_TRUE(m_requests.front().starts_with("GET /api/Download/?fileName=r%261.txt HTTP"));
    EXPECT_TRUE(m_requests.back().starts_with("GET /api/115/Dashboard HTTP"));
    CPI::Sensor()->SetPresent(card, false);
}

TEST_F(FarwatchCloud, APasswordIsNowhereInTheClear)
{
    FWT::CycleUpload upload;
    upload.InitCloudUploader();
    Run(new FWT::UploadController(upload.GetUploader()));
    Act(R"([["Enter", 1, "op7"], ["Enter", 2, "s3cret&Pass"], ["Toggle", 3], ["Key", 6], ["Enter", 4, "dam.example"]])");
    EXPECT_EQ(GetScreen().dump().find("s3cret"), std::string::npos);
    Act(R"([["Key", 0]])");
    upload.InitCloudUploader();
    ASSERT_EQ(upload.GetUploader().ActiveServicesCount(), 1);
    FWT::MonitoringModel sets;
    sets.NewSet("Wall");
    upload.SendCycle(sets.GetSet());
    ASSERT_EQ(m_requests.size(), 2U);

    Run(new FWT::UploadController(upload.GetUploader()));
    EXPECT_EQ(GetScreen().dump().find("s3cret"), std::string::npos);
    EXPECT_EQ(m_strLog.find("s3cret"), std::string::npos);
    EXPECT_NE(m_strLog.find("/Upload/"), std::string::npos);
    int files = 0;
    for (const auto& entry : fs::recursive_directory_iterator(m_folder.GetPath())) {
        if (entry.is_regular_file()) {
            std::string bytes = ReadWhole(entry.path());
            std::erase(bytes, '\0');  // wide characters
            EXPECT_EQ(bytes.find("s3cret"), std::string::npos) << entry.path();
            ++files;
        }
    }
    EXPECT_GT(files, 2);
    FWT::UploadSettings stored;
    EXPECT_TRUE(FWT::CloudLogin().ReadUploadSettings(stored));
    EXPECT_EQ(stored.Pass, PASSWORD);
}

TEST_F(FarwatchCloud, AFullMemoryKeepsNoCycleFromTheService)
{
    FWT::CycleUpload upload;
    Run(new FWT::UploadController(upload.GetUploader()));
    Act(R"([["Enter", 1, "op7"], ["Enter", 2, "s3cret&Pass"], ["Toggle", 3], ["Key", 6], ["Enter", 4, "dam.example"]])");
    Act(R"([["Key", 0]])");
    upload.InitCloudUploader();
    FWT::MonitoringModel sets;
    sets.NewSet("Wall");
    const auto send = [&](const char* status) {
        m_strStatus = status;
        m_clock.Pass(600'000);
        upload.SendCycle(sets.GetSet());
        upload.RunUploadSilent();
        return CountSent();
    };
    {
        const TST::FullCardC card(0);
        EXPECT_EQ(send("200 OK"), 1) << "the line is free";
        send("500 Error");
        EXPECT_TRUE(upload.HasUnwrittenCycles());
        m_requests.clear();
        EXPECT_EQ(send("200 OK"), 2);
        EXPECT_FALSE(upload.HasUnwrittenCycles());
        send("500 Error");
    }
    m_requests.clear();
    EXPECT_EQ(send("200 OK"), 2);
    EXPECT_FALSE(upload.HasUnwrittenCycles() || upload.GetUploader().HasPendingFiles());
}

TEST_F(FarwatchCloud, RoundsGoWithTheLoginOfTheirJob)
{
    FWT::CycleUpload upload([] { return true; });
    LogIn(upload, "po7");  // mistyped
    Measure(upload);
    MakeJob("Of another customer");
    Activate("Of another customer", ABL::AppSystemInfoC::JM_MeasJob);
    LogIn(upload, "op7");
    Measure(upload);
    EXPECT_EQ(CountSent(), 1);
    m_clock.Pass(3600'000);
    EXPECT_EQ(CountSent(), 1) << "the first one is none of his business";
    EXPECT_TRUE(upload.GetUploader().HasPendingFiles());
    Run(new FWT::UploadController(upload.GetUploader()));
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 4], ["Key", 2]])");
    EXPECT_NE(GUI::ScreenC::Instance()->TakeMessages().back().m_strText.Find("another job"), -1);
    End();

    Activate("Dam & hall #1", ABL::AppSystemInfoC::JM_MeasJob);
    LogIn(upload, "op7");
    m_clock.Pass(3600'000);
    EXPECT_EQ(CountSent(), 2) << "by itself, with the user that was set right";
    EXPECT_FALSE(upload.GetUploader().HasPendingFiles());
    EXPECT_EQ(m_requests.back().find("po7"), std::string::npos);
}

TEST_F(FarwatchCloud, RoundsThatWereRefusedFollowTheFirstThatIsTaken)
{
    FWT::CycleUpload upload;
    LogIn(upload, "op7");
    const auto passRounds = [&](int count) {
        for (int i = 0; i < count; ++i) {
            m_clock.Pass(600'000);
            Measure(upload);
            upload.RunUploadSilent();
        }
    };
    m_strRefused = "POST ";
    passRounds(4);
    const std::string first = m_requests[1].substr(0, m_requests[1].find('&'));
    ASSERT_TRUE(first.starts_with("POST ")) << first;
    m_strRefused = first;  // for ever
    passRounds(1);
    EXPECT_FALSE(upload.GetUploader().HasFilesToSend(false));
    m_requests.clear();
    passRounds(3);
    EXPECT_EQ(CountSent(), 3) << "the one that is left doesn't go again with each round";
    m_strRefused.clear();
    m_clock.Pass(86'400'000);
    passRounds(1);
    EXPECT_FALSE(upload.GetUploader().HasPendingFiles());
}

TEST_F(FarwatchCloud, NoRoundWaitsForAServiceThatIsSilent)
{
    OS::HttpClientC::ConnectTo("127.0.0.1", m_server.GetPort(), m_server.GetCertificate(), minute);
    FWT::CycleUpload upload;
    LogIn(upload, "op7");
    m_bSilent = true;
    Internet::GetPatience() = std::chrono::seconds(2);
    const auto begin = std::chrono::steady_clock::now();
    Measure(upload);
    EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(minute / 2));
    m_bSilent = false;
    Internet::GetPatience() = std::chrono::seconds(minute);
    m_clock.Pass(600'000);
    Measure(upload);
    upload.RunUploadSilent();
    EXPECT_EQ(CountSent(), 2);
    EXPECT_FALSE(upload.GetUploader().HasPendingFiles());
}

TEST_F(FarwatchCloud, WhatWaitedHoldsUpNoRound)
{
    constexpr double twoSeconds = 2.0 / 86400.0;
    FWT::CycleUpload upload;
    LogIn(upload, "op7");
    m_strStatus = "500 Error";
    for (int i = 0; i < 20; ++i) {
        m_clock.Pass(60'000);
        Measure(upload);
    }
    m_strStatus = "200 OK";
    m_bSlow = true;
    m_clock.Pass(600'000);
    upload.RunUploadSilent(GMAT::Now() + twoSeconds);
    EXPECT_GT(CountSent(), 0);
    EXPECT_TRUE(upload.GetUploader().HasPendingFiles()) << "the next round is due";
    m_bSlow = false;
    upload.RunUploadSilent();
    EXPECT_EQ(CountSent(), 20);
}

TEST_F(FarwatchCloud, AServiceThatTakesNothingSeldomHoldsUpTheScreen)
{
    constexpr int quarterHour = 900'000;
    FWT::CycleUpload upload([] { return true; });
    LogIn(upload, "op7");
    m_bTakesNothing = true;
    Measure(upload);
    upload.RunUploadSilent();
    EXPECT_EQ(m_iUnanswered, 1);
    m_clock.Pass(quarterHour);
    EXPECT_EQ(m_iUnanswered, 2);
    m_clock.Pass(3 * quarterHour);
    EXPECT_EQ(m_iUnanswered, 2);
    m_bTakesNothing = false;
    m_clock.Pass(quarterHour);
    EXPECT_FALSE(upload.GetUploader().HasPendingFiles());
}

TEST_F(FarwatchCloud, AllResultsAtOnceAndWhatWaited)
{
    FWT::CycleUpload upload;
    upload.InitCloudUploader();
    FWT::CloudLogin().WriteUploadSettings({"op7", PASSWORD, true});
    upload.InitCloudUploader();
    FWT::MonitoringModel sets;
    sets.NewSet("Wall");
    // The server of the settings does not fit the certificate, so the results of this cycle wait.
    upload.SendCycle(sets.GetSet());
    double lastSend = 0.0;
    EXPECT_TRUE(FWT::CloudLogin().ReadLastCloudSend(lastSend));
    EXPECT_EQ(lastSend, GMAT::Now());
    Run(new FWT::UploadController(upload.GetUploader()));
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), "Waiting to be sent");
    EXPECT_EQ(GetCtrl("#0")["rowCount"], 1);
    EXPECT_EQ(GetCtrl("#0")["rows"][0]["cells"][4], "connection");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetCtrl("#0")["rowCount"], 1);
    Act(R"([["Key", 0], ["Key", 6], ["Enter", 4, "dam.example"]])");

    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 2]])");
    ASSERT_FALSE(m_requests.empty());
    EXPECT_NE(m_requests.back().find("Set;Point;Time;"), std::string::npos);
    EXPECT_EQ(GetKeys(), "Close") << "the page that leads to the web";
    ActRefused(R"([["Key", 0]])");
    ActRefused(R"([["Key", 2]])");
    const StringC data = IO::Utils::ComposePath(ABL::AppSystemInfoC::eInternalMemory, IO::F_Data);
    const StringC document = IO::Path::Combine(data, FWT::Exporter::MakeFileName());
    EXPECT_FALSE(IO::File::Exists(document)) << "it was sent";
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 8]])");
    EXPECT_TRUE(IO::File::Exists(document)) << "without a service";
    Act(R"([["Key", 5]])");
    upload.InitCloudUploader();
    upload.RunUploadSilent();
    EXPECT_FALSE(upload.GetUploader().HasPendingFiles());
}

TEST(FarwatchPropertyTree, ListsOneLevel)
{
    std::istringstream text("Services\n{\n Vigilux\n {\n a.txt 3\n \"b c.txt\" 5\n a.txt 3\n }\n}\n");
    FWT::PropertyTreeIterator list;
    EXPECT_TRUE(list.IsEmpty());
    EXPECT_FALSE(list.Advance() || list.Delete() || list.Search("a.txt"));
    ASSERT_TRUE(list.ReadInfo(text));
    EXPECT_FALSE(list.SetKey("Services.Other"));
    EXPECT_EQ(list.GetElementStr(), "Services");
    ASSERT_TRUE(list.SetKey("Services.Vigilux"));
    EXPECT_EQ(list.GetItemCount(), 3);
    EXPECT_TRUE(list.Search("b c.txt"));
    EXPECT_EQ(list.GetElementData(), "5");
    EXPECT_TRUE(list.Advance());
    EXPECT_TRUE(list.IsAtEnd());
    EXPECT_TRUE(list.Delete());
    EXPECT_FALSE(list.Delete());
    EXPECT_TRUE(list.StepBack());
    EXPECT_EQ(list.GetElementStr(), "b c.txt");
    std::ostringstream written;
    EXPECT_TRUE(list.WriteInfo(written));
    EXPECT_EQ(written.str(), "Services\n{\n    Vigilux\n    {\n        a.txt 3\n        \"b c.txt\" 5\n    }\n}\n");
    std::istringstream broken("<a><b></a>");
    EXPECT_FALSE(list.ReadXml(broken));
    EXPECT_TRUE(list.IsEmpty());
}

}  // namespace
