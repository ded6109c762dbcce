#pragma once

#include "ABL_AppSystemInfo.h"
#include "GUIEx_FileComboModel.h"

namespace GUI {
class DialogC;
}
namespace GUIEx {
class FileNewComboLineCtrlC;
}

namespace TLY {

class InventoryModelC;

/// The lines of a dialog that say where a new file goes: memory device, folder and name. The data file in use stays.
class VELLOR_EXPORT NewFileLinesC : private GUIEx::FileNameValidatorI {
public:
    /// Adds the lines, which are the dialog's.
    /// @param folder FolderT, as all here
    NewFileLinesC(InventoryModelC& model, GUI::DialogC& dialog, const StringC& filter,
                  ABL::AppSystemInfoC::eDevicesT device, int folder);

    ABL::AppSystemInfoC::eDevicesT GetDevice() const;
    int GetFolder() const;
    GUIEx::FileNewComboLineCtrlC& GetName() const { return *m_pName; }

private:
    bool IsValid(const StringC& name) override;

    InventoryModelC& m_model;
    GUIEx::FileNewComboLineCtrlC* m_pName;
};

}  // namespace TLY
