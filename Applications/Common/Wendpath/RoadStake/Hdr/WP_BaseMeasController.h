#pragma once

#include "OBS_Command.h"
#include "ODM_DbApplication.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPoint.h"
#include "WP_RoadConfigModel.h"
#include "WP_SelectScopeController.h"

#include <memory>

namespace ABL {
class SurveyModelC;
}
namespace GSV {
class GeospatialViewCtrlC;
}
namespace GUI {
class DialogC;
class TabbedDialogC;
}  // namespace GUI

namespace WP {

class BaseMeasControllerDataC;
class ObjectWizardModelC;
class RoadConfigModelC;
class RoadMapHandlerC;
class RoadTabbedDialogC;
class SetoutModelC;
class StakeViewHelperC;

/// The screen on which roads are staked and checked: pages with the values, the map, the keys. Applications derive from
/// it and add the instrument.
class BaseMeasControllerC : public OBS::CommandC, public SelectScopeControllerC {
public:
    /// Owns the handler; without one it makes its own.
    explicit BaseMeasControllerC(RoadMapHandlerC* mapHandler = nullptr);
    ~BaseMeasControllerC() override;

    /// That of WP_DefinedChainage.h.
    static OBS::SubjectC* GetSubject();

    GUI::TabbedDialogC* GetTabbedDialog() const;
    GUI::DialogC* GetPage(int dialogId) const;  ///< null when there is none

    bool SetModel(GUI::ModelC* model) override;
    GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline() const override;
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnActiveDialogClosed(int id, int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;
    void OnSHF1Pressed() override;
    void OnSHF2Pressed() override;
    void OnSHF4Pressed() override;
    void OnSHF5Pressed() override;
    void OnSHF6Pressed() override;

protected:
    // The instrument's side.
    virtual ABL::SurveyModelC* GetSurveyModel() const = 0;
    virtual void PrepareActivation() = 0;
    virtual OBS::SubjectC* GetMeasConfigSubject() = 0;
    virtual StakeViewHelperC* CreateStakeViewHelper(GSV::GeospatialViewCtrlC* view) = 0;  ///< for the caller
    virtual void HandleQuickCode() = 0;
    virtual int GetAveragingMode() const = 0;
    virtual void SetAveragingMode(int mode) = 0;
    virtual bool CheckAveraging() = 0;
    virtual bool CompleteAveraging() = 0;
    virtual int GetAveragingCount() const = 0;
    virtual void EnableMeasBeep(bool) {}

    /// The page at a position from 1 on; id 0 ends the list.
    virtual void GetDlgId(unsigned short position, int& id, StringC& title) const;
    virtual GUI::DialogC* CreateDlg(int id, StringC& icon);  ///< for the caller
    virtual void SetFunctionKeys();
    virtual ODM::DbApplicationC::ApplTypeT GetApplicationType() const;

    virtual void OnRoadConfigChanged(int code, int data);
    virtual void OnGeneralPageChanged(int code, int data);
    virtual void OnOffsetsPageChanged(int code, int data);
    virtual void OnMeasConfigChanged(int code, int data);
    virtual void OnSetoutModelChanged(int item, int data);
    virtual void OnMapTypeChanged(int code, int data);
    virtual void OnValidQuickCode(int code, int data);
    void OnChainageChecked(const RCL::ChainageC& chainage) override;

    /// The settings name the point that guidance is oriented to; the last one changes with each store.
    void RetrieveOrientationPoint(int orientation) const;

    // Around a stored point, called by the application.
    void InitPointResult();
    /// With the points that were stored under them.
    void StoreSettings() const;
    /// Into the log file, when the settings want one.
    void LogPoint(const ODM::DbTechnicalPointRefC& point) const;
    virtual void HandlePointAveraging();
    bool IsCatchPointStory() const;
    void HandleCatchPointStory(const ODM::DbTechnicalPointRefC& point);
    bool IsStakeCatchPointOffsetPoint() const;
    /// Opens the code of a line that points were joined to, in the place of one opened under the same number.
    void showLineEditCodeDialog(const ODM::DbFeatureRefC& feature, const StringC& code, unsigned controllerIdOffset);

    // The beep that gets faster near the point.
    virtual void HandleBeepNearPoint(bool restart);
    virtual bool IsNearPoint(unsigned short& percent) const;
    virtual void BeepNearPoint(bool near, unsigned short percent);

    RoadMapHandlerC* GetRoadMapHandler() const;
    /// The setout rests while it is open.
    void OpenController(int id, std::unique_ptr<GUI::ControllerC> controller);

private:
    friend class BaseMeasControllerDataC;

    RoadTabbedDialogC* GetRoadDialog() const;
    GSV::GeospatialViewCtrlC* AddMapView();
    void AddMapCommands(GSV::GeospatialViewCtrlC& map) const;
    void AddChildPages();
    bool AddPage(GUI::DialogC* page, int id, const StringC& title, const StringC& icon);
    void AddDisplayMask();
    void RebuildDisplayMask();

    // Keys and children.
    void AlterChainage(bool ahead);
    void UpdateReverseKey();
    void FollowPosition(bool follows);
    void OnHostCommandRun(int command, int);
    void ShowStakeMode(const SetoutModelC& model);
    bool LeaveStakeMode(SetoutModelC& model);
    void OnToolChosen(int command);
    void OnCatchPointStoryControllerClosed(int exitCode);
    void EnterStakeCatchPointOffsetMode();
    void ExitStakeCatchPointOffsetMode();
    void OpenCodeTemplates(bool save);
    void OnToolItemAutoSurveyClicked(int focusMethod);

    // Changes.
    void HandleDefineChainageEntered();
    void StakeChainage(const RCL::ChainageC& chainage);
    void KeepTask() const;
    void ShowCutFill() const;
    void OnManualHeightSwitched() const;

    // The points that guidance can be oriented to.
    void RetrieveOrientationPoints() const;

    std::unique_ptr<BaseMeasControllerDataC> m_pData;
};

}  // namespace WP
