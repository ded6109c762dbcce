#pragma once

#include "GUI_Controller.h"
#include "TLY_Merge.h"
#include "TLY_NewFileLines.h"

#include <memory>

namespace GUI {
class ComboLineCtrlC;
class StandardDialogC;
}

namespace TLY {

/// Names the merged file and writes it. Closes with EC_KEY_CONT once that is done.
class MergeDestinationFileControllerC : public GUI::ControllerC {
public:
    MergeDestinationFileControllerC(InventoryModelC* model, std::unique_ptr<MergeC> merge);

    void OnControllerActivated() override;
    void OnF1Pressed() override { Close(EC_KEY_ESC); }
    void OnF6Pressed() override;

private:
    enum DialogIdT { DLG_Destination = 1 };

    InventoryModelC& GetInventoryModel() const;
    void UpdateData();
    void TellResult(const MergeC::ResultT& result, const StringC& fileName);

    std::unique_ptr<MergeC> m_pMerge;
    GUI::StandardDialogC* m_pDialog;  ///< the controller's
    NewFileLinesC m_fileLines;
    GUI::ComboLineCtrlC* m_pCompanyName;  ///< the dialog's, as the next
    GUI::ComboLineCtrlC* m_pComment;
};

}  // namespace TLY
