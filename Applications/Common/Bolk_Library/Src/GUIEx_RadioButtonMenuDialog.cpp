#include "GUIEx_RadioButtonMenuDialog.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_ConfigSetArchive.h"
#include "GUI_ExitCode.h"
#include "GUI_RadioButtonCtrl.h"

namespace GUIEx {
namespace {

constexpr unsigned ARCHIVE_VERSION = 1;

void SetState(const GUI::DialogC& dialog, int itemId, GUI::CtrlStateT state)
{
    if (auto* ctrl = dynamic_cast<GUI::BaseCtrlC*>(dialog.GetCtrl(itemId))) {
        ctrl->SetCtrlState(state);
    }
}

}  // namespace

RadioButtonMenuDialog::RadioButtonMenuDialog(bool closeOnConfirm) : m_bCloseOnConfirm(closeOnConfirm) {}

void RadioButtonMenuDialog::AddItem(const StringC& text, int itemId)
{
    AddCtrl(new GUI::RadioButtonCtrlC(text, itemId), itemId);
}

void RadioButtonMenuDialog::EnableItem(int itemId)
{
    SetState(*this, itemId, GUI::CS_ReadWrite);
}

void RadioButtonMenuDialog::DisableItem(int itemId)
{
    SetState(*this, itemId, GUI::CS_Disabled);
}

GUI::RadioButtonCtrlC* RadioButtonMenuDialog::GetFirstButton() const
{
    for (GUI::CtrlC* ctrl = GetFirstCtrl(); ctrl != nullptr; ctrl = GetNextCtrl(ctrl)) {
        if (auto* button = dynamic_cast<GUI::RadioButtonCtrlC*>(ctrl)) {
            return button;
        }
    }
    return nullptr;
}

int RadioButtonMenuDialog::GetSelectedItem() const
{
    const GUI::RadioButtonCtrlC* first = GetFirstButton();
    const GUI::RadioButtonCtrlC* selected = first != nullptr ? first->GetSelectedSibling() : nullptr;
    return selected != nullptr ? selected->GetValue() : -1;
}

bool RadioButtonMenuDialog::SelectItem(int itemId)
{
    const auto* ctrl = dynamic_cast<GUI::BaseCtrlC*>(GetCtrl(itemId));
    GUI::RadioButtonCtrlC* first = GetFirstButton();
    if (ctrl == nullptr || ctrl->GetCtrlState() != GUI::CS_ReadWrite || first == nullptr) {
        return false;
    }
    SetFocus(itemId);
    return first->SelectSibling(itemId);
}

void RadioButtonMenuDialog::SetPersistence(int archiveId, int applicationId, bool storeOnConfirm)
{
    m_iArchiveId = archiveId;
    m_iArchiveApplicationId = applicationId;
    m_bStoreOnConfirm = storeOnConfirm;
}

void RadioButtonMenuDialog::StoreSelection()
{
    CPI::SystemArchiveC archive(m_iArchiveApplicationId, m_iArchiveId);
    archive.SetVersionNumber(ARCHIVE_VERSION);
    archive.Write(GetSelectedItem());
    VERIFY(archive.Store());
}

void RadioButtonMenuDialog::RestoreSelection()
{
    CPI::SystemArchiveC archive(m_iArchiveApplicationId, m_iArchiveId);
    unsigned version = 0;
    int itemId = 0;
    const bool restored = archive.Load() && archive.GetVersionNumber(&version) && version == ARCHIVE_VERSION &&
                          archive.Read(itemId) && SelectItem(itemId);
    GUI::CtrlC* button = GetFirstButton();
    VERIFY(button != nullptr);
    while (!restored && button != nullptr && !SelectItem(button->GetId())) {
        button = GetNextCtrl(button);
    }
}

void RadioButtonMenuDialog::OnInitDialog()
{
    SetKey(F1, StringC(0, HT_Continue));

    GUI::CtrlC* const first = GetFirstButton();
    GUI::CtrlC* last = first;
    for (GUI::CtrlC* ctrl = first; ctrl != nullptr; ctrl = GetNextCtrl(ctrl)) {
        last = dynamic_cast<GUI::RadioButtonCtrlC*>(ctrl) != nullptr ? ctrl : last;
    }
    if (first != last) {
        Group(first, last);
    }
    if (m_iArchiveId != 0) {
        RestoreSelection();
    }
    StandardDialogC::OnInitDialog();
}

void RadioButtonMenuDialog::OnDialogActivated()
{
    StandardDialogC::OnDialogActivated();
    m_selectionSubject.Post(EV_Activated, 0);
}

void RadioButtonMenuDialog::OnF1Pressed()
{
    ConfirmSelection();
    if (m_bCloseOnConfirm) {
        Close(EC_KEY_CONT);
    }
}

void RadioButtonMenuDialog::ConfirmSelection()
{
    if (m_iArchiveId != 0 && m_bStoreOnConfirm) {
        StoreSelection();
    }
    m_selectionSubject.Post(EV_Confirmed, GetSelectedItem());
}

}  // namespace GUIEx
