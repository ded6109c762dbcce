/*
 * Shows a dialog with a device choice and an explaining text; F1 closes it with EC_KEY_CONT, after
 * which the caller, told of the exit code, can ask GetDevice for the choice.
 */
#include "PCC_ToDeviceController.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"

namespace PCC {

ToDeviceController::ToDeviceController(const StringC& deviceLabel, const StringC& info)
    : m_uxDevice(new ABL::MemoryDeviceCtrlC)
{
    m_uxDevice->SetLabel(deviceLabel);
    auto* dialog = new GUI::StandardDialogC;
    dialog->AddCtrl(m_uxDevice);
    dialog->AddCtrl(new GUI::TextCtrlC(info));
    VERIFY(AddDialog(1, dialog, true));
    SetKey(F1, StringC(0, HT_Continue));
}

ABL::AppSystemInfoC::eDevicesT ToDeviceController::GetDevice() const
{
    return m_uxDevice->GetSelectedDevice();
}

void ToDeviceController::OnF1Pressed()
{
    Close(EC_KEY_CONT);
}

}  // namespace PCC
