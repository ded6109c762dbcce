// What the stake screen does when settings, values or pages change.

#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Format.h"
#include "WP_BaseMeasController.h"
#include "WP_BaseMeasControllerData.h"
#include "WP_ConfigContainer.h"
#include "WP_DefinedChainage.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadComboLine.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadMapHandler.h"
#include "WP_RoadMeasDialogs.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_StakeViewHelper.h"

namespace WP {

// Sends each changed setting to the parts that depend on it. Method and view can both be missing,
// the view for instance during a check, so each case tests what it uses. Only RC_ExtendLine reads
// data, where 1 means on and other values mean off.
void BaseMeasControllerC::OnRoadConfigChanged(int code, int data)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    StakeViewHelperC* const view = m_pData->m_pStakeView.get();
    constexpr int orientationPoint = 5011;
    switch (code) {
        case RoadConfigModelC::RC_Beep:
            HandleBeepNearPoint(true);
            break;
        case RoadConfigModelC::RC_DisplayMask:
            RebuildDisplayMask();
            break;
        case RoadConfigModelC::RC_ExtendLine:
            if (ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
                method != nullptr && wizard != nullptr) {
                // The order counts: the lines are switched first, then the method drops what it
                // holds about the polyline, and only then is the defined point calculated from the
                // lines as they are now.
                wizard->SetLinesExpanded(data == 1);
                method->InvalidatePolyline3DInfo();
                method->CalculateDefinedPoint(false);
            }
            break;
        case RoadConfigModelC::RC_Orientation:
        case orientationPoint:
            if (VERIFY(settings != nullptr)) {
                RetrieveOrientationPoint(settings->GetOrientation());
            }
            if (view != nullptr) {
                // The direction itself stays the same. It is handed to the view again after the
                // orientation point has been retrieved, and the key is brought in line with it.
                view->SetReverse(view->IsReverse());
                UpdateReverseKey();
            }
            break;
        case RoadConfigModelC::RC_Edited:
            if (method != nullptr) {
                method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
            }
            if (view != nullptr) {
                view->Configure();
            }
            break;
        case RoadConfigModelC::RC_ManualHeight:
            OnManualHeightSwitched();
            break;
        case RoadConfigModelC::RC_ChordChainage:
            // A string literal is never null, so its negation is false and VERIFY reports each
            // time this case is reached.
            VERIFY(!"Chainage along chord setting must not change after the stringline has been loaded");
            break;
        default:
            break;
    }
}

void BaseMeasControllerC::OnManualHeightSwitched() const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (!VERIFY(method != nullptr && model != nullptr)) {
        return;
    }
    // With a manual height in use, the method takes it up itself. The recalculation at the end
    // follows in both cases.
    if (SetoutMethodI::IsManualHeightUsed(configs)) {
        method->OnManualHeightChanged();
    } else if (!configs.IsCheckSetoutActive() && model->GetChainage(MVI_DefSta).IsValid()) {
        // Without a manual height the defined point is calculated anew. A check has no such point,
        // and without a valid chainage there is no place to calculate it for.
        method->CalculateDefinedPoint(false);
    }
    method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
}

void BaseMeasControllerC::OnMeasConfigChanged(int, int)
{
    SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
    if (VERIFY(method != nullptr)) {
        // Measurement settings are handed on with RM_PassOn, whereas changed road settings ask for
        // RM_Recalculate.
        method->OnRoadModelChanged(SetoutMethodI::RM_PassOn, 0);
    }
}

void BaseMeasControllerC::OnSetoutModelChanged(int item, int)
{
    // Changes of single items are ignored, so beep and cut or fill are updated once for a whole
    // set of values.
    if (item == SetoutModelC::SM_AllChanged) {
        HandleBeepNearPoint(false);
        ShowCutFill();
    }
}

/// Beside the arrows, whatever page and view are in front.
void BaseMeasControllerC::ShowCutFill() const
{
    const SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    GSV::GeospatialViewCtrlC* const map = GetRoadMapHandler()->GetGsvCtrl();
    if (model == nullptr || map == nullptr) {
        return;
    }
    const RCL::DoubleC height = model->GetDouble(MVI_BulVt);
    const double limit = model->GetLimit(MVI_DelVosPntStk);  // defined only where it is exceeded
    // A limit that is a number marks the value as exceeded; NaN gives false. The text is set even
    // for an invalid height, but the next line then hides it.
    map->SetInfoText(GUI::FormatCutFill(height.GetDbl(), false, limit), !GMP::IsNAN(limit));
    map->ShowInfoText(height.IsValid());
}

void BaseMeasControllerC::OnMapTypeChanged(int, int)
{
    // During a check there is no stake view, and nothing has to be drawn or switched.
    if (m_pData->m_pStakeView != nullptr) {
        UpdateReverseKey();
        m_pData->m_pStakeView->Draw();
    }
}

void BaseMeasControllerC::OnGeneralPageChanged(int code, int item)
{
    if (code == RoadComboLineC::ValueEntered && item == MVI_DefSta) {
        HandleDefineChainageEntered();
    }
    // Both pages can show the defined chainage, so a change on one refreshes the other. This comes
    // after the entry has been handled, so that the other page shows the outcome, and it happens
    // for every code, not just for an entered chainage.
    if (auto* const page = dynamic_cast<OffsetsMeasDialogC*>(GetPage(BaseMeasDialogC::DLG_Offsets))) {
        page->RefreshDefineChainageCtrl();
    }
}

void BaseMeasControllerC::OnOffsetsPageChanged(int code, int item)
{
    if (code == RoadComboLineC::ValueEntered && item == MVI_DefSta) {
        HandleDefineChainageEntered();
    }
    if (auto* const page = dynamic_cast<GeneralMeasDialogC*>(GetPage(BaseMeasDialogC::DLG_General))) {
        page->RefreshDefineChainageCtrl();
    }
}

/// A power cut must not send the crew back to where the task began, nor take its offsets away. What counts for a peg
/// beside the catch point is not the task's.
void BaseMeasControllerC::KeepTask() const
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    if (VERIFY(wizard != nullptr) && !IsStakeCatchPointOffsetPoint()) {
        wizard->StoreSetoutData();
    }
}

void BaseMeasControllerC::OnUserEvent(int event, int ctrlId)
{
    if (event == EV_Entered || event == EV_Ticked) {
        KeepTask();
    }
    SelectScopeControllerC::OnUserEvent(event, ctrlId);
}

void BaseMeasControllerC::HandleDefineChainageEntered()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    if (!VERIFY(model != nullptr && method != nullptr)) {
        return;
    }
    // The entry is copied before BringBackLast returns to the previous point, as the model may no
    // longer hold it afterwards.
    RCL::ChainageC chainage = model->GetChainage(MVI_DefSta);
    // While the user chooses one of several places, the point before is staked.
    DefinedChainageC(*model, *method).BringBackLast();
    // Nothing is staked here while a choice is still open. A chosen place arrives later through
    // OnChainageChecked, and a cancelled choice ends in OnActiveDialogClosed.
    if (CheckChainage(chainage)) {
        StakeChainage(chainage);
    }
}

/// One without a run of the road was refused.
void BaseMeasControllerC::StakeChainage(const RCL::ChainageC& chainage)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    // The tests run from left to right, so Set is reached only with both pointers present and a
    // valid chainage that has a scope. Whichever test fails, observers are still notified, with 0.
    const bool isStaked = VERIFY(model != nullptr && method != nullptr) && chainage.IsValid() &&
                          chainage.GetScopeId() != RCL::ChainageC::NO_SCOPE &&
                          DefinedChainageC(*model, *method).Set(chainage);
    GetSubject()->Notify(DEFINED_CHAINAGE_ENTERED, isStaked ? 1 : 0);
}

void BaseMeasControllerC::OnActiveDialogClosed(int id, int exitCode)
{
    SelectScopeControllerC::OnActiveDialogClosed(id, exitCode);
    // Any exit other than EC_KEY_CONT counts as a cancelled choice. With EC_KEY_CONT no
    // notification is sent from here, since StakeChainage sends its own.
    if (id == DLG_SelectScope && exitCode != EC_KEY_CONT) {
        GetSubject()->Notify(DEFINED_CHAINAGE_ENTERED, 0);  // nothing was chosen
    }
}

void BaseMeasControllerC::OnChainageChecked(const RCL::ChainageC& chainage)
{
    // Staking comes first, so that KeepTask stores the chainage that has just been set and not the
    // one before.
    StakeChainage(chainage);
    KeepTask();  // one that was typed is kept like everything that is entered
}

}  // namespace WP
