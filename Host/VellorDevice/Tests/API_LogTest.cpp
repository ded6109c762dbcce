#include "API_Assert.h"
#include "API_Log.h"
#include "API_LogClock.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iterator>

TEST(Log, OneCallIsOneLine)
{
    std::vector<std::string> lines;
    auto before = API::SetLogSink([&](const char* channel, int level, const std::string& line) {
        lines.push_back(std::string(channel) + std::to_string(level) + line);
    });
    API::Log("PBR_Plumbright", 4, "Version: %.3s\r\n", L"10.5 beta");
    API::Log(nullptr, 3, "%s", "測量\nnext");
    API::Log("", 3, "%s", std::string(20000, 'x'));
    API::SetLogSink(std::move(before));
    EXPECT_EQ(lines, (std::vector<std::string>{"PBR_Plumbright4Version: 10.", "Host3測量\\nnext",
                                               "3" + std::string(20000, 'x')}));
}

TEST(Log, GoesToAFileThatIsCutOff)
{
    const TST::TempFolderC folder;
    setenv("XDG_STATE_HOME", folder.GetPath().c_str(), 1);
    const auto file = folder.GetPath() / "vellor/vellor.log";

    auto reporter = API::SetAssertionReporter({});
    API::ReportAssertion("pModel", "XYZ_Model.cpp", 12);
    API::SetAssertionReporter(std::move(reporter));
    API::SetLogClock([] { return 86'400'000'000LL; });
    API::Log("X", 6, "written at once");
    API::SetLogClock(nullptr);
    std::ifstream stream(file);
    const std::string text((std::istreambuf_iterator<char>(stream)), {});
    EXPECT_NE(text.find("pModel (XYZ_Model.cpp:12)\n"), std::string::npos) << text;
    EXPECT_NE(text.find("\n1970-01-02 00:00:00.000 6 X written at once\n"), std::string::npos) << text;

    const std::string line(1 << 20, 'x');
    for (int i = 0; i < 6; ++i) {
        API::Log("X", 3, "%s", line);
    }
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".old"));
    EXPECT_LT(file_size(file), 4u << 20);
    unsetenv("XDG_STATE_HOME");
}
