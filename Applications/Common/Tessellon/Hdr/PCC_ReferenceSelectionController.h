#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace PCC {

class AppModel;
struct PointList;
struct ScanSelection;

/// The choice of what points are compared with. Closes with EC_KEY_CONT once the application model has a new
/// reference.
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
        CTL_DesignDtm = 9,
        CTL_DesignIfc = 10,
        CTL_DesignJob = 11,
    };

    AppModel* GetAppModel() const;
    void ShowMainMenu(bool run);
    void ShowPrimitiveMenu();
    void ShowDesignMenu();
    void StartController(int controllerId);
    void StartDtm();
    bool CreateSurfaceFromScans(const ScanSelection& selection);
    bool CreateSurfaceFromPoints(const PointList& list);

    OBS::ObserverC m_mainMenuObserver{[this](int code, int id) { OnMainMenuEvent(code, id); }};
    OBS::ObserverC m_subMenuObserver{[this](int code, int id) { OnSubMenuEvent(code, id); }};
    unsigned char m_savedReferenceSource = 0;  ///< comes back when no reference is made
};

}  // namespace PCC
