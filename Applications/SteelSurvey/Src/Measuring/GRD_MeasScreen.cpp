/*
 * Builds a screen with a map and pages for measuring points, turns its keys into steps of the
 * measurement, and stores the point. The constructor creates the one survey model that the id
 * generator and the measuring base share. OnInitController needs the AppModel and builds the
 * dialog, the map and the canvas, in that order. The keys act by the measuring state, and the
 * instrument's key goes through the same F1 and F3 handlers. StorePoint saves the point and lets
 * its caller add records to it.
 */
#include "GRD_MeasScreen.h"

#include "ABLEx_ClearSelectedObjects.h"
#include "ABLEx_GsvTool.h"
#include "ABLEx_SurveyTabbedDialog.h"
#include "ABL_IdGenerator.h"
#include "ABL_MapCommandIds.h"
#include "ABL_PointIdModel.h"
#include "ABL_SystemState.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GMAT_DateTime.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_Message.h"
#include "ODM_DbApplication.h"
#include "SDI_Position.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"
#include "TPI_Sensor.h"

namespace GRD {

MeasScreen::MeasScreen()
{
    SetApplicationId(AT_AppId);
    auto* const survey = new TBL::SurveyModelC;
    m_surveyModel.SetModel(survey);
    // Corners and flanges have numbers of their own, and leave no gaps in the rows of other applications.
    ABL::IdGeneratorC(ABL::PointIdModelC::IK_Measured, survey, AT_AppId).Start();
    SetSurveyModel(survey);
    VERIFY(AddGuardController(CTL_MeasStart, CreateMeasStartController(TBL::MSF_SetupReminder)));
}

AppModel* MeasScreen::GetAppModel() const
{
    auto* const appModel = dynamic_cast<AppModel*>(GetModel());
    VERIFY(appModel != nullptr);
    return appModel;
}

void MeasScreen::OnInitController()
{
    if (GetAppModel() == nullptr) {
        return;
    }
    GetMeasResults()->SetSource(SDI::PositionC::CSRC_TotalStation);
    auto* const dialog = new ABLEx::SurveyTabbedDialog(AT_AppId);
    dialog->SetSurveyModel(GetSurveyModel());
    VERIFY(ReplaceTabbedDialog(dialog));
    // On the first run m_pGsv is still null here, so an override of AddPages can't reach the map
    // through GetGsv.
    AddPages();
    auto* const map = new GSV::GeospatialViewDialogC;
    m_pGsv = map->GetGsvCtrl();
    dialog->AddPages(map);
    m_pGsv->OfferViewType(GSV::VT_Plan);
    m_pGsv->OfferViewType(GSV::VT_Navigation);
    if (ABL_SystemState()->HasOption(ABL::SystemStateC::OP_OverviewCamera)) {
        m_pGsv->OfferViewType(GSV::VT_Camera);
    }
    InitGsv();
    m_gsvCanvas.SetGsvCtrl(m_pGsv);
    m_gsvCanvas.DrawColumns(GetAppModel()->GetMeasuredColumns());
    TabbedControllerC::OnInitController();
}

void MeasScreen::InitGsv()
{
    enum CommandT { CMD_TurnToHere = 1010, CMD_TurnToPoint = 1012 };
    m_pGsv->SetJob(GetAppModel()->GetMeasJobHelper());
    m_pGsv->SetObjectTypes({GSV::OT_AppData, GSV::OT_Point});
    m_pGsv->GetSelection()->SetSelectableTypes({GSV::OT_Point});

    ABLEx::GsvTool menu(m_pGsv);
    menu.AddItem(CMD_TurnToHere, StringC(0, CM_TURN_TO_HERE_TOK));
    menu.AddItem(CMD_TurnToPoint, StringC(0, CM_TURN_TO_POINT_TOK));
    menu.AddSeparator();
    menu.AddPlainItem(new ABLEx::ClearSelectedObjectCommand, StringC(0, CM_CLEAR_SELECTED_OBJECT_TOK),
                      ABL::CMD_CLEAR_SELECTED_OBJECT);
    menu.AddPlainItem(new ABLEx::ClearSelectedObjectsCommand, StringC(0, CM_CLEAR_SELECTED_OBJECTS_TOK),
                      ABL::CMD_CLEAR_SELECTED_OBJECTS);
}

void MeasScreen::OnControllerActivated()
{
    TabbedControllerC::OnControllerActivated();
    Activate();
    UpdateDisplay(GetMeasState());
}

bool MeasScreen::ConfirmClose(bool leaving)
{
    // With leaving false a running measurement goes on and the base class decides. Otherwise the
    // first try only stops it, and a later one gets past here once nothing is measuring.
    if (leaving && IsMeasuring()) {
        StopMeasurement();
        return false;
    }
    return TabbedControllerC::ConfirmClose(leaving);
}

// Keys.

void MeasScreen::UpdateDisplay(int state)
{
    ShowMeasuringKeys(state);
    if (state == MS_Averaging) {
        HideKey(F3);
    } else {
        SetKey(F3, StringC(0, HT_Store));
    }
    SetKey(SHIFT_F2, StringC(0, HT_View));
    ShowAveraging(state == MS_Averaging);
    RefreshKeys();
}

void MeasScreen::OnF1Pressed()
{
    if (GetMeasState() == MS_Averaging) {
        FinishAveraging();
    } else if (IsMeasuring()) {
        StopMeasurement();
    } else if (MayMeasure()) {
        ExecuteAll();
    }
}

void MeasScreen::OnF2Pressed()
{
    // The message is for a distance that could not be started. When the state or MayMeasure
    // forbids the try, StartDist isn't called and this message stays away.
    if (GetMeasState() == MS_Averaging) {
        ClearAveraging();
    } else if (GetMeasState() == MS_Ready && MayMeasure() && !StartDist()) {
        GUI::ShowHostMessage(HT_NotMeasured);
    }
}

void MeasScreen::OnF3Pressed()
{
    if (GetMeasState() != MS_Averaging && MayMeasure()) {
        Store();
    }
}

void MeasScreen::OnSHF2Pressed()
{
    m_pGsv->ZoomAll();
}

int MeasScreen::OnMeasHook(int code, int)
{
    constexpr int measureKey = 1;
    if (code != measureKey) {
        return code;
    }
    // In MS_Ready the key acts as F1, in other states as F3, which does nothing while averaging.
    // Code 1 gives 0 either way, while code 5 would come back as 5.
    GetMeasState() == MS_Ready ? OnF1Pressed() : OnF3Pressed();
    return 0;
}

// Storing.

void MeasScreen::NameResults(const char* name)
{
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    GetMeasResults()->SetApplication(
        GetApplicationRecord(name, ODM::DbApplicationC::RK_TotalStation, AT_AppId, version.GetNumber()));
}

bool MeasScreen::StorePoint(const std::function<bool(const ODM::DbTechnicalPointRefC& stored)>& addRecords)
{
    if (!HasMeasurement() || IsOnHold() || !PrepareStore()) {
        return false;
    }
    // The application must be named before it is asked for below: while it is null, nothing is
    // stored.
    SetResultsApplication();
    TBL::MeasResultsC& results = *GetMeasResults();
    results.SetTime(GMAT::Now());
    // The caller's records are added within StoreWith, so the message and AfterStore come only
    // after both the point and its records have succeeded.
    if (results.GetApplication().IsNull() || !results.StoreWith(addRecords)) {
        return false;
    }
    results.ShowPointStoreMessage();
    AfterStore();
    return true;
}

}  // namespace GRD
