/*
 * Offers the jobs on the user's storage devices in a drop-down list and turns the choice into
 * database info and a device. The choice lives in the list iterator, which Select sets by name and
 * device and the getters read. ApplySelection passes that choice on to ActivateJob, which other
 * screens also call with a mode of their own.
 */
#include "ABL_JobComboBox.h"

#include "ABL_DatabaseListIterator.h"

namespace ABL {
namespace {
constexpr unsigned USER_DEVICES = AppSystemInfoC::eInternalMemory | AppSystemInfoC::eSDCard | AppSystemInfoC::eUSBStick;
}

JobComboBoxC::JobComboBoxC(int subKind, bool offerNone) : m_iSubKind(subKind), m_bOfferNone(offerNone) {}

GUI::ListIteratorC* JobComboBoxC::CreateListIterator()
{
    return new DatabaseListIteratorC(USER_DEVICES, m_iSubKind, m_bOfferNone);
}

const DatabaseListIteratorC* JobComboBoxC::GetJobs() const
{
    // The downcast holds because CreateListIterator makes no other kind of iterator.
    return static_cast<const DatabaseListIteratorC*>(const_cast<JobComboBoxC*>(this)->GetListIterator());
}

bool JobComboBoxC::Select(const StringC& name, AppSystemInfoC::eDevicesT device)
{
    auto* jobs = static_cast<DatabaseListIteratorC*>(GetListIterator());
    const bool isThere = jobs->Choose(name, device);
    if (!isThere) {
        jobs->Reset();  // to the entry for none
        // A list without that entry needs SelectNone, so that a job not found yields null info and
        // not another job.
        if (!m_bOfferNone) {
            jobs->SelectNone();
        }
    }
    UpdateShownText();
    return isThere;
}

const ODM::DbDatabaseInfoC* JobComboBoxC::GetSelectedDbInfo() const
{
    return GetJobs()->IsNoneSelected() ? nullptr : GetJobs()->GetInfo();
}

AppSystemInfoC::eDevicesT JobComboBoxC::GetSelectedDevice() const
{
    return GetJobs()->IsNoneSelected() ? AppSystemInfoC::eNone : GetJobs()->GetDevice();
}

bool JobComboBoxC::ApplySelection()
{
    // With nothing chosen this returns false and leaves the active data job alone.
    return GetSelectedDbInfo() != nullptr &&
           ActivateJob(GetSelectedDbInfo(), GetSelectedDevice(), AppSystemInfoC::JM_DataJob);
}

bool JobComboBoxC::ActivateJob(const ODM::DbDatabaseInfoC* info, AppSystemInfoC::eDevicesT device,
                               AppSystemInfoC::JobModeT mode)
{
    return AppSystemInfoC::Instance()->ActivateJob(info, device, mode);
}

JobComboLineC::JobComboLineC(int) : ComboLineCtrlC(GUI::IC_ComboBoxDyn), m_pBox(new JobComboBoxC)
{
    SetInputCtrl(m_pBox, GUI::IC_ComboBoxDyn);
}

}  // namespace ABL
