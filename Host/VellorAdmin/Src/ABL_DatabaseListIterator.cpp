/*
 * Lists the jobs found on the chosen memory devices, sorted by name, optionally with a row for
 * none on top. The constructor and SetDevices both go through Refresh, which rebuilds the rows and
 * then looks for the job that was selected before.
 */
#include "ABL_DatabaseListIterator.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "ODM_DbConnection.h"

#include <algorithm>

namespace ABL {

DatabaseListIteratorC::DatabaseListIteratorC(unsigned devices, int subKind, bool offerNone)
    : m_uDevices(devices), m_iSubKind(subKind), m_bOfferNone(offerNone)
{
    Refresh();
}

void DatabaseListIteratorC::SetDevices(unsigned devices)
{
    m_uDevices = devices;
    Refresh();
}

bool DatabaseListIteratorC::Refresh()
{
    // Copied before the rows are cleared, because GetInfo points into them.
    const StringC current = GetInfo() != nullptr ? GetInfo()->GetJobName() : StringC();
    const AppSystemInfoC::eDevicesT device = GetDevice();
    m_rows.clear();
    for (const unsigned place : CPI::SensorC::Devices) {
        StringC folder;
        ODM::DbConnectionC jobs;
        // A device that is not asked for, has no path or cannot be opened is skipped without an
        // error.
        if ((m_uDevices & place) == 0 || CPI::Sensor()->GetPath(place, CPI::SensorC::ftAddJobs, folder) != CPI::RC_OK ||
            !jobs.Open(folder)) {
            continue;
        }
        for (const ODM::DbDatabaseInfoC& info : jobs.GetDatabases()) {
            if (m_iSubKind == 0 || info.GetSubKind() == m_iSubKind) {
                m_rows.push_back({info.GetJobName(), info, static_cast<AppSystemInfoC::eDevicesT>(place)});
            }
        }
    }
    // Stable, so equal names keep the order of the devices, and they end up next to each other for
    // the loop below.
    std::ranges::stable_sort(m_rows,
                             [](const RowT& a, const RowT& b) { return a.m_strText.CompareNoCase(b.m_strText) < 0; });
    for (std::size_t row = 1; row < m_rows.size(); ++row) {
        // Compares the plain job names, since the text above may already carry a device. Of three
        // jobs named Site, the first stays Site and the other two get their device added.
        if (m_rows[row].m_info.GetJobName().CompareNoCase(m_rows[row - 1].m_info.GetJobName()) == 0) {
            m_rows[row].m_strText += L" (" + MemoryDeviceCtrlC::GetDeviceName(m_rows[row].m_device) + L")";
        }
    }
    // Inserted last, so it is neither sorted in nor compared.
    if (m_bOfferNone) {
        m_rows.insert(m_rows.begin(), {StringC(0, HT_None), ODM::DbDatabaseInfoC(), AppSystemInfoC::eNone});
    }
    const int row = Find(current, device);
    SetRow(row);
    return row >= 0;
}

int DatabaseListIteratorC::Find(const StringC& name, AppSystemInfoC::eDevicesT device) const
{
    const auto found = std::ranges::find_if(m_rows, [&](const RowT& row) {
        return row.m_device == device && row.m_info.GetJobName().CompareNoCase(name) == 0;
    });
    return found != m_rows.end() ? static_cast<int>(found - m_rows.begin()) : -1;
}

bool DatabaseListIteratorC::Choose(const StringC& name, AppSystemInfoC::eDevicesT device)
{
    return device != AppSystemInfoC::eNone && ChooseRow(Find(name, device));
}

// Null without a row or on the row for none; otherwise valid until the next Refresh.
const ODM::DbDatabaseInfoC* DatabaseListIteratorC::GetInfo() const
{
    return GetDevice() != AppSystemInfoC::eNone ? &m_rows[static_cast<std::size_t>(GetRow())].m_info : nullptr;
}

AppSystemInfoC::eDevicesT DatabaseListIteratorC::GetDevice() const
{
    return GetRow() >= 0 ? m_rows[static_cast<std::size_t>(GetRow())].m_device : AppSystemInfoC::eNone;
}

}  // namespace ABL
