#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

#include <memory>
#include <utility>
#include <vector>

namespace PCC {

class AppModel;
struct PointList;
struct ScanSelection;

/// The choice of what points are compared with. Closes with EC_KEY_CONT once the application model has a new
/// reference; the model keeps the comparison with the one before until it is told to forget it.
class ReferenceSelectionController : public GUI::ControllerC {
public:
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveDialogClosed(int dialogId, int exitCode) override;
    void OnActiveControllerClosed(int controllerId, int exitCode) override;

    virtual void OnMainMenuEvent(int eventCode, int itemId);
    virtual void OnSubMenuEvent(int eventCode, int itemId);

private:
    enum DialogT { DLG_MainMenu = 1, DLG_SubMenuPrimitive = 2, DLG_SubMenuDesign = 3 };
    enum ControllerT {
        CTL_ScanMeas = 1,
        CTL_ScanManagement = 2,
        CTL_PointManagement = 3,
        CTL_PlaneBuilder = 4,
        CTL_CylinderBuilder = 5,
        CTL_ConeBuilder = 6,
        CTL_SurfaceImport = 7,
        CTL_DesignLayer = 8,
        CTL_DesignDtm = 9,
        CTL_DesignIfc = 10,
        CTL_DesignJob = 11,
    };

    struct MenuT {
        int m_iId;
        int m_iHelp;
        int m_iTitle;  ///< text token; -1 for the screen's own title
        int m_iQuestion;
        int m_iArchive;                              ///< keeps the last choice
        std::vector<std::pair<int, int>> m_entries;  ///< reference source and text token
    };

    AppModel* GetAppModel() const;
    void ShowMenu(const MenuT& menu, OBS::ObserverC& observer);
    void ShowMainMenu();
    void ShowPrimitiveMenu();
    void ShowDesignMenu();
    std::unique_ptr<GUI::ControllerC> CreateController(int controllerId) const;
    void StartController(int controllerId);
    void StartDesign(int source);
    int GetReferenceSource() const;
    int GetDesignJobPage() const;
    /// From what a screen has chosen; other screens have made theirs.
    bool HasMadeReference(int controllerId);
    bool CreateSurfaceFromScans(ScanSelection selection, int jobKind);
    bool CreateSurfaceFromPoints(const PointList& list);

    OBS::ObserverC m_mainMenuObserver{[this](int code, int id) { OnMainMenuEvent(code, id); }};
    OBS::ObserverC m_subMenuObserver{[this](int code, int id) { OnSubMenuEvent(code, id); }};
};

}  // namespace PCC
