/*
 * Leads the user, or the automatic search, from prism to prism and finally to the station. A
 * measurement runs as a program of steps: ContinueMeas checks each step, Store turns the result
 * into a reflector of the model, and OnTargetPointMeasFinished decides what comes next. In manual
 * mode it then waits for the user; in search mode it posts an event for the next run, asks for
 * help or computes. Compute matches the reflectors with known points, tells what is doubtful or
 * left out, and calculates the station. The members m_firstFace, m_newImages and
 * m_bAlreadyMeasured belong to the prism in progress and are cleared between measurements.
 */
#include "PWZ_SurveyController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_JobHelper.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUIEx_ProgressDialog.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "MAT_Angle.h"
#include "ODM_DbDatabase.h"
#include "PWZ_AppModel.h"
#include "PWZ_LinkImageHandler.h"
#include "PWZ_MeasureDataPage.h"
#include "PWZ_PrismSearchController.h"
#include "PWZ_ResectionMapController.h"
#include "PWZ_Texts.h"
#include "TBL_CameraService.h"
#include "TBL_MeasProgram.h"
#include "TBL_SurveyModel.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"

#include <cmath>

namespace PWZ {
namespace {

using Dialog = GUI::MessageDialogC;
using Program = TBL::MeasProgramC;

/// There is nothing to recognise without a prism.
bool IsRecognitionOn(const TPI::MeasDataC& config)
{
    return config.GetATRMode() == SDI::OPTMeasDataC::AM_On && !config.IsReflectorless();
}

/// What follows the last distance to a prism.
void AppendRecording(Program& program)
{
    for (const int step :
         {Program::MP_TelescopePicture, Program::MP_OverviewPicture, Program::MP_Average, Program::MP_Store}) {
        program.Append(step);
    }
}

/// By which the user recognises a prism.
StringC FormatDistance(const ResectionTarget& reflector)
{
    constexpr int decimals = 1;

    // The horizontal distance from the instrument; the height plays no part.
    const PointC place = GetLocalPoint(reflector.GetMeasurement());
    return GUI::FormatValue(std::hypot(place.GetX(), place.GetY()), GUI::IC_Distance, 1, 0, decimals);
}

}  // namespace

SurveyController::SurveyController() : m_eventObserver([this](int event, int value) { OnAsyncEvent(event, value); })
{
    VERIFY(AddGuardController(CTL_MeasStart, CreateMeasStartController(TBL::MSF_Null)));
}

bool SurveyController::SetModel(GUI::ModelC* model)
{
    auto* const appModel = dynamic_cast<AppModel*>(model);
    // GetAppModel casts without a check, so a model of another type must be refused here.
    if (!VERIFY(appModel != nullptr)) {
        return false;
    }
    SetSurveyModel(appModel->GetSurveyModel());
    return TabbedControllerC::SetModel(model);
}

AppModel* SurveyController::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void SurveyController::OnInitController()
{
    // The pages have to exist before the base class is initialised and before a search starts,
    // since hints and refreshes use both pointers.
    m_pDataPage = new MeasureDataPage(GetAppModel());
    VERIFY(AddPage(m_pDataPage, StringC(0, HT_SurveyTab)));
    m_pMap = new ResectionMapController(ResectionMapController::MM_Survey);
    VERIFY(m_pMap->SetModel(GetAppModel()));
    VERIFY(AddPage(m_pMap, StringC(0, HT_MapPage)));

    if (TBL::CameraServiceC* const camera = TBL::CameraServiceC::Get()) {
        API::Log(CHANNEL, 4, "OverView camera available.");
        camera->SetLinkHandler(new AutoCaptureLinkImageHandler);
        AttachCamera(camera);
    }
    API::Log(CHANNEL, 4, "Current setup:");
    GetAppModel()->GetResection()->LogSetup(GetSurveyModel()->GetSetup());
    TabbedControllerC::OnInitController();

    if (GetAppModel()->GetReflectorCount() == 0) {
        GetAppModel()->ResetUseSameReflectorData();
    }
    m_bManualMode = !GetAppModel()->GetConfigModel()->GetUseGlintwide();
    if (!m_bManualMode) {
        // Without it the events posted after each prism would not reach OnAsyncEvent, and no
        // further run would follow.
        m_eventObserver.Attach(&m_events);
        RestartSearch();
    }
}

void SurveyController::OnControllerActivated()
{
    m_bTakesBack = false;
    UpdateTitle();
    if (m_bManualMode) {
        ShowHint();
    }
    MeasurementC::Activate();
    TPI::MeasDataC config;
    // The configuration is asked, not m_bManualMode, so this also holds for manual measuring while
    // Glintwide is still chosen. It is repeated at each activation because the settings may have
    // been changed meanwhile.
    if (GetAppModel()->GetConfigModel()->GetUseGlintwide() && config.Get() && !IsRecognitionOn(config)) {
        config.SetATRMode(SDI::OPTMeasDataC::AM_On);
        VERIFY(config.Activate());
    }
    TabbedControllerC::OnControllerActivated();
}

void SurveyController::OnControllerClosed(int exitCode)
{
    m_eventObserver.Detach();
    if (TBL::CameraServiceC* const camera = TBL::CameraServiceC::Get()) {
        camera->SetLinkHandler(nullptr);  // later pictures are other applications'
    }
    MeasurementC::OnControllerClosed(exitCode);
    // What is still here belongs to no reflector, as Store empties the list when it hands the
    // pictures over.
    m_newImages.DeleteImages();
    TabbedControllerC::OnControllerClosed(exitCode);
}

/// Each time one step back: the measurement that runs, then prism after prism.
bool SurveyController::ConfirmClose(bool leaving)
{
    constexpr unsigned number = 8008;

    // With a measurement running and three prisms stored, the first attempt to leave stops the
    // measurement, the next three take back prisms 3, 2 and 1, and the fifth reaches the base
    // class. Each step returns false and keeps the page open.
    if (leaving && (IsMeasuring() || IsOtherFaceDue())) {
        m_firstFace.reset();
        StopMeasurement();
        UpdateDisplay(GetMeasState());
        return false;
    }
    if (leaving && GetAppModel()->GetReflectorCount() > 0) {
        // Once: whoever leaves halfway has many.
        m_bTakesBack = m_bTakesBack || GUI::Ask(number, GUI::FormatText(APP_ID, M_PWZ_ASK_TAKE_BACK,
                                                                        GetAppModel()->GetReflectorCount()));
        if (!m_bTakesBack) {
            return false;
        }
        // Told before the removal, while the count is still the number of the prism that goes.
        GUI::ShowInfoText(GUI::FormatText(APP_ID, I_PWZ_TAKEN_BACK, GetAppModel()->GetReflectorCount()));
        UndoLastReflector();
        return false;
    }
    return TabbedControllerC::ConfirmClose(leaving);
}

void SurveyController::UpdateTitle()
{
    StringC title;
    // Names the prism to be measured next: with none stored it is number 1.
    title.Format("%s %u", StringC(0, HT_Reflector), GetAppModel()->GetReflectorCount() + 1);
    SetTitle(title);
}

/// What the user is to do when the instrument does nothing by itself.
void SurveyController::ShowHint()
{
    const StringC measure(0, HT_MeasureOptic);
    // An open first face goes before all else, since the next press of the key belongs to that
    // prism. Computing is offered from two reflectors on, as with F5.
    if (IsOtherFaceDue()) {
        m_pDataPage->SetHint(GUI::FormatText(APP_ID, I_PWZ_OTHER_FACE, measure));
    } else if (GetAppModel()->GetReflectorCount() >= 2) {
        m_pDataPage->SetHint(GUI::FormatText(APP_ID, I_PWZ_AIM_OR_COMPUTE, measure, StringC(0, HT_KeyCompute)));
    } else {
        m_pDataPage->SetHint(GUI::FormatText(APP_ID, I_PWZ_AIM, measure));
    }
}

/// The search needs him: from the map he would not see what for.
void SurveyController::WaitForUser(int hint)
{
    m_pDataPage->SetHint(GUI::FormatText(APP_ID, hint, StringC(0, HT_MeasureOptic)));
    SetActivePage(0);
}

void SurveyController::UpdateDisplay(int state)
{
    // The sensor may be ready while the program still takes pictures or stores. The key must then
    // offer a stop, not a new measurement.
    const bool isReady = state == MS_Ready && !IsFinishing();
    SetKey(F1, StringC(0, isReady ? HT_MeasureOptic : HT_Stop));
    if (isReady) {
        SetKey(F2, StringC(0, HT_Distance));
        RemoveKey(SHIFT_F1);
    } else {
        RemoveKey(F2);
        SetKey(SHIFT_F1, StringC());  // the next search would cover the settings, and take the keys meant for them
    }
    SetKey(F3, StringC(0, HT_Store));
    if (GetAppModel()->GetReflectorCount() >= 2 && !IsFinishing()) {
        SetKey(F5, StringC(0, HT_KeyCompute));
    } else {
        RemoveKey(F5);
    }
    RefreshKeys();
    // In search mode the hint is otherwise left alone, so that a text from WaitForUser stays
    // readable.
    if (m_bManualMode || IsOtherFaceDue()) {
        ShowHint();
    }
}

// Measuring one prism.

/// The distance is there, the pictures are not, and the prism does not count yet: what begins now would replace it.
bool SurveyController::IsFinishing()
{
    // Waiting for the user to turn the telescope is excepted: there the program is open too, but a
    // new measurement is just what is wanted.
    return GetMeasState() == MS_Ready && IsMeasuring() && !IsWaitingForSecondFaceMeasTrigger();
}

void SurveyController::OnF1Pressed()
{
    API::Log(CHANNEL, 4, "F1 Pressed.");
    // The same key starts and stops, as UpdateDisplay labels it. In search mode the face isn't
    // checked, because RunSequence puts a change of face first if one is needed.
    if (GetMeasState() != MS_Ready || IsFinishing()) {
        StopMeasurement();
    } else if (!m_bManualMode || CheckStartFace()) {
        Measure();
    }
}

void SurveyController::OnF2Pressed()
{
    API::Log(CHANNEL, 4, "F2 Pressed.");
    if (GetMeasState() == MS_Averaging) {
        EndAveraging();
    } else if (GetMeasState() == MS_Ready && !IsFinishing()) {
        // Measures the distance without storing; F3 can store it afterwards.
        StartDist();
    }
}

void SurveyController::OnF3Pressed()
{
    API::Log(CHANNEL, 4, "F3 Pressed.");
    if (!IsFinishing() && CheckStartFace() && (IsOtherFaceDue() || HasMeasurement())) {
        // A value left from an earlier prism would make ContinueMeas end RunSequence(false) at its
        // first step, which is not an MP_Measure that would set it anew.
        m_bAlreadyMeasured = false;
        TurnsByHand() ? MeasureByHand() : RunSequence(false);
    }
}

void SurveyController::OnF5Pressed()
{
    API::Log(CHANNEL, 4, "F5-Calc Pressed.");
    // The conditions under which UpdateDisplay shows the key, checked again because the key may
    // arrive after they have changed.
    if (GetAppModel()->GetReflectorCount() >= 2 && !IsFinishing()) {
        ComputeAndClose();
    }
}

/// A single measurement in face II would carry the instrument's errors the other way round.
bool SurveyController::CheckStartFace()
{
    if (GetAppModel()->GetConfigModel()->GetUseTwoFaces() || CanMeasure(SDI::OPTMeasDataC::FK_Face1)) {
        return true;
    }
    GUI::Tell(HT_FaceOneOnly, StringC(0, HT_FaceOneOnly), Dialog::MT_Information);
    return false;
}

void SurveyController::Measure()
{
    m_bAlreadyMeasured = false;
    if (!m_bManualMode) {
        // Clears a call for help from WaitForUser, which this measurement answers.
        m_pDataPage->SetHint({});
    }
    TurnsByHand() ? MeasureByHand() : RunSequence(true);
}

/// What the instrument doesn't recognise it can't find again in the other face: turned over by itself, it would look
/// where its own errors point, and the mean would keep them.
bool SurveyController::TurnsByHand() const
{
    return GetAppModel()->GetConfigModel()->GetUseTwoFaces() && !IsRecognitionOn(GetSurveyModel()->GetMeasConfig());
}

/// One is measured, and stays so when the distance fails in the other one.
bool SurveyController::IsOtherFaceDue() const
{
    // The first face may outlast a change of settings. Once recognition is on it counts no longer,
    // and RunSequence drops it.
    return m_firstFace && TurnsByHand();
}

/// Whether the telescope is turned over and looks at the target whose first face is measured.
bool SurveyController::IsOnOtherFace() const
{
    constexpr double elsewhere = 0.005;  // radians: a hand and an instrument that nobody adjusts are less off

    const auto sight = GetTelescopeAngles();
    if (!sight) {
        return true;  // the distance will fail, and say why
    }
    const auto [hz, v] = GetFaceOneAngles(*m_firstFace);
    // A difference in Hz means less sideways the steeper the sight is. At a zenith angle of 30
    // degrees the sine is 0.5, so 0.008 rad in Hz is 0.004 aside and still within the limit.
    const double aside = MAT::AngleDifference(sight->m_dHz, hz) * std::sin(v);
    return TPI::Sensor()->GetFace() != m_firstFace->GetFaceKind() && std::hypot(aside, sight->m_dV - v) < elsewhere;
}

void SurveyController::MeasureByHand()
{
    API::Log(CHANNEL, 4, "Manual meas FaceI/FaceII");
    // Checked before anything is deleted or started, so that a press in the wrong direction leaves
    // the first face as it is.
    if (m_firstFace && !IsOnOtherFace()) {
        GUI::ShowInfoText(GUI::FormatText(APP_ID, I_PWZ_OTHER_FACE, StringC(0, HT_MeasureOptic)));
        return;
    }
    m_newImages.DeleteImages();  // of a measurement that was stopped
    if (!m_firstFace) {
        API::Log(CHANNEL, 4, "Manual Face I measure.");
        StartTwoFaces(2, 1, 0);
        return;
    }
    API::Log(CHANNEL, 4, "Manual Face II measure.");
    // The first face is kept already, so this program measures once, keeps the result and goes on
    // to averaging and storing.
    Program program;
    program.Append(Program::MP_Measure);
    program.Append(Program::MP_KeepSecond);
    AppendRecording(program);
    RunProgram(program, 0.0, 0.0, true);
}

void SurveyController::RunSequence(bool measures)
{
    const AppConfigModel& config = *GetAppModel()->GetConfigModel();
    const SDI::OPTMeasDataC measured = GetSurveyModel()->GetCurrentMeasurement();
    // When storing, the face of the measurement counts; the telescope may have been turned over
    // since.
    const int face = measures ? TPI::Sensor()->GetFace() : measured.GetFaceKind();
    Program program;
    if (measures) {
        if (!config.GetUseTwoFaces() && face != 1) {
            program.Append(Program::MP_ChangeFace);  // the search takes the face that it finds
        }
        program.Append(Program::MP_Measure);
    }
    API::Log(CHANNEL, 4, "Vexo %s", IsRecognitionOn(GetSurveyModel()->GetMeasConfig()) ? "On" : "Off");
    API::Log(CHANNEL, 4, "Instrument Face %d", face);
    if (config.GetUseTwoFaces()) {
        API::Log(CHANNEL, 4, "Automatic meas FaceI/FaceII");
        const bool isFace1 = face == 1;
        program.Append(isFace1 ? Program::MP_KeepFirst : Program::MP_KeepSecond);
        // Who measures first and stores later may have turned to another prism in between.
        const int toMeasured = isFace1 ? Program::MP_TurnFace2 : Program::MP_TurnFace1;
        program.Append(measures ? int{Program::MP_ChangeFace} : toMeasured);
        program.Append(Program::MP_Measure);
        program.Append(isFace1 ? Program::MP_KeepSecond : Program::MP_KeepFirst);
    }
    AppendRecording(program);
    if (config.GetUseTwoFaces() && !config.GetUseGlintwide()) {
        // Brings the telescope back to the face in which the user began. The search can do
        // without, as it goes on in either face.
        program.Append(Program::MP_ChangeFace);
    }
    // A first face measured by hand is given up here, as this sequence measures or stores on its
    // own.
    m_firstFace.reset();
    m_newImages.DeleteImages();  // of a measurement that was stopped
    RunProgram(program, measured.GetHz(), measured.GetV(), measures);
}

/// Who aims at a prism again may do so to correct its height or type; the search comes back to the first one by itself.
std::shared_ptr<ResectionTarget> SurveyController::FindCorrected() const
{
    return m_bManualMode ? GetAppModel()->FindCorrected(GetSurveyModel()->GetCurrentMeasurement()) : nullptr;
}

bool SurveyController::IsMeasuredBefore() const
{
    // In manual mode a prism that is being corrected is no duplicate; it must get through to
    // Store, which replaces the former one.
    return FindCorrected() == nullptr &&
           GetAppModel()->IsReflectorAlreadyMeasured(GetSurveyModel()->GetCurrentMeasurement());
}

bool SurveyController::ContinueMeas(int error, int step, int next)
{
    if (!MeasurementC::ContinueMeas(error, step, next)) {
        return false;
    }
    if (step == Program::MP_Measure) {
        // Checked right after the distance, so that a known prism ends the program before the
        // second face, the pictures and the storing.
        m_bAlreadyMeasured = IsMeasuredBefore();
        if (m_bAlreadyMeasured) {
            GUI::ShowInfoText(StringC(APP_ID, I_PWZ_POINT_ALREADY_MEASURED));
        }
    } else if (step == Program::MP_KeepFirst && TurnsByHand()) {
        // From now on IsOtherFaceDue holds, and IsOnOtherFace compares the telescope with this
        // measurement.
        m_firstFace = GetSurveyModel()->GetCurrentMeasurement();
    }
    return !m_bAlreadyMeasured;
}

/// Directions and distances alone: no point is stored, so none needs an id.
bool SurveyController::ValidateMeasData()
{
    using DataT = SDI::OPTMeasDataC;
    const unsigned validity = GetSurveyModel()->GetCurrentMeasurement().GetValidity();
    const bool hasHorizontal = (validity & DataT::VF_HorizontalDistance) != 0;
    const bool hasSlope = (validity & DataT::VF_SlopeDistance) != 0;
    const bool hasHz = (validity & DataT::VF_Hz) != 0;
    const bool hasV = (validity & DataT::VF_V) != 0;
    // The flags are tested one by one so that the log can tell which value is absent.
    if (hasHorizontal && hasSlope && hasHz && hasV) {
        return true;
    }
    API::Log(CHANNEL, 4,
             "Meas Data invalid: (IsHorizontalDistValid=%d IsSlopeDistValid=%d IsHorizontalAngleValid=%d "
             "MS_IsVerticalAngleValid=%d)",
             hasHorizontal, hasSlope, hasHz, hasV);
    return false;
}

void SurveyController::CreateTwoFaceAverage(bool all)
{
    API::Log(CHANNEL, 3, "CreateTwoFaceAverage(%s)", all ? "true" : "false");
    MeasurementC::CreateTwoFaceAverage(all);
    // Both faces have gone into the mean, so the next press begins with a new prism. Cleared after
    // the base class has done its work.
    m_firstFace.reset();
}

void SurveyController::CreateTwoFaceAverageResult(bool all)
{
    API::Log(CHANNEL, 3, "CreateTwoFaceAverageResult(%s)", all ? "true" : "false");
    MeasurementC::CreateTwoFaceAverageResult(all);
}

void SurveyController::OnImageCaptured(bool ok)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (!ok || job == nullptr) {
        return;
    }
    auto image = ODM::DbImgImageExtentC(job).Query();
    // The picture just taken is looked up as the last one of the job.
    image.Last();
    if (VERIFY(!image.IsAtEnd())) {
        API::Log(CHANNEL, 3, " Filename: %S", image.Get()->GetName());
        image.Get()->SetHz(GetTelescopeAngles().value_or(TelescopeAngles()).m_dHz);
        // Held until Store gives it to a reflector, or until a stopped or repeated measurement
        // deletes it.
        m_newImages.Add(image.Get());
    }
}

bool SurveyController::Store()
{
    API::Log(CHANNEL, 4, "Storing...");
    if (!HasMeasurement() || !ValidateMeasData()) {
        return false;
    }
    // Needed again here: storing a present measurement in one face runs no MP_Measure, so
    // ContinueMeas has not made this check.
    m_bAlreadyMeasured = IsMeasuredBefore();
    if (m_bAlreadyMeasured) {
        m_newImages.DeleteImages();
        GUI::ShowInfoText(StringC(APP_ID, I_PWZ_POINT_ALREADY_MEASURED));
        return false;
    }
    const auto reflector = ResectionTarget::Create();
    reflector->SetMeasurement(*GetSurveyModel());
    reflector->GetImages().AddAll(m_newImages);
    // Forgets the pictures without deleting them. If they stayed in the list, the next
    // DeleteImages would take them from the reflector.
    m_newImages.Clear();
    if (const auto former = FindCorrected()) {
        // The new reflector takes the place of the former one, so the count stays the same.
        GetAppModel()->ReplaceReflector(former, reflector);
        GUI::ShowInfoText(GUI::FormatText(APP_ID, I_PWZ_CORRECTED, reflector->GetPointId()));
    } else {
        if (m_bManualMode) {  // the search counts them, and finds all again
            const int others = GetAppModel()->TakeUpReflectors(reflector);
            GUI::ShowInfoText(others > 0 ? GUI::FormatText(APP_ID, I_PWZ_COUNT_AGAIN, others)
                                         : StringC(APP_ID, I_PWZ_POINT_MEASURED));
        }
        GetAppModel()->AddReflector(reflector);
    }
    // A new prism makes an earlier consent void; leaving asks again before it is taken back.
    m_bTakesBack = false;
    AfterStore();
    return true;
}

void SurveyController::OnTargetPointMeasFinished(int result)
{
    API::Log(CHANNEL, 3, "OnTargetPointMeasFinished(%d)", result);
    // Comes first for each outcome, since the keys must leave the stop state even after a failure.
    UpdateDisplay(GetMeasState());
    if (m_bManualMode) {
        if (result == 0) {
            AfterReflectorsChanged();
        }
        return;
    }
    // A repeated prism also ends the program early, but it is no failure; the search deals with it
    // below.
    if (result != 0 && !m_bAlreadyMeasured) {
        WaitForUser(I_PWZ_PRISM_PENDING);  // why is told already
        return;
    }
    // The first prism seen again closes the circle, but just near its end, with less than 21 gon
    // remaining. One met while gathering speed is excluded, because the instrument can find the
    // first prism twice at the beginning.
    if (m_bAlreadyMeasured && !m_procedure.HasValidGatheringSpeedPrism() && GetAppModel()->GetReflectorCount() > 1 &&
        m_procedure.IsNearlyRound() && GetAppModel()->IsNearFirstReflector(GetSurveyModel()->GetCurrentMeasurement())) {
        API::Log(CHANNEL, 4, "Prism found but it is the first one measured, search is completed. Found %d prisms.",
                 GetAppModel()->GetReflectorCount());
        ComputeAndClose();
        return;
    }
    // If no skip is under way, the next run is requested by an event, so that it starts after this
    // handler has returned and not from within the finished measurement.
    if (!HandleSkipping()) {
        AfterReflectorsChanged();
        m_events.Post(EVT_FindNextTarget);
    }
}

void SurveyController::AfterReflectorsChanged()
{
    UpdateTitle();
    UpdateDisplay(GetMeasState());
    m_pMap->Refresh();
}

void SurveyController::UndoLastReflector()
{
    GetAppModel()->RemoveLastReflector();
    // In search mode the procedure keeps its own list of prisms, which has to shrink with the
    // model's. It may be empty already, when reflectors remain from before.
    if (!m_bManualMode && m_procedure.PrismCount() > 0) {
        m_procedure.RemoveLastPrism();
    }
    AfterReflectorsChanged();
}

// The station.

void SurveyController::ComputeAndClose()
{
    // The search ends before the computing, so that no run starts behind the messages. If no
    // station results, the page stays open and the user can go on by hand.
    SwitchToManualMode();
    if (Compute()) {
        Close(EC_KEY_CONT);
    }
}

bool SurveyController::Compute()
{
    ABL::JobHelperC controlJob;
    ODM::DbDatabaseC* const job = controlJob.Open(ABL::JobHelperC::JUT_DataJob);
    if (!VERIFY(job != nullptr)) {
        return false;
    }
    bool isCancelled = false;
    {
        // The inner block closes the progress display before the questions and messages below
        // appear; its cancel flag is therefore copied out.
        GUIEx::ProgressDialog progress;
        progress.Show();
        GetAppModel()->LocateReflectors(job, progress);
        isCancelled = progress.IsCanceled();
    }
    // Asked before the cancel flag: whoever cancels when enough targets are known still gets a
    // station.
    if (GetAppModel()->HasEnoughKnownTargets()) {
        // A no returns to measuring with the reflectors kept and nothing calculated.
        if (!ConfirmPoints()) {
            return false;
        }
        ShowSamePlaces();
        ShowLeftOut();
        GetAppModel()->CalculateStation();
        return true;
    }
    // Whoever has cancelled needs no explanation of why nothing was found.
    if (!isCancelled) {
        ShowNotLocated(job);
    }
    return false;
}

/// Asks only where the prisms alone don't tell.
bool SurveyController::ConfirmPoints() const
{
    constexpr unsigned number = 8007;

    const TechnicalPointSearcher& searcher = GetAppModel()->GetSearcher();
    if (searcher.GetOutcome() != MatchingSearcherC::O_Doubtful) {
        return true;
    }
    StringC points;
    for (const auto& found : searcher.GetTargets()) {
        // The separator goes before each entry but the first, so none is left over at the end.
        points += points.IsEmpty() ? StringC() : StringC(", ");
        points += GUI::FormatText(APP_ID, V_PWZ_PRISM_AWAY, found.m_pTarget->GetPointId(),
                                  FormatDistance(*found.m_pReflector));
    }
    return GUI::Ask(number, GUI::FormatText(APP_ID, M_PWZ_ASK_POINTS, points));
}

void SurveyController::ShowNotLocated(ODM::DbDatabaseC* control) const
{
    constexpr unsigned number = 8004;

    const AppModel& model = *GetAppModel();
    StringC text;
    // The reasons are tried from the most to the least advanced: points were known but did not
    // match, points lie in another coordinate system, or there were none to use.
    if (model.GetSearcher().HasKnownPoints()) {
        const bool isSymmetric = model.GetSearcher().GetOutcome() == MatchingSearcherC::O_SeveralWays;
        text = GUI::FormatText(APP_ID, isSymmetric ? M_PWZ_SEVERAL_WAYS : M_PWZ_NO_ENOUGH_TARGETS_FOUND,
                               model.GetReflectorCount());
        // The advice to tick the filter makes sense just while it is off, and it would not help
        // against a symmetric arrangement.
        if (!isSymmetric && !model.GetConfigModel()->GetFilterControlPoints()) {
            text += " " + GUI::FormatText(APP_ID, M_PWZ_TICK_FILTER, StringC(APP_ID, P_PWZ_FILTER_CONTROL_PTS));
        }
    } else if (model.GetSearcher().IsOtherSystem()) {
        text =
            GUI::FormatText(APP_ID, M_PWZ_NOT_CONVERTED, control->GetJobName(), ABL::GetMeasurementJob()->GetJobName());
    } else {
        text = model.ExplainNoPoints(control);
    }
    GUI::Tell(number, text);
}

void SurveyController::ShowSamePlaces() const
{
    constexpr unsigned number = 8005;

    StringC text;
    // Pairs and rivals are gathered into one text, so that the user has a single message to
    // confirm, or none if there is nothing to tell.
    for (const auto& [chosen, other] : GetAppModel()->GetSearcher().GetSamePlaces()) {
        text += text.IsEmpty() ? StringC() : StringC("\n");
        text += GUI::FormatText(APP_ID, M_PWZ_SAME_PLACE, chosen, other, chosen);
    }
    if (const auto& rivals = GetAppModel()->GetSearcher().GetRivals()) {
        text += text.IsEmpty() ? StringC() : StringC("\n");
        text += GUI::FormatText(APP_ID, M_PWZ_RIVALS, rivals->m_strChosen, rivals->m_strOthers,
                                GUI::FormatValue(rivals->m_dShift, GUI::IC_Distance));
    }
    if (!text.IsEmpty()) {
        GUI::Tell(number, text);
    }
}

/// A stranger's prism, or one with a wrong height: then all the others may have it, and fit nevertheless.
void SurveyController::ShowLeftOut() const
{
    constexpr unsigned number = 8006;

    StringC text;
    StringC strangers;  // a monitored site has many
    int strangerCount = 0;
    for (const auto& reflector : GetAppModel()->GetReflectors()) {
        // Reflectors that count in the station need no mention.
        if (!GetAppModel()->IsCounting(reflector)) {
            const StringC distance = FormatDistance(*reflector);
            // A reflector that is no stranger gets a line of its own; strangers share one line,
            // put together after the loop.
            if (!GetAppModel()->GetSearcher().IsStranger(reflector)) {
                text += text.IsEmpty() ? StringC() : StringC("\n");
                text += GUI::FormatText(APP_ID, M_PWZ_ONE_TOO_MANY, reflector->GetPointId(), distance);
            } else {
                // The count is raised here, after the test for the first entry: three strangers
                // get two commas, and the number then picks the singular or plural text.
                strangers += strangerCount++ == 0 ? StringC() : StringC(", ");
                strangers += GUI::FormatText(APP_ID, V_PWZ_PRISM_AWAY, reflector->GetPointId(), distance);
            }
        }
    }
    if (strangerCount > 0) {
        text += text.IsEmpty() ? StringC() : StringC("\n");
        text += GUI::FormatText(APP_ID, strangerCount == 1 ? M_PWZ_LEFT_OUT : M_PWZ_SEVERAL_LEFT_OUT, strangers);
    }
    if (!text.IsEmpty()) {
        GUI::Tell(number, text);
    }
}

}  // namespace PWZ
