// What other libraries get from this one by number.

#include "ABL_AppSystemInfo.h"
#include "ABL_ApplicationCommandHandler.h"
#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_CreateCtrl.h"
#include "ABL_DataManagementController.h"
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_IfcFeed.h"
#include "ABL_JobComboBox.h"
#include "ABL_MapCommands.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointPlace.h"
#include "ABL_RunApplication.h"
#include "API_HostTexts.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_Message.h"
#include "GUI_SingleControllerApp.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbJob.h"
#include "ODM_DbTransformationSet.h"
#include "UTL_Command.h"

namespace ABL {
namespace {

/// The data of the measurement job over a running application, which may stake a point from here.
class JobDataControllerC : public DataManagementControllerC {
public:
    using DataManagementControllerC::DataManagementControllerC;

    // F5 gets its label only when a handler for staking is registered at the moment the controller
    // opens; without one the key stays unlabelled.
    void OnInitController() override
    {
        DataManagementControllerC::OnInitController();
        if (ApplicationCommandHandlerC::Find(STAKE_POINT) != nullptr) {
            SetKey(F5, StringC(0, HT_StakePoint));
        }
    }

    void OnF5Pressed() override
    {
        // Looked up again at each press rather than kept from OnInitController(). HasPointForKey()
        // has to be asked first: the cast to PointListIteratorC below is unchecked and needs the
        // list to be one of points.
        if (ApplicationCommandHandlerC* handler = ApplicationCommandHandlerC::Find(STAKE_POINT);
            handler != nullptr && HasPointForKey()) {
            // A chosen peg is swapped for the point that it was set for, so the staking aims at
            // that point and not at the old peg.
            handler->SetPoint(FindPlaceOfTap(static_cast<const PointListIteratorC*>(GetListIterator())->GetPointRef()));
            if (!handler->Test()) {  // not in every task
                GUI::ShowInfoText(StringC(0, HT_NotAvailable));
            }
            const bool isStaked = CommandRegistryC::Instance()->Execute(STAKE_POINT);
            // The handler may have left the registry while the command ran, so the pointer is used
            // again only if the lookup still gives the same one. The empty point keeps this choice
            // from lingering in the handler.
            if (handler == ApplicationCommandHandlerC::Find(STAKE_POINT)) {
                handler->SetPoint({});
            }
            // After a failure the list stays open, and the user can choose another point.
            if (isStaked) {
                Close(EC_KEY_CONT);
            }
        }
    }

private:
    // Finding the handler and executing the command both go by this number.
    static constexpr int STAKE_POINT = 1000000;
};

/// Command 14003: the data of the measurement job.
class JobDataCommandC : public UTL::CommandI {
public:
    bool Execute() override
    {
        // Checked here too, for callers that skip CanExecute(): the controller is built on this
        // job.
        if (GetMeasurementJob() == nullptr) {
            return false;
        }
        // Nothing is deleted here: the controller is handed to the application, and the
        // application to RunApplication().
        auto* application = new GUI::SingleControllerAppC;
        application->SetController(new JobDataControllerC(GetMeasurementJob()));
        return RunApplication(application, CreateTester(), 0, 0, 0) != 0;
    }
    bool CanExecute() const override { return GetMeasurementJob() != nullptr; }
    DefaultExecuteTesterC* CreateTester() const override { return new DefaultExecuteTesterC(0); }
};

// Registers itself for as long as it lives, so the registry holds no pointer to a factory that is
// gone.
class JobDataFactoryC : public CommandFactoryI {
public:
    JobDataFactoryC() : CommandFactoryI(14003) { CommandRegistryC::Instance()->Register(this); }
    ~JobDataFactoryC() override { CommandRegistryC::Instance()->Withdraw(this); }
    int GetTitleToken() const override { return HT_Data; }
    UTL::CommandI* Create() const override { return new JobDataCommandC; }
};

/// The job's coordinate systems by name, and an entry for none.
class SystemLineC : public GUI::ComboLineCtrlC {
public:
    SystemLineC() : ComboLineCtrlC(-1, StringC(0, HT_CoordinateSystem), GUI::IC_ComboBox)
    {
        GUI::ComboBoxCtrlC& box = *GetComboBoxInputCtrl();
        // The other entries have the record id of their system as entry id; 0 is kept for none.
        // Without a measurement job this stays the sole entry.
        box.AddItem(StringC(0, HT_None), 0);
        if (ODM::DbDatabaseC* job = GetMeasurementJob()) {
            for (auto system = ODM::DbTransformationSetExtentC(job).Query(); !system.IsAtEnd(); system.Next()) {
                box.AddItem(system.Get()->GetName(), static_cast<int>(system.Get().GetUniqueId()));
            }
            const auto present = job->GetJob()->GetCoordinateSystem();
            box.SetSelectedId(static_cast<int>(present.GetUniqueId()));
        }
    }
};

// Sub kind and preselection are template arguments because the registered function gets nothing
// but the model; each combination is thus a function of its own.
template <int SUB_KIND, bool SELECT_MEAS_JOB = false>
GUI::BaseCtrlC* MakeJobLine(GUI::ModelC*)
{
    auto* line = new GUI::ComboLineCtrlC(-1, StringC(0, HT_Job), GUI::IC_ComboBoxDyn);
    auto* box = new JobComboBoxC(SUB_KIND);
    line->SetInputCtrl(box, GUI::IC_ComboBoxDyn);
    if (SELECT_MEAS_JOB) {
        AppSystemInfoC* jobs = AppSystemInfoC::Instance();
        box->Select(jobs->GetJobName(AppSystemInfoC::JM_MeasJob), jobs->GetJobDevice(AppSystemInfoC::JM_MeasJob));
    }
    return line;
}

// For lines that need no arguments: LineT must have a default constructor.
template <class LineT>
GUI::BaseCtrlC* MakeLine(GUI::ModelC*)
{
    return new LineT;
}

// Constants of one source file are initialised in the order of their definition, so this factory
// is registered before the controls below.
const JobDataFactoryC jobData;

// The initialiser does the work, once, when the constants of this file are set up; the value
// itself doesn't matter. IfcFeedC::Get() is called for its effect alone, its result is dropped.
const bool isRegistered = [] {
    RegisterMapCommands();
    IfcFeedC::Get();
    RegisterCtrl(52, &MakeLine<DataManagementPointCtrlC>, HT_Point);
    RegisterCtrl(60, &MakeJobLine<0>, HT_Job);
    RegisterCtrl(62, &MakeJobLine<ODM::DbJobC::SK_Survey>, HT_Job);
    RegisterCtrl(63, &MakeJobLine<ODM::DbJobC::SK_Road>, HT_Job);
    RegisterCtrl(64, &MakeJobLine<ODM::DbJobC::SK_Road>, HT_Job);
    RegisterCtrl(SMC_TYP_MeasurementJob, &MakeJobLine<0, true>, HT_Job);
    RegisterCtrl(SMC_TYP_CoordinateSystem, &MakeLine<SystemLineC>, HT_CoordinateSystem);
    return true;
}();

}  // namespace
}  // namespace ABL
