#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_Export.h"
#include "GUI_ListIterator.h"
#include "ODM_DbConnection.h"

#include <vector>

namespace ABL {

/// Jobs of some devices in the order of their names. Text and unique text are the job's name; searches ignore case.
class VELLOR_EXPORT DatabaseListIteratorC : public GUI::ListIteratorC {
public:
    /// @param devices mask of AppSystemInfoC::eDevicesT
    /// @param subKind of ODM::DbJobC; 0 = all
    explicit DatabaseListIteratorC(unsigned devices, int subKind = 0);

    void SetDevices(unsigned devices);
    void Refresh();

    /// Of the current job; null and eNone on the entry for none. Valid as long as the list.
    const ODM::DbDatabaseInfoC* GetInfo() const;
    AppSystemInfoC::eDevicesT GetDevice() const;

    bool Advance() override;
    bool StepBack() override;
    void Reset(bool toEnd = false) override;
    bool IsAtBegin() override;
    bool IsAtEnd() override;
    bool Search(const StringC& text, bool nearest = false) override;
    const StringC& GetElementStr() override;
    int GetItemCount() override;
    bool IsEmpty() override;

private:
    struct RowT {
        StringC m_strName;
        ODM::DbDatabaseInfoC m_info;
        AppSystemInfoC::eDevicesT m_device;
    };
    unsigned m_uDevices;
    int m_iSubKind;
    std::vector<RowT> m_rows;
    std::size_t m_uRow = 0;
};

}  // namespace ABL
