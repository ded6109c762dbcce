/*
 * Collects the station's id, instrument height, point code and control job before the survey, and
 * lets scale and atmosphere be set in controllers of their own. The input is checked only when the
 * user continues, field by field, and the first failure keeps the screen open. The control job
 * comes last because accepting it changes which job is active for the whole system.
 */
#include "PWZ_StationInfoController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CoordinateSystem.h"
#include "ABL_CreateController.h"
#include "ABL_CreateCtrl.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_JobComboBox.h"
#include "ABL_JobHelper.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_UserEventHandler.h"
#include "ODM_DbDatabase.h"
#include "PWZ_AppModel.h"
#include "PWZ_Texts.h"
#include "TBLEx_InstrumentHeightCtrl.h"
#include "TBL_SurveyModel.h"

namespace PWZ {
namespace {

using M = AppModel;

void Warn(const StringC& text)
{
    constexpr unsigned number = 8002;
    GUI::Tell(number, text);
}

}  // namespace

StationInfoController::StationInfoController()
{
    SetUserEventHandler(new GUI::UserEventHandlerC);
}

bool StationInfoController::SetModel(GUI::ModelC* model)
{
    // GetAppModel casts without a check and relies on this one.
    return VERIFY(dynamic_cast<AppModel*>(model) != nullptr) && GControllerC::SetModel(model);
}

AppModel* StationInfoController::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void StationInfoController::OnInitController()
{
    SetTitle(StringC(0, HT_StationTitle));
    CreateDialog();
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F4, StringC(0, HT_Scale));
    SetKey(F5, StringC(0, HT_Atmosphere));
    GControllerC::OnInitController();
}

void StationInfoController::OnControllerActivated()
{
    GControllerC::OnControllerActivated();
    // Coming back from scale or atmosphere leaves the focus where the user had it.
    if (!IsReturning()) {
        GetActiveDialog()->SetFocus(M::MI_StationId);  // the one value that nobody can propose
    }
}

void StationInfoController::CreateDialog()
{
    constexpr int factorDecimals = 12;

    auto* const dialog = new GUI::StandardDialogC;
    auto* const id = new GUI::ComboLineCtrlC(M::MI_StationId, StringC(0, HT_StationId), GUI::IC_String);
    // The input is limited to the characters of a point id and to the length that the instrument
    // setup can hold, so an id that is too long cannot be typed.
    VERIFY(id->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_PointId));
    VERIFY(id->GetStringInputCtrl()->SetCharsCountMax(TPI::InstrumentSetupC::MAX_POINT_ID_SIZE));
    VERIFY(dialog->AddCtrl(id));
    VERIFY(dialog->AddCtrl(new TBLEx::InstrumentHeightCtrl(this), M::MI_InstrumentHeight));
    VERIFY(dialog->AddCtrl(ABL::CreateCtrl(ABL::SMC_TYP_PointCode, GetAppModel()->GetSurveyModel()), M::MI_PointCode));

    m_pclJob = new ABL::JobComboLineC(0);
    m_pclJob->SetLabel(StringC(APP_ID, P_PWZ_CONTROL_JOB));
    VERIFY(dialog->AddCtrl(m_pclJob, M::MI_ControJob));
    auto* const jobs = ABL::AppSystemInfoC::Instance();
    // The present data job is proposed. Choosing another has no effect on the system until
    // ApplyControlJob.
    m_pclJob->GetJobComboBox()->Select(jobs->GetJobName(ABL::AppSystemInfoC::JM_DataJob),
                                       jobs->GetJobDevice(ABL::AppSystemInfoC::JM_DataJob));

    auto* const scale = new GUI::ComboLineCtrlC(M::MI_CurrentScale, StringC(0, HT_CurrentScale), GUI::IC_Float);
    // The scale is for display only and is changed through F4. Twelve decimals keep small
    // departures from 1 visible: one part per million is already only 0.000001.
    scale->SetCtrlState(GUI::CS_FocusUnable);
    VERIFY(scale->GetFloatInputCtrl()->SetDecimalPlaces(factorDecimals));
    VERIFY(dialog->AddCtrl(scale));
    VERIFY(dialog->Group(M::MI_StationId, M::MI_InstrumentHeight));
    VERIFY(AddDialog(1, dialog, true));
}

void StationInfoController::OnUserEvent(int event, int ctrlId)
{
    // Both ways of setting a code reach the model, and the flag tells them apart: true for one
    // chosen, false for one entered. The event goes on to the base class in either case.
    if (ctrlId == M::MI_PointCode && (event == EV_Chosen || event == EV_Entered)) {
        GetAppModel()->SetPointCode(GetAppModel()->GetSurveyModel()->GetCodeName(), event == EV_Chosen);
    }
    GControllerC::OnUserEvent(event, ctrlId);
}

bool StationInfoController::ValidateStationId()
{
    StringC id = GetAppModel()->GetStationId();
    id.Trim();
    // The trimmed id is written back before it is tested, so the model holds what was checked: "
    // 12 " becomes "12", and an id of blanks alone is refused as empty. An id that is not usable
    // in the measurement job also returns the focus to the field.
    GetAppModel()->SetStationId(id);
    if (id.IsEmpty()) {
        GUI::ShowHostMessage(HT_EnterStationId);
    } else if (ABL::DBCommonFunctionsC::IsPointIdUsable(id, ABL::GetMeasurementJob())) {
        return true;
    }
    GetActiveDialog()->SetFocus(M::MI_StationId);
    return false;
}

/// Taken over also when nobody changed it: pressing on says that it is right.
bool StationInfoController::ValidateInstrumentHeight()
{
    // An empty item is refused before its value is read, so that a missing height is not taken for
    // a number.
    if (GetAppModel()->IsItemEmpty(M::MI_InstrumentHeight)) {
        Warn(StringC(APP_ID, M_PWZ_ENTER_INSTRUMENT_HEIGHT));
        GetActiveDialog()->SetFocus(M::MI_InstrumentHeight);
        return false;
    }
    GetAppModel()->SetInstrumentHeight(GetAppModel()->GetInstrumentHeight());
    return true;
}

// Checks the job in order: it opens, has the same grid as the measurement job, and contains
// control points. Only then is it made the data job, so a refusal at any of these checks leaves
// the active job unchanged.
bool StationInfoController::ApplyControlJob()
{
    // Returns false so that a check can show its message and fail in one statement.
    const auto refuse = [](const StringC& text) {
        Warn(text);
        return false;
    };
    ABL::JobComboBoxC& jobs = *m_pclJob->GetJobComboBox();
    const ODM::DbDatabaseInfoC* const info = jobs.GetSelectedDbInfo();
    ODM::DbDatabaseC* const measurementJob = ABL::GetMeasurementJob();
    // Declared outside the condition because the job opened through it is used until the last
    // check.
    ABL::JobHelperC helper;
    // Without a choice the known points are those of the measurement job.
    ODM::DbDatabaseC* const job = info != nullptr ? helper.Open(info, jobs.GetSelectedDevice()) : measurementJob;
    const StringC name = info != nullptr ? info->GetJobName() : StringC();
    if (job == nullptr) {
        return refuse(GUI::FormatText(0, HT_JobNotOpened, name));
    }
    // Coordinates from different grids cannot be combined in one station. Without a measurement
    // job there is nothing to compare with, and without a choice the job is compared with itself.
    if (measurementJob != nullptr && !ABL::IsSameGrid(*job, *measurementJob)) {
        return refuse(GUI::FormatText(APP_ID, M_PWZ_OTHER_SYSTEM, name, measurementJob->GetJobName()));
    }
    // The configured filter decides which points count, so a job that has points can still be
    // refused here.
    if (!TechnicalPointSearcher::HasControlPoints(job, GetAppModel()->GetConfigModel()->GetFilterControlPoints())) {
        return refuse(GetAppModel()->ExplainNoPoints(job));
    }
    // Without a choice the data job is set to none, instead of leaving an earlier one active.
    const bool isActive = info != nullptr ? jobs.ApplySelection()
                                          : ABL::AppSystemInfoC::Instance()->ActivateJob(
                                                nullptr, ABL::AppSystemInfoC::eNone, ABL::AppSystemInfoC::JM_DataJob);
    return isActive || refuse(GUI::FormatText(0, HT_JobNotOpened, name));
}

void StationInfoController::OnF1Pressed()
{
    API::Log(CHANNEL, 4, "F1 key pressed.");
    // The checks stop at the first that fails, so the user sees one problem at a time and the job
    // is not switched while the id or height is still wrong.
    if (ValidateStationId() && ValidateInstrumentHeight() && ApplyControlJob()) {
        Close(EC_KEY_CONT);
    }
}

void StationInfoController::OnF4Pressed()
{
    API::Log(CHANNEL, 4, "F4 key pressed.");
    Open(CTL_Scale, std::unique_ptr<GUI::ControllerC>(ABL::CreateController(ABL::HS_Scale)));
}

void StationInfoController::OnF5Pressed()
{
    API::Log(CHANNEL, 4, "F5 key pressed.");
    Open(CTL_Atmos, std::unique_ptr<GUI::ControllerC>(ABL::CreateController(ABL::HS_Atmosphere)));
}

void StationInfoController::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting a screen opened from here quits this one too, without going through the base class.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    // The scale is fetched again only if its screen was confirmed; the atmosphere screen needs no
    // such step here.
    if (id == CTL_Scale && exitCode == EC_KEY_CONT) {
        GetAppModel()->UpdateCurrentScale();
    }
    GControllerC::OnActiveControllerClosed(id, exitCode);
}

}  // namespace PWZ
