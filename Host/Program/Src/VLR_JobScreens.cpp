/*
 * Lets the user open, make and close the job that is measured into, and choose the control job
 * that goes with it. The list and JobsControllerC share one iterator: the list shows its rows, the
 * controller reads the selection from it. Opening a job, directly or through the dialog for a new
 * one, leads to LeaveWithJob, which closes the screen at once if the control job fits and asks for
 * another otherwise. The answers of these child dialogs come back in OnActiveControllerClosed,
 * where m_bLeaving tells whether the question was part of leaving.
 */
#include "VLR_JobScreens.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_ApplicationManager.h"
#include "ABL_DatabaseListIterator.h"
#include "ABL_JobComboBox.h"
#include "ABL_JobHelper.h"
#include "ABL_JobManagementController.h"
#include "ABL_JobSpaceController.h"
#include "ABL_MemoryDeviceCtrl.h"
#include "API_HostTexts.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_Format.h"
#include "GUI_ListDynCtrl.h"
#include "GUI_ListRow.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TableDialog.h"
#include "ODM_DbDatabase.h"

namespace VLR {
namespace {

using ABL::AppSystemInfoC;

// One mask for both the list of jobs and the choice of a control job, so that the two offer the
// same devices.
constexpr unsigned USER_DEVICES = AppSystemInfoC::eInternalMemory | AppSystemInfoC::eSDCard | AppSystemInfoC::eUSBStick;

/// Jobs with their devices: a copy on the card has the same name.
class JobListC : public GUI::ListDynCtrlC {
public:
    explicit JobListC(ABL::DatabaseListIteratorC* jobs)
    {
        AddCol(StringC(0, HT_Job), CO_Name);
        AddCol(StringC(0, HT_Device), CO_Device);
        // From here on the list holds the iterator; JobsControllerC keeps a plain pointer to it.
        SetIterator(jobs, true);
    }

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override
    {
        // The cast rests on the constructor, which takes no other kind of iterator.
        const auto* jobs = static_cast<const ABL::DatabaseListIteratorC*>(list);
        return row->SetItemText(CO_Name, jobs->GetInfo()->GetJobName()) &&
               row->SetItemText(CO_Device, ABL::MemoryDeviceCtrlC::GetDeviceName(jobs->GetDevice()));
    }

private:
    enum ColumnT { CO_Name, CO_Device };
};

// Hands isOpened through, so that callers can show the message and decide in one condition.
bool TellUnlessOpened(bool isOpened, const ODM::DbDatabaseInfoC& info)
{
    if (!isOpened) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_JobNotOpened, info.GetJobName()));
    }
    return isOpened;
}

// Makes the job the one for measuring. On failure the user has already been told when this returns
// false, so callers just stay where they are.
bool OpenJob(const ODM::DbDatabaseInfoC& info, AppSystemInfoC::eDevicesT device)
{
    return TellUnlessOpened(AppSystemInfoC::Instance()->ActivateJob(&info, device, AppSystemInfoC::JM_MeasJob), info);
}

/// The control job of a job that isn't there yet, first of all itself.
class NewControlJobC : public ABL::JobComboBoxC {
public:
    GUI::ListIteratorC* CreateListIterator() override { return new JobsC(USER_DEVICES, 0, true); }

private:
    class JobsC : public ABL::DatabaseListIteratorC {
        using DatabaseListIteratorC::DatabaseListIteratorC;
        StringC GetRowText(int row) const override
        {
            // Only the text of row 0 is replaced. If the choice yields no database info,
            // OnF1Pressed of the dialog takes the new job itself as control job.
            return row == 0 ? StringC(L"This new job") : DatabaseListIteratorC::GetRowText(row);
        }
    };
};

// Asks for name, description, place and control job. It closes with EC_KEY_CONT only after the new
// job was made and opened; JobsControllerC relies on that code to go on with LeaveWithJob.
class NewJobControllerC : public GUI::ControllerC {
public:
    /// @param model the job that lends its codes and its coordinate system
    NewJobControllerC(const ODM::DbDatabaseInfoC& model, AppSystemInfoC::eDevicesT device)
        : m_model(model),
          m_device(device),
          m_pName(new GUI::ComboLineCtrlC(1, L"Name", GUI::IC_String)),
          m_pDescription(new GUI::ComboLineCtrlC(2, L"Description", GUI::IC_String)),
          m_pControlJob(new NewControlJobC),
          m_pPlace(new ABL::MemoryDeviceCtrlC)
    {
        SetTitle(L"New job");
        SetKey(F1, L"Make");
        m_pName->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_FileName);
        m_pName->GetStringInputCtrl()->SetCharsCountMax(ODM::DbJobC::MAX_JOB_NAME_SIZE);
        m_pDescription->SetEmptyAllowed(true);
        auto* dialog = new GUI::StandardDialogC;
        dialog->AddCtrl(m_pName);
        dialog->AddCtrl(m_pDescription);
        // An empty name means that no job was chosen in the list. Then there is nothing to take
        // over, the check box is never made, and m_pTakeOver stays null.
        if (!m_model.GetJobName().IsEmpty()) {
            // Without a coordinate system the receiver's positions have no easting and northing.
            m_pTakeOver = new GUI::CheckBoxCtrlC(L"Codes and coordinate system as in " + m_model.GetJobName());
            m_pTakeOver->SetValue(true);
            dialog->AddCtrl(m_pTakeOver, 3);
        }
        dialog->AddCtrl(m_pPlace, 4);
        auto* control = new GUI::ComboLineCtrlC(5, StringC(0, HT_DataJob), GUI::IC_ComboBoxDyn);
        control->SetInputCtrl(m_pControlJob, GUI::IC_ComboBoxDyn);
        dialog->AddCtrl(control);
        AddDialog(1, dialog, true);
    }

    void OnF1Pressed() override
    {
        StringC name = m_pName->GetStringInputCtrl()->GetString();
        name.Trim();  // keyboards on the screen add a blank to each word
        if (name.IsEmpty()) {
            GUI::ShowInfoText(L"Give the job a name.");
            m_pName->SetFocus();
            return;
        }
        ABL::JobModelC job(m_pPlace->GetSelectedDevice(), name);
        job.SetDescription(m_pDescription->GetStringInputCtrl()->GetString());
        if (m_pTakeOver != nullptr && m_pTakeOver->IsChecked()) {
            // The model is opened before anything is made, so if it cannot be opened, for example
            // because its card is out, no half-finished new job is left behind.
            if (!TellUnlessOpened(ABL::JobHelperC().Open(&m_model, m_device) != nullptr, m_model)) {
                return;
            }
            job.SetDefaultsJob(&m_model, m_device);
        }
        if (!ABL::JobManagementControllerC::CreateNewJob(&job)) {
            GUI::ShowInfoText(L"The job \"" + name +
                              L"\" cannot be made. Is there one of that name, or is the device full or taken out?");
            // The dialog stays open with what was entered, and the user can try another name.
            m_pName->SetFocus();
        } else if (OpenJob(job.GetDBInfo(), job.GetDevice())) {
            const ODM::DbDatabaseInfoC* const control = m_pControlJob->GetSelectedDbInfo();
            AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
            // OpenJob has to come before this: only then does GetJobId with JM_MeasJob give the
            // new job, which serves as its own control job when no other was chosen.
            jobs->ActivateJob(control != nullptr
                                  ? AppSystemInfoC::JobIdT{control->GetJobName(), m_pControlJob->GetSelectedDevice()}
                                  : jobs->GetJobId(AppSystemInfoC::JM_MeasJob),
                              AppSystemInfoC::JM_DataJob);
            Close(EC_KEY_CONT);
        }
    }

private:
    // A copy, because the info passed in belongs to the iterator of the list, and ReadAgain may
    // refresh that while this dialog is open.
    ODM::DbDatabaseInfoC m_model;
    AppSystemInfoC::eDevicesT m_device;
    GUI::ComboLineCtrlC* m_pName;
    GUI::ComboLineCtrlC* m_pDescription;
    // Null when there is no model; check before use.
    GUI::CheckBoxCtrlC* m_pTakeOver = nullptr;
    NewControlJobC* m_pControlJob;
    ABL::MemoryDeviceCtrlC* m_pPlace;
};

}  // namespace

// The list is built from m_pJobs, so m_pJobs must stay declared before m_pList in the class.
JobsControllerC::JobsControllerC()
    : m_pJobs(new ABL::DatabaseListIteratorC(USER_DEVICES, ODM::DbJobC::SK_Survey)), m_pList(new JobListC(m_pJobs))
{
    SetTitle(L"Jobs");
    SetKey(F1, L"Open");
    SetKey(F2, L"New");
    SetKey(F3, L"Close job");
    SetKey(F4, StringC(0, HT_DataJob));
    ChooseJobInUse();
    AddDialog(1, new GUI::TableDialogC(m_pList), true);
    // Attached last, when the iterator and the list that ReadAgain uses are both in place.
    m_jobsObserver.Attach(ABL::ApplicationManagerC::Instance()->GetSubject());
}

void JobsControllerC::ChooseJobInUse()
{
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    // Looks for name and device together, as a name alone may fit jobs on two devices.
    if (!m_pJobs->Choose(jobs->GetJobName(AppSystemInfoC::JM_MeasJob),
                         jobs->GetJobDevice(AppSystemInfoC::JM_MeasJob))) {
        m_pJobs->SelectNone();  // nobody measures into the first one by mistake
    }
}

/// A card was put in or taken out.
void JobsControllerC::ReadAgain()
{
    // A selection that survives the refresh is kept. If Refresh returns false or nothing is
    // selected, the selection goes back to the job in use, or to none.
    if (!m_pJobs->Refresh() || m_pJobs->IsNoneSelected()) {
        ChooseJobInUse();
    }
    m_pList->Refresh();
}

const ODM::DbDatabaseInfoC* JobsControllerC::GetChosen() const
{
    // The pointer belongs to the iterator, so callers use or copy it at once and don't keep it.
    return m_pJobs->IsNoneSelected() ? nullptr : m_pJobs->GetInfo();
}

void JobsControllerC::OnF1Pressed()
{
    const ODM::DbDatabaseInfoC* const info = GetChosen();
    if (info == nullptr) {
        GUI::ShowInfoText(StringC(0, HT_ChooseMeasurementJob));
    } else if (OpenJob(*info, m_pJobs->GetDevice())) {
        LeaveWithJob();
    }
}

/// The control job may lie in another grid.
void JobsControllerC::LeaveWithJob()
{
    // Called when the measuring job is already active, since the control job is compared with that
    // one.
    if (ABL::DoesControlJobFit()) {
        Close(EC_KEY_CONT);
        return;
    }
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    // Set before the question is asked: OnActiveControllerClosed needs it to tell this question
    // from the one that F4 asks.
    m_bLeaving = true;
    ABL::AskForControlJob(*this, CH_ControlJob,
                          GUI::FormatText(0, HT_ControlJobUnfit, jobs->GetJobName(AppSystemInfoC::JM_DataJob),
                                          jobs->GetJobName(AppSystemInfoC::JM_MeasJob)));
}

void JobsControllerC::OnF2Pressed()
{
    const ODM::DbDatabaseInfoC* const chosen = GetChosen();
    // Without a chosen job an empty info goes in, and the dialog leaves out the taking over. The
    // device passed along is then not used.
    Open(CH_New, std::make_unique<NewJobControllerC>(chosen != nullptr ? *chosen : ODM::DbDatabaseInfoC(),
                                                     m_pJobs->GetDevice()));
}

void JobsControllerC::OnF4Pressed()
{
    const AppSystemInfoC::JobIdT inUse = AppSystemInfoC::Instance()->GetJobId(AppSystemInfoC::JM_MeasJob);
    const ODM::DbDatabaseInfoC* const chosen = GetChosen();
    // F4 sets the control job for the job in use, not for the selected row, so the user is told
    // when the two differ. The device counts too: with "SITE" in use from the internal memory and
    // "SITE" on the card selected, the note appears.
    const bool isOther = chosen != nullptr && !inUse.m_strName.IsEmpty() &&
                         inUse != AppSystemInfoC::JobIdT{chosen->GetJobName(), m_pJobs->GetDevice()};
    ABL::AskForControlJob(*this, CH_ControlJob,
                          isOther ? L"For the job in use, \"" + inUse.m_strName + L"\"." : StringC());
}

void JobsControllerC::OnF3Pressed()
{
    // An empty id means no job for measuring. It can be refused while the job is needed.
    if (AppSystemInfoC::Instance()->ActivateJob({}, AppSystemInfoC::JM_MeasJob)) {
        ODM::DbDatabaseC::WriteBackAll();  // it may go on serving as terrain model, and its file is copied now
        Close(EC_KEY_CONT);
    } else {
        GUI::ShowInfoText(L"An application uses the job.");
    }
}

void JobsControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // The base class goes first, as Close below ends this controller.
    ControllerC::OnActiveControllerClosed(id, exitCode);
    if (id == CH_New && exitCode == EC_KEY_CONT) {
        LeaveWithJob();
    } else if (id == CH_ControlJob && m_bLeaving) {
        // Closes whatever the exit code was: the measuring job is open already, even if the user
        // left the question without choosing. After F4 the flag is false and the list stays.
        Close(EC_KEY_CONT);
    }
}

}  // namespace VLR
