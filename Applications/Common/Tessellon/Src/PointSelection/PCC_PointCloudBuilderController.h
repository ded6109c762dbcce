#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

#include <memory>

namespace PCC {

class AppModel;
struct PointList;
struct ScanSelection;

/// A shape keeps the coordinates that its points had when it was built. When one was corrected since, the user hears of
/// it.
void TellMovedPoint(const AppModel& model);

/// The choice of the points that are compared. Closes with EC_KEY_CONT once the application model has them.
class PointCloudBuilderController : public GUI::ControllerC {
public:
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int controllerId, int exitCode) override;

    virtual void OnMenuEvent(int eventCode, int itemId);

private:
    enum DialogT { DLG_Menu = 1 };
    enum ControllerT {
        CTL_ScanMeas = 1,
        CTL_ScanManagement = 2,
        CTL_PointManagement = 3,
        CTL_GridPoints = 4,
        CTL_PointsImporter = 5,
    };

    AppModel* GetAppModel() const;
    void CreateMenu();
    std::unique_ptr<GUI::ControllerC> CreateController(int controllerId);
    void RunController(int controllerId);
    void MarkScansOfLastTime();
    void StartSurvey();
    void GoOn();

    bool BuildCloudFromScans(ScanSelection selection);
    bool BuildCloudFromPoints(const PointList& list);
    bool BuildGridCloud(const PointList& list);

    OBS::ObserverC m_menuObserver{[this](int code, int id) { OnMenuEvent(code, id); }};
};

}  // namespace PCC
