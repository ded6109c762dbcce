/*
 * Runs the measuring screen: it creates the four pages, turns key presses into measurements and
 * keeps titles, keys and pages in step with the measuring state. The work of measuring and storing
 * is reached through inherited methods, while results and settings live in the application model
 * that the pages share. UpdateDisplay derives the keys from the state, so whatever changes the
 * mode calls it afterwards. SessionGuard is told of each start and stop, so that an interrupted
 * automatic run can be taken up again.
 */
#include "PBR_VerticalPlumb.h"

#include "ABL_DisplayMaskDialog.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"
#include "PBR_Config.h"
#include "PBR_Models.h"
#include "PBR_SessionGuard.h"
#include "PBR_SurveyTools.h"
#include "PBR_Tokens.h"
#include "PBR_VerticalPlumbGui.h"

namespace PBR {
namespace {

StringC Text(int token)
{
    return StringC(AT_AppId, token);
}

}  // namespace

void VerticalPlumbController::OnInitController()
{
    // Everything below casts or reads the model as AppModel, so without one no page is built.
    if (!VERIFY(dynamic_cast<AppModel*>(GetModel()) != nullptr)) {
        return;
    }
    SetApplicationId(AT_AppId);
    SetTitle(Text(T_PBR_VERTICAL_PLUMB));
    SetSurveyModel(GetAppModel().GetSurveyModel());

    constexpr int totalStation = 2;
    m_dlgPlumb = new VerticalPlumbDialog(&GetAppModel());
    m_dlgPlumb->SetId(1);
    VERIFY(AddPage(m_dlgPlumb, "Line", GUI::GetAppResourceUrl(AT_AppId, "TabIcons/VerticalPlumb_$SCALEFACTOR$.png")));
    m_dlgInfo = new InfoDialog(&GetAppModel());
    m_dlgInfo->SetId(2);
    VERIFY(AddPage(m_dlgInfo, "Data", GUI::GetAppResourceUrl(AT_AppId, "TabIcons/info_$SCALEFACTOR$.png")));
    auto* mask = new ABL::DisplayMaskDialogC(0, 0, GetAppModel().GetSurveyModel(), totalStation);
    mask->SetId(3);
    VERIFY(AddPage(mask, mask->GetTitle(), mask->GetIcon()));
    auto* map = CreateMapPage();
    map->SetId(4);
    VERIFY(AddPage(map, StringC(0, HT_MapPage)));

    TabbedControllerC::OnInitController();
}

void VerticalPlumbController::OnControllerActivated()
{
    if (!IsReturning()) {  // or an id that the user typed would be gone after a look at the tools
        UpdateNextPointId();
    }
    MeasurementC::Activate();
    if (!IsReturning()) {
        RestoreAutomatic();  // with the prism and the height that were in force
    }
    UpdateDisplay(GetMeasState());
    TabbedControllerC::OnControllerActivated();
}

// Leaving takes two steps while a measurement runs: the first attempt stops it and keeps the
// screen, the next one may close.
bool VerticalPlumbController::ConfirmClose(bool leaving)
{
    if (leaving && IsMeasuring()) {
        StopMeasurement();
        return false;
    }
    if (!TabbedControllerC::ConfirmClose(leaving)) {
        return false;
    }
    // Comes after the base class has agreed, or a refused close would end the automatic run. The 0
    // saved here is the same as after a stop with F5.
    if (leaving) {
        StopAutomatic();
        SessionGuard::Instance().Save(0, GetAppModel());
    }
    return true;
}

void VerticalPlumbController::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CID_Config && exitCode == EC_KEY_CONT) {
        ApplyConfig();
    }
    PlumbMeasurement::OnActiveControllerClosed(id, exitCode);
}

void VerticalPlumbController::ApplyConfig()
{
    // A copy, not a reference: the model gets other settings two lines below, and the comparisons
    // need the former ones.
    const AppConfigModel::SettingsT old = GetAppModel().GetSettings();
    const ConfigControllerC stored;
    GetAppModel().SetConfigModel(stored.GetCfgModel());
    const auto& settings = GetAppModel().GetSettings();
    // A running timer keeps its old interval, so it is started anew. Other changes leave the run
    // alone.
    if (IsAutomatic() && settings.m_dInterval != old.m_dInterval) {
        StopAutomatic();
        StartAutomatic();
        StoreAutomatic(true);
    }
    // A first face that was kept for a mean must not be paired, or left waiting, once the mode has
    // changed.
    if (settings.m_bTwoFaces != old.m_bTwoFaces) {
        ForgetFirstFace();
    }
    if (settings.m_iAffixType != old.m_iAffixType || settings.m_strAffix != old.m_strAffix) {
        UpdateNextPointId();
    }
    if (!IsAutomatic()) {
        GetAppModel().GetLog().CloseLog();  // the next row goes into the file that is set now
    }
    RefreshPages();
    UpdateDisplay(GetMeasState());
}

void VerticalPlumbController::RefreshPages()
{
    // Pages get their controls when they are first shown.
    if (m_dlgPlumb != nullptr && m_dlgPlumb->GetCtrl(1) != nullptr) {
        m_dlgPlumb->RefreshControls();
    }
    if (m_dlgInfo != nullptr && m_dlgInfo->GetCtrl(InfoDialog::LN_DeltaX) != nullptr) {
        m_dlgInfo->RefreshControls();
    }
}

void VerticalPlumbController::OnTabChange(int entered, int left)
{
    // Done before the base class changes the page, so that a reflector height typed on the page
    // being left already counts in the deviation on the one entered.
    UpdateResult();
    TabbedControllerC::OnTabChange(entered, left);
}

// Sets every key for the given state, as the keys of the former state are still there. While
// automatic, F1 to F3 are hidden, since a measurement by hand could ask questions that nobody is
// there to answer.
void VerticalPlumbController::UpdateDisplay(int state)
{
    if (state == MS_Ready && IsMeasuring()) {
        state = MS_Measuring;  // between the faces the telescope turns, and the program goes on
    }
    if (IsAutomatic()) {
        HideKey(F1);
        HideKey(F2);
        HideKey(F3);
        SetKey(F5, StringC(0, HT_Stop));
        SetTitle(Text(T_PBR_AUTO_ENABLED));
    } else {
        SetKey(F5, Text(K_PBR_AUTO));
        SetTitle(Text(IsSecondFaceDue() ? T_PBR_SECOND_FACE : T_PBR_VERTICAL_PLUMB));
        ShowMeasuringKeys(state);
        SetKey(F3, StringC(0, HT_Store));
    }
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    if (state == MS_Ready) {
        SetKey(SHIFT_F6, StringC(0, HT_Tools));
    } else {
        HideKey(SHIFT_F6);
    }
    ShowAveraging(state == MS_Averaging);
    RefreshKeys();
}

// One key with three meanings: it ends averaging, starts measuring and storing, or stops what is
// running.
void VerticalPlumbController::OnF1Pressed()
{
    if (GetMeasState() == MS_Averaging) {
        EndAveraging();
    } else if (!IsMeasuring()) {
        ExecuteAll();
    } else {
        StopMeasurement();
    }
}

void VerticalPlumbController::OnF2Pressed()
{
    if (GetMeasState() == MS_Averaging) {
        ClearAveraging();
        // The deviation came from the distances just cleared, so it goes with them and the pages
        // are drawn empty.
        GetAppModel().ResetResult();
        RefreshPages();
    } else if (!StartDist()) {
        GUI::ShowHostMessage(HT_NotMeasured);
    }
}

void VerticalPlumbController::OnF5Pressed()
{
    if (IsAutomatic()) {
        StopAutomatic();
    } else {
        StartAutomatic();
    }
    // The mode is asked for again, not assumed: if the start did not take effect, it is saved,
    // shown and reported as stopped.
    SessionGuard::Instance().Save(IsAutomatic() ? 1 : 0, GetAppModel());
    StoreAutomatic(IsAutomatic());
    UpdateDisplay(GetMeasState());
    GUI::ShowInfoText(Text(IsAutomatic() ? L_PBR_AUTO_START : L_PBR_AUTO_STOP));
}

void VerticalPlumbController::OnSHF1Pressed()
{
    Open(CID_Config, std::make_unique<ConfigControllerC>());
}

void VerticalPlumbController::OnSHF6Pressed()
{
    auto tools = std::make_unique<SurveyToolsController>(*this);
    // The menu reads the reference position from the model when it is initialised, so the model
    // has to be set before Open.
    tools->SetModel(GetModel());
    Open(CID_Tools, std::move(tools));
}

}  // namespace PBR
