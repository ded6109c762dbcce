#include "PWZ_ResectionResultsController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "PWZ_AppModel.h"
#include "PWZ_QualityPage.h"
#include "PWZ_ResectionMapController.h"
#include "PWZ_ResultsPage.h"
#include "PWZ_StationPage.h"
#include "PWZ_TargetsPage.h"
#include "PWZ_Texts.h"

namespace PWZ {
namespace {

using Dialog = GUI::MessageDialogC;

constexpr unsigned RESULT_MESSAGE = 8004;

void ShowMessage(int type, const StringC& text)
{
    GUI::ShowMessageBox(type, RESULT_MESSAGE, text, Dialog::MBR_Ok);
}

}  // namespace

bool ResectionResultsController::SetModel(GUI::ModelC* model)
{
    return VERIFY(dynamic_cast<AppModel*>(model) != nullptr) && TabbedControllerC::SetModel(model);
}

AppModel* ResectionResultsController::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void ResectionResultsController::OnInitController()
{
    SetTitle(StringC(0, HT_ResectionResults));
    m_pStationPage = new StationPage(*this, GetAppModel());
    auto* const map = new ResectionMapController(ResectionMapController::MM_Results);
    VERIFY(map->SetModel(GetAppModel()));
    VERIFY(AddPage(new ResultsPage(*this, GetAppModel()), StringC(0, HT_ResultsPage)));
    VERIFY(AddPage(m_pStationPage, StringC(0, HT_StationPage)));
    VERIFY(AddPage(new QualityPage(GetAppModel()), StringC(0, HT_QualityPage)));
    VERIFY(AddPage(new TargetsPage(*this, GetAppModel()), StringC(0, HT_TargetsPage)));
    VERIFY(AddPage(map, StringC(0, HT_MapPage)));
    SetKey(F5, StringC(0, HT_MoreTargets));
    SetKey(SHIFT_F2, StringC());
    UpdateKeys();
    TabbedControllerC::OnInitController();
}

void ResectionResultsController::UpdateKeys()
{
    m_bStored = false;
    if (GetAppModel()->GetResection()->Results()->IsPositionValid()) {
        SetKey(F1, StringC(0, HT_KeySet));
    } else {
        RemoveKey(F1);
    }
    RefreshKeys();
}

void ResectionResultsController::RefreshStationPage()
{
    m_pStationPage->UpdateScaleLines();
}

/// With the numbers behind them.
void ResectionResultsController::OnControllerActivated()
{
    TabbedControllerC::OnControllerActivated();
    if (!IsReturning()) {
        ShowResultMessages();
    }
}

void ResectionResultsController::ShowResultMessages() const
{
    const ResectionResults& results = *GetAppModel()->GetResection()->Results();
    if (results.HasSecondSolution()) {
        GUI::ShowHostMessage(HT_TwoSolutions);
    }
    if (results.IsPositionValid()) {
        ShowQualityMessages();
    } else {
        const bool isBadData = results.GetPositionError() == ResectionResults::RE_BadData;
        GUI::ShowHostMessage(isBadData ? HT_NoStationComputed : HT_NotEnoughTargets);
    }
}

void ResectionResultsController::ShowQualityMessages() const
{
    const AppModel& model = *GetAppModel();
    const ResectionResults& results = *model.GetResection()->Results();
    const auto show = [](bool isInaccurate, int inaccurate, bool hasOutlier, int outlier) {
        if (isInaccurate || hasOutlier) {
            GUI::ShowHostMessage(isInaccurate ? inaccurate : outlier);
        }
    };
    show(!results.IsPositionWithinTolerance(model.GetPositionTolerance()), HT_PositionInaccurate,
         results.HasDistanceOutlier(), HT_DistanceDoesNotFit);
    show(!results.IsOrientationWithinTolerance(model.GetOrientationTolerance()), HT_OrientationInaccurate,
         results.HasDirectionOutlier(), HT_DirectionDoesNotFit);
    if (results.GetHeightObservationCount() > 0) {
        show(!results.IsHeightWithinTolerance(model.GetHeightTolerance()), HT_HeightInaccurate,
             results.HasHeightOutlier(), HT_HeightDoesNotFit);
    }
    if (model.GetResection()->GetComputeScale() && !results.IsScalePlausible()) {
        GUI::ShowHostMessage(HT_ScaleNotPlausible);
    }
}

void ResectionResultsController::OnF1Pressed()
{
    AppModel& model = *GetAppModel();
    const ResectionResults& results = *model.GetResection()->Results();
    if (!results.IsPositionValid()) {
        return;  // a key that was taken away still calls
    }
    if (!results.IsHeightValid() && model.GetApplyComputedHeight()) {
        if (GUI::ShowHostMessage(HT_ConfirmNoHeight) != Dialog::MBR_Yes) {
            return;
        }
        model.SetApplyComputedHeight(false);
    }
    if (!m_bStored) {
        model.PrepareComputedSetup();
        m_bStored = model.Store();
    }
    if (!m_bStored) {
        ShowMessage(Dialog::MT_Error, StringC(APP_ID, M_PWZ_NOT_STORED));
        return;
    }
    model.KeepImages();
    if (!model.ActivateComputedSetup()) {
        ShowMessage(Dialog::MT_Error, GUI::FormatText(APP_ID, M_PWZ_NOT_ACTIVATED, StringC(0, HT_KeySet)));
        return;
    }
    ShowMessage(Dialog::MT_Information,
                StringC(0, model.GetApplyComputedHeight() ? L_STP_E_N_HT_ORI_TOK : L_STP_E_N_ORI_TOK));
    Close(EC_KEY_CONT);
}

void ResectionResultsController::OnF5Pressed()
{
    Close(EC_KEY_ESC);
}

}  // namespace PWZ
