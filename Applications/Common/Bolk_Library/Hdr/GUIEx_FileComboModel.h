#pragma once

#include "ABL_AppSystemInfo.h"
#include "API_String.h"
#include "GUI_Model.h"

#include <bitset>
#include <map>
#include <vector>

namespace ABL {
class MemoryDeviceCtrlC;
}

namespace GUIEx {

class FileListIteratorC;

/// Last word on the name of a new file; tells why not.
class FileNameValidatorI {
public:
    virtual ~FileNameValidatorI() = default;
    virtual bool IsValid(const StringC& name) = 0;
};

/// Asks for a card or stick that isn't there; false when the user gives up.
bool WaitForDevice(int device);

/// What all parts of one file chooser share: device, folder, filter and options, and the checks of a new file's name.
/// The rows belong to the chooser.
class FileComboModelC : public GUI::ModelC {
public:
    using eDevicesT = ABL::AppSystemInfoC::eDevicesT;

    enum OptionT {
        FO_NoFile = 0,  ///< the user may choose no file
        FO_View = 2,
        FO_Create = 3,
        FO_Overwrite = 4,  ///< an existing file may be named as a new one, after a question
        FO_Delete = 5,
    };

    /// 0 offers all devices that users see, and begins on the default one.
    explicit FileComboModelC(const int& devices = 0, const int& device = 0);

    void SetListIterator(FileListIteratorC* iterator);  ///< once
    void ForgetListIterator() { m_pFileListIterator = nullptr; }
    FileListIteratorC* GetListIterator() const { return m_pFileListIterator; }
    ABL::MemoryDeviceCtrlC* GetExternalDeviceCtrl() const { return m_pExternalDeviceCtrl; }

    void SetFolder(const int& folder) { m_eDirectory = folder; }  ///< IO::FolderT
    void SetFilter(const StringC& filter);
    void SetText(const StringC& text) { m_sText = text; }
    void SetOption(int option) { m_Options.set(static_cast<std::size_t>(option)); }
    void EnableFolder(int option) { SetOption(option); }
    void SetDevicesAvailable(int devices) { m_eDevicesAvailables = devices; }

    /// A device that is not there gives way to the internal memory.
    void SetDevice(const int& device, bool rescan);
    /// What the bound control shows, also while the card is out: it is asked for when the file is written.
    void FollowDeviceCtrl();
    int GetDevice() const { return m_eDevice; }
    int GetNextDevice() const;  ///< 0 when there is none
    bool SwitchToNextDevice();  ///< the caller refreshes
    void ShowDevice();          ///< in the bound control; when that can't, its device holds

    StringC ComposePath() const;
    StringC GetPathToFile() const;
    StringC GetSelectedFilePath() const { return GetPathToFile(); }
    bool IsEmpty() const;  ///< no file, or none chosen

    /// Cuts blanks around a name. Adds the filter's extension to one that doesn't end in it; true when it was added.
    bool AppendDefaultExtension(StringC& name) const;
    // Both tell the user why not.
    bool ValidateNewFileName(StringC& name) const;  ///< completes the name, and waits for the card
    bool ConfirmOverwrite(const StringC& name) const;

    // While the management screen is open, or another device is shown.
    void BackupSelection();
    void RestoreSelection();
    bool RestoreFile();  ///< the one chosen on this device before; false when there is none

    // Device, folder and file for the next run, under m_AppId and m_KeepKey.
    void SaveSelection();
    bool LoadSelection();

    StringC m_sFilter;
    std::vector<StringC> m_otherExtensions;  ///< that a new file may have besides the filter's, each with its dot
    StringC m_sText;  ///< caption
    StringC m_sNewFileTitle;
    StringC m_sNewFileName;
    std::bitset<6> m_Options;
    int m_eDevicesAvailables;
    int m_eDirectory = 0;
    ABL::MemoryDeviceCtrlC* m_pExternalDeviceCtrl = nullptr;
    FileNameValidatorI* m_pNameValidator = nullptr;
    int m_AppId = -1;
    int m_KeepKey = -1;

private:
    bool IsKept() const;
    void ShowFolder();
    bool IsUsable(int device) const;

    FileListIteratorC* m_pFileListIterator = nullptr;
    int m_eDevice;
    int m_eDeviceBck = 0;
    int m_eDirectoryBck = 0;
    std::map<int, StringC> m_filesBck;  ///< of each device
};

}  // namespace GUIEx
