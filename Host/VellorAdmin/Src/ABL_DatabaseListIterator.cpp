#include "ABL_DatabaseListIterator.h"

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

void DatabaseListIteratorC::Refresh()
{
    const StringC current = GetElementStr();
    m_rows.clear();
    for (const unsigned device : CPI::SensorC::Devices) {
        StringC folder;
        ODM::DbConnectionC jobs;
        if ((m_uDevices & device) == 0 ||
            CPI::Sensor()->GetPath(device, CPI::SensorC::ftAddJobs, folder) != CPI::RC_OK || !jobs.Open(folder)) {
            continue;
        }
        for (const ODM::DbDatabaseInfoC& info : jobs.GetDatabases()) {
            if (m_iSubKind == 0 || info.GetSubKind() == m_iSubKind) {
                m_rows.push_back({info.GetJobName(), info, static_cast<AppSystemInfoC::eDevicesT>(device)});
            }
        }
    }
    std::ranges::stable_sort(m_rows,
                             [](const RowT& a, const RowT& b) { return a.m_strName.CompareNoCase(b.m_strName) < 0; });
    if (m_bOfferNone) {
        m_rows.insert(m_rows.begin(), {StringC(0, HT_None), ODM::DbDatabaseInfoC(), AppSystemInfoC::eNone});
    }
    Reset();
    for (int row = 0; row < CountRows(); ++row) {
        if (GetRowText(row) == current) {
            SetRow(row);
        }
    }
}

const ODM::DbDatabaseInfoC* DatabaseListIteratorC::GetInfo() const
{
    return GetDevice() != AppSystemInfoC::eNone ? &m_rows[static_cast<std::size_t>(GetRow())].m_info : nullptr;
}

AppSystemInfoC::eDevicesT DatabaseListIteratorC::GetDevice() const
{
    return GetRow() >= 0 ? m_rows[static_cast<std::size_t>(GetRow())].m_device : AppSystemInfoC::eNone;
}

}  // namespace ABL
