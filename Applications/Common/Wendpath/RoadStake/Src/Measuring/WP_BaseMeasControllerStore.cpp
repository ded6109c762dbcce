// What the application calls around a stored point.

#include "ABL_AppSystemInfo.h"
#include "ABL_DMPointEditController.h"
#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FMT_PointLog.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "WP_BaseMeasController.h"
#include "WP_BaseMeasControllerData.h"
#include "WP_CatchPointStoryController.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_PanelInfo.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadMeasDialogs.h"
#include "WP_RoadTabbedDialog.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutType.h"
#include "WP_Tokens.h"

namespace WP {

// Gives the survey model a text for the point, but leaves point information that is already there
// untouched.
void BaseMeasControllerC::InitPointResult()
{
    ABL::SurveyModelC* const surveyModel = GetSurveyModel();
    if (surveyModel == nullptr || surveyModel->GetPointInfo() != nullptr) {
        return;
    }
    ODM::PointInfoC info;
    info.SetText("staked");
    surveyModel->SetPointInfo(info);
}

// A point that can't be logged is shown to the user as a message; nothing is returned, so the
// caller can't tell.
void BaseMeasControllerC::LogPoint(const ODM::DbTechnicalPointRefC& point) const
{
    const RoadConfigModelC* const settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    StringC error;
    if (VERIFY(settings != nullptr && !point.IsNull()) && !FMT::AddToLog(*settings, {point}, error)) {
        GUI::ShowInfoText(error);
    }
}

// Modes 0 and 3 check the measurements at any count, mode 1 only when there are two; other modes
// do nothing. When CheckAveraging holds, the user is told that they differ and the averaging is
// completed, otherwise the message gives the count. In mode 1 a count of 3 skips the check and
// leads straight to HT_MeanOfMany.
void BaseMeasControllerC::HandlePointAveraging()
{
    const int count = GetAveragingCount();
    const int mode = GetAveragingMode();
    const bool isAlways = mode == 0 || mode == 3;
    if (!isAlways && mode != 1) {
        return;
    }
    const bool isMean = isAlways || count == 2;
    if (isMean && CheckAveraging()) {
        GUI::ShowInfoText(StringC(0, isAlways ? HT_ManyDiffer : HT_TwoDiffer));
        CompleteAveraging();
    } else {
        GUI::ShowInfoText(GUI::FormatText(0, isMean ? HT_MeanOfTwo : HT_MeanOfMany, count));
    }
}

void BaseMeasControllerC::OnValidQuickCode(int, int)
{
    HandleQuickCode();
}

void BaseMeasControllerC::showLineEditCodeDialog(const ODM::DbFeatureRefC& feature, const StringC& code,
                                                 unsigned controllerIdOffset)
{
    std::unique_ptr<GUI::ControllerC> editor(ABL::CreateFeatureEditController(ABL::GetMeasurementJob(), feature, code));
    // An editor still open under this id is removed only once a new one exists; without one it
    // stays.
    if (editor != nullptr) {
        const auto id = static_cast<int>(controllerIdOffset);
        RemoveController(id);
        OpenController(id, std::move(editor));
    }
}

// Slopes: the catch point, then pegs beside it.

bool BaseMeasControllerC::IsCatchPointStory() const
{
    // The story belongs to staking a slope, with the advanced slope switched on in the wizard and
    // no slope method chosen. A missing wizard model counts as no.
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const int type = configs.GetActiveSetoutType();
    if (!IsStakeType(type) || !IsSlopeType(type)) {
        return false;
    }
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    return VERIFY(wizard != nullptr) && wizard->IsApplyAdvancedSlope() && wizard->GetSlopeMethod() == SLM_None;
}

// The state alone is not enough: it can still name an offset point when the active setout has
// changed to one without the story.
bool BaseMeasControllerC::IsStakeCatchPointOffsetPoint() const
{
    return IsCatchPointStory() && m_pData->m_cpsControl.IsOffsetPointState();
}

void BaseMeasControllerC::HandleCatchPointStory(const ODM::DbTechnicalPointRefC& point)
{
    if (!m_pData->m_cpsControl.RecordData(point)) {  // without a place nothing can be pegged beside it
        return;
    }
    // The id has to be free again, as the story is opened anew for each recorded point.
    RemoveController(CTL_ID_CATCH_POINT_STORY);
    OpenController(CTL_ID_CATCH_POINT_STORY,
                   std::make_unique<CatchPointStoryTabbledControllerC>(m_pData->m_cpsControl));
}

// Leaving with the continue or escape key ends the work on this catch point, while the command of
// the story goes on to a peg beside it. Other exit codes change nothing.
void BaseMeasControllerC::OnCatchPointStoryControllerClosed(int exitCode)
{
    if (exitCode == EC_KEY_CONT || exitCode == EC_KEY_ESC) {
        ExitStakeCatchPointOffsetMode();
    } else if (exitCode == CatchPointStoryControlC::CMD_ID_STAKE_CATCH_POINT_OFFSET) {
        EnterStakeCatchPointOffsetMode();
    }
}

// Turns the stake screen over to a peg beside the catch point. The general page is told first,
// then title, tabs and keys follow; ExitStakeCatchPointOffsetMode takes all of this back.
void BaseMeasControllerC::EnterStakeCatchPointOffsetMode()
{
    auto* const page = dynamic_cast<GeneralMeasDialogC*>(GetPage(BaseMeasDialogC::DLG_General));
    if (!VERIFY(page != nullptr)) {
        return;
    }
    page->EnterStakeCatchPointOffsetMode();
    GUI::TabbedDialogC& dialog = *GetTabbedDialog();
    dialog.SetTitle(StringC(TEXTS, T_STAKE_CATCH_POINT_OFFSET_TOK));
    // Tabs count from 0, while the positions start at POS_FirstDlg.
    constexpr int offsetsTab = POS_MeasOffsetDlg - POS_FirstDlg;
    // The user may be on the page that is about to be hidden, so the first one is opened before.
    if (dialog.GetActivePage() == offsetsTab) {
        dialog.SetActivePage(0);
    }
    VERIFY(dialog.SetTabInvisible(offsetsTab));
    for (const int key : {F4, F5, SHIFT_F6}) {
        ShowKey(key, false);
    }
    RefreshKeys();
}

void BaseMeasControllerC::ExitStakeCatchPointOffsetMode()
{
    auto* const page = dynamic_cast<GeneralMeasDialogC*>(GetPage(BaseMeasDialogC::DLG_General));
    if (!VERIFY(page != nullptr)) {
        return;
    }
    page->ExitStakeCatchPointOffsetMode();
    GUI::TabbedDialogC& dialog = *GetTabbedDialog();
    dialog.SetTitle(GetDialogTitleStr(dialog.GetId()));
    VERIFY(dialog.SetTabVisible(POS_MeasOffsetDlg - POS_FirstDlg));
    // Sets up the keys again, after some were hidden on entering.
    SetFunctionKeys();
    RefreshKeys();
    // Has to come before the calculation below, which would otherwise start from the chainage and
    // state of the offset point.
    m_pData->m_cpsControl.Reset();
    // The way leads to the slope again, not to the catch point that is done.
    if (SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod();
        VERIFY(method != nullptr)) {
        method->CalculateDefinedPoint(false);
        method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
    }
}

}  // namespace WP
