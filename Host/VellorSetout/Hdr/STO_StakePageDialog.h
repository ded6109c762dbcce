#pragma once

#include "API_Export.h"
#include "GUI_StandardDialog.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"
#include "ODM_DbTechnicalPoint.h"

namespace ABL {
class DataManagementPointCtrlC;
}
namespace STO {

class GuideCtrlC;
class NextPointsC;
class StakeoutControllerC;

/// Choice of the point, and the way to it.
class VELLOR_EXPORT StakePageDialogC : public OBS::CommandC, public GUI::StandardDialogC {
public:
    StakePageDialogC(int applicationId, StakeoutControllerC* controller, int stakeValue);

    ABL::DataManagementPointCtrlC* GetPointCtrl() const { return m_pPointCtrl; }

    /// One step forward in the list; true when it moved. Also behind F5.
    virtual bool StepToNextPoint();
    /// The same to one that has no peg.
    bool StepToUnstakedPoint();
    /// Each time the choice changes, by user or program. Base: the chosen point becomes the model's target.
    virtual void OnTargetChanged(int event, int value);
    /// When the page is first shown. Base: the points of the stakeout job, with SelectFirstPoint.
    virtual void FillPointList();
    /// False when the list lacks it.
    bool SetPoint(const ODM::DbTechnicalPointRefC& point);
    /// No target.
    void SetNoPoint();

    void OnInitDialog() override;
    void RefreshControls() override;

protected:
    /// Shown as long as there is no position.
    virtual StringC GetWaitingText() const;
    StakeoutControllerC* GetController() const { return m_pController; }
    /// In a list that was filled anew: the first one without a peg; when all have one, the first that may be staked.
    /// Then OnTargetChanged.
    void SelectFirstPoint();

private:
    void OnChoice(int event, int value);
    /// To the first one behind the chosen row.
    bool StepTo(const NextPointsC& points);

    StakeoutControllerC* m_pController;
    ABL::DataManagementPointCtrlC* m_pPointCtrl;  ///< held by the page, as the next one
    GuideCtrlC* m_pGuide;
    OBS::ObserverC m_choice;
};

}  // namespace STO
