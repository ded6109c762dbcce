/*
 * Declares three settings pages for one MonitoringSet, which SetEditPage keeps for each in
 * m_spSet. ShowSet runs on the first refresh after a set is given, and UpdateData writes the
 * controls back. The two pages that override RefreshControls also adapt one box to tracking at
 * each refresh.
 */
#pragma once

#include "FWT_MonitoringSet.h"
#include "FWT_SetEditPage.h"

namespace FWT {

// The controls belong to the dialogs.

class MonitoringSetEditGeneralDialog : public SetEditPage<MonitoringSet> {
public:
    void OnInitDialog() override;
    void RefreshControls() override;
    void UpdateData() override;

private:
    void ShowSet() override;

    // Null until OnInitDialog has made the controls, so it has to run before ShowSet,
    // RefreshControls and UpdateData.
    GUI::ComboLineCtrlC* m_pclName = nullptr;
    GUIEx::CheckBoxContainerCtrl* m_pclShowMeasErrors = nullptr;
    GUI::ComboLineCtrlC* m_pclMeasErrorTimeout = nullptr;
    GUIEx::CheckBoxContainerCtrl* m_pclSleep = nullptr;
    GUI::ComboLineCtrlC* m_pclSleepTime = nullptr;
    GUIEx::CheckBoxContainerCtrl* m_pclUseAlgAz = nullptr;
    GUI::ComboLineCtrlC* m_pclAlgAz = nullptr;
};

class MonitoringSetEditPositDialog : public SetEditPage<MonitoringSet> {
public:
    void OnInitDialog() override;
    void RefreshControls() override;
    void UpdateData() override;

private:
    void ShowSet() override;

    GUI::CheckBoxCtrlC* m_pclTwoFaces = nullptr;
    GUIEx::CheckBoxContainerCtrl* m_pclUseLatestPositions = nullptr;
    GUI::CheckBoxCtrlC* m_pclAsSolid = nullptr;
    GUIEx::CheckBoxContainerCtrl* m_pclUseBlender = nullptr;
    GUI::ComboLineCtrlC* m_pclBlenderDist = nullptr;
};

// Needs no RefreshControls of its own: tracking is chosen here, and no control of this page
// depends on it.
class MonitoringSetEditEdmDialog : public SetEditPage<MonitoringSet> {
public:
    void OnInitDialog() override;
    void UpdateData() override;

private:
    void ShowSet() override;

    GUI::ComboLineCtrlC* m_pclDefaultReflector = nullptr;
    GUI::ComboLineCtrlC* m_pclMeasureMode = nullptr;
    GUI::ComboLineCtrlC* m_pclVisibility = nullptr;
};

}  // namespace FWT
