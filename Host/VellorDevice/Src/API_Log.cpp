#include "API_Log.h"

#include "API_CodePage.h"
#include "API_Format.h"
#include "API_LogClock.h"

#include <atomic>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <mutex>

namespace API {
namespace {

constexpr int errorLevel = 6;
constexpr long largestFile = 4 << 20;  // then the file is kept as the one before, and a new one begins

std::atomic<LogClockT> g_clock = nullptr;

long long GetTime()
{
    const LogClockT clock = g_clock;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return clock != nullptr ? clock() : std::chrono::duration_cast<std::chrono::microseconds>(now).count();
}

/// Used by static objects of all libraries, so never destroyed; the C library writes what is left when the program
/// ends.
struct LogFileC {
    void Write(const char* channel, int level, const std::string& line)
    {
        if (m_pFile == nullptr && !m_bFailed) {
            Open();
        }
        if (m_pFile == nullptr) {
            return;
        }
        const long long milliseconds = GetTime() / 1000;
        const std::time_t seconds = milliseconds / 1000;
        tm parts{};
        gmtime_r(&seconds, &parts);
        const int written = std::fprintf(m_pFile, "%04d-%02d-%02d %02d:%02d:%02d.%03lld %d %s %s\n",
                                         parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour,
                                         parts.tm_min, parts.tm_sec, milliseconds % 1000, level, channel, line.c_str());
        m_iSize += std::max(written, 0);
        if (level >= errorLevel) {
            std::fflush(m_pFile);
        }
        if (m_iSize > largestFile) {
            std::fclose(std::exchange(m_pFile, nullptr));
            std::error_code ignored;
            std::filesystem::rename(m_path, m_path.string() + ".old", ignored);
        }
    }

    void Open()
    {
        const char* state = std::getenv("XDG_STATE_HOME");
        const char* home = std::getenv("HOME");
        if (state != nullptr && *state == '/') {
            m_path = state;
        } else if (home != nullptr && *home == '/') {
            m_path = std::filesystem::path(home) / ".local/state";
        } else {
            m_bFailed = true;
            return;
        }
        std::error_code ignored;
        std::filesystem::create_directories(m_path / "vellor", ignored);
        m_path /= "vellor/vellor.log";
        m_pFile = std::fopen(m_path.c_str(), "ae");
        m_bFailed = m_pFile == nullptr;
        m_iSize = m_bFailed ? 0 : std::max(std::ftell(m_pFile), 0L);
    }

    FILE* m_pFile = nullptr;
    std::filesystem::path m_path;
    long m_iSize = 0;
    bool m_bFailed = false;
};

struct LogT {
    std::mutex m_mutex;
    std::shared_ptr<const LogSinkT> m_pSink;
    LogFileC m_file;
};

LogT& TheLog()
{
    static auto* log = new LogT;
    return *log;
}

/// One call is one line.
std::string MakeLine(const std::wstring& text)
{
    const std::size_t end = text.find_last_not_of(L"\r\n") + 1;
    std::string line;
    line.reserve(end);
    for (std::size_t i = 0; i < end; ++i) {
        if (text[i] == L'\n') {
            line += "\\n";
        } else if (text[i] != L'\r') {
            AppendUtf8(line, text[i]);
        }
    }
    return line;
}

}  // namespace

void LogArguments(const char* channel, int level, const char* format, std::initializer_list<FormatArgumentC> arguments)
{
    std::wstring text;
    FormatText(text, FromNarrow(format), arguments);
    const std::string line = MakeLine(text);
    const char* name = channel != nullptr ? channel : "Host";

    LogT& log = TheLog();
    std::unique_lock lock(log.m_mutex);
    if (const auto sink = log.m_pSink) {
        lock.unlock();  // the sink may log itself, or be replaced
        (*sink)(name, level, line);
    } else {
        log.m_file.Write(name, level, line);
    }
}

void SetLogClock(LogClockT clock)
{
    g_clock = clock;
}

LogSinkT SetLogSink(LogSinkT sink)
{
    auto next = sink ? std::make_shared<const LogSinkT>(std::move(sink)) : nullptr;
    const std::scoped_lock lock(TheLog().m_mutex);
    TheLog().m_pSink.swap(next);
    return next ? *next : LogSinkT();
}

}  // namespace API
