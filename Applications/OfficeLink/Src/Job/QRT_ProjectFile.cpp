/*
 * Finds or makes the project file that belongs to the measurement job and brings its points into
 * that job. The path found by GetJobProjectFile is what ImportProjectPoints expects. The import
 * parses the XML, puts each readable node into the model's current point and has DbHelperC store
 * it from there, in batches of one transaction each. The outcome is left in
 * m_project.m_bIncomplete, which stays true when a later run has work left.
 */
#include "QRT_ProjectFile.h"

#include "ABL_AppSystemInfo.h"
#include "API_Log.h"
#include "GUIEx_FileListIterator.h"
#include "GUIEx_ProgressDialog.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "ODM_DbDatabase.h"
#include "ODM_StoreWhole.h"
#include "OS_XmlDocument.h"
#include "QRT_DbHelper.h"
#include "QRT_Model.h"
#include "QRT_Payload.h"
#include "QRT_Texts.h"

namespace QRT {
namespace {

constexpr const wchar_t* TEMPLATE = L"Template.qrd";

/// Outlasts only a crash of the program, not of the system; in return thousands of points don't wait for the medium.
class FastStoringC {
public:
    // Lowered for the lifetime of the object, so each way out of the scope raises it again. The
    // destructor sets HIGH whatever was in force before.
    explicit FastStoringC(ODM::DbDatabaseC& job) : m_job(job) { m_job.SetProperty("SecurityLevel", "LOW"); }
    ~FastStoringC() { m_job.SetProperty("SecurityLevel", "HIGH"); }
    FastStoringC(const FastStoringC&) = delete;
    FastStoringC& operator=(const FastStoringC&) = delete;

private:
    ODM::DbDatabaseC& m_job;
};

}  // namespace

bool GetJobProjectFile(StringC& path)
{
    ABL::AppSystemInfoC* const jobs = ABL::AppSystemInfoC::Instance();
    const StringC name = jobs->GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
    const StringC folder = IO::Utils::GetFolderPath(IO::F_MeasJob);
    path = StringC();
    if (folder.IsEmpty()) {
        return false;
    }
    GUIEx::FileListIteratorC files(folder, L"*.qrd");
    files.Refresh(true);
    files.Reset();
    // A project already in the folder wins, whatever its name; with several, the first one the
    // iterator yields is taken.
    if (!files.IsEmpty()) {
        path = IO::Path::Combine(folder, files.GetElementStr());
        return true;
    }
    if (!GUI::Ask(M_QRT_TEMPLATE_COPY_CONFIRMATION,
                  GUI::FormatText(APP_ID, M_QRT_TEMPLATE_COPY_CONFIRMATION, name, TEMPLATE))) {
        return false;
    }
    path = IO::Path::Combine(folder, name + L".qrd");
    const auto copyFrom = [&path](int device) {
        return IO::File::Copy(IO::Path::Combine(IO::Utils::ComposePath(device, IO::F_Data), TEMPLATE), path, false);
    };
    // A job on a card may have one of its own; mostly there is only that of the instrument.
    if (!copyFrom(jobs->GetJobDevice(ABL::AppSystemInfoC::JM_MeasJob)) &&
        !copyFrom(ABL::AppSystemInfoC::eInternalMemory)) {
        GUI::Tell(M_QRT_TEMPLATE_QRD_MISSING, GUI::FormatText(APP_ID, M_QRT_TEMPLATE_QRD_MISSING, TEMPLATE),
                  GUI::MessageDialogC::MT_Error);
        return false;
    }
    // A failure here is only logged, since the copied project is usable under the template's name.
    if (!ModifyInternalProjectName(path, name)) {
        API::Log("QRT_Quarrant", 4, "The project %s keeps the name of its template", path);
    }
    return true;
}

// Loads the whole document, replaces one text and saves it to the same path. A missing node gives
// false before anything is written, so the file is then untouched.
bool ModifyInternalProjectName(const StringC& path, const StringC& jobName)
{
    OS::XmlDocumentC document;
    if (path.IsEmpty() || !document.Load(path)) {
        return false;
    }
    OS::XmlNodeC name = document.SelectFirst("/QuarrantProjekt/Konfiguration/Attribute/PROJEKTNAME");
    return !name.IsNull() && name.SetText(jobName) && document.Save(path);
}

bool ImportProjectPoints(QuarrantModelC& model, const StringC& path)
{
    constexpr std::size_t together = 500;  // points in one transaction
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    model.m_project.m_bIncomplete = false;
    // Only a file newer than the remembered time is read. That time is not advanced here, so the
    // same file is read again until m_dFileTime is raised.
    if (job == nullptr || IO::File::GetLastWriteTime(IO::Path::ToFilesystemPath(path)) <= model.m_project.m_dFileTime) {
        return false;
    }
    OS::XmlDocumentC document;
    if (!document.Load(path)) {
        API::Log("QRT_Quarrant", 4, "The project cannot be read: %s", document.GetError());
        GUI::ShowInfoText(GUI::FormatText(APP_ID, I_QRT_PROJECT_UNREADABLE, IO::Path::GetFileName(path)));
        model.m_project.m_bIncomplete = true;
        return false;
    }
    model.m_application = {};
    const FastStoringC fastStoring(*job);
    const auto nodes = document.Select("/QuarrantProjekt/Punktdaten/Punkte/Punkt");
    GUIEx::ProgressDialog progress;
    if (!nodes.empty()) {
        progress.SetTitle(StringC(APP_ID, L_QRT_JOB_SYNCHRONISATION));
        progress.Show();
    }
    std::size_t read = 0;
    std::size_t stored = 0;
    std::size_t next = 0;
    // Cancelling takes effect between batches only. With 1200 nodes the batches are 0 to 499, 500
    // to 999 and 1000 to 1199.
    while (next < nodes.size() && !progress.IsCanceled()) {
        progress.SetProgress(100.0F * static_cast<float>(next) / static_cast<float>(nodes.size()));
        const std::size_t end = std::min(next + together, nodes.size());
        std::size_t storedNow = 0;
        const bool isKept = ODM::StoreWhole(job, "ImportProjectPoints", [&] {
            for (; next < end; ++next) {
                if (const auto point = ReadPointNode(nodes[next])) {
                    ++read;
                    // StorePoint takes its input from the model, so the import overwrites the
                    // current point; afterwards it is the last one read.
                    model.m_point = *point;
                    storedNow += DbHelperC(model).StorePoint(true) ? 1 : 0;
                }
            }
        });
        // When the transaction is not kept, its points count as read but not as stored, which is
        // how they show up as missing below.
        stored += isKept ? storedNow : 0;
        // Moves on even if the batch stopped early, or the loop would try the same nodes for ever.
        next = end;
    }
    progress.Hide();
    // Both tests are needed: cancelled after 1000 of 1200 nodes, stored may equal read, yet 200
    // nodes were never looked at.
    model.m_project.m_bIncomplete = next < nodes.size() || stored < read;
    if (stored < read) {
        GUI::ShowInfoText(GUI::FormatText(APP_ID, I_QRT_POINTS_MISSING, static_cast<int>(read - stored)));
    }
    return stored > 0;
}

}  // namespace QRT
