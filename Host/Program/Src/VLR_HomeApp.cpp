/*
 * Builds the home screen: a menu of built-in screens and installed applications, with the job in
 * use at its top. The menu refills itself when the job or the applications report a change and
 * after each successful start. Choosing an application starts it directly from the menu, while
 * built-in items go through a callback to the home controller, which opens their screens. Both
 * ways check that the measurement job has its file before they start an application or open the
 * points.
 */
#include "VLR_HomeApp.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_ApplicationManager.h"
#include "ABL_CommandRegistry.h"
#include "ABL_DataManagementController.h"
#include "ABL_ReportDbError.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "CPI_SystemArchive.h"
#include "GUI_Controller.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_Message.h"
#include "OBS_Observer.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "VLR_Applications.h"
#include "VLR_FilesScreen.h"
#include "VLR_JobScreens.h"
#include "VLR_UnitsScreen.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <numeric>

namespace VLR {
namespace {

using ABL::AppSystemInfoC;

/// Ids of the screens that belong to the list itself; applications have their place in the list of all.
enum ItemT { IT_Jobs = 10001, IT_Points, IT_Files, IT_Units, IT_Settings };

/// Names of the applications that were used, the last one first.
class LastUsedC {
public:
    LastUsedC()
    {
        CPI::SystemArchiveC archive(0, ARCHIVE);
        if (archive.Load()) {
            // The names come back in the order in which Add wrote them, so the last used is again
            // the first.
            for (StringC name; archive.Read(name);) {
                m_names.push_back(name.ToUtf8());
            }
        }
    }

    void Add(const std::string& name)
    {
        // Removing the name first moves it to the front without a duplicate: with B, A stored,
        // adding A gives A, B. The whole list is then written anew.
        std::erase(m_names, name);
        m_names.insert(m_names.begin(), name);
        CPI::SystemArchiveC archive(0, ARCHIVE);
        for (const std::string& used : m_names) {
            archive.Write(StringC(used));
        }
        archive.Store();  // not worth a word when it fails
    }

    /// 0 for the last one.
    std::ptrdiff_t GetRank(const std::string& name) const { return std::ranges::find(m_names, name) - m_names.begin(); }

private:
    static constexpr int ARCHIVE = 1401;
    std::vector<std::string> m_names;
};

bool IsJobThere()
{
    // A job can be chosen while its file is absent, for example when its card is out; that counts
    // as no job here.
    const ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    return job != nullptr && job->HasFile();
}

class MenuC : public GUI::GraphMenuDialogC {
public:
    MenuC(const ApplicationsC& applications, std::function<void(int)> openScreen)
        : m_applications(applications), m_openScreen(std::move(openScreen))
    {
        SetTitle(L"Applications");
        // One observer listens to two subjects, and a change in either runs Fill.
        m_jobObserver.Attach(AppSystemInfoC::Instance()->GetSubject());
        m_jobObserver.Attach(ABL::ApplicationManagerC::Instance()->GetSubject());  // the job's card may be in or out
        Fill();
    }

    void OnItemChosen(int itemId) override
    {
        const std::vector<InstalledT>& installed = m_applications.GetAll();
        // Ids below the number of installed applications are places in that list; the built-in
        // screens start at 10001, so the list must stay shorter than that.
        if (itemId >= static_cast<int>(installed.size())) {
            m_openScreen(itemId);
            return;
        }
        if (!IsJobThere()) {
            // What is measured now would be stored nowhere.
            m_openScreen(IT_Jobs);
            TellMissingJob();
            return;
        }
        // The office may have put another file in its place. Here no screen holds the former one.
        AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
        jobs->ActivateJob(jobs->GetJobId(AppSystemInfoC::JM_DataJob), AppSystemInfoC::JM_DataJob);
        const InstalledT& application = installed[static_cast<std::size_t>(itemId)];
        // A failed start leaves the order of last use as it was.
        if (std::string error; !ApplicationsC::Start(application, error)) {
            GUI::ShowInfoText(StringC(error));
            return;
        }
        m_lastUsed.Add(application.m_strName);
        // The application just started has become the first of its group, so the menu is sorted
        // again.
        Fill();
    }

private:
    void Add(int id, const std::string& picture, const StringC& title, const StringC& text, const StringC& group)
    {
        AddItem(StringC("/resources/" + picture), StringC(), title, text, 0, id);
        SetGroup(id, group);
    }

    void Fill()
    {
        // The menu is always built from nothing, so it needs no comparison with what it showed
        // before.
        RemoveAllItems();
        AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
        const StringC name = jobs->GetJobName(AppSystemInfoC::JM_MeasJob);
        // Tells three states apart: no name means no job is chosen, a name without a file means
        // the job is missing, and otherwise the job is usable.
        const bool isMissing = !name.IsEmpty() && !IsJobThere();
        const StringC job = L"Job";
        const StringC control = jobs->GetJobName(AppSystemInfoC::JM_DataJob);
        const StringC text = control.IsEmpty() ? StringC(L"Open, make or close a job")
                                               : L"Open, make or close a job. Control job: " + control;
        Add(IT_Jobs, "program/Job.svg", name.IsEmpty() ? StringC(L"No job") : name,
            isMissing ? StringC(L"Not found or damaged. Put in its card, or choose another job") : text, job);
        Add(IT_Points, "program/Points.svg", L"Points", L"Those of the job", job);
        Add(IT_Files, "program/Files.svg", L"Files", L"Reports, logs, exports, pictures", job);
        Add(IT_Units, "program/Units.svg", L"Units", L"Of distances and angles", job);
        Add(IT_Settings, "program/Settings.svg", L"Settings", L"Quick codes, code buttons, choice of jobs", job);

        const std::vector<InstalledT>& installed = m_applications.GetAll();
        // Sorts places instead of the applications themselves, because the item ids must remain
        // valid indices into the installed list.
        std::vector<int> order(installed.size());
        std::iota(order.begin(), order.end(), 0);
        // Orders by group, then by last use. A group not named here gets 4 and comes after the
        // others; a name never used gets the count of stored names and follows the used ones. With
        // C, A stored and A, B, C all in "Measure", the keys are (0,1), (0,2) and (0,0), which
        // gives C, A, B. The stable sort keeps applications never used in their order by name.
        std::ranges::stable_sort(order, {}, [&](int id) {
            constexpr std::array<std::string_view, 4> groups = {"Measure", "Set out", "Watch", "Give out"};
            const InstalledT& application = installed[static_cast<std::size_t>(id)];
            return std::pair(std::ranges::find(groups, application.m_strGroup) - groups.begin(),
                             m_lastUsed.GetRank(application.m_strName));
        });
        for (const int id : order) {
            const InstalledT& application = installed[static_cast<std::size_t>(id)];
            // An application with id 12 may bring its own picture as resources/12/Application.svg;
            // without one it gets the common picture.
            const std::string own = std::to_string(application.m_iId) + "/Application.svg";
            Add(id,
                std::filesystem::exists(API::GetResourceFolder() / "resources" / own) ? own : "program/Application.svg",
                StringC(application.m_strName), StringC(application.m_strDescription), StringC(application.m_strGroup));
        }
    }

    // Only a reference, so the list must outlive this menu.
    const ApplicationsC& m_applications;
    std::function<void(int)> m_openScreen;
    LastUsedC m_lastUsed;
    // Declared last, so it is destroyed first: its callback runs Fill, which uses the members
    // above.
    OBS::ObserverC m_jobObserver{[this](int, int) { Fill(); }};
};

class HomeControllerC : public GUI::ControllerC {
public:
    explicit HomeControllerC(const ApplicationsC& applications)
    {
        AddDialog(1, new MenuC(applications, [this](int item) { OpenOrTell(item); }), true);
    }

    bool ConfirmClose(bool) override { return false; }

private:
    static GUI::ControllerC* CreatePointsController()
    {
        // Needs a job that is there; Open checks this before calling.
        auto* points = new ABL::DataManagementControllerC(ABL::GetMeasurementJob());
        points->SetForEditing();
        return points;
    }

    void OpenOrTell(int item)
    {
        try {
            // Opening a screen may read the database, so its errors are caught here around every
            // item and reported, and the home screen stays.
            Open(item);
        } catch (const ODM::DbErrorC& error) {  // the job is damaged further on than where it is opened
            ABL::ReportDbError(error);
        }
    }

    void Open(int item)
    {
        // The settings are reached through a registered command and need no controller from here.
        if (item == IT_Settings) {
            constexpr int settings = 14004;
            ABL::CommandRegistryC::Instance()->Execute(settings);
            return;
        }
        if (item == IT_Points && !IsJobThere()) {
            TellMissingJob();
            return;
        }
        // The cast gives the two last branches a common type, as pointers to two different
        // controllers would not convert to each other. An id that matches none of the tests opens
        // the units.
        std::unique_ptr<GUI::ControllerC> screen(item == IT_Jobs     ? new JobsControllerC
                                                 : item == IT_Points ? CreatePointsController()
                                                 : item == IT_Files
                                                     ? static_cast<GUI::ControllerC*>(new FilesControllerC)
                                                     : new UnitsControllerC);
        // The qualification is needed because the Open of this class hides the inherited one. The
        // item id also serves as the id of the screen.
        ControllerC::Open(item, std::move(screen));
    }
};

}  // namespace

void TellMissingJob()
{
    const StringC name = AppSystemInfoC::Instance()->GetJobName(AppSystemInfoC::JM_MeasJob);
    // Without a name nothing has been chosen, so the text asks for a choice; with one, the message
    // names the job that is missing.
    GUI::ShowInfoText(name.IsEmpty() ? StringC(0, HT_ChooseMeasurementJob)
                                     : L"The job \"" + name +
                                           L"\" is not found or damaged. Put in its card, or choose another job.");
}

void HomeAppC::OnInitApplication()
{
    AddController(1, new HomeControllerC(m_applications), true);
}

bool HomeAppC::ConfirmClose(int)
{
    // Refuses whatever the exit code, since this application lies under all others.
    return false;
}

}  // namespace VLR
