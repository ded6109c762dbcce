/*
 * Reads one IFC file at a time in a process of its own and hands out the model that comes of it.
 * FindIfcEngine starts the reading and returns at once, with null until it is done, while
 * GetIfcEngine waits in short steps. Both ways lead through FileC::Update, which builds the model
 * from the records and ends the process. The functions share one StateT, so a file has to be set
 * before anything can be found.
 */
#include "IfcEngine.h"

#include "API_File.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "IfcModel.h"
#include "IfcReader.h"
#include "OS_EventLoop.h"

#include <sys/mman.h>
#include <algorithm>
#include <filesystem>

namespace {

/// Shared with the process that reads.
class ProgressC {
public:
    // The page is mapped as shared, so that what the reading process writes to it can be seen
    // here. In ordinary memory the percentage would stay at its first value.
    ProgressC()
        : m_pPage(mmap(nullptr, sizeof(IfcProgressT), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0))
    {
        if (m_pPage == MAP_FAILED) {
            throw std::bad_alloc();
        }
        new (m_pPage) IfcProgressT;
    }
    ~ProgressC() { munmap(m_pPage, sizeof(IfcProgressT)); }
    ProgressC(const ProgressC&) = delete;
    ProgressC& operator=(const ProgressC&) = delete;

    IfcProgressT& Get() const { return *static_cast<IfcProgressT*>(m_pPage); }

private:
    void* m_pPage;
};

/// A file with what was, or is being, read of it.
class FileC {
public:
    explicit FileC(const StringC& path) : m_strPath(path), m_stamp(GetStamp(path)) {}
    ~FileC() { StopReading(); }
    FileC(const FileC&) = delete;
    FileC& operator=(const FileC&) = delete;

    // A file that was written again under the same path counts as another one. One that is missing
    // has the same stamp each time, as the errors are ignored.
    bool Is(const StringC& path) const { return path == m_strPath && m_stamp == GetStamp(path); }
    bool IsStarved() const { return m_result == OS::ApartC::AS_NoMemory; }
    bool IsEnded() const { return m_result != OS::ApartC::AS_Running; }
    // Until all is read the model lacks bodies, so it stays hidden while m_pModel is already being
    // filled.
    std::shared_ptr<IfcModelC> GetModel() { return m_result == OS::ApartC::AS_Done ? m_pModel : nullptr; }
    int GetPercent() const { return m_progress.Get().m_iPercent; }

    void StartReading()
    {
        // Does nothing while a process runs or after it has ended, so FindIfcEngine can call it
        // every time.
        if (!IsEnded() && m_pProcess == nullptr) {
            m_pProcess = std::make_unique<OS::ApartC>(
                [this](const auto& send) { ReadIfcFile(m_strPath.ToUtf8(), m_progress.Get(), send); },
                OS::GetRoomApart());
            OS::EventLoopC::Get().Watch(m_pProcess->GetDescriptor(), [this] { Update({}); });
        }
    }
    void StopReading()
    {
        if (m_pProcess != nullptr) {
            // The descriptor belongs to the process, so the loop has to let go of it first.
            OS::EventLoopC::Get().Unwatch(m_pProcess->GetDescriptor());
            m_pProcess.reset();
        }
    }
    void Update(std::chrono::milliseconds wait);
    StringC GetProblem();

private:
    using StampT = std::pair<std::filesystem::file_time_type, std::uintmax_t>;
    static StampT GetStamp(const StringC& path)
    {
        std::error_code ignored;
        const auto file = API::ToSystemPath(path);
        return {std::filesystem::last_write_time(file, ignored), std::filesystem::file_size(file, ignored)};
    }

    StringC m_strPath;
    StampT m_stamp;
    ProgressC m_progress;
    std::unique_ptr<OS::ApartC> m_pProcess;
    OS::ApartC::StateT m_result = OS::ApartC::AS_Running;
    std::shared_ptr<IfcModelC> m_pModel;
};

struct StateT {
    std::shared_ptr<FileC> m_pFile;  ///< of the measurement job
    std::function<IfcWaitT()> m_startWait;
    std::function<void()> m_onRead;
};

StateT& GetState()
{
    // Never deleted, so no FileC is torn down while the program exits.
    static auto& state = *new StateT;
    return state;
}

void FileC::Update(std::chrono::milliseconds wait)
{
    if (m_pProcess == nullptr) {
        return;
    }
    const auto result = m_pProcess->Update(wait);
    // The first record makes the model, each later one adds a body to it. They are taken before
    // the result is looked at, so the last ones still get in.
    TakeIfcRecords(m_pProcess->GetAnswer(), [this](std::string_view bytes) {
        IfcRecordC record(bytes);
        if (m_pModel != nullptr) {
            m_pModel->ReadBody(record);
        } else {
            m_pModel = std::make_shared<IfcModelC>();
            m_pModel->Read(record);
        }
    });
    if (result != OS::ApartC::AS_Running) {
        StopReading();
        m_result = result;
        if (result != OS::ApartC::AS_Done) {
            m_pModel.reset();  // what came of it takes the memory that was missing
        }
        if (!GetProblem().IsEmpty()) {
            API::Log("Ifc", 1, "%s", GetProblem());
        }
        // Comes last, when m_result is set: a watcher that calls FindIfcEngine from here already
        // gets the model.
        if (GetState().m_onRead) {
            GetState().m_onRead();
        }
    }
}

StringC FileC::GetProblem()
{
    const StringC name(std::filesystem::path(m_strPath.ToUtf8()).filename().string());
    StringC text;
    if (m_result == OS::ApartC::AS_Broken) {
        text.Format(StringC(0, HT_FileDamaged), name);
    } else if (m_result == OS::ApartC::AS_NoMemory) {
        text.Format(StringC(0, HT_NoMemoryForModel), name);
    }
    return text;
}

}  // namespace

IfcEngineI* FindIfcEngine()
{
    const auto file = GetState().m_pFile;
    if (file == nullptr) {
        return nullptr;
    }
    file->StartReading();
    return file->GetModel().get();
}

IfcEngineI* GetIfcEngine()
{
    constexpr std::chrono::milliseconds pause(50);
    // The wait starts after the second pause, so a file that is read within about 100 ms shows
    // none.
    constexpr int unnoticed = 1;  // pauses

    // Keeps the file alive when a callback below sets another one.
    const auto file = GetState().m_pFile;
    IfcEngineI* engine = FindIfcEngine();
    IfcWaitT wait;
    for (int i = 0; file != nullptr && !file->IsEnded(); ++i) {
        file->Update(pause);
        if (i == unnoticed && GetState().m_startWait) {
            wait = GetState().m_startWait();
        }
        // Another job may be chosen meanwhile.
        if (GetState().m_pFile != file || (wait && !wait(file->GetPercent()))) {
            // Only the waiting ends here. A file that is still the chosen one is read on, and a
            // later call can find its model.
            return nullptr;
        }
        engine = file->GetModel().get();
    }
    return engine;
}

std::shared_ptr<const void> KeepIfcObjects()
{
    return GetState().m_pFile != nullptr ? GetState().m_pFile->GetModel() : nullptr;
}

StringC GetIfcProblem()
{
    return GetState().m_pFile != nullptr ? GetState().m_pFile->GetProblem() : StringC();
}

bool SetIfcFile(const StringC& path)
{
    std::shared_ptr<FileC>& file = GetState().m_pFile;
    // One that ran out of memory is tried again, a damaged one only after it has changed. An empty
    // path where there is no file changes nothing.
    if (file != nullptr ? file->Is(path) && !file->IsStarved() : path.IsEmpty()) {
        return false;
    }
    file = path.IsEmpty() ? nullptr : std::make_shared<FileC>(path);
    return true;
}

bool SetIfcFolder(const std::filesystem::path& folder)
{
    std::vector<std::string> found;
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        if (StringC(entry->path().extension().string()).CompareNoCase(L".ifc") == 0) {
            found.push_back(entry->path().string());
        }
    }
    // A folder lists its files in no certain order, so the first by name is taken. Without any the
    // file is unset.
    return SetIfcFile(found.empty() ? StringC() : StringC(*std::ranges::min_element(found)));
}

void SetIfcWatcher(std::function<IfcWaitT()> startWait, std::function<void()> onRead)
{
    GetState().m_startWait = std::move(startWait);
    GetState().m_onRead = std::move(onRead);
}
