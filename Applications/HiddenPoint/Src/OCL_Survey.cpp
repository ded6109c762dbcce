/*
 * Runs the survey of the rod, reflector by reflector, until the hidden point can be shown. A key
 * starts the measurement, Store checks and saves the reflector, and OnTargetPointMeasFinished
 * leads by way of GoOn to the next reflector, to the entry of the auxiliary rod, or out of the
 * screen. The last point of the model's current rod is the one being worked on, and titles and ids
 * go by it. A refused check after storing, or an escape, steps the model back, after which
 * ReturnToReflector brings the screen in line with it.
 */
#include "OCL_Survey.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CommandRegistry.h"
#include "ABL_DisplayMaskDialog.h"
#include "ABL_DisplayMasks.h"
#include "ABL_IdGenerator.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_Application.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"
#include "GUI_TabbedDialog.h"
#include "OCL_Application.h"
#include "OCL_AuxiliaryRod.h"
#include "OCL_Config.h"
#include "OCL_Map.h"
#include "OCL_Menus.h"
#include "OCL_Model.h"
#include "OCL_SurveyGui.h"
#include "ODM_DbCodeDescriptor.h"
#include "RSC_VoicePromptManager.h"
#include "TBL_MeasProgram.h"
#include "TBL_MeasResults.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

namespace OCL {
namespace {

constexpr const char* LOG = "OCL_Occlusio";

/// Only the key for it takes what is out of tolerance.
bool TakeAllTheSame(unsigned number, const StringC& text, const StringC& takeKey, const StringC& againKey)
{
    auto* message = new GUI::MessageDialogC(GUI::MessageDialogC::MT_Warning, number, text);
    message->SetKey(GUI::F4, takeKey);
    message->SetKey(GUI::F6, againKey);
    message->Show();
    return message->GetKey() == GUI::F4;
}

}  // namespace

SurveyControllerC::SurveyControllerC(OCLModelC* model)
{
    SetApplicationId(APP_ID);
    VERIFY(SetModel(model));
    SetOclModel(model);
}

void SurveyControllerC::OnInitController()
{
    OCLModelC& model = GetOclModel();
    VERIFY(ReplaceTabbedDialog(new SurveyTabbedDlgC(model, [this] { OnSurveyDialogAction(); })));

    // At once: after a power cut the length from before would give a wrong point.
    auto* info = new HptSurveyPageDialogC(model, [this] {
        auto* config = static_cast<ConfigControllerC*>(GetApplication()->GetController(OclApplicationC::CTL_Config));
        VERIFY(config->StoreConfigData());
        FollowRodLength();
    });
    // Pages get an id, because the user page is inserted at index 1 and moves the map from 1 to 2.
    info->SetId(PG_Info);
    VERIFY(AddPage(info, "Info", GUI::GetAppResourceUrl(APP_ID, "TabIcons/HiddenPointMeas_$SCALEFACTOR$.png")));
    auto* map = new MapPageC(model);
    map->SetId(PG_Map);
    VERIFY(AddPage(map, StringC(0, HT_MapPage)));
    UpdateUserPage();
    m_userPageObserver.Attach(model.GetConfig().GetSubject());
    m_userPageObserver.Attach(ABL::AppSystemInfoC::Instance()->GetSubject());
    TabbedControllerC::OnInitController();
}

void SurveyControllerC::OnControllerActivated()
{
    MeasurementC::Activate();
    const bool isReturning = IsReturning();
    if (!isReturning) {  // or an id that the user typed would be gone after a look at the tools
        // Asked before there are reflectors: the hidden point goes on from the last one, not from them.
        ABL::IdGeneratorC(ABL::PointIdModelC::IK_Other, &GetOclModel(), APP_ID).Start();
        // The generator for the reflectors starts after the one for the hidden point, and an id
        // that the current reflector already has wins over both.
        GetIdGenerator()->Start();
        const StringC& id = GetOclModel().GetCurrentRod().m_points.back().m_strId;
        if (!id.IsEmpty()) {
            GetOclModel().SetPointId(id);
        }
    } else {
        FollowRodLength();  // from the settings
    }
    UpdateRodPointInfo();
    UpdateDisplay(GetMeasState());
    TabbedControllerC::OnControllerActivated();
    // When a surplus reflector was dropped, the survey goes on as after a measurement. This comes
    // last because GoOn can close this screen or open another one.
    if (isReturning && GetOclModel().DropSurplusReflector()) {
        GoOn();
    }
}

/// Each escape takes back one reflector.
bool SurveyControllerC::ConfirmClose(bool leaving)
{
    // An escape during a measurement only stops it and takes back no reflector.
    if (leaving && IsMeasuring()) {
        StopMeasurement();
        return false;
    }
    if (!TabbedControllerC::ConfirmClose(leaving)) {
        return false;
    }
    if (!leaving) {
        return true;
    }
    // While StepBack finds something to take back the screen stays open; only when nothing is left
    // does the escape leave it and delete the station.
    if (GetOclModel().StepBack()) {
        ReturnToReflector();
        return false;
    }
    DeleteStation();
    GUI::ShowInfoText(StringC());  // no reflector is to be measured any more
    return true;
}

void SurveyControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    // Asked before the base class handles the closing, after which the menu controller may be
    // gone. -1 stands for no choice, so another exit code does nothing more here.
    const int chosen = id == CTL_Tools && exitCode == EC_KEY_CONT
                           ? static_cast<ToolsMenuControllerC*>(GetController(CTL_Tools))->GetChosen()
                           : -1;
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
    if (chosen == ToolsMenuControllerC::MI_ResetBacksight) {
        ResetBacksight();
    } else if (chosen == ToolsMenuControllerC::MI_IndividualId) {
        GetIdGenerator()->ToggleIndividual();  // not while the user has left the id empty
    }
}

// Pages.

void SurveyControllerC::UpdateRodPointInfo()
{
    enum { FIRST_ROD, SECOND_ROD, ONE_ROD };
    constexpr int titles[][3] = {
        {T_OCL_MEAS_REFLECTOR_1_ROD_1, T_OCL_MEAS_REFLECTOR_2_ROD_1, T_OCL_MEAS_REFLECTOR_3_ROD_1},
        {T_OCL_MEAS_REFLECTOR_1_ROD_2, T_OCL_MEAS_REFLECTOR_2_ROD_2, T_OCL_MEAS_REFLECTOR_3_ROD_2},
        {T_OCL_MEAS_REFLECTOR_1, T_OCL_MEAS_REFLECTOR_2, T_OCL_MEAS_REFLECTOR_3}};
    constexpr int notices[] = {I_OCL_MEAS_1ST_REFLECTOR, I_OCL_MEAS_2ND_REFLECTOR, I_OCL_MEAS_3RD_REFLECTOR};

    OCLModelC& model = GetOclModel();
    model.UpdateMode();
    // The last point in the list is the one to measure, so the list may not be empty here. Two
    // points on the second rod give index 1 and the title T_OCL_MEAS_REFLECTOR_2_ROD_2.
    const std::size_t reflector = model.GetCurrentRod().m_points.size() - 1;
    const int rod = model.GetMode() != OCLModelC::MD_AuxiliaryRod ? ONE_ROD
                    : model.GetRods().size() == 1                 ? FIRST_ROD
                                                                  : SECOND_ROD;
    GetTabbedDialog()->SetTitle(StringC(APP_ID, titles[rod][reflector]));
    GUI::ShowInfoText(StringC(APP_ID, notices[reflector]));
    model.NotifyPoints();
}

/// After a step back: it has the id from before.
void SurveyControllerC::ReturnToReflector()
{
    GetOclModel().SetPointId(GetOclModel().GetCurrentRod().m_points.back().m_strId);
    UpdateRodPointInfo();
    UpdateDisplay(GetMeasState());
}

/// A length typed between the two places of the rod puts a wrong one right, or the rod was lengthened. False without an
/// answer: it is asked once more before the next reflector is measured.
bool SurveyControllerC::FollowRodLength()
{
    using enum GUI::MessageDialogC::MessageBoxResultT;
    constexpr unsigned question = 5312;
    OCLModelC& model = GetOclModel();
    if (model.IsLengthOpen()) {
        // Negated so that NaN counts as missing too.
        if (!(model.GetSettings().m_rod.m_dTip > 0.0)) {
            return false;  // only emptied so far
        }
        const int answer = GUI::ShowMessageBox(GUI::MessageDialogC::MT_Question, question,
                                               StringC(APP_ID, M_OCL_SAME_LENGTH), MBR_Yes | MBR_No | MBR_Cancel);
        if (answer == MBR_Cancel) {
            return false;
        }
        model.SetLengthAnswer(answer == MBR_Yes);
    }
    model.Calculate();
    return true;
}

void SurveyControllerC::UpdateUserPage()
{
    constexpr int userPage = 1;
    GUI::TabbedDialogC& tabs = *GetTabbedDialog();
    const OCLModelC& model = GetOclModel();
    const int mask = model.GetSettings().m_bUserPage
                         ? ABL::DisplayMasksC::Find(model.GetConfig().GetDisplayMaskName(), model.GetDisplayMaskKey())
                         : -1;
    const int active = tabs.GetActivePage();
    const int count = tabs.GetPageCount();
    // Taken out and inserted anew even if it was there, so that another mask takes effect.
    if (tabs.FindPage(PG_User) != -1) {
        VERIFY(tabs.RemovePage(userPage));
    }
    if (mask != -1) {
        auto* page = new ABL::DisplayMaskDialogC(mask, 0, &GetOclModel(), model.GetDisplayMaskKey());
        page->SetId(PG_User);
        VERIFY(tabs.InsertPage(userPage, page, page->GetTitle(), page->GetIcon()));
    }
    // With the same count the pages have the indexes from before. Otherwise they have shifted:
    // with the map active at 1, an inserted user page would take that index, so the first page is
    // chosen.
    tabs.SetActivePage(tabs.GetPageCount() == count ? active : 0);
}

/// A typed code begins a line or an area, or measures the next point with it.
void SurveyControllerC::OnSurveyDialogAction()
{
    enum CommandT { CMD_BeginLine = 38, CMD_BeginArea = 39 };
    const ODM::DbCodeDescriptorRefC code = GetOclModel().GetCode();
    if (code.IsNull()) {
        return;
    }
    switch (code->GetKind()) {
        case ODM::DbCodeDescriptorC::CK_Line:
            ABL::CommandRegistryC::Instance()->Execute(CMD_BeginLine, code->GetName());
            break;
        case ODM::DbCodeDescriptorC::CK_Area:
            ABL::CommandRegistryC::Instance()->Execute(CMD_BeginArea, code->GetName());
            break;
        default:
            // OnF1Pressed would stop a measurement that is under way, so in other states the code
            // leads to storing.
            GetMeasState() == MS_Ready ? OnF1Pressed() : OnF3Pressed();
            break;
    }
}

// Keys.

void SurveyControllerC::UpdateDisplay(int state)
{
    ShowMeasuringKeys(state);
    if (state == MS_Averaging) {
        HideKey(F3);
    } else {
        SetKey(F3, StringC(0, HT_Store));
    }
    // The last reflector closes this screen: nothing may lie on it by then.
    if (state == MS_Ready) {
        SetKey(SHIFT_F1, StringC(0, HT_Settings), true, GetApplication());
        SetKey(SHIFT_F6, StringC(0, HT_Tools));
    } else {
        HideKey(SHIFT_F1);
        HideKey(SHIFT_F6);
    }
    if (state == MS_Ready && GetOclModel().GetMode() == OCLModelC::MD_AuxiliaryRod) {
        SetKey(F5, StringC(APP_ID, K_OCL_AUX_ROD));
    } else {
        HideKey(F5);
    }
    ShowAveraging(state == MS_Averaging);
    RefreshKeys();
}

/// False, after telling the user, while the lengths of the rod don't fit or aren't certain, or when he doesn't want
/// this station.
bool SurveyControllerC::PrepareInstrument()
{
    const auto& settings = GetOclModel().GetSettings();
    const auto fault = FindRodFault(settings.m_rod, settings.m_uReflectors);
    if (fault) {
        ShowRodFault(*fault);
    }
    // The order matters: lengths that don't fit are told before the question about them is asked,
    // and MayMeasure comes last. A key that gets false has nothing more to tell.
    return !fault && FollowRodLength() && MayMeasure();
}

void SurveyControllerC::OnF1Pressed()
{
    // One key for three things: it ends a running averaging, stops what is being measured, or
    // starts the whole measurement. Only the start needs the checks of PrepareInstrument.
    if (GetMeasState() == MS_Averaging) {
        EndAveraging();
    } else if (GetMeasState() != MS_Ready || IsMeasuring()) {
        StopMeasurement();
    } else if (PrepareInstrument()) {
        ExecuteAll();
    }
}

void SurveyControllerC::OnF2Pressed()
{
    if (GetMeasState() == MS_Averaging) {
        ClearAveraging();
    } else if (PrepareInstrument() && !StartDist()) {
        // Only for a distance that could not be started; PrepareInstrument has told its own
        // reasons.
        GUI::ShowHostMessage(HT_NotMeasured);
    }
}

void SurveyControllerC::OnF3Pressed()
{
    if (IsOnHold() || !PrepareInstrument()) {
        return;
    }
    // A program with the store step alone, where OnF1Pressed runs the whole of it.
    TBL::MeasProgramC program;
    program.Append(TBL::MeasProgramC::MP_Store);
    RunProgram(program, 0.0, 0.0, false);
}

void SurveyControllerC::EnterAuxiliaryRod()
{
    auto entry = std::make_unique<AuxiliaryRodControllerC>();
    entry->SetModel(GetModel());
    Open(CTL_AuxRod, std::move(entry));
}

void SurveyControllerC::OnF5Pressed()
{
    if (GetOclModel().GetMode() == OCLModelC::MD_AuxiliaryRod && !IsMeasuring()) {
        EnterAuxiliaryRod();
    }
}

void SurveyControllerC::OnSHF6Pressed()
{
    if (IsMeasuring()) {
        return;
    }
    auto tools = std::make_unique<ToolsMenuControllerC>(HasBacksight());
    tools->SetModel(GetModel());
    Open(CTL_Tools, std::move(tools));
}

// Measuring.

void SurveyControllerC::OnMeasurementEvent(int event, int state)
{
    if (event == TBL::ME_Completed) {
        // The model has the new measurement and tip before the base class handles the event.
        GetOclModel().TakeOverMeasurement();
        GetOclModel().Calculate();
    }
    MeasurementC::OnMeasurementEvent(event, state);
}

bool SurveyControllerC::AcceptRodLength()
{
    const OCLModelC& model = GetOclModel();
    const double tolerance = model.GetSettings().m_dTolerance;
    const StringC take(0, HT_Ok);
    const StringC again(APP_ID, K_OCL_BACK);
    const auto ask = [&](int token, double difference) {
        return TakeAllTheSame(5301,
                              GUI::FormatText(APP_ID, token, GUI::FormatLimit(tolerance, difference),
                                              GUI::FormatDeviation(difference, tolerance), take, again),
                              take, again);
    };
    // Indexed by m_ePair, so the order has to be that of the pairs.
    constexpr int texts[] = {M_OCL_WARN_TOLERANCE_12, M_OCL_WARN_TOLERANCE_13, M_OCL_WARN_TOLERANCE_23};
    if (const auto fault = CheckRodLength(model.GetCurrentRod(), tolerance);
        fault && !ask(texts[fault->m_ePair], fault->m_dDifference)) {
        return false;
    }
    // The auxiliary rod is looked at only when the current rod has all its reflectors, so that one
    // deviation is not asked about after each of them.
    const bool isFull = model.GetCurrentRod().m_points.size() == model.GetSettings().m_uReflectors;
    const auto fault = CheckRodLength(model.GetAuxRod(), tolerance);
    return !isFull || !fault || ask(M_OCL_WARN_TOLERANCE_12_AUXILIAR_ROD, fault->m_dDifference);
}

bool SurveyControllerC::Store()
{
    API::Log(LOG, 4, "HiddenPtMeasurementC::Store");
    if (!HasMeasurement() || IsOnHold() || !PrepareStore()) {
        return false;
    }
    OCLModelC& model = GetOclModel();
    TPI::InstrumentSetupC station;
    if (!station.Get()) {
        GUI::ShowHostMessage(HT_NoStation);
        return false;
    }
    if (!(model.GetCurrentMeasurement().GetSlopeDistance() > 0.0)) {
        GUI::ShowHostMessage(HT_NoMeasurement);
        return false;
    }
    // The checks below need the reflector in the rod and the tip calculated with it. They come
    // before results.Store, so a refusal leaves no stored point behind.
    model.TakeOverMeasurement();
    model.Calculate();
    const RodC& rod = model.GetCurrentRod();
    // One reflector alone has no tip yet and may be stored; from the second on a missing tip is
    // told as reflectors in the same place.
    if (rod.m_points.size() > 1 && !rod.m_tip) {
        GUI::Tell(5307, StringC(APP_ID, M_OCL_SAME_PLACE), GUI::MessageDialogC::MT_Error);
        return false;
    }
    if (IsOfAnotherPoint(model.GetPointId())) {  // which the prism would move
        GUI::Tell(5309, GUI::FormatText(APP_ID, M_OCL_OTHER_POINT, model.GetPointId()), GUI::MessageDialogC::MT_Error);
        return false;
    }
    if (!AcceptRodLength() || !RegisterSource()) {
        return false;
    }
    // Like all that only leads to another point.
    SDI::PositionC position = model.GetCurrentPosition();
    position.SetCoordinateSubClass(SDI::PositionC::CSC_CoordGeom);
    model.SetCurrentPosition(position);
    model.TakeOverCode();
    API::Log(LOG, 4, "storing point %s", model.GetPointId());
    TBL::MeasResultsC& results = *GetMeasResults();
    results.SetAveraging(false);  // it only leads to the point
    results.SetAsking(false);
    if (!results.Store()) {
        API::Log(LOG, 4, "poMeasResult->Store() failed");
        return false;
    }
    model.SetStored(results.GetStoredPoint());
    RSC::PlaySystemSound("POINT_STORED");
    AfterStore();
    return true;
}

bool SurveyControllerC::AcceptRodQuality()
{
    const RodC& rod = GetOclModel().GetCurrentRod();
    const double tolerance = GetOclModel().GetSettings().m_dTolerance;
    const double quality = rod.m_tip ? rod.m_tip->GetQuality() : 0.0;
    // With two reflectors the quality is just their length error, which AcceptRodLength has asked
    // about already.
    if (rod.m_points.size() < 3 || quality <= tolerance) {
        return true;
    }
    const StringC take(0, HT_Ok);
    const StringC again(0, HT_MeasureOptic);
    return TakeAllTheSame(5306,
                          GUI::FormatText(APP_ID, M_OCL_ROD_COORD_OUT_TOLERANCE, GUI::FormatLimit(tolerance, quality),
                                          GUI::FormatDeviation(quality, tolerance), take, again),
                          take, again);
}

/// Two reflectors look the same from either end, and from the wrong one the tip is metres off.
bool SurveyControllerC::AcceptRodDirection()
{
    const OCLModelC& model = GetOclModel();
    const RodC& rod = model.GetCurrentRod();
    // Before the last reflector the question would be too early: a third one may still show which
    // end is which.
    if (rod.m_points.size() < model.GetSettings().m_uReflectors ||
        !MayBeReversed(rod, model.GetSettings().m_dTolerance)) {
        return true;
    }
    const StringC take(0, HT_Ok);
    const StringC again(APP_ID, K_OCL_BACK);
    return TakeAllTheSame(5308, GUI::FormatText(APP_ID, M_OCL_TIP_ABOVE, take, again), take, again);
}

void SurveyControllerC::OnTargetPointMeasFinished(int result)
{
    MeasurementC::OnTargetPointMeasFinished(result);
    if (result != 0) {
        return;
    }
    OCLModelC& model = GetOclModel();
    if (!AcceptRodQuality()) {
        // All reflectors are taken back, down to the very first, since the spread does not tell
        // which of them is off.
        while (model.StepBack()) {
        }
        ReturnToReflector();
        return;
    }
    GoOn();
}

/// With what comes after the reflector measured last.
void SurveyControllerC::GoOn()
{
    OCLModelC& model = GetOclModel();
    if (!AcceptRodDirection()) {
        // At least one step back is needed, and it stops at the first reflector of this rod; a
        // finished rod before it is kept.
        do {
            model.StepBack();
        } while (model.GetCurrentRod().m_points.size() > 1);
        ReturnToReflector();
        return;
    }
    // The number from before shows whether GoToNextReflector has begun another rod, which needs
    // the entry of the auxiliary rod before the next measurement.
    const std::size_t rods = model.GetRods().size();
    if (!model.GoToNextReflector()) {
        StopMeasurement();
        Close(EC_KEY_CONT);
        return;
    }
    if (model.GetRods().size() > rods) {
        GUI::ShowInfoText(StringC());
        EnterAuxiliaryRod();
        return;
    }
    UpdateRodPointInfo();
    // Three points in the list mean that two are measured and the third is next, which is what
    // CalcThirdReflector needs.
    if (model.GetCurrentRod().m_points.size() == 3 && model.GetSettings().m_bAutoPosition && IsMotorised()) {
        PositTo3rdPoint();
    }
}

void SurveyControllerC::PositTo3rdPoint()
{
    RodPointC third;
    TPI::InstrumentSetupC station;
    if (!VERIFY(station.Get())) {
        return;
    }
    third.m_place = CalcThirdReflector(GetOclModel().GetCurrentRod());
    // The ppm correction of the sensor is turned into a factor, as CalcPolarValues expects one: 20
    // ppm would be 1.00002.
    CalcPolarValues(third, station,
                    SDI::OPTCorrectionC::ConvertPPMToScaleFactor(TPI::Sensor()->GetCorrection().GetPpm()));
    API::Log(LOG, 4, "Pt3 Calc X: %0.4lf, Y: %0.4lf, Z: %0.4lf, Hz: %0.4lf, Vt: %0.4lf", third.m_place.GetEasting(),
             third.m_place.GetNorthing(), third.m_place.GetHeight(), third.m_dHz, third.m_dV);
    auto turn = std::make_unique<TBL::PositTelescopeControllerC>();
    turn->SetTarget(third.m_dHz, third.m_dV);
    VERIFY(AddController(CTL_PositHzV, std::move(turn), true));
}

}  // namespace OCL
