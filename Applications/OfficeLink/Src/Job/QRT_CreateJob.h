#pragma once

#include "ABL_AppSystemInfo.h"
#include "GUI_Controller.h"
#include "GUI_GModel.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

#include <map>

namespace ABL {
class MemoryDeviceCtrlC;
}
namespace GUI {
class ComboLineCtrlC;
}
namespace GUIEx {
class FileComboLineCtrlC;
}

namespace QRT {

/// Where jobs with a project lie. A stick brings project files, no more.
constexpr unsigned JOB_DEVICES = ABL::AppSystemInfoC::eInternalMemory | ABL::AppSystemInfoC::eSDCard;

/// A job that is to be made from a project file.
class CreateJobModelC : public GUI::GModelC {
public:
    enum ItemT {
        MI_nFileDevice = 1,
        MI_strFileName = 2,
        MI_nJobDevice = 3,
        MI_strJobName = 4,
        MI_strJobDesc1 = 5,
        MI_strJobDesc2 = 6,
    };

    CreateJobModelC();

    StringC GetFileName() const { return GetItemWStr(MI_strFileName); }
    StringC GetProjectPath() const;
    StringC GetJobName() const { return GetItemWStr(MI_strJobName); }
    ABL::AppSystemInfoC::eDevicesT GetFileDevice() const { return GetDevice(MI_nFileDevice); }
    ABL::AppSystemInfoC::eDevicesT GetJobDevice() const { return GetDevice(MI_nJobDevice); }

    /// Name and description after the file's name; counted up until no job has the name. What was typed stays.
    void ProposeJobName();

private:
    ABL::AppSystemInfoC::eDevicesT GetDevice(int item) const;

    std::map<int, StringC> m_proposals;  ///< the last one of each item
};

class CreateJobDialogC : public GUI::StandardDialogC {
public:
    explicit CreateJobDialogC(CreateJobModelC* model);

    void RefreshControls() override;

private:
    void OnFileDevice(int event);
    void OnFile(int event);
    void OnJobDevice(int event);
    void OnTyped(int event, int id);
    void TakeFile();  ///< the one in the line
    void ShowProposal();

    CreateJobModelC& m_model;
    ABL::MemoryDeviceCtrlC* m_pFileDevice;
    GUIEx::FileComboLineCtrlC* m_pFile;
    GUI::ComboLineCtrlC* m_pJobDevice;
    OBS::ObserverC m_fileDeviceObserver{[this](int event, int) { OnFileDevice(event); }};
    OBS::ObserverC m_fileObserver{[this](int event, int) { OnFile(event); }};
    OBS::ObserverC m_jobDeviceObserver{[this](int event, int) { OnJobDevice(event); }};
    OBS::ObserverC m_typedObserver{[this](int event, int id) { OnTyped(event, id); }};
};

/// Makes a job with a copy of a project file, and makes it the one to measure in. Closes with EC_KEY_CONT then.
class CreateJobControllerC : public GUI::ControllerC {
public:
    CreateJobControllerC();

    CreateJobModelC& GetCreateJobModel() const { return static_cast<CreateJobModelC&>(*GetModel()); }

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    bool LoadCfgSetData();
    bool StoreCfgSetData() const;
    bool CheckJobName() const;
    bool CreateJob() const;
    bool CopyProjectFile() const;
};

}  // namespace QRT
