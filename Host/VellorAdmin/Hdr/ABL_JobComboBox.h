#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_Export.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"

namespace ODM {
class DbDatabaseInfoC;
}

namespace ABL {

class DatabaseListIteratorC;

/// Input of a job line. Choosing a job activates nothing.
class VELLOR_EXPORT JobComboBoxC : public GUI::ComboBoxDynCtrlC {
public:
    /// @param subKind of ODM::DbJobC; 0 = all
    explicit JobComboBoxC(int subKind = 0, bool offerNone = true);

    bool Select(const StringC& name, AppSystemInfoC::eDevicesT device);
    const ODM::DbDatabaseInfoC* GetSelectedDbInfo() const;
    AppSystemInfoC::eDevicesT GetSelectedDevice() const;
    /// Makes the chosen job the data job; false and no change when none is chosen.
    bool ApplySelection();

    static bool ActivateJob(const ODM::DbDatabaseInfoC* info, AppSystemInfoC::eDevicesT device,
                            AppSystemInfoC::JobModeT mode);

    GUI::ListIteratorC* CreateListIterator() override;

private:
    const DatabaseListIteratorC* GetJobs() const;

    int m_iSubKind;
    bool m_bOfferNone;
};

class VELLOR_EXPORT JobComboLineC : public GUI::ComboLineCtrlC {
public:
    explicit JobComboLineC(int);
    JobComboBoxC* GetJobComboBox() const { return m_pBox; }

private:
    JobComboBoxC* m_pBox;  ///< held by the line
};

}  // namespace ABL
