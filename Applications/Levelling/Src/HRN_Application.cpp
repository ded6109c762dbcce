/*
 * Leads the user through the screens for levelling: jobs, welcome, choosing or editing a line,
 * settings, first backsight and survey. When a screen closes, one of the two closed handlers picks
 * the next from its id and exit code and opens it through Show, which first stores the session.
 * The screens share one model. OpenJobs has to run before ShowFirstScreen, which asks the line
 * list that OpenJobs creates.
 */
#include "HRN_Application.h"

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_LockActiveMeasSys.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "CPI_Record.h"
#include "GUI_Controller.h"
#include "GUI_ExitCode.h"
#include "GUI_TabbedDialog.h"
#include "HRN_Config.h"
#include "HRN_ConfigModel.h"
#include "HRN_EditLine.h"
#include "HRN_FirstBacksight.h"
#include "HRN_LineList.h"
#include "HRN_Model.h"
#include "HRN_SelectLine.h"
#include "HRN_Survey.h"
#include "HRN_Texts.h"
#include "HRN_Welcome.h"

// C linkage keeps the exported name free of C++ decoration, so that it can be looked up as it is
// written here.
extern "C" VELLOR_EXPORT int Start16007(int a, int b)
{
    return ABL::RunApplication(new HRN::HeightrunApplicationC, new ABL::DefaultExecuteTesterC, HRN::APPLICATION_ID, a,
                               b);
}

namespace HRN {
namespace {

// The settings have archive 1.
constexpr int STATE_ARCHIVE = 2;
// Loading and storing the session must use the same archive and version.
constexpr unsigned STATE_VERSION = 2;

const ABL::ApplicationCommandFactoryC<HeightrunApplicationC, APPLICATION_ID, 2, 0, 1, APPLICATION_ID,
                                      ABL::DefaultExecuteTesterC>
    g_factory;

}  // namespace

HeightrunApplicationC::HeightrunApplicationC() : ApplicationC(APPLICATION_ID)
{
    SetActivateListener(new ABL::LockActiveMeasSysC);
}

// Usable only after OnInitApplication has set the model; the cast relies on its being a ModelC.
ModelC& HeightrunApplicationC::GetHeightrunModel() const
{
    return static_cast<ModelC&>(*GetModel());
}

void HeightrunApplicationC::OnInitApplication()
{
    auto* config = new ConfigModelC;
    SetModel(new ModelC);
    GetHeightrunModel().SetConfigModel(config);
    VERIFY(AddController(CTL_Config, std::make_unique<ConfigControllerC>(config)));
    VERIFY(AddDialog(CTL_Welcome, new WelcomeDialogC(GetHeightrunModel())));
    // Must come before the first Show, which stores the session and would otherwise overwrite the
    // saved one with an unread one.
    CPI::LoadRecord(APPLICATION_ID, STATE_ARCHIVE, STATE_VERSION, GetHeightrunModel().m_session);
    // While a job is still to be chosen, opening the jobs and the first screen are left to
    // OnActiveControllerClosed.
    if (m_jobSpaceCheck.IsJobSpaceNeeded()) {
        Show(CTL_JobSpace);
    } else {
        OpenJobs();
        ShowFirstScreen();
    }
    ApplicationC::OnInitApplication();
}

bool HeightrunApplicationC::ConfirmClose(int)
{
    return GetHeightrunModel().GetStationBefore().Confirm();
}

void HeightrunApplicationC::OnApplicationClosed(int exitCode)
{
    // Comes before the session is written, so that anything it changes there is stored too.
    GetHeightrunModel().GetStationBefore().BringBack();
    WriteState();
    ApplicationC::OnApplicationClosed(exitCode);
}

void HeightrunApplicationC::WriteState() const
{
    CPI::StoreRecord(APPLICATION_ID, STATE_ARCHIVE, STATE_VERSION, GetHeightrunModel().m_session);
}

/// Also after the user has chosen other jobs: the lines are those of the measurement job.
void HeightrunApplicationC::OpenJobs()
{
    ModelC& model = GetHeightrunModel();
    VERIFY(model.GetMeasJobHelper().Open(ABL::JobHelperC::JUT_MeasJob) != nullptr);
    model.GetDataJobHelper().Open(ABL::JobHelperC::JUT_DataJob);
    // Made anew on each call, because the list reads from the database of the job opened just
    // above.
    model.SetLineList(std::make_shared<LineListIteratorC>(model.GetMeasJobDatabase()));
    model.ResumeStation();
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    RefreshKeys();
}

void HeightrunApplicationC::ShowFirstScreen()
{
    // Without lines there is nothing to choose from, so the welcome dialog is skipped and its
    // choice set as if the user had asked for a new line.
    if (GetHeightrunModel().GetLinesList()->IsEmpty()) {
        GetHeightrunModel().SetWelcomeChoice(ModelC::WC_NewLine);
        Show(CTL_Edit);
    } else {
        VERIFY(SetActiveDialog(CTL_Welcome, true));
    }
}

// Has no case for the settings, whose controller is added once at the start; an id not listed here
// gets the survey.
std::unique_ptr<GUI::ControllerC> HeightrunApplicationC::CreateController(int id)
{
    ModelC* const model = &GetHeightrunModel();
    switch (id) {
        case CTL_JobSpace: {
            constexpr int onlyJobs = 1;
            auto jobs = std::make_unique<ABL::JobSpaceControllerC>(APPLICATION_ID);
            auto* tabs = static_cast<GUI::TabbedDialogC*>(jobs->GetDialog(ABL::JobSpaceControllerC::DLG_Tabs));
            // Pages move up when one is removed, so the same index is removed until only the first
            // page is left: with three pages, twice.
            while (tabs->GetPageCount() > onlyJobs) {
                tabs->RemovePage(onlyJobs);
            }
            return jobs;
        }
        case CTL_SelectLine:
            return std::make_unique<SelectLineControllerC>(model);
        case CTL_Edit:
            return std::make_unique<EditLineControllerC>(model, true);
        case CTL_FirstBacksight:
            return std::make_unique<FirstBacksightControllerC>(model);
        default:
            return std::make_unique<SurveyControllerC>(model);
    }
}

void HeightrunApplicationC::Show(int id)
{
    WriteState();  // the next start may follow a power cut
    if (id == CTL_JobSpace) {
        RemoveKey(SHIFT_F1);  // the settings come back with the jobs
    }
    // Removing the old controller makes the screen start afresh. The settings have to stay, since
    // CreateController would make a survey in their place.
    if (id != CTL_Config) {
        RemoveController(id);
    }
    RunController(id);
}

void HeightrunApplicationC::OnSHF1Pressed()
{
    // The key is there only while jobs are open, so the settings cannot be opened over the choice
    // of jobs.
    if (GetKey(SHIFT_F1) != nullptr) {
        Show(CTL_Config);
    }
}

void HeightrunApplicationC::OnActiveDialogClosed(int, int exitCode)
{
    if (exitCode == EC_KEY_CONT) {
        Show(GetHeightrunModel().GetWelcomeChoice() == ModelC::WC_NewLine ? CTL_Edit : CTL_SelectLine);
    } else {
        LeaveFirstScreen(exitCode);
    }
}

// Escape goes back to the jobs if they are what is missing. Otherwise the application closes, and
// if that is refused the first screen has to be shown again, because the one just left is already
// gone.
void HeightrunApplicationC::LeaveFirstScreen(int exitCode)
{
    if (exitCode == EC_KEY_ESC && m_jobSpaceCheck.IsJobSpaceNeeded()) {
        Show(CTL_JobSpace);
    } else if (!Close(exitCode)) {
        ShowFirstScreen();
    }
}

void HeightrunApplicationC::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting means the same on every screen and is dealt with before the id is looked at.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    ModelC& model = GetHeightrunModel();
    const bool isConfirmed = exitCode == EC_KEY_CONT;
    switch (id) {
        case CTL_JobSpace:
            if (isConfirmed) {
                OpenJobs();
                ShowFirstScreen();
            } else {
                Close(exitCode);
            }
            break;
        case CTL_SelectLine:
            if (isConfirmed) {
                Show(model.HasNoResults() ? CTL_FirstBacksight : CTL_Survey);
            } else {
                VERIFY(SetActiveDialog(CTL_Welcome, true));
            }
            break;
        case CTL_Edit:
            if (isConfirmed) {
                model.SelectLine();
                // Tells the settings that they are a step on the way to the first backsight and
                // were not opened with the key.
                m_bConfigAfterEdit = true;
                Show(CTL_Config);
            } else if (!model.GetLinesList()->IsEmpty()) {
                VERIFY(SetActiveDialog(CTL_Welcome, true));
            } else {
                // With no lines the editor was itself the first screen, so there is no welcome
                // dialog to return to.
                LeaveFirstScreen(exitCode);
            }
            break;
        case CTL_FirstBacksight:
            Show(isConfirmed ? CTL_Survey : CTL_SelectLine);
            break;
        case CTL_Survey:
            // The survey may have changed what the list shows of the line.
            model.GetLinesList()->Refresh(true);
            // Leaving a line that still has no results leads one step back, to its first
            // backsight; all other ways out lead to the choice of lines.
            Show(!isConfirmed && model.HasNoResults() ? CTL_FirstBacksight : CTL_SelectLine);
            break;
        case CTL_Config:
            // Reads and clears the flag in one go. Settings opened with the key find it false and
            // start no other screen when they close.
            if (std::exchange(m_bConfigAfterEdit, false)) {
                Show(isConfirmed ? CTL_FirstBacksight : CTL_SelectLine);
            }
            break;
        default:
            break;
    }
}

}  // namespace HRN
