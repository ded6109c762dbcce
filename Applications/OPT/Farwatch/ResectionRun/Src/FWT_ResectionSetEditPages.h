/*
 * Declares the two pages of the resection set editor, which show the values of one ResectionSet in
 * their controls and write them back to it. The control pointers are null until OnInitDialog has
 * run.
 */
#pragma once

#include "FWT_ResectionSet.h"
#include "FWT_SetEditPage.h"

namespace FWT {

// The controls belong to the dialogs.

class ResectionSetEditGeneralDialog : public SetEditPage<ResectionSet> {
public:
    void OnInitDialog() override;
    void UpdateData() override;

private:
    void ShowSet() override;

    GUI::ComboLineCtrlC* m_pclMethod = nullptr;
    GUIEx::CheckBoxContainerCtrl* m_pclVerify = nullptr;
    // Reaches the dialog through the container of m_pclVerify and is not added on its own.
    GUI::ComboLineCtrlC* m_pclInterval = nullptr;
    GUI::CheckBoxCtrlC* m_pclTwoFaces = nullptr;
    GUI::CheckBoxCtrlC* m_pclCalcScale = nullptr;
};

class ResectionSetEditQualityDialog : public SetEditPage<ResectionSet> {
public:
    void OnInitDialog() override;
    void RefreshControls() override;
    void UpdateData() override;
    void OnF5Pressed() override;

private:
    void ShowSet() override;

    GUI::ComboLineCtrlC* m_pclTolOri = nullptr;
    GUI::ComboLineCtrlC* m_pclTolPos = nullptr;
    GUI::ComboLineCtrlC* m_pclTolHeight = nullptr;
    GUI::ComboLineCtrlC* m_pclMinReflectors = nullptr;
};

}  // namespace FWT
