#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace ABL {
class DatabaseListIteratorC;
}
namespace GUI {
class ListDynCtrlC;
}
namespace ODM {
class DbDatabaseInfoC;
}

namespace VLR {

/// All jobs for measuring: opens one, makes a new one, closes the one in use.
class JobsControllerC : public GUI::ControllerC {
public:
    JobsControllerC();

    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnActiveControllerClosed(int id, int exitCode) override;

private:
    enum ChildT { CH_New = 1, CH_ControlJob };

    void LeaveWithJob();
    const ODM::DbDatabaseInfoC* GetChosen() const;  ///< null for none
    void ChooseJobInUse();
    void ReadAgain();

    ABL::DatabaseListIteratorC* m_pJobs;  ///< held by the list,
    GUI::ListDynCtrlC* m_pList;           ///< which the dialog holds
    bool m_bLeaving = false;              ///< a job was opened, and its control job is asked for
    OBS::ObserverC m_jobsObserver{[this](int, int) { ReadAgain(); }};
};

}  // namespace VLR
