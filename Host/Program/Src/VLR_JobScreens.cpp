#include "VLR_JobScreens.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DatabaseListIterator.h"
#include "ABL_JobManagementController.h"
#include "API_HostTexts.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ListDynCtrl.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TableDialog.h"
#include "ODM_DbDatabase.h"

namespace VLR {
namespace {

using ABL::AppSystemInfoC;

constexpr unsigned USER_DEVICES = AppSystemInfoC::eInternalMemory | AppSystemInfoC::eSDCard | AppSystemInfoC::eUSBStick;

bool OpenJob(const ODM::DbDatabaseInfoC& info, AppSystemInfoC::eDevicesT device)
{
    if (AppSystemInfoC::Instance()->ActivateJob(&info, device, AppSystemInfoC::JM_MeasJob)) {
        return true;
    }
    StringC text;
    text.Format(StringC(0, HT_JobNotOpened), info.GetJobName());
    GUI::ShowInfoText(text);
    return false;
}

class NewJobControllerC : public GUI::ControllerC {
public:
    /// @param model the job that lends its codes and its coordinate system
    NewJobControllerC(const ODM::DbDatabaseInfoC& model, AppSystemInfoC::eDevicesT device)
        : m_model(model),
          m_device(device),
          m_pName(new GUI::ComboLineCtrlC(1, L"Name", GUI::IC_String)),
          m_pDescription(new GUI::ComboLineCtrlC(2, L"Description", GUI::IC_String))
    {
        SetTitle(L"New job");
        SetKey(0, L"Make");
        m_pName->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_FileName);
        m_pName->GetStringInputCtrl()->SetCharsCountMax(ODM::DbJobC::MAX_JOB_NAME_SIZE);
        m_pDescription->SetEmptyAllowed(true);
        auto* dialog = new GUI::StandardDialogC;
        dialog->AddCtrl(m_pName);
        dialog->AddCtrl(m_pDescription);
        if (!m_model.GetJobName().IsEmpty()) {
            // Without a coordinate system the receiver's positions have no easting and northing.
            m_pTakeOver = new GUI::CheckBoxCtrlC(L"Codes and coordinate system as in " + m_model.GetJobName());
            m_pTakeOver->SetValue(true);
            dialog->AddCtrl(m_pTakeOver, 3);
        }
        AddDialog(1, dialog, true);
    }

    void OnF1Pressed() override
    {
        const StringC name = m_pName->GetStringInputCtrl()->GetString();
        if (name.IsEmpty()) {
            GUI::ShowInfoText(L"Give the job a name.");
            m_pName->SetFocus();
            return;
        }
        ABL::JobModelC job(AppSystemInfoC::GetDefaultDevice(), name);
        job.SetDescription(m_pDescription->GetStringInputCtrl()->GetString());
        if (m_pTakeOver != nullptr && m_pTakeOver->IsChecked()) {
            job.SetDefaultsJob(&m_model, m_device);
        }
        if (!ABL::JobManagementControllerC::CreateNewJob(&job)) {
            GUI::ShowInfoText(L"The job \"" + name + L"\" cannot be made. Is there one of that name?");
            m_pName->SetFocus();
        } else if (OpenJob(job.GetDBInfo(), job.GetDevice())) {
            Close(EC_KEY_CONT);
        }
    }

private:
    ODM::DbDatabaseInfoC m_model;
    AppSystemInfoC::eDevicesT m_device;
    GUI::ComboLineCtrlC* m_pName;
    GUI::ComboLineCtrlC* m_pDescription;
    GUI::CheckBoxCtrlC* m_pTakeOver = nullptr;
};

}  // namespace

JobsControllerC::JobsControllerC() : m_pList(new GUI::ListDynCtrlC)
{
    SetTitle(L"Jobs");
    SetKey(0, L"Open");
    SetKey(1, L"New");
    SetKey(2, L"Close job");
    auto* jobs = new ABL::DatabaseListIteratorC(USER_DEVICES, ODM::DbJobC::SK_Survey);
    jobs->Search(AppSystemInfoC::Instance()->GetJobName(AppSystemInfoC::JM_MeasJob));
    m_pList->AddCol(L"Job", 0);
    m_pList->SetIterator(jobs, true);
    AddDialog(1, new GUI::TableDialogC(m_pList), true);
}

void JobsControllerC::OnF1Pressed()
{
    const auto* jobs = static_cast<ABL::DatabaseListIteratorC*>(m_pList->GetIterator());
    if (const ODM::DbDatabaseInfoC* info = jobs->GetInfo(); info != nullptr && OpenJob(*info, jobs->GetDevice())) {
        Close(EC_KEY_CONT);
    }
}

void JobsControllerC::OnF2Pressed()
{
    const auto* jobs = static_cast<ABL::DatabaseListIteratorC*>(m_pList->GetIterator());
    const ODM::DbDatabaseInfoC* chosen = jobs->GetInfo();
    AddController(1, new NewJobControllerC(chosen != nullptr ? *chosen : ODM::DbDatabaseInfoC(), jobs->GetDevice()));
    SetActiveController(1, true);
}

void JobsControllerC::OnF3Pressed()
{
    if (AppSystemInfoC::Instance()->ActivateJob(nullptr, AppSystemInfoC::eNone, AppSystemInfoC::JM_MeasJob)) {
        Close(EC_KEY_CONT);
    } else {
        GUI::ShowInfoText(L"An application uses the job.");
    }
}

void JobsControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    ControllerC::OnActiveControllerClosed(id, exitCode);
    if (exitCode == EC_KEY_CONT) {
        Close(EC_KEY_CONT);  // the new job is open
    }
}

}  // namespace VLR
