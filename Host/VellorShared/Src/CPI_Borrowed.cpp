#include "CPI_Borrowed.h"

#include "API_Assert.h"
#include "API_File.h"
#include "API_Log.h"
#include "API_SyncFolder.h"
#include "CPI_Sensor.h"
#include "OS_EventLoop.h"

#include <exception>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <utility>

namespace CPI {
namespace {

namespace fs = std::filesystem;

std::map<std::string, BorrowedC::PutBackT>& Kinds()
{
    static auto& kinds = *new std::map<std::string, BorrowedC::PutBackT>;
    return kinds;
}

/// One file for each thing, "12-Station": the number tells the order.
std::map<int, fs::path> GetFiles(const fs::path& folder)
{
    std::map<int, fs::path> files;
    std::error_code missing;
    for (const auto& entry : fs::directory_iterator(folder, missing)) {
        if (const int number = std::atoi(entry.path().filename().c_str()); number > 0) {
            files[number] = entry.path();
        }
    }
    return files;
}

fs::path GetFolder()
{
    StringC system;
    const bool isThere = Sensor()->GetPath(SensorC::DE_System, SensorC::ftRoot, system) == RC_OK;
    return isThere ? fs::path(system.ToUtf8()) / "Borrowed" : fs::path();
}

/// After the settings that were put back, which are written from the event loop, too: a power cut in between finds
/// either of them.
void ForgetSoon(const fs::path& file)
{
    OS::EventLoopC::Get().Post([file] {
        std::error_code ignored;
        fs::remove(file, ignored);
        API::SyncFolder(file.parent_path());
    });
}

bool PutBack(const std::string& kind, const std::string& before)
{
    const auto found = Kinds().find(kind);
    return VERIFY(found != Kinds().end()) && found->second(before);
}

/// False: it stays owed. What a damaged card has made of it can't be given back, and would end each start.
bool PutBackFile(const fs::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    const std::string before{std::istreambuf_iterator<char>(stream), {}};
    const std::string name = file.filename().string();
    try {
        return before.empty() || PutBack(name.substr(name.find('-') + 1), before);
    } catch (const std::exception& error) {
        API::Log(nullptr, 6, "%s can't be given back: %s", name, error.what());
        return true;
    }
}

}  // namespace

bool BorrowedC::Register(const std::string& kind, PutBackT putBack)
{
    return Kinds().emplace(kind, putBack).second;
}

void BorrowedC::Borrow(const std::string& before, const std::string& afterPowerCut)
{
    if (IsBorrowed()) {
        return;
    }
    const fs::path folder = GetFolder();
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    const auto files = GetFiles(folder);
    const int number = files.empty() ? 1 : files.rbegin()->first + 1;
    m_strBefore = before;
    m_strFile = (folder / (std::to_string(number) + "-" + m_strKind)).string();
    // On a full card the application itself still gives it back.
    API::WriteWholeFile(StringC(m_strFile), afterPowerCut);
}

bool BorrowedC::GiveBack()
{
    if (IsBorrowed() && !PutBack(m_strKind, m_strBefore)) {
        return false;
    }
    Keep();
    return true;
}

void BorrowedC::Keep()
{
    if (IsBorrowed()) {
        ForgetSoon(std::exchange(m_strFile, {}));
    }
}

void BorrowedC::GiveBackAll()
{
    const auto files = GetFiles(GetFolder());
    for (auto file = files.rbegin(); file != files.rend(); ++file) {
        if (PutBackFile(file->second)) {
            ForgetSoon(file->second);
        }
    }
}

}  // namespace CPI
