/*
 * Shows the coordinates of the computed station and an orientation that is renewed while the page
 * is active. Activation attaches an observer to the position helper and starts it; deactivation or
 * destruction stops it. Each measurement from the helper passes its horizontal angle to the model.
 * Update fits the height box and the F3 and F4 keys to the present result, and the key handlers
 * change the resection and then refresh the model's values.
 */
#include "PWZ_ResultsPage.h"

#include "ABL_Business.h"
#include "ABL_OptPositionHelper.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_UserEventHandler.h"
#include "PWZ_AppModel.h"
#include "PWZ_ResectionResultsController.h"
#include "SDI_OPTMeasData.h"

#include <utility>

namespace PWZ {

using M = ResectionResultsModel;

ResultsPage::ResultsPage(ResectionResultsController& results, AppModel* model)
    : m_results(results), m_positionObserver([this](int handle, int value) { OnPositionUpdate(handle, value); })
{
    auto* const dialog = new GUI::StandardDialogC;
    const auto add = [dialog](int item, int label, int kind) {
        auto* const line = new GUI::ComboLineCtrlC(item, StringC(0, label), kind);
        line->SetCtrlState(GUI::CS_FocusUnable);
        VERIFY(dialog->AddCtrl(line));
    };
    add(M::MI_Easting, HT_Easting, GUI::IC_Distance);
    add(M::MI_Northing, HT_Northing, GUI::IC_Distance);
    add(M::MI_Height, HT_HeightLabel, GUI::IC_Distance);
    add(M::MI_NewOrientation, HT_NewOrientation, GUI::IC_AngleHz);
    VERIFY(dialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(0, HT_UseComputedHeight)), M::MI_ApplyComputedHeight));
    VERIFY(dialog->Group(M::MI_Easting, M::MI_Height));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    VERIFY(AddDialog(1, dialog, true));
    VERIFY(SetModel(model));
}

// The observer's callback holds a pointer to this page, so updates have to end before the page is
// gone.
ResultsPage::~ResultsPage()
{
    StopFollowing();
}

AppModel* ResultsPage::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void ResultsPage::OnInitController()
{
    constexpr int positionHelper = 7;
    // If this yields null, the page still works, but the orientation does not follow.
    m_pPositionHelper = std::dynamic_pointer_cast<ABL::OptPositionHelperI>(ABL::CreateBusiness(positionHelper));
    GControllerC::OnInitController();
}

void ResultsPage::OnPageActivated()
{
    // The exchange returns the former state, so repeated activation starts the helper only once.
    // The null test comes first: without a helper m_bFollowing stays false, and StopFollowing
    // never touches the null pointer.
    if (m_pPositionHelper != nullptr && !std::exchange(m_bFollowing, true)) {
        m_positionObserver.Attach(m_pPositionHelper->GetSubject());
        m_pPositionHelper->Start();
    }
    Update();
    GControllerC::OnPageActivated();
}

void ResultsPage::OnPageDeactivated()
{
    StopFollowing();
    GControllerC::OnPageDeactivated();
}

void ResultsPage::StopFollowing()
{
    // Detached before the helper stops, so that stopping it cannot lead to another update. Calling
    // this when nothing is running does no harm to the flag or the helper.
    m_positionObserver.Detach();
    if (std::exchange(m_bFollowing, false)) {
        m_pPositionHelper->Stop();
    }
}

void ResultsPage::OnPositionUpdate(int handle, int value)
{
    SDI::OPTMeasDataC angles;
    // Updates that yield no measurement leave the shown orientation as it was.
    if (m_pPositionHelper->GetMeasurement(handle, value, angles)) {
        GetAppModel()->SetNewOrientation(angles.GetHz());
    }
}

/// What the result allows.
void ResultsPage::Update()
{
    const Resection& resection = *GetAppModel()->GetResection();
    auto* const box = static_cast<GUI::CheckBoxCtrlC*>(GetCtrl(M::MI_ApplyComputedHeight));
    box->SetCtrlState(resection.Results()->IsHeightValid() ? GUI::CS_ReadWrite : GUI::CS_Disabled);
    // Robust weighting is offered from 4 targets on and not with Helmert; with 3 the key
    // disappears.
    if (resection.Targets()->Count() > 3 && !GetAppModel()->IsUsingHelmert()) {
        // The key names the weighting it switches to, not the one in use.
        SetKey(F3, StringC(0, GetAppModel()->GetWeightingRobust() ? HT_KeyStandard : HT_KeyRobust));
    } else {
        RemoveKey(F3);
    }
    if (resection.Results()->HasSecondSolution()) {
        SetKey(F4, StringC(0, HT_OtherSolution));
    } else {
        RemoveKey(F4);
    }
    m_results.UpdateKeys();
    RefreshKeys();
}

void ResultsPage::OnF3Pressed()
{
    // Update sets this key only when a choice of weighting is allowed, so its presence stands for
    // the whole condition.
    if (GetKey(F3) == nullptr) {
        return;
    }
    GetAppModel()->SetWeightingRobust(!GetAppModel()->GetWeightingRobust());
    // New weights need a new computation before the model's values are refreshed; Update then
    // changes the key's label.
    GetAppModel()->GetResection()->Calculate();
    GetAppModel()->UpdateResults();
    Update();
}

void ResultsPage::OnF4Pressed()
{
    Resection& resection = *GetAppModel()->GetResection();
    if (!resection.Results()->HasSecondSolution()) {
        return;
    }
    // Switches to the solution not selected now. Unlike F3 this calls no Calculate, only the
    // refresh of the shown values.
    resection.IsSecondSolutionSelected() ? resection.SelectSolutionOne() : resection.SelectSolutionTwo();
    GetAppModel()->UpdateResults();
}

}  // namespace PWZ
