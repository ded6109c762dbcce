#pragma once

#include "ABL_AppSystemInfo.h"
#include "GUI_Controller.h"

namespace ABL {
class MemoryDeviceCtrlC;
}
namespace GUI {
class TextCtrlC;
}

namespace PCC {

/// Asks for the memory device of an import or export.
class ToDeviceController : public GUI::ControllerC {
public:
    ToDeviceController(const StringC& deviceLabel, const StringC& info);

    ABL::AppSystemInfoC::eDevicesT GetDevice() const;

    void OnF1Pressed() override;

private:
    ABL::MemoryDeviceCtrlC* m_uxDevice;
};

}  // namespace PCC
