#pragma once

#include "GUI_Controller.h"

namespace GUIEx {

class FileComboModelC;
class FileTableDialogC;

/// The screen behind file choosers: choose, create, view and delete files, switch to another device. Closes with
/// EC_KEY_CONT when a file was chosen.
class FileManagementControllerC : public GUI::ControllerC {
public:
    enum IdT {
        CID_FileManagenent = 1,  ///< of this screen, at whoever opens it
        DID_Files = 1,
        DID_CreateNew = 2,
    };

    explicit FileManagementControllerC(FileComboModelC* model);

    void UpdateTitle();
    void SetFunctionKeys();
    void ClearFunctionKeys();
    static bool CreateNewFile(const StringC& path);  ///< empty, in place of an existing one

    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF6Pressed() override;
    void OnActiveDialogClosed(int id, int exitCode) override;

private:
    FileComboModelC* GetFileModel() const;
    FileTableDialogC* GetFiles() const;
    void CreateTypedFile();
};

}  // namespace GUIEx
