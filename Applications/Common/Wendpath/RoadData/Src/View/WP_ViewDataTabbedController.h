#pragma once

#include "GUI_TabbedController.h"

namespace ODM {
class DbDatabaseC;
}

namespace WP {

class ViewDataMapControllerC;
class ViewDataModelC;
class ViewEditDataModelC;

/// A road design at one chainage: a line with its values, all lines, the section on the map. The keys go along the
/// road.
class ViewDataTabbedControllerC : public GUI::TabbedControllerC {
public:
    static constexpr int CTL_ID_VIEW_DATA_SEG = 2024;
    enum PageT { DLG_LineInfo = 1, DLG_Lines = 2, DLG_Map = 3 };

    explicit ViewDataTabbedControllerC(const ViewEditDataModelC& data);

    ViewDataModelC& GetData() const;
    void SetChainage(double groundChainage);
    void UpdatePages();

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnTabChange(int entered, int left) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnSHF5Pressed() override;

private:
    void StepChainage(bool forward);
    void UpdateTitle();

    ODM::DbDatabaseC* m_pJob;                  ///< the road job, held by the entry screen
    ViewDataMapControllerC* m_pMap = nullptr;  ///< of the host once it is a page
};

}  // namespace WP
