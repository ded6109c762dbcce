/*
 * Reads memory and routing state from /proc, starts programs that are detached from this one, and
 * keeps a table of program paths and a sound player. SetProgramPath and SetSoundPlayer fill what
 * GetProgramPath and PlaySound use; before that no path is found and no sound is played. Table and
 * player are shared by the whole process without a lock, so calls that change them must not
 * overlap with others.
 */
#include "OS_System.h"

#include "API_File.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <csignal>
#include <fstream>
#include <thread>

namespace OS {
namespace {

std::map<StringC, StringC>& ProgramPaths()
{
    static std::map<StringC, StringC> paths;
    return paths;
}

std::function<void(const StringC&)>& SoundPlayer()
{
    static std::function<void(const StringC&)> player;
    return player;
}

}  // namespace

void GetMemoryStatus(unsigned long long& available, int& load)
{
    unsigned long long total = 0;
    available = 0;
    std::ifstream file("/proc/meminfo");
    std::string name;
    unsigned long long kibibytes = 0;
    for (std::string line; std::getline(file, line);) {
        // A line looks like "MemTotal: 16000000 kB"; the unit is left unread, and lines of another
        // form are skipped.
        if (std::istringstream(line) >> name >> kibibytes) {
            if (name == "MemTotal:") {
                total = kibibytes * 1024;
            } else if (name == "MemAvailable:") {
                available = kibibytes * 1024;
            }
        }
    }
    // With 16 GiB in all and 4 GiB available the load is 100 - 25 = 75. Without a total it is 0,
    // which also avoids a division by zero.
    load = total > 0 ? static_cast<int>(100 - 100 * available / total) : 0;
}

bool HasDefaultRoute()
{
    std::ifstream table("/proc/net/route");
    std::string line;
    std::getline(table, line);  // headings
    while (std::getline(table, line)) {
        std::string device;
        std::string destination;
        if (std::istringstream(line) >> device >> destination && destination == "00000000") {
            return true;
        }
    }
    return false;
}

bool GetProgramPath(const StringC& name, StringC& path)
{
    const auto entry = ProgramPaths().find(name);
    // An unknown name leaves the caller's path untouched.
    if (entry == ProgramPaths().end()) {
        return false;
    }
    path = entry->second;
    return true;
}

void SetProgramPath(const StringC& name, const StringC& path)
{
    ProgramPaths()[name] = path;
}

bool StartProgram(const StringC& path, const std::vector<StringC>& arguments)
{
    std::vector<std::string> texts{API::ToSystemPath(path).string()};
    for (const StringC& argument : arguments) {
        texts.push_back(argument.ToUtf8());
    }
    // The pointers lead into texts, which must therefore be complete before the first is taken,
    // and must live until posix_spawn returns. The list has to end with a null.
    std::vector<char*> list;
    for (std::string& text : texts) {
        list.push_back(text.data());
    }
    list.push_back(nullptr);

    // Nothing of this program goes over: no open job, no socket, no blocked signal, and no output, whose reader would
    // wait for the other program's end as well.
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // If these three were merely closed, the first files that the other program opens would take
    // their numbers and receive its output.
    for (const int standard : {0, 1, 2}) {
        posix_spawn_file_actions_addopen(&actions, standard, "/dev/null", O_RDWR, 0);
    }
    // Actions run in the order in which they were added; this one closes everything from 3 up.
    posix_spawn_file_actions_addclosefrom_np(&actions, 3);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    sigset_t none;
    sigemptyset(&none);
    posix_spawnattr_setsigmask(&attributes, &none);
    // The signal mask counts only with its flag. The session of its own cuts the program off from
    // this one's terminal and the signals that come from there.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSID);
    pid_t process = 0;
    const int error = posix_spawn(&process, list[0], &actions, &attributes, list.data(), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&actions);
    // The error is returned directly, not through errno.
    if (error != 0) {
        return false;
    }
    // Somebody has to wait for the child, or it would remain as a zombie after its end. The thread
    // does that without holding up the caller.
    std::thread([process] { waitpid(process, nullptr, 0); }).detach();
    return true;
}

void PlaySound(const StringC& name)
{
    if (SoundPlayer()) {
        SoundPlayer()(name);
    }
}

void SetSoundPlayer(std::function<void(const StringC&)> player)
{
    SoundPlayer() = std::move(player);
}

}  // namespace OS
