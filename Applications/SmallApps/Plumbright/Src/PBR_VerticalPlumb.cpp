#include "PBR_VerticalPlumb.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_DisplayMaskDialog.h"
#include "ABL_JobHelperRef.h"
#include "ABL_SystemState.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CPI_Sensor.h"
#include "GMAT_Angle.h"
#include "GMAT_DateTime.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_Resource.h"
#include "MAT_Inverse.h"
#include "ODM_DbError.h"
#include "OS_EventLoop.h"
#include "PBR_Config.h"
#include "PBR_Models.h"
#include "PBR_SessionGuard.h"
#include "PBR_SurveyTools.h"
#include "PBR_Tokens.h"
#include "PBR_VerticalPlumbGui.h"
#include "RSC_VoicePromptManager.h"
#include "TBL_MeasProgram.h"
#include "TBL_MeasResults.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

namespace PBR {
namespace {

constexpr const char* LOG = "PBR_Plumbright";
constexpr int MAX_FAILURES = 3;

StringC Text(int token)
{
    return StringC(AT_AppId, token);
}

}  // namespace

void DbReferenceAccessor::Set(const StringC& id, const CoordinatesT& reference)
{
    SetValue("RefName", id);
    SetValue("RefX", reference.x);
    SetValue("RefY", reference.y);
    SetValue("RefZ", reference.z);
}

void DbOffsetAccessor::Set(double dX, double dY, double dZ)
{
    SetValue("OffsetX", dX);
    SetValue("OffsetY", dY);
    SetValue("OffsetZ", dZ);
}

int MeasErrorHandler::HandleMeasError(unsigned code, unsigned kind, int detail)
{
    API::Log(LOG, 3, "HandleMeasError %u, %u, %d", code, kind, detail);
    // Unknown or void; by the user, the distance meter or the prism search.
    const bool mayPass = code <= 1 || kind == 1 || kind == 2 || kind == 5;
    return mayPass ? int(TBL::HK_ErrorIgnored) : MeasErrorHandlerC::HandleMeasError(code, kind, detail);
}

VerticalPlumbController::VerticalPlumbController()
{
    VERIFY(AddGuardController(CID_MeasStart, CreateMeasStartController()));
}

VerticalPlumbController::~VerticalPlumbController() = default;

AppModel& VerticalPlumbController::GetAppModel() const
{
    return static_cast<AppModel&>(*GetModel());
}

void VerticalPlumbController::OnInitController()
{
    if (!VERIFY(dynamic_cast<AppModel*>(GetModel()) != nullptr)) {
        return;
    }
    SetApplicationId(AT_AppId);
    SetTitle(Text(T_PBR_VERTICAL_PLUMB));
    SetSurveyModel(GetAppModel().GetSurveyModel());

    constexpr int totalStation = 2;
    m_dlgPlumb = new VerticalPlumbDialog(&GetAppModel());
    m_dlgPlumb->SetId(1);
    VERIFY(AddPage(m_dlgPlumb, "Meas", GUI::GetAppResourceUrl(AT_AppId, "TabIcons/VerticalPlumb_$SCALEFACTOR$.png")));
    m_dlgInfo = new InfoDialog(&GetAppModel());
    m_dlgInfo->SetId(2);
    VERIFY(AddPage(m_dlgInfo, "Data", GUI::GetAppResourceUrl(AT_AppId, "TabIcons/info_$SCALEFACTOR$.png")));
    auto* mask = new ABL::DisplayMaskDialogC(0, 0, GetAppModel().GetSurveyModel(), totalStation);
    mask->SetId(3);
    VERIFY(AddPage(mask, mask->GetTitle(), mask->GetIcon()));
    AddMapPage();

    m_timerObserver.Attach(m_timer.GetSubject());
    RestoreAutomatic();
    WriteReferenceRecord();
    TabbedControllerC::OnInitController();
}

void VerticalPlumbController::AddMapPage()
{
    auto* page = new GSV::GeospatialViewDialogC;
    page->SetId(4);
    GSV::GeospatialViewCtrlC& map = *page->GetGsvCtrl();
    map.SetJob(ABL::JobHelperRefC());
    map.OfferViewType(GSV::VT_Navigation);
    if (ABL_SystemState()->HasOption(ABL::SystemStateC::OP_OverviewCamera)) {
        map.OfferViewType(GSV::VT_Camera);
    }
    VERIFY(AddPage(page, StringC(0, HT_MapPage)));
}

void VerticalPlumbController::WriteReferenceRecord()
{
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    constexpr int kind = 2;
    constexpr int totalStationSource = 80;
    const auto application = GetApplicationRecord("Plumbright", kind, AT_AppId, version.GetNumber());
    GetMeasResults()->SetApplication(application);
    GetMeasResults()->SetSource(totalStationSource);
    if (application.IsNull()) {
        return;
    }
    ODM::DbTransactionC transaction;
    try {
        transaction.Begin();
        DbReferenceAccessor accessor;
        accessor.Attach(*application);
        accessor.Set(GetAppModel().GetReferenceId(), ConvertPosition(GetAppModel().GetReferencePosition()));
        transaction.Commit();
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error);
    }
}

void VerticalPlumbController::OnControllerActivated()
{
    if (!IsReturning()) {  // or an id that the user typed would be gone after a look at the tools
        UpdateNextPointId();
    }
    MeasurementC::Activate();
    UpdateDisplay(GetMeasState());
    TabbedControllerC::OnControllerActivated();
}

bool VerticalPlumbController::ConfirmClose(bool leaving)
{
    if (leaving && IsMeasuring()) {
        StopMeasurement();
        return false;
    }
    if (!TabbedControllerC::ConfirmClose(leaving)) {
        return false;
    }
    if (leaving) {
        StopAutomatic();
        SessionGuard::Instance().Save(0, GetAppModel());
    }
    return true;
}

void VerticalPlumbController::OnActiveControllerClosed(int id, int exitCode)
{
    API::Log(LOG, 3, "OnActiveControllerClosed(%d %d)", id, exitCode);
    if (id == CID_Config && exitCode == EC_KEY_CONT) {
        ApplyConfig();
    }
    const bool mayRetry = id == CID_PositTelescop && m_bTurningToRetry;
    if (id != -1) {
        RemoveController(id);
    }
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
    if (mayRetry) {
        m_bTurningToRetry = false;
        ExecuteAll();
    }
}

StringC VerticalPlumbController::GetLineId() const
{
    const auto& settings = GetAppModel().GetSettings();
    return MakePointId(GetAppModel().GetReferenceId(), settings.m_iAffixType, settings.m_strAffix);
}

void VerticalPlumbController::UpdateNextPointId()
{
    GetAppModel().GetSurveyModel()->SetPointId(GetLineId());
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

/// It may be corrected after the measurement.
void VerticalPlumbController::FollowReflectorHeight()
{
    AppModel& model = GetAppModel();
    if (!(model.GetSurveyModel()->GetCurrentPosition() == model.GetResult().m_position)) {
        model.CalculateDeviation(model.GetResult().m_angles.GetFaceKind());
    }
}

void VerticalPlumbController::OnTabChange(int entered, int left)
{
    if (m_bMeasuredSinceKept && GetAppModel().HasResult()) {  // what is stored stays as it was stored
        FollowReflectorHeight();
        RefreshPages();
    }
    TabbedControllerC::OnTabChange(entered, left);
}

// Keys.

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
        SetTitle(Text(m_bFace1Kept && !IsMeasuring() ? T_PBR_SECOND_FACE : T_PBR_VERTICAL_PLUMB));
        ShowMeasuringKeys(state, HT_Stop);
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

void VerticalPlumbController::OnF1Pressed()
{
    if (!IsMeasuring()) {
        ExecuteAll();
    } else {
        StopMeasurement();
    }
}

void VerticalPlumbController::OnF2Pressed()
{
    if (GetMeasState() == MS_Averaging) {
        EndAveraging();
    } else if (!StartDist()) {
        GUI::ShowHostMessage(HT_NotMeasured);
    }
}

void VerticalPlumbController::OnF3Pressed()
{
    if (IsOnHold()) {
        return;
    }
    if (!m_bMeasuredSinceKept && !IsMeasuring()) {
        if (GetAppModel().HasResult()) {
            GUI::ShowInfoText(Text(m_bFace1Kept ? I_PBR_SECOND_FACE : I_PBR_STORED_ALREADY));
        } else {  // what was measured for another reference does not count
            GUI::ShowHostMessage(HT_NoMeasurement);
        }
        return;
    }
    TBL::MeasProgramC program;
    if (GetAppModel().GetSettings().m_bTwoFaces) {
        if (!m_bMeasuredSinceKept) {
            GUI::ShowHostMessage(HT_NoMeasurement);
            return;
        }
        m_bMeasuredSinceKept = false;
        // The telescope may have stayed in the first face, unplugged or stopped while it turned.
        if (!m_bFace1Kept || !AreBothFaces(m_face1, GetSurveyModel()->GetCurrentMeasurement())) {
            program.Append(TBL::MeasProgramC::MP_KeepFirst);
            program.Append(TBL::MeasProgramC::MP_ChangeFace);
            RunProgram(program, 0.0, 0.0, false);
            UpdateDisplay(GetMeasState());
            return;
        }
        program.Append(TBL::MeasProgramC::MP_KeepSecond);
        program.Append(TBL::MeasProgramC::MP_Average);
    }
    program.Append(TBL::MeasProgramC::MP_Store);
    RunProgram(program, 0.0, 0.0, false);
}

void VerticalPlumbController::OnF5Pressed()
{
    if (IsAutomatic()) {
        StopAutomatic();
    } else {
        StartAutomatic();
    }
    SessionGuard::Instance().Save(IsAutomatic() ? 1 : 0, GetAppModel());
    StoreAutomatic(IsAutomatic());
    UpdateDisplay(GetMeasState());
    GUI::ShowInfoText(Text(IsAutomatic() ? L_PBR_AUTO_START : L_PBR_AUTO_STOP));
}

void VerticalPlumbController::OnSHF1Pressed()
{
    if (GetController(CID_Config) == nullptr) {
        AddController(CID_Config, new ConfigControllerC);
    }
    VERIFY(SetActiveController(CID_Config, true));
}

void VerticalPlumbController::OnSHF6Pressed()
{
    if (GetController(CID_Tools) == nullptr) {
        auto* tools = new SurveyToolsController(*this);
        tools->SetModel(GetModel());
        AddController(CID_Tools, tools);
    }
    VERIFY(SetActiveController(CID_Tools, true));
}

void VerticalPlumbController::ApplyConfig()
{
    const AppConfigModel::SettingsT old = GetAppModel().GetSettings();
    const ConfigControllerC stored;
    GetAppModel().SetConfigModel(stored.GetCfgModel());
    const auto& settings = GetAppModel().GetSettings();
    if (IsAutomatic() && settings.m_dInterval != old.m_dInterval) {
        StopAutomatic();
        StartAutomatic();
        StoreAutomatic(true);
    }
    if (settings.m_iAffixType != old.m_iAffixType || settings.m_strAffix != old.m_strAffix) {
        UpdateNextPointId();
    }
    if (!IsAutomatic()) {
        GetAppModel().CloseLog();  // the next row goes into the file that is set now
    }
    RefreshPages();
    UpdateDisplay(GetMeasState());
}

// Measuring.

bool VerticalPlumbController::ExecuteAll()
{
    GetAppModel().ResetResult();
    m_bFace1Kept = false;
    return GetAppModel().GetSettings().m_bTwoFaces ? StartTwoFaces(1, 1, 1) : MeasurementC::ExecuteAll();
}

void VerticalPlumbController::CaptureFace1()
{
    m_face1 = GetSurveyModel()->GetCurrentMeasurement();
    m_bFace1Kept = true;
    MeasurementC::CaptureFace1();
}

void VerticalPlumbController::CaptureFace2()
{
    m_face2 = GetSurveyModel()->GetCurrentMeasurement();
    MeasurementC::CaptureFace2();
}

void VerticalPlumbController::CreateTwoFaceAverage(bool flag)
{
    API::Log(LOG, 3, "CreateTwoFaceAverage: %d", flag);
    if (CorrectSecondFace(m_face1, m_face2)) {
        SetSecondFace(m_face2);
    }
    m_bFace1Kept = false;
    MeasurementC::CreateTwoFaceAverage(flag);
}

void VerticalPlumbController::CreateTwoFaceAverageResult(bool flag)
{
    API::Log(LOG, 3, "CreateTwoFaceAverageResult: %d", flag);
    MeasurementC::CreateTwoFaceAverageResult(flag);
    GetAppModel().CalculateDeviation(SDI::OPTMeasDataC::FK_Mean);
    RefreshPages();
}

void VerticalPlumbController::OnMeasurementEvent(int event, int state)
{
    API::Log(LOG, 3, "OnDistMeasMethodEvent %d, %d", event, state);
    if (event == TBL::ME_Started) {
        GetAppModel().ResetResult();  // if this one fails, the one before must not stand for it
        RefreshPages();
    }
    if (event == TBL::ME_Completed) {
        m_bMeasuredSinceKept = true;
        GetAppModel().CalculateDeviation();
        RefreshPages();
    }
    MeasurementC::OnMeasurementEvent(event, state);
}

void VerticalPlumbController::OnTargetPointMeasFinished(int result)
{
    API::Log(LOG, 3, "OnTargetPointMeasFinished(%d)", result);
    MeasurementC::OnTargetPointMeasFinished(result);
    UpdateDisplay(GetMeasState());
    if (result == 0) {
        m_iFailures = 0;
        if (m_bFace1Kept) {
            GUI::ShowInfoText(Text(I_PBR_SECOND_FACE));
        }
    }
    if (result != 1) {
        return;
    }
    API::Log(LOG, 4, "Measurement error... %d", ++m_iFailures);
    if (!m_bMeasuringByItself) {
        return;
    }
    if (m_iFailures < MAX_FAILURES) {
        ExecuteAll();
        return;
    }
    m_bTurningToRetry = m_iFailures == MAX_FAILURES && m_lastResult.IsPresent();
    if (!m_bTurningToRetry || !PositTelescope(m_lastResult.m_position)) {
        m_bTurningToRetry = false;
        GUI::ShowInfoText(Text(I_PBR_MEASURE_FAILED));
    }
}

// Storing.

bool VerticalPlumbController::ValidateMeasData()
{
    API::Log(LOG, 3, "ValidateMeasData");
    if (m_bMeasuringByItself && GetSurveyModel()->GetPointId().IsEmpty()) {
        UpdateNextPointId();  // nobody is there to type one
    }
    if (!MeasurementC::ValidateMeasData()) {
        return false;
    }
    if (m_bMeasuringByItself || GetAppModel().IsCalculationMeasValid()) {
        return true;
    }
    using MessageT = GUI::MessageDialogC;
    StringC text;
    text.Format(Text(M_PBR_POSITION_DIFF), GUI::FormatValue(GetAppModel().GetResult().GetHorizontalDifference()));
    return GUI::ShowMessageBox(MessageT::MT_Warning, 0, text, MessageT::MBR_Ok | MessageT::MBR_Refuse) !=
           MessageT::MBR_Refuse;
}

bool VerticalPlumbController::Store()
{
    API::Log(LOG, 3, "Store");
    if (!HasMeasurement() || IsOnHold() || !PrepareStore()) {
        return false;
    }
    AppModel& model = GetAppModel();
    FollowReflectorHeight();
    const bool toJob = !m_bMeasuringByItself || model.GetSettings().m_bStoreToJob;
    if (toJob && !StoreInJob()) {
        return false;
    }
    m_lastResult = model.GetResult();
    if (toJob) {
        ReportStored();
    }
    if (model.GetSettings().m_bSendMessage) {
        model.SendResult(m_lastResult);
    }
    CheckFreeSpace();
    if (model.GetSettings().m_bLog) {
        model.WriteLogRow(m_lastResult);
    }
    m_bMeasuringByItself = false;
    m_bMeasuredSinceKept = false;
    RefreshPages();
    const bool isNamedAfterLine = model.GetSurveyModel()->GetPointId() == GetLineId();
    MeasurementC::AfterStore();
    if (isNamedAfterLine) {
        UpdateNextPointId();  // counted on, it would name another reference point
    }
    UpdateDisplay(GetMeasState());
    return true;
}

bool VerticalPlumbController::StoreInJob()
{
    TBL::MeasResultsC& results = *GetMeasResults();
    results.SetTime(GMAT::Now());
    if (!results.Check()) {
        return false;
    }
    try {
        if (!results.GetApplication().IsNull()) {
            const PrismCalcResult& result = GetAppModel().GetResult();
            DbOffsetAccessor accessor;
            const auto offsets =
                ODM::DbPointResultC::Create(results.GetStoredPoint().GetDatabase(), accessor.GetAccessorName(),
                                            *results.GetApplication(), *results.GetStoredPoint());
            accessor.Attach(*offsets);
            accessor.Set(result.m_dX, result.m_dY, result.m_dZ);
        }
    } catch (const ODM::DbErrorC& error) {
        results.Abort();
        ODM::DbTransactionC().HandleError(error);
        return false;
    }
    // No mean of all that have this id, as Finish would make: the line moves, and the reference point may have it, too.
    return results.Complete();
}

void VerticalPlumbController::ReportStored()
{
    const bool isOut = m_bMeasuringByItself && !GetAppModel().IsCalculationMeasValid();
    StringC text;
    text.Format(Text(isOut ? I_PBR_POINT_OUT_TOLERANCE : I_PBR_POINT_STORED), GetSurveyModel()->GetPointId());
    GUI::ShowInfoText(text);
    if (!isOut) {
        RSC::PlaySystemSound("AUTO_LOGGED_POINTS");
    }
}

void VerticalPlumbController::CheckFreeSpace()
{
    AppModel& model = GetAppModel();
    if (model.IsLogDisabled() || (!model.GetSettings().m_bLog && !model.GetSettings().m_bStoreToJob)) {
        return;
    }
    constexpr unsigned long long enough = 50 * 1024;
    unsigned long long bytes = enough;
    CPI::Sensor()->GetFreeSpaceOnDevice(ABL::AppSystemInfoC::GetDefaultDevice(), &bytes);
    if (bytes < enough) {
        model.DisableLog();
        // Not from here: while it waits for an answer, automatic measuring goes on.
        OS::EventLoopC::Get().Post([] {
            GUI::ShowMessageBox(GUI::MessageDialogC::MT_Warning, 9003, Text(M_PBR_NO_FREE_SPACE),
                                GUI::MessageDialogC::MBR_Ok);
        });
    }
}

// Measuring by itself.

void VerticalPlumbController::PrepareInstrument()
{
    m_errorHandler.Enable();
    TPI::MeasDataC config;
    if (!config.Get()) {
        return;
    }
    m_measConfigBackup = config;
    config.SetATRMode(TPI::MeasDataC::AM_On);
    config.SetEDMKind(TPI::MeasDataC::EK_IR);
    config.SetEDMMode(TPI::MeasDataC::EM_Standard);
    VERIFY(config.Activate());
}

void VerticalPlumbController::StartLoop()
{
    m_timer.StartLoop(static_cast<unsigned>(GetAppModel().GetSettings().m_dInterval));
}

void VerticalPlumbController::StartAutomatic()
{
    API::Log(LOG, 4, "Automatic measure ON");
    PrepareInstrument();
    GetAppModel().ResetResult();
    m_bMeasuringByItself = true;
    m_iFailures = 0;
    ExecuteAll();
    StartLoop();
    GetAppModel().SetNextMeasTime(m_timer.GetWakeUpTime());
    RefreshPages();
}

/// The battery fell out while it measured by itself: it goes on.
void VerticalPlumbController::RestoreAutomatic()
{
    constexpr unsigned secondsToStart = 5;
    if (IsAutomaticStored()) {
        PrepareInstrument();
        m_timer.Start(secondsToStart);
        GetAppModel().SetNextMeasTime(m_timer.GetWakeUpTime());
        SessionGuard::Instance().Save(1, GetAppModel());
    }
}

void VerticalPlumbController::OnTimer()
{
    API::Log(LOG, 4, "Automatic measure");
    if (IsMeasuring() || GetController(CID_PositTelescop) != nullptr) {
        API::Log(LOG, 4, "Can not start a new measure when other is running. Increase the timer.");
    } else {
        m_bMeasuringByItself = true;
        m_iFailures = 0;
        ExecuteAll();
    }
    if (!m_timer.IsLoop()) {
        StartLoop();
        UpdateDisplay(GetMeasState());
    }
    GetAppModel().SetNextMeasTime(m_timer.GetWakeUpTime());
    RefreshPages();
}

void VerticalPlumbController::StopAutomatic()
{
    API::Log(LOG, 4, "Automatic measure OFF");
    StopMeasurement();
    m_errorHandler.Disable();
    m_timer.Stop();
    m_bMeasuringByItself = false;
    m_bTurningToRetry = false;
    StoreAutomatic(false);
    if (m_measConfigBackup) {
        m_measConfigBackup->GiveBack();
        m_measConfigBackup.reset();
    }
    GetAppModel().SetNextMeasTime(-1.0);
    GetAppModel().CloseLog();
    RefreshPages();
}

// Turning the telescope.

void VerticalPlumbController::PositTelescopeToZenith()
{
    API::Log(LOG, 3, "PositTelescopeToZenith");
    SDI::OPTMeasDataC angles;
    if (!TPI::Sensor()->GetAngles(angles) || !PositTelescope(angles.GetHz(), 0.0)) {
        GUI::ShowInfoText(StringC(0, HT_NotTurned));
    }
}

void VerticalPlumbController::PositTelescopeToReference()
{
    API::Log(LOG, 3, "PositTelescopeToReference");
    if (!PositTelescope(GetAppModel().GetReferencePosition())) {
        GUI::ShowInfoText(StringC(0, HT_NotTurned));
    }
}

bool VerticalPlumbController::PositTelescope(const SDI::PositionC& target)
{
    TPI::InstrumentSetupC setup;
    if (!setup.Get()) {
        return false;
    }
    MAT::InverseC direction;
    const int result = MAT::Inverse(direction, setup.GetStationPosition(), target, setup.GetDeltaAzimuthCorrection(),
                                    setup.GetInstrumentHeight());
    switch (result) {
        case MAT::MAT_3DSolution:
            return PositTelescope(direction.hz, direction.v);
        case MAT::MAT_2DSolution:
            return PositTelescope(direction.hz, std::nullopt);
        case MAT::MAT_SamePlace: {  // right above the station every bearing leads there
            SDI::OPTMeasDataC angles;
            return direction.heightDifference > 0.0 && TPI::Sensor()->GetAngles(angles) &&
                   PositTelescope(angles.GetHz(), 0.0);
        }
        default:
            return false;
    }
}

bool VerticalPlumbController::PositTelescope(double hz, std::optional<double> v)
{
    API::Log(LOG, 4, "PositTelescope %.4f, %.4f\n", GMAT::FromRadians(hz, GMAT::AU_Gon),
             GMAT::FromRadians(v.value_or(-1.0), GMAT::AU_Gon));
    auto* turn = new TBL::PositTelescopeControllerC;
    if (v) {
        turn->SetTarget(hz, *v);
    } else {
        turn->SetTarget(hz);
    }
    if (!AddController(CID_PositTelescop, turn)) {
        delete turn;  // it turns already
        return false;
    }
    return VERIFY(SetActiveController(CID_PositTelescop, true));
}

}  // namespace PBR
