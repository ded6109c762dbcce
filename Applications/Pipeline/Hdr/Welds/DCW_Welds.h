#pragma once

#include "DCW_PipelineMap.h"
#include "GUI_TabbedController.h"
#include "GUI_TableDialog.h"

#include <memory>

namespace DCW {

class WeldListCtrlC;
class WeldListIteratorC;
class WeldMappingControllerC;
class WeldsGsvControllerC;

/// The welds in their order along the pipe.
class WeldsDialogC : public GUI::TableDialogC {
public:
    explicit WeldsDialogC(PipelineModelC& model);
    ~WeldsDialogC() override;

    WeldListCtrlC* GetListCtrl() const { return m_pListCtrl; }

private:
    GUI::ModelHandlerC m_modelHolder;  ///< the model's pointer to the list is cleared at its end
    std::unique_ptr<WeldListIteratorC> m_pWelds;
    WeldListCtrlC* m_pListCtrl;  ///< the dialog's
};

/// Their page: finds, edits and deletes them.
class WeldsControllerC : public GUI::ControllerC {
public:
    WeldsControllerC(WeldMappingControllerC& mapping, PipelineModelC* model);

    void Refresh(bool reload);

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;

private:
    enum ControllerIdT { CTL_Item = 1, CTL_FindItem = 2 };
    enum DialogIdT { DLG_Welds = 2 };

    PipelineModelC& GetPipelineModel() const;
    void EnableKeys();

    WeldMappingControllerC& m_mapping;  ///< whose page it is
    int m_iSections = 0;                ///< before a weld was edited
};

/// The page with the map.
class WeldsGsvControllerC : public GUI::ControllerC {
public:
    explicit WeldsGsvControllerC(PipelineModelC* model);

    void DrawWelds();
    void SelectCurrentWeld() { m_map.SelectWeld(); }

    bool CanRun(WhereToRunFlagT where) override { return where == WTR_TabbedDialog; }

private:
    enum DialogIdT { DLG_Map = 3 };

    GSV::GeospatialViewCtrlC* m_pGsvCtrl = nullptr;  ///< the dialog's
    PipelineMapC m_map;
};

/// The welds as a list and on the map. F1 closes it with EC_KEY_CONT.
class WeldMappingControllerC : public GUI::TabbedControllerC {
public:
    explicit WeldMappingControllerC(PipelineModelC* model);

    void RefreshMap();

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnTabChange(int entered, int left) override;
    void OnF1Pressed() override { Close(EC_KEY_CONT); }

private:
    enum PageT { PG_Welds = 0, PG_Map = 1 };

    WeldsControllerC* m_pWeldsController = nullptr;  ///< both pages are this controller's
    WeldsGsvControllerC* m_pGsvController = nullptr;
    OBS::ObserverC m_applicationObserver;
};

}  // namespace DCW
