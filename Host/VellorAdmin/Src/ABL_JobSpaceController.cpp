/*
 * Lets the user choose the jobs to work with, on tabbed pages or on a small page for the data job
 * alone, and activates them on F1. The table JOB_LINES says which page holds which job mode, and
 * each page keeps a JobBoxT per line with the list and whether a job was active. Choosing a
 * measurement job preselects the jobs that go with it. On F1 the choices are checked, then
 * activated, and only then is the data job's grid compared, since that needs open databases.
 */
#include "ABL_JobSpaceController.h"

#include "ABL_ControlJobs.h"
#include "ABL_CoordinateSystem.h"
#include "ABL_JobComboBox.h"
#include "ABL_UserSwitch.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TextCtrl.h"
#include "ODM_DbApplication.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbDatabaseInfo.h"
#include "ODM_DbError.h"
#include "ODM_DbJob.h"

namespace ABL {
namespace {

struct JobLineT {
    // Index of the tab, counted from 0 as the controller adds them.
    int m_iPage;
    AppSystemInfoC::JobModeT m_mode;
    int m_iLabel;
    int m_iSubKind;  ///< of ODM::DbJobC; 0 = all
};

// The lines of a page appear in this order. A page other than the first takes its title from its
// first line here, so each page number up to the last needs an entry.
constexpr JobLineT JOB_LINES[] = {{0, AppSystemInfoC::JM_MeasJob, HT_MeasurementJob, ODM::DbJobC::SK_Survey},
                                  {0, AppSystemInfoC::JM_DataJob, HT_DataJob, 0},
                                  {1, AppSystemInfoC::JM_DtmJob, HT_DtmJob, 0},
                                  {2, AppSystemInfoC::JM_RoadJob, HT_RoadJob, ODM::DbJobC::SK_Road},
                                  {3, AppSystemInfoC::JM_RailJob, HT_RailJob, ODM::DbJobC::SK_Rail},
                                  {4, AppSystemInfoC::JM_TunnelJob, HT_TunnelJob, ODM::DbJobC::SK_Tunnel}};

/// A line of the screen.
struct JobBoxT {
    AppSystemInfoC::JobModeT m_mode;
    JobComboBoxC* m_pBox;
    bool m_bHadJob = false;  ///< none is a choice then; beside a card that is out it only says what can't be shown
};

/// The jobs of one page. Knows by itself what it is for, because applications remove pages before it.
class JobPageC : public GUI::StandardDialogC {
public:
    explicit JobPageC(int page)
    {
        for (const JobLineT& definition : JOB_LINES) {
            if (definition.m_iPage == page) {
                // The job mode serves as the control's id; SelectJobsOf and OnUserEvent find the
                // line by it.
                auto* line =
                    new GUI::ComboLineCtrlC(definition.m_mode, StringC(0, definition.m_iLabel), GUI::IC_ComboBoxDyn);
                // There is no entry for none among measurement jobs, because work can't go on
                // without one.
                auto* box = new JobComboBoxC(definition.m_iSubKind, definition.m_mode != AppSystemInfoC::JM_MeasJob);
                line->SetInputCtrl(box, GUI::IC_ComboBoxDyn);
                AddCtrl(line);
                m_boxes.push_back({definition.m_mode, box});
            }
        }
    }

    void SelectActiveJobs()
    {
        AppSystemInfoC* system = AppSystemInfoC::Instance();
        for (JobBoxT& box : m_boxes) {
            // A job that is active but not found in the list, say on a card taken out, counts as
            // none. A later choice of none then leaves it active.
            box.m_bHadJob = box.m_pBox->Select(system->GetJobName(box.m_mode), system->GetJobDevice(box.m_mode));
        }
    }

    /// That come with this one, unless the user has chosen others.
    void SelectJobsOf(const AppSystemInfoC::JobIdT& job)
    {
        for (JobBoxT& box : m_boxes) {
            const auto& line = static_cast<const GUI::BaseCtrlC&>(*GetCtrl(box.m_mode));
            // The measurement job is what the user just chose, and a line with input of its own
            // keeps it. The remaining lines follow the new job, even to none if nothing goes with
            // it.
            if (box.m_mode != AppSystemInfoC::JM_MeasJob && !line.HasOtherInput()) {
                const auto [name, device] = ControlJobsC::FindFor(job, box.m_mode);
                box.m_bHadJob = box.m_pBox->Select(name, device);
            }
        }
    }

    std::vector<JobBoxT> m_boxes;
};

GUI::TabbedDialogC& GetTabs(const JobSpaceControllerC& controller)
{
    return static_cast<GUI::TabbedDialogC&>(*controller.GetDialog(JobSpaceControllerC::DLG_Tabs));
}

std::vector<JobPageC*> GetPages(const JobSpaceControllerC& controller)
{
    // Pages of other kinds and hidden tabs are passed over, so a job the user can't see is neither
    // asked for nor activated.
    std::vector<JobPageC*> pages;
    const GUI::TabbedDialogC& tabs = GetTabs(controller);
    for (int index = 0; index < tabs.GetPageCount(); ++index) {
        if (auto* page = dynamic_cast<JobPageC*>(tabs.GetPage(index)); page != nullptr && tabs.IsTabVisible(index)) {
            pages.push_back(page);
        }
    }
    return pages;
}

/// Null for what the application doesn't offer.
JobBoxT* FindBox(const JobSpaceControllerC& controller, AppSystemInfoC::JobModeT mode)
{
    for (JobPageC* const page : GetPages(controller)) {
        const auto box = std::ranges::find(page->m_boxes, mode, &JobBoxT::m_mode);
        if (box != page->m_boxes.end()) {
            // Points into the page's own list, so it is good as long as the page lives and its
            // lines stay the same.
            return &*box;
        }
    }
    return nullptr;
}

// Returns false in every case, so that callers can show the message and fail in one statement. The
// text's number is also the id of the message.
bool Refuse(int text, const StringC& name = StringC())
{
    GUI::ShowMessageBox(GUI::MessageDialogC::MT_Error, static_cast<unsigned>(text), GUI::FormatText(0, text, name),
                        GUI::MessageDialogC::MBR_Ok);
    return false;
}

bool ActivateChoice(JobBoxT& box)
{
    const ODM::DbDatabaseInfoC* info = box.m_pBox->GetSelectedDbInfo();
    // None before and none now: there is nothing to activate or to close.
    if (info == nullptr && !box.m_bHadJob) {
        return true;
    }
    // A null info reaches this point only where a job was there before; it asks to give that job
    // up. A failure is then told with the name of the job still active, otherwise with the name of
    // the chosen one.
    if (!JobComboBoxC::ActivateJob(info, box.m_pBox->GetSelectedDevice(), box.m_mode)) {
        return info != nullptr ? Refuse(HT_JobNotOpened, info->GetJobName())
                               : Refuse(HT_JobInUse, AppSystemInfoC::Instance()->GetJobName(box.m_mode));
    }
    // Kept up to date for a second F1 on the same screen, for example after the grid check has
    // refused.
    box.m_bHadJob = info != nullptr;
    return true;
}

}  // namespace

JobSpaceCheckC::JobSpaceCheckC()
    : m_bNeeded(UserSwitchC::IsOn(UserSwitchC::US_AskForJobs) || GetMeasurementJob() == nullptr)
{
}

void JobSpaceCheckC::SetAlwaysAsk(bool on)
{
    UserSwitchC::Set(UserSwitchC::US_AskForJobs, on);
}

JobSpaceControllerC::JobSpaceControllerC(int applicationId)
{
    m_bDataJobNeeded = applicationId == ODM::DbApplicationC::AT_StructuralSteel;
    m_bOnlyHeights = applicationId == ODM::DbApplicationC::AT_Heightrun;
    SetTitle(StringC(0, HT_Jobs));
    auto* tabs = new GUI::TabbedDialogC;
    // Without an application, id 0, the last page, which is for tunnel jobs, is left out.
    const int pages = applicationId != 0 ? 5 : 4;
    for (int page = 0; page < pages; ++page) {
        tabs->AddPage(
            new JobPageC(page),
            StringC(0, page == 0 ? HT_Jobs : std::ranges::find(JOB_LINES, page, &JobLineT::m_iPage)->m_iLabel));
    }
    AddDialog(DLG_Tabs, tabs, true);
}

void JobSpaceControllerC::OnInitController()
{
    // Only the first call fills the pages. A later one, such as on the way back to this screen,
    // would overwrite what the user has chosen meanwhile.
    if (std::exchange(m_bFilled, true)) {
        return;
    }
    SetKey(F1, StringC(0, HT_Continue));
    std::ranges::for_each(GetPages(*this), &JobPageC::SelectActiveJobs);
}

void JobSpaceControllerC::OnUserEvent(int event, int ctrlId)
{
    if (event == EV_Chosen && ctrlId == AppSystemInfoC::JM_MeasJob) {
        // The list of measurement jobs has no entry for none, so a choice there names a job.
        const JobComboBoxC& measured = *FindBox(*this, AppSystemInfoC::JM_MeasJob)->m_pBox;
        const AppSystemInfoC::JobIdT job{measured.GetSelectedDbInfo()->GetJobName(), measured.GetSelectedDevice()};
        for (JobPageC* const page : GetPages(*this)) {
            page->SelectJobsOf(job);
        }
    }
    ControllerC::OnUserEvent(event, ctrlId);
}

void JobSpaceControllerC::OnF1Pressed()
{
    // An application may have removed the data job's page; its grid is then no matter for this
    // screen.
    const bool isOffered = FindBox(*this, AppSystemInfoC::JM_DataJob) != nullptr;
    // The order counts: ConfirmControlJob compares the databases that ActivateJobs has just made
    // active. If the grids differ, the jobs stay active and the screen stays open for another
    // choice.
    if (ActivateJobs() && (m_bOnlyHeights || !isOffered || ConfirmControlJob())) {
        Close(EC_KEY_CONT);
    }
}

/// Asks for what is missing first, so that a refusal changes nothing.
bool JobSpaceControllerC::ActivateJobs()
{
    const std::vector<JobPageC*> pages = GetPages(*this);
    for (const JobPageC* page : pages) {
        for (const JobBoxT& box : page->m_boxes) {
            const bool isMeasurement = box.m_mode == AppSystemInfoC::JM_MeasJob;
            // The data job is a must only for the application that set m_bDataJobNeeded; the other
            // modes may stay empty.
            const bool isNeeded = isMeasurement || (box.m_mode == AppSystemInfoC::JM_DataJob && m_bDataJobNeeded);
            if (isNeeded && box.m_pBox->GetSelectedDbInfo() == nullptr) {
                return Refuse(isMeasurement ? HT_ChooseMeasurementJob : HT_ChooseDataJob);
            }
        }
    }
    // Ends at the first job that can't be activated. Boxes done before it have their m_bHadJob set
    // already, so another try starts from the true state.
    return std::ranges::all_of(pages,
                               [](JobPageC* page) { return std::ranges::all_of(page->m_boxes, ActivateChoice); });
}

bool DoesJobFit(AppSystemInfoC::JobModeT mode)
{
    const ODM::DbDatabaseC* const measured = GetMeasurementJob();
    const ODM::DbDatabaseC* const other = AppSystemInfoC::Instance()->GetJobDatabase(mode);
    try {
        // A job that isn't open can't contradict the other, so it counts as fitting.
        return measured == nullptr || other == nullptr || IsSameGrid(*measured, *other);
    } catch (const ODM::DbErrorC&) {  // whoever reads it will tell
        return true;
    }
}

bool ConfirmControlJob()
{
    if (DoesControlJobFit()) {
        return true;
    }
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    GUI::ShowMessageBox(GUI::MessageDialogC::MT_Error, HT_ControlJobUnfit,
                        GUI::FormatText(0, HT_ControlJobUnfit, jobs->GetJobName(AppSystemInfoC::JM_DataJob),
                                        jobs->GetJobName(AppSystemInfoC::JM_MeasJob)),
                        GUI::MessageDialogC::MBR_Ok);
    return false;
}

class ControlJobControllerC::PageC : public GUI::StandardDialogC {
public:
    // The line has id 1 and the reason, if there is one, id 2 above it.
    explicit PageC(const StringC& reason)
    {
        if (!reason.IsEmpty()) {
            AddCtrl(new GUI::TextCtrlC(reason), 2);
        }
        auto* line = new GUI::ComboLineCtrlC(1, StringC(0, HT_DataJob), GUI::IC_ComboBoxDyn);
        line->SetInputCtrl(m_box.m_pBox, GUI::IC_ComboBoxDyn);
        AddCtrl(line);
        AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
        m_box.m_bHadJob = m_box.m_pBox->Select(jobs->GetJobName(m_box.m_mode), jobs->GetJobDevice(m_box.m_mode));
    }

    // Built before the constructor's body runs, which hands this list to the line.
    JobBoxT m_box{AppSystemInfoC::JM_DataJob, new JobComboBoxC(0, true)};
};

ControlJobControllerC::ControlJobControllerC(const StringC& reason) : m_pPage(new PageC(reason))
{
    SetTitle(StringC(0, HT_DataJob));
    SetKey(F1, StringC(0, HT_Continue));
    AddDialog(1, m_pPage, true);
}

void ControlJobControllerC::OnF1Pressed()
{
    // Choosing none is allowed here and closes the screen as well. The grid is not compared at
    // this point.
    if (ActivateChoice(m_pPage->m_box)) {
        Close(EC_KEY_CONT);
    }
}

void AskForControlJob(GUI::AppBaseC& parent, int id, const StringC& reason)
{
    // A controller left under this id from an earlier question goes first, so that the new one can
    // take the id.
    parent.RemoveController(id);
    parent.Open(id, std::make_unique<ControlJobControllerC>(reason));
}

}  // namespace ABL
