#pragma once

#include "GUI_StandardDialog.h"
#include "OBS_Subject.h"

namespace GUI {
class RadioButtonCtrlC;
}

namespace GUIEx {

/// A menu of radio buttons, confirmed with F1, that can remember the choice.
class RadioButtonMenuDialog : public GUI::StandardDialogC {
public:
    enum EventT {
        EV_Confirmed = 7,  ///< with the id of the item
        EV_Activated = 8,
    };

    explicit RadioButtonMenuDialog(bool closeOnConfirm);

    void AddItem(const StringC& text, int itemId);
    void EnableItem(int itemId);
    void DisableItem(int itemId);
    bool SelectItem(int itemId);
    int GetSelectedItem() const;  ///< -1 for none
    int GetSelectedItemId() const { return GetSelectedItem(); }

    void SetPersistence(int archiveId, int applicationId, bool storeOnConfirm);
    void StoreSelection();

    void OnInitDialog() override;
    void OnDialogActivated() override;
    void OnF1Pressed() override;
    virtual void ConfirmSelection();

    OBS::SubjectC m_selectionSubject;

private:
    GUI::RadioButtonCtrlC* GetFirstButton() const;
    void RestoreSelection();

    bool m_bCloseOnConfirm;
    int m_iArchiveApplicationId = 0;
    int m_iArchiveId = 0;  ///< 0: the choice is not kept
    bool m_bStoreOnConfirm = false;
};

}  // namespace GUIEx
