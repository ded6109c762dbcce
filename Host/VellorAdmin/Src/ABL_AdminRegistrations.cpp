// What other libraries get from this one by number.

#include "ABL_AppSystemInfo.h"
#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_ControllerFactory.h"
#include "ABL_CreateCtrl.h"
#include "ABL_DataManagementController.h"
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_IfcFeed.h"
#include "ABL_JobComboBox.h"
#include "ABL_MapCommands.h"
#include "ABL_RunApplication.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_SingleControllerApp.h"
#include "GUI_StandardDialog.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbJob.h"
#include "ODM_DbTransaction.h"
#include "ODM_DbTransformationSet.h"
#include "UTL_Command.h"

namespace ABL {
namespace {

constexpr int JOB = 4443;
constexpr int COORDINATE_SYSTEM = 5803;
constexpr int NONE = 5056;

ODM::DbDatabaseC* GetMeasJob()
{
    return AppSystemInfoC::Instance()->GetJobDatabase(AppSystemInfoC::JM_MeasJob);
}

/// Command 14003: the data of the measurement job.
class JobDataCommandC : public UTL::CommandI {
public:
    bool Execute() override
    {
        if (GetMeasJob() == nullptr) {
            return false;
        }
        auto* application = new GUI::SingleControllerAppC;
        application->SetController(new DataManagementControllerC(GetMeasJob()));
        return RunApplication(application, CreateTester(), 0, 0, 0) != 0;
    }
    bool CanExecute() const override { return GetMeasJob() != nullptr; }
    DefaultExecuteTesterC* CreateTester() const override { return new DefaultExecuteTesterC(0); }
};

class JobDataFactoryC : public CommandFactoryI {
public:
    JobDataFactoryC() : CommandFactoryI(14003) { CommandRegistryC::Instance()->Register(this); }
    ~JobDataFactoryC() override { CommandRegistryC::Instance()->Withdraw(this); }
    int GetTitleToken() const override { return 5907; }
    UTL::CommandI* Create() const override { return new JobDataCommandC; }
};

/// The job's coordinate systems by name, and an entry for none.
class SystemLineC : public GUI::ComboLineCtrlC {
public:
    SystemLineC() : ComboLineCtrlC(-1, StringC(0, COORDINATE_SYSTEM), GUI::IC_ComboBox)
    {
        GUI::ComboBoxCtrlC& box = *GetComboBoxInputCtrl();
        box.AddItem(StringC(0, NONE), 0);
        if (ODM::DbDatabaseC* job = GetMeasJob()) {
            for (auto system = ODM::DbTransformationSetExtentC(job).Query(); !system.IsAtEnd(); system.Next()) {
                box.AddItem(system.Get()->GetName(), static_cast<int>(system.Get().GetUniqueId()));
            }
            const auto present = job->GetJob()->GetCoordinateSystem();
            box.SetSelectedId(static_cast<int>(present.GetUniqueId()));
        }
    }
};

/// Screen 104: choice of the measurement job's coordinate system.
class SystemControllerC : public GUI::ControllerC {
public:
    SystemControllerC() { SetTitle(StringC(0, COORDINATE_SYSTEM)); }

    void OnInitController() override
    {
        SetKey(0, StringC(0, 4980));
        auto* page = new GUI::StandardDialogC;
        page->AddCtrl(m_pSystems = new SystemLineC);
        AddDialog(1, page, true);
    }

    void OnF1Pressed() override
    {
        ODM::DbDatabaseC* job = GetMeasJob();
        ODM::DbTransactionC transaction(job);
        try {
            transaction.Begin();
            const auto id = static_cast<unsigned>(m_pSystems->GetComboBoxInputCtrl()->GetSelectedId());
            job->GetJob()->SetCoordinateSystem(ODM::DbTransformationSetExtentC(job).Find(id));
            transaction.Commit();
            Close(EC_KEY_CONT);
        } catch (const ODM::DbErrorC& error) {
            transaction.HandleError(error);
        }
    }

private:
    SystemLineC* m_pSystems = nullptr;  ///< held by the page
};

template <int SUB_KIND, bool SELECT_MEAS_JOB = false>
GUI::BaseCtrlC* MakeJobLine(GUI::ModelC*)
{
    auto* line = new GUI::ComboLineCtrlC(-1, StringC(0, JOB), GUI::IC_ComboBoxDyn);
    auto* box = new JobComboBoxC(SUB_KIND);
    line->SetInputCtrl(box, GUI::IC_ComboBoxDyn);
    if (SELECT_MEAS_JOB) {
        AppSystemInfoC* jobs = AppSystemInfoC::Instance();
        box->Select(jobs->GetJobName(AppSystemInfoC::JM_MeasJob), jobs->GetJobDevice(AppSystemInfoC::JM_MeasJob));
    }
    return line;
}

template <class LineT>
GUI::BaseCtrlC* MakeLine(GUI::ModelC*)
{
    return new LineT;
}

const JobDataFactoryC jobData;
const ControllerFactoryC<SystemControllerC, 104> systemController;

const bool isRegistered = [] {
    RegisterMapCommands();
    IfcFeedC::Get();
    RegisterCtrl(52, &MakeLine<DataManagementPointCtrlC>, 5140);
    RegisterCtrl(60, &MakeJobLine<0>, JOB);
    RegisterCtrl(62, &MakeJobLine<ODM::DbJobC::SK_Survey>, JOB);
    RegisterCtrl(63, &MakeJobLine<ODM::DbJobC::SK_Road>, JOB);
    RegisterCtrl(64, &MakeJobLine<ODM::DbJobC::SK_Road>, JOB);
    RegisterCtrl(65, &MakeJobLine<0, true>, JOB);
    RegisterCtrl(70, &MakeLine<SystemLineC>, COORDINATE_SYSTEM);
    return true;
}();

}  // namespace
}  // namespace ABL
