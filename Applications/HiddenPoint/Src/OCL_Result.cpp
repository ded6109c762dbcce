/*
 * Shows the calculated hidden point on tabbed pages and stores it under its id together with its
 * code and a result record. On entry the model calculates the tip; the store keys run through the
 * code check, the database write and the averaging report, and end in Finish, which resets the
 * rods for the next point and closes the screen. Where the averaging has to be edited, Finish
 * waits until that controller closes. The exit code of the key and the notice are kept in members
 * across that wait.
 */
#include "OCL_Result.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_PointCode.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMAT_DateTime.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_TabbedDialog.h"
#include "OCL_Accessors.h"
#include "OCL_Map.h"
#include "OCL_Model.h"
#include "OCL_ResultGui.h"
#include "ODM_DbPointResult.h"
#include "RSC_VoicePromptManager.h"
#include "TBL_MeasResults.h"
#include "TPI_Sensor.h"

namespace OCL {
namespace {

constexpr const char* LOG = "OCL_Occlusio";

}  // namespace

// Chooses a text and whether the averaging has to be edited; an empty result means neither. In
// mode 1, 3 measurements of which 2 are in the mean give HT_MeanOfMany, while exactly 2
// measurements give HT_MeanOfTwo. Fewer than 2 in the mean are no mean, so nothing is reported.
SurveyPointAveraging CheckAveraging(int mode, bool isWanted, int measurements, int inMean)
{
    if (mode != 0 && mode != 1 && mode != 3) {
        return {};
    }
    if (isWanted) {  // a mean takes what is far off with the rest
        return {mode == 1 && measurements == 2 ? HT_TwoDiffer : HT_ManyDiffer, true};
    }
    if (inMean < 2) {
        return {};
    }
    return {mode == 1 && measurements != 2 ? HT_MeanOfMany : HT_MeanOfTwo, false};
}

ResultControllerC::ResultControllerC(OCLModelC* model) : m_idGenerator(ABL::PointIdModelC::IK_Other, model, APP_ID)
{
    SetApplicationId(APP_ID);
    VERIFY(SetModel(model));
    SetOclModel(model);
}

void ResultControllerC::OnInitController()
{
    SetTitle(StringC(APP_ID, T_OCL_HP_RESULT));
    VERIFY(AddPage(new HptResultPageDialogC(GetOclModel()), StringC(APP_ID, TT_OCL_RESULT)));
    VERIFY(AddPage(m_code.CreatePage(GetModel(), {}), StringC(0, HT_Code)));
    auto* map = new MapPageC(GetOclModel());
    map->ShowHiddenPoint(GetOclModel().GetResultRod());
    VERIFY(AddPage(map, StringC(0, HT_MapPage)));
    if (!GetOclModel().m_strPresetCode.IsEmpty()) {
        m_code.SetCode(GetOclModel().m_strPresetCode);
    }
    // A code that was typed before counts as seen, so WriteResults stores it even over one that
    // the point already has.
    m_bCodeSeen = GetOclModel().m_bCodeTyped;
    TabbedControllerC::OnInitController();
}

void ResultControllerC::OnControllerActivated()
{
    // Coming back from the averaging must not start the ids anew or calculate again, so this is
    // done only on entry.
    if (!IsReturning()) {
        GUI::ShowInfoText(StringC());  // no reflector is to be measured any more
        m_idGenerator.Start();
        GetOclModel().Calculate();
    }
    SetKeys();
    TabbedControllerC::OnControllerActivated();
}

void ResultControllerC::OnControllerClosed(int exitCode)
{
    // Only escape goes back into the survey, where StepBack takes back the last reflector. After
    // storing, Finish has already reset the rods.
    if (exitCode == EC_KEY_ESC) {
        TPI::Sensor()->ResetDist();  // a hidden point that could not be stored is no reflector
        GetOclModel().StepBack();
    }
    MeasurementC::OnControllerClosed(exitCode);
    TabbedControllerC::OnControllerClosed(exitCode);
}

void ResultControllerC::OnTabChange(int entered, int left)
{
    m_bCodeSeen = m_bCodeSeen || entered == PG_Code;
    TabbedControllerC::OnTabChange(entered, left);
}

// Keys.

void ResultControllerC::SetKeys()
{
    SetKey(F1, StringC(APP_ID, K_OCL_STORE_END));
    SetKey(F5, StringC(APP_ID, K_OCL_NEXT));
    SetKey(SHIFT_F1, StringC());
    SetKey(SHIFT_F5, StringC(0, GetOclModel().GetPointIdMode() == 1 ? HT_RunningId : HT_SingleId));
    RefreshKeys();
}

void ResultControllerC::OnF1Pressed()
{
    StoreCodeAndPoint(EC_KEY_QUIT);
}

void ResultControllerC::OnF5Pressed()
{
    StoreCodeAndPoint(EC_KEY_CONT);
}

void ResultControllerC::OnSHF5Pressed()
{
    if (m_idGenerator.ToggleIndividual()) {
        SetKeys();
    }
}

// Storing.

void ResultControllerC::StoreCodeAndPoint(int exitCode)
{
    API::Log(LOG, 4, "ResultControllerC::StoreCodeAndPoint()");
    // The id and the code are checked before the point is written, so a refusal leaves the screen
    // open with no point stored. A refused code brings its page to the front.
    if (!m_code.AcceptsPointId(GetOclModel().GetPointId())) {
        return;
    }
    if (m_code.IsChanged() && !m_code.CheckAndStore()) {
        API::Log(LOG, 4, "m_oCodeControllerConfig.CheckAndStore() failed");
        SetActivePage(PG_Code);
        return;
    }
    if (!StoreHiddenPoint()) {
        API::Log(LOG, 4, "poOclModel->StoreHiddenPoint() failed");
        return;
    }
    m_iExitCode = exitCode;
    // Set before ReportAveraging, which appends to it, and before Finish resets the rods.
    m_strNotice = GUI::FormatText(0, HT_PointStored, GetOclModel().GetPointId());
    const bool isToBeEdited = GetMeasResults()->TakesPartInAveraging() && ReportAveraging();
    AfterStore();
    if (!isToBeEdited) {
        Finish();
    } else {
        // The point is stored by now; OnActiveControllerClosed calls Finish when the user is done
        // with the averaging.
        Open(CTL_Average, std::unique_ptr<GUI::ControllerC>(CreatePntAverageController(ABL::GetMeasurementJob())));
    }
}

/// As if the instrument had seen it.
void ResultControllerC::ShowMeasurement() const
{
    using DataT = SDI::OPTMeasDataC;
    OCLModelC& model = GetOclModel();
    // There must be a tip here: StoreHiddenPoint checks for it before the call.
    const RodPointC& point = model.GetResultRod().m_tip->m_point;
    TPI::MeasDataC measurement;
    model.CompleteMeasurement(measurement);
    measurement.SetHz(point.m_dHz);
    measurement.SetV(point.m_dV);
    measurement.SetSlopeDistance(point.m_dSlopeDistance);
    measurement.SetHeightDifference(point.m_dHeightDifference);
    // The values are those of the tip itself, so no reflector height may be taken off.
    measurement.SetReflectorHeight(0.0F, DataT::DS_UserSpecified);
    measurement.SetFaceKind(DataT::FK_Face1);
    measurement.SetValidity(DataT::VF_Hz | DataT::VF_V | DataT::VF_SlopeDistance | DataT::VF_HorizontalDistance);
    measurement.SetTime(GMAT::Now());
    model.SetCurrentMeasurement(measurement);

    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    position.SetCoordinates(model.GetPlaceInJob(point));
    position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    position.SetCoordinateSubClass(SDI::PositionC::CSC_CoordGeom);
    position.SetInstrumentGroup(SDI::PositionC::IG_OPT);
    model.SetCurrentPosition(position);
}

/// The point with its code and record, and without the reflectors that led to it: all or nothing.
bool ResultControllerC::StoreHiddenPoint()
{
    OCLModelC& model = GetOclModel();
    if (!model.GetResultRod().m_tip) {
        GUI::Tell(5307, StringC(APP_ID, M_OCL_SAME_PLACE), GUI::MessageDialogC::MT_Error);
        return false;
    }
    API::Log(LOG, 4, "storing point %s", model.GetPointId());
    ShowMeasurement();
    GetMeasResults()->SetReplaced(model.FindReflectors(model.GetPointId()));
    // WriteResults runs inside StoreWith, and its false makes the storing fail. RegisterSource
    // goes first because the record refers to m_source.
    return RegisterSource() &&
           GetMeasResults()->StoreWith([this](const ODM::DbTechnicalPointRefC& point) { return WriteResults(point); });
}

bool ResultControllerC::WriteResults(const ODM::DbTechnicalPointRefC& point)
{
    const OCLModelC& model = GetOclModel();
    PointResultsAccessorC accessor;
    const auto record =
        ODM::DbPointResultC::Create(point.GetDatabase(), accessor.GetAccessorName(), *model.m_source, *point);
    record->SetTimeStamp(point->GetTimeStamp());
    accessor.Attach(*record);
    accessor.Write(model, point->GetName());
    if (model.GetSettings().m_bDeleteReflectors) {
        model.DelAuxPointsFromDatabase();
    }
    // The code of the point before is only proposed: a point that has one keeps it unless the user saw the page.
    return (!m_bCodeSeen && !ABL::GetPointCode(point).IsNull()) || m_code.Store(point);
}

bool ResultControllerC::ReportAveraging()
{
    const TBL::MeasResultsC& results = *GetMeasResults();
    const int measurements = results.GetAveragingCount(0);
    // Index 0 gives the number of measurements, index 1 how many of them are in the mean.
    const SurveyPointAveraging averaging = CheckAveraging(results.GetAveragingMode(), results.IsAveragingWanted(),
                                                          measurements, results.GetAveragingCount(1));
    // An edit follows at once, so its text is shown now; the other text waits in the notice until
    // this screen has closed.
    if (averaging.m_bEdit) {
        GUI::ShowInfoText(StringC(0, averaging.m_iText));
    } else if (averaging.m_iText != 0) {
        m_strNotice += " " + GUI::FormatText(0, averaging.m_iText, measurements);
    }
    return averaging.m_bEdit;
}

void ResultControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
    if (id == CTL_Average) {
        Finish();
    }
}

void ResultControllerC::Finish()
{
    RSC::PlaySystemSound("POINT_STORED");
    OCLModelC& model = GetOclModel();
    model.m_source = {};
    model.m_strPresetCode = m_code.GetCode();  // also none
    // Read before ResetRods changes the rods. The id can serve the next point only if the
    // reflectors are deleted and no other point has it; otherwise ResetRods gets no id.
    const StringC firstId = model.GetRods().front().m_points.front().m_strId;
    const bool isFreeAgain = model.GetSettings().m_bDeleteReflectors && !IsOfAnotherPoint(firstId);
    model.ResetRods(isFreeAgain ? firstId : StringC());
    // A local copy, so that nothing of this object is needed after Close.
    const StringC notice = m_strNotice;
    Close(m_iExitCode);
    GUI::ShowInfoText(notice);  // in place of what the next screen begins with
}

}  // namespace OCL
