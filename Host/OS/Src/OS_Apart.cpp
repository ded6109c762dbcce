/*
 * Runs a piece of work in a forked child process and collects the text it writes through a pipe.
 * The child limits its own memory, does the work and reports by its exit code. The parent calls
 * Update repeatedly until the pipe ends, and Finish then turns the exit status into the final
 * state. Destroying the object earlier kills the child.
 */
#include "OS_Apart.h"

#include "OS_System.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <csignal>
#include <ctime>
#include <fstream>
#include <new>
#include <string_view>

namespace OS {
namespace {

constexpr int NO_MEMORY = 3;
constexpr int BROKEN = 4;

void Limit(__rlimit_resource resource, rlim_t most)
{
    rlimit limit{};
    getrlimit(resource, &limit);
    limit.rlim_cur = limit.rlim_max = std::min(most, limit.rlim_max);
    setrlimit(resource, &limit);
}

void GiveWay(unsigned long long room)
{
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    // The first number in statm is the whole size in pages, so the limit is what the fork
    // inherited plus the room: 50,000 pages of 4,096 bytes and a room of 100,000,000 give
    // 304,800,000 bytes.
    rlim_t pages = 0;
    std::ifstream("/proc/self/statm") >> pages;
    Limit(RLIMIT_AS, pages * static_cast<rlim_t>(sysconf(_SC_PAGESIZE)) + room);
    Limit(RLIMIT_CORE, 0);
    // Ends the child at once instead of throwing, so work that catches exceptions cannot hide the
    // lack of memory.
    std::set_new_handler([] { _exit(NO_MEMORY); });
    // Measuring goes on meanwhile, and if memory ends all the same, this process is the one to go.
    constexpr int behindAllOthers = 10;
    setpriority(PRIO_PROCESS, 0, behindAllOthers);
    std::ofstream("/proc/self/oom_score_adj") << 1000;
}

/// Connections that the program closes meanwhile would stay open for the other end.
void CloseAllBut(int file)
{
    close_range(STDERR_FILENO + 1, file - 1, 0);
    close_range(file + 1, ~0U, 0);
}

void WriteAll(int file, std::string_view text)
{
    // A pipe may take only part of the text. An interrupted write counts as 0 bytes and is
    // repeated.
    while (!text.empty()) {
        const ssize_t written = write(file, text.data(), text.size());
        if (written < 0 && errno != EINTR) {
            _exit(BROKEN);
        }
        text.remove_prefix(static_cast<std::size_t>(std::max<ssize_t>(written, 0)));
    }
}

// Leaves by _exit on each path, so that exit handlers and buffers copied from the parent do not
// run a second time.
[[noreturn]] void Run(const ApartC::WorkT& work, unsigned long long room, int answer)
{
    // Nothing of the program may run on here.
    try {
        CloseAllBut(answer);
        GiveWay(room);
        work([answer](std::string_view text) { WriteAll(answer, text); });
        _exit(0);
    } catch (const std::bad_alloc&) {
        _exit(NO_MEMORY);
    } catch (...) {
        _exit(BROKEN);
    }
}

}  // namespace

ApartC::ApartC(const WorkT& work, unsigned long long room)
{
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) {
        m_state = AS_NoMemory;
        return;
    }
    fcntl(ends[1], F_SETPIPE_SZ, 1 << 20);
    m_iProcess = fork();
    if (m_iProcess == 0) {
        Run(work, room, ends[1]);
    }
    // While the parent held this end too, reading would not come to an end after the child has
    // gone.
    close(ends[1]);
    m_iSource = ends[0];
    m_state = m_iProcess > 0 ? AS_Running : AS_NoMemory;
}

ApartC::~ApartC()
{
    if (m_state == AS_Running) {
        kill(m_iProcess, SIGKILL);
        Finish();
    }
    if (m_iSource >= 0) {
        close(m_iSource);
    }
}

// Takes at most 65,536 bytes a call, so a long answer needs several.
ApartC::StateT ApartC::Update(std::chrono::milliseconds wait)
{
    pollfd source{m_iSource, POLLIN, 0};
    if (m_state != AS_Running || poll(&source, 1, static_cast<int>(wait.count())) <= 0) {
        return m_state;
    }
    char buffer[1 << 16];
    const ssize_t count = read(m_iSource, buffer, sizeof buffer);
    m_strAnswer.append(buffer, static_cast<std::size_t>(std::max<ssize_t>(count, 0)));
    return count > 0 || (count < 0 && errno == EINTR) ? m_state : Finish();
}

std::chrono::nanoseconds ApartC::GetWorkTime() const
{
    clockid_t clock{};
    timespec time{};
    if (m_state != AS_Running || clock_getcpuclockid(m_iProcess, &clock) != 0 || clock_gettime(clock, &time) != 0) {
        return {};
    }
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

ApartC::StateT ApartC::Finish()
{
    // Stays -1 if waitpid fails, which counts as neither an exit nor a signal and gives AS_Broken.
    int status = -1;
    while (waitpid(m_iProcess, &status, 0) < 0 && errno == EINTR) {
    }
    // The system kills whoever has taken the last of the memory.
    const bool isFull =
        (WIFEXITED(status) && WEXITSTATUS(status) == NO_MEMORY) || (WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL);
    m_state = status == 0 ? AS_Done : isFull ? AS_NoMemory : AS_Broken;
    return m_state;
}

unsigned long long GetRoomApart()
{
    unsigned long long available = 0;
    int load = 0;
    GetMemoryStatus(available, load);
    // Dividing first keeps the product from overflowing.
    return available / 4 * 3;
}

}  // namespace OS
