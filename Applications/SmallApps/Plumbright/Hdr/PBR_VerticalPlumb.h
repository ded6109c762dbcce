/*
 * Adds pages, keys and the reaction to closed controllers to what PlumbMeasurement brings along.
 * Most keys have a handler of their own, while F3 goes straight to StoreOrChangeFace.
 */
#pragma once

#include "PBR_PlumbMeasurement.h"

namespace PBR {

class InfoDialog;
class VerticalPlumbDialog;

/// The measuring screen: its pages and keys.
class VerticalPlumbController : public PlumbMeasurement {
public:
    void OnInitController() override;
    void OnControllerActivated() override;
    bool ConfirmClose(bool leaving) override;
    void OnTabChange(int entered, int left) override;
    void OnActiveControllerClosed(int id, int exitCode) override;

    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override { StoreOrChangeFace(); }
    void OnF5Pressed() override;
    void OnSHF1Pressed() override;
    void OnSHF6Pressed() override;

    void UpdateDisplay(int state) override;

private:
    void RefreshPages() override;
    void ApplyConfig();

    // Both pointers are null until the pages are made, so code that can run earlier has to test
    // them.
    VerticalPlumbDialog* m_dlgPlumb = nullptr;  ///< a page, as the next one
    InfoDialog* m_dlgInfo = nullptr;
};

}  // namespace PBR
