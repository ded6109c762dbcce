#pragma once

#include "ABL_AppSystemInfo.h"
#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "QRT_DriverTas.h"

namespace ABL {
class JobComboBoxC;
}
namespace GUI {
class ComboLineCtrlC;
}

namespace QRT {

class QuarrantModelC;
struct StoreRequestC;

/// Choice of the job whose project the office program opens. A chosen job is at once the one to measure in.
class BeginPanelDialogC : public GUI::StandardDialogC {
public:
    enum { CT_Job = 2 };

    /// Begins with this job, or the first one.
    BeginPanelDialogC(const StringC& jobName, ABL::AppSystemInfoC::eDevicesT device);

    /// False after telling the user why the job cannot be used.
    bool ActivateSelectedJob();
    void SelectJob(const StringC& name, ABL::AppSystemInfoC::eDevicesT device);

private:
    bool Activate();

    ABL::JobComboBoxC* m_pJobs;  ///< held by its line
    OBS::ObserverC m_jobObserver;
};

/// The job that was chosen last.
struct PanelSettingsT {
    unsigned short m_uDevice = ABL::AppSystemInfoC::eSDCard;
    StringC m_strJobName;

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        return visit(m_uDevice) && visit(m_strJobName);
    }
};

/// The first screen: chooses or makes a job, starts the office program and has it open the project.
class BeginPanelControllerC : public GUI::ControllerC {
public:
    enum ControllerIdT { CTL_CreateJob = 1 };

    explicit BeginPanelControllerC(QuarrantModelC& model);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF6Pressed() override;

private:
    bool ReachProject();
    bool ReachOfficeProgram(DriverTasC::PatienceC& patience);
    bool OpenProject(DriverTasC::PatienceC& patience);
    void OnHostEvent(int id);
    void OnCommandChannelEvent(int event, int data);
    void OnInstrumentChannelEvent(int event);
    void RefuseStore(const StoreRequestC& request);
    void SwitchSensor(int from, int to);
    void ShowConnection();
    BeginPanelDialogC* GetPanel() const;

    QuarrantModelC& m_model;
    PanelSettingsT m_job;
    OBS::ObserverC m_hostObserver{[this](int id, int) { OnHostEvent(id); }};
    OBS::ObserverC m_commandObserver{[this](int event, int data) { OnCommandChannelEvent(event, data); }};
    OBS::ObserverC m_instrumentObserver{[this](int event, int) { OnInstrumentChannelEvent(event); }};
    OBS::ObserverC m_connectionObserver{[this](int, int) { ShowConnection(); }};
};

}  // namespace QRT
