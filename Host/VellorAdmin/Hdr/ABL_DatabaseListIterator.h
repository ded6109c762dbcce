#pragma once

#include "ABL_AppSystemInfo.h"
#include "ABL_RowList.h"
#include "API_Export.h"
#include "ODM_DbConnection.h"

#include <vector>

namespace ABL {

/// Jobs of some devices in the order of their names. Text and unique text are the job's name, behind which the device
/// stands when one before has a job of that name too; searches ignore case.
class VELLOR_EXPORT DatabaseListIteratorC : public RowListC {
public:
    /// @param devices mask of AppSystemInfoC::eDevicesT
    /// @param subKind of ODM::DbJobC; 0 = all
    /// @param offerNone begins with the entry for none
    explicit DatabaseListIteratorC(unsigned devices, int subKind = 0, bool offerNone = false);

    void SetDevices(unsigned devices);
    /// False when the current job is gone; the first one is current then.
    bool Refresh();
    /// False and no change when the device has no such job.
    bool Choose(const StringC& name, AppSystemInfoC::eDevicesT device);

    /// Of the current job; null and eNone on the entry for none. Valid as long as the list.
    const ODM::DbDatabaseInfoC* GetInfo() const;
    AppSystemInfoC::eDevicesT GetDevice() const;

protected:
    int CountRows() const override { return static_cast<int>(m_rows.size()); }
    StringC GetRowText(int row) const override { return m_rows[static_cast<std::size_t>(row)].m_strText; }

private:
    struct RowT {
        StringC m_strText;
        ODM::DbDatabaseInfoC m_info;
        AppSystemInfoC::eDevicesT m_device;
    };
    int Find(const StringC& name, AppSystemInfoC::eDevicesT device) const;

    unsigned m_uDevices;
    int m_iSubKind;
    bool m_bOfferNone;
    std::vector<RowT> m_rows;
};

}  // namespace ABL
